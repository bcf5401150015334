import type { Certificate, CertificateEvent, CertificatePrivate, User } from '../../records';
import type { CertificateState } from '../../rules/certificates';
import type {
  Choice,
  ClassScope,
  NextPage,
  OnError,
  Paging,
  Retryable,
  Row,
  Unsubscribe,
  Written,
} from './shapes';

/** Only the server adds `state`; the rules tell it of any row. */
export type CertificateRow = Row<Certificate> & Readonly<{ state?: CertificateState }>;

/** Here the cloud goes by `studentUid` too. */
export type CertificateQuery = ClassScope & Paging & Readonly<{ state?: Choice<CertificateState> }>;

/** Without a `certId` it makes a new draft. Any other field is refused. */
export type CertificateInput = Retryable &
  Pick<Certificate, 'studentUid' | 'classId' | 'title'> &
  Partial<Pick<Certificate, 'kind' | 'note' | 'demo'>> &
  Readonly<{
    certId?: Certificate['id'];
    /** A date. */
    issuedAt: string;
  }>;
export type CertificateAnswer = Written & Readonly<{ certId: Certificate['id'] }>;

export type CertificateStepInput = Required<Retryable> & Readonly<{ certId: Certificate['id'] }>;
export type CertificateRevokeInput = CertificateStepInput & Readonly<{ reason: string }>;

/** `uploadPath` is what `certUpload` answered; `version` is the certificate's `fileVersion` plus one. */
export type CertificateFileInput = CertificateStepInput &
  Readonly<{ uploadPath: string; version: number; fileName?: string }>;
export type CertificateFileAnswer = Written & Readonly<{ version: number; filePath: string }>;

export type CertificateHistory = Readonly<{ history: readonly Partial<CertificateEvent>[] }> &
  Pick<CertificatePrivate, 'revokeReason' | 'createdAtMs'>;

export interface CertificateOperations {
  /** In the cloud, the first ten pages. */
  listCertificates(scope?: ClassScope & Pick<Paging, 'limit'>): Promise<CertificateRow[]>;
  listCertificatesPage(query?: CertificateQuery): Promise<NextPage<CertificateRow>>;
  certHistory(certId: Certificate['id']): Promise<CertificateHistory>;
  certSave(input: CertificateInput): Promise<CertificateAnswer>;
  /** Answers where the file waits for `certAttach`. */
  certUpload(certId: Certificate['id'], file: File): Promise<string>;
  certAttach(input: CertificateFileInput): Promise<CertificateFileAnswer>;
  certPublish(input: CertificateStepInput): Promise<Written>;
  certRevoke(input: CertificateRevokeInput): Promise<Written>;
  /** The stamp rises whenever the learner's certificates change. */
  watchCertStamp(studentUid: User['uid'], onChange: (stamp: number) => void, onError?: OnError): Unsubscribe;
}
