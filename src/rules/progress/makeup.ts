import { isMakeupRecord } from '../../common/centre/makeup-record';
import { groupedBy } from '../../common/lists';
import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Session } from '../../records';
import type { AttendanceRow } from './keys';

/**
 * The cancelled sessions and the make-ups of the classes in view, by id. A session that is not in it is one whose
 * state is unknown.
 */
export type SessionStates = Readonly<
  Record<string, Loose<Pick<Session, 'status' | 'makeupOf' | 'makeupBy' | 'contentSessionNo'>>>
>;

/**
 * `count`: counted. `off`: its session was cancelled or made up. `pending`: cancelled, the make-up has no record
 * yet. `mkCancelled`: taken at a make-up that was cancelled or replaced. `unknown`: nobody knows the session's state.
 */
type RowClass = 'count' | 'off' | 'pending' | 'mkCancelled' | 'unknown';

/** Which rows count when a session was cancelled and made up: at most one for a learner and a content number. */
export function classifyAttendance(
  rows: Rows<AttendanceRow>,
  states: SessionStates | null | undefined,
): Record<string, RowClass> {
  const classes = contentGroups(filled(rows)).flatMap((group) => classifyGroup(group, stateReader(states)));
  return Object.fromEntries(classes);
}

type StateOf = (sessionId: unknown) => SessionStates[string] | undefined;

function stateReader(states: SessionStates | null | undefined): StateOf {
  return (sessionId) => {
    const id = text(sessionId);
    return states && Object.hasOwn(states, id) ? states[id] : undefined;
  };
}

function classifyGroup(group: readonly AttendanceRow[], stateOf: StateOf): readonly [string, RowClass][] {
  const isLive = (sessionId: unknown) => {
    const state = stateOf(sessionId);
    return state !== undefined && state.status !== 'cancelled';
  };
  const makeups = group.filter(isMakeupRecord);
  const touched = group.some(({ sessionId }) => {
    const state = stateOf(sessionId);
    return state?.status === 'cancelled' || Boolean(state?.makeupBy);
  });
  if (makeups.length === 0 && !touched) return group.map((row) => [text(row.id), 'count']);

  const [counted] = makeups
    .filter(({ sessionId }) => isLive(sessionId))
    .sort((one, other) => savedAt(other) - savedAt(one));
  const makeupPending = group.some((row) => !isMakeupRecord(row) && isLive(stateOf(row.sessionId)?.makeupBy));

  const classOf = (row: AttendanceRow): RowClass => {
    const state = stateOf(row.sessionId);
    if (isMakeupRecord(row)) {
      if (!state) return 'unknown';
      return row === counted ? 'count' : 'mkCancelled';
    }
    if (counted) return 'off';
    if (state?.status === 'cancelled') return makeupPending ? 'pending' : 'off';
    return text(row.sessionId) && !state ? 'unknown' : 'count';
  };
  return group.map((row) => [text(row.id), classOf(row)]);
}

function savedAt(row: AttendanceRow): number {
  return finite(row.updatedAtMs) || finite(row.atMs) || 0;
}

/** The rows of one learner for one content number of one class. */
function contentGroups(rows: readonly AttendanceRow[]): AttendanceRow[][] {
  const keyOf = (row: AttendanceRow) =>
    JSON.stringify([text(row.classId), finite(row.sessionNo), text(row.studentUid)]);
  return [...groupedBy(rows, keyOf).values()];
}

/** Without the sessions' states the ids decide: a make-up record replaces the other rows of its content. */
export function supersededByMakeup(rows: Rows<AttendanceRow>): Set<string> {
  const groups = contentGroups(filled(rows)).filter((group) => group.some(isMakeupRecord));
  return new Set(groups.flat().flatMap((row) => (isMakeupRecord(row) ? [] : [text(row.id)])));
}
