/** The session that the page shows: its stored records, the dated sessions that they may be tied to, and the gate of its saves. */

import { text } from '../../../common/text';
import { hasTurned, vietnamTime } from '../../../common/vietnam-time';
import { dotted } from '../../../common/words';
import type { AttendanceMark, DataOperations, RecordContext, Row } from '../../../provider/contract';
import type { ClassRecord, Session, User } from '../../../records';
import { perActor } from '../../kit/actor';
import { sessionsOfClass } from '../../kit/class-sessions';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';
import { canWrite, currentLesson, isLive, learnersOf } from '../class-context';
import { baseAfter, sheetOf } from './sheet';

export interface Recorded {
  readonly classId: ClassRecord['code'];
  readonly sessionNo: number;
  readonly makeupSid: Session['id'];
}

/** Null where nothing can be recorded: no class of the user's, or a lesson without a number. */
export function openSession(page: Portal): Recorded | null {
  const { card, sessionNo } = currentLesson(page);
  if (!isLive(page) || !card.id || sessionNo < 1) return null;
  return { classId: card.id, sessionNo, makeupSid: page.state.gvMakeupSid };
}

/** As the stored log's id. */
export const recordKey = ({ classId, sessionNo, makeupSid }: Recorded): string =>
  `${classId}_${sessionNo}${makeupSid && `_m${makeupSid}`}`;

const contextOf = ({ makeupSid }: Recorded): RecordContext | undefined =>
  makeupSid ? { makeupSid } : undefined;

export const readLog = (data: DataOperations, session: Recorded) =>
  data.sessionLog(session.classId, session.sessionNo, contextOf(session));

export const readMarks = (data: DataOperations, session: Recorded) =>
  data.attendanceOf(session.classId, session.sessionNo, contextOf(session));

export const linkOf = (marks: Readonly<Record<User['uid'], AttendanceMark>>): Session['id'] =>
  text(Object.values(marks).find(({ sessionId }) => sessionId)?.sessionId);

export const stored = keyedLoad({
  ask: (data, session: Recorded) => Promise.all([readLog(data, session), readMarks(data, session)]),
  failure: (error) =>
    reasonOf(error, 'Không tải được nhật ký hoặc điểm danh buổi này. Không lưu khi chưa biết bản hiện hành.'),
  done: (page, [gvLog, marks]) =>
    page.setState((now) => ({
      gvLog,
      gvAttBase: baseAfter(now, marks),
      gvSessLinked: gvLog?.sessionId || linkOf(marks),
      gvAttNotice: null,
    })),
});

/** The last change of each learner's mark. A failure only leaves these lines out. */
export const gvAttendHist = keyedLoad({
  async ask(data, session: Recorded) {
    const { classId, sessionNo } = session;
    const rows = await data.listAttendance({ classId, sessionNo });
    const learners = rows.flatMap(({ id, studentUid }) =>
      studentUid && id === `${recordKey(session)}_${studentUid}` ? [studentUid] : [],
    );
    const lastEdits = learners.map(async (uid) => {
      const edits = await data.listAttendanceEdits(classId, sessionNo, uid, contextOf(session));
      return [uid, [...edits].sort((one, other) => (other.at ?? 0) - (one.at ?? 0))[0]] as const;
    });
    return new Map(await Promise.all(lastEdits));
  },
  failure: () => 'Không tải được lịch sử sửa.',
});

interface Choice {
  readonly id: Session['id'];
  readonly label: string;
  readonly isMakeup: boolean;
  /** A colleague's is offered for its records, and need not be chosen. */
  readonly isTheirs: boolean;
}

/** All sessions of the class: the day of a record may be one that nobody can choose any more. */
export const gvSchedOpts = keyedLoad({
  ask: sessionsOfClass,
  failure: () => 'Không tải được lịch của lớp.',
});

/** A teacher's own, and for the office all. */
const isTheirs = (page: Portal, session: Row<Session> | undefined) =>
  page.isAdminNow() || session?.staffUid === page.signedUser()?.uid;

/** All that teach this lesson, also where a colleague stood in; beside them whatever else is theirs. */
function offeredOf(page: Portal): Row<Session>[] {
  const { sessionNo } = currentLesson(page);
  return (gvSchedOpts(page).answer ?? []).filter(
    (session) =>
      Number(session.contentSessionNo) === sessionNo || (isTheirs(page, session) && !isMakeup(session)),
  );
}

