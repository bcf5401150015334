/** The administrator's counts, to-do lists and class reports. */
import { entryOf, list } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { DAY_MS } from '../../../src/common/vietnam-time';
import type { WorkKind, WorkLists } from '../../../src/provider/contract';
import { withTeacher } from '../../../src/provider/local/centre/admin-work';
import { page } from '../../../src/provider/local/core/paging';
import { activeCount } from '../../../src/rules/enrolment';
import { sortSessions } from '../../../src/rules/schedule';
import { activeUids } from '../../../src/rules/staff';
import { admins, type Callables } from './ground/callable';
import { offline } from './ground/offline-core';
import type { Work } from './ground/work';

const PAGE = 8;

/** These lists are made here, not by the offline provider: it ignores teachers' terms and hides cancelled sessions. */
const lists: { readonly [Kind in 'today' | 'noStaff']: (work: Work) => WorkLists[Kind][] } = {
  today: (work) =>
    sortSessions(work.rows('sessions', ({ date }) => date === work.today)).map((row) =>
      withTeacher(work.core, row),
    ),

  noStaff(work) {
    const enrollments = work.rows('enrollments');
    const isWorking = (uid: string) => work.row('users', uid)?.active === true;
    // A class whose new teacher begins tomorrow, the usual day for a change, no longer counts as lacking one.
    const moments = [work.nowMs, work.nowMs + DAY_MS];
    return work
      .rows('classes', ({ status }) => ['open', 'recruiting', 'studying'].includes(text(status)))
      .filter((row) => !moments.some((ms) => activeUids(row, ms).some(isWorking)))
      .map((row) => ({
        ...row,
        reason: list(row.staffUids).length ? 'Hiện không có giáo viên phụ trách' : 'Chưa phân công giáo viên',
        students: activeCount(enrollments, row.id),
      }));
  },
};

export const centre: Callables<'adminOpsStats' | 'adminWork' | 'adminReport'> = {
  adminOpsStats: {
    roles: admins,
    async answer(_, work) {
      const all = await offline(work.core, 'adminOpsByScreen', 'home');
      const { classCount, studentCount, sessionLogCount, publishedAssignmentCount, publishedReportCount } =
        all;
      return {
        classCount,
        studentCount,
        sessionLogCount,
        recordedSessionCount: work.draft.entries('aggSessions').length,
        publishedAssignmentCount,
        publishedReportCount,
        agg: { attReady: true, enrollReady: true, checkedAtMs: work.nowMs },
        atMs: work.nowMs,
      };
    },
  },

  adminWork: {
    roles: admins,
    answer({ kind, cursor, limit }, work) {
      const rowsOf = entryOf<(work: Work) => WorkLists[WorkKind][]>(lists, kind);
      if (!rowsOf) return offline(work.core, 'adminWork', kind, cursor, limit);
      const { rows, next } = page(rowsOf(work), { cursor, limit: limit || PAGE });
      return { rows, next, today: work.today };
    },
  },

  adminReport: { roles: admins, answer: (input, { core }) => offline(core, 'adminReport', input) },
};
