/*
 * Builds two linked parts of the demo's data: who is enrolled where, and the class records that
 * follow from it. `enrollments` has to run first, because `classes` takes its rows and reads the
 * learners of a class from them. Session counts come from the caller through `taughtOf`, and
 * enrollment dates are day offsets from today that the calendar resolves. Both functions look
 * classes up in `classPlans`, but a class without a plan only gets defaults in `enrollments`,
 * while a listed class whose programme cannot be found makes `classes` throw.
 */
import type { ClassRecord, Enrollment } from '../src/records';
import { buildCreateClassData, findProgram } from '../src/rules/classes';
import programs from '../src/rules/curriculum/programs';
import type { Calendar } from './calendar';
import { classPlans } from './classes';
import { learners } from './people';
import { placeOf } from './places';
import { scheduleText } from './timetable';

interface Row extends Pick<Enrollment, 'classId' | 'status'> {
  /** An account, or a people record for who has none. */
  readonly learner: string;
  /** Days before today on which the learner left. */
  readonly left?: number;
}

/** Rows that differ from "came with the class and still learns there". */
const otherRows: readonly Row[] = [
  { classId: 'WAY-01', learner: 'demo-hv-a', status: 'active' },
  { classId: 'WAY-01', learner: 'demo-hv-b', status: 'active' },
  // Khôi revises earlier courses at home, and reads the kindergarten lessons with a little cousin.
  ...['PREA-90', 'A3-90', 'KA-90'].map(
    (classId): Row => ({ classId, learner: 'demo-hv-b', status: 'active' }),
  ),
  { classId: 'KA-03', learner: 'cm-hv-001', status: 'active' },
  { classId: 'KA-03', learner: 'cm-hv-002', status: 'active' },
  { classId: 'KA-03', learner: 'cm-hv-003', status: 'active' },
  { classId: 'A2-05', learner: 'cm-hv-004', status: 'active' },
  { classId: 'PREA-04', learner: 'hv-42', status: 'reserved', left: 6 },
  { classId: 'THRE-02', learner: 'hv-55', status: 'reserved', left: 20 },
  { classId: 'THRE-02', learner: 'hv-56', status: 'withdrawn', left: 18 },
  { classId: 'THRE-02', learner: 'hv-09', status: 'moved', left: 49 },
  { classId: 'KB-01', learner: 'hv-15', status: 'moved', left: 56 },
  { classId: 'KB-01', learner: 'hv-21', status: 'moved', left: 56 },
  { classId: 'A1-07', learner: 'hv-33', status: 'withdrawn', left: 30 },
];

export function enrollments(calendar: Calendar): Record<Enrollment['id'], Enrollment> {
  const plain = Object.entries(learners).flatMap(([classId, persons]) =>
    persons.map(({ uid }): Row => ({ classId, learner: uid, status: 'active' })),
  );
  const rows = [...plain, ...otherRows].map(({ classId, learner, status, left }): Enrollment => {
    // The `cm-` prefix decides which id field is filled. The other one stays an empty string,
    // which `classes` relies on to skip people without an account.
    const isPerson = learner.startsWith('cm-');
    // Without a start week the class counts as begun 30 weeks ago, so sign-up falls on day -214. A
    // start two weeks ahead gives 10, which the cap turns into -3.
    const { programId = null, course } = classPlans[classId] ?? {};
    // Families sign up a few days before the first session; nobody has signed up in the future.
    const begun = Math.min((course?.fromWeek ?? -30) * 7 - 4, -3);
    // Whoever left must have joined at least seven days earlier: with sign-up on day -4 and `left`
    // 6, the start moves back to -13. A `left` of 0 would count as not having left.
    return {
      id: `${classId}_${learner}`,
      classId,
      uid: isPerson ? '' : learner,
      personId: isPerson ? learner : '',
      status,
      programId,
      effectiveFrom: calendar.day(left ? Math.min(begun, -left - 7) : begun),
      endedAt: left ? calendar.day(-left) : '',
      done: 0,
    };
  });
  // The id joins class and learner, so a repeated pair collapses into one record and the later row
  // wins. `otherRows` comes last and thus overrides a plain row.
  return Object.fromEntries(rows.map((row) => [row.id, row]));
}

export interface Taught {
  readonly done: number;
  readonly logged: number;
}

export function classes(
  calendar: Calendar,
  rows: Readonly<Record<string, Enrollment>>,
  taughtOf: (classId: ClassRecord['code']) => Taught,
): Record<ClassRecord['code'], ClassRecord> {
  const record = (code: ClassRecord['code']): ClassRecord => {
    const plan = classPlans[code];
    const prog = findProgram(programs, plan?.programId);
    if (!plan || !prog) throw new Error(`No plan or programme for ${code}`);
    const place = plan.room && placeOf(plan.room);
    // Reserved, moved and withdrawn learners keep their enrollment but take no place in the class.
    const seats = Object.values(rows).filter((row) => row.classId === code && row.status === 'active');
    const taught = taughtOf(code);
    // The fields after the spread win over what `buildCreateClassData` returns. Sessions counted
    // in the plan are added to both totals: a plan with 40 and a `taughtOf` result of 3 done and 2
    // logged give 43 and 42. A capacity of 0 is left out just like an absent one.
    return {
      ...buildCreateClassData({
        code,
        prog,
        status: plan.status,
        sched: scheduleText(code, calendar),
        place: place || undefined,
      }),
      staffUids: plan.teachers,
      studentUids: seats.flatMap(({ uid }) => uid || []),
      ...(plan.capacity && { capacity: plan.capacity }),
      done: (plan.taught ?? 0) + taught.done,
      logged: (plan.taught ?? 0) + taught.logged,
    };
  };
  return Object.fromEntries(Object.keys(classPlans).map((code) => [code, record(code)]));
}
