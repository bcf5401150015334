import { fields } from '../../common/record';
import { text } from '../../common/text';
import { vietnamTime } from '../../common/vietnam-time';
import { dayFirst } from '../../common/words';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';

export const today = (): string => vietnamTime(Date.now()).date;

/** The Vietnam day of an instant, as dd/mm/yyyy. */
export const dayAt = (ms: number | null | undefined): string => (ms ? dayFirst(vietnamTime(ms).date) : '');

export function slotOf(session: Row<Session>): string {
  return globalThis.OEScheduleOps?.slotLabel(session.startMin, session.endMin) || text(fields(session).slot);
}

export const isMakeup = (session: Row<Session>): boolean =>
  Boolean(globalThis.OEScheduleOps?.isMakeup(session));
