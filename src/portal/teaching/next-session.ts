/** The sun panel of the teacher's home. */
import { filled } from '../../common/record';
import { text } from '../../common/text';
import { dayFirst, dotted } from '../../common/words';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import { keyedLoad } from '../kit/keyed-load';
import type { Portal, PortalState } from '../portal';
import { idsOf } from './loads/rows';

const DAYS_AHEAD = 14;

export const sessionsAhead = keyedLoad({
  ask: (data, { from, to, ids }: { from: string; to: string; ids: readonly string[] }) =>
    data.listSessionsRange(from, to, ids),
  failure: () => 'Không tải được lịch.',
});

/** The roll is called during the lesson, so it stays until its end. */
function nextOf(sessions: PortalState['fbSessions']) {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return null;
  const [today, now] = [rules.todayVn(), rules.nowMinVn()];
  const isOver = ({ date, startMin = 0, endMin = startMin }: Row<Session>) => date === today && endMin <= now;
  return rules.nextUpcoming(
    filled(sessions).filter((session) => !isOver(session)),
    today,
  );
}

/** Of the timetable's week, unless the teacher has leafed to another. */
function nextThisWeek({ state: { fbSessions, schedRange } }: Portal) {
  const rules = globalThis.OEScheduleOps;
  const { from, to } = rules?.rangeOf('week', rules.todayVn()) ?? {};
  return schedRange === `${from}_${to}` ? nextOf(fbSessions) : null;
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
  const session = nextThisWeek(page) ?? nextOf(sessionsAhead(page).answer);
  if (!rules || !session) return null;
  const { date, startMin = 0, classId, contentSessionNo } = session;
  const isRunning = date === rules.todayVn() && startMin <= rules.nowMinVn();
  const isOwnClass = idsOf(filled(page.state.fbClasses)).includes(text(classId));
  return {
    label: isRunning ? 'Đang học' : 'Buổi sắp tới',
    // The details say what can be done with a substitute's lesson, or with one that has no number yet.
    open: () =>
      isOwnClass && contentSessionNo
        ? page.openRecordFromSched(session)
        : page.moChiTietBuoi(session, 'oe-gv-next'),
    day: dotted(classId, dayFirst(date)),
    slot: rules.slotLabel(session.startMin, session.endMin),
    room: page.roomLabel(session),
  };
}
