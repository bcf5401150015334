import { toldApart } from '../../common/lists';
import { compareText, text } from '../../common/text';
import { hasTurned, vietnamTime } from '../../common/vietnam-time';
import { dotted } from '../../common/words';
import type { Row } from '../../provider/contract';
import type { ClassRecord, Session } from '../../records';
import { sessionsOfClass } from '../kit/class-sessions';
import { derived } from '../kit/derived';
import { keyedLoad } from '../kit/keyed-load';
import type { Pages, Portal } from '../portal';
import {
  type ClassCard,
  classNameOf,
  currentClass,
  currentLesson,
  isLive,
  learnersOf,
  lessonsOf,
  numberOf,
  rosterHeadline,
} from './class-context';
import { lessonOf } from './open-class';
import { lessonStates, progressOf } from './progress';
import { markLabel, sheetOf } from './session/sheet';

export const pages: Pages = ['gvClass'];

/** The class's sessions that take place, oldest first. Which have come is judged when it is asked. */
const heldSessions = keyedLoad({
  async ask(data, classId: ClassRecord['code']) {
    const sessions = await sessionsOfClass(data, classId);
    return sessions
      .filter(({ status }) => status !== 'cancelled' && status !== 'moved')
      .sort(
        (one, other) =>
          compareText(text(one.date), text(other.date)) || (one.startMin ?? 0) - (other.startMin ?? 0),
      );
  },
  failure: () => 'Không tải được lịch của lớp.',
});

/** The lesson that was open last, until the next one begins or the day is over. */
function lastOpen(page: Portal): number {
  return hasTurned(page._lessonSince, heldSessions(page).answer ?? []) ? 0 : page.state.gvSessionNo;
}

function isWaiting(page: Portal): boolean {
  const { answer, error } = heldSessions(page);
  return isLive(page) && !answer && !error;
}

/**
 * Without a lesson that was open last, the timetable says which is to be recorded: a teacher's own before one at which a
 * colleague stood in. Unread, it would lead to the first lesson.
 */
async function goGvSession(page: Portal): Promise<void> {
  const held = heldSessions(page);
  if (isWaiting(page)) return;
  if (held.error) await held.reload();
  if (held.error || page.state.page !== 'gvClass') return;
  const sessions = held.answer ?? [];
  const isByColleague = ({ staffUid }: Row<Session>) =>
    !page.isAdminNow() && Boolean(staffUid) && staffUid !== page.signedUser()?.uid;
  const own = sessions.filter((session) => !isByColleague(session));
  const last = lastOpen(page);
  const due = dueSession(own.filter(hasNumber)) ?? dueSession(sessions.filter(hasNumber));
  const isDue = due && (!last || last === Number(due.contentSessionNo));
  const lesson = isDue ? lessonOf(due) : byNumber(page, currentLesson(page).sessionNo);
  // Today's may be planned without a number. The last lesson's roll is not shown as if it were this one's.
  const today = last ? undefined : dueSession(own);
  const isUnnumbered = today && !hasNumber(today) && today.date === vietnamTime(Date.now()).date;
  const { gvSessionNo } = lesson;
  page.openLesson(isUnnumbered ? { gvSessionNo, gvSessWant: today.id } : lesson);
}

const hasNumber = ({ contentSessionNo }: Row<Session>) => Boolean(contentSessionNo);

/** For `openLesson`. Of two dated lessons with this number, or of "71-72", the page is about the one that was held last. */
function byNumber(page: Portal, first: number, last?: number | null) {
  const held = (heldSessions(page).answer ?? []).filter((session) => {
    const no = Number(session.contentSessionNo);
    return first <= no && no <= (last ?? first) && !globalThis.OEScheduleOps?.isMakeup(session);
  });
  const due = dueSession(held);
  return { gvSessionNo: Number(due?.contentSessionNo ?? first), gvSessWant: due?.id ?? '' };
}

/** Today's, else the last one. Of two on one day, the second is due only once it has begun. */
function dueSession(sessions: readonly Row<Session>[]): Row<Session> | undefined {
  const now = vietnamTime(Date.now());
  const today = sessions.filter(({ date }) => date === now.date);
  const begun = today.filter(({ startMin = 0 }) => startMin <= now.minute);
  return begun.at(-1) ?? today[0] ?? sessions.findLast(({ date }) => text(date) < now.date);
}

export function updated(page: Portal): void {
  const classId = isLive(page) ? currentClass(page).id : '';
  if (classId) page.wantWork(classId);
  heldSessions(page).want(classId || null);
  revealNextLesson();
}

/** Once for each visit, the list begins at the last recorded lesson: the one to record stands right below it. */
function revealNextLesson(): void {
  const list = document.querySelector<HTMLElement>('#oe-gv-lessons ul:not([data-revealed])');
  const last = [...(list?.querySelectorAll('li:has(.lms-chip:not([data-tone="plain"]))') ?? [])].at(-1);
  if (!list || !last) return;
  list.dataset.revealed = '';
  if (list.scrollTop === 0)
    list.scrollTop = last.getBoundingClientRect().top - list.getBoundingClientRect().top;
}

const latest = derived(
  ({ state }) => [state.fbAttendance, state.gvClass],
  ({ state }) => globalThis.OEProgressOps?.latestMarks(state.fbAttendance, state.gvClass),
);

function rosterOf(page: Portal, { sample }: ClassCard) {
  const { sessionNo = 0, statusOf } = latest(page) ?? {};
  const learners = sample
    ? sheetOf(page.state, learnersOf(page))
    : learnersOf(page).map((learner) => ({ ...learner, status: statusOf?.get(learner.uid) ?? '' }));
  return {
    rosterNote: dotted(rosterHeadline(page).text, sessionNo > 0 && `điểm danh của buổi ${sessionNo}`),
    learners: toldApart(learners).map(({ status, ...learner }) => ({ ...learner, mark: markLabel(status) })),
  };
}

export function bindings(page: Portal) {
  const card = currentClass(page);
  const headline = rosterHeadline(page);
  const stateOf = lessonStates(page, card);
  const lessons = lessonsOf(card).map((lesson, place) => ({
    id: lesson.id,
    no: page.sessionItemLabel(lesson.no),
    unit: lesson.unit,
    ...stateOf(lesson),
    open: () =>
      page.openLesson(
        numberOf(lesson)
          ? byNumber(page, numberOf(lesson), globalThis.OESessions?.sessionSpan(lesson.no).end)
          : { gvExtraPlace: place },
      ),
  }));
  const records = page.opsStatus();
  return {
    classPage: {
      id: card.id || page.state.gvClass,
      isKnown: card.id !== '',
      lead: card.id
        ? [classNameOf(card), headline.text, progressOf(page, card).label].join(' · ')
        : classNameOf(card),
      catalog: page.catalogBanner(),
      ...rosterOf(page, card),
      records: { ...records, loading: records.loading && !card.sample },
      lessons,
      materials: { ...page.teacherMaterials(), ...(card.sample && { loading: false }) },
      isWaiting: isWaiting(page),
      timetable: heldSessions(page),
      openSession: () => goGvSession(page),
    },
  };
}
