import type { ClassRecord, ClassStatus, ProgramId, User } from '../../records';
import type { Choice, FormNumber, OfflineEcho, Page, Paging, Retryable, Row, Written } from './shapes';

export type ClassRow = Row<ClassRecord> &
  Readonly<{
    /** On the phone: the teacher only stands in at single sessions of this class. */
    sessionOnly?: boolean;
  }>;

export type ClassFilters = Readonly<{
  programId?: ProgramId;
  status?: Choice<ClassStatus>;
  staffUid?: User['uid'];
  /** In the cloud the beginning of a code; offline any part of code or name. */
  q?: string;
}>;

/** A room of the catalogue, as a class keeps it. */
export type ClassPlace = Partial<Pick<ClassRecord, 'roomId' | 'campusId' | 'campusLabel' | 'room'>>;

export type ClassInput = Readonly<{
  code: ClassRecord['code'];
  programId: ProgramId;
  sched?: string;
  room?: string;
  status?: ClassStatus;
  place?: ClassPlace | null;
}>;

/** The phone's editor writes these with the class. The cloud ignores them: seats and teachers have writes of their own. */
type PhoneClassFields = Partial<Pick<ClassRecord, 'programName' | 'capacity' | 'staffUids'>>;

export type NewClassInput = ClassInput &
  PhoneClassFields &
  Readonly<{
    /** The first teacher. Later ones come through `classReassignStaff`. */
    staffUid?: User['uid'];
    /** Lets a retry recognise the class as its own. */
    createKey?: string;
  }>;

export type ClassEditInput = ClassInput &
  PhoneClassFields &
  Retryable &
  Readonly<{ id?: ClassRecord['code'] }>;

export type CapacityInput = Retryable & Readonly<{ classId: ClassRecord['code']; capacity: FormNumber }>;
export type CapacityAnswer = Written & Partial<ClassRecord>;

export type TeacherClasses = Readonly<{
  rows: readonly ClassRow[];
  /** Until one of the teacher's terms next begins or ends, by the server's clock; null when none does. */
  waitMs: number | null;
  nextChangeAtMs?: number | null;
  nowMs?: number | null;
}>;

export type TeacherClassesQuery = Readonly<{ after?: ClassRecord['code']; limit?: number }>;
export type TeacherClassesPage = Readonly<{
  rows: readonly ClassRow[];
  more: boolean;
  nextChangeAtMs: number | null;
  nowMs: number;
}>;

/** How far a class has come; `done` and `total` are null where the caller may not know. */
export type ClassSummary = Readonly<{
  classId: ClassRecord['code'];
  done: number | null;
  total: number | null;
  teachers: readonly Pick<User, 'uid' | 'name'>[];
}>;

export interface ClassOperations {
  /** A parent's are those of the selected child; an administrator's are all. */
  myClasses(): Promise<ClassRow[]>;
  gvMyClassesAll(): Promise<TeacherClasses>;
  listClassesPage(filters?: ClassFilters & Paging): Promise<Page<ClassRow> & { readonly search?: boolean }>;
  /** Like every count: null where the caller may not know, or the server cannot count. */
  countClasses(filters?: ClassFilters): Promise<number | null>;
  classesByIds(ids: readonly ClassRecord['code'][]): Promise<ClassRow[]>;
  /** Where they teach, will teach or have taught. */
  classesOfStaff(uids: readonly User['uid'][]): Promise<ClassRow[]>;
  classesOfStudent(uid: User['uid']): Promise<ClassRow[]>;
  /** The seats that are taken. In the cloud a class without a count is missing, not 0. */
  classSeatsFor(classIds: readonly ClassRecord['code'][]): Promise<Record<ClassRecord['code'], number>>;
  /** How many learners a publication reaches. */
  classAudience(classId: ClassRecord['code']): Promise<{ readonly hv: number | null }>;
  createClass(input: NewClassInput): Promise<OfflineEcho<ClassRecord>>;
  updateClass(input: ClassEditInput): Promise<OfflineEcho<ClassRecord>>;
  setClassCapacity(
    classId: ClassRecord['code'],
    capacity: FormNumber,
    extra?: Retryable,
  ): Promise<CapacityAnswer>;
  /** Only on the phone. */
  mobileClassSummary(classId: ClassRecord['code']): Promise<ClassSummary>;
}
