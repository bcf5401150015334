/*
 * Drives a portal page against a fake provider and checks what its loads of coursework, class
 * records and materials ask for, keep and drop. A test signs a user in with replaced data
 * operations, builds a page, and repeats the page's wishes through `settle`, so a load that failed
 * to notice held or running work would show up as extra calls. Where the order of answers matters,
 * `heldAnswers` keeps requests open until the test answers or refuses them by index. Assertions
 * then compare the page's state with the number of requests.
 */
import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import type { DataOperations, ListedAssignment, ListedMaterial, Row } from '../../../provider/contract';
import type { ProgressReport } from '../../../records';
import type { Portal } from '../../portal';

// The test of histories depends on the aggregate rules: without `OEAggOps`, `okWork` counts no
// hand-in as missing and never reads a history.
beforeAll(() => loadScripts('agg-ops', 'materials-context'));
afterEach(() => vi.useRealTimers());

const none = async () => [];
const teacher = { uid: 'gv1', role: 'gv' } as const;
const classes = (...ids: string[]) => ids.map((id) => ({ id, code: id }));

/**
 * Lists are empty unless a test overrides them. There is no `aggState` or `listSubmissionStats`
 * here, so a test that needs either passes its own.
 */
const emptyCentre: Partial<DataOperations> = {
  ready: () => true,
  listAssignments: none,
  listSubmissions: none,
  listGrades: none,
  listAttendance: none,
  listReports: none,
  listCertificates: none,
  listSessionLogs: none,
};

function pageWith(data: Partial<DataOperations>) {
  signIn(teacher, { ...emptyCentre, ...data });
  return portalPage({ page: 'gvClass', gvClass: 'A', fbClasses: classes('A', 'B') });
}

/** What a page's `updated` does, render after render. */
async function settle(page: Portal, update: () => unknown): Promise<void> {
  // Several rounds are needed because one answer can lead to another request, and because a
  // repeated request would show only on a later render.
  for (let render = 0; render < 4; render += 1) {
    update();
    await setImmediate();
    await rendered(page);
  }
}

test('coursework is asked for once; a dropped answer holds up nothing, and a reload is never swallowed', async () => {
  const server = heldAnswers<unknown, ListedAssignment[]>();
  const page = await pageWith({ listAssignments: server.ask });
  const want = () => settle(page, () => page.wantWork('A'));
  await want();
  expect(server.asked).toHaveLength(1);
  page.invalidateChildLoads();
  await server.answer(0, [{ id: 'dropped' }]);
  await want();
  // Request 1 is still open here. An explicit reload must start request 2 regardless, as the open
  // read may have missed a write.
  page.loadClassWork('A');
  await server.answer(2, [{ id: 'after the write' }]);
  // The older read answers last. Its `still` has been false since request 2 began, so its rows
  // must not replace the newer ones.
  await server.answer(1, [{ id: 'before the write' }]);
  await want();
  expect([server.asked.length, page.state.fbAssignments]).toEqual([3, [{ id: 'after the write' }]]);
});

test('what was read of a class stays while it is read again, and when that fails', async () => {
  const server = heldAnswers<unknown, ListedAssignment[]>();
  const records = heldAnswers<unknown, Row<ProgressReport>[]>();
  const materials = heldAnswers<unknown, ListedMaterial[]>();
  const page = await pageWith({
    listAssignments: server.ask,
    listReports: records.ask,
    listMaterials: materials.ask,
  });
  const comesBack = async () => {
    // Marks what is held as outdated, so the next round reads again. The four renders in `settle`
    // must still add just one request per list.
    page._staleReq += 1;
    await settle(page, () => {
      page.wantWork('A');
      page.wantClassRecords('A');
      page.wantMaterials('A');
    });
    const { fbAssignments, fbReports, fbMaterials } = page.state;
    expect(fbMaterials).toEqual(fbReports);
    return [server.asked.length, records.asked.length, fbAssignments, fbReports];
  };
  const [old, now] = [[{ id: 'old', classId: 'A' }], [{ id: 'new', classId: 'A' }]];
  await comesBack();
  for (const { answer } of [server, records, materials]) await answer(0, old);
  // The second requests are out but unanswered, so the counts are 2 while the old rows still show.
  expect(await comesBack()).toEqual([2, 2, old, old]);
  for (const { refuse } of [server, records, materials]) await refuse(1, 'Mất mạng.');
  await rendered(page);
  expect([page.workStatus().error, page.opsStatus().error]).toEqual(['Mất mạng.', 'Mất mạng.']);
  expect(await comesBack()).toEqual([3, 3, old, old]);
  for (const { answer } of [server, records, materials]) await answer(2, now);
  await rendered(page);
  expect(page.state).toMatchObject({
    ...{ fbAssignments: now, fbReports: now, fbMaterials: now },
    ...{ fbWorkErr: '', fbOpsErr: '', matListErr: '' },
  });
});

test('an unreachable server is asked again after growing pauses, and no more once the page is left', async () => {
  const listAssignments = vi.fn(() =>
    Promise.reject(Object.assign(new Error('offline'), { code: 'unavailable' })),
  );
  const page = await pageWith({ listAssignments });
  // Only `setTimeout` is faked, as the pauses between attempts use it; `setImmediate` stays real.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  page.wantWork('A');
  const calls = [];
  // The pauses are 1000 and 2000 ms: one call at 999, a second at 1000, still two at 2999, a third
  // at 3000. The page is then left during the 4000 ms pause, after which `isWanted` is false and
  // no fourth call follows.
  for (const pause of [999, 1, 1999, 1]) {
    await vi.advanceTimersByTimeAsync(pause);
    calls.push(listAssignments.mock.calls.length);
  }
  page.setState({ page: 'gvHome' });
  await rendered(page);
  await vi.advanceTimersByTimeAsync(60_000);
  expect([...calls, listAssignments.mock.calls.length]).toEqual([1, 2, 2, 3, 3]);
});

