/*
 * Drives the session dialogs through their bindings and page methods, on a timetable page whose
 * provider is a handful of stubs. The cases cover repeated and lost writes, sessions changed by a
 * colleague, refusals that must not reach the provider, and the actions and lesson numbers
 * offered. `rendered` is awaited between steps so that the next `bindings` call reads settled
 * state.
 */
import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { rendered } from '../../../../test/fixtures/portal-page';
import { monday, session, timetablePage } from '../../../../test/fixtures/timetable';
import type { ScheduleAnswer, SessionCreateInput, SessionMoveInput } from '../../../provider/contract';
import * as cancel from './cancel';
import * as detail from './detail';
import * as form from './form';
import { historyLine } from './history';
import * as makeup from './makeup';

const payload = { classId: 'A1', date: monday, start: '18:00', end: '19:30' };

test('a session whose answer was lost is moved, not made again, when its time is corrected', async () => {
  // Both operations share one queue, so the indexes below count creates and moves together in the
  // order they were asked.
  const server = heldAnswers<SessionCreateInput | SessionMoveInput, ScheduleAnswer>();
  const data = { sessionCreate: server.ask, sessionMove: server.ask };
  const page = await timetablePage('admin', data, { modal: 'session' });
  const create = (end: string) => page.schedWrite({ op: 'create', payload: { ...payload, end } }, 'Xong.');
  create('19:30');
  create('19:30');
  await server.lose(0);
  create('20:00');
  await server.answer(1, { ok: true, id: 's1' });
  await server.answer(2, { ok: true, id: 's1' });
  // The second request equals the first down to its `opId`, which makes it a repeat of the same
  // write; the corrected end goes out as a move of `s1` under an `opId` of its own.
  const [first, again, moved] = server.asked;
  expect([server.asked.length, again]).toEqual([3, first]);
  expect(moved).toMatchObject({ sessionId: 's1', end: '20:00' });
  expect(moved?.opId).not.toBe(first?.opId);
});

test('an unknown operation is refused and cancels nothing', async () => {
  // One mock serves both operations, so a wrong fallback to either would show up in its calls.
  const write = vi.fn();
  const data = { sessionCreate: write, sessionCancel: write };
  const page = await timetablePage('admin', data, { modal: 'session' });
  // Parsed from JSON because the type of `op` would not let the misspelt name compile.
  const mistyped = JSON.parse('{ "op": "mvoe", "payload": { "sessionId": "s1" } }');
  await page.schedWrite(mistyped, 'Xong.');
  await rendered(page);
  expect([write.mock.calls, page.state.sessError]).toEqual([[], 'Thao tác lịch không hợp lệ.']);
});

test('a session that somebody else has moved is cancelled only once its new time was seen', async () => {
  const sessionCancel = vi.fn(async () => ({ ok: true, id: 's1' }));
  // Minutes from midnight: 600 is 10:00 and 690 is 11:30.
  const moved = session('s1', { startMin: 600, endMin: 690 });
  const data = { sessionCreate: sessionCancel, sessionCancel, sessionById: async () => moved };
  const page = await timetablePage('admin', data, { modal: 'sessionCancel', schedPick: session('s1') });
  // Bindings are taken anew for each press, since `confirm` keeps the `schedPick` it was built
  // with and the first press replaces that.
  const press = () => cancel.bindings(page).sessionCancel?.confirm();
  await press();
  await rendered(page);
  expect([sessionCancel.mock.calls, page.state.sessError]).toEqual([[], expect.stringContaining('10:00')]);
  await press();
  expect(sessionCancel).toHaveBeenCalledOnce();
});

test('a teacher whom the page has not met is told by name once a colleague has chosen them', async () => {
  const page = await timetablePage('admin', {
    // The teacher's id is made from the session's, so the two dialogs meet different strangers and
    // the second name cannot come from the first lookup.
    sessionById: async (id) => session(id, { staffUid: `new-${id}` }),
    sessionRecordNos: async () => [],
    userOf: async (uid) => ({ id: uid, uid, name: `Cô ${uid}` }),
  });
  page.openSessionEdit(session('edited'));
  await rendered(page);
  await form.bindings(page).sessionForm.save();
  await rendered(page);
  expect(page.state.sessError).toContain('Giáo viên: “Cô new-edited”');
  page.setState({ modal: 'sessionCancel', schedPick: session('cancelled') });
  await rendered(page);
  await cancel.bindings(page).sessionCancel?.confirm();
  await rendered(page);
  expect(page.state.sessError).toContain('Giáo viên: “Cô new-cancelled”');
});

test('a failure whose dialog has gone is told on the page', async () => {
  // No dialog is opened here, so the message has to land in `schedNotice` instead of `sessError`.
  const page = await timetablePage('admin', {
    sessionCreate: () => Promise.reject(new Error('Lớp đã đóng.')),
  });
  await page.schedWrite({ op: 'create', payload }, 'Xong.');
  await rendered(page);
  expect(page.state.schedNotice).toMatchObject({ text: 'Lớp đã đóng.', role: 'alert' });
});

