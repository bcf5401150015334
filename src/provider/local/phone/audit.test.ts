/*
 * Follows the audit rows from the change that causes them to the administrator's list. The cases
 * cover what a row copies, which writes leave none, and how rows share the fate of their change
 * when storage fails. The last one runs two centres on one environment, as two tabs would.
 */
import { expect, test } from 'vitest';
import { fixtureNow } from '../../../../test/fixtures/local-provider';
import { phoneCentre, phoneOf } from '../../../../test/fixtures/phone-provider';

test('a change leaves who made it and the plain values, never what people wrote', async () => {
  const { core, data } = await phoneOf('demo-admin');
  // The phone number appears in `changedFields` by name alone. `archived` is missing from `before`
  // because the old record had no value for it, while the new false is kept.
  await data.updatePerson('pe-dung', { name: 'Vũ Thị Dung', phone: '0900000002', archived: false });
  const [row, ...others] = await data.auditLog();
  expect(others.map(({ id }) => id)).toEqual(['log-2', 'log-1']);
  expect(row?.id).toMatch(/^audit-[a-z0-9]+-[a-z0-9]{1,5}$/);
  expect(row).toEqual({
    id: row?.id,
    action: 'update',
    entity: 'people',
    entityLabel: 'Hồ sơ',
    targetId: 'pe-dung',
    targetLabel: 'Vũ Thị Dung',
    summary: 'Hồ sơ · Cập nhật',
    actorUid: 'demo-admin',
    actorName: 'Đỗ Minh Quản',
    actorRole: 'admin',
    atMs: fixtureNow,
    changedFields: ['name', 'nameNoMark', 'phone', 'archived'],
    before: { name: 'Vũ Dung' },
    after: { archived: false, name: 'Vũ Thị Dung' },
  });

  // One commit mixes audited and unaudited writes, so the rows can be told apart by what caused
  // them.
  core.commit([
    { collection: 'familyLinks', key: 'demo-ph_hv-chi', record: null },
    { collection: 'classes', key: 'NEW-01', record: { code: 'NEW-01' } },
    { collection: 'certificates', key: 'cert-a/private/meta', record: { revokeReason: 'x' } },
    { collection: 'demoFiles', key: 'a', record: { local: true } },
    { collection: 'grades', key: 'a-letter_demo-hv-a', record: { score: 7 } },
  ]);
  const rows = core.rows('audit', (entry) => entry.entity === 'classes' || entry.entity === 'familyLinks');
  // The class comes first though the link was removed first, because rows are made collection by
  // collection. Its `after` is empty since `code` is not among the copied values.
  expect(rows.map(({ summary, before, after }) => ({ summary, before, after }))).toEqual([
    { summary: 'Lớp học · Tạo mới', before: {}, after: {} },
    {
      summary: 'Liên kết phụ huynh · Xóa',
      before: { status: 'pending', studentUid: 'hv-chi' },
      after: {},
    },
  ]);
  // Two earlier rows, the person, the class and the link make five. The private record is skipped,
  // `demoFiles` is not audited, and the grade adds none because a write that alters no field is
  // not logged.
  expect(core.rows('audit')).toHaveLength(5);
});

test('a failed change leaves no row, and the next one only its own', async () => {
  const { core, data, environment } = await phoneOf('demo-ph');
  // The text covers the whole store, so the comparison proves that change and rows were undone
  // together.
  const before = core.store.text();
  environment.full = true;
  await expect(data.selectChild('demo-hv-b')).rejects.toHaveProperty('code', 'demo-storage-failed');
  expect(core.store.text()).toBe(before);
  environment.full = false;
  await data.selectChild('demo-hv-b');
  const rows = core.rows('audit', (row) => row.entity === 'users');
  // `role` did not change but is copied all the same: `before` holds every listed value that the
  // record had.
  expect(rows).toMatchObject([
    { targetId: 'demo-ph', changedFields: ['selectedStudentUid'], before: { role: 'ph' } },
  ]);
});

test('only administrators read it, newest first, searched without marks', async () => {
  const { core, data, signIn } = await phoneOf('demo-admin');
  core.write('audit', 'log-3', { atMs: fixtureNow, actorName: 'Lê Thu Giang' });
  // Has the same time as log-3, but under `createdAtMs`. The tie goes to the greater id, so log-4
  // leads.
  core.write('audit', 'log-4', { createdAtMs: fixtureNow, summary: 'Điểm · Tạo mới' });
  const found = async (options = {}) => (await data.listAuditPage(options)).rows.map(({ id }) => id);
  expect(await found()).toEqual(['log-4', 'log-3', 'log-2', 'log-1']);
  expect(await found({ q: 'thu GIANG' })).toEqual(['log-3']);
  // `after` counts rows to skip: past log-4 and log-3 the next one is log-2.
  expect(await found({ limit: 1, after: 2 })).toEqual(['log-2']);
  await signIn('demo-gv');
  const refused = { code: 'demo-only', message: 'Chỉ quản trị được xem nhật ký thay đổi.' };
  await expect(data.listAuditPage()).rejects.toMatchObject(refused);
  await expect(data.auditLog()).rejects.toMatchObject(refused);
});

test("another tab's change is logged and counted once, as its author's", async () => {
  const first = await phoneOf('demo-admin');
  const second = phoneCentre(first.environment);
  await second.signIn('demo-gv');
  await first.data.setClassCapacity('WAY-01', 9);
  await second.data.publishAssignment('a-letter', false);
  const logged = second.core.rows('audit', (row) => Boolean(row.entity));
  // The second centre took over the class change before its own write, and must not log it as the
  // teacher's.
  expect(logged.map((row) => [row.entity, row.actorUid])).toEqual([
    ['classes', 'demo-admin'],
    ['assignments', 'demo-gv'],
  ]);
  // Two changes give revision 2; their audit rows do not count separately.
  expect(second.provider.fileDataRevision?.()).toBe(2);
});
