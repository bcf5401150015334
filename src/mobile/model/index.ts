import type { ClassSummary, ListedAssignment, Row, ShortUser, UserRow } from '../../provider/contract';
import type {
  Attendance,
  ClassRecord,
  FamilyLink,
  Grade,
  Material,
  ProgressReport,
  SessionLog,
  Submission,
} from '../../records';
import type { SessionView } from '../../runtime/phone';

/** A class as the phone lists it; `sessionOnly`: a teacher sees it through a substitute session alone. */
export type PhoneClass = Row<ClassRecord> & { readonly name?: string; readonly sessionOnly?: boolean };

/** The records that one paint shows. Each list is empty for the roles that do not need it. */
export interface Model {
  readonly links: readonly Row<FamilyLink>[];
  /** A parent's approved children. */
  readonly children: readonly ShortUser[];
  readonly classes: readonly PhoneClass[];
  /** In the order of date and start. */
  readonly sessions: readonly SessionView[];
  readonly assignments: readonly ListedAssignment[];
  readonly logs: readonly Row<SessionLog>[];
  readonly summaries: readonly ClassSummary[];
  /** The teachers of the classes. */
  readonly staff: ClassSummary['teachers'];
  readonly materials: readonly Row<Material>[];
  readonly submissions: readonly Row<Submission>[];
  /** Every account, for administrators. */
  readonly people: readonly UserRow[];
  /** Learners by class, for teachers. */
  readonly seats: Readonly<Record<ClassRecord['code'], number>>;
  readonly attendance: readonly Row<Attendance>[];
  readonly grades: readonly Row<Grade>[];
  readonly reports: readonly Row<ProgressReport>[];
  /** How far the class of the learner's next session has come. */
  readonly progress: (ClassSummary & { readonly done: number; readonly total: number }) | null;
  readonly learnerPlanResult?: unknown;
}

export const emptyModel: Model = {
  links: [],
  children: [],
  classes: [],
  sessions: [],
  assignments: [],
  logs: [],
  summaries: [],
  staff: [],
  materials: [],
  submissions: [],
  people: [],
  seats: {},
  attendance: [],
  grades: [],
  reports: [],
  progress: null,
};
