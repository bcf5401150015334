import { toldApart } from '../../common/lists';
import { filled } from '../../common/record';
import { compareText, text } from '../../common/text';
import { hasTurned, vietnamMidnight, vietnamTime } from '../../common/vietnam-time';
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
  type Lesson,
  learnersOf,
  lessonsOf,
  numberOf,
  numbersOf,
  rosterHeadline,
} from './class-context';
import { lessonOf } from './open-class';
import { lessonStates, progressOf } from './progress';
import { openSession, recordKey } from './session/records';
import { unsavedSheets } from './session/roll-call';
import { hasInput, markLabel, sheetOf } from './session/sheet';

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

/** Without its records a lesson would open under the number that was planned for it. The one that was open is known. */
function isWaiting(page: Portal): boolean {
  const { answer, error } = heldSessions(page);
  const isUnread = page.opsStatus().loading && page.state.gvSessLinked !== dueLesson(page)?.id;
  return isLive(page) && ((!answer && !error) || isUnread);
}

const recordsOf = ({ state: { fbSessionLogs, fbAttendance, gvClass } }: Portal) =>
  [...filled(fbSessionLogs), ...filled(fbAttendance)].filter(({ classId }) => classId === gvClass);

/** The number under which a dated session was recorded last: a class may be a lesson off its plan, or catch up on one. */
function recordedNo(page: Portal, { id }: Row<Session>): number | undefined {
  const { gvClass, gvLogKey, gvSessLinked } = page.state;
  const own = recordsOf(page).filter(({ sessionId }) => sessionId === id);
  const [last] = own.sort((one, other) => (other.updatedAtMs ?? 0) - (one.updatedAtMs ?? 0));
  if (last) return Number(last.sessionNo);
  const unsaved = unsavedSheets(page.state).find(({ gvAttDay }) => gvAttDay === id);
  // After a save the records are read again. Until then the lesson that was open tells.
  const key = unsaved?.key ?? (gvSessLinked === id ? gvLogKey : '');
  return key ? Number.parseInt(key.slice(gvClass.length + 1), 10) : undefined;
}

const lessonNoOf = (page: Portal, session: Row<Session>) =>
  recordedNo(page, session) ?? Number(session.contentSessionNo ?? 0);

/** The dated session that is to be recorded: a teacher's own before one at which a colleague stood in. */
function dueLesson(page: Portal, sessions = heldSessions(page).answer ?? []): Row<Session> | undefined {
  const isByColleague = ({ staffUid }: Row<Session>) =>
    !page.isAdminNow() && Boolean(staffUid) && staffUid !== page.signedUser()?.uid;
  return dueSession(sessions.filter((session) => !isByColleague(session))) ?? dueSession(sessions);
}

/** The lesson that was open last has marks that are not saved, and no other has begun since. */
function isEntering(page: Portal, due: Row<Session> | undefined): boolean {
  const session = openSession(page);
  const isOpen = session !== null && recordKey(session) === page.state.gvLogKey;
  const begins = due ? [{ date: due.date, startMin: due.startMin }] : [];
  return isOpen && hasInput(page.state) && !hasTurned(page._enteredAt, begins);
}

/** To marks that are not saved, else to the lesson that the timetable has for now. Unread, it would lead to the first. */
async function goGvSession(page: Portal): Promise<void> {
  const held = heldSessions(page);
  if (isWaiting(page)) return;
  if (!held.answer) await held.reload();
  if ((held.error && !held.answer) || page.state.page !== 'gvClass') return;
  const due = dueLesson(page);
  if (isEntering(page, due)) return page.goPage('gvSession')();
  const no = due && lessonNoOf(page, due);
  if (due && no) return page.openLesson(lessonOf({ ...due, contentSessionNo: no }));
  // Planned without a number, it has no roll yet: the page says so where it shows the last one's.
  const last = due && latest(page)?.sessionNo;
  page.openLesson({ gvSessionNo: last || currentLesson(page).sessionNo, gvSessWant: due?.id ?? '' });
}

/** A row names a lesson, not a day: of "71-72" the one that was recorded last, until the next has been taught. */
function numberOfRow(page: Portal, lesson: Lesson): number {
  const numbers = numbersOf(lesson);
  const taught = dueLesson(page, heldSessions(page).answer?.filter(hasBegun));
  const last = taught && recordedNo(page, taught);
  const isRecorded = (no: number) => recordsOf(page).some(({ sessionNo }) => Number(sessionNo) === no);
  const next = numbers.find((no) => no === last) ?? numbers.find((no) => !isRecorded(no)) ?? numbers.at(-1);
  return (taught && next) || numberOf(lesson);
}

/** With the day that was chosen for marks that are not saved yet. */
function openRow(page: Portal, lesson: Lesson, gvExtraPlace: number): void {
  const gvSessionNo = numberOfRow(page, lesson);
  const unsaved = unsavedSheets(page.state).find(({ key }) => key === `${page.state.gvClass}_${gvSessionNo}`);
  page.openLesson(gvSessionNo ? { gvSessionNo, gvSessPick: unsaved?.gvAttDay ?? '' } : { gvExtraPlace });
}

const hasBegun = ({ date, startMin = 0 }: Row<Session>) =>
  vietnamMidnight(date) + startMin * 60_000 <= Date.now();

/** Today's, else the last one. Of two on one day, the second is due only once it has begun. */
function dueSession(sessions: readonly Row<Session>[]): Row<Session> | undefined {
  const today = sessions.filter(({ date }) => date === vietnamTime(Date.now()).date);
  return today.findLast(hasBegun) ?? today[0] ?? sessions.findLast(hasBegun);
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
    open: () => openRow(page, lesson, place),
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
