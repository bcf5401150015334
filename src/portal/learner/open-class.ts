import type { Row } from '../../provider/contract';
import type { ClassRecord, Session } from '../../records';
import type { Loaded } from '../frame/records';
import { classIdOf } from '../frame/rights/class-rows';
import { sessionsOfClass } from '../kit/class-sessions';
import { keyedLoad } from '../kit/keyed-load';
import { LMS_STUDENT } from '../kit/tables/learner';
import type { Dropped, Pages, Patch, Portal, PortalState } from '../portal';

/** The course that a learner has open, and the lesson in it. */
interface State {
  /** The level that shows while no class is chosen. */
  readonly lmsLevel: string;
  readonly lmsClassId: ClassRecord['code'];
  readonly lmsProgramId: string;
  /** The lesson's place among the course's rows. */
  readonly lmsSession: number | null;
  /** How many of the lesson's materials show. */
  readonly sMatShown: number;
  /** All sessions of the class: a material opens when one of its own has ended. */
  readonly lmsSchedRows: Loaded<Session>;
  /** What was open of a class that was taken away: it opens again when the class is given back. */
  readonly lmsLost: Pick<State, 'lmsClassId' | 'lmsProgramId' | 'lmsSession'> | null;
}

export const MATERIALS_STEP = 8;

export const noClass = {
  lmsClassId: '',
  lmsProgramId: '',
  lmsSession: null,
  lmsSchedRows: null,
  lmsLost: null,
};

const classTaken = ({ lmsClassId, lmsProgramId, lmsSession }: State) => ({
  ...noClass,
  lmsLost: { lmsClassId, lmsProgramId, lmsSession },
});

export const state: State = { ...noClass, lmsLevel: LMS_STUDENT.level, sMatShown: MATERIALS_STEP };

const classSessions = keyedLoad({
  ask: (data, classId: ClassRecord['code']) => sessionsOfClass(data, classId),
  // Nothing is said of a failure: the materials that depend on the sessions just stay as they are, closed at first.
  failure: () => '',
  done: (page, rows, classId) => keepSessions(page, classId, rows),
  failed: (page, _error, classId) => keepSessions(page, classId, page.state.lmsSchedRows ?? []),
});

function keepSessions(page: Portal, classId: string, lmsSchedRows: State['lmsSchedRows']): void {
  page.setState((now) => (now.lmsClassId === classId ? { lmsSchedRows } : null));
}

export const pages: Pages = ['lmsLevel', 'lmsLesson'];

type Handler = (event?: Event) => void;

export const methods = {
  openLevel(this: Portal, code: string): Handler {
    return (event) => {
      event?.preventDefault();
      const closed = { ...this.dongHopNop(), ...this.dropOpenedMaterials(), menuOpen: false };
      this.setState({ ...closed, ...noClass, page: 'lmsLevel', lmsLevel: code });
    };
  },

  openLiveClass(this: Portal, row: Partial<Row<ClassRecord>>): Handler {
    return (event) => {
      event?.preventDefault();
      const lmsClassId = classIdOf(row);
      const isOther = lmsClassId !== this.state.lmsClassId;
      this.setState({
        ...(isOther && { ...noClass, ...this.dongHopNop(), ...this.dropOpenedMaterials() }),
        page: 'lmsLevel',
        lmsClassId,
        lmsProgramId: row.programId ?? '',
        lmsLevel: globalThis.OEClassOps?.levelCodeOfProgram(row.programId) ?? '',
        lmsSession: null,
        menuOpen: false,
      });
    };
  },

  /** The class stays the one that is open. */
  openSession(this: Portal, code: string, place: number): Handler {
    return (event) => {
      event?.preventDefault();
      this.setState({
        ...this.dongHopNop(),
        ...(place !== this.state.lmsSession && this.dropOpenedMaterials()),
        page: 'lmsLesson',
        lmsLevel: code,
        lmsSession: place,
        sMatShown: MATERIALS_STEP,
        fbStaffSess: null,
        lessonMatOpenHref: '',
        lessonMatOpenTitle: '',
        sExpandKey: '',
        menuOpen: false,
      });
    };
  },

  /** For `updated`. */
  loadLearnerSchedule(this: Portal, classId: ClassRecord['code']): void {
    classSessions(this).want(classId || null);
  },
};

export function classesLoaded(page: Portal): void {
  if (page.myRole() === 'hv') page.loadOpsData('hv');
}

export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const { lmsClassId: lost } = page.state;
  if (!lost || allowed.includes(lost)) return undefined;
  return { lost, patch: { ...page.dongHopNop(), ...classTaken(page.state) } };
}

export function classesReread(now: PortalState, classes: readonly Row<ClassRecord>[]): Patch | undefined {
  const { lmsClassId } = now;
  if (!lmsClassId || classes.some((row) => classIdOf(row) === lmsClassId)) return undefined;
  return {
    ...classTaken(now),
    fbWorkClass: '',
    fbAssignments: null,
    fbSubmissions: null,
    fbGrades: null,
    fbMaterialsClass: '',
    fbMaterials: null,
  };
}

export function classesChanged(page: Portal, classes: readonly string[]): void {
  const { lmsLost } = page.state;
  if (lmsLost && classes.includes(lmsLost.lmsClassId)) page.setState({ ...lmsLost, lmsLost: null });
}

/** Whoever is locked out for a while comes back to the course that they had open. */
export function actorChanged(page: Portal): Patch | undefined {
  const { auth, lmsLevel, lmsClassId, lmsLost } = page.state;
  if (auth.user?.uid !== page.signedUser()?.uid) return undefined;
  return { lmsLevel, lmsLost: lmsClassId ? classTaken(page.state).lmsLost : lmsLost };
}

export const childChanged = (): Patch => noClass;
