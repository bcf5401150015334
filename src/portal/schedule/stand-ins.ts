import type { Row } from '../../provider/contract';
import type { Session } from '../../records';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  moChiTietBuoi(_session: Row<Session>, _openerId?: string): void {},
  serOpen(_classId?: string): void {},
  bmOpen(_classId?: string): void {},
  /** Goes to the timetable of this class alone, at the week of that date. */
  showClassSchedule(_classId: string, _date: string): void {},
};
