/** The functions of the centre's server, by name. The offline provider stands in for a few and refuses the others. */
import type { FamilyLink } from '../../records';
import type { CallableName } from '../../rules/access/trusted-calls';
import type { LearnerAssignment } from '../../rules/materials/assignment-list';
import type { AccountInput, AssignRoleAnswer, AssignRoleInput } from './accounts';
import type { BulkList, BulkListQuery, BulkMoveQuery, BulkPreview } from './bulk-move';
import type { ServerCounts, WorkPage, WorkQuery } from './centre';
import type {
  CertificateAnswer,
  CertificateFileAnswer,
  CertificateFileInput,
  CertificateHistory,
  CertificateInput,
  CertificateQuery,
  CertificateRevokeInput,
  CertificateRow,
  CertificateStepInput,
} from './certificates';
import type { ClassReportAnswer, ClassReportQuery } from './class-report';
import type { CapacityAnswer, CapacityInput, TeacherClassesPage, TeacherClassesQuery } from './classes';
import type { AssignmentAnswer, AssignmentQuery, ClassWorkQuery, ClassWorkStats } from './coursework';
import type {
  AuxTable,
  AuxTableQuery,
  LearnerCatalog,
  StaffCatalog,
  StandardQuery,
  StandardRow,
} from './curriculum';
import type {
  EnrollAnswer,
  EnrollInput,
  EnrollPreview,
  EnrollPreviewQuery,
  RosterPage,
  RosterQuery,
  TransferInput,
  UnenrollInput,
} from './enrolment';
import type { FamilyLinkAnswer, FamilyPairInput } from './family';
import type { MaterialLinkQuery, ServedFile } from './files';
import type { ClassPageQuery, LearnerPage, ProgramMaterialsPage, ServedMaterial } from './materials';
import type { PersonAnswer, PersonUpsertInput } from './people';
import type {
  CampusInput,
  CatalogAnswer,
  PlaceName,
  PlaceStatusInput,
  PlaceUses,
  PlaceUsesPaging,
  RoomInput,
} from './places';
import type {
  ConflictQuery,
  ConflictReport,
  ScheduleAnswer,
  SessionCancelInput,
  SessionContentAnswer,
  SessionContentInput,
  SessionCreateInput,
  SessionMakeupInput,
  SessionMoveInput,
  SessionPreview,
  SessionPreviewQuery,
} from './schedule';
import type { NextPage, Retryable, Written } from './shapes';
import type {
  HandoverInput,
  ReassignAnswer,
  ReassignInput,
  RecordReviewAnswer,
  RecordReviewInput,
  StaffChangePreview,
  StaffChangeQuery,
  StaffFilters,
  StaffPage,
  StaffProfileInput,
  SubstituteContext,
  SubstituteQuery,
  SubstituteRecordAnswer,
  SubstituteRecordInput,
} from './staff';

/**
 * Pairs what a function takes with what it answers. It serves only as a type: CallInput and
 * CallAnswer look up its two fields, and no object of this shape is passed around.
 */
interface Callable<Input, Answer> {
  readonly input: Input;
  readonly answer: Answer;
}

/**
 * The functions that callReadOp accepts. A name put here becomes a ReadName by itself, but it must
 * also be a CallableName, or the check on Callables fails. Moving an entry to Writes makes every
 * callReadOp with that name stop compiling, so the callers have to move along.
 */
interface Reads {
  gvMyClasses: Callable<TeacherClassesQuery, TeacherClassesPage>;
  classRosterPage: Callable<RosterQuery, RosterPage>;
  classWorkStats: Callable<ClassWorkQuery, ClassWorkStats>;
  enrollPreview: Callable<EnrollPreviewQuery, EnrollPreview>;

  staffDirectory: Callable<StaffFilters, StaffPage>;
  staffChangePreview: Callable<StaffChangeQuery, StaffChangePreview>;
  subSessionContext: Callable<SubstituteQuery, SubstituteContext>;

  sessionStudentPreview: Callable<SessionPreviewQuery, SessionPreview>;
  bulkMoveList: Callable<BulkListQuery, BulkList>;
  bulkMovePreview: Callable<BulkMoveQuery, BulkPreview>;
  catalogRefs: Callable<PlaceName & PlaceUsesPaging, PlaceUses>;

  gvProgramMaterials: Callable<ClassPageQuery, ProgramMaterialsPage>;
  learnerMaterialList: Callable<ClassPageQuery, LearnerPage<ServedMaterial>>;
  learnerMaterialLink: Callable<MaterialLinkQuery, ServedFile>;
  learnerAssignmentList: Callable<ClassPageQuery, LearnerPage<LearnerAssignment>>;
  learnerAssignmentGet: Callable<AssignmentQuery, AssignmentAnswer>;

  /**
   * The input is picked from the answer's own type, here and for staffCatalog, so the id that is
   * asked for and the id that comes back cannot drift apart in type.
   */
  learnerCatalog: Callable<Pick<LearnerCatalog, 'classId'>, LearnerCatalog>;
  staffCatalog: Callable<Pick<StaffCatalog, 'programId'>, StaffCatalog>;
  staffCatalogAux: Callable<AuxTableQuery, AuxTable>;
  /**
   * Null is a proper answer here, so callers have to handle it apart from a call that fails.
   */
  sessionStandardRead: Callable<StandardQuery, StandardRow | null>;

  certList: Callable<CertificateQuery, NextPage<CertificateRow>>;
  certHistory: Callable<Pick<CertificateStepInput, 'certId'>, CertificateHistory>;

