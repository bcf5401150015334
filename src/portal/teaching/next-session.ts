/** The sun panel of the teacher's home. */
import { filled } from '../../common/record';
import { dayFirst, dotted } from '../../common/words';
import { keyedLoad } from '../kit/keyed-load';
import type { Portal } from '../portal';
import { idsOf } from './loads/rows';

const DAYS_AHEAD = 14;

export const sessionsAhead = keyedLoad({
  ask: (data, { from, to, ids }: { from: string; to: string; ids: readonly string[] }) =>
    data.listSessionsRange(from, to, ids),
  failure: () => 'Không tải được lịch.',
});

/** Of the timetable's week, unless the teacher has leafed to another. */
function nextThisWeek({ state: { fbSessions, schedRange } }: Portal) {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return null;
  const { from, to } = rules.rangeOf('week', rules.todayVn());
  return schedRange === `${from}_${to}`
    ? rules.nextUpcoming(fbSessions, rules.todayVn(), rules.nowMinVn())
    : null;
}

/** Further days are read only when that week has no answer, as after its last lesson. */
export function wantSessionsAhead(page: Portal): void {
  const rules = globalThis.OEScheduleOps;
  const { fbSessions, fbClasses } = page.state;
  if (!rules || !fbSessions || nextThisWeek(page)) return;
  const from = rules.todayVn();
  sessionsAhead(page).want({ from, to: rules.addDays(from, DAYS_AHEAD), ids: idsOf(filled(fbClasses)) });
}

export function nextSessionLine(page: Portal) {
  const rules = globalThis.OEScheduleOps;
  const session =
    nextThisWeek(page) ?? rules?.nextUpcoming(sessionsAhead(page).answer, rules.todayVn(), rules.nowMinVn());
  if (!rules || !session) return null;
  return {
    day: dotted(session.classId || 'Buổi', dayFirst(session.date)),
    slot: rules.slotLabel(session.startMin, session.endMin),
    room: page.roomLabel(session),
  };
}