const isMakeup = (session: Row<Session> | undefined) => Boolean(globalThis.OEScheduleOps?.isMakeup(session));

/** Those that have begun by now: a page may be opened before the lesson. */
function choicesOf(page: Portal, offered: readonly Row<Session>[]): Choice[] {
  const begun = globalThis.OEStaffChangeView?.mapOptions(offered, Date.now()) ?? [];
  return begun.map((choice) => {
    const session = offered.find(({ id }) => id === choice.id);
    return { ...choice, isMakeup: isMakeup(session), isTheirs: isTheirs(page, session) };
  });
}

/** The dated session that a save ties its record to. One that the list rules out is never taken. */
export function scheduleLink(page: Portal) {
  const { gvSessLinked, gvMakeupSid, gvSessPick, gvSessWant } = page.state;
  const { loading } = gvSchedOpts(page);
  const offered = offeredOf(page);
  const linked = gvSessLinked || gvMakeupSid;
  const begun = choicesOf(page, offered);
  const hasOwn = begun.some((choice) => choice.isTheirs);
  // The server ties no record of a second teacher to a colleague's.
  const choices = hasOwn ? begun : begun.filter(({ id, isMakeup }) => isMakeup || id === linked);
  const picked = loading || choices.some(({ id }) => id === gvSessPick) ? gvSessPick : '';
  const sessionId = linked || picked;
  const isMissing = sessionId === '' && hasOwn;
  const isAhead = ({ id, status }: Row<Session>) =>
    id === gvSessWant && status !== 'cancelled' && !begun.some((choice) => choice.id === id);
  return { choices, linked, sessionId, isMissing, isEarly: isMissing && offered.some(isAhead) };
}

/** The page is about this dated session from now on. */
export const shownSession = (gvSessPick: Session['id']) => ({ gvSessPick, gvSessWant: gvSessPick });

/** So is what was entered before it was chosen. */
export const pickedSession = (gvAttDay: Session['id']) => ({ ...shownSession(gvAttDay), gvAttDay });

const lineOf = (session: Row<Session>) =>
  globalThis.OEStaffChangeView?.sessionLine({ ...session, classId: '' });

/**
 * Records are kept by lesson number, so two dated lessons of one number share them. What was marked for the first is not
 * shown as the other's, and never changed for it.
 */
export function otherDay(page: Portal) {
  const { gvSessWant, gvSessLinked, gvMakeupSid } = page.state;
  if (!gvSessWant || !gvSessLinked || gvMakeupSid || gvSessWant === gvSessLinked) return null;
  const sessions = gvSchedOpts(page).answer ?? [];
  const [theirs, ours] = [gvSessLinked, gvSessWant].map((wanted) => sessions.find(({ id }) => id === wanted));
  const dayOf = (session: Row<Session> | undefined, unread: string) =>
    session ? `buổi ${lineOf(session)}` : unread;
  const byOffice =
    theirs?.status === 'cancelled' && !theirs.makeupBy
      ? 'hủy buổi này, rồi tạo buổi bù từ buổi đã nghỉ đó'
      : 'hủy buổi này, rồi tạo buổi bù từ chính buổi vừa hủy (lớp đã sang khóa mới thì mở lớp mới)';
  return {
    line: [
      `Nhật ký và điểm danh của buổi số ${currentLesson(page).sessionNo} thuộc ${dayOf(theirs, 'một buổi lịch khác')}, không phải ${dayOf(ours, 'buổi này')}.`,
      'Để buổi này có bản ghi riêng, mở nội dung đã dạy trong “Nhật ký từng buổi” của lớp, rồi chọn “Buổi lịch đã dạy”.',
      `Nếu nội dung đó cũng thuộc ngày khác, ${page.isAdminNow() ? 'hãy' : 'nhờ quản trị'} ${byOffice}.`,
    ].join(' '),
    open: () => page.setState(shownSession(gvSessLinked)),
  };
}

/** The roll as the page shows it. */
export const rollOf = (page: Portal) =>
  sheetOf(otherDay(page) ? { gvAttBase: {}, attend: {}, gvAttNote: {} } : page.state, learnersOf(page));

