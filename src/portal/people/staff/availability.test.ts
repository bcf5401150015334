import { setImmediate } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import { portalPage, signIn } from '../../../../test/fixtures/portal-page';
import * as OECatalog from '../../../rules/places';

Object.assign(globalThis, { OECatalog });

const mondays = { from: '', to: '2027-01-11', days: [1], startMin: 0, endMin: 600 };
const outside =
  'ngoài khoảng nhận lớp đã khai báo (T2 00:00–10:00 (… → 2027-01-11)) — chỉ cảnh báo, học vụ quyết định.';

const getStaffProfile = vi.fn(async (uid: string) => {
  if (uid === 'unread') throw new Error('unavailable');
  return uid === 'declared'
    ? { staffCode: 'GV01', availability: [mondays] }
    : { uid, name: 'Chỉ là tài khoản' };
});

test.each([
  ['declared', ['2027-01-04'], '00:00', ''],
  ['declared', ['2027-01-18'], '08:00', `Buổi này ${outside}`],
  ['declared', ['2027-01-04', '2027-01-05', '2027-01-11'], '08:00', `1/3 ngày ${outside}`],
  ['account', ['2027-01-04'], '08:00', 'Giáo viên chưa khai báo khoảng nhận lớp.'],
  [
    'unread',
    ['2027-01-04'],
    '08:00',
    'Chưa đọc được hồ sơ nhân sự — chưa biết khoảng nhận lớp (không phải “trong khoảng”).',
  ],
])('%s on %j from %s', async (uid, dates, start, note) => {
  getStaffProfile.mockClear();
  signIn({ uid: 'admin', role: 'admin' }, { getStaffProfile });
  const page = await portalPage();
  expect(page.availNote(uid, dates, start, '')).toBe('');
  expect(page.availNote(uid, dates, start, '09:30')).toBe('Đang đọc khoảng nhận lớp của giáo viên…');
  await setImmediate();
  expect(page.availNote(uid, dates, start, '09:30')).toBe(note);
  expect(getStaffProfile).toHaveBeenCalledOnce();
});
