/** A learner's progress, and the reports that teachers write of it. */
import type { Progress, ProgressReport, User } from '../../records';
import type { ClassScope, Row } from './shapes';

/** One report for each class, learner and period (`YYYY-MM`): saving again replaces it. */
export type ReportInput = Pick<ProgressReport, 'classId' | 'studentUid' | 'periodKey'> &
  Partial<
    Pick<ProgressReport, 'fromMs' | 'toMs' | 'strengths' | 'improve' | 'suggest' | 'snapshot' | 'sources'>
  > &
  Readonly<{
    /** The phone's editor names the record itself; the cloud ignores that. */
    id?: ProgressReport['id'];
  }>;

export interface ProgressOperations {
  myProgress(): Promise<Partial<Progress> | null>;
  progressOf(uid: User['uid']): Promise<Partial<Progress> | null>;
  /** Learners and parents get the published ones. */
  listReports(filters?: ClassScope): Promise<Row<ProgressReport>[]>;
  /** The cloud answers `id` and `status` alone. */
  saveReport(input: ReportInput, publish?: boolean): Promise<Row<ProgressReport>>;
}
