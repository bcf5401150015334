/*
 * Builds the administrator's lists of open work from the offline store. A request is checked for
 * role and kind, then the chosen list is computed in full and a page is cut from it. Loaded rules
 * decide whether a session wants a log or a submission a grade; the code here finds the related
 * records and adds names and titles.
 */
import { list } from '../../../common/record';
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { DataOperations, WorkKind, WorkLists } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';
import { adminOnly } from '../core/writing';
import { scheduleRules } from '../schedule/write';

const LIMIT = 8;

/** The administrator's to-do lists. */
export function adminWorkReads(core: Core) {
  const { store } = core;

  // The mapped type ties each kind to its own row type, so a new `WorkKind` without a list here
  // does not compile.
  const lists: { [Kind in WorkKind]: (today: string) => WorkLists[Kind][] } = {
    today: (today) =>
      core
        .rows('sessions', ({ status, date }) => status !== 'cancelled' && date === today)
        .map((row) => withTeacher(core, row)),

    noLog: () => unlogged(core),

    noStaff() {
      // Read once, then counted for each class; enrolments that are not active do not add to
      // `students`.
      const learning = store.entries('enrollments').filter(([, row]) => row.status === 'active');
      return core
        .rows('classes', (row) => row.status === 'open' && !list(row.staffUids).length)
        .map((row) => ({
          ...row,
          reason: 'Lớp demo chưa phân công giáo viên',
          students: learning.filter(([, { classId }]) => classId === row.id).length,
        }));
    },

    toGrade: () => ungraded(core),
  };

  return {
    async adminWork(kind, cursor, limit) {
      if (!core.rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo xem việc cần làm.');
      // An own-key check, because a plain lookup would also find inherited names such as
      // `toString`.
      if (!Object.hasOwn(lists, kind)) throw refusal('Loại việc demo chưa hỗ trợ.');
      const today = vietnamTime(core.environment.now()).date;
      // `||` also turns a limit of 0 into 8. `today` goes along so that the caller knows which
      // Vietnam day was used.
      return { ...page(lists[kind](today), { cursor, limit: limit || LIMIT }), today };
    },
  } satisfies Partial<DataOperations>;
}

function workRules(core: Core) {
  const rules = core.environment.rules.OEAdminWork;
  if (!rules) throw refusal('Chưa nạp quy tắc việc cần làm.');
  return rules;
}

/** The latest first: the home page shows only the first few. */
function unlogged(core: Core) {
  const { needsLog } = workRules(core);
  const { logIdFor, sortSessions } = scheduleRules(core);
  const nowMs = core.environment.now();
  const logs = core.store.entries('sessionLogs');
  const tied = new Set(logs.map(([, { sessionId }]) => sessionId));
  // A log that names no dated session counts for the session of its number.
  const loose = new Set(logs.flatMap(([id, { sessionId }]) => (sessionId ? [] : id)));
  // A session drops out in two ways: a log names its id, or a loose log's key equals the one built
  // from its class and number. A loose log KID-01_30 thus settles session 30 of KID-01.
  return sortSessions(core.rows('sessions', (row, id) => !tied.has(id) && needsLog(row, nowMs)))
    .filter((row) => !loose.has(logIdFor(row.classId, row.contentSessionNo, row)))
    .reverse()
    .map((row) => withTeacher(core, row));
}

/** As the overview's lists and the clash report name a session. */
export function withTeacher(core: Core, session: StoredRow<'sessions'>) {
  const teacher = core.store.get('users', text(session.staffUid));
  return { ...session, staffName: text(teacher?.name), sessionId: session.id };
}

function ungraded(core: Core) {
  const { store } = core;
  const { needsGrade } = workRules(core);
  // Grades are keyed by assignment and student, as in `a-letter_demo-hv-a`, so a newer submission
  // still finds the grade of an earlier one.
  const gradeOf = (row: Stored<'submissions'>) =>
    store.get('grades', `${text(row.assignmentId)}_${text(row.studentUid)}`);
  return core
    .rows('submissions', (row) =>
      needsGrade(row, gradeOf(row), store.get('assignments', text(row.assignmentId))),
    )
    .map((row) => {
      const title = text(store.get('assignments', text(row.assignmentId))?.title);
      const studentName = text(store.get('users', text(row.studentUid))?.name);
      // `needsGrade` has let this row through already, so a grade found now means that the work
      // must be graded again.
      return { ...row, title, assignmentTitle: title, studentName, regrade: gradeOf(row) !== undefined };
    });
}
