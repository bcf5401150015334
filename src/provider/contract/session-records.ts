/** What a teacher records of a session: its log and each learner's attendance, kept by class and lesson number. */
import type {
  Attendance,
  AttendanceEdit,
  ClassRecord,
  Session,
  SessionAggregate,
  SessionLog,
  User,
} from '../../records';
import type { ClassScope, Cursor, FormNumber, Page, Row } from './shapes';

/** A make-up's records lie apart from those of the regular session of the same number: `makeupSid` asks for them. */
export type RecordContext = Readonly<{ sessionId?: Session['id']; makeupSid?: Session['id'] }>;

/** A text that is left out stays as it is stored. The cloud writes nothing when `attemptId` is that of the stored log. */
export type SessionLogInput = Pick<SessionLog, 'taught'> &
  Partial<
    Pick<SessionLog, 'sessionId' | 'homework' | 'speakingLink' | 'generalNote' | 'nextWork' | 'attemptId'>
  >;

/** What is left out stays as it is stored. */
export type AttendanceInput = Pick<Attendance, 'status'> &
  Partial<Pick<Attendance, 'sessionId' | 'note' | 'hw'>>;

/** One learner's entry in the attendance of one session. */
export type AttendanceMark = Partial<Pick<Attendance, 'status' | 'note' | 'hw' | 'byUid' | 'sessionId'>> &
  Readonly<{ atMs?: number | null; updatedAtMs?: number | null }>;

export type AttendanceFilters = ClassScope & Readonly<{ sessionNo?: FormNumber | null }>;

/** What the reader of an attendance row needs to know of its cancelled session or make-up. */
export type SessionContext = Readonly<{
  status: string;
  makeupOf: Session['id'] | '';
  makeupBy: Session['id'] | '';
  contentSessionNo: number | null;
}>;

export type SessionRecords = Readonly<{ logs: readonly Row<SessionLog>[]; att: readonly Row<Attendance>[] }>;

/** `missingField`: the record has no `sessionId` at all, rather than an empty one. */
export type UnmappedRow = Row<Attendance & SessionLog> & Readonly<{ missingField: boolean }>;

/** Of `scanned` records, those that name no dated session. A page may be empty and still have more behind it. */
export type UnmappedPage = Page<UnmappedRow> & Readonly<{ scanned: number }>;

export type ClassSessionSummary = Readonly<{
  agg: readonly Partial<SessionAggregate>[];
  logs: readonly Row<SessionLog>[];
}>;

export interface SessionRecordOperations {
  sessionLog(
    classId: ClassRecord['code'],
    sessionNo: FormNumber,
    context?: RecordContext,
  ): Promise<Row<SessionLog> | null>;
  listSessionLogs(filters?: Pick<ClassScope, 'classId'>): Promise<Row<SessionLog>[]>;
  /** The cloud answers `id` and `reused` alone. */
  saveSessionLog(
    classId: ClassRecord['code'],
    sessionNo: FormNumber,
    input: SessionLogInput,
  ): Promise<Row<SessionLog> & { readonly reused?: boolean }>;

  attendanceOf(
    classId: ClassRecord['code'],
    sessionNo: FormNumber,
    context?: RecordContext,
  ): Promise<Record<User['uid'], AttendanceMark>>;
  listAttendance(filters?: AttendanceFilters): Promise<Row<Attendance>[]>;
  listAttendanceEdits(
    classId: ClassRecord['code'],
    sessionNo: FormNumber,
    studentUid: User['uid'],
    context?: RecordContext,
  ): Promise<Row<AttendanceEdit>[]>;
  /** The cloud answers the `id` alone. */
  saveAttendance(
    classId: ClassRecord['code'],
    sessionNo: FormNumber,
    studentUid: User['uid'],
    input: AttendanceInput,
  ): Promise<Row<Attendance>>;

  /** The cancelled sessions and the make-ups; in the cloud of the first 20 classes. */
  attendanceSessionContext(
    classIds: readonly ClassRecord['code'][],
  ): Promise<Record<Session['id'], SessionContext>>;
  /** One lesson number for each record that names the session, repeats included. */
  sessionRecordNos(sessionId: Session['id']): Promise<number[]>;
  recordsForSessions(
    classId: ClassRecord['code'],
    sessionIds: readonly Session['id'][],
  ): Promise<SessionRecords>;
  unmappedRecordsPage(
    classId: ClassRecord['code'],
    collection: 'attendance' | 'sessionLogs',
    cursor?: Cursor,
  ): Promise<UnmappedPage>;
  classSessionSummary(classIds: readonly ClassRecord['code'][]): Promise<ClassSessionSummary>;
}
