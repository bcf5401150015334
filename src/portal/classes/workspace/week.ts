/*
 * Shows one week of a class's sessions and the ways to step through weeks and to plan more.
 * `updated` asks for the seven days from `schedFrom`, and `bindings` turns each session into a
 * lesson through `lessonOf`. Stepping only changes `schedFrom` in the state; the next update then
 * asks for the new week.
 */
import { dayFirst, dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import type { Portal } from '../../portal';
import { addDays, today } from '../words';
import { kindOf, leaving, showsTab, tabRead, whenOf } from './tab';

const week = keyedLoad({
  ...tabRead,
  async ask(data, { classId, from }: { classId: string; from: string }) {
    // Six days on and not seven, as both ends count: a week from Monday the 1st ends on Sunday the
    // 7th.
    const sessions = await data.listSessionsRange(from, addDays(from, 6), [classId]);
    return globalThis.OEScheduleOps?.sortSessions(sessions) ?? sessions;
  },
});

export const shows = showsTab('sched');

export function updated(page: Portal): void {
  const { classId, schedFrom } = page.state.cw;
  week(page).want({ classId, from: schedFrom });
}

function lessonOf(page: Portal, session: Row<Session>) {
  const rules = globalThis.OEScheduleOps;
  const { staffUid, contentSessionNo, status, date } = session;
  // The same id stands in the lesson and goes to `moChiTietBuoi`, so the two must stay equal.
  const id = `oe-cw-s-${session.id}`;
  return {
    id,
    kind: kindOf(session),
    when: whenOf(session),
    isToday: date === today(),
    line: dotted(
      staffUid ? page.teacherName(staffUid) : 'chưa gán GV',
      page.placeShort(session) || 'chưa có phòng',
      contentSessionNo && `nội dung buổi ${contentSessionNo}`,
      rules?.l11Label(session) || rules?.statusLabel(status),
    ),
    open: () => page.moChiTietBuoi(session, id),
  };
}

export function bindings(page: Portal) {
  const { classId, schedFrom } = page.state.cw;
  const read = week(page);
  // Null after an error, so a week that could not be read isn't reported as empty.
  const sessions = read.error ? null : read.answer;
  // Steps start from the `schedFrom` of this render. Whole weeks, -7 or 7, keep the first day on
  // the same weekday.
  const move = (days: number) => () => page.cwPatch({ schedFrom: addDays(schedFrom, days) });
  return {
    classWeek: {
      read,
      range: `${dayFirst(schedFrom)} – ${dayFirst(addDays(schedFrom, 6))}`,
      lessons: (sessions ?? []).map((session) => lessonOf(page, session)),
      isEmpty: sessions?.length === 0,
      previous: move(-7),
      next: move(7),
      openSchedule: leaving(page, () => page.showClassSchedule(classId, schedFrom)),
      repeat: () => page.serOpen(classId),
      moveMany: () => page.bmOpen(classId),
    },
  };
}
