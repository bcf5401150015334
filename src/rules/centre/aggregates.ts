/** The stored sums of attendance and hand-ins: their keys, and how each is computed. */
import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { compareText, text } from '../../common/text';
import { stampMs } from '../../common/time-stamp';
import type { Attendance, Enrollment, Submission } from '../../records';

/**
 * The aggregates that spare the portal reading every attendance row and every hand-in. Each is computed anew from the
 * source records of its one key, never adjusted by a difference, so that repeated and late runs agree.
 */
export const VERSION = 1;

/** A document id that holds no slash and is never empty, `.` or `..`. */
export function docKey(value: unknown): string {
  return encodeURIComponent(text(value)).replaceAll('.', '%2E') || '%00';
}

export function pairId(classId: unknown, uid: unknown): string {
  return `${docKey(classId)}__${docKey(uid)}`;
}

/** A row as the server has it, with time stamps, or as the page has it, with milliseconds. */
type AttendanceRow = Loose<Attendance> & { readonly at?: unknown; readonly updatedAt?: unknown };

export interface ClassLearner {
  readonly classId: string;
  readonly uid: string;
}

/** The class and learner pairs whose aggregates a change of an attendance row touches. */
export function attendancePairs(
  before: AttendanceRow | null | undefined,
  after: AttendanceRow | null | undefined,
): ClassLearner[] {
  const pairs = filled([before, after])
    .filter((row) => row.classId && row.studentUid)
    .map((row) => ({ classId: text(row.classId), uid: text(row.studentUid) }));
  const byId = new Map(pairs.map((pair) => [pairId(pair.classId, pair.uid), pair]));
  return [...byId].sort(([one], [other]) => compareText(one, other)).map(([, pair]) => pair);
}

/** The recorded sessions of one pair. `progress` stands in for the progress rules where no page has loaded them. */
export function pairSessionKeys(
  rows: Rows<AttendanceRow>,
  classId: unknown,
  progress?: Partial<OEProgressOps> | null,
): string[] {
  const { currentAttendanceRows, rowSessionKey } = progress ?? globalThis.OEProgressOps ?? {};
  if (!currentAttendanceRows || !rowSessionKey) throw new Error('Thiếu OEProgressOps.');
  const timed = filled(rows)
    .filter((row) => text(row.classId) === text(classId))
    .map((row) => ({
      ...row,
      updatedAtMs: row.updatedAtMs ?? msOf(row.updatedAt),
      atMs: row.atMs ?? msOf(row.at),
    }));
  const keys = currentAttendanceRows(timed).map((row) => rowSessionKey(row));
  return [...new Set(keys)].filter((key) => key !== '').sort();
}

export function sameKeys(
  one: readonly string[] | null | undefined,
  other: readonly string[] | null | undefined,
): boolean {
  const sorted = (keys: typeof one) => JSON.stringify([...(keys ?? [])].sort());
  return sorted(one) === sorted(other);
}

export function activeCount(rows: Rows<Loose<Enrollment>>): number {
  return filled(rows).filter(({ status }) => status === 'active').length;
}

/** The instant of a number, a stored time stamp in any of its forms, or a date text. */
export function msOf(value: unknown): number | null {
  return finite(stampMs(value) ?? Date.parse(text(value)));
}

type SubmissionRow = Loose<Submission> & { readonly submittedAt?: unknown; readonly synthetic?: unknown };

export interface SubmissionStats {
  readonly assignmentId: string;
  readonly classId: string;
  readonly studentUid: string;
  readonly parentVersion: number;
  readonly latestVersion: number;
  readonly versionCount: number;
  readonly firstSubmittedAtMs: number | null;
  readonly lastSubmittedAtMs: number | null;
  /** Rows without a usable time. */
  readonly untimed: number;
  readonly aggVersion: number;
}

type StatsRow = Loose<SubmissionStats> & { readonly id?: unknown };

