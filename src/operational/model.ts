/** The phone's screen model, from records in the cloud's form. */

import { fields } from '../common/record';
import type { Model } from '../mobile/model';
import { loadModel } from '../mobile/model/load';
import type { SignedUser } from '../provider/contract';
import type { Role } from '../records';
import type { OperationName, PhoneRuntime, Route } from '../runtime/phone';
import type { ScreenName } from '../runtime/phone-screens';

type Shown = readonly (keyof Model)[];

/** The home's, by role. `summaries` bring the teachers' names and the learner's progress. */
const homes: Readonly<Record<Role, Shown>> = {
  admin: ['links', 'classes', 'sessions', 'people'],
  gv: ['classes', 'sessions', 'assignments', 'logs', 'summaries', 'submissions', 'seats', 'grades'],
  hv: [
    ...(['classes', 'sessions', 'assignments', 'summaries', 'materials'] as const),
    ...(['submissions', 'attendance', 'grades', 'reports'] as const),
  ],
  ph: ['classes', 'sessions', 'assignments', 'summaries', 'attendance', 'grades', 'reports'],
};
const timetable: Shown = ['classes', 'sessions', 'summaries', 'people'];

/** What the other screens show of the model. Those that are missing read for themselves what they need. */
const shownBy: Partial<Record<ScreenName, Shown>> = {
  classes: ['classes', 'sessions', 'summaries', 'seats'],
  schedule: timetable,
  session: timetable,
  materials: ['classes', 'materials'],
  assignments: ['classes', 'assignments'],
  progress: ['classes', 'assignments', 'grades', 'reports'],
  people: ['people'],
};

/**
 * Each paint reads afresh, so it reads only what its screen shows. The cloud stores attendance as codes, and the screens
 * count it by its Vietnamese labels.
 */
export async function loadScreenModel(
  runtime: PhoneRuntime,
  user: SignedUser,
  { screen }: Route,
): Promise<Model> {
  const model = await loadModel(
    runtime,
    user,
    screen === 'home' ? homes[user.role] : (shownBy[screen] ?? []),
  );
  const attendance = model.attendance.map((record) => ({
    ...record,
    status: globalThis.OEProgressOps?.statusLabel(record.status) || record.status,
  }));
  return { ...model, attendance };
}

const work: readonly OperationName[] = ['listAssignments', 'listSubmissions', 'listGrades'];

const listsOfScreen: Partial<Record<ScreenName, readonly OperationName[]>> = {
  assignments: work,
  grading: work,
  reports: ['listReports'],
};

/**
 * Asked for no class, the cloud gives an administrator empty lists, and the screens would say that the centre has no
 * homework. They are read class by class, but only for the screens that show them.
 */
export function readerFor(runtime: PhoneRuntime, { role }: SignedUser, { screen }: Route): PhoneRuntime {
  const lists = role === 'admin' ? listsOfScreen[screen] : undefined;
  if (!lists) return runtime;
  const read = new Proxy(runtime.read, {
    async apply(ask, _, [name, ...given]) {
      if (!lists.includes(name) || fields(given[0]).classId)
        return Reflect.apply(ask, undefined, [name, ...given]);
      const classes = await ask('myClasses');
      return (await Promise.all(classes.map(({ id: classId }) => ask(name, { classId })))).flat();
    },
  });
  return { ...runtime, read };
}