test('history is told with its reason, in Vietnam time', () => {
  // 18:05 UTC plus seven hours is 01:05 on the next day, so the date has to change along with the
  // hour.
  const event = { reason: 'Bão', byUid: 'ad1', at: '2026-10-04T18:05:00.000Z' };
  expect(historyLine({ ...event, action: 'cancel' })).toBe('Hủy buổi — Bão · 2026-10-05 01:05');
  const from = { date: '2026-10-01', slot: '18:00–19:30', staffUid: '', room: '' };
  expect(historyLine({ ...event, action: 'move', from })).toBe(
    'Dời từ 2026-10-01 18:00–19:30 — Bão · 2026-10-05 01:05',
  );
});

test('a session with records warns before it is moved, and one into a taken room is not sent', async () => {
  // Class and teacher differ, which leaves the shared room as the clash to be named.
  const [edited, other] = [session('s1'), session('s2', { classId: 'B1', staffUid: 'gv2' })];
  const sessionMove = vi.fn();
  const data = { sessionMove, sessionRecordNos: async () => [7], sessionById: async () => edited };
  const page = await timetablePage('admin', data, { fbSessions: [edited, other] });
  page.openSessionEdit(edited);
  await rendered(page);
  // The records are read in the background, hence the polling. The warning does not block saving,
  // so the press below still gets as far as the room check.
  await expect.poll(() => form.bindings(page).sessionForm.sessLocked).toMatch(/^Buổi này đã có điểm danh/);
  await form.bindings(page).sessionForm.save();
  await rendered(page);
  expect([page.state.sessError, sessionMove.mock.calls]).toEqual([
    `Trùng phòng với buổi B1 ngày ${monday} 18:00–19:30 tại P2.`,
    [],
  ]);
});

test('a session takes its lesson’s number to another class only where that is free', async () => {
  const edited = session('s1', { contentSessionNo: 5 });
  const sessionMove = vi.fn(async () => ({ ok: true, id: 's1' }));
  const page = await timetablePage('admin', {
    sessionCreate: sessionMove,
    sessionMove,
    sessionRecordNos: async () => [],
    sessionById: async () => edited,
    // The same list is returned whatever is asked, so C1 passes only because the session of B1 is
    // not counted against it.
    listSessionsRange: async () => [
      session('s2', { classId: 'B1', date: '2026-09-01', contentSessionNo: 5 }),
    ],
  });
  page.openSessionEdit(edited);
  await rendered(page);
  const moveTo = async (classId: string) => {
    page.setState(({ sessDraft }) => ({ sessDraft: { ...sessDraft, classId } }));
    await rendered(page);
    await form.bindings(page).sessionForm.save();
    await rendered(page);
  };
  await moveTo('B1');
  expect([page.state.sessError, sessionMove.mock.calls]).toEqual([
    'Nội dung buổi 5 đã gắn cho buổi khác của lớp.',
    [],
  ]);
  await moveTo('C1');
  expect(sessionMove).toHaveBeenCalledOnce();
});

test('a linked session of another week is read by its id where the provider has no other way', async () => {
  const page = await timetablePage('hv', {
    // This rejection sends `showLinked` on to `sessionById`.
    recordSession: () => Promise.reject(new Error('demo-only')),
    sessionById: async (id) => session(id),
  });
  page.moChiTietBuoi(session('makeup', { makeupOf: 'missed' }));
  await rendered(page);
  await detail.bindings(page).sessionDetail?.showLinked();
  await rendered(page);
  expect(page.state.schedPick?.id).toBe('missed');
});

test.each([
  ['admin', {}, ['canEdit', 'canRecord']],
  ['admin', { status: 'cancelled' }, ['canMakeUp']],
  ['admin', { status: 'cancelled', makeupBy: 's2' }, []],
  ['gv', { staffUid: 'gv2' }, ['canRecord']],
  ['gv', { classId: 'B1' }, ['canSubstitute']],
  ['hv', {}, []],
] as const)('%s, for a session with %j, is offered %j', async (role, more, offered) => {
  // Number 3 is set because `canRecord` needs one, and A1 is the teacher's only class, so B1 is
  // somebody else's.
  const schedPick = session('s1', { contentSessionNo: 3, ...more });
  const page = await timetablePage(role, {}, { schedPick, fbClasses: [{ id: 'A1' }] });
  const shown = Object.entries(detail.bindings(page).sessionDetail ?? {});
  // The flags come out in the order `detailOf` declares them, and the expected lists depend on
  // that order.
  expect(shown.flatMap(([name, isOn]) => (name.startsWith('can') && isOn === true ? name : []))).toEqual(
    offered,
  );
});

// Equal record numbers count as one and outrank the session's own 5; with no records the 5 stands,
// and with neither the number is asked for. Differing numbers, or a failed read, written as null,
// switch the button off.
test.each([
  [[7, 7], 5, { known: 7, asksContent: false, isOff: false }],
  [[], 5, { known: 5, asksContent: false, isOff: false }],
  [[], undefined, { known: null, asksContent: true, isOff: false }],
  [[7, 8], 5, { known: null, ambNos: '7, 8', isOff: true }],
  [null, 5, { error: expect.stringMatching(/^Chưa đọc được bản ghi/), isOff: true }],
])('a make-up with records at %j and its own number %s', async (nos, contentSessionNo, shown) => {
  const page = await timetablePage('admin', {
    sessionRecordNos: async () => nos ?? Promise.reject(new Error('unavailable')),
  });
  page.mkOpen(session('missed', { status: 'cancelled', contentSessionNo }));
  await expect.poll(() => makeup.bindings(page).makeupForm).toMatchObject({ ...shown, isReading: false });
});
