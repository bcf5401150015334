import { expect, it } from 'vitest';
import { cloudCentre, turnClock } from '../../../test/fixtures/cloud-centre';

it('lets a parent read between the approval of a link and its end', async () => {
  const { admin, as } = cloudCentre();
  const pair = { parentKey: 'u:ph-01', studentKey: 'u:hv-01' };
  const read = () => as('ph-01')('learnerAssignmentList', { classId: 'WAY-01' });
  const approve = () => admin('familyLinkApprove', { ...pair, verified: true });
  await expect(approve()).rejects.toThrow('Tạo đề xuất');
  await admin('familyLinkPropose', pair);
  await expect(read()).rejects.toThrow('không có quyền');
  await approve();
  expect(await admin('familyLinkPropose', pair)).toMatchObject({ already: true, status: 'active' });
  await read();
  await admin('familyLinkRevoke', { linkId: 'ph-01_hv-01' });
  await expect(read()).rejects.toThrow('không có quyền');
  await expect(approve()).rejects.toThrow('Tạo đề xuất');
});

it.each([
  ['catalogSave', { kind: 'campus', code: 'c g', name: 'Mới' }, 'Mã cơ sở c g đã dùng'],
  ['catalogSave', { kind: 'room', campusId: 'cs-cg', code: 'p 201', name: 'Mới' }, 'Mã phòng p 201 đã dùng'],
  [
    'catalogSave',
    { kind: 'room', id: 'cg-201', campusId: 'cs-hbt', code: 'X', name: 'X' },
    'không đổi cơ sở',
  ],
  ['staffProfileSave', { uid: 'gv-2', staffCode: 'gv-014' }, 'đã dùng cho Lê Thu Giang'],
  ['staffProfileSave', { uid: 'hv-01', staffCode: 'X' }, 'Không tìm thấy'],
  ['peopleUpsert', { peopleId: 'cm-hv-005', authUid: 'hv-01' }, 'Không được sửa trường'],
  ['peopleUpsert', { kind: 'admin', name: 'X' }, 'Chỉ tạo hồ sơ học viên hoặc phụ huynh'],
] as const)('refuses %s of %o', async (name, input, reason) => {
  await expect(cloudCentre().admin(name, input)).rejects.toThrow(reason);
});

it('keeps room codes unique within a campus only, and lists what uses a room', async () => {
  const { admin } = cloudCentre();
  const room = { kind: 'room', campusId: 'cs-hbt', code: 'P201', name: 'Phòng 201' };
  const { id, created } = await admin('catalogSave', room);
  expect(created).toBe(true);
  expect(await admin('catalogSave', { ...room, id, name: 'Phòng Sen' })).toMatchObject({
    created: false,
    renamed: true,
  });

  const first = await admin('catalogRefs', { kind: 'room', id: 'cg-301' });
  const more = await admin('catalogRefs', {
    kind: 'room',
    id: 'cg-301',
    part: 'sessions',
    sessAfter: first.sessNext,
  });
  expect(first.classes.map(({ id }) => id)).toEqual(['PREA-04', 'WAY-01']);
  expect([first.sessions.length, more.sessions.length, more.sessNext]).toEqual([20, 3, null]);
});

it('asks for a log from the minute in which a session ends', async () => {
  const { admin, patch } = cloudCentre();
  const isListed = async () =>
    (await admin('adminWork', { kind: 'noLog' })).rows.some(({ id }) => id === 'way01s15');
  turnClock(0, '20:59');
  expect(await isListed()).toBe(false);
  turnClock(0, '21:00');
  expect(await isListed()).toBe(true);
  patch('sessionLogs/WAY-01_15', { classId: 'WAY-01', sessionNo: 15 });
  expect(await isListed()).toBe(false);
  expect((await admin('adminWork', { kind: 'noStaff' })).rows).toMatchObject([{ id: 'A2-05', students: 6 }]);
});

it('follows every commit with its aggregates and search keys', () => {
  const { documents, patch } = cloudCentre();
  const mark = { classId: 'B5-02', sessionNo: 7, status: 'present' };
  patch('attendance/one', { ...mark, studentUid: 'hv-57' });
  patch('attendance/two', { ...mark, studentUid: 'hv-58' });
  expect(documents.get('aggSessions/B5-02%237')).toEqual({ key: 'B5-02#7', classId: 'B5-02', refs: 2 });
  documents.commit(['one', 'two'].map((id) => ({ path: `attendance/${id}`, data: null })));
  expect(documents.get('aggSessions/B5-02%237')).toBeUndefined();

  patch('classes/NEW-01', { staffUids: ['gv-2'], done: 0, logged: 0 });
  patch('enrollments/NEW-01_hv-57', { classId: 'NEW-01', uid: 'hv-57', status: 'active', done: 0 });
  for (const [sessionNo, status] of ['present', 'absent'].entries())
    patch(`attendance/new-${sessionNo}`, { classId: 'NEW-01', studentUid: 'hv-57', sessionNo, status });
  patch('sessionLogs/NEW-01_1', { classId: 'NEW-01', sessionNo: 1 });
  expect(documents.get('classes/NEW-01')).toMatchObject({ done: 2, logged: 1 });
  expect(documents.get('enrollments/NEW-01_hv-57')).toMatchObject({ done: 1 });
  expect(documents.get('users/gv-2')?.classes).toContain('NEW-01');

  patch('submissions/s', { version: 2, submittedAtMs: 20 });
  patch('submissions/s/versions/1', { version: 1, submittedAtMs: 10 });
  expect(documents.get('submissionStats/s')).toMatchObject({ firstSubmittedAtMs: 10, latestVersion: 2 });

  patch('materials/m-way-phong', { title: 'Đề Cương', classId: '' });
  expect(documents.get('materials/m-way-phong')).toMatchObject({
    titleNoMark: 'de cuong',
    bindKey: 'program',
  });
});

it("grows into branches that do not get in each other's way", async () => {
  const { admin, as, documents } = cloudCentre({ times: 2, accounts: 200, familyLinks: 60 });
  expect(['users', 'familyLinks', 'classes'].map((name) => documents.list(name).length)).toEqual([
    200, 60, 28,
  ]);
  expect((await admin('adminScheduleConflicts')).pairs).toHaveLength(2);
  const report = async (classId: string) =>
    Reflect.get(await admin('adminReport', { classId, from: '2026-08-01', to: '2026-09-21' }), 'summary');
  expect(await report('WAY-01X2')).toEqual(await report('WAY-01'));
  expect(await report('WAY-01')).toMatchObject({ sessionsWithRecord: 14, rosterNow: 12 });
  expect((await as('demo-gvX2')('gvMyClasses')).rows.map(({ id }) => id)).toEqual(['A1-07X2', 'WAY-01X2']);
});
