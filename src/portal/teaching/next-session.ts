/** The sun panel of the teacher's home. */
import { filled, type Rows } from '../../common/record';
import { text } from '../../common/text';
import { dayFirst, dotted } from '../../common/words';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import { sessionsAhead } from '../kit/next-session';
import { taughtSince } from '../kit/taught-classes';
import type { Portal } from '../portal';
import { idsOf } from './loads/rows';

function nextOf(sessions: Rows<Row<Session>>): Row<Session> | null {
  const rules = globalThis.OEScheduleOps;
  return rules?.nextUpcoming(sessions, rules.todayVn(), rules.nowMinVn()) ?? null;
}

/** Of the timetable's week, unless the teacher has leafed to another. */
function nextThisWeek({ state: { fbSessions, schedRange } }: Portal) {
  const rules = globalThis.OEScheduleOps;
  const { from, to } = rules?.rangeOf('week', rules.todayVn()) ?? {};
  return schedRange === `${from}_${to}` ? nextOf(fbSessions) : null;
}

/** Further days are read only when that week has no answer, as after its last lesson. */
export function wantNextSession(page: Portal): void {
  page.wantSessions();
  const { fbSessions, fbClasses } = page.state;
  const today = text(globalThis.OEScheduleOps?.todayVn());
  if (fbSessions && !nextThisWeek(page))
    sessionsAhead(page).want(idsOf(taughtSince(today, filled(fbClasses))));
}

export function nextSessionLine(page: Portal) {
  const rules = globalThis.OEScheduleOps;
  const session = nextThisWeek(page) ?? nextOf(sessionsAhead(page).answer);
  if (!rules || !session) return null;
  return {
    day: dotted(session.classId || 'Buổi', dayFirst(session.date)),
    slot: rules.slotLabel(session.startMin, session.endMin),
    room: page.roomLabel(session),
  };
}
