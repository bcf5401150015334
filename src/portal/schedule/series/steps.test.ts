import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { rendered, signIn } from '../../../../test/fixtures/portal-page';
import { monday, session, timetablePage } from '../../../../test/fixtures/timetable';
import type { DataOperations, ScheduleAnswer, SessionCreateInput } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { Portal } from '../../portal';
import { bindings } from './dialog';

async function preview(
  page: Portal,
  classId: string,
  place: object = { staffUid: 'gv1', room: 'P2' },
): Promise<void> {
  const typed = { classId, from: monday, count: '3', startNo: '1', ...place };
  page.serPatch(({ draft }) => ({ draft: { ...draft, ...typed }, weekdays: [1] }));
  await rendered(page);
  await page.serPreview();
  await vi.waitUntil(() => page.state.ser?.error || page.state.ser?.preview?.learners);
}

/** No class is in the page's cache: each has to be fetched. */
async function previewed(data: Partial<DataOperations>, classId = 'a1'): Promise<Portal> {
  const page = await timetablePage('admin', {
    classesByIds: async (codes) => codes.filter((code) => code !== 'NONE').map((id) => ({ id })),
    sessionStudentPreview: async () => ({ items: [] }),
    ...data,
  });
  page.serOpen();
  await preview(page, classId);
  return page;
}

const rows = (page: Portal) => bindings(page).seriesForm?.preview?.rows ?? [];

test('only a class that the server lacks too is refused', async () => {
  expect((await previewed({}, 'none')).state.ser?.error).toBe('Chọn lớp có trong danh sách.');
});

test('a taken date blocks the series until it is left out, and the numbers close up', async () => {
  const sessionCreate = vi.fn<DataOperations['sessionCreate']>(async () => ({ ok: true, id: 'new' }));
  const taken = session('s1', { classId: 'B1', date: '2026-10-12' });
  const page = await previewed({ sessionCreate, listSessionsRange: async () => [taken] });
  await page.serCreate();
  await rendered(page);
  expect(page.state.ser?.error).toMatch(/^1 ngày còn xung đột/);
  page.serToggleSkip('2026-10-12');
  await rendered(page);
  await page.serCreate();
  expect(sessionCreate.mock.calls.map(([sent]) => [sent.classId, sent.date, sent.contentSessionNo])).toEqual([
    ['A1', monday, 1],
    ['A1', '2026-10-19', 2],
  ]);
});

test('a number is refused while another session of the class has it, be it only in its records', async () => {
  const sessionCreate = vi.fn<DataOperations['sessionCreate']>(async () => ({ ok: true, id: 'new' }));
  const lesson = (id: string, contentSessionNo: number, more: Partial<Session> = {}) =>
    session(id, { date: '2026-09-01', contentSessionNo, ...more });
  const sessions = [
    session('unnumbered', { date: '2026-09-01' }),
    lesson('called-off', 2, { status: 'cancelled' }),
    lesson('recorded', 3, { status: 'cancelled' }),
    lesson('another-class', 2, { classId: 'B1' }),
  ];
  const log = { id: 'A1_1', classId: 'A1', sessionNo: 1, sessionId: 'unnumbered' };
  const roll = { id: 'A1_3_hv', classId: 'A1', sessionNo: 3, sessionId: 'recorded' };
  const page = await previewed({
    sessionCreate,
    listSessionsRange: async () => sessions,
    recordsForSessions: async (_, ids) => ({
      logs: ids.includes('unnumbered') ? [log] : [],
      att: ids.includes('recorded') ? [roll] : [],
    }),
  });
  const refused = (no: number) => `Nội dung buổi ${no} đã gắn cho buổi khác của lớp.`;
  expect(rows(page).map(({ state }) => state)).toEqual([refused(1), 'Sẵn sàng', refused(3)]);

  await preview(page, 'A1', { startNo: '4' });
  sessions.push(lesson('planned-since', 5));
  await page.serCreate();
  expect(rows(page).map(({ state }) => state)).toEqual(['Đã tạo', `Chưa tạo: ${refused(5)}`, 'Đã tạo']);
  expect(sessionCreate.mock.calls.map(([sent]) => sent.contentSessionNo)).toEqual([4, 6]);
});

test('a read that fails before the first date fails no other', async () => {
  const listSessionsRange = vi.fn<DataOperations['listSessionsRange']>(async () => []);
  const page = await previewed({ listSessionsRange, sessionCreate: async () => ({ ok: true, id: 'new' }) });
  listSessionsRange.mockRejectedValueOnce(new Error('Máy chủ bận.'));
  await page.serCreate();
  expect(rows(page).map(({ state }) => state)).toEqual(['Chưa tạo: Máy chủ bận.', 'Đã tạo', 'Đã tạo']);
});

