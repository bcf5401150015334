/*
 * Drives the wizard through a page with made-up data operations and checks the refusals, the
 * preview, the writing and the retries. Each test starts from `previewed`, which opens a draft and
 * runs the preview, then calls the page's methods and reads the draft back through `wz`. Session
 * writes are held until the test answers them, so a test decides which one succeeds, fails or
 * arrives late.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { office, otherUser, settled } from '../../../../test/fixtures/class-office';
import { loadScripts } from '../../../../test/fixtures/globals';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import type { ClassRow, Provider, ScheduleAnswer, SessionCreateInput } from '../../../provider/contract';
import { newWizard, summaryOf, type Wizard } from './draft';

// The draft reads its rules from these globals; without the schedule rules `wzItems` would refuse
// every series.
beforeAll(() => loadScripts('programs', 'class-ops', 'schedule-ops'));

/**
 * 7 January 2030 is a Monday, so Mondays and Thursdays with a count of 3 give the 7th, 10th and
 * 14th.
 */
const series = {
  code: 'WAY-12',
  programId: 'P16',
  schedMode: 'series',
  weekdays: [1, 4],
  from: '2030-01-07',
  count: '3',
};
const made = { ok: true, id: 's' };

/**
 * `typed` and `data` are spread last and override the defaults. The key is fixed so that the ids
 * of the writes can be foretold.
 */
async function previewed(typed: Partial<Wizard> = {}, data: Partial<Provider['data']> = {}) {
  const sessions = heldAnswers<SessionCreateInput, ScheduleAnswer>();
  const page = await office(
    {
      listSessionsRange: async () => [],
      sessionStudentPreview: async () => ({ items: [] }),
      createClass: async () => undefined,
      sessionCreate: sessions.ask,
      ...data,
    },
    { wz: { ...newWizard(), ...series, step: 4, key: 'wz1', ...typed } },
  );
  // Waits for the given action and for the page to settle, then reads the state anew, as an
  // earlier draft object does not change. Fails when the wizard has gone.
  async function wz(after?: unknown) {
    await after;
    await settled(page);
    return page.state.wz ?? expect.unreachable();
  }
  await wz(page.wzPreview());
  return { page, sessions, wz };
}

// The class WAY-12 exists in each case, but the first three are refused before the server is
// asked. The last shows that the code is normalised before it is looked up.
test.each([
  [{ code: 'way 12' }, 'Nhập mã lớp hợp lệ.'],
  [{ programId: '' }, 'Chọn chương trình trong danh mục 19 khóa.'],
  [{ capacity: '0' }, 'Sức chứa là số nguyên dương (để trống nếu chưa đặt).'],
  [{ code: 'way-12' }, 'Mã lớp WAY-12 đã tồn tại — chọn mã khác.'],
])('the first step refuses %j', async (typed, err) => {
  const { page, wz } = await previewed(
    { ...typed, step: 1 },
    { classesByIds: async () => [{ id: 'WAY-12' }] },
  );
  expect(await wz(page.wzNext())).toMatchObject({ step: 1, err });
});

// An end of 17:00 lies before the default start of 18:00, so none of the three dates can be
// booked. A count of 70 goes past the limit of one run.
test.each([
  [{}, '3 buổi sẽ tạo (07/01/2030 → 14/01/2030) · 0 ngày bỏ · 0 xung đột · 0 cảnh báo cần xác nhận'],
  [{ end: '17:00' }, '0 buổi sẽ tạo · 3 ngày bỏ'],
  [{ count: '70' }, 'đã dừng ở trần số buổi một lượt'],
])('the series %j is summed up', async (typed, summary) => {
  expect(summaryOf(await (await previewed(typed)).wz())).toContain(summary);
});

test('leaving a date out renumbers the rest; bringing it back asks for a new preview', async () => {
  const { page, wz } = await previewed();
  const { preview } = await wz(page.wzToggleSkip('2030-01-10'));
  expect(preview?.map(({ contentSessionNo }) => contentSessionNo)).toEqual([1, null, 2]);
  // The date is back but unchecked, so the commit below must refuse before it makes a ledger.
  await wz(page.wzToggleSkip('2030-01-10'));
  expect(await wz(page.wzCommit())).toMatchObject({
    led: null,
    err: expect.stringContaining('xem trước lịch lại'),
  });
});

