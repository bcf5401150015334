import { entryOf, fields, list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import type { Change } from '../core/store';
import { adminOnly, save } from '../core/writing';

/** The items of the public website. */
export function siteContentWrites(core: Core) {
  return {
    async saveSiteContent(input) {
      const { opId: _, ...sent } = fields(input);
      const { type, key } = sent;
      const id = text(sent.id) || (type && key ? `${type}__${key}` : '');
      return save(core, 'siteContent', { ...sent, id }, adminOnly, (saved) => hiddenIndex(core, saved));
    },
  } satisfies Partial<DataOperations>;
}

/**
 * Visitors read only published items, so a public list names the built-in ones that were taken off the website. Gives
 * what changes in that list with the saved item.
 */
function hiddenIndex(core: Core, { id, type, status, builtin }: Unread): Change[] {
  const isPage = entryOf(core.environment.rules.OESiteContent?.TYPES, text(type))?.page;
  if (!builtin || type === 'facts' || isPage) return [];
  const key = 'facts__hidden';
  const hidden = list(fields(core.store.get('siteContent', key)?.data).ids).map(text);
  const others = hidden.filter((other) => other !== id);
  const ids = status === 'published' ? others : [...others, text(id)];
  if (ids.length === hidden.length) return [];
  const record = { id: key, type: 'facts', key: 'hidden', status: 'published', order: 0, data: { ids } };
  return [{ collection: 'siteContent', key, record }];
}
