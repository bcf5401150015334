/** The sun panel of the teacher's home. */
import { filled } from '../../common/record';
import { text } from '../../common/text';
import { dayFirst, dotted } from '../../common/words';
import { currentOrNext, isRunning, sessionsAhead, wantSessionsAhead } from '../kit/next-session';
import type { Portal } from '../portal';
import { idsOf } from './loads/rows';

/** Of the timetable's week, unless the teacher has leafed to another. */
function nextThisWeek({ state: { fbSessions, schedRange } }: Portal) {
  const rules = globalThis.OEScheduleOps;
  const { from, to } = rules?.rangeOf('week', rules.todayVn()) ?? {};
  return schedRange === `${from}_${to}` ? currentOrNext(fbSessions) : null;
}

/** Further days are read only when that week has no answer, as after its last lesson. */
export function wantNextSession(page: Portal): void {
  const { fbSessions, fbClasses } = page.state;
  if (fbSessions && !nextThisWeek(page)) wantSessionsAhead(page, idsOf(filled(fbClasses)));
}

export function nextSessionLine(page: Portal) {
  const rules = globalThis.OEScheduleOps;
  const session = nextThisWeek(page) ?? currentOrNext(sessionsAhead(page).answer);
  if (!rules || !session) return null;
  const { date, classId, contentSessionNo } = session;
  const isOwnClass = idsOf(filled(page.state.fbClasses)).includes(text(classId));
  return {
    label: isRunning(session) ? 'Đang học' : 'Buổi sắp tới',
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