test('warned dates wait for the tick, and a retry sends only what failed, under the same ids', async () => {
  const items = [{ date: '2030-01-10', key: 'k1', rows: [], roomReview: ['Phòng 1'] }];
  const { page, sessions, wz } = await previewed({}, { sessionStudentPreview: async () => ({ items }) });
  expect((await wz(page.wzCommit())).err).toMatch(/^1 ngày có cảnh báo/);
  await wz(page.wzPatch({ ack: true }));
  // Not awaited: the commit cannot end before the held answers below are given.
  page.wzCommit();
  await sessions.answer(0, made);
  // A failed date does not stop the loop, so the third session is still asked for.
  await sessions.refuse(1, 'Failed to fetch');
  await wz(sessions.answer(2, made));
  // Just the 10th is left, which makes this the fourth request, number 3 from zero.
  page.wzCommit();
  await wz(sessions.answer(3, made));
  // The second and fourth entries are equal: a retry repeats the id. Only the warned date carries
  // the key of its warning.
  expect(sessions.asked.map(({ opId, ackClash }) => `${opId} ${ackClash}`)).toEqual([
    'ser_wz1_20300107 ',
    'ser_wz1_20300110 k1',
    'ser_wz1_20300114 ',
    'ser_wz1_20300110 k1',
  ]);
});

test('seats that a colleague has set after a lost answer are told before they are written again', async () => {
  const cls = { id: 'WAY-12', capacity: 12 };
  // The first answer is lost and all later calls succeed.
  const setClassCapacity = vi
    .fn<Provider['data']['setClassCapacity']>()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue({});
  const typed = { schedMode: 'none', capacity: '12' };
  const { page, wz } = await previewed(typed, { setClassCapacity, classesByIds: async () => [cls] });
  expect((await wz(page.wzCommit())).led?.capacity).toBe('fail');
  // From here the stored 20 differs from the typed 12, so the next commit tells of it and writes
  // nothing; the one after that writes.
  cls.capacity = 20;
  expect((await wz(page.wzCommit())).err).toContain('Sức chứa: “20”');
  expect(setClassCapacity).toHaveBeenCalledOnce();
  expect((await wz(page.wzCommit())).led?.capacity).toBe('ok');
  // The first try takes its id from the wizard's key, the later one from its own attempt.
  const [first, second] = setClassCapacity.mock.calls.map(([, , options]) => options?.opId);
  expect(second).not.toBe(first);
});

// The pattern `^$` matches an empty `classErr` and so also marks the case in which the class
// counts as created.
test.each<[string, ClassRow, string]>([
  ['its own', { id: 'WAY-12', programId: 'P16', createKey: 'wz1' }, '^$'],
  ['its own, but changed', { id: 'WAY-12', programId: 'P01', createKey: 'wz1' }, 'nội dung khác'],
  ['somebody else’s', { id: 'WAY-12', programId: 'P16' }, 'không phải lớp vừa tạo'],
])('a class that stands already is %s', async (_, found, reason) => {
  // Making the class fails, so the commit looks up who holds the code and compares key and
  // content.
  const { page, wz } = await previewed(
    { schedMode: 'none' },
    { createClass: () => Promise.reject(new Error('Mã lớp đã tồn tại.')), classesByIds: async () => [found] },
  );
  const { led } = await wz(page.wzCommit());
  expect(led).toMatchObject({ created: reason === '^$', classErr: expect.stringMatching(reason) });
});

test('no session is written in the name of the next user, whose dialogs can close', async () => {
  const { page, sessions, wz } = await previewed();
  page.wzCommit();
  // Lets the commit reach its first session before the user changes.
  await wz();
  await otherUser(page);
  await sessions.answer(0, made);
  await settled(page);
  // The late answer belongs to the former user, so the remaining two dates are not asked for and
  // the page is not left busy.
  expect([sessions.asked.length, page.state.wz, page.modalBusy()]).toEqual([1, null, false]);
});
