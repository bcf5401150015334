/*
 * Drives the bulk move through the page's own methods, against a server whose answers each test
 * gives by hand. `previewed` opens a batch, chooses sessions and waits for the preview; the tests
 * then start runs and answer, refuse or lose single requests by their index. They check what was
 * asked, in which order and under which operation id, and what the batch tells afterwards.
 */
import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { rendered, signIn } from '../../../../test/fixtures/portal-page';
import { monday, session, timetablePage } from '../../../../test/fixtures/timetable';
import type { BulkPreviewRow, ScheduleAnswer, SessionMoveInput } from '../../../provider/contract';

/**
 * Has no `expect`, so `arrivedIn` never counts such a row as already moved. Only a warned row
 * carries an `ack`, which the move sends on as `ackClash`.
 */
function row(id: string, status: BulkPreviewRow['status'], order?: number): BulkPreviewRow {
  const named = { date: monday, slot: '', staffName: '', place: '', contentSessionNo: null, kind: '' };
  const target = { ...named, startMin: 1080, endMin: 1170, staffUid: '', room: '' };
  return { id, status, order, target, ack: status === 'warn' ? 'key' : '', reasons: [], warns: [], info: [] };
}

/**
 * Listed against their order on purpose: without the sort in `rowsToRun`, `second` would be asked
 * first. `stuck` has no order and a status that is never run.
 */
const rows = [row('second', 'ok', 1), row('first', 'ok', 0), row('warned', 'warn', 2), row('stuck', 'cycle')];

async function previewed(selected = rows.map(({ id }) => id)) {
  const server = heldAnswers<SessionMoveInput, ScheduleAnswer>();
  const totals = { selected: 4, ok: 2, warn: 1, conflict: 1, blocked: 0 };
  const page = await timetablePage('admin', {
    bulkMovePreview: async () => ({ classId: 'A1', rows, totals }),
    sessionMove: server.ask,
    sessionById: async (id) => session(id),
  });
  page.bmOpen('A1');
  // Must follow `bmOpen`, since a patch does nothing while there is no batch.
  page.bmPatch(({ draft }) => ({ draft: { ...draft, shift: '7' }, selected }));
  await rendered(page);
  await page.bmPreview();
  await rendered(page);
  return { page, server };
}

const moved = { ok: true, id: '' };

test('rows run in the server’s order, warned ones only when confirmed, and the summary accounts for all', async () => {
  const { page, server } = await previewed();
  // Not awaited, as the run ends only after the answers given below.
  page.bmRun();
  await server.answer(0, moved);
  await server.refuse(1, 'Buổi đã đổi sau khi xem trước — xem lại.');
  await rendered(page);
  // One of four has moved. Of the three left, `second` failed, `stuck` is excluded and `warned`
  // lacks its confirmation.
  expect(page.state.bm?.notice?.text).toContain(
    'Đã dời 1/4 buổi đã chọn trong lô này. Còn lại: 1 lỗi · 1 xung đột / bị loại (không dời) · 1 cần xác nhận chưa tích —',
  );
  page.bmPatch(() => ({ ack: true }));
  await rendered(page);
  page.bmRun();
  await server.answer(2, moved);
  await server.answer(3, moved);
  // The second run leaves out `first`, repeats `second` and adds `warned` with its key.
  expect(server.asked.map(({ sessionId, ackClash }) => sessionId + ackClash)).toEqual([
    'first',
    'second',
    'second',
    'warnedkey',
  ]);
});

test('a session that a colleague has moved on after a lost answer is not taken for moved', async () => {
  const { page, server } = await previewed();
  page.bmRun();
  await server.lose(0);
  await server.answer(1, moved);
  await rendered(page);
  page.bmRun();
  await server.refuse(2, 'Buổi đã đổi sau khi xem trước — xem lại.');
  const [first, , again] = server.asked;
  expect(again?.sessionId).toBe(first?.sessionId);
  // The session read back from `sessionById` does not stand at the target, so the repeat needs an
  // id of its own.
  expect(again?.opId).not.toBe(first?.opId);
});

test('more than a batch holds is not previewed', async () => {
  // One more than the limit, so `bmPreview` returns before it asks the server.
  const { page } = await previewed(Array.from({ length: 61 }, (_, number) => `s${number}`));
  expect(page.state.bm).toMatchObject({ preview: null, pvErr: 'Tối đa 60 buổi một lô — bỏ bớt.' });
});

test('no further session is moved once another user has signed in', async () => {
  const { page, server } = await previewed();
  page.bmRun();
  // The first request must be out before the user changes, or the test would not show that the run
  // stops midway.
  await vi.waitUntil(() => server.asked.length === 1);
  signIn({ uid: 'admin2', role: 'admin' }, { sessionMove: server.ask });
  await server.answer(0, moved);
  expect(server.asked).toHaveLength(1);
});
