/*
 * Reduces attendance rows to the marks that count and sums them up for a learner or a class.
 * countableAttendance settles make-ups against the sessions they replace, then
 * currentAttendanceRows keeps one row per learner and session; summarizeAttendance and latestMarks
 * both run them in that order. learnerDoneCard and enrolledProgressCaption turn a finished summary
 * into short display texts.
 */
import { finite } from '../../common/number';
import { filled, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, User } from '../../records';
import { type AttendanceRow, attendanceSlotKey, sessionKeysOf } from './keys';
import { classifyAttendance, type SessionStates, supersededByMakeup } from './makeup';
import { inPeriod, type PeriodFields, type PeriodOptions, periodFields } from './period';
import { isPresent } from './status';

const NO_ATTENDANCE = 'Chưa có điểm danh';

/** One row for each learner in each session: the one marked as current, else the latest. */
export function currentAttendanceRows<Row extends AttendanceRow>(rows: Rows<Row>): Row[] {
  const slots = new Map<string, Row>();
  for (const row of filled(rows)) {
    const slot = attendanceSlotKey(row);
    const kept = slots.get(slot);
    // A tie keeps the earlier row. A replaced slot keeps its place in the Map, so the result
    // follows the first appearance of each slot.
    if (!kept || isNewer(row, kept)) slots.set(slot, row);
  }
  return [...slots.values()];
}

function isNewer(row: AttendanceRow, kept: AttendanceRow): boolean {
  if ((row.current === true) !== (kept.current === true)) return row.current === true;
  // ?? lets a stored 0 stand instead of falling back to atMs.
  const time = Number(row.updatedAtMs ?? row.atMs ?? 0);
  const keptTime = Number(kept.updatedAtMs ?? kept.atMs ?? 0);
  // An unreadable time is NaN, which differs from everything and is not greater than any number:
  // the kept row stays and the version is not compared.
  if (time !== keptTime) return time > keptTime;
  return (finite(row.version) ?? 0) > (finite(kept.version) ?? 0);
}

/** An empty map of states is not the same as none: it says that every session's state is unknown. */
export function countableAttendance<Row extends AttendanceRow>(
  rows: Rows<Row>,
  states?: SessionStates | null,
): Row[] {
  const given = filled(rows);
  if (states) {
    const classes = classifyAttendance(given, states);
    // Just 'count' passes; rows classed as pending, off, unknown or mkCancelled drop out.
    return given.filter((row) => classes[text(row.id)] === 'count');
  }
  // With no states to go by, the rows themselves decide: a make-up's row displaces the one of the
  // session it replaces.
  const superseded = supersededByMakeup(given);
  return given.filter((row) => !superseded.has(text(row.id)));
}

interface LatestMarks {
  /** 0 before the class's first roll call. */
  readonly sessionNo: number;
  readonly statusOf: ReadonlyMap<User['uid'], string>;
}

/** The marks of the furthest lesson that has any. */
export function latestMarks(rows: Rows<AttendanceRow>, classId: ClassRecord['code']): LatestMarks {
  const ofClass = filled(rows).filter((row) => text(row.classId) === classId);
  // Rows without a readable number weigh 0 here and are then passed over below, as the filter
  // wants an equal number.
  const sessionNo = ofClass.reduce((last, row) => Math.max(last, finite(row.sessionNo) ?? 0), 0);
  const marks = currentAttendanceRows(
    countableAttendance(ofClass.filter((row) => finite(row.sessionNo) === sessionNo)),
  );
  return {
    sessionNo,
    statusOf: new Map(marks.map(({ studentUid, status }) => [text(studentUid), text(status)])),
  };
}

interface AttendanceSummary extends PeriodFields {
  readonly empty: boolean;
  readonly mode: 'student' | 'class';
  /** Sessions with attendance. */
  readonly recorded: number;
  /**
   * Sessions attended in student mode; the same as presentMarks in class mode.
   */
  readonly present: number;
  /** Learners' marks over all sessions. */
  readonly marks: number;
  readonly presentMarks: number;
  readonly label: string;
  readonly detail: string;
}

interface AttendanceOptions extends PeriodOptions {
  readonly studentUid?: string | null;
  readonly classId?: string | null;
  readonly sessions?: SessionStates | null;
}

export function summarizeAttendance(
  rows: Rows<AttendanceRow>,
  options?: AttendanceOptions | null,
): AttendanceSummary {
  const { studentUid, classId, sessions } = options ?? {};
  // What counts is decided over the whole list: the make-up may lie in another period than its session.
  const counted = countableAttendance(rows, sessions).filter(
    (row) =>
      (!studentUid || text(row.studentUid) === studentUid) &&
      (!classId || text(row.classId) === classId) &&
      inPeriod('attendance', row, options),
  );
  const current = currentAttendanceRows(counted);
  const presentRows = current.filter((row) => isPresent(row.status));
  const marks = current.length;
  const presentMarks = presentRows.length;
  // Distinct sessions, not rows: two learners in one session make two marks but one recorded
  // session.
  const recorded = sessionKeysOf(current).size;
  const period = periodFields('attendance', options);
  const figures = { empty: marks === 0, recorded, marks, presentMarks };

  if (studentUid) {
    // Sessions over sessions: with lessons 1 and 2 attended and 3 missed this reads 2/3.
    const present = sessionKeysOf(presentRows).size;
    const label = `${present}/${recorded} buổi có mặt`;
    const texts = marks ? { label, detail: label } : { label: NO_ATTENDANCE, detail: '0/0 buổi đã ghi nhận' };
    return { ...figures, mode: 'student', present, ...texts, ...period };
  }
  const ratio = `${presentMarks}/${marks}`;
  const texts = marks
    ? { label: `${ratio} lượt có mặt`, detail: `${ratio} lượt điểm danh · ${recorded} buổi đã ghi nhận` }
    : { label: NO_ATTENDANCE, detail: '0/0 lượt điểm danh' };
  return { ...figures, mode: 'class', present: presentMarks, ...texts, ...period };
}

export function learnerDoneCard(summary: Partial<AttendanceSummary> | null | undefined): {
  value: string;
  caption: string;
} {
  const recorded = finite(summary?.recorded);
  // A summary with no recorded count, or 0, gets the same text as an empty one.
  if (!summary || summary.empty || !recorded) return { value: NO_ATTENDANCE, caption: '' };
  return { value: String(recorded), caption: 'Buổi đã học' };
}

export function enrolledProgressCaption(summary: Partial<AttendanceSummary> | null | undefined): string {
  // No summary yet means it is still loading, unlike a summary that is empty.
  if (!summary) return 'Đang tải…';
  return summary.empty ? 'Chưa có dữ liệu tiến độ' : text(summary.label);
}

export function emptyRatioLabel(): string {
  return '0/0';
}
