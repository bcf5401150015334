import { entryOf } from '../../../common/record';
import { tabs } from '../../kit/tabs';
import type { Pages, Portal } from '../../portal';

interface State {
  /** `facts` or a content type. */
  readonly siteTab: string;
}

export const state: State = { siteTab: 'news' };

export const pages: Pages = ['adminContent'];

export function entered(page: Portal): void {
  // Whoever is back from a preview, by whatever way, sees the website as visitors do.
  page.setState({ sitePreview: null });
  // On a phone the tabs are one row, much longer than the screen.
  const current = document.querySelector('.editor-panes [aria-selected="true"]');
  current?.scrollIntoView({ block: 'nearest', inline: 'center', behavior: 'instant' });
}

/** The page of the website's editor. Its tabs are filled by `items` and `facts`. */
export function bindings(page: Portal) {
  const { TYPES, ORDER = [] } = globalThis.OESiteContent ?? {};
  // The part in brackets explains the type on its own page; on a tab it only takes room.
  const short = (type: string) => (entryOf(TYPES, type)?.label ?? type).replace(/ \([^()]*\)$/, '');
  const all = [
    { key: 'facts', label: 'Thông tin công khai' },
    ...ORDER.map((type) => ({ key: type, label: short(type) })),
  ];
  return {
    siteEditorOn: true,
    siteTabs: tabs(all, page.state.siteTab, (siteTab) =>
      page.setState({ siteTab, siteQ: '', siteNotice: null }),
    ),
  };
}