/** Of the current hand-in and its versions; none without a current one. */
export function submissionStats(
  parent: SubmissionRow | null | undefined,
  versions: Rows<SubmissionRow>,
): SubmissionStats | null {
  if (!parent) return null;
  const history = filled(versions);
  const rows = [parent, ...history];
  const times = rows
    .map((row) => finite(row.submittedAtMs) ?? msOf(row.submittedAt))
    .filter((time) => time !== null)
    .sort((one, other) => one - other);
  return {
    assignmentId: text(parent.assignmentId),
    classId: text(parent.classId),
    studentUid: text(parent.studentUid),
    parentVersion: finite(parent.version) ?? 0,
    latestVersion: Math.max(0, ...rows.map((row) => finite(row.version) ?? 0)),
    versionCount: history.length,
    firstSubmittedAtMs: times[0] ?? null,
    lastSubmittedAtMs: times.at(-1) ?? null,
    untimed: rows.length - times.length,
    aggVersion: VERSION,
  };
}

const COMPARED = [
  'assignmentId',
  'classId',
  'studentUid',
  'parentVersion',
  'latestVersion',
  'versionCount',
  'firstSubmittedAtMs',
  'lastSubmittedAtMs',
  'untimed',
] as const;

export function sameStats(one: StatsRow | null | undefined, other: StatsRow | null | undefined): boolean {
  if (!one || !other) return !one && !other;
  return COMPARED.every((field) => (one[field] ?? null) === (other[field] ?? null));
}

function statsId(stats: StatsRow): string {
  return text(stats.id) || `${text(stats.assignmentId)}_${text(stats.studentUid)}`;
}

export interface FirstRow {
  readonly id: string;
  readonly assignmentId: string;
  readonly studentUid: string;
  readonly classId: string;
  readonly submittedAtMs: number;
  readonly version: 0;
  readonly synthetic: true;
}

/** The first hand-ins, for statistics only: nobody grades these rows. */
export function firstRows(stats: Rows<StatsRow>): FirstRow[] {
  return filled(stats).flatMap((row) => {
    const submittedAtMs = finite(row.firstSubmittedAtMs);
    if (submittedAtMs === null) return [];
    return {
      id: `first:${statsId(row)}`,
      assignmentId: text(row.assignmentId),
      studentUid: text(row.studentUid),
      classId: text(row.classId),
      submittedAtMs,
      version: 0,
      synthetic: true,
    };
  });
}

/** The hand-ins without an aggregate, whose history has to be read. */
export function missingStats<Row extends SubmissionRow>(parents: Rows<Row>, stats: Rows<StatsRow>): Row[] {
  const known = new Set(filled(stats).map(statsId));
  return filled(parents).filter((row) => !row.synthetic && !known.has(text(row.id)));
}

export interface AggregateSession {
  /** A stable session key: class and `#` number, or class and `@` session id. */
  readonly key?: unknown;
  readonly classId?: unknown;
  /** How many class and learner pairs know the session. */
  readonly refs?: unknown;
}

export interface AggregateAttendance {
  readonly id: string;
  readonly classId: string;
  readonly studentUid: 'agg';
  readonly status: 'present';
  readonly synthetic: true;
  readonly sessionNo?: string;
  readonly sessionId?: string;
}

/** One attendance row for each recorded session, for the rules that count a class's sessions. */
export function sessionRowsFromAgg(rows: Rows<AggregateSession>): AggregateAttendance[] {
  return filled(rows)
    .filter((row) => row.key && (finite(row.refs) ?? 0) > 0)
    .map((row) => ({
      id: `agg:${text(row.key)}`,
      classId: text(row.classId),
      studentUid: 'agg',
      status: 'present',
      synthetic: true,
      ...sessionOfKey(text(row.key)),
    }));
}

function sessionOfKey(key: string): Pick<AggregateAttendance, 'sessionNo' | 'sessionId'> {
  const hash = key.lastIndexOf('#');
  const at = key.lastIndexOf('@');
  if (hash > at && hash > 0) return { sessionNo: key.slice(hash + 1) };
  return at > 0 ? { sessionId: key.slice(at + 1) } : {};
}
