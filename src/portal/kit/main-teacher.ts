import type { ClassRow } from '../../provider/contract';
import type { User } from '../../records';

/** Who leads the class today; empty when nobody does. */
export const mainTeacher = (cls: ClassRow | null): User['uid'] =>
  globalThis.OEStaffChangeView?.mainUidAt(cls, Date.now()) ?? cls?.staffUids?.[0] ?? '';
