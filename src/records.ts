/**
 * The stored records, each shape declared once. Dates are `YYYY-MM-DD` of the Vietnam day, minutes count from
 * 00:00 of that day, fields ending in `Ms` are milliseconds since 1970 UTC.
 */

export type Role = 'hv' | 'ph' | 'gv' | 'admin';
/** `P01` to `P19`. */
export type ProgramId = string;

export interface User {
  readonly uid: string;
  readonly role: Role;
  readonly name: string;
  readonly email: string;
  readonly active: boolean;
  /** The sign-in is locked; the employment stays as it is. */
  readonly authDisabled?: boolean;
  readonly classes: readonly ClassRecord['code'][];
  readonly programIds?: readonly ProgramId[];
  readonly phone?: string;
  readonly birthDate?: string;
  readonly address?: string;
  readonly gender?: string;
  readonly emergencyContact?: string;
  readonly synthetic?: boolean;
  /** On parents: the child whose records they are looking at. */
  readonly selectedStudentUid?: User['uid'];
}

/** How far a learner has come, kept under the learner's uid. */
export interface Progress {
  readonly uid: User['uid'];
  readonly done: number;
  readonly total: number;
  readonly classes: readonly ClassRecord['code'][];
}

/** A person with or without a sign-in account. */
export interface Person {
  readonly id: string;
  readonly kind: 'staff' | 'hv' | 'ph';
  readonly name: string;
  readonly nameNoMark: string;
  readonly code?: string;
  readonly phone: string;
  readonly authUid: User['uid'] | '';
  readonly archived: boolean;
  readonly byUid: User['uid'];
}

export interface Program {
  readonly id: ProgramId;
  readonly name: string;
}

export type ClassStatus = 'draft' | 'recruiting' | 'studying' | 'paused' | 'completed' | 'open' | 'closed';

/** A teacher's time on a class, from `from` until just before `until`, in milliseconds; null is open on that side. */
export interface StaffTerm {
  readonly from: number | null;
  readonly until: number | null;
  readonly role: 'main' | 'co';
}

/** A class, stored under its code. */
export interface ClassRecord {
  readonly code: string;
  readonly name?: string;
  readonly programId: ProgramId;
  readonly programName: string;
  readonly level?: string;
  /** The first is the main teacher. */
  readonly staffUids: readonly User['uid'][];
  readonly formerStaffUids?: readonly User['uid'][];
  readonly staffTerms?: Readonly<Record<User['uid'], StaffTerm>>;
  readonly studentUids: readonly User['uid'][];
  readonly sched: string;
  readonly room: string;
  readonly roomId?: Room['id'] | '';
  readonly campusId?: Campus['id'] | '';
  readonly campusLabel?: string;
  readonly capacity?: number;
  readonly status: ClassStatus;
  readonly done: number;
  readonly logged: number;
  readonly createKey?: string;
}

/** One learner in one class: `uid` for an account, `personId` for a people record, the other one empty. */
export interface Enrollment {
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly uid: User['uid'] | '';
  readonly personId: Person['id'] | '';
  readonly status: 'active' | 'reserved' | 'withdrawn' | 'moved';
  readonly programId: ProgramId | null;
  readonly level?: string;
  readonly effectiveFrom: string;
  readonly endedAt: string;
  readonly done: number;
}

/** One dated session of one class, on the half-open interval from `startMin` to `endMin`. */
export interface Session {
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly date: string;
  readonly startMin: number;
  readonly endMin: number;
  readonly slot: string;
  readonly room: string;
  readonly roomId?: Room['id'] | '';
  readonly campusId?: Campus['id'] | '';
  readonly campusLabel?: string;
  readonly staffUid: User['uid'] | '';
  /** `moved` stands only on records from older writes. */
  readonly status: 'scheduled' | 'cancelled' | 'moved';
  readonly contentSessionNo?: number;
  readonly seriesId?: string;
  readonly kind?: 'makeup';
  /** On a make-up: the cancelled session that it replaces. */
  readonly makeupOf?: Session['id'] | '';
  /** On a cancelled session: its live make-up. */
  readonly makeupBy?: Session['id'] | '';
  readonly createdAtMs?: number;
}

