import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import type { DataOperations, Row } from '../../provider/contract';
import type { Session } from '../../records';
import { LMS_SESSIONS } from '../kit/tables/lessons';
import type { Patch } from '../portal';
import { currentLesson } from './class-context';
import * as classPage from './class-page';
import { layersOf } from './content/layers';
import { staffSources } from './content/staff-sources';
import { progressReportRange } from './coursework/report-figures';
import * as home from './home';
import * as openClass from './open-class';
import * as sessionPage from './session/page';
import { writeGate } from './session/records';
import * as rollCall from './session/roll-call';
import { enteredAfter, hasInput, sheetOf } from './session/sheet';

beforeAll(async () => {
  await loadScripts(
    'schedule-ops',
    'programs',
    'progress-ops',
    'sessions-ops',
    'session-content',
    'assign-ops',
    'lms-view',
    'staff-change-view',
  );
  const sessions = ['1', '2', 'Extra', '3', '4-5'].map((no) => ({ id: `row-${no}`, no }));
  globalThis.OE_SESSIONS_CATALOG = { programs: { P16: { sessions } } };
});

function teacherPage(state: Patch = {}, data: Partial<DataOperations> = {}) {
  signIn({ uid: 'gv1', role: 'gv' }, data);
  const fbClasses = [{ id: 'W1', code: 'W1', programId: 'P16' }];
  return portalPage({ page: 'gvSession', fbClasses, gvClass: 'W1', ...state });
}

const refusals = { unread: 'unread', unlinked: 'unlinked' };

test.each<[state: Patch, row: string, recordedAs: number]>([
  [{ gvSessionNo: 0 }, '1', 1],
  [{ gvSessionNo: 3 }, '3', 3],
  [{ gvSessionNo: 5 }, '4-5', 5],
  [{ gvSessionNo: 50 }, '4-5', 4],
  [{ gvExtraPlace: 2 }, 'Extra', 0],
])('%j opens the row "%s"', async (state, no, sessionNo) => {
  expect(currentLesson(await teacherPage(state))).toMatchObject({ lesson: { no }, sessionNo });
});

const held = (contentSessionNo: number, day: number, startMin: number): Row<Session> => ({
  id: `s${contentSessionNo}`,
  classId: 'W1',
  date: `2026-03-0${day}`,
  startMin,
  contentSessionNo,
});

const entered: Patch = { gvSessionNo: 2, gvLogKey: 'W1_2', attend: { an: 'late' } };
const recorded = (sessionNo: number, sessionId: string) => ({
  id: sessionId,
  classId: 'W1',
  sessionNo,
  sessionId,
});

