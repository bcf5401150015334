import type { Row } from '../../provider/contract';
import type { Session } from '../../records';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  gvAttendanceDirty(): boolean {
    return false;
  },
  dropSessionContent(): void {},
  clearAsgNow(): void {},
  openRecordFromSched(_session: Row<Session>): void {},
};