test('hand-ins without an aggregate are read through their histories, and what stays unread is told', async () => {
  const page = await pageWith({
    listAssignments: async () => [{ id: 'a1' }],
    // Hand-in `z` belongs to an assignment that isn't listed, so it is dropped before histories
    // are read. That leaves `x` and `y` without sums: one history is read, the other fails, hence
    // 1/2.
    listSubmissions: async () =>
      ['x', 'y', 'z'].map((id) => ({ id, assignmentId: id === 'z' ? 'hidden' : 'a1' })),
    listSubmissionStats: () => Promise.reject(new Error('denied')),
    listSubmissionVersions: async ({ id }) =>
      id === 'x' ? [{ id: 'x1' }] : Promise.reject(new Error('too long')),
  });
  await settle(page, () => page.wantWork('A'));
  expect(page.subsForStats().map(({ id }) => id)).toEqual(['x', 'y', 'x1']);
  expect(page.workStatsGap()).toMatch(/^1\/2 bài chưa đọc được lịch sử/);
});

test('without a finished aggregate the home reads each class once, and a class page reuses that', async () => {
  const listAttendance = vi.fn<DataOperations['listAttendance']>(async ({ classId = '' } = {}) => [
    { id: `${classId}_1`, classId },
  ]);
  // An `aggState` without `attReady` makes `readSummary` give null, and `want` falls back to
  // `loadOpsData` under the key `staffops`.
  const page = await pageWith({ aggState: async () => ({}), listAttendance });
  await settle(page, () => page.loadStaffSummary());
  await settle(page, () => page.wantClassRecords('B'));
  // A and B are already held under that key, so just C is missing and its rows join theirs.
  page.setState({ fbClasses: classes('A', 'B', 'C') });
  await settle(page, () => page.loadStaffSummary());
  expect(listAttendance.mock.calls.map(([scope]) => scope?.classId)).toEqual(['A', 'B', 'C']);
  expect(page.state).toMatchObject({
    fbOpsErr: '',
    fbAttendance: [{ classId: 'A' }, { classId: 'B' }, { classId: 'C' }],
  });
});

test('records that failed are asked for again only by the retry', async () => {
  const listReports = vi.fn(none).mockRejectedValueOnce(new Error('Mất mạng.'));
  const page = await pageWith({ listReports });
  await settle(page, () => page.wantClassRecords('A'));
  // A failure keeps its key and class ids, so `holds` is true and later renders don't ask again.
  // The retry clears both.
  expect([page.opsStatus().error, listReports.mock.calls.length]).toEqual(['Mất mạng.', 1]);
  page.opsStatus().retry();
  await settle(page, () => page.wantClassRecords('A'));
  expect(page.state).toMatchObject({ fbOpsErr: '', fbReports: [] });
});

test.each<[string, (page: Portal) => void]>([
  ['another class', (page) => page.setState({ gvClass: 'B' })],
  ['another user', () => signIn({ uid: 'gv2', role: 'gv' })],
])('reports that come after a change to %s are dropped', async (_, change) => {
  const server = heldAnswers<unknown, Row<ProgressReport>[]>();
  const page = await pageWith({ listReports: server.ask });
  page.loadClassReports('A');
  // The change comes before the answer, so `loadClassReports` finds its request no longer current
  // and leaves `fbReports` null.
  change(page);
  await rendered(page);
  await server.answer(0, [{ id: 'late', classId: 'A' }]);
  await rendered(page);
  expect(page.state.fbReports).toBeNull();
});

test("a parent's materials leave out the class that refuses, and say so", async () => {
  const denied = Object.assign(new Error('no'), { code: 'permission-denied' });
  const listMaterials = vi.fn<DataOperations['listMaterials']>(async (scope) =>
    scope?.classId === 'A' ? [{ id: 'm1' }] : Promise.reject(denied),
  );
  signIn({ uid: 'ph1', role: 'ph' }, { listMaterials });
  const page = await portalPage({ page: 'phHome', phChild: 'hv1', fbClasses: classes('A', 'B') });
  await settle(page, () => page.wantMaterials('ph:hv1'));
  expect(page.state).toMatchObject({
    fbMaterials: [{ id: 'm1' }],
    classMatNotice: expect.stringMatching(/^Một lớp không còn/),
  });
  expect(listMaterials).toHaveBeenCalledTimes(2);
});

test('a learner keeps the certificates of classes that are over', async () => {
  // The fake returns the old certificate just for a query without a class. With no classes, a
  // query per class would send nothing and find nothing.
  signIn(
    { uid: 'an', role: 'hv' },
    { ...emptyCentre, listCertificates: async (scope) => (scope?.classId ? [] : [{ id: 'old' }]) },
  );
  const page = await portalPage({ page: 'lms', fbClasses: [] });
  await settle(page, () => page.loadOpsData('hv'));
  expect(page.state.fbCertificates).toEqual([{ id: 'old' }]);
});
