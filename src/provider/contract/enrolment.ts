import type { ClassRecord, Enrollment, Person, Session, User } from '../../records';
import type { ClashCheck, Confirmable } from './clashes';
import type { ClassRow } from './classes';
import type { Cursor, LearnerKey, NextPage, OnError, Retryable, Row, Unsubscribe, Written } from './shapes';

export type RosterRow = Partial<Enrollment> &
  Readonly<{
    /** The person's id where there is no account. */
    uid: string;
    name: string;
    enrollId: Enrollment['id'];
    /** The cloud gives it only in a page of the roster. */
    key?: LearnerKey;
  }>;

/** `current` are the active enrolments among `all`. */
export type Roster<Learner = RosterRow> = Readonly<{ current: readonly Learner[]; all: readonly Learner[] }>;

/** What a substitute teacher sees of a learner, too. */
export type SessionLearner = Pick<RosterRow, 'uid' | 'name' | 'enrollId' | 'status'>;

export type RosterPart = 'current' | 'history';
export type RosterQuery = Readonly<{
  classId: ClassRecord['code'];
  part?: RosterPart;
  q?: string;
  after?: Cursor;
}>;
export type RosterPageRow = RosterRow & Readonly<{ key: LearnerKey }>;
/** `active` counts the whole class, whatever is searched for. */
export type RosterPage = NextPage<RosterPageRow> & Readonly<{ active: number }>;

export type EndStatus = Exclude<Enrollment['status'], 'active'>;
export type EnrollOptions = Retryable & Confirmable & Readonly<{ personId?: Person['id'] }>;

/** The server is told one of the two. */
type NamedLearner = EnrollOptions & Readonly<{ studentUid?: User['uid'] }>;
export type EnrollInput = NamedLearner & Readonly<{ classId: ClassRecord['code'] }>;
export type UnenrollInput = EnrollInput & Readonly<{ status?: EndStatus }>;
export type TransferInput = NamedLearner &
  Readonly<{ fromClassId: ClassRecord['code']; toClassId: ClassRecord['code'] }>;

/** `already`: the learner was in the class before, and nothing was written. */
export type EnrollAnswer = Written & Partial<Enrollment> & Readonly<{ already?: boolean }>;

export type EnrollPreviewQuery = Readonly<{
  classId: ClassRecord['code'];
  keys: readonly LearnerKey[];
  clashTo?: string;
  clashThrough?: ClashCheck['through'];
  fromClassId?: ClassRecord['code'];
}>;

/** The timetable is checked only for a learner who could join. A warning's key is `ack`, else `clashKey`. */
export type EnrollPreviewRow = Partial<ClashCheck> &
  Readonly<{
    key: LearnerKey;
    label: string;
    status: 'ok' | 'already' | 'full' | 'blocked';
    reason?: string;
    ack?: string;
    clashKey?: string;
    /** The class has no coming session to check. */
    noSchedule?: boolean;
  }>;

export type EnrollPreview = Readonly<{
  classId: ClassRecord['code'];
  capacity: number | null;
  rows: readonly EnrollPreviewRow[];
}>;

/** A learner's or child's enrolments of every status, or a teacher's classes of the moment. */
export type Membership =
  | Readonly<{ kind: 'enrollments'; rows: readonly Row<Enrollment>[]; studentUid?: User['uid'] }>
  | Readonly<{ kind: 'classes'; rows: readonly ClassRow[] }>;

export interface EnrolmentOperations {
  roster(classId: ClassRecord['code']): Promise<Roster>;
  /** Only on the phone: also for the substitute of that session. */
  rosterForSession(sessionId: Session['id']): Promise<Roster<SessionLearner>>;
  classRosterPage(
    classId: ClassRecord['code'],
    part: RosterPart,
    q?: string,
    after?: Cursor,
  ): Promise<RosterPage>;
  listEnrollments(): Promise<Row<Enrollment>[]>;
  listEnrollmentsFor(ids: readonly (User['uid'] | Person['id'])[]): Promise<Row<Enrollment>[]>;
  enrollStudent(classId: ClassRecord['code'], key: LearnerKey, extra?: EnrollOptions): Promise<EnrollAnswer>;
  /** Withdraws unless told otherwise. */
  unenrollStudent(
    classId: ClassRecord['code'],
    key: LearnerKey,
    status?: EndStatus,
    extra?: EnrollOptions,
  ): Promise<EnrollAnswer>;
  /** Only in the cloud. */
  transferStudent(
    fromClassId: ClassRecord['code'],
    toClassId: ClassRecord['code'],
    key: LearnerKey,
    extra?: EnrollOptions,
  ): Promise<EnrollAnswer>;
  /** Only in the cloud. Writes nothing. */
  enrollPreview(
    classId: ClassRecord['code'],
    keys: readonly LearnerKey[],
    clashTo?: string,
    clashThrough?: ClashCheck['through'],
    fromClassId?: ClassRecord['code'],
  ): Promise<EnrollPreview>;
  /** Like every watcher: the cloud calls back at each change, the offline provider at most once. */
  watchMyMembership(
    onSnap: (membership: Membership) => void,
    onError?: OnError,
    options?: { readonly studentUid?: User['uid'] },
  ): Unsubscribe;
}
