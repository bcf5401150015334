import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import type { ClassRow, DataOperations, ListedMaterial } from '../../provider/contract';
import type { Patch, Portal } from '../portal';
import * as lesson from './course/lesson';
import * as level from './course/level';
import * as home from './home/home';
import * as loads from './loads';
import * as myCourses from './my-courses';
import * as progress from './progress/progress';

beforeAll(async () => {
  await loadScripts(
    'programs',
    'class-ops',
    'materials',
    'assign-ops',
    'progress-ops',
    'lms-view',
    'ph-view',
  );
  await loadScripts('schedule-ops', 'sessions-ops', 'materials-context', 'site-info', 'cert-ops');
  const sessions = [{ no: '1' }, { no: '2', sb: 'x'.repeat(421) }];
  globalThis.OE_LEARNER_BY_CLASS = { W1: { sessions } };
  globalThis.OE_SESSIONS_CATALOG = { programs: { P16: { sessions } } };
});

const way = { id: 'W1', code: 'W1', programId: 'P16' };

function learnerPage(state: Patch, data: Partial<DataOperations> = {}) {
  signIn({ uid: 'an', role: 'hv', name: 'An' }, data);
  return portalPage({ fbClasses: [way], ...state });
}

const material = (id: string, more: Partial<ListedMaterial> = {}): ListedMaterial => ({
  id,
  title: id,
  classId: 'W1',
  kind: 'worksheet',
  status: 'published',
  visibility: 'enrolled',
  sessionNo: 1,
  storagePath: `materials/${id}`,
  ...more,
});
const link = (id: string, url: string) => material(id, { sourceType: 'url', url, storagePath: '' });
const firstSession = (date: string) => [{ id: 's1', classId: 'W1', contentSessionNo: 1, date, endMin: 600 }];

async function lessonMaterials(state: Patch) {
  const page = await learnerPage({
    lmsClassId: 'W1',
    lmsSession: 0,
    fbMaterialsClass: 'W1',
    fbMaterials: [material('phiếu')],
    lmsSchedRows: firstSession('2001-01-01'),
    ...state,
  });
  return lesson.bindings(page).lessonPage?.materials;
}

test.each<[name: string, state: Patch, ids: string[]]>([
  ['once its session has ended', {}, ['phiếu']],
  ['before that', { lmsSchedRows: firstSession('2999-01-01') }, []],
  ['while the sessions are unknown', { lmsSchedRows: null }, []],
  ["while the list is another class's", { fbMaterialsClass: 'W2' }, []],
  [
    'a draft or an answer key',
    { fbMaterials: [material('nháp', { status: 'draft' }), material('đáp án', { kind: 'answerKey' })] },
    [],
  ],
])("a lesson's material for the learner: %s", async (_, state, ids) => {
  expect((await lessonMaterials(state))?.rows.map(({ id }) => id)).toEqual(ids);
});

test('only a web address becomes a link, and a locked row only says when it opens', async () => {
  const locked = material('khóa', { opaque: true, ref: 'khóa', mode: 'file', sessionNos: [1] });
  const fbMaterials = [link('web', 'https://example.org/a'), link('mã', 'javascript:alert(1)'), locked];
  expect((await lessonMaterials({ fbMaterials }))?.rows).toMatchObject([
    { href: 'https://example.org/a', open: null },
    { href: '', open: null },
    { href: '', open: null, lock: 'Mở sau buổi 1' },
  ]);
});

test('long lists and texts of a lesson show in part', async () => {
  const fbMaterials = Array.from({ length: 9 }, (_, place) => material(`m${place}`));
  expect(await lessonMaterials({ fbMaterials })).toMatchObject({ rows: { length: 8 }, remain: 1 });
  const page = await learnerPage({ lmsClassId: 'W1', lmsSession: 7 });
  expect(lesson.bindings(page).lessonPage).toMatchObject({
    label: 'Buổi 2',
    blocks: [{ text: `${'x'.repeat(420)}…`, link: 'Xem đủ nội dung' }],
    next: { label: 'Xem tiến độ →' },
  });
});

test("the last class's sessions release nothing in the next", async () => {
  const page = await learnerPage({ lmsClassId: 'W1', lmsSchedRows: firstSession('2001-01-01') });
  page.openLiveClass(way)();
  await rendered(page);
  expect(page.state.lmsSchedRows).toHaveLength(1);
  page.openLiveClass({ code: 'W2' })();
  await rendered(page);
  expect(page.state.lmsSchedRows).toBeNull();
});

test("the next lesson is found beyond this week, and is never a cancelled one or another class's", async () => {
  const inDays = (days: number) => OEScheduleOps?.addDays(OEScheduleOps.todayVn(), days) ?? '';
  const lessonIn = (days: number) => ({ id: `${days}`, classId: 'W1', date: inDays(days), startMin: 1140 });
  const all = [
    { ...lessonIn(1), classId: 'OTHER' },
    { ...lessonIn(2), status: 'cancelled' as const },
    { ...lessonIn(9), endMin: 1230, room: '203' },
  ];
  const read = vi.fn(async (_from: string, to = '') => all.filter(({ date }) => date <= to));
  const page = await learnerPage({}, { listSessionsRange: read });
  const next = () => home.bindings(page).learnerHome?.next;
  expect(next()?.headline).toBe('Đang xem lịch…');
  home.updated(page);
  await vi.waitFor(() => expect(next()?.when).toBe('19:00–20:30 · Phòng 203'));
  const headline = `W1 · ${inDays(9).split('-').reverse().join('/')}`;
  expect(next()).toMatchObject({ headline, error: '' });
  read.mockRejectedValueOnce(new Error('x'));
  await next()?.retry();
  expect(next()).toMatchObject({ headline, error: 'Không tải được lịch.' });
});

