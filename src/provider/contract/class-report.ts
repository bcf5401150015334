/** The report of one class over one period. */
import type { Assignment, ClassRecord, ProgressReport, User } from '../../records';
import type { WorkStats } from './coursework';
import type { NextPage, Paging } from './shapes';

export type ReportSummary = Readonly<{
  sessionsScheduled: number;
  sessionsCancelled: number;
  makeups: number;
  sessionsEnded: number;
  /** Those that have ended and have attendance. */
  sessionsWithRecord: number;
  /** Ready to show. */
  attendance: string;
  /** Those published in the period. */
  assignments: number;
  draftAssignments: number;
  months: readonly string[];
  reportsPublished: number;
  reportsDraft: number;
  rosterNow: number;
}>;

export type ReportStudent = Readonly<{
  uid: User['uid'];
  name: string;
  /** Still in the class. */
  current: boolean;
  attendance: string;
  /** How many assignments are handed in, have a published grade, and wait for one. */
  sub: number;
  graded: number;
  waiting: number;
}>;

export type ReportAssignment = Pick<Assignment, 'id' | 'title' | 'dueAtMs'> &
  Omit<WorkStats, 'missing'> &
  Readonly<{ notSubmitted: number; rosterNow: number }>;

/** `name` is the learner's. */
export type ReportEntry = Pick<ProgressReport, 'id' | 'periodKey' | 'status'> & Readonly<{ name: string }>;

/** The report's three lists, each with its row. */
export interface ReportLists {
  readonly students: ReportStudent;
  readonly assignments: ReportAssignment;
  readonly reports: ReportEntry;
}

export type ReportPart = keyof ReportLists;
export type ReportPage<T> = NextPage<T> & Readonly<{ total: number }>;

/** With the first page of each list. */
export type ClassReport = { readonly [Part in ReportPart]: ReportPage<ReportLists[Part]> } & Readonly<{
  classId: ClassRecord['code'];
  code: string;
  programName: string;
  from: string;
  to: string;
  summary: ReportSummary;
  /** What the report could not cover, in words to show. */
  limits: readonly string[];
}>;

/** Both dates belong to the period. With `part` it asks for a further page of that list. */
export type ClassReportQuery = Paging &
  Readonly<{ classId: ClassRecord['code']; from: string; to: string; part?: ReportPart }>;

export type ClassReportAnswer =
  ClassReport | { [Part in ReportPart]: ReportPage<ReportLists[Part]> }[ReportPart];

export interface ClassReportOperations {
  /** One page with `part`, else the whole report: `'summary' in answer` tells them apart. */
  adminReport(query: ClassReportQuery): Promise<ClassReportAnswer>;
}
