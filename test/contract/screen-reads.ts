import { describe, expect, test, vi } from 'vitest';
import type { Cursor } from '../../src/provider/contract';
import { type CreateProvider, ids, signIn, titles, uids } from './people';

const classId = 'WAY-01';

/** Every row of a paged list, each page asked for with the cursor of the one before. */
async function walk<Row>(
  ask: (
    cursor: Cursor,
  ) => Promise<{ rows: readonly Row[]; cursor: Cursor; hasMore?: boolean; done?: boolean }>,
): Promise<Row[]> {
  const rows: Row[] = [];
  let cursor: Cursor;
  for (;;) {
    const page = await ask(cursor);
    rows.push(...page.rows);
    if (page.done ?? !page.hasMore) return rows;
    cursor = page.cursor;
  }
}

/** The reads that the screens are drawn from. */
export function describeScreenReads(name: string, create: CreateProvider): void {
  describe(`${name}: what the screens read`, () => {
    test('paged lists give every row once, and as many as their counts say', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const classes = await walk((cursor) => data.listClassesPage({ limit: 1, cursor }));
      expect([ids(classes), await data.countClasses()]).toEqual([['KID-01', 'WAY-01'], 2]);
      const learners = await walk((cursor) => data.listUsersPage({ role: 'hv', limit: 2, cursor }));
      expect([uids(learners), await data.countUsers({ role: 'hv' })]).toEqual([
        ['demo-hv-a', 'demo-hv-b', 'hv-chi'],
        3,
      ]);
      const people = await walk((cursor) => data.listPeoplePage({ limit: 1, cursor }));
      expect([ids(people), await data.countPeople('hv')]).toEqual([['pe-dung', 'pe-giang'], 1]);
      const links = await walk((cursor) => data.listFamilyLinksPage({ status: 'active', limit: 1, cursor }));
      expect([ids(links), await data.countFamilyLinks({ status: 'active' })]).toEqual([
        ['demo-ph_demo-hv-a', 'demo-ph_demo-hv-b'],
        2,
      ]);
      const materials = await walk((cursor) => data.listMaterialsPage({ classId, limit: 3, cursor }));
      expect([ids(materials), await data.countMaterials({ classId })]).toEqual([
        ['m-answers', 'm-archived', 'm-draft', 'm-greetings'],
        4,
      ]);
      expect(ids(await walk((cursor) => data.listAssignmentsPage(classId, cursor)))).toEqual([
        'a-draft',
        'a-letter',
      ]);
    });

    test('searches and look-ups', async () => {
      const data = await signIn(await create(), 'demo-admin');
      expect({
        classes: ids((await data.listClassesPage({ q: 'way' })).rows),
        byName: uids((await data.searchUsersPage({ q: 'Trần', role: 'hv' })).rows),
        staff: uids((await data.listUsersPage({ roles: ['gv', 'admin'], active: true })).rows),
        byEmail: uids((await data.searchUsersPage({ q: 'hv-chi@quilo.example' })).rows),
        people: ids((await data.searchPeoplePage({ q: 'Vũ d' })).rows),
        materials: ids((await data.listMaterialsPage({ q: 'chao' })).rows),
        named: ids(await data.classesByIds(['KID-01', 'KID-01', 'NONE'])),
        taught: ids(await data.classesOfStaff(['demo-gv'])),
        attended: ids(await data.classesOfStudent('hv-chi')),
        enrolments: ids(await data.listEnrollmentsFor(['pe-dung', 'hv-chi'])),
        room: (await data.getCatalogDoc('room', 'room-101'))?.name,
        campuses: ids((await data.listCatalogPage({ kind: 'campus' })).rows),
        profile: (await data.getStaffProfile('demo-gv'))?.staffCode,
        teachers: uids((await data.staffDirectory()).rows).filter((uid) => uid !== 'demo-admin'),
        audience: await data.classAudience('KID-01'),
      }).toEqual({
        classes: ['WAY-01'],
        byName: ['demo-hv-a', 'demo-hv-b'],
        staff: ['demo-admin', 'demo-gv', 'gv-hai'],
        byEmail: ['hv-chi'],
        people: ['pe-dung'],
        materials: ['m-greetings'],
        named: ['KID-01'],
        taught: ['KID-01', 'WAY-01'],
        attended: ['KID-01'],
        enrolments: ['KID-01_hv-chi', 'WAY-01_hv-chi', 'WAY-01_pe-dung'],
        room: 'Phòng 101',
        campuses: ['campus-1'],
        profile: 'GV01',
        teachers: ['demo-gv', 'gv-hai'],
        audience: { hv: 2 },
      });
    });

    test('a teacher’s class with its records', async () => {
      const data = await signIn(await create(), 'demo-gv');
      const records = await data.recordsForSessions(classId, ['s-past', 's-today']);
      expect({
        classes: ids((await data.gvMyClassesAll()).rows),
        today: ids(await data.listSessionsRange('2026-09-22', '2026-09-22', [classId])),
        logs: ids(await data.listSessionLogs({ classId })),
        summary: ids((await data.classSessionSummary([classId])).logs),
        records: [ids(records.logs), ids(records.att)],
        reports: ids(await data.listReports({ classId })),
        context: await data.attendanceSessionContext([classId]),
        meta: await data.sessionPrivateMeta('s-past'),
      }).toMatchObject({
        classes: [classId],
        today: ['s-today'],
        logs: ['WAY-01_1'],
        summary: ['WAY-01_1'],
        records: [['WAY-01_1'], ['WAY-01_1_demo-hv-a', 'WAY-01_1_demo-hv-b']],
        reports: ['pr_WAY-01_demo-hv-a_2026-08', 'pr_WAY-01_demo-hv-b_2026-08'],
        context: {
          's-cancelled': { status: 'cancelled', makeupBy: 'makeup1' },
          makeup1: { makeupOf: 's-cancelled', contentSessionNo: 4 },
        },
        meta: null,
      });
    });

    test('a learner’s own work, and the watch of their classes', async () => {
      const provider = await create();
      const data = await signIn(provider, 'demo-hv-a');
      expect(await data.listSubmissions({ classId })).toMatchObject([
        { id: 'a-letter_demo-hv-a', version: 2, submittedAtMs: Date.UTC(2026, 8, 18, 1) },
      ]);
      const heard = vi.fn();
      const stop = data.watchMyMembership(heard);
      await vi.waitUntil(() => heard.mock.lastCall, 20_000);
      stop();
      expect(heard.mock.lastCall).toMatchObject([
        { kind: 'enrollments', rows: [{ classId, status: 'active' }] },
      ]);
      const other = await signIn(provider, 'demo-hv-b');
      expect([await other.listSubmissions({ classId }), await other.listReports({ classId })]).toEqual([
        [],
        [],
      ]);
    });

    test('the administrator’s home', async () => {
      const data = await signIn(await create(), 'demo-admin');
      expect(await data.adminOpsByScreen('home')).toMatchObject({ classCount: 2, sessionLogCount: 1 });
      expect(ids((await data.adminWork('today')).rows)).toEqual(['k-today', 's-today']);
      expect(ids((await data.adminWork('noLog')).rows)).toEqual(['k-old', 's-unlogged']);
      expect(titles((await data.adminWork('toGrade')).rows)).toEqual(['Viết thư']);
      expect(await data.adminScheduleConflicts({ mode: 'day' })).toMatchObject({ pairs: [], complete: true });
      expect(await data.adminReport({ classId, from: '2026-09-01', to: '2026-09-21' })).toMatchObject({
        summary: { sessionsScheduled: 2, sessionsWithRecord: 1, rosterNow: 3 },
      });
      const newest = await data.listAuditPage({ limit: 1 });
      const next = await data.listAuditPage({ limit: 1, cursor: newest.next });
      expect([ids(newest.rows), ids(next.rows), next.next]).toEqual([['log-2'], ['log-1'], null]);
    });
  });
}
