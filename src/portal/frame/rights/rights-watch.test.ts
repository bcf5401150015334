import { beforeAll, beforeEach, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import type { PortalState } from '../../portal';

beforeAll(() => loadScripts('rights-watch-ops', 'schedule-ops', 'auth-session-ops', 'materials-context'));

type Tell = (...classIds: string[]) => void;

/** What the provider's watch of the user's classes tells, one function for each subscription. */
const watches: Tell[] = [];
let held: { id: string }[] = [];
beforeEach(() => watches.splice(0));

const data = {
  watchMyMembership(onSnapshot: (snapshot: { kind: 'classes'; rows: { id: string }[] }) => void) {
    watches.push((...ids) => {
      held = ids.map((id) => ({ id }));
      onSnapshot({ kind: 'classes', rows: held });
    });
    return () => {};
  },
  myClasses: async () => held,
};

const classes = [{ id: 'A1' }, { id: 'B2', code: 'B2' }];
const notice = (what: string) =>
  `${what} vừa được trung tâm cập nhật nên không còn trong danh sách của bạn. Nội dung của lớp đã được đóng lại. Nếu bạn cho là nhầm, liên hệ trung tâm giúp mình nhé.`;

test('a class that a learner loses goes with its work, its dialog and its materials, and the page says why', async () => {
  signIn({ uid: 'hv1', role: 'hv' }, data);
  const page = await portalPage({
    page: 'lmsLevel',
    fbClasses: classes,
    lmsClassId: 'B2',
    fbWorkClass: 'B2',
    fbAssignments: [{ id: 'as1', classId: 'B2' }],
    fbMaterialsClass: 'A1',
    fbMaterials: [{ id: 'm1', classId: 'A1' }],
    fbSessions: [
      { id: 's1', classId: 'A1' },
      { id: 's2', classId: 'B2' },
    ],
    modal: 'submit:as1',
    modalDirty: true,
  });
  page.startRightsWatch();
  watches[0]?.('A1', 'B2');
  await rendered(page);
  expect(page.state.quyenNotice).toBe('');
  watches[0]?.('A1');
  await rendered(page);
  expect(page.state).toMatchObject({
    quyenNotice: notice('Lớp B2'),
    lmsClassId: '',
    fbWorkClass: '',
    fbAssignments: null,
    fbMaterials: [{ id: 'm1', classId: 'A1' }],
    fbSessions: [{ id: 's1', classId: 'A1' }],
    modal: '',
    modalDirty: false,
  });
});

test('a teacher whose class is taken away lands at home with another class', async () => {
  signIn({ uid: 'gv1', role: 'gv' }, data);
  const log = { modal: 'gvLog', modalDirty: true } as const;
  const page = await portalPage({ page: 'gvSession', gvClass: 'B2', fbClasses: classes, ...log });
  page.startRightsWatch();
  watches[0]?.('A1');
  await rendered(page);
  expect(page.state).toMatchObject({
    page: 'gvHome',
    gvClass: 'A1',
    quyenNotice: notice('Lớp B2'),
    modal: '',
  });
});

test.each<[what: string, role: 'hv' | 'gv', state: Partial<PortalState>]>([
  ['an essay', 'hv', { page: 'lmsLevel', lmsClassId: 'A1', modal: 'submit:as1' }],
  ['homework', 'gv', { page: 'gvClass', gvClass: 'A1', modal: 'asg' }],
  ['a substitute’s record', 'gv', { page: 'adminSchedule', gvClass: 'B2', modal: 'subRecord' }],
])('while %s is typed, another class ends without it', async (_, role, state) => {
  signIn({ uid: 'u1', role }, data);
  for (const modalDirty of [true, false]) {
    const page = await portalPage({ fbClasses: classes, ...state, modalDirty });
    page.startRightsWatch();
    const tell = watches.at(-1);
    tell?.('A1', 'B2');
    tell?.('A1');
    await rendered(page);
    expect(page.state).toMatchObject({
      quyenNotice: notice('Lớp B2'),
      modal: modalDirty ? state.modal : '',
    });
  }
});

test.each([
  ['functions/internal', { page: 'gvSession', quyenNotice: '' }],
  ['functions/unauthenticated', { page: 'gvSession', quyenNotice: '' }],
  ['functions/permission-denied', { page: 'gvHome', quyenNotice: notice('Lớp B2') }],
])('a teacher’s class ends with a refusal, not with the network: %s', async (code, state) => {
  const watchMyMembership = (_: unknown, onError: (error: unknown) => void) => {
    watches.push(() => onError({ code }));
    return () => {};
  };
  signIn({ uid: 'gv1', role: 'gv' }, { ...data, watchMyMembership });
  const page = await portalPage({ page: 'gvSession', gvClass: 'B2', fbClasses: classes });
  page.startRightsWatch();
  watches[0]?.();
  await rendered(page);
  expect(page.state).toMatchObject(state);
});

test.each<[role: 'gv' | 'hv', state: Partial<PortalState>, left: string]>([
  ['gv', { page: 'gvClass', gvClass: 'B2', modal: 'asg' }, 'asg'],
  ['hv', { page: 'lmsLevel', lmsClassId: 'B2', modal: 'submit:as1' }, ''],
])('a refusal while somebody types waits only where it will be told again: %s', async (role, state, left) => {
  const watchMyMembership = (_: unknown, onError: (error: unknown) => void) => {
    watches.push(() => onError({ code: 'permission-denied' }));
    return () => {};
  };
  signIn({ uid: 'u1', role }, { ...data, watchMyMembership });
  const page = await portalPage({ fbClasses: classes, ...state, modalDirty: true });
  page.startRightsWatch();
  watches[0]?.();
  await rendered(page);
  expect(page.state.modal).toBe(left);
  page.setState({ modalDirty: false });
  await rendered(page);
  watches[0]?.();
  await rendered(page);
  expect(page.state.modal).toBe('');
});

test('what an ended watch still tells changes nothing', async () => {
  signIn({ uid: 'gv1', role: 'gv' }, data);
  const page = await portalPage({ page: 'gvClass', gvClass: 'B2', fbClasses: classes });
  page.startRightsWatch();
  page.startRightsWatch();
  expect(watches).toHaveLength(1);
  page.stopRightsWatch();
  watches[0]?.();
  await rendered(page);
  expect(page.state).toMatchObject({ page: 'gvClass', gvClass: 'B2', quyenNotice: '' });
});

test('a locked account keeps its notice, whatever its classes become', async () => {
  signIn({ uid: 'hv1', role: 'hv' }, { ...data, watchMyUser: () => () => {} });
  const page = await portalPage({ fbClasses: classes, lmsClassId: 'A1' });
  page.startRightsWatch();
  page.startUserWatch();
  page.onMyUserChanged({ active: false });
  watches[0]?.();
  await rendered(page);
  expect(page.state).toMatchObject({
    fbClasses: [],
    lmsClassId: '',
    quyenNotice: 'Tài khoản vừa bị khóa nên cổng đã đóng nội dung. Liên hệ trung tâm nếu bạn cho là nhầm.',
  });
});

test('the next user reads nothing of what the last one lost, a user who is locked out does', async () => {
  const quyenNotice = notice('Lớp B2');
  const page = await portalPage({ quyenNotice, familyNotice: 'Liên kết', workBack: true });
  signIn(null);
  if (globalThis.OEAuth) page.onAuth(globalThis.OEAuth.state);
  await rendered(page);
  expect(page.state).toMatchObject({ quyenNotice, familyNotice: '', workBack: false });
  signIn({ uid: 'hv2', role: 'hv' }, data);
  if (globalThis.OEAuth) page.onAuth(globalThis.OEAuth.state);
  await rendered(page);
  expect(page.state.quyenNotice).toBe('');
});

test('a session that a substitute no longer has closes its dialog, and only that', async () => {
  const open = { id: 's1', classId: 'A1', date: '2026-12-24', staffUid: 'gv1' };
  const page = await portalPage({ modal: 'sessionView', schedPick: open });
  const week = ['2026-12-21', '2026-12-27'] as const;
  expect(page.panelBuoiMatQuyen([open], ...week, 'gv1')).toBeNull();
  expect(page.panelBuoiMatQuyen([], '2026-12-28', '2027-01-03', 'gv1')).toBeNull();
  expect(page.panelBuoiMatQuyen([{ ...open, status: 'cancelled' }], ...week, 'gv1')).toMatchObject({
    modal: '',
    schedPick: null,
    quyenNotice: 'Buổi A1 ngày 2026-12-24 không còn giao cho bạn (đã đổi người dạy, dời hoặc hủy) — đã đóng.',
  });
});

test('where the coursework of all classes is loaded, the lost class is named and only its rows go', async () => {
  signIn({ uid: 'hv1', role: 'hv' }, data);
  const kept = { id: 'as1', classId: 'A1' };
  const page = await portalPage({
    page: 'lms',
    fbClasses: classes,
    fbWorkClass: 'hvops',
    fbAssignments: [kept, { id: 'as2', classId: 'B2' }],
    fbGrades: [{ id: 'g2', assignmentId: 'as2' }],
    fbOpsKey: 'hv',
    fbAttendance: [{ id: 'at1', classId: 'B2' }],
  });
  page.startRightsWatch();
  watches[0]?.('A1', 'B2');
  await rendered(page);
  expect(page.state).toMatchObject({ quyenNotice: '', fbWorkClass: 'hvops', fbOpsKey: 'hv' });
  watches[0]?.('A1');
  await rendered(page);
  expect(page.state).toMatchObject({
    quyenNotice: notice('Lớp B2'),
    fbAssignments: [kept],
    fbGrades: [],
    fbAttendance: null,
    fbOpsKey: '',
  });
});