test.each<[when: string, sessions: Row<Session>[], state: Patch, opened: Patch | null, enteredAt?: string]>([
  ['today, not begun yet', [held(3, 5, 1080), held(2, 2, 1080)], {}, { gvSessionNo: 3, gvSessPick: 's3' }],
  ['two today', [held(3, 5, 1080), held(2, 5, 480)], {}, { gvSessionNo: 2, gvSessPick: 's2' }],
  [
    "a colleague's today",
    [{ ...held(3, 5, 480), staffUid: 'gv2' }, held(2, 2, 480)],
    {},
    { gvSessionNo: 2, gvSessPick: 's2' },
  ],
  [
    "a colleague's alone",
    [{ ...held(3, 5, 480), staffUid: 'gv2' }],
    {},
    { gvSessionNo: 3, gvSessPick: 's3' },
  ],
  [
    "today's is cancelled",
    [{ ...held(3, 5, 480), status: 'cancelled' }, held(2, 2, 480), held(1, 1, 480)],
    {},
    { gvSessionNo: 2, gvSessPick: 's2' },
  ],
  ['none yet', [], {}, { gvSessionNo: 1 }],
  [
    'today is recorded under another number',
    [held(3, 5, 480)],
    { fbAttendance: [recorded(2, 's3')] },
    { gvSessionNo: 2, gvSessPick: 's3' },
  ],
  [
    'today was first recorded under a wrong number',
    [held(3, 5, 480)],
    {
      fbAttendance: [
        { ...recorded(3, 's3'), updatedAtMs: 1 },
        { ...recorded(2, 's3'), updatedAtMs: 2 },
      ],
    },
    { gvSessionNo: 2, gvSessPick: 's3' },
  ],
  [
    'today was planned without a number',
    [held(0, 5, 480), held(2, 2, 480)],
    { fbAttendance: [recorded(2, 's2')] },
    { gvSessionNo: 2, gvSessWant: 's0' },
  ],
  [
    'another lesson was looked at',
    [held(3, 5, 480)],
    { gvSessionNo: 2 },
    { gvSessionNo: 3, gvSessPick: 's3' },
  ],
  ['another lesson has marks that are not saved', [held(3, 5, 480)], entered, null],
  [
    'they are from before this one',
    [held(3, 5, 480)],
    entered,
    { gvSessionNo: 3, gvSessPick: 's3' },
    '07:00',
  ],
  [
    'they are for this one, under another number',
    [held(3, 5, 480)],
    { ...entered, gvAttDay: 's3' },
    { gvSessionNo: 2, gvSessPick: 's3' },
    '07:00',
  ],
  [
    'another lesson was looked at since they were entered',
    [held(3, 5, 480)],
    {
      gvSessionNo: 1,
      gvAttKept: [{ key: 'W1_2', gvAttDay: 's3', gvAttBase: {}, attend: { an: 'late' }, gvAttNote: {} }],
    },
    { gvSessionNo: 2, gvSessPick: 's3' },
  ],
  [
    'today is saved, and marks were left under its planned number',
    [held(3, 5, 480)],
    {
      fbAttendance: [recorded(2, 's3')],
      gvAttKept: [{ key: 'W1_3', gvAttDay: 's3', gvAttBase: {}, attend: { an: 'late' }, gvAttNote: {} }],
    },
    { gvSessionNo: 2, gvSessPick: 's3' },
  ],
  [
    'the records are read again after a save',
    [held(3, 5, 480)],
    { fbAttendance: null, gvLogKey: 'W1_2', gvSessLinked: 's3' },
    { gvSessionNo: 2, gvSessPick: 's3' },
  ],
])("the class's main button at noon: %s", async (_, sessions, state, opened, enteredAt = '11:00') => {
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  vi.stubGlobal('document', { querySelector: () => null });
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals());
  const page = await teacherPage(
    { page: 'gvClass', gvTab: 'attend', fbAttendance: [], ...state },
    { listSessionsRange: async () => sessions },
  );
  page._enteredAt = Date.parse(`2026-03-05T${enteredAt}+07:00`);
  const openLesson = vi.spyOn(page, 'openLesson').mockReturnValue();
  classPage.updated(page);
  await expect.poll(() => classPage.bindings(page).classPage.isWaiting).toBe(false);
  // Whoever comes back may press at once, while the timetable is read again.
  page._staleReq += 1;
  classPage.updated(page);
  classPage.bindings(page).classPage.openSession();
  // Without another lesson to open, the page comes back as it was left.
  expect([openLesson.mock.lastCall?.[0], page.state.page]).toMatchObject(
    opened ? [opened, 'gvClass'] : [undefined, 'gvSession'],
  );
  // Whoever comes back to the same lesson finds the tab that they left.
  expect(page.state.gvTab).toBe('attend');
});

test('while the timetable of the class cannot be read, its main button opens no lesson', async () => {
  vi.stubGlobal('document', { querySelector: () => null });
  onTestFinished(() => void vi.unstubAllGlobals());
  let isBroken = true;
  const listSessionsRange = async () => {
    if (isBroken) throw new Error('unavailable');
    return [held(3, 5, 480)];
  };
  const page = await teacherPage({ page: 'gvClass', fbAttendance: [] }, { listSessionsRange });
  const openLesson = vi.spyOn(page, 'openLesson').mockReturnValue();
  const { openSession, timetable } = classPage.bindings(page).classPage;
  classPage.updated(page);
  await expect.poll(() => timetable.error).toBe('Không tải được lịch của lớp.');
  await openSession();
  expect([timetable.error, openLesson.mock.calls]).toEqual(['Không tải được lịch của lớp.', []]);
  isBroken = false;
  await openSession();
  expect(openLesson.mock.calls).toMatchObject([[{ gvSessionNo: 3, gvSessPick: 's3' }]]);
});

