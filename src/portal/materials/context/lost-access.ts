/** Closes opened files when the user's classes change. */
import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import { type Host, markLost } from './host';
import { OPEN_FIELDS } from './slots';

interface ScrubbedOpens {
  /** For the page to merge into its own state change. */
  readonly patch: Readonly<Record<string, string>>;
  /** Object URLs for the page to revoke. */
  readonly hrefs: readonly string[];
  readonly dropped: boolean;
}

export function scrubLostOpens(
  host: Host,
  allowedIds: unknown,
  knownEmpty?: boolean,
  removedIds?: unknown,
): ScrubbedOpens {
  const allowed = new Set(list(allowedIds).map(text).filter(Boolean));
  const stillLost = Object.entries(host._matLostClasses ?? {}).filter(([classId]) => !allowed.has(classId));
  host._matLostClasses = Object.fromEntries(stillLost);
  for (const classId of list(removedIds).map(text)) if (!allowed.has(classId)) markLost(host, classId);

  const state = fields(host.state);
  const patch: Record<string, string> = {};
  const hrefs: string[] = [];
  for (const slot of Object.values(OPEN_FIELDS)) {
    const classId = text(state[slot.classId]);
    if (!classId || (!knownEmpty && allowed.has(classId))) continue;
    markLost(host, classId);
    const href = text(state[slot.href]);
    if (href.startsWith('blob:')) hrefs.push(href);
    for (const field of [slot.href, slot.title, slot.classId, slot.materialId]) patch[field] = '';
  }

  const cleared = Object.values(OPEN_FIELDS).filter((slot) => slot.href in patch);
  for (const { notice } of cleared) {
    const sharing = Object.values(OPEN_FIELDS).filter((slot) => slot.notice === notice);
    if (sharing.every((slot) => text(patch[slot.href] ?? state[slot.href]) === '')) patch[notice] = '';
  }
  return { patch, hrefs, dropped: cleared.length > 0 };
}

/** Empties the class's and the lesson's places, for a page that moves to another class or child. */
export function droppedOpenPatch(): Record<string, string> {
  const emptied = [OPEN_FIELDS.class, OPEN_FIELDS.lesson].flatMap((slot) => [
    ...[slot.href, slot.title, slot.classId, slot.materialId, slot.busyId, slot.failId, slot.failText],
    slot.notice,
  ]);
  return Object.fromEntries(emptied.map((field) => [field, '']));
}
