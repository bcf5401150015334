/**
 * The provider object `OEAuth`: who is signed in, which pages they may open, and the data operations. Every provider
 * of the system implements it; front ends test for a member before they use it.
 */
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
  ProgressReport,
  Role,
  Room,
  Session,
  SessionLog,
  SiteContent,
  StaffProfile,
  Submission,
  User,
} from '../../records';

export interface SignedUser extends Partial<User> {
  readonly uid: User['uid'];
  readonly email: string;
  readonly name: string;
  readonly role: Role;
  readonly roleLabel?: string;
}

export interface ProviderState {
  readonly status: 'loading' | 'anon' | 'signed' | 'blocked' | 'norole' | 'error';
  /** `firebase` and `emulator` are live data layers; `offline` has no data at all. */
  readonly mode: 'firebase' | 'emulator' | 'offline';
  readonly user: SignedUser | null;
  readonly error: string;
  readonly backendHint?: string;
}

export interface SeedAccount {
  readonly uid: User['uid'];
  readonly email: string;
  readonly role: Role;
  readonly name: string;
  readonly roleLabel?: string;
  readonly area?: string;
}

export interface Provider {
  readonly state: ProviderState;
  subscribe(listener: (state: ProviderState) => void): () => void;
  readonly data: DataOperations;
  readonly roleLabels: Readonly<Record<Role, string>>;
  readonly knownRoles: readonly Role[];
  /** Page key to the roles that may open it; a page that is missing here is public. */
  readonly pageRoles: Readonly<Record<string, readonly Role[]>>;
  can(page: string): boolean;
  isProtected(page: string): boolean;
  signIn(email: string, password: string): Promise<void>;
  signOut(): Promise<void>;
  resetPassword(email: string): Promise<void>;
  readonly seedPassword: string;
  readonly seedAccounts: readonly SeedAccount[];
  storageBlocked(): boolean;
  /** Rises at every change of user, child or open files; a player or a late answer from before is stale. */
  fileContextEpoch?(): number;
  dropOpenFiles(): void;
  revokeOpenBlob(url: string): void;

  /** Only on the phone: how many changes the device has kept. */
  fileDataRevision?(): number;
  readonly demoAccountProfiles?: readonly AccountProfile[];
  readonly demoSync?: DemoSync;
}

export interface AccountProfile {
  readonly uid: User['uid'];
  readonly name: string;
  readonly role: string;
  readonly active: boolean;
}

/** What a client of a shared centre needs, to keep the phone's records equal to the server's. */
export interface DemoSync {
  exportState(): Readonly<Record<string, unknown>>;
  /** Takes over the server's records. Tells nobody but the open files of it: `notify` does. */
  applyState(shared: unknown): void;
  notify(): void;
  /** From now on reads the files that are marked as local through this reader. */
  remoteFile(reader: (path: string, signal?: AbortSignal) => Promise<Blob>): void;
  /** Set by the client: settles once the records are as fresh as it can make them. */
  refreshFileScope?: () => Promise<unknown>;
}

/** A record with its key. Records come from a store, so a field may be missing. */
export type Row<T> = Partial<T> & { readonly id: string; readonly updatedAtMs?: number };

export interface RowPage<T> {
  readonly rows: readonly T[];
  readonly hasMore: boolean;
  readonly done: boolean;
  readonly cursor: unknown;
  readonly after: unknown;
  readonly next: unknown;
  readonly total?: number;
  readonly search?: boolean;
}

export interface Filters {
  readonly classId?: string;
  readonly programId?: string;
  readonly studentUid?: string;
  readonly staffUid?: string;
  readonly assignmentId?: string;
  readonly kind?: string;
  readonly status?: string;
  readonly state?: string;
  readonly role?: string;
  readonly roles?: readonly string[];
  readonly active?: boolean;
  readonly bind?: string;
  readonly campusId?: string;
  readonly q?: string;
  readonly limit?: number;
  readonly cursor?: unknown;
  readonly after?: unknown;
}