/** One step in the life of a session. */
export interface SessionEvent {
  readonly action: string;
  readonly byUid: User['uid'];
  /** An ISO time. */
  readonly at: string;
  /** On a move: where the session stood before. */
  readonly from?: Pick<Session, 'date' | 'slot' | 'staffUid' | 'room'>;
  readonly makeupOf?: Session['id'];
  readonly makeupId?: Session['id'];
  readonly date?: string;
  readonly slot?: string;
  /** Why it was moved, made up for or cancelled. */
  readonly reason?: string;
}

/** What only administrators may read of a session, kept apart from it. */
export interface SessionPrivate {
  readonly history: readonly SessionEvent[];
  readonly byUid: User['uid'];
  readonly cancelReason: string;
}

/** Stands for the attendance rows of one class session, so that counting sessions need not read them. */
export interface SessionAggregate {
  readonly key: string;
  readonly classId: ClassRecord['code'];
  /** How many attendance rows the session has. */
  readonly refs: number;
}

export type AttendanceCode = 'present' | 'absent' | 'excused' | 'late';

export interface Attendance {
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly sessionNo: number;
  readonly studentUid: User['uid'];
  /** A code or its Vietnamese label. */
  readonly status: string;
  readonly note: string;
  readonly hw: string;
  readonly sessionId?: Session['id'];
  readonly atMs: number;
  readonly updatedAtMs: number;
  readonly byUid: User['uid'];
  readonly current?: boolean;
  readonly version?: number;
}

/** One later change of an attendance row's status or note. */
export interface AttendanceEdit {
  readonly id: string;
  readonly prevStatus: string;
  readonly nextStatus: string;
  readonly note: string;
  readonly byUid: User['uid'];
  /** In milliseconds, as `atMs`. */
  readonly at: number;
  readonly atMs?: number;
  /** Offline, where the edits do not lie under their row. */
  readonly attendanceId?: Attendance['id'];
}

export interface SessionLog {
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly sessionNo: number;
  readonly taught: string;
  readonly homework: string;
  readonly speakingLink: string;
  readonly generalNote: string;
  readonly nextWork: string;
  readonly attemptId: string;
  readonly sessionId?: Session['id'];
  readonly byUid: User['uid'];
  readonly bySubstitute?: boolean;
}

export interface ProgressReport {
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly studentUid: User['uid'];
  readonly periodKey: string;
  readonly fromMs: number | null;
  readonly toMs: number | null;
  readonly strengths: string;
  readonly improve: string;
  readonly suggest: string;
  readonly status: 'draft' | 'published';
  readonly snapshot: Readonly<Record<string, unknown>> | null;
  readonly sources: readonly string[];
  readonly dateFields: Readonly<Record<string, { readonly field: string; readonly label: string }>>;
  readonly byUid: User['uid'] | '';
  readonly publishedAtMs?: number;
  /** Offline, beside `status`. */
  readonly published?: boolean;
}

export interface Assignment {
  readonly id: string;
  readonly title: string;
  readonly instructions: string;
  readonly classId: ClassRecord['code'];
  readonly sessionNo: number | null;
  readonly dueAtMs: number | null;
  readonly maxScore: number;
  readonly rubric: string;
  readonly materialId: Material['id'] | '';
  readonly status: 'draft' | 'published';
  readonly byUid: User['uid'];
  readonly publishedAtMs?: number;
  /** Offline, beside `status`. */
  readonly published?: boolean;
}

export interface WorkFile {
  readonly storagePath: string;
  readonly fileName: string;
  readonly fileSize: number;
  readonly contentType: string;
}

