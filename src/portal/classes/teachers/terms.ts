import { dotted } from '../../../common/words';
import type { ClassRow } from '../../../provider/contract';
import type { User } from '../../../records';
import type { Portal } from '../../portal';

const tones = { live: 'ok', future: 'warn', ended: 'info' };

/** Who teaches the class, will teach it or taught it: for the part `teacher-terms`. */
export function termRows(page: Portal, cls: ClassRow | null) {
  const terms =
    globalThis.OEStaffChangeView?.termsView(cls, Date.now(), (uid) => page.teacherName(uid)) ?? [];
  return terms.map((term) => ({ ...term, line: dotted(term.roleLabel, term.span), tone: tones[term.state] }));
}

/** Who leads the class today; empty when nobody does. */
export const mainTeacher = (cls: ClassRow | null): User['uid'] =>
  globalThis.OEStaffChangeView?.mainUidAt(cls, Date.now()) ?? cls?.staffUids?.[0] ?? '';
