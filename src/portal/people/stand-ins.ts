import type { Row } from '../../provider/contract';
import type { Person } from '../../records';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  async reloadStaff(): Promise<void> {},
  async loadPeopleTotals(): Promise<void> {},
  /** Remembers these people's records for the screens that name them. */
  nhoHoSo(_people: readonly Row<Person>[]): void {},
  hasRecordPanel(): boolean {
    return false;
  },
  closeRecordPanel(): void {},
  /** Warns of sessions outside the times in which the teacher takes classes; empty when there is nothing to say. */
  availNote(_uid: string, _dates: readonly string[], _start: string, _end: string): string {
    return '';
  },
};