/** The current hand-in of one learner for one assignment. */
export interface Submission extends WorkFile {
  readonly id: string;
  readonly assignmentId: Assignment['id'];
  readonly classId: ClassRecord['code'];
  readonly studentUid: User['uid'];
  readonly text: string;
  readonly version: number;
  readonly attemptId: string;
  readonly status: 'submitted';
  readonly byUid: User['uid'];
  readonly submittedAtMs?: number;
}

export interface Grade {
  readonly id: string;
  readonly assignmentId: Assignment['id'];
  readonly classId: ClassRecord['code'];
  readonly studentUid: User['uid'];
  /** The version of the hand-in that was graded. */
  readonly version: number;
  readonly score: number;
  readonly comment: string;
  readonly status: 'draft' | 'published';
  readonly byUid: User['uid'];
  readonly publishedAtMs?: number;
  /** Offline, beside `status`. */
  readonly published?: boolean;
}

export type MaterialKind =
  'syllabus' | 'lessonPlan' | 'slide' | 'worksheet' | 'test' | 'answerKey' | 'progressReport';

export interface Material extends WorkFile {
  readonly id: string;
  readonly kind: MaterialKind;
  readonly title: string;
  readonly description: string;
  readonly programId: ProgramId;
  readonly classId: ClassRecord['code'] | '';
  readonly sessionNo: number | null;
  readonly status: 'draft' | 'published';
  readonly visibility: 'enrolled' | 'teacher' | 'personal';
  readonly sourceType: 'url' | 'upload';
  readonly url: string;
  readonly sourceId: string;
  readonly studentUid: User['uid'] | '';
  readonly isTemplate: boolean;
  readonly templateLabel: string;
  readonly byUid: User['uid'];
  readonly archived?: boolean;
  readonly alsoSessionNos?: readonly number[];
  readonly sessionsExplicit?: boolean;
  readonly relation?: string;
  readonly sha256?: string;
  /** Made from a file of the course library, which `sourceId` then names. */
  readonly cloudStored?: boolean;
  /** On the copy for one class: the programme's material that it was made from. */
  readonly linkedFrom?: Material['id'];
  /** The server's search keys; older records lack them. */
  readonly titleNoMark?: string;
  readonly bindKey?: string;
  readonly publishedAtMs?: number;
  /** Offline, beside `status`. */
  readonly published?: boolean;
}

/** What only staff may read of a material. */
export interface MaterialStaffMeta {
  readonly sourceNote: string;
  readonly sourceId: string;
  readonly originalFileName: string;
  readonly byUid: User['uid'];
}

/** What a lesson teaches: in class, the training department's note, homework; for staff only, the ESL and QA activities. */
export interface LessonTexts {
  readonly sb: string;
  readonly note: string;
  readonly hw: string;
  readonly esl: string;
  readonly qa: string;
}

/** Points to an internal material. */
export interface MaterialLink {
  readonly materialId: Material['id'];
  readonly title: string;
  readonly kind: string;
}

/** A class's own plan for one lesson. `sessionId` names a row of the programme's catalogue, never a dated session. */
export interface SessionPlan {
  readonly classId: ClassRecord['code'];
  readonly sessionId: string;
  readonly sessionNo: number | null;
  readonly programId: ProgramId;
  /** `standard` keeps the class's texts, so that it can be undone. */
  readonly mode: 'custom' | 'standard';
  readonly custom: Partial<LessonTexts>;
  readonly hasCustom: boolean;
  readonly staffLinks: readonly MaterialLink[];
  readonly byUid: User['uid'];
}

/** What every class of a programme teaches in one lesson, unless it has a plan of its own. */
export interface SessionStandard {
  readonly programId: ProgramId;
  readonly sessionId: SessionPlan['sessionId'];
  readonly sessionNo: number | null;
  readonly content: LessonTexts;
  readonly staffLinks: readonly MaterialLink[];
  readonly byUid: User['uid'];
}

