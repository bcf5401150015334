import type { Loose } from '../../../common/record';
import type {
  Assignment,
  Attendance,
  AttendanceEdit,
  AuditEntry,
  Campus,
  Certificate,
  CertificatePrivate,
  ClassRecord,
  Enrollment,
  FamilyLink,
  Grade,
  Material,
  MaterialStaffMeta,
  Person,
  Program,
  Progress,
  ProgressReport,
  Room,
  Session,
  SessionAggregate,
  SessionLog,
  SessionPlan,
  SessionPrivate,
  SessionStandard,
  SiteContent,
  StaffCurriculum,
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

/** Every collection of the store, with the fields of its records. */
interface Collections {
  users: User;
  people: Person;
  familyLinks: FamilyLink;
  staffProfiles: StaffProfile;

  programs: Program & Fields<'sessions'>;
  classes: ClassRecord;
  enrollments: Enrollment;
  campuses: Campus & Labelled;
  rooms: Room & Labelled & Fields<'active'>;
  [otherKind: `catalog/${string}`]: Campus;

  sessions: Session & Fields<'sessionNo' | 'start' | 'end' | 'startTime' | 'endTime'>;
  sessionPrivate: SessionPrivate;
  aggSessions: SessionAggregate;
  attendance: Attendance;
  attendanceEdits: AttendanceEdit & Pick<Attendance, 'classId' | 'sessionNo' | 'studentUid'>;
  sessionLogs: SessionLog;

  assignments: Assignment & Publishable & Fields<'publishedAt'>;
  submissions: StoredSubmission;
  submissionVersions: StoredSubmission;
  grades: Grade & Publishable;
  progress: Progress;
  progressReports: ProgressReport & Publishable;
  /** A certificate's private record lies beside it, under `<id>/private/meta`. */
  certificates: Certificate & Publishable & CertificatePrivate;

  materials: Material & Publishable & Pick<MaterialStaffMeta, 'sourceNote'> & Fields<'filePath'>;
  materialAudit: AuditEntry;
  curriculum: StaffCurriculum;
  [standardsOfProgram: `programs/${string}/sessionStandards`]: SessionStandard & Fields<'title'>;
  [plansOfClass: `classes/${string}/sessionPlans`]: SessionPlan;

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
export type StoredRow<Name extends CollectionName> = Partial<Shape<Name>> & {
  readonly id: string;
} & (Name extends 'users' ? Pick<User, 'uid'> : unknown);
