import type { CertificateRow } from '../../provider/contract';
import type { ClassRecord, Session } from '../../records';
import type { Loaded } from '../frame/records';

interface State {
  /** The learner whom an administrator looks at, and that learner's classes. */
  readonly lmsViewUid: string;
  readonly lmsViewClasses: Loaded<ClassRecord>;
  /** The sessions of the learner's classes, which release their materials. */
  readonly lmsSchedRows: Loaded<Session>;
}

export const state: State = { lmsViewUid: '', lmsViewClasses: null, lmsSchedRows: null };

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  startCertWatch(): void {},
  certOpen(_row: CertificateRow): void {},
  certCloseView(): void {},
};
