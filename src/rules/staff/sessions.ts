/*
 * Classifies a class's sessions against the Vietnam clock and works out what moving them to
 * another teacher involves. The state of a session comes first; from it the picked sessions are
 * split into those that may move and those that stay, each of the latter with a reason. The moving
 * ones can then be compared with the receiver's timetable and measured in writes. Everything here
 * is computed from its arguments, without touching a store.
 */
import { minute, overlaps } from '../../common/clock';
import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Session } from '../../records';
import { type Conflict, type Excluded, type IdSet, inSet, type SessionSummary } from './answers';
import type { Now } from './clock';

export type StaffSession = Loose<Session>;
export type StaffSessions = Rows<StaffSession>;

type SessionState = 'cancelled' | 'ended' | 'inProgress' | 'movable';

const LINKED_REASON = 'Buổi đã có điểm danh / nhật ký nối buổi — giữ giáo viên đã ghi';

/**
 * No entry for 'movable', the one state that needs no excuse for staying.
 */
export const STATE_REASON = {
  ended: 'Buổi đã kết thúc — giữ giáo viên đã dạy',
  inProgress: 'Buổi đang diễn ra — không đổi giữa buổi',
  cancelled: 'Buổi đã hủy',
} as const;

/** The most writes that one operation may make. */
export const WRITE_LIMIT = 450;

export function summaryOf(session: StaffSession): SessionSummary {
  return {
    id: session.id,
    classId: text(session.classId),
    date: text(session.date),
    startMin: minute(session.startMin),
    endMin: minute(session.endMin),
    staffUid: text(session.staffUid),
    room: text(session.room),
  };
}

/**
 * The order of the checks decides: cancellation beats any date, and without a current day
 * everything else is movable. At minute 600 today, a session from 540 to 600 has ended, one from
 * 600 to 660 is in progress and one from 601 is movable.
 */
export function sessionState(
  session: StaffSession | null | undefined,
  now: Now | null | undefined,
): SessionState {
  if (!session || session.status === 'cancelled') return 'cancelled';
  if (!now?.today) return 'movable';
  const date = text(session.date);
  // Dates compare as strings. A session without one sorts before today and so counts as ended,
  // which keeps it from being moved.
  if (date !== now.today) return date < now.today ? 'ended' : 'movable';
  // The end is tested before the start, since an ended session has also begun and would otherwise
  // pass as in progress.
  if (minute(session.endMin) <= now.nowMin) return 'ended';
  return minute(session.startMin) <= now.nowMin ? 'inProgress' : 'movable';
}

/** Parts the picked sessions into those that may change teacher and those that keep theirs. */
export function splitSessions(
  sessions: StaffSessions,
  pick: (session: StaffSession) => boolean,
  now: Now,
  linked: IdSet | null | undefined,
): { readonly moving: readonly StaffSession[]; readonly excluded: readonly Excluded[] } {
  const moving: StaffSession[] = [];
  const excluded: Excluded[] = [];
  for (const session of filled(sessions)) {
    // Sessions without an id are left out of both lists, like those that were not picked.
    if (!session.id || !pick(session)) continue;
    const state = sessionState(session, now);
    // The state gives the reason first; a record link matters only for sessions that could
    // otherwise move.
    if (state !== 'movable') excluded.push({ session: summaryOf(session), reason: STATE_REASON[state] });
    else if (inSet(linked, text(session.id))) {
      excluded.push({ session: summaryOf(session), reason: LINKED_REASON });
    } else moving.push(session);
  }
  // Sorting in place touches only the local array, not the caller's sessions. Excluded sessions
  // keep the order of the input.
  return { moving: moving.sort(byTime), excluded };
}

function byTime(a: StaffSession, b: StaffSession): number {
  const [one, other] = [text(a.date), text(b.date)];
  if (one !== other) return one < other ? -1 : 1;
  return minute(a.startMin) - minute(b.startMin);
}

/** A class's own session lists may leave out the class. */
export function isOfClass(session: StaffSession, classId: string): boolean {
  return !session.classId || text(session.classId) === classId;
}

/** What the teacher has taught or begun today, and so still has to record today. */
export function startedToday(
  sessions: StaffSessions,
  uid: string,
  now: Now,
  classId = '',
): readonly StaffSession[] {
  // With the default empty class id, the sessions of all classes count.
  return filled(sessions).filter(
    (session) =>
      text(session.staffUid) === uid &&
      text(session.date) === now.today &&
      (!classId || isOfClass(session, classId)) &&
      ['ended', 'inProgress'].includes(sessionState(session, now)),
  );
}

export function teacherConflicts(
  moving: StaffSessions,
  receiverSessions: StaffSessions,
  toUid: unknown,
): readonly Conflict[] {
  const set = filled(moving).map(summaryOf);
  // The receiver's list can contain the moving sessions themselves; without this set they would
  // conflict with their own copies.
  const movingIds = new Set(set.map(({ id }) => text(id)));
  // Filtering must come before the summaries, which no longer carry the status.
  const taught = filled(receiverSessions)
    .filter(
      (session) =>
        session.status !== 'cancelled' &&
        !movingIds.has(text(session.id)) &&
        text(session.staffUid) === text(toUid),
    )
    .map(summaryOf);
  const withTaught = set.flatMap((session) =>
    taught
      .filter((other) => overlap(session, other))
      .map((other): Conflict => ({ kind: 'receiver', session, other })),
  );
  // Comparing each session only with those after it reports a pair once and no session against
  // itself.
  const amongThemselves = set.flatMap((session, index) =>
    set
      .slice(index + 1)
      .filter((other) => overlap(session, other))
      .map((other): Conflict => ({ kind: 'inSet', session, other })),
  );
  return [...withTaught, ...amongThemselves];
}

function overlap(a: SessionSummary, b: SessionSummary): boolean {
  // The minutes say nothing about the day, so the dates must match as well.
  return a.date === b.date && overlaps(a, b);
}

/** Two writes a session, one for each day's schedule, and a few of the operation's own. */
export function estimateWrites(sessions: StaffSessions, extra = 0): number {
  const rows = filled(sessions);
  // Three sessions on two dates with 2 extra writes give 6 + 2 + 2 + 3 = 13. Sessions on the same
  // day share one schedule write, hence the set of dates.
  return 2 * rows.length + new Set(rows.map((session) => text(session.date))).size + extra + 3;
}
