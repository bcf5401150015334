import type { Loose } from '../../../common/record';
import type {
  Assignment,
  Attendance,
  AuditEntry,
  Campus,
  Certificate,
  ClassRecord,
  Enrollment,
  FamilyLink,
  Grade,
  Material,
  Person,
  Program,
  ProgressReport,
  Room,
  Session,
  SessionLog,
  SiteContent,
  StaffProfile,
  Submission,
  User,
} from '../../../records';

/** Fields that only this store knows of, or only older records have. */
type Fields<Name extends string> = Readonly<Record<Name, unknown>>;

/** Older records say `published` beside their `status`. */
type Publishable = Fields<'published' | 'publishedAtMs'>;
/** Older places have a `label` in place of their name. */
type Labelled = Fields<'label'>;
type StoredSubmission = Submission & Fields<'filePath'>;
type KeptAnswer = Fields<'fingerprint' | 'result'>;
/** Lies in the same collection as its certificate, under `<id>/private/meta`. */
type CertificatePrivate = Fields<'history' | 'revokeReason' | 'createdAtMs' | 'createdBy'>;
/** Handed on whole; no operation looks inside. */
type Document = Fields<never>;

/** Every collection of the store, with the fields of its records. */
interface Collections {
  users: User;
  people: Person;
  familyLinks: FamilyLink & Fields<'history'>;
  staffProfiles: StaffProfile;

  programs: Program;
  classes: ClassRecord;
  enrollments: Enrollment;
  campuses: Campus & Labelled;
  rooms: Room & Labelled & Fields<'active'>;
  [otherKind: `catalog/${string}`]: Campus;

  sessions: Session & Fields<'sessionNo' | 'start' | 'end' | 'startTime' | 'endTime'>;
  sessionPrivate: Fields<'history' | 'byUid' | 'cancelReason'>;
  aggSessions: Fields<'classId'>;
  attendance: Attendance;
  attendanceEdits: Fields<
    'attendanceId' | 'classId' | 'sessionNo' | 'studentUid' | 'prevStatus' | 'nextStatus' | 'note' | 'at'
  >;
  sessionLogs: SessionLog;

  assignments: Assignment & Publishable & Fields<'publishedAt'>;
  submissions: StoredSubmission;
  submissionVersions: StoredSubmission;
  grades: Grade & Publishable;
  progress: Fields<'done' | 'total' | 'classes'>;
  progressReports: ProgressReport & Publishable;
  certificates: Certificate & Publishable & CertificatePrivate;

  materials: Material & Publishable & Fields<'sourceNote' | 'filePath'>;
  materialAudit: AuditEntry;
  curriculum: Document;
  [standardsOfProgram: `programs/${string}/sessionStandards`]: Fields<'sessionNo' | 'title' | 'content'>;
  [plansOfClass: `classes/${string}/sessionPlans`]: Document;

  siteContent: SiteContent & Fields<'builtin'>;
  audit: AuditEntry;
  /** The files that were saved on the device, by storage path. */
  demoFiles: Fields<'local' | 'mime' | 'name' | 'size' | 'assetPath' | 'dataUrl' | 'certId' | 'temporary'>;
  /** What a write answered, kept for its retry. */
  certDemoOps: KeptAnswer;
  scheduleDemoOps: KeptAnswer;
}

export type CollectionName = keyof Collections;

type Shape<Name extends CollectionName> = Collections[Name] & {
  readonly id: string;
  readonly updatedAtMs: number;
};

/** A record as it is stored. The names of its fields are known; their values come from a device and may be anything. */
export type Stored<Name extends CollectionName> = Loose<Shape<Name>>;

/** A copy of a stored record with its key, as the contract hands it to the pages: any other field may be missing. */
export type StoredRow<Name extends CollectionName> = Partial<Shape<Name>> & { readonly id: string };