  /**
   * Takes an empty object: a property of any name would need a value of type never, so passing one
   * does not compile.
   */
  adminOpsStats: Callable<Readonly<Record<string, never>>, ServerCounts>;
  adminWork: Callable<WorkQuery, WorkPage>;
  adminReport: Callable<ClassReportQuery, ClassReportAnswer>;
  adminScheduleConflicts: Callable<ConflictQuery, ConflictReport>;
}

/**
 * The functions that callTrustedOp accepts. A name belongs in one table only: in both, the
 * intersection below would merge its two entries, and either method would take it.
 */
interface Writes {
  adminAssignRole: Callable<AssignRoleInput, AssignRoleAnswer>;
  /**
   * This and the next three take the same input, so the compiler cannot notice when one is called
   * in place of another; only the name tells them apart.
   */
  adminGrant: Callable<AccountInput, Written>;
  adminRevoke: Callable<AccountInput, Written>;
  authLock: Callable<AccountInput, Written>;
  authUnlock: Callable<AccountInput, Written>;

  staffHandoverAndStop: Callable<HandoverInput, Written>;
  staffRestore: Callable<AccountInput, Written>;
  staffProfileSave: Callable<StaffProfileInput & Retryable, Written>;
  classReassignStaff: Callable<ReassignInput & Retryable, ReassignAnswer>;
  classRecordReview: Callable<RecordReviewInput, RecordReviewAnswer>;
  subSessionRecord: Callable<SubstituteRecordInput, SubstituteRecordAnswer>;

  enrollStudent: Callable<EnrollInput, EnrollAnswer>;
  unenrollStudent: Callable<UnenrollInput, EnrollAnswer>;
  transferStudent: Callable<TransferInput, EnrollAnswer>;
  setClassCapacity: Callable<CapacityInput, CapacityAnswer>;

  peopleUpsert: Callable<PersonUpsertInput, PersonAnswer>;
  familyLinkCreate: Callable<FamilyPairInput, FamilyLinkAnswer>;
  familyLinkPropose: Callable<FamilyPairInput, FamilyLinkAnswer>;
  /**
   * The literal true makes the caller state the verification: leaving it out or sending false does
   * not compile. Creating and proposing a link take the pair without it.
   */
  familyLinkApprove: Callable<FamilyPairInput & { readonly verified: true }, FamilyLinkAnswer>;
  /**
   * Goes by the id of the link, where the three above go by the pair.
   */
  familyLinkRevoke: Callable<Retryable & { readonly linkId: FamilyLink['id'] }, FamilyLinkAnswer>;

  sessionCreate: Callable<SessionCreateInput, ScheduleAnswer>;
  sessionMove: Callable<SessionMoveInput, ScheduleAnswer>;
  sessionCancel: Callable<SessionCancelInput, ScheduleAnswer>;
  sessionMakeup: Callable<SessionMakeupInput, ScheduleAnswer>;
  sessionSetContent: Callable<SessionContentInput, SessionContentAnswer>;

  /**
   * One function saves both campuses and rooms. The brackets matter: without them Retryable would
   * apply to the room alone, because & binds tighter than |.
   */
  catalogSave: Callable<(CampusInput | RoomInput) & Retryable, CatalogAnswer>;
  catalogSetStatus: Callable<PlaceStatusInput, Written>;

  certSave: Callable<CertificateInput, CertificateAnswer>;
  certAttach: Callable<CertificateFileInput, CertificateFileAnswer>;
  certPublish: Callable<CertificateStepInput, Written>;
  certRevoke: Callable<CertificateRevokeInput, Written>;
}

/** Does not compile unless the table names exactly the functions that the gate lets through. */
type AsAllowed<
  Table extends Record<CallableName, unknown> & Record<Exclude<keyof Table, CallableName>, never>,
> = Table;

/**
 * The check works from both sides. A CallableName without an entry breaks the first half of the
 * constraint. An entry that is no CallableName would have to be of type never, which a Callable is
 * not. Adding or removing a function therefore means changing the gate's list and a table
 * together.
 */
export type Callables = AsAllowed<Reads & Writes>;
/**
 * Taken from the table, so callReadOp('sessionMove') does not compile although the name is a known
 * function.
 */
export type ReadName = keyof Reads;
export type WriteName = keyof Writes;
/**
 * For example, CallInput<'sessionMove'> is SessionMoveInput, and CallAnswer of the same name is
 * ScheduleAnswer.
 */
export type CallInput<Name extends CallableName> = Callables[Name]['input'];
export type CallAnswer<Name extends CallableName> = Callables[Name]['answer'];

/** For whoever answers the calls: looked up by a name, it takes that name's input and gives that name's answer. */
export type CallHandlers<Names extends CallableName> = {
  /**
   * Mapped over the names given, so a provider may answer only some of the functions, but it needs
   * a handler for each name it lists. Every handler keeps its own input and answer instead of a
   * union of them all.
   */
  readonly [Name in Names]: (input: CallInput<Name>) => Promise<CallAnswer<Name>>;
};

/**
 * The name given first fixes the other types: callReadOp('catalogRefs', ...) wants PlaceName &
 * PlaceUsesPaging and resolves to PlaceUses. Callers need no type arguments or casts as long as
 * the name is written as a literal.
 */
export interface CallableOperations {
  callReadOp<Name extends ReadName>(name: Name, input: CallInput<Name>): Promise<CallAnswer<Name>>;
  callTrustedOp<Name extends WriteName>(name: Name, input: CallInput<Name>): Promise<CallAnswer<Name>>;
}
