import { expect, test } from 'vitest';
import { office, otherUser, settled } from '../../../../test/fixtures/class-office';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import type { EnrollAnswer, EnrollOptions, EnrollPreviewRow } from '../../../provider/contract';
import { stopRun } from '../../kit/save';
import { checkedRow, continuedRow } from './bulk-rows';

const clean = (key: string): EnrollPreviewRow => ({ key, label: key, status: 'ok' });

async function desk(rows = ['a', 'b', 'c'].map(clean)) {
  const server = heldAnswers<EnrollOptions & { key: string }, EnrollAnswer>();
  const page = await office({
    enrollPreview: async (classId) => ({ classId, capacity: 10, rows }),
    enrollStudent: (_, key, options) => server.ask({ key, ...options }),
  });
  async function check() {
    page.openBulk('A1');
    page.bulkPatch(() => ({ sel: rows }));
    await settled(page);
    await page.bulkCheck();
    await settled(page);
  }
  async function states() {
    await settled(page);
    return Object.values(page.state.bulk?.runs ?? {}).map(({ state }) => state);
  }
  await check();
  return { page, server, check, states };
}

test('a failed row is tried again under its id, a stopped run goes on later, and a success ends the id', async () => {
  const { page, server, check, states } = await desk();
  page.bulkRun();
  await server.answer(0, {});
  stopRun(page, 'bulkRunning');
  await server.refuse(1, 'Lớp đã đủ chỗ.');
  expect(await states()).toEqual(['ok', 'fail', 'skip']);
  page.bulkRun(true);
  await server.answer(2, {});
  expect(await states()).toEqual(['ok', 'ok', 'skip']);
  page.bulkRun();
  await server.answer(3, {});
  await settled(page);

  // The first learner was withdrawn meanwhile, and is enrolled once more.
  await check();
  page.bulkRun();
  await settled(page);
  const [first, failed, retried, , again] = server.asked;
  expect(server.asked.map(({ key }) => key).join()).toBe('a,b,b,c,a');
  expect(retried?.opId).toBe(failed?.opId);
  expect(again?.opId).not.toBe(first?.opId);
});

test('a warned row is written only when confirmed, and with its key', async () => {
  const { page, server } = await desk([
    { ...clean('a'), ack: 'k1' },
    { ...clean('b'), status: 'full' },
  ]);
  page.bulkPatchRow('a', (row) => ({ ...row, isPicked: true }));
  await settled(page);
  await page.bulkRun();
  page.bulkPatchRow('a', (row) => ({ ...row, isConfirmed: true }));
  await settled(page);
  expect([server.asked, page.state.bulk?.err]).toEqual([
    [],
    expect.stringContaining('Không có dòng nào để ghi'),
  ]);
  page.bulkRun();
  await server.answer(0, {});
  expect(server.asked).toMatchObject([{ key: 'a', ackClash: 'k1' }]);
});

test('a run that outlasts its dialog leaves the next one alone, and tells its outcome on the page', async () => {
  const { page, server, check, states } = await desk();
  page.bulkRun();
  await server.answer(0, {});
  page.closeModal(true);
  await check();
  await server.refuse(1, 'Lớp đã đủ chỗ.');
  await server.answer(2, {});
  expect(await states()).toEqual([]);
  expect(page.state.classNotice?.text).toBe('Lớp A1: Đã ghi 2 · lỗi 1 · chờ 0 · chưa xử lý 0');
});

test('no row is written in the name of the next user', async () => {
  const { page, server } = await desk();
  page.bulkRun();
  await settled(page);
  await otherUser(page);
  await server.answer(0, {});
  await settled(page);
  expect([server.asked.length, page.state.bulk, page.state.bulkRunning]).toEqual([1, null, false]);
});

test.each([
  ['the same warning', 'k1', { isPicked: true, isConfirmed: true }],
  ['another warning', 'k2', { isPicked: false, isConfirmed: false }],
  ['no warning', '', { isPicked: true, isConfirmed: false }],
])('a continued check that finds %s', (_, ack, ticks) => {
  const confirmed = { ...checkedRow({ ...clean('a'), ack: 'k1' }), isPicked: true, isConfirmed: true };
  expect(continuedRow(confirmed, { ...clean('a'), ack })).toMatchObject(ticks);
});