/** An opened file is an object URL that lives until the user or the file scope changes. */
export interface OpenedFile {
  readonly mode: 'file';
  readonly ephemeral: true;
  readonly href: string;
  readonly type: string;
  readonly title: string;
  readonly fileName: string;
  readonly fileSize: number;
  /** Only on the phone: fails once the file may no longer be shown. */
  revalidate?(signal?: AbortSignal | null, still?: Still): Promise<true>;
}

export interface OpenedLink {
  readonly mode: 'external';
  readonly url: string;
  readonly id?: string;
  readonly title?: string;
  readonly mime?: string;
}

type Input = Readonly<Record<string, unknown>>;
type Still = () => boolean;
type Unsubscribe = () => void;
type OnError = (error: unknown) => void;
type Answer = Promise<Readonly<Record<string, unknown>>>;

/**
 * The data operations. Each resolves with plain records or fails with an error that carries a `code` and a message
 * to show. A provider may lack some.
 */
export interface DataOperations {
  ready(): boolean;
  whenReady(timeoutMs?: number): Promise<void>;
  callReadOp(name: string, payload?: Input): Promise<unknown>;
  callTrustedOp(name: string, payload?: Input): Promise<unknown>;

  myClasses(): Promise<Row<ClassRecord>[]>;
  gvMyClassesAll(): Promise<{ rows: Row<ClassRecord>[]; waitMs: number | null }>;
  listClassesPage(filters?: Filters): Promise<RowPage<Row<ClassRecord>>>;
  countClasses(filters?: Filters): Promise<number>;
  classesByIds(ids: readonly string[]): Promise<Row<ClassRecord>[]>;
  classesOfStaff(uids: readonly string[]): Promise<Row<ClassRecord>[]>;
  classesOfStudent(uid: string): Promise<Row<ClassRecord>[]>;
  classSeatsFor(classIds: readonly string[]): Promise<Record<string, number>>;
  createClass(payload: Input): Promise<Row<ClassRecord>>;
  updateClass(payload: Input): Promise<Row<ClassRecord>>;
  setClassCapacity(classId: string, capacity: unknown, extra?: Input): Promise<Row<ClassRecord>>;
  roster(classId: string): Promise<{ current: RosterRow[]; all: RosterRow[] }>;
  classRosterPage(
    classId: string,
    /** `current`, `history` or, for both, anything else. */
    part: string,
    q?: string,
    after?: unknown,
  ): Promise<RowPage<RosterRow> & { active: number }>;
  classAudience(classId: string): Promise<{ hv: number | null }>;
  classWorkStats(classId: string, ids: readonly string[]): Promise<{ stats: Record<string, WorkStats> }>;

  enrollStudent(classId: string, studentUid: string, extra?: Input): Promise<Row<Enrollment>>;
  unenrollStudent(
    classId: string,
    studentUid: string,
    status?: string,
    extra?: Input,
  ): Promise<Row<Enrollment>>;
  transferStudent(fromClassId: string, toClassId: string, studentUid: string, extra?: Input): Answer;
  enrollPreview(
    classId: string,
    keys: readonly string[],
    clashTo?: string,
    clashThrough?: string,
    fromClassId?: string,
  ): Answer;
  listEnrollments(): Promise<Row<Enrollment>[]>;
  listEnrollmentsFor(uids: readonly string[]): Promise<Row<Enrollment>[]>;

  userOf(uid: string): Promise<Row<User> | null>;
  usersByIds(uids: readonly string[]): Promise<ShortUser[]>;
  listUsersPage(filters?: Filters): Promise<RowPage<Row<User>>>;
  searchUsersPage(filters?: Filters): Promise<RowPage<Row<User>>>;
  countUsers(filters?: Filters): Promise<number | null>;
  setRole(uid: string, role: string): Promise<Row<User>>;
  adminUpdateUser(uid: string, patch: Input): Promise<Row<User>>;
  adminAssignRole(payload: Input): Answer;
  staffDirectory(filters?: Filters): Promise<RowPage<Row<User>>>;
  getStaffProfile(uid: string): Promise<Row<StaffProfile & User> | null>;
  staffProfileSave(payload: Input, opId: string): Answer;

