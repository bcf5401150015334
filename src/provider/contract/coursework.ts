/** Assignments, what learners hand in for them, and the grades. */
import type { Assignment, ClassRecord, Grade, Submission } from '../../records';
import type { SubmissionStats } from '../../rules/centre/aggregates';
import type { LearnerAssignment } from '../../rules/materials/assignment-list';
import type { ClassScope, Cursor, FormNumber, OfflineEcho, Page, Paging, Row } from './shapes';

/** In the cloud, learners and parents get no `materialId` or `rubric`: `hasMaterial` tells them that there is a file. */
export type ListedAssignment = Row<
  Omit<Assignment, keyof LearnerAssignment> & Omit<LearnerAssignment, 'status'> & Pick<Assignment, 'status'>
>;

/** Without an `id`, or with one that is not stored yet, it makes a new draft. The class never changes. */
export type AssignmentInput = Pick<Assignment, 'classId' | 'title'> &
  Partial<Pick<Assignment, 'id' | 'instructions' | 'rubric' | 'materialId'>> &
  Readonly<{
    sessionNo?: FormNumber | null;
    maxScore?: FormNumber;
    /** A date and time as text; empty takes the due time away. */
    dueAt?: string;
    dueAtMs?: number | null;
  }>;

export type AssignmentQuery = Readonly<{ classId: ClassRecord['code']; assignmentId: Assignment['id'] }>;
export type AssignmentAnswer = Readonly<{ ok: boolean; assignment?: LearnerAssignment }>;

export type WorkFilters = ClassScope & Readonly<{ assignmentId?: Assignment['id'] }>;

/** A row of `listSubmissions` will do. The cloud goes by its `id`, the offline provider by assignment and learner. */
export type SubmissionName = Pick<Row<Submission>, 'id' | 'classId' | 'assignmentId' | 'studentUid'>;

/** In the cloud `id` is the submission's and `verDoc` the version's, and the current version is among them. */
export type VersionRow = Row<Submission> & Readonly<{ verDoc?: string }>;

export type WorkInput = Pick<Submission, 'assignmentId' | 'classId'> &
  Partial<Pick<Submission, 'text' | 'attemptId'>> &
  Readonly<{
    /** The grade that the learner sees, so that the file that it was given for is never overwritten. */
    grade?: Partial<Pick<Grade, 'version'>> | null;
  }>;

export type SubmitAnswer = Pick<Submission, 'id' | 'version' | 'attemptId'> &
  Readonly<{
    /** In the cloud: this attempt had arrived before, and nothing was stored now. */
    reused?: boolean;
    /** Only offline. */
    submission?: Row<Submission>;
  }>;

/** `version` is the one that the teacher read: when a newer one has come, the grade fails as `work-version-changed`. */
export type GradeInput = Pick<Grade, 'assignmentId' | 'studentUid' | 'version'> &
  Readonly<{ score: FormNumber; comment?: string }>;

/** How one assignment stands in its class. */
export type WorkStats = Readonly<
  Record<'submitted' | 'toGrade' | 'draftGrades' | 'published' | 'missing', number>
>;
export type ClassWorkQuery = Readonly<{ classId: ClassRecord['code']; ids: readonly Assignment['id'][] }>;
export type ClassWorkStats = Readonly<{ stats: Readonly<Record<Assignment['id'], WorkStats>> }>;

export interface CourseworkOperations {
  listAssignments(filters?: Pick<ClassScope, 'classId'>): Promise<ListedAssignment[]>;
  listAssignmentsPage(
    classId: ClassRecord['code'],
    cursor?: Cursor,
    limit?: number,
  ): Promise<Page<Row<Assignment>>>;
  /** The cloud answers the `id` alone. */
  saveAssignment(input: AssignmentInput): Promise<Row<Assignment>>;
  publishAssignment(id: Assignment['id'], on: boolean): Promise<OfflineEcho<Assignment>>;

  listSubmissions(filters?: WorkFilters): Promise<Row<Submission>[]>;
  listSubmissionStats(filters?: WorkFilters): Promise<Row<SubmissionStats>[]>;
  /** A list with `all`, else a page. */
  listSubmissionVersions(
    submission: SubmissionName,
    options?: Paging & { readonly all?: boolean },
  ): Promise<VersionRow[] | Page<VersionRow>>;
  submitWork(input: WorkInput, file?: File | null): Promise<SubmitAnswer>;

  /** Learners and parents get the published ones. The cloud does not filter by assignment. */
  listGrades(filters?: WorkFilters): Promise<Row<Grade>[]>;
  saveGrade(input: GradeInput, publish?: boolean): Promise<Row<Grade>>;
  classWorkStats(classId: ClassRecord['code'], ids: readonly Assignment['id'][]): Promise<ClassWorkStats>;
}
