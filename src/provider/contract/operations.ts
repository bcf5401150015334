import type { AccountOperations } from './accounts';
import type { BulkMoveOperations } from './bulk-move';
import type { CallableOperations } from './callables';
import type { CentreOperations } from './centre';
import type { CertificateOperations } from './certificates';
import type { ClassReportOperations } from './class-report';
import type { ClassOperations } from './classes';
import type { CourseworkOperations } from './coursework';
import type { CurriculumOperations } from './curriculum';
import type { EnrolmentOperations } from './enrolment';
import type { FamilyOperations } from './family';
import type { FileOperations } from './files';
import type { MaterialOperations } from './materials';
import type { PeopleOperations } from './people';
import type { PlaceOperations } from './places';
import type { ProgressOperations } from './progress';
import type { ScheduleOperations } from './schedule';
import type { SessionRecordOperations } from './session-records';
import type { StaffOperations } from './staff';
import type { WebsiteOperations } from './website';

/**
 * The data operations. Each resolves with plain records or fails with a `ProviderError`. The types say what holds for
 * every provider: what only one of them answers is optional. Offline, an operation that is "only in the cloud" fails as
 * `demo-only`; the cloud lacks those that are "only on the phone".
 */
export interface DataOperations
  extends CallableOperations,
    ClassOperations,
    EnrolmentOperations,
    AccountOperations,
    StaffOperations,
    PeopleOperations,
    FamilyOperations,
    ScheduleOperations,
    BulkMoveOperations,
    SessionRecordOperations,
    ProgressOperations,
    MaterialOperations,
    CourseworkOperations,
    CertificateOperations,
    WebsiteOperations,
    CurriculumOperations,
    PlaceOperations,
    CentreOperations,
    ClassReportOperations,
    FileOperations {
  ready(): boolean;
  /** Fails when nobody is signed in to a live data layer; the cloud waits this long for one. */
  whenReady(timeoutMs?: number): Promise<void>;
}
