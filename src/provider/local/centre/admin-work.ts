import { list } from '../../../common/record';
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { DataOperations, WorkKind, WorkLists } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';
import { adminOnly } from '../core/writing';
import { waitsForGrade } from '../coursework/work';

const LIMIT = 8;

/** The administrator's to-do lists. */
export function adminWorkReads(core: Core) {
  const { store } = core;

  const lists: { [Kind in WorkKind]: (today: string) => WorkLists[Kind][] } = {
    today: (today) => sessions(core, (date) => date === today),

    noLog(today) {
      const logged = new Set(store.entries('sessionLogs').map(([, log]) => log.sessionId));
      return sessions(core, (date, id) => date < today && !logged.has(id));
    },

    noStaff() {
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
      if (!Object.hasOwn(lists, kind)) throw refusal('Loại việc demo chưa hỗ trợ.');
      const today = vietnamTime(core.environment.now()).date;
      return { ...page(lists[kind](today), { cursor, limit: limit || LIMIT }), today };
    },
  } satisfies Partial<DataOperations>;
}

function sessions(core: Core, wanted: (date: string, id: string) => boolean) {
  return core
    .rows('sessions', (row, id) => row.status !== 'cancelled' && wanted(text(row.date), id))
    .map((row) => withTeacher(core, row));
}

/** As the overview's lists and the clash report name a session. */
export function withTeacher(core: Core, session: StoredRow<'sessions'>) {
  const teacher = core.store.get('users', text(session.staffUid));
  return { ...session, staffName: text(teacher?.name), sessionId: session.id };
}

function ungraded(core: Core) {
  const { store } = core;
  const gradeOf = (row: Stored<'submissions'>) =>
    store.get('grades', `${text(row.assignmentId)}_${text(row.studentUid)}`);
  return core
    .rows(
      'submissions',
      (row) =>
        store.get('assignments', text(row.assignmentId))?.status === 'published' &&
        waitsForGrade(row, gradeOf(row)),
    )
    .map((row) => {
      const title = text(store.get('assignments', text(row.assignmentId))?.title);
      const studentName = text(store.get('users', text(row.studentUid))?.name);
      return { ...row, title, assignmentTitle: title, studentName, regrade: gradeOf(row) !== undefined };
    });
}
