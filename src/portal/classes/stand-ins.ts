import type { ClassRecord } from '../../records';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  focusClass(_code: ClassRecord['code']): void {},
  /** Without a code, for a new class. */
  openClassForm(_code?: ClassRecord['code'], _openerId?: string): void {},
  openClassWorkspace(_classId: ClassRecord['code'], _tab?: string): void {},
};
