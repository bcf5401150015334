/** Whose pages these are. Worked out anew for every render; nothing of it is kept. */
import { isStaffRole } from '../../common/centre/staff-role';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import { type Level, levelOf } from '../kit/tables/curriculum';
import { LMS_STUDENT } from '../kit/tables/learner';
import type { Portal } from '../portal';

export type LearnerClass = Row<ClassRecord>;

/** `live`: a real learner's records. `sample`: an invented learner, for those who have none. `waiting`: not known yet. */
type Mode = 'live' | 'sample' | 'waiting';

export type Learner = NonNullable<ReturnType<typeof learnerOf>>;

function rulesNow() {
  const {
    OELmsView: view,
    OEClassOps: classes,
    OEProgressOps: progress,
    OESessions: sessions,
    OEScheduleOps: schedule,
    OEAssignOps: work,
  } = globalThis;
  return view && classes && progress && sessions && schedule && work
    ? { view, classes, progress, sessions, schedule, work }
    : null;
}

/** Null when one of the rule scripts has failed to load. */
export function learnerOf(page: Portal) {
  const rules = rulesNow();
  if (!rules) return null;
  const { fbClasses, phChild, lmsViewUid: viewUid, lmsViewUser: viewUser, lmsViewClasses } = page.state;
  const user = page.signedUser();
  const role = user?.role;
  const isLive = rules.view.liveLearnerPortal(role, fbClasses, viewUid, lmsViewClasses);
  const mode: Mode = isLive ? 'live' : rules.view.useSampleLearner(role) ? 'sample' : 'waiting';
  const classes = rules.view.classesForLearnerPortal(role, fbClasses, viewUid, lmsViewClasses);
  return {
    page,
    rules,
    role,
    mode,
    isStaff: isStaffRole(role),
    /** Learners and parents read a class's own catalogue, which holds nothing that is meant for teachers. */
    isFamily: role === 'hv' || role === 'ph',
    classes,
    uid: rules.view.subjectUid(role, { hvUid: user?.uid, phChild, viewUid }),
    name: rules.view.headerIdentity({ role, authUser: user, viewUser, sample: LMS_STUDENT }).name,
  };
}

export function levelOfClass({ rules }: Learner, row: LearnerClass | undefined): Level | undefined {
  return levelOf(rules.classes.levelCodeOfProgram(row?.programId) ?? row?.level);
}

export function programOf(row: LearnerClass | undefined) {
  return globalThis.OE_PROGRAMS?.find(({ id }) => id === row?.programId);
}

/** The course that the home page speaks of: that of the first class. */
export function homeCourse(learner: Learner) {
  const [homeClass] = learner.classes;
  const level = learner.mode === 'sample' ? levelOf(LMS_STUDENT.level) : levelOfClass(learner, homeClass);
  const programName = text(homeClass?.programName) || text(programOf(homeClass)?.name);
  const name = level?.name ?? (text(homeClass?.programName) || '—');
  return { homeClass, level, name, programName, label: programName || classIdOf(homeClass ?? {}) || name };
}
