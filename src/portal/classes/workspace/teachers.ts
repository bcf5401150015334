/*
 * Lists the teachers of a class with the periods of their assignment, and leads to the dialog that
 * changes them. It reads nothing itself: everything comes from the class row that the page already
 * knows. Where that row has no `staffTerms` record, the plain `staffUids` are listed with a remark
 * that no period is given.
 */
import { fields, filled, isRecord } from '../../../common/record';
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { Portal } from '../../portal';
import { showsTab } from './tab';

export const shows = showsTab('staff');

/** A term ends at 00:00, so its last day is the one before. */
function termText(term: unknown): string {
  const { from, until, role } = fields(term);
  // An instant that yields no number leaves its end open: "…" for the start, "nay" for the end.
  const [fromMs, untilMs] = [from, until].map((instant) => globalThis.OEStaffChangeView?.toMs(instant));
  const first = typeof fromMs === 'number' ? vietnamTime(fromMs).date : '…';
  const last = typeof untilMs === 'number' ? vietnamTime(untilMs - 1).date : 'nay';
  return `${first} → ${last}${role ? ` (${text(role)})` : ''}`;
}

export function bindings(page: Portal) {
  const cls = page.lastKnownClass(page.state.cw.classId);
  // A teacher may have one term or a list of them; wrapping and flattening treats both alike, and
  // several terms are joined by semicolons.
  const terms = isRecord(cls?.staffTerms)
    ? Object.entries(cls.staffTerms).map(([uid, term]) => ({
        uid,
        term: [term].flat().map(termText).join('; '),
      }))
    : filled(cls?.staffUids).map((uid) => ({ uid, term: '(chưa có khoảng phân công ghi rõ)' }));
  return {
    classTeachers: {
      rows: terms.map((row) => ({ ...row, name: page.teacherName(row.uid) })),
      change: () => page.openStaffChange(),
    },
  };
}