test('a lesson that has begun is not the next one, whose own course is a press away', async () => {
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const lesson = { id: 's1', classId: 'A3', date: '2026-03-05', startMin: 719, endMin: 800 };
  const page = await learnerPage(
    { fbClasses: [{ id: 'A3', code: 'A3' }, way] },
    { listSessionsRange: async () => [lesson, { ...lesson, id: 's2', classId: 'W1', startMin: 720 }] },
  );
  const next = () => home.bindings(page).learnerHome?.next;
  home.updated(page);
  await vi.waitFor(() => expect(next()?.headline).toBe('W1 · 05/03/2026'));
  next()?.goCourse();
  expect(page.state).toMatchObject({ page: 'lmsLevel', lmsClassId: 'W1' });
});

test("the ring and the strip count the learner's own marks, in the order of the sessions", async () => {
  const marks = [[10, 'late'] as const, [2, 'absent'] as const, [3, 'present'] as const];
  const fbAttendance = [...marks, [4, 'present'] as const].flatMap(([sessionNo, status]) =>
    ['an', 'binh'].map((studentUid) => ({
      id: `W1_${sessionNo}_${studentUid}`,
      classId: 'W1',
      sessionNo,
      studentUid,
      status,
    })),
  );
  const shown = progress.bindings(await learnerPage({ fbAttendance })).learnerProgress;
  expect(shown).toMatchObject({ ring: '3/4', dashOffset: '88.0' });
  expect(shown?.cells.map(({ text, kind }) => `${text} ${kind}`)).toEqual([
    'W1 · buổi 2 absent',
    'W1 · buổi 3 present',
    'W1 · buổi 4 present',
    'W1 · buổi 10 present',
  ]);
});

test('a teacher is shown the invented learner', async () => {
  signIn({ uid: 'gv1', role: 'gv' });
  const page = await portalPage({ lmsFilter: 'done' });
  const { next, milestones } = home.bindings(page).learnerHome ?? {};
  expect(next?.headline).toMatch(/^Buổi 14 · /);
  expect(milestones?.map(({ label }) => label)).toEqual(['Buổi 15', 'Buổi 19', 'Buổi 20', 'Buổi 25']);
  const { count, lessons = [] } = level.bindings(page).coursePage ?? {};
  expect(count).toBe('28 buổi · 3 buổi bổ trợ');
  expect(lessons.map(({ state }) => state[0]).join('')).toBe(`${'d'.repeat(16)}n${'l'.repeat(14)}`);
  expect(myCourses.bindings(page).myCourses).toMatchObject({
    count: '3 khóa · 2 đã hoàn thành',
    cards: [{ code: 'PREB' }, { code: 'PREA' }],
  });
});

async function adminPage() {
  const classes = heldAnswers<string, ClassRow[]>();
  signIn(
    { uid: 'admin', role: 'admin' },
    {
      classesOfStudent: classes.ask,
      progressOf: async () => null,
      userOf: async (uid) => ({ id: uid, uid, name: uid, role: uid === 'gv1' ? 'gv' : 'hv' }),
    },
  );
  return { classes, page: await portalPage() };
}

const viewOf = ({ state }: Portal) => [state.lmsViewUser?.name, state.lmsViewClasses, state.lmsViewErr];

test("only the administrator's last choice of learner reaches the page", async () => {
  const { page, classes } = await adminPage();
  page.loadLmsViewStudent('an');
  page.loadLmsViewStudent('binh');
  await classes.answer(1, []);
  await classes.answer(0, [way]);
  expect(viewOf(page)).toEqual(['binh', [], '']);

  page.loadLmsViewStudent('an');
  page.clearLmsView();
  await classes.answer(2, [way]);
  expect(viewOf(page)).toEqual([undefined, null, '']);

  page.loadLmsViewStudent('gv1');
  await classes.answer(3, [way]);
  expect(viewOf(page)).toEqual([undefined, [], 'Hồ sơ không phải học viên đang hoạt động.']);

  page.loadLmsViewStudent('an');
  await classes.refuse(4, 'Mất mạng.');
  expect(viewOf(page)).toEqual(['an', null, 'Mất mạng.']);
});

test("on a class's page an administrator wants one set of coursework, and is shown no draft", async () => {
  const { page } = await adminPage();
  const fbAssignments = (['published', 'draft'] as const).map((id) => ({ id, status: id, classId: 'W1' }));
  page.setState({
    page: 'lmsLevel',
    lmsViewUid: 'an',
    lmsViewClasses: [way],
    lmsClassId: 'W1',
    fbAssignments,
  });
  await rendered(page);
  expect(level.bindings(page).coursePage?.assignments.rows).toMatchObject([{ id: 'published' }]);
  const wantWork = vi.spyOn(page, 'wantWork').mockImplementation(() => {});
  loads.updated(page);
  expect(wantWork.mock.calls).toEqual([['lmsvops:an']]);
});
