/** The administrator's view of the whole centre: its counts, what is left to do, and the change log. */
import type { AuditEntry, Submission, User } from '../../records';
import type { OpsAggregate, Scope } from '../../rules/centre/overview';
import type { ClassRow } from './classes';
import type { NamedSession } from './schedule';
import type { Cursor, NextPage, Paging, Row } from './shapes';

/** Whether the server's aggregates are complete. Until a flag is set, a screen counts from the records themselves. */
export type AggregateState = Readonly<{
  attReady?: boolean;
  enrollReady?: boolean;
  checkedAtMs?: number | null;
  status?: string;
  version?: number;
  atMs?: number;
}>;

/** `studentCountSource`: the server had no count, so the provider counted the enrolments. */
export type CentreCounts = OpsAggregate & Readonly<{ studentCountSource?: 'enrollments' }>;

/** The home screen's counts as the server gives them; `atMs` is when it counted. */
export type ServerCounts = OpsAggregate & Readonly<{ atMs?: number | null }>;

export type UnstaffedClass = ClassRow & Readonly<{ reason: string; students: number }>;

/** `title` is the assignment's. `regrade`: an earlier version has a grade. */
export type UngradedWork = Row<Submission> &
  Readonly<{ title: string; studentName: string; regrade: boolean }>;

/** The to-do lists, each with its row. */
export interface WorkLists {
  readonly today: NamedSession;
  readonly noStaff: UnstaffedClass;
  readonly noLog: NamedSession;
  readonly toGrade: UngradedWork;
}

export type WorkKind = keyof WorkLists;
export type WorkQuery = Paging & Readonly<{ kind: WorkKind }>;
export type WorkPage<Kind extends WorkKind = WorkKind> = NextPage<WorkLists[Kind]> &
  Readonly<{ today: string }>;

/** `toMs` itself no longer belongs to the period. The phone knows only `q`, the others all but `q`. */
export type AuditQuery = Paging &
  Readonly<{
    action?: string;
    byUid?: User['uid'];
    fromMs?: number | null;
    toMs?: number | null;
    q?: string;
  }>;

export interface CentreOperations {
  aggState(): Promise<AggregateState | null>;
  /** The counts of the home screen. */
  adminOps(): Promise<CentreCounts>;
  adminOpsByScreen(screen: Scope): Promise<CentreCounts>;
  adminWork<Kind extends WorkKind>(kind: Kind, cursor?: Cursor, limit?: number): Promise<WorkPage<Kind>>;
  /** Newest first. */
  listAuditPage(query?: AuditQuery): Promise<NextPage<Row<AuditEntry>>>;
  /** The latest entries. In the cloud they come without `id`. */
  auditLog(limit?: number): Promise<Partial<AuditEntry>[]>;
}