  listPeople(): Promise<Row<Person>[]>;
  listPeoplePage(filters?: Filters): Promise<RowPage<Row<Person>>>;
  searchPeoplePage(filters?: Filters): Promise<RowPage<Row<Person>>>;
  countPeople(kind?: string): Promise<number>;
  createPerson(payload: Input): Promise<Row<Person>>;
  updatePerson(peopleId: string, patch: Input): Promise<Row<Person>>;
  peopleUpsert(payload: Input): Promise<Row<Person> & { peopleId: string }>;
  peopleLinkAuth(...args: unknown[]): Answer;

  myFamilyLinks(): Promise<Row<FamilyLink>[]>;
  linksFor(uids: readonly string[]): Promise<Row<FamilyLink>[]>;
  listFamilyLinksPage(filters?: Filters): Promise<RowPage<Row<FamilyLink>>>;
  countFamilyLinks(filters?: Filters): Promise<number>;
  selectChild(studentUid: string): Promise<void>;
  familyLinkPropose(parentKey: string, studentKey: string): Answer;
  familyLinkApprove(parentKey: string, studentKey: string): Answer;
  familyLinkRevoke(linkId: string): Answer;
  familyLinkCreate(parentKey: string, studentKey: string): Answer;
  createFamilyLink(parentUid: string, studentUid: string): Answer;
  revokeFamilyLink(parentUid: string, studentUid: string): Answer;
  restoreFamilyLink(parentUid: string, studentUid: string): Answer;
  updateFamilyLinkStatus(linkId: string, status: string): Answer;

  listSessionsRange(from: string, to: string, classIds?: readonly string[]): Promise<Row<Session>[]>;
  sessionById(sessionId: string): Promise<Row<Session> | null>;
  recordSession(sessionId: string): Promise<Row<Session> | null>;
  sessionPrivateMeta(sessionId: string): Promise<Readonly<Record<string, unknown>> | null>;
  sessionCreate(payload: Input): Promise<ScheduleAnswer>;
  sessionMove(payload: Input): Promise<ScheduleAnswer>;
  sessionCancel(payload: Input): Promise<ScheduleAnswer>;
  sessionMakeup(payload: Input): Promise<ScheduleAnswer>;
  sessionSetContent(sessionId: string, contentSessionNo: number, opId: string): Answer;
  sessionStudentPreview(
    classId: string,
    items: readonly Input[],
    excludeSessionId?: string,
    place?: Input,
  ): Answer;
  bulkMoveList(classId: string, from: string, to: string, after?: unknown): Answer;
  bulkMovePreview(payload: Input): Answer;
  adminScheduleConflicts(options?: Input): Answer;
  attendanceSessionContext(classIds: readonly string[]): Promise<Record<Session['id'], SessionContext>>;
  sessionRecordNos(sessionId: string): Promise<number[]>;

  sessionLog(classId: string, sessionNo: unknown, context?: RecordContext): Promise<Row<SessionLog> | null>;
  saveSessionLog(classId: string, sessionNo: unknown, payload: Input): Promise<Row<SessionLog>>;
  attendanceOf(
    classId: string,
    sessionNo: unknown,
    context?: RecordContext,
  ): Promise<Record<User['uid'], Row<Attendance>>>;
  saveAttendance(
    classId: string,
    sessionNo: unknown,
    studentUid: string,
    record: Input,
  ): Promise<Row<Attendance>>;
  listAttendance(filters?: Filters): Promise<Row<Attendance>[]>;
  listAttendanceEdits(
    classId: string,
    sessionNo: unknown,
    studentUid: string,
    context?: RecordContext,
  ): Promise<Row<Record<string, unknown>>[]>;
  listSessionLogs(filters?: Filters): Promise<Row<SessionLog>[]>;
  recordsForSessions(classId: string, sessionIds: readonly string[]): Answer;
  unmappedRecordsPage(classId: string, collection: string, cursor?: unknown): Answer;
  classSessionSummary(classIds: readonly string[]): Answer;
  myProgress(): Answer;
  progressOf(uid: string): Promise<Readonly<Record<string, unknown>> | null>;

