/** The lesson that a home page speaks of. */
import { filled, type Rows } from '../../common/record';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import type { Portal } from '../portal';
import { keyedLoad } from './keyed-load';
import { reasonOf } from './load';

/** The one that is running, until its end: that is when it is needed most. Else the next to begin. */
export function currentOrNext(sessions: Rows<Row<Session>>): Row<Session> | null {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return null;
  const [today, now] = [rules.todayVn(), rules.nowMinVn()];
  const isOver = ({ date, startMin = 0, endMin = startMin }: Row<Session>) => date === today && endMin <= now;
  return rules.nextUpcoming(
    filled(sessions).filter((session) => !isOver(session)),
    today,
  );
}

export function isRunning({ date, startMin = 0 }: Row<Session>): boolean {
  const rules = globalThis.OEScheduleOps;
  return !!rules && date === rules.todayVn() && startMin <= rules.nowMinVn();
}

const DAYS_AHEAD = 28;

/** Not the timetable's week: on a Sunday that holds nothing more, and people may have leafed to another. */
export const sessionsAhead = keyedLoad({
  ask: async (data, { from, to, ids }: { from: string; to: string; ids: readonly string[] }, page) =>
    // Without a class a teacher may still substitute; an administrator would be answered the whole centre's.
    ids.length > 0 || page.myRole() === 'gv' ? data.listSessionsRange(from, to, ids) : [],
  failure: (error) => reasonOf(error, 'Không tải được lịch.'),
});

/** For `updated`; null wants nothing. */
export function wantSessionsAhead(page: Portal, ids: readonly string[] | null): void {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return;
  const from = rules.todayVn();
  sessionsAhead(page).want(ids && { from, to: rules.addDays(from, DAYS_AHEAD), ids });
}
