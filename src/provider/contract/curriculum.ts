/** What the lessons teach. Here a `sessionId` names a row of the programme's catalogue, not a dated session. */
import type { Unread } from '../../common/record';
import type { AuxPart, CourseProgram } from '../../curriculum-tables';
import type {
  ClassRecord,
  LessonTexts,
  Material,
  MaterialLink,
  ProgramId,
  SessionPlan,
  SessionStandard,
  StaffCurriculum,
} from '../../records';
import type { FormNumber, Row } from './shapes';

type Lesson = Readonly<{ sessionId: SessionPlan['sessionId']; sessionNo?: FormNumber | null }>;

/** The cloud reads title and kind from the material itself; the offline provider keeps what it is sent. */
type LinkInput = Pick<MaterialLink, 'materialId'> & Partial<MaterialLink>;

export type SessionPlanInput = Lesson &
  Pick<SessionPlan, 'classId' | 'mode'> &
  Partial<Pick<SessionPlan, 'programId' | 'custom' | 'hasCustom'>> &
  Readonly<{ staffLinks?: readonly LinkInput[] }>;

/** Only the cloud counts the `links`. */
export type SessionPlanAnswer = Partial<SessionPlan> & Readonly<{ links?: number }>;

export type SessionStandardInput = Lesson &
  Readonly<{
    programId: ProgramId;
    content: Partial<LessonTexts>;
    staffLinks?: readonly (LinkInput | Material['id'])[];
  }>;

export type StandardRow = Partial<SessionStandard> & Readonly<{ exists?: boolean }>;
export type StandardQuery = Pick<SessionPlan, 'classId' | 'sessionId'>;

export type StaffCurriculumInput = Pick<StaffCurriculum, 'sessionId' | 'classId'> &
  Partial<Pick<StaffCurriculum, 'programId' | 'level' | 'esl' | 'qa'>>;

/** The programme's curriculum as the learners of one class may see it. */
export type LearnerCatalog = Readonly<{
  scope: 'learner';
  classId: ClassRecord['code'];
  programId: ProgramId;
  program?: CourseProgram | null;
}>;

export type StaffCatalog = Readonly<{
  scope: 'staff';
  programId: ProgramId;
  program?: CourseProgram | null;
  sourceWorkbook?: string;
}>;

/** One of the tables that the materials administration works from: whole, or one programme's share of it. */
export type AuxTableQuery = Readonly<{ part: AuxPart; programId?: ProgramId }>;
export type AuxTable = AuxTableQuery & Readonly<{ ok?: boolean; data: Unread }>;

export interface CurriculumOperations {
  getCurriculum(docId: string): Promise<Row<StaffCurriculum> | null>;
  getSessionPlan(
    classId: ClassRecord['code'],
    sessionId: SessionPlan['sessionId'],
  ): Promise<Row<SessionPlan> | null>;
  saveSessionPlan(input: SessionPlanInput): Promise<SessionPlanAnswer>;
  /** For the class's teachers. On the phone and in the read-only window, `sessionId` is that of a dated session. */
  readSessionStandard(
    classId: ClassRecord['code'],
    sessionId: SessionPlan['sessionId'],
  ): Promise<StandardRow | null>;
  getSessionStandardAdmin(
    programId: ProgramId,
    sessionId: SessionPlan['sessionId'],
  ): Promise<StandardRow | null>;
  /** The lessons that have a standard. */
  listSessionStandards(programId: ProgramId): Promise<SessionPlan['sessionId'][]>;
  /** The materials that a standard may point to. Offline, all of the programme's. */
  listProgramStaffMaterials(programId: ProgramId): Promise<Row<Material>[]>;
  /** Only in the cloud. */
  saveSessionStandard(input: SessionStandardInput): Promise<{ readonly links: number }>;
  /** Only in the cloud. */
  saveSessionStaff(
    input: StaffCurriculumInput,
  ): Promise<{ readonly created: boolean; readonly classId: ClassRecord['code'] }>;
}
