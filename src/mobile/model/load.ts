import { isStaffRole } from '../../common/centre/staff-role';
import { compareText, text } from '../../common/text';
import type { ClassSummary, SignedUser } from '../../provider/contract';
import { type PhoneRuntime, type SessionView, sessionView } from '../../runtime/phone';
import { allPages } from './all-pages';
import { classProgress } from './class-progress';
import { emptyModel, type Model, type PhoneClass } from './index';
import { isUpcoming } from './session-facts';

/**
 * Reads the records that the role's screens show, or of them only what is `wanted`; whatever is listed by class wants
 * `classes` too. What does not wait for an earlier answer is asked together.
 */
export async function loadModel(
  { read }: PhoneRuntime,
  user: SignedUser,
  wanted?: readonly (keyof Model)[],
): Promise<Model> {
  const { role } = user;
  const wants = (field: keyof Model) => !wanted || wanted.includes(field);
  const learnerUid = role === 'ph' ? user.selectedStudentUid : role === 'hv' ? user.uid : undefined;

  const links =
    role === 'ph'
      ? await read('myFamilyLinks')
      : role === 'admin' && wants('links')
        ? await allPages((filters) => read('listFamilyLinksPage', filters))
        : [];
  const children =
    role === 'ph'
      ? await read(
          'usersByIds',
          links.filter(({ status }) => status === 'active').map((link) => text(link.studentUid)),
        )
      : [];
  // The records of a child whose link has ended are refused, and the parent must still be able to choose another.
  if (role === 'ph' && !children.some(({ uid }) => uid === learnerUid))
    return { ...emptyModel, links, children };

  const [classes, allSessions, allAssignments, logs] = await Promise.all([
    wants('classes') ? read('myClasses') : [],
    wants('sessions') ? read('listSessionsRange', '', '', []) : [],
    wants('assignments') ? read('listAssignments', {}) : [],
    isStaffRole(role) && wants('logs') ? read('listSessionLogs', {}) : [],
  ]);
  // A parent's classes are those of the child in view, but a provider may answer the other lists for every child.
  const known = new Set(classes.map((row) => row.id));
  const inView = (classId: unknown) => role !== 'ph' || known.has(text(classId));
  const sessions = allSessions
    .flatMap((row) => sessionView(row) ?? [])
    .filter((session) => inView(session.classId))
    .sort(byTime);

  const [summaries, materials, submissions] = await Promise.all([
    role === 'admin' || !wants('summaries')
      ? []
      : Promise.all(classes.map((row) => read('mobileClassSummary', row.id))),
    wants('materials') ? read('listMaterials', {}) : [],
    (learnerUid || role === 'gv') && wants('submissions') ? read('listSubmissions', {}) : [],
  ]);
  const people =
    role === 'admin' && wants('people') ? await allPages((filters) => read('listUsersPage', filters)) : [];
  const seats = role === 'gv' && wants('seats') ? await countSeats(read, classes, sessions) : {};
  const [attendance, grades, reports] = learnerUid
    ? await Promise.all([
        wants('attendance') ? read('listAttendance', { studentUid: learnerUid }) : [],
        wants('grades') ? read('listGrades', { studentUid: learnerUid }) : [],
        wants('reports') ? read('listReports', { studentUid: learnerUid }) : [],
      ])
    : [[], role === 'gv' && wants('grades') ? await read('listGrades', {}) : [], []];

  return {
    ...emptyModel,
    links,
    children,
    classes,
    sessions,
    assignments: allAssignments.filter((row) => inView(row.classId)),
    logs,
    summaries,
    staff: summaries.flatMap((summary) => summary.teachers),
    materials,
    submissions,
    people,
    seats,
    attendance,
    grades,
    reports,
    progress: learnerUid ? progressOf(summaries, sessions, classes) : null,
  };
}

function byTime(a: SessionView, b: SessionView): number {
  return compareText(a.date + a.start, b.date + b.start);
}

async function countSeats(
  read: PhoneRuntime['read'],
  classes: readonly PhoneClass[],
  sessions: readonly SessionView[],
): Promise<Model['seats']> {
  const counts = classes.map(async ({ id, sessionOnly }) => {
    if (!sessionOnly) return [[id, (await read('roster', id)).current.length] as const];
    const session = sessions.findLast(({ classId }) => classId === id);
    if (!session) return [[id, 0] as const];
    // A substitute is told of the learners only until the session's day ends; the number is unknown from then on.
    const roster = await read('rosterForSession', session.id).catch(() => null);
    return roster ? [[id, roster.current.length] as const] : [];
  });
  return Object.fromEntries((await Promise.all(counts)).flat());
}

function progressOf(
  summaries: readonly ClassSummary[],
  sessions: readonly SessionView[],
  classes: readonly PhoneClass[],
): Model['progress'] {
  const next = sessions.find((session) => isUpcoming(session));
  const classId = next?.classId ?? classes[0]?.id;
  const summary = summaries.find((row) => row.classId === classId);
  const known = classProgress(summary);
  return summary && known ? { ...summary, done: known.done, total: known.total } : null;
}