/** The staff's part of one lesson from before plans and standards, kept under `sess_<sessionId>` for one class. */
export interface StaffCurriculum extends Pick<LessonTexts, 'esl' | 'qa'> {
  readonly visibility: 'teacher';
  readonly kind: 'sessionStaff';
  readonly programId: ProgramId;
  readonly level: string;
  readonly classId: ClassRecord['code'];
  readonly sessionId: SessionPlan['sessionId'];
  readonly staffMaterials: readonly Partial<
    Record<'sourceId' | 'title' | 'kind' | 'cell' | 'href', string>
  >[];
  readonly byUid: User['uid'];
}

export interface Certificate {
  readonly id: string;
  readonly studentUid: User['uid'];
  readonly classId: ClassRecord['code'];
  readonly programId: ProgramId;
  readonly title: string;
  readonly kind: string;
  readonly issuedAtMs: number;
  readonly note: string;
  readonly demo: boolean;
  /** Absent on records from before the lifecycle existed; those are shown. */
  readonly status?: 'draft' | 'published' | 'revoked';
  readonly fileVersion: number;
  readonly filePath: string;
  readonly fileName: string;
  readonly contentType: string;
  readonly fileSize: number;
  readonly publishedAtMs?: number;
  readonly updatedAtMs?: number;
}

/** One step in the life of a certificate. */
export interface CertificateEvent {
  readonly action: string;
  readonly byUid: User['uid'];
  /** An ISO time. */
  readonly at: string;
  readonly version?: number;
  readonly reason?: string;
}

/** What only administrators may read of a certificate, kept apart from it. */
export interface CertificatePrivate {
  readonly history: readonly CertificateEvent[];
  readonly revokeReason: string;
  readonly createdAtMs: number | null;
  readonly createdBy?: User['uid'];
}

/** A parent and a learner. Only an active link between two accounts lets the parent read. */
export interface FamilyLink {
  readonly id: string;
  readonly kind?: 'auth' | 'contact';
  readonly parentUid: User['uid'] | '';
  readonly studentUid: User['uid'] | '';
  readonly parentPersonId?: Person['id'] | '';
  readonly studentPersonId?: Person['id'] | '';
  readonly status: 'pending' | 'active' | 'ended';
  readonly history?: readonly {
    readonly status: string;
    readonly atMs: number;
    readonly byUid: User['uid'];
  }[];
  readonly byUid: User['uid'];
}

export interface Campus {
  readonly id: string;
  readonly code: string;
  readonly codeKey: string;
  readonly name: string;
  readonly nameKey: string;
  readonly address: string;
  readonly status: 'active' | 'inactive';
}

export interface Room {
  readonly id: string;
  readonly code: string;
  readonly codeKey: string;
  readonly name: string;
  readonly nameKey: string;
  readonly campusId: Campus['id'];
  readonly capacity: number | null;
  readonly legacyKeys: readonly string[];
  readonly status: 'active' | 'inactive';
}

export interface AvailabilityWindow {
  readonly from: string;
  readonly to: string;
  /** 1 is Monday, 7 is Sunday. */
  readonly days: readonly number[];
  readonly startMin: number;
  readonly endMin: number;
}

/** Kept under the staff member's uid. */
export interface StaffProfile {
  readonly staffCode: string;
  readonly codeKey: string;
  readonly title: string;
  readonly titleKey: string;
  readonly programs: readonly ProgramId[];
  readonly availability: readonly AvailabilityWindow[];
  readonly note: string;
}

/** One item of the website, kept under `<type>__<key>`. */
export interface SiteContent {
  readonly id: string;
  readonly type: string;
  readonly key: string;
  readonly status: 'draft' | 'published' | 'archived';
  readonly data: Readonly<Record<string, unknown>>;
  readonly order: number;
  /** A notice written on the phone has these in place of `type`, `key` and `data`. */
  readonly title?: string;
  readonly kind?: string;
  readonly body?: string;
  readonly byUid: User['uid'];
  readonly updatedAtMs?: number;
}

/** One row of the change log; the further fields depend on the action. */
export interface AuditEntry {
  readonly id: string;
  readonly action: string;
  readonly byUid: User['uid'];
  readonly atMs: number | null;
  readonly [detail: string]: unknown;
}
