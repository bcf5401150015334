import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureCore } from '../../../../test/fixtures/local-provider';
import { offlineProvider } from '../provider';

beforeAll(() => loadScripts('cert-ops', 'admin-work-ops', 'progress-ops'));

const september = { classId: ' way-01 ', from: '2026-09-01', to: '2026-09-30' };

test('one class over one month', async () => {
  const { data } = offlineProvider(fixtureCore('demo-admin'));
  const learner = { current: true, attendance: 'Chưa có điểm danh', sub: 0, graded: 0, waiting: 0 };
  expect(await data.adminReport({ ...september, limit: 2 })).toEqual({
    classId: 'WAY-01',
    code: 'WAY-01',
    programName: 'Way to English',
    from: '2026-09-01',
    to: '2026-09-30',
    summary: {
      sessionsScheduled: 5,
      sessionsCancelled: 1,
      makeups: 1,
      sessionsEnded: 2,
      sessionsWithRecord: 1,
      attendance: '1/2 lượt có mặt',
      assignments: 1,
      draftAssignments: 1,
      months: ['2026-09'],
      reportsPublished: 0,
      reportsDraft: 0,
      rosterNow: 3,
    },
    limits: [],
    students: {
      rows: [
        {
          ...learner,
          uid: 'demo-hv-a',
          name: 'Trần An',
          attendance: '1/1 buổi có mặt',
          sub: 1,
          graded: 1,
          waiting: 1,
        },
        { ...learner, uid: 'demo-hv-b', name: 'Trần Bình', attendance: '0/1 buổi có mặt' },
      ],
      next: 2,
      total: 3,
    },
    assignments: {
      rows: [
        {
          id: 'a-letter',
          title: 'Viết thư',
          dueAtMs: Date.UTC(2026, 8, 24, 1),
          submitted: 1,
          notSubmitted: 2,
          rosterNow: 3,
          toGrade: 1,
          draftGrades: 0,
          published: 1,
        },
      ],
      next: null,
      total: 1,
    },
    reports: { rows: [], next: null, total: 0 },
  });
  expect(await data.adminReport({ ...september, limit: 2, part: 'students', cursor: 2 })).toEqual({
    rows: [{ ...learner, uid: 'pe-dung', name: 'Vũ Dung' }],
    next: null,
    total: 3,
  });
  expect(await data.adminReport({ ...september, to: '2026-09-15' })).toMatchObject({
    summary: { sessionsScheduled: 1, attendance: '1/2 lượt có mặt' },
  });
});

test('the months of the period bring their reports, and those who left stay with their records', async () => {
  const core = fixtureCore('demo-admin');
  core.write('enrollments', 'WAY-01_demo-hv-b', { status: 'moved' });
  const { data } = offlineProvider(core);
  expect(await data.adminReport({ ...september, from: '2026-08-15' })).toMatchObject({
    summary: { months: ['2026-08', '2026-09'], reportsPublished: 1, reportsDraft: 1, rosterNow: 2 },
    students: { rows: [{ uid: 'demo-hv-a' }, { uid: 'pe-dung' }, { uid: 'demo-hv-b', current: false }] },
    reports: {
      rows: [
        { name: 'Trần An', periodKey: '2026-08', status: 'published' },
        { name: 'Trần Bình', periodKey: '2026-08', status: 'draft' },
      ],
    },
  });
});

test.each([
  [{ ...september, classId: 'NO-1' }, 'Lớp không tồn tại.'],
  [{ ...september, to: '2026-08-01' }, 'Ngày kết thúc trước ngày bắt đầu.'],
  [{ ...september, from: '' }, 'Chọn ngày bắt đầu và kết thúc hợp lệ.'],
])('refuses %j', async (options, message) => {
  const { data } = offlineProvider(fixtureCore('demo-admin'));
  await expect(data.adminReport(options)).rejects.toThrow(message);
});
