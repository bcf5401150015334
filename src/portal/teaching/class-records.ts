import type { Attendance, Certificate, ProgressReport, SessionLog } from '../../records';
import type { Loaded } from '../frame/records';
import type { Patch, Portal } from '../portal';

/** What is recorded of the classes in view. One set at a time, for teachers, learners and parents alike. */
interface State {
  /** Whose records these are; empty while none are loaded. */
  readonly fbOpsKey: string;
  readonly fbOpsErr: string;
  readonly fbAttendance: Loaded<Attendance>;
  readonly fbSessionLogs: Loaded<SessionLog>;
  readonly fbReports: Loaded<ProgressReport>;
  readonly fbCertificates: Loaded<Certificate>;
}

export const state: State = {
  fbOpsKey: '',
  fbOpsErr: '',
  fbAttendance: null,
  fbSessionLogs: null,
  fbReports: null,
  fbCertificates: null,
};

export const fields = { _opsReq: 0 };

export function updated(page: Portal): void {
  if (page.state.fbAttendance) page.syncAttSessions();
}

export function loadsOutdated(page: Portal): void {
  page._opsReq += 1;
}

/** The key goes with the records, or the page would take them for loaded and never ask again. */
export const classLost = (): Patch => state;
export const childChanged = (): Patch => state;
