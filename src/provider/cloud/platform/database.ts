import type {
  Transaction as ClientTransaction,
  DocumentData,
  DocumentReference,
  SetOptions,
} from 'firebase/firestore';
import type { Unread } from '../../../common/record';
import type * as Stored from '../../../records';
import type { SubmissionStats } from '../../../rules/centre/aggregates';
import type { AggregateState, Row } from '../../contract';
import { Collection, type Connection, type Doc, type Fields, rowOf, segment } from './query';

export interface Writer {
  set<T>(doc: Doc<T>, record: NoInfer<Fields<T>>): void;
  /** Keeps the stored fields that it doesn't name. */
  merge<T>(doc: Doc<T>, fields: NoInfer<Fields<T>>): void;
  /** As `merge`, but the record must exist. */
  update<T>(doc: Doc<T>, fields: NoInfer<Fields<T>>): void;
}

interface Transaction extends Writer {
  read<T>(doc: Doc<T>): Promise<Row<T> | null>;
}

/** What a write needs of the client's transaction. */
interface Writes {
  set(ref: DocumentReference, record: DocumentData, options: SetOptions): unknown;
  update(ref: DocumentReference, fields: DocumentData): unknown;
}

const writerOver = (writes: Writes): Writer => ({
  set: (doc, record) => void writes.set(doc.ref, record, {}),
  merge: (doc, fields) => void writes.set(doc.ref, fields, { merge: true }),
  update: (doc, fields) => void writes.update(doc.ref, fields),
});

/** Older records kept the staff's note themselves. */
type StoredMaterial = Stored.Material & Readonly<{ archivedAt: unknown; sourceNote: string }>;

/** The centre's database, for the length of one account's visit. */
export function openDatabase(connection: Connection) {
  const { client, store, visit } = connection;
  const collection = <T>(...path: readonly string[]) =>
    new Collection<T>(connection, path.map(segment).join('/'));
  const auditLog = collection<Stored.AuditEntry>('auditLog');

  const transact = <Answer>(steps: (attempt: ClientTransaction) => Promise<Answer>): Promise<Answer> =>
    visit.during(() => client.runTransaction(store, (attempt) => visit.during(() => steps(attempt))));

  /**
   * All of it is written, or none. Not with the client's batches: without a connection they answer nothing and land
   * whenever it returns, over whatever has been written since.
   */
  const write = (fill: (writer: Writer) => void): Promise<void> => {
    const steps: ((attempt: Writes) => unknown)[] = [];
    fill(
      writerOver({
        set: (...said) => steps.push((attempt) => attempt.set(...said)),
        update: (...said) => steps.push((attempt) => attempt.update(...said)),
      }),
    );
    return transact(async (attempt) => {
      for (const step of steps) step(attempt);
    });
  };

  const now = () => client.serverTimestamp();
  const auditEntry = (action: string, details: Unread) => ({
    action,
    ...details,
    byUid: visit.uid,
    at: now(),
  });

  return {
    uid: visit.uid,
    untilSignOut: (stop: () => void) => visit.until(stop),
    now,
    timeAt: (ms: number) => client.Timestamp.fromMillis(ms),
    removed: () => client.deleteField(),
    /** Who changed a record, and when. */
    signature: () => ({ byUid: visit.uid, updatedAt: now() }),
    write,
    auditEntry,
    audit: (action: string, details: Unread) =>
      write((batch) => batch.set(auditLog.newDoc(), auditEntry(action, details))),

    /**
     * The client runs the steps again after a conflict, and also when only the answer to their commit was lost. So
     * they must recognise their own result.
     */
    transaction: <Answer>(steps: (transaction: Transaction) => Promise<Answer>): Promise<Answer> =>
      transact((attempt) =>
        steps({
          ...writerOver(attempt),
          async read<T>(doc: Doc<T>) {
            const found = await attempt.get(doc.ref);
            return found.exists() ? rowOf<T>(found) : null;
          },
        }),
      ),

    users: collection<Stored.User>('users'),
    people: collection<Stored.Person>('people'),
    familyLinks: collection<Stored.FamilyLink>('familyLinks'),
    staffProfiles: collection<Stored.StaffProfile>('staffProfiles'),
    campuses: collection<Stored.Campus & Stored.Room>('campuses'),
    rooms: collection<Stored.Campus & Stored.Room>('rooms'),

    classes: collection<Stored.ClassRecord>('classes'),
    enrollments: collection<Stored.Enrollment>('enrollments'),
    sessions: collection<Stored.Session & Stored.SessionPrivate>('sessions'),
    sessionPrivate: (id: string) => collection<Stored.SessionPrivate>('sessions', id, 'private').doc('meta'),
    sessionLogs: collection<Stored.SessionLog>('sessionLogs'),
    attendance: collection<Stored.Attendance>('attendance'),
    attendanceEdits: (id: string) => collection<Stored.AttendanceEdit>('attendance', id, 'edits'),

    curriculum: collection<Stored.StaffCurriculum>('curriculum'),
    sessionPlans: (classId: string) => collection<Stored.SessionPlan>('classes', classId, 'sessionPlans'),
    sessionStandards: (programId: string) =>
      collection<Stored.SessionStandard>('programs', programId, 'sessionStandards'),
    materials: collection<StoredMaterial>('materials'),
    staffNote: (id: string) =>
      collection<Stored.MaterialStaffMeta>('materials', id, 'staffMeta').doc('source'),

    assignments: collection<Stored.Assignment>('assignments'),
    submissions: collection<Stored.Submission>('submissions'),
    versions: (id: string) => collection<Stored.Submission>('submissions', id, 'versions'),
    grades: collection<Stored.Grade>('grades'),
    progress: collection<Stored.Progress>('progress'),
    progressReports: collection<Stored.ProgressReport>('progressReports'),

    siteContent: collection<Stored.SiteContent>('siteContent'),
    auditLog,

    // The server keeps these.
    aggMeta: collection<AggregateState>('aggMeta'),
    aggSessions: collection<Stored.SessionAggregate>('aggSessions'),
    aggClassSeats: collection<{ classId: string; active: number }>('aggClassSeats'),
    submissionStats: collection<SubmissionStats & Pick<Stored.Submission, 'assignmentId'>>('submissionStats'),
    certStamps: collection<{ n: number }>('certStamps'),
  };
}

export type Database = ReturnType<typeof openDatabase>;
