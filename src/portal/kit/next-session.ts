/** Where a home page finds its next lesson. */
import { keyedLoad } from './keyed-load';
import { reasonOf } from './load';

const DAYS_AHEAD = 28;

/** Not the timetable's week: on a Sunday that holds nothing more, and people may have leafed to another. */
export const sessionsAhead = keyedLoad({
  async ask(data, ids: readonly string[], page) {
    const rules = globalThis.OEScheduleOps;
    // Without a class a teacher may still substitute; an administrator would be answered the whole centre's.
    if (!rules || (ids.length === 0 && page.myRole() !== 'gv')) return [];
    const from = rules.todayVn();
    return data.listSessionsRange(from, rules.addDays(from, DAYS_AHEAD), ids);
  },
  failure: (error) => reasonOf(error, 'Không tải được lịch.'),
});