test('a created date shows what is stored, and keeps its number from the others', async () => {
  const page = await previewed({ sessionCreate: async () => ({ ok: true, id: 'new' }) });
  page.serToggleSkip('2026-10-12');
  await rendered(page);
  await page.serCreate();
  await preview(page, 'A1', { start: '17:00', end: '18:00' });
  page.serToggleSkip('2026-10-12');
  await rendered(page);
  expect(rows(page).map(({ line, state }) => [line, state])).toEqual([
    ['Thứ hai 5/10 · 18:00–19:30 · Buổi 1', 'Đã tạo'],
    ['Thứ hai 12/10 · 17:00–18:00 · Buổi 2', 'Nội dung buổi 2 đã gắn cho buổi khác của lớp.'],
    ['Thứ hai 19/10 · 18:00–19:30 · Buổi 2', 'Đã tạo'],
  ]);
});

test('hours that were changed while the preview was asked for are not written unchecked', async () => {
  const sessionCreate = vi.fn<DataOperations['sessionCreate']>();
  const page = await previewed({ sessionCreate });
  const reading = page.serPreview();
  page.serPatch(({ draft }) => ({ draft: { ...draft, start: '17:00' } }));
  await reading;
  await rendered(page);
  await page.serCreate();
  expect([page.state.ser?.preview, sessionCreate.mock.calls]).toEqual([null, []]);
});

test('another class with the same dates gets its own sessions, under another key', async () => {
  const sessionCreate = vi.fn<DataOperations['sessionCreate']>(async () => ({ ok: true, id: 'new' }));
  const page = await previewed({ sessionCreate });
  await page.serCreate();
  await preview(page, 'A1');
  expect(rows(page).map(({ state }) => state)).toEqual(['Đã tạo', 'Đã tạo', 'Đã tạo']);
  await preview(page, 'B1');
  expect(rows(page).map(({ state }) => state)).toEqual(['Sẵn sàng', 'Sẵn sàng', 'Sẵn sàng']);
  await page.serCreate();
  expect(new Set(sessionCreate.mock.calls.map(([{ opId }]) => opId)).size).toBe(6);
});

test('a session whose answer was lost moves to the corrected hours, with its new number', async () => {
  const sessionCreate = vi.fn<DataOperations['sessionCreate']>(async ({ date }) => ({ ok: true, id: date }));
  sessionCreate.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const sessionMove = vi.fn<DataOperations['sessionMove']>(async ({ sessionId: id }) => ({ ok: true, id }));
  const sessionSetContent = vi.fn<DataOperations['sessionSetContent']>();
  const page = await previewed({ sessionCreate, sessionMove, sessionSetContent });
  page.setState({ modal: 'series' });
  await rendered(page);
  await page.serCreate();
  await rendered(page);
  expect([page.state.ser?.notice, rows(page)[0]?.state]).toEqual([
    expect.stringContaining('1 buổi chưa rõ đã tạo hay chưa'),
    expect.stringMatching(/^Mất kết nối nên chưa rõ/),
  ]);

  page.serPatch(({ draft }) => ({ draft: { ...draft, start: '17:00' } }));
  await preview(page, 'A1', { staffUid: 'gv1', room: 'P2', startNo: '4' });
  await page.serCreate();
  expect(sessionMove.mock.calls).toMatchObject([[{ sessionId: monday, date: monday, start: '17:00' }]]);
  expect(sessionSetContent.mock.calls).toEqual([[monday, 4, expect.any(String)]]);
  expect(page.state.ser?.notice).toBe('Đã tạo / xác nhận 3/3 buổi.');
});

test("a class's own series begins without a teacher and a room, and can be created so", async () => {
  const page = await previewed({});
  page.setState({ classById: { A1: { id: 'A1', room: 'P2', staffUids: ['gv1'] } } });
  await rendered(page);
  page.serOpen('A1');
  await rendered(page);
  expect(page.state.ser?.draft).toMatchObject({ classId: 'A1', staffUid: '', room: '' });
  await preview(page, 'A1', {});
  expect(rows(page)[0]?.state).toBe('Sẵn sàng');
});

test('no further date is written once another user has signed in', async () => {
  const server = heldAnswers<SessionCreateInput, ScheduleAnswer>();
  const page = await previewed({ sessionCreate: server.ask });
  const run = page.serCreate();
  await vi.waitUntil(() => server.asked.length === 1);
  signIn({ uid: 'admin2', role: 'admin' }, { sessionCreate: server.ask });
  await server.answer(0, { ok: true, id: 'new' });
  expect(server.asked).toHaveLength(1);
  await run;
});