  listMaterials(filters?: Filters): Promise<Row<Material>[]>;
  materials(filters?: Filters): Promise<Row<Material>[]>;
  listMaterialsPage(filters?: Filters): Promise<RowPage<Row<Material>>>;
  countMaterials(filters?: Filters): Promise<number>;
  listMaterialsOfProgram(programId: string): Promise<{ rows: Row<Material>[]; capped: boolean }>;
  listProgramStaffMaterials(programId: string): Promise<Row<Material>[]>;
  materialsBySource(sourceIds: readonly string[]): Promise<Row<Material>[]>;
  getMaterialStaffMeta(materialId: string): Answer;
  listMaterialAudit(materialId: string): Promise<Row<AuditEntry>[]>;
  saveMaterial(payload: Input, file?: Blob | null): Promise<Row<Material>>;
  publishMaterial(id: string, on: boolean, options?: Input): Promise<Row<Material>>;
  archiveMaterial(id: string, on: boolean): Promise<Row<Material>>;
  linkMaterialSession(id: string, sessionNo: number, on: boolean): Answer;
  linkMaterialToClass(id: string, classId: string, sessionNo: number | null): Answer;
  mapSourceToSession(payload: Input): Answer;

  listAssignments(filters?: Filters): Promise<Row<Assignment>[]>;
  listAssignmentsPage(classId: string, cursor?: unknown, limit?: number): Promise<RowPage<Row<Assignment>>>;
  saveAssignment(payload: Input): Promise<Row<Assignment>>;
  publishAssignment(id: string, on: boolean): Promise<Row<Assignment>>;
  listSubmissions(filters?: Filters): Promise<Row<Submission>[]>;
  listSubmissionStats(filters?: Filters): Promise<Readonly<Record<string, unknown>>[]>;
  listSubmissionVersions(submission: Input, options?: Input): Promise<unknown>;
  submitWork(payload: Input, file?: Blob | null): Promise<SubmitAnswer>;
  listGrades(filters?: Filters): Promise<Row<Grade>[]>;
  saveGrade(payload: Input, publish?: boolean): Promise<Row<Grade>>;

  listReports(filters?: Filters): Promise<Row<ProgressReport>[]>;
  saveReport(payload: Input, publish?: boolean): Promise<Row<ProgressReport>>;
  adminReport(options: Input): Answer;

  listCertificates(filters?: Filters): Promise<Row<Certificate>[]>;
  listCertificatesPage(filters?: Filters): Promise<RowPage<Row<Certificate>>>;
  certSave(payload: Input): Promise<{ certId: string }>;
  certUpload(certId: string, file: Blob): Promise<string>;
  certAttach(payload: Input): Promise<{ version: number; filePath: string }>;
  certPublish(payload: Input): Promise<{ ok: boolean }>;
  certRevoke(payload: Input): Promise<{ ok: boolean }>;
  certHistory(certId: string): Answer;

  publicSiteContent(): Promise<Row<SiteContent>[]>;
  adminSiteContent(): Promise<Row<SiteContent>[]>;
  saveSiteContent(input: Input): Promise<Row<SiteContent>>;
  uploadSiteImage(type: string, key: string, file: Blob): Promise<{ url: string; path: string }>;
  siteImageBlob(url: string): Promise<string>;

  getCurriculum(docId: string): Promise<Readonly<Record<string, unknown>> | null>;
  getSessionPlan(classId: string, sessionId: string): Promise<Readonly<Record<string, unknown>> | null>;
  saveSessionPlan(input: Input): Answer;
  getSessionStandardAdmin(
    programId: string,
    sessionId: string,
  ): Promise<Readonly<Record<string, unknown>> | null>;
  listSessionStandards(programId: string): Promise<Readonly<Record<string, unknown>>[]>;
  readSessionStandard(classId: string, sessionId: string): Promise<Readonly<Record<string, unknown>> | null>;
  saveSessionStandard(input: Input): Answer;
  saveSessionStaff(input: Input): Answer;

