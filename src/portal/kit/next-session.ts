/** Where a home page finds its next lesson. */
import type { Portal } from '../portal';
import { keyedLoad } from './keyed-load';
import { reasonOf } from './load';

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
