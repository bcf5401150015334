import type { RosterRow, Row } from '../../provider/contract';
import type {
  Assignment,
  Attendance,
  ClassRecord,
  FamilyLink,
  Grade,
  Material,
  Person,
  Session,
  SessionLog,
  Submission,
  User,
} from '../../records';

/** A parent's link with the child's name, as far as it is known. */
export type NamedLink = Row<FamilyLink> & { readonly childName?: string };

type Loaded<T> = readonly Row<T>[] | null;

/**
 * The records that several screens share and that the frame takes off the page when a right is lost. Null means not
 * loaded, an empty list that there are none.
 */
interface State {
  readonly fbClasses: Loaded<ClassRecord>;
  readonly fbSessions: Loaded<Session>;
  readonly fbPeople: Loaded<Person>;
  readonly fbRoster: readonly RosterRow[] | null;
  readonly fbAttendance: Loaded<Attendance>;
  readonly fbSessionLogs: Loaded<SessionLog>;
  readonly fbOpsErr: string;

  /** The class, or the parent's child (`phw:…`), whose coursework is loaded. */
  readonly fbWorkClass: string;
  readonly fbAssignments: Loaded<Assignment>;
  readonly fbSubmissions: Loaded<Submission>;
  readonly fbGrades: Loaded<Grade>;

  /** The class, or the parent's child (`ph:…`), whose materials are loaded. */
  readonly fbMaterialsClass: string;
  readonly fbMaterials: Loaded<Material>;

  readonly fbLinks: readonly NamedLink[] | null;
  /** The child that a parent looks at. */
  readonly phChild: User['uid'];
  readonly phChildUser: Row<User> | null;
  readonly phSchedRows: Loaded<Session>;
  readonly fbProgress: Readonly<Record<string, unknown>> | null;

  /** The class that a learner, and the one that a teacher, has open. */
  readonly lmsClassId: ClassRecord['code'];
  readonly gvClass: ClassRecord['code'];

  readonly schedAnchor: string;
  readonly schedPick: Row<Session> | null;
}

export const state: State = {
  fbClasses: null,
  fbSessions: null,
  fbPeople: null,
  fbRoster: null,
  fbAttendance: null,
  fbSessionLogs: null,
  fbOpsErr: '',
  fbWorkClass: '',
  fbAssignments: null,
  fbSubmissions: null,
  fbGrades: null,
  fbMaterialsClass: '',
  fbMaterials: null,
  fbLinks: null,
  phChild: '',
  phChildUser: null,
  phSchedRows: null,
  fbProgress: null,
  lmsClassId: '',
  gvClass: 'WAY-01',
  schedAnchor: '',
  schedPick: null,
};

declare module '../portal' {
  interface PortalState extends State {}
}