  listCatalogPage(options?: Filters): Promise<RowPage<Row<Campus & Room>>>;
  getCatalogDoc(kind: 'campus' | 'room', id: string): Promise<Row<Campus & Room> | null>;
  catalogSave(payload: Input, opId: string): Answer;
  catalogSetStatus(kind: string, id: string, status: string, opId: string): Answer;
  catalogRefs(kind: string, id: string, cursor?: unknown): Answer;

  aggState(): Answer;
  adminOps(): Answer;
  adminOpsByScreen(screen: string): Answer;
  adminWork(
    kind: string,
    cursor?: unknown,
    limit?: number,
  ): Promise<RowPage<Readonly<Record<string, unknown>>> & { today: string }>;
  listAuditPage(options?: Input): Promise<RowPage<Row<AuditEntry>>>;
  auditLog(limit?: number): Promise<Row<AuditEntry>[]>;

  openMaterial(request: Input, still?: Still): Promise<OpenedFile | OpenedLink>;
  openAssignmentMaterial(
    classId: string,
    assignmentId: string,
    still?: Still,
  ): Promise<OpenedFile | OpenedLink>;
  openSubmissionFile(request: Input): Promise<OpenedFile>;
  openCertificate(request: Input): Promise<OpenedFile>;
  readStorageText(path: string): Promise<string>;

  watchMyUser(onData: (user: Row<User>) => void, onError?: OnError): Unsubscribe;
  watchMyFamilyLinks(onRows: (rows: Row<FamilyLink>[]) => void, onError?: OnError): Unsubscribe;
  watchMyMembership(
    onSnap: (snapshot: { kind: string; rows: Row<Enrollment>[] }) => void,
    onError?: OnError,
    options?: { readonly studentUid?: string },
  ): Unsubscribe;
  watchCertStamp(studentUid: string, onChange: (stamp: unknown) => void, onError?: OnError): Unsubscribe;

  mobileClassSummary(classId: string): Promise<ClassSummary>;
  rosterForSession(sessionId: string): Promise<{ current: SessionLearner[]; all: SessionLearner[] }>;
}

/** What staff and families see of an account: enough to name it. */
export interface ShortUser {
  readonly id: string;
  readonly uid: User['uid'];
  readonly name: string;
  readonly email: string;
  readonly role: Role | '';
  readonly active: boolean;
  readonly classes: readonly string[];
}

export interface RosterRow extends Partial<Enrollment> {
  readonly uid: string;
  /** How enrolment writes name the learner: the uid, or `person:` and the id of a person without an account. */
  readonly key: string;
  readonly name: string;
  readonly enrollId: string;
}

/** What a substitute teacher sees of a learner, too. */
export type SessionLearner = Pick<RosterRow, 'uid' | 'name' | 'enrollId' | 'status'>;

export interface WorkStats {
  readonly submitted: number;
  readonly toGrade: number;
  readonly draftGrades: number;
  readonly published: number;
  readonly missing: number;
}

/** How far a class has come; `done` and `total` are null where the caller may not know. */
export interface ClassSummary {
  readonly classId: string;
  readonly done: number | null;
  readonly total: number | null;
  readonly teachers: readonly { readonly uid: string; readonly name: string }[];
}

/** At which dated session a record was taken, and of which make-up. */
export interface RecordContext {
  readonly sessionId?: string;
  readonly makeupSid?: string;
}

/** What the reader of an attendance row needs to know of its cancelled session or make-up. */
export interface SessionContext {
  readonly status: string;
  readonly makeupOf: string;
  readonly makeupBy: string;
  readonly contentSessionNo: number | null;
}

export interface ScheduleAnswer {
  readonly ok: boolean;
  readonly id: string;
  readonly slot?: string;
  readonly contentSessionNo?: number;
  readonly already?: boolean;
}

export interface SubmitAnswer {
  readonly id: string;
  readonly version: number;
  readonly attemptId: string;
  readonly submission: Row<Submission>;
}

/** What a failed operation carries. */
export interface ProviderError extends Error {
  readonly code: string;
  readonly conflicts?: readonly string[];
  readonly rollbackError?: unknown;
}