/** When it was told of a date that it has another lesson's records. */
const toldTaken = perActor(() => new Map<string, number>());

/**
 * A lesson's first record ties it to its date for good. Two may be taught on one day, so this is told once, and the next
 * press counts: unless another lesson has begun since, whose date could not be chosen before, or its own begins later today.
 */
export async function tellTaken(
  page: Portal,
  data: DataOperations,
  { session, sessionId, isFirst }: Tied,
): Promise<void> {
  const told = toldTaken(page);
  const tie = `${recordKey(session)} ${sessionId}`;
  const sessions = gvSchedOpts(page).answer ?? [];
  const begins = sessions.map(({ date, startMin }) => ({ date, startMin }));
  if (!isFirst || !sessionId || !hasTurned(told.get(tie) ?? 0, begins)) return;
  const { logs, att } = await data.recordsForSessions(session.classId, [sessionId]);
  const other = [...logs, ...att].find(({ sessionNo }) => Number(sessionNo) !== session.sessionNo);
  if (!other) return;
  const chosen = sessions.find(({ id }) => id === sessionId);
  const day = chosen ? ` (${lineOf(chosen)})` : '';
  const taken = `Buổi lịch đã chọn${day} có nhật ký hoặc điểm danh của buổi ${other.sessionNo}.`;
  const planned = sessions.filter(({ contentSessionNo }) => Number(contentSessionNo) === session.sessionNo);
  if (isTonightAhead(planned)) throw new Error(`${taken} ${notOffered}`);
  told.set(tie, Date.now());
  throw new Error(`${taken} Nếu hôm đó dạy cả buổi ${session.sessionNo}, bấm lưu lần nữa.`);
}

export function isReady(page: Portal): boolean {
  const { answer, busy } = stored(page);
  return answer !== null && !busy;
}

/** Asked for a date here, its teacher would choose the last lesson's. */
export const notBegun =
  'Buổi này chưa bắt đầu nên chưa lưu được. Buổi đã dạy nằm trong “Nhật ký từng buổi” của lớp.';

const notOffered = 'Buổi hôm nay chưa bắt đầu nên chưa chọn được.';

export const unnumbered =
  'Buổi bổ trợ không có số buổi theo lộ trình nên không ghi nhật ký và điểm danh ở đây.';

export function isUnnumbered(page: Portal): boolean {
  const { lesson, sessionNo } = currentLesson(page);
  return sessionNo === 0 && Boolean(lesson.no || lesson.id);
}

/** Whoever looks for tonight's date before its hour would take an earlier one. */
function isTonightAhead(sessions: readonly Row<Session>[]): boolean {
  const now = vietnamTime(Date.now());
  return sessions.some(
    ({ date, startMin = 0, status }) => date === now.date && startMin > now.minute && status !== 'cancelled',
  );
}

export interface Tied {
  readonly session: Recorded;
  readonly sessionId: Session['id'];
  /** Nothing that is stored is tied to a dated session yet. */
  readonly isFirst: boolean;
}

/** Every save passes here, so that nothing is written over a record that the page has not seen. */
export function writeGate(page: Portal, refusals: Readonly<Record<'unread' | 'unlinked', string>>) {
  const session = openSession(page);
  const { sessionId, linked, isMissing, isEarly } = scheduleLink(page);
  const other = otherDay(page);
  if (!canWrite(page)) return { refusal: 'Chưa nối Firebase. Không lưu giả trên máy.' };
  if (isUnnumbered(page)) return { refusal: unnumbered };
  if (!session || recordKey(session) !== page.state.gvLogKey || !isReady(page))
    return { refusal: refusals.unread };
  if (other) return { refusal: other.line };
  if (isEarly) return { refusal: notBegun };
  if (isMissing)
    return { refusal: refusals.unlinked + (isTonightAhead(offeredOf(page)) ? ` ${notOffered}` : '') };
  return { session, sessionId, isFirst: linked === '' };
}

export function contextLine(page: Portal): string {
  const { card, lesson } = currentLesson(page);
  return dotted(`Lớp ${card.id}`, page.sessionItemLabel(lesson.no), lesson.unit);
}
