/** Teachers: their profiles, and the changes of who teaches what, which only the server makes. */
import type {
  AttendanceCode,
  AvailabilityWindow,
  ClassRecord,
  ProgramId,
  Session,
  StaffProfile,
  User,
} from '../../records';
import type { RefusalDetails } from '../../rules/staff/answers';
import type { ReassignMode } from '../../rules/staff/reassign';
import type { AccountInput, UserRow } from './accounts';
import type { Cursor, NextPage, Retryable, Written } from './shapes';

export type StaffFilters = Readonly<{
  q?: string;
  title?: string;
  program?: ProgramId;
  status?: string;
  after?: Cursor;
}>;

/** Offline the rows are plain accounts, without `profile`. */
export type StaffRow = UserRow &
  Readonly<{ profile?: Pick<StaffProfile, 'staffCode' | 'title' | 'programs' | 'availability'> | null }>;

/** `filteredAfterRead`: the filters thinned the page out, so a short page is not the end. */
export type StaffPage = NextPage<StaffRow> & Readonly<{ filteredAfterRead?: boolean }>;

/** The times of a window are HH:MM, as typed. */
export type AvailabilityInput = Pick<AvailabilityWindow, 'from' | 'to' | 'days'> &
  Readonly<{ start: string; end: string }>;

export type StaffProfileInput = Pick<User, 'uid'> &
  Partial<Pick<StaffProfile, 'staffCode' | 'title' | 'note' | 'programs'>> &
  Readonly<{ availability?: readonly AvailabilityInput[] }>;

export type ReassignInput = Readonly<{
  classId: ClassRecord['code'];
  mode: ReassignMode;
  /** Who comes; with `remove`, the co-teacher who goes. */
  toUid: User['uid'];
  fromUid?: User['uid'];
  /** A date. */
  effectiveFrom: string;
}>;

/** `due`: the change holds at once. */
export type ReassignAnswer = Written & Readonly<{ moved: number; due: boolean; effectiveMs: number }>;

/** Without a receiver, a teacher who still has classes is not stopped. */
export type HandoverInput = AccountInput & Readonly<{ toUid?: User['uid'] }>;

export type StaffChangeQuery =
  | (ReassignInput & Readonly<{ kind: 'reassign' }>)
  | Readonly<{ kind: 'handover'; uid: User['uid']; toUid: User['uid'] }>;

/** A change that would be refused is an answer too: `ok` is false, and `reason` says why. */
export type StaffChangePreview = Readonly<RefusalDetails> &
  Readonly<{ ok: boolean; reason?: string; due?: boolean; effectiveMs?: number }>;

/** Ties records that name no dated session to one. `v` is the version that was shown: a changed record is refused. */
export type RecordReviewInput = Retryable &
  Readonly<{
    classId: ClassRecord['code'];
    items: readonly Readonly<{ path: string; v: number | null; sessionId: Session['id'] }>[];
  }>;
export type RecordReviewAnswer = Written & Readonly<{ count: number; remaining: number }>;

/** `sessionNo` for a session that does not name its lesson yet. */
export type SubstituteQuery = Readonly<{ sessionId: Session['id']; sessionNo?: number }>;
export type SubstituteContext = Readonly<{
  session?: Pick<Session, 'id' | 'classId'>;
  /** With the mark that somebody else has given. */
  students: readonly (Pick<User, 'uid' | 'name'> & { readonly mark?: AttendanceCode })[];
  /** Somebody else has written the session's log. */
  hasLog?: boolean;
}>;

/** The least that a substitute records of the one session that is theirs. */
export type SubstituteRecordInput = Retryable &
  Readonly<{
    sessionId: Session['id'];
    sessionNo: number;
    taught: string;
    homework?: string;
    generalNote?: string;
    /** Only the learners who were marked. */
    attendance: Readonly<Record<User['uid'], AttendanceCode>>;
  }>;
/** `attendance` counts the rows written. */
export type SubstituteRecordAnswer = Written & Readonly<{ attendance: number }>;

export interface StaffOperations {
  staffDirectory(filters?: StaffFilters): Promise<StaffPage>;
  /** Offline, a teacher without a profile is answered with the account. */
  getStaffProfile(uid: User['uid']): Promise<Partial<StaffProfile & User> | null>;
  /** Only in the cloud. */
  staffProfileSave(input: StaffProfileInput, opId?: string): Promise<Written>;
}