test("before a lesson's first marks are tied to a date that has another lesson's, that is told once", async () => {
  vi.setSystemTime('2026-03-05T07:50:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const saveAttendance = vi.fn<DataOperations['saveAttendance']>(async () => ({ id: 'a' }));
  const sessions = [held(2, 2, 480), held(3, 5, 480)].map((row) => ({ ...row, staffUid: 'gv1' }));
  const page = await teacherPage(
    {
      ...{
        gvSessionNo: 3,
        gvSessPick: 's2',
        fbRosterClass: 'W1',
        fbRoster: [{ uid: 'an', name: 'An', enrollId: 'e1' }],
      },
      ...{ gvLogKey: 'W1_3', attend: { an: 'absent' } },
    },
    {
      ...{ saveAttendance, listSessionsRange: async () => sessions, sessionLog: async () => null },
      ...{ attendanceOf: async () => ({}), listAttendance: async () => [] },
      recordsForSessions: async (_, ids) => ({
        logs: ids.includes('s2') ? [{ id: 'W1_2', classId: 'W1', sessionNo: 2, sessionId: 's2' }] : [],
        att: [],
      }),
    },
  );
  sessionPage.updated(page);
  await expect.poll(() => writeGate(page, refusals)).toMatchObject({ sessionId: 's2' });
  // Today's date can't be chosen before eight.
  await page.onGvAttSave();
  await page.onGvAttSave();
  expect([page.state.gvAttNotice?.text, saveAttendance.mock.calls]).toEqual([
    'Buổi lịch đã chọn (02/03/2026 · 08:00–00:00) có nhật ký hoặc điểm danh của buổi 2. Buổi hôm nay chưa bắt đầu nên chưa chọn được.',
    [],
  ]);
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  await page.onGvAttSave();
  expect([page.state.gvAttNotice?.text, saveAttendance.mock.calls]).toEqual([
    'Buổi lịch đã chọn (02/03/2026 · 08:00–00:00) có nhật ký hoặc điểm danh của buổi 2. Nếu hôm đó dạy cả buổi 3, bấm lưu lần nữa.',
    [],
  ]);
  await page.onGvAttSave();
  expect(saveAttendance.mock.calls).toEqual([
    ['W1', 3, 'an', { status: 'absent', note: '', sessionId: 's2' }],
  ]);
});

test('a roll that is still being saved when the next lesson is opened is not left there as unsaved', async () => {
  const answers: (() => void)[] = [];
  const entered = { gvLogKey: 'W1_3', attend: { an: 'absent' } } as const;
  const fbRoster = [{ uid: 'an', name: 'An', enrollId: 'e1' }];
  const page = await teacherPage(
    { gvSessionNo: 3, fbRosterClass: 'W1', fbRoster, ...entered },
    {
      saveAttendance: () => new Promise((done) => answers.push(() => done({ id: 'a' }))),
      ...{ listSessionsRange: async () => [], sessionLog: async () => null },
      ...{ attendanceOf: async () => ({}), listAttendance: async () => [] },
    },
  );
  sessionPage.updated(page);
  await expect.poll(() => writeGate(page, refusals)).toHaveProperty('session');
  const saved = page.onGvAttSave();
  await expect.poll(() => answers).toHaveLength(1);
  page.setState({ gvSessionNo: 2 });
  await rendered(page);
  sessionPage.updated(page);
  await rendered(page);
  expect(page.gvAttendanceDirty()).toBe(true);
  answers[0]?.();
  await saved;
  await rendered(page);
  expect([page.gvAttendanceDirty(), page.state.gvAttNotice?.text]).toEqual([
    false,
    'W1 · Buổi 3: Đã lưu điểm danh 1 học viên.',
  ]);
});

test('the home names the next lesson to begin, not the one under way', async () => {
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const page = await teacherPage({
    fbSessions: [
      { ...held(2, 5, 690), endMin: 780 },
      { ...held(3, 5, 1080), endMin: 1170 },
    ],
    schedRange: '2026-03-02_2026-03-08',
  });
  expect(home.bindings(page).teacherHome.next).toMatchObject({ day: 'W1 · 05/03/2026', slot: '18:00–19:30' });
});

test('the home counts all learners of a class, not only those with an account', async () => {
  const page = await teacherPage(
    { page: 'gvHome', fbClasses: [{ id: 'W1', code: 'W1', studentUids: ['an'], room: 'Phòng 202' }] },
    { classRosterPage: async () => ({ rows: [], next: null, active: 3 }) },
  );
  home.updated(page);
  await expect
    .poll(() => home.bindings(page).teacherHome.cards.map(({ room }) => room))
    .toEqual(['Phòng 202 · 3 học viên']);
});

test('the home asks for no lesson, learner or schedule of a class that is over, and shows it all the same', async () => {
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const [now, over] = [{ status: 'studying' }, { status: 'completed', studentUids: ['an', 'chi'] }] as const;
  const fbClasses = [
    { id: 'NOW', ...now },
    { id: 'LATELY', ...over, updatedAt: { _seconds: Date.parse('2026-03-03') / 1000 } },
    { id: 'OLD', ...over, updatedAt: { _seconds: Date.parse('2026-02-03') / 1000 } },
  ];
  const sessions = vi.fn<DataOperations['listSessionsRange']>(async () => []);
  const rosters = vi.fn(async () => ({ rows: [], next: null, active: 3 }));
  const states = vi.fn(async () => ({}));
  const page = await teacherPage(
    { page: 'gvHome', fbClasses, fbOpsKey: 'staffsum', fbAttendance: [{ id: 'a', classId: 'OLD' }] },
    {
      myClasses: async () => fbClasses,
      listSessionsRange: sessions,
      classRosterPage: rosters,
      attendanceSessionContext: states,
    },
  );
  await page.loadSessions();
  await rendered(page);
  home.updated(page);
  page.syncAttSessions();
  await expect
    .poll(() => home.bindings(page).teacherHome.cards.map(({ room }) => room))
    .toEqual(['3 học viên', '2 học viên', '2 học viên']);
  expect(sessions.mock.calls).toEqual([
    // A class that ended this week has its lessons of this week in the timetable.
    ['2026-03-02', '2026-03-08', ['NOW', 'LATELY']],
    ['2026-03-05', '2026-04-02', ['NOW']],
  ]);
  expect([rosters.mock.calls, states.mock.calls]).toEqual([[['NOW', 'current']], []]);
});

test('a supplementary lesson is not recorded under another number', async () => {
  const page = await teacherPage({ gvExtraPlace: 2 });
  expect(writeGate(page, refusals).refusal).toMatch(/^Buổi bổ trợ/);
});

test("a class that isn't the teacher's stays empty; only the first guess gives way to their first class", async () => {
  const chosen = await teacherPage();
  chosen.openRecordFromSched({ id: 's1', classId: 'OTHER', contentSessionNo: 2 });
  await rendered(chosen);
  openClass.updated(chosen);
  await rendered(chosen);
  expect(currentLesson(chosen).card.id).toBe('');
  expect(writeGate(chosen, refusals)).toEqual({ refusal: 'unread' });

  const guessed = await teacherPage({ gvClass: openClass.state.gvClass });
  openClass.updated(guessed);
  await rendered(guessed);
  expect(currentLesson(guessed).card.id).toBe('W1');
});

test('after a save the sheet keeps refused rows, rows changed meanwhile and a comment without a mark', () => {
  const sheet = {
    gvAttBase: {},
    attend: { saved: 'present', refused: 'late', changedAgain: 'absent' },
    gvAttNote: { unmarked: 'Gọi phụ huynh' },
  } as const;
  const sent = ['saved', 'changedAgain'].map((uid) => ({ uid, status: 'present' as const, note: '' }));
  expect(enteredAfter(sheet, sent)).toEqual({
    attend: { refused: 'late', changedAgain: 'absent' },
    gvAttNote: { unmarked: 'Gọi phụ huynh' },
  });
});

test('a comment without a mark is input, but no row to save; a mark set back is neither', () => {
  const learner = { uid: 'hv1', name: 'An', initials: 'A', hw: '', quiz: '' };
  const commented = { gvAttBase: {}, attend: {}, gvAttNote: { hv1: 'Mệt' } };
  const setBack = {
    gvAttBase: { hv1: { status: 'late', note: '' } },
    attend: { hv1: 'late' },
    gvAttNote: {},
  } as const;
  expect(
    [commented, setBack].map((sheet) => [hasInput(sheet), sheetOf(sheet, [learner])[0]?.isChanged]),
  ).toEqual([
    [true, false],
    [false, false],
  ]);
});

test('only a web address of a source becomes a link, and only for the class of the old record', async () => {
  const staffMaterials = [
    { sourceId: 'a', href: 'javascript:alert(1)' },
    { sourceId: 'b', href: 'https://example.com/b' },
  ];
  const linksFor = async (classId: string) => {
    const page = await teacherPage({ fbStaffSess: { id: 'sess_row-1', classId, staffMaterials } });
    return staffSources(page, layersOf(page)).map(({ href }) => href);
  };
  expect(await linksFor('W1')).toEqual(['', 'https://example.com/b']);
  expect(await linksFor('W2')).toEqual([]);
});

test.each([
  ['2026-02-30', '', 'Chọn ngày báo cáo hợp lệ.'],
  ['', '30/09/2026', 'Chọn ngày báo cáo hợp lệ.'],
  ['2026-09-30', '2026-09-01', 'Ngày kết thúc phải từ ngày bắt đầu trở đi.'],
  ['2026-09-30', '2026-09-30', ''],
])("a report's period from '%s' to '%s'", (from, to, error) => {
  expect(progressReportRange(from, to).error).toBe(error);
});

test("a report's last day belongs to its period until midnight", () => {
  const { toMs } = progressReportRange('', '2026-09-30');
  expect(toMs).toBe(new Date('2026-09-30T23:59:59').getTime());
});

test("an administrator sees a learner's rows as the learner does: no draft, no other learner's grade, no hand-in", async () => {
  signIn({ uid: 'admin1', role: 'admin' });
  const work = { assignmentId: 'a1', classId: 'W1', version: 1 };
  const page = await portalPage({
    lmsClassId: 'W1',
    lmsViewUid: 'hv1',
    fbAssignments: [
      { id: 'a1', classId: 'W1', status: 'published', maxScore: 10 },
      { id: 'a2', classId: 'W1', status: 'draft' },
    ],
    fbSubmissions: [{ ...work, id: 'a1_hv1', studentUid: 'hv1' }],
    fbGrades: [
      { ...work, id: 'a1_hv2', studentUid: 'hv2', score: 9, status: 'published' },
      { ...work, id: 'a1_hv1', studentUid: 'hv1', score: 4, status: 'draft' },
    ],
  });
  expect(page.learnerAssignments().rows).toMatchObject([
    { id: 'a1', result: 'Bản 1 đang chờ chấm.', isLearner: false },
  ]);
});

test('the built-in lessons hold their milestones where the learner pages expect them', () => {
  const { WAY = [], A3 = [] } = LMS_SESSIONS;
  const milestone = /mock test|thi cuối khóa|chữa mock|speaking test|speaking \+ w test/i;
  const numbersOf = (rows: typeof WAY) =>
    rows.filter(({ unit, sb }) => milestone.test(`${unit} ${sb}`)).map(({ no }) => no);
  expect([WAY.length, numbersOf(WAY.slice(13)).slice(0, 4)]).toEqual([31, ['15', '19', '20', '25']]);
  expect(numbersOf(A3)).toEqual(['23', '48']);
});

test('samples show only to a preview without an account, and are never saved', async () => {
  signIn(null);
  const preview = await portalPage({ page: 'gvSession', attend: { 'mau-0': 'absent' } });
  expect(home.bindings(preview).teacherHome.cards).toHaveLength(3);
  expect(currentLesson(preview).lesson.no).toBe('14');
  expect(rollCall.bindings(preview).rollCall).toMatchObject({
    rows: { length: 6 },
    summary: '',
    isOff: true,
  });

  const waiting = await teacherPage({ fbClasses: null });
  expect(home.bindings(waiting).teacherHome).toMatchObject({ cards: [], isLoading: true, toDo: null });
  expect(rollCall.bindings(waiting).rollCall.rows).toEqual([]);
});

test.each<[when: string, handedInAt: number[], label: RegExp]>([
  ['on time', [900], /^Hạn /],
  ['on time, and again afterwards', [2000, 900], /^Hạn /],
  ['late', [2000], /^Quá hạn /],
  ['not at all', [], /^Quá hạn /],
])('after the due date, work that was handed in %s', async (_, handedInAt, label) => {
  const row = (studentUid: string, submittedAtMs: number) => ({
    id: studentUid,
    assignmentId: 'a1',
    studentUid,
    submittedAtMs,
  });
  const page = await teacherPage({
    fbSubmissions: [row('binh', 500), ...handedInAt.map((time) => row('an', time))],
  });
  expect(page.dueLabelFor({ id: 'a1', dueAtMs: 1000 }, 'an')).toMatch(label);
});
