/*
 * Runs the clash dialog on a page made by the office fixture, with refusals built by hand and with
 * server answers that the test releases one at a time. A refused write goes in through askClash;
 * what comes out is read from page.state.clashAsk, from the bindings and from the calls to retry.
 * The last test goes through runEnroll instead and looks at the notice that the write leaves. The
 * settled calls let pending work finish before the state is read.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import { loadScripts } from '../../../../test/fixtures/globals';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import type { EnrollAnswer, EnrollPreview } from '../../../provider/contract';
import { bindings } from './clash';

beforeAll(() => loadScripts('student-clash-ops'));

const clash = {
  date: '2027-04-21',
  slot: '18:00–19:30',
  classId: 'A1',
  otherClassId: 'B2',
  otherSlot: '18:30–20:00',
};
const refusal = (details: object) =>
  Object.assign(new Error('FirebaseError: Trùng lịch.'), { details: { clash: true, ...details } });

test('of a session’s many warnings forty show; another error is no warning', async () => {
  const page = await office({});
  // 44 clashes and one room line make 45 lines, so 40 are shown and 5 are left for `more`.
  const rows = [{ name: 'An', conflicts: Array(44).fill(clash) }];
  expect(page.askClash(new Error('Lớp đã đủ chỗ.'), vi.fn())).toBe(false);
  expect(page.askClash(refusal({ kind: 'session', rows, roomReview: ['Phòng 1'] }), vi.fn())).toBe(true);
  await settled(page);
  const { lead, lines, more } = bindings(page).clash ?? expect.unreachable();
  expect([lead, lines.length, more]).toEqual(['Trùng lịch.', 40, 5]);
  expect(lines[0]).toBe('An: 21/04/2027 18:00–19:30 (lớp A1) trùng lớp B2 18:30–20:00');
});

test('a check that fails is never clean; one that ends clean needs no key', async () => {
  const server = heldAnswers<string, EnrollPreview>();
  const page = await office({ enrollPreview: server.ask });
  const retry = vi.fn();
  const unfinished = { kind: 'enroll', name: 'An', ack: 'k1', complete: false, checkedTo: '2027-05-01' };
  // One conflict is listed out of a total of 10, hence the closing line about 9 more.
  page.askClash(refusal({ ...unfinished, conflicts: [clash], total: 10 }), retry);
  await settled(page);
  expect(page.state.clashAsk?.lines.at(-1)).toBe('… và 9 buổi khác.');

  page.clashContinue();
  // The refusal leaves `cont` in place, which is why clashContinue can ask a second time below.
  await server.refuse(0, 'Hết giờ.');
  await settled(page);
  expect(page.state.clashAsk?.scope).toMatch(
    /CHƯA kiểm đủ.+Kiểm tiếp lỗi \(chưa phải “không trùng”\): Hết giờ\.$/,
  );
  page.clashContinue();
  await server.answer(1, {
    classId: 'A1',
    capacity: 5,
    rows: [{ key: 'an', label: 'An', status: 'ok', complete: true }],
  });
  await settled(page);
  expect(page.state.clashAsk).toMatchObject({
    lead: 'Đã kiểm hết lịch: không trùng.',
    lines: [],
    cont: null,
  });
  // The row brought neither `ack` nor `clashKey`, so retry gets an empty key.
  page.clashGo();
  expect(retry.mock.calls).toEqual([['']]);
});

test('an enrolment’s answer does not speak for a class that was chosen meanwhile', async () => {
  const server = heldAnswers<string, EnrollAnswer>();
  const page = await office({ enrollStudent: server.ask }, { classEditCode: 'A1' });
  page.runEnroll('A1', 'an');
  // The class changes while the write is still out, so its outcome for A1 must not show beside B2.
  page.setState({ classEditCode: 'B2' });
  await settled(page);
  await server.answer(0, {});
  await settled(page);
  expect([page.state.enrollNotice, page.loadPortalData.mock.calls.length]).toEqual([null, 1]);
});
