/** A class from its opening to its hand-over, once by keyboard alone and once by mouse over a bad line. */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { type Cloud, newCloud } from '../../support/cloud';
import { type Hand, keyboardOf, mouseOf } from '../../support/hands';
import { button, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';

const CODE = 'WAY-12';
const monday = addDays(startOfWeek(todayVn()), 7);
const day = (after: number) => addDays(monday, after);

interface Office {
  readonly cloud: Cloud;
  readonly page: Page;
  readonly dialog: Locator;
  readonly hand: Hand;
  /** Presses a button that calls this function. On a bad line it is pressed twice, loses its answer and is retried. */
  readonly confirm: (target: Locator, call: string, failure: string, retry?: Locator) => Promise<void>;
}

async function openWithWizard({ page, dialog, hand, confirm }: Office): Promise<void> {
  const next = button(dialog, 'Tiếp ›');
  await hand.press(button(page, 'Tạo lớp theo bước'));
  await hand.type(dialog.getByLabel('Mã lớp'), CODE);
  await hand.type(dialog.getByLabel('Sức chứa'), '12');
  await hand.choose(dialog.getByLabel('Chương trình'), 'P16');
  await hand.press(next);
  await hand.choose(dialog.getByLabel('Giáo viên', { exact: true }), 'gv-2');
  await hand.press(button(dialog, /Phòng 301/));
  await hand.press(next);
  await hand.choose(dialog.getByLabel('Cách xếp lịch'), 'series');
  await hand.press(button(dialog, 'T2'));
  const series = { 'Từ ngày': monday, 'Số buổi': '5', 'Giờ bắt đầu': '06:00', 'Giờ kết thúc': '07:00' };
  for (const [label, value] of Object.entries(series)) await hand.type(dialog.getByLabel(label), value);
  await hand.press(button(dialog, 'Xem trước lịch'));
  await shown(dialog, /^5 buổi sẽ tạo/);
  await hand.press(next);
  const retry = button(dialog, 'Thử lại phần chưa xong');
  await confirm(button(dialog, 'Xác nhận tạo lớp'), 'sessionCreate', 'CHƯA hoàn tất', retry);
  await shown(dialog, `Đã tạo lớp ${CODE} và mọi phần đã chọn.`);
  await hand.press(button(dialog, 'Mở hồ sơ lớp'));
}

async function enrolTen({ cloud, page, dialog, hand, confirm }: Office): Promise<void> {
  await hand.turnTo(page.getByRole('tab', { name: 'Học viên' }));
  await hand.press(button(page, 'Ghi danh nhiều…'));
  await hand.type(page.locator('#oe-bulk-search'), 'Tr');
  for (let count = 1; count <= 10; count++) {
    await hand.press(button(dialog, /^\+ /).first());
    await shown(dialog, `Đã chọn: ${count}`);
  }
  await hand.press(button(dialog, 'Kiểm tra'));
  const retry = button(dialog, 'Thử lại các dòng lỗi');
  await confirm(button(dialog, 'Ghi danh các dòng đã chọn'), 'enrollStudent', 'Đã ghi 8 · lỗi 1', retry);
  await shown(dialog, 'Đã ghi 9 · lỗi 0');
  await hand.press(button(dialog, 'Hủy'));

  // The tenth was left out for a clash, which is now confirmed for him alone.
  const name = String(cloud.get('users/demo-hv-b')?.name);
  await hand.press(button(page, 'Ghi danh học viên'));
  await hand.type(page.locator('#oe-enroll-student-search'), name);
  await hand.press(button(dialog, new RegExp(`^${name}`)));
  await hand.press(button(dialog, 'Ghi danh'));
  await shown(dialog, `(lớp ${CODE}) trùng lớp KA-90`);
  await hand.press(button(dialog, 'Vẫn tiếp tục'));
  await shown(page, '10 học viên đang học');
}

async function cancelAndMakeUp({ page, dialog, hand, confirm }: Office): Promise<void> {
  await hand.turnTo(page.getByRole('tab', { name: 'Lịch', exact: true }));
  await hand.press(button(page, 'Tuần sau ›'));
  await hand.press(button(page, /^Thứ hai.+Theo lịch/));
  await hand.press(button(dialog, 'Hủy buổi'));
  await hand.type(dialog.getByLabel('Lý do hủy'), 'Mất điện');
  await confirm(button(dialog, 'Hủy buổi này'), 'sessionCancel', 'Mất kết nối');
  await hand.press(button(page, /^Thứ hai.+chưa bù/));
  await hand.press(button(dialog, 'Tạo buổi bù…'));
  await shown(dialog, 'đã gắn nội dung buổi 1');
  await hand.type(dialog.getByLabel('Ngày bù'), day(2));
  await confirm(button(dialog, 'Tạo buổi bù'), 'sessionMakeup', 'Mất kết nối');
  await button(page, /^Thứ tư/).waitFor();
}

async function moveMonth({ page, dialog, hand, confirm }: Office): Promise<void> {
  await hand.press(button(page, 'Dời nhiều buổi'));
  await hand.type(dialog.getByLabel('Từ ngày'), day(7));
  await hand.press(button(dialog, 'Tải buổi'));
  await dialog.getByRole('checkbox').first().waitFor();
  await hand.press(button(dialog, 'Chọn mọi buổi được phép'));
  await hand.type(dialog.getByLabel('Dịch ngày'), '7');
  await hand.press(button(dialog, 'Xem trước'));
  const retry = button(dialog, 'Thử lại dòng lỗi / chưa làm');
  await confirm(button(dialog, 'Xác nhận dời 4 buổi'), 'sessionMove', 'lô CHƯA hoàn tất', retry);
  await shown(dialog, 'Tất cả buổi đã chọn đã dời.');
  await hand.press(button(dialog, 'Hủy'));
}

async function handOver({ page, dialog, hand, confirm }: Office): Promise<void> {
  await hand.turnTo(page.getByRole('tab', { name: 'Giáo viên' }));
  await hand.press(button(page, 'Đổi / thêm giáo viên…'));
  await hand.type(dialog.getByLabel('Ngày hiệu lực'), day(7));
  await hand.type(page.locator('#oe-sc-to-search'), 'Vũ Hải Yến');
  await hand.press(button(dialog, /^Vũ Hải Yến/));
  await hand.press(button(dialog, 'Xem ảnh hưởng'));
  await shown(dialog, '4 buổi sẽ chuyển.');
  await confirm(button(dialog, 'Xác nhận thay đổi'), 'classReassignStaff', 'Mất kết nối');
  await shown(dialog, 'Đã ghi: 4 buổi chuyển');
}

/** Answers what is stored of the class in the end, without what differs from run to run: ids and times of writing. */
async function term(handOf: (page: Page) => Hand, line: 'good' | 'bad') {
  const cloud = await newCloud();
  // At six in the morning the demo centre has no session, so only this one is in a learner's way.
  const early = { date: monday, startMin: 360, endMin: 420, slot: '06:00–07:00', status: 'scheduled' };
  cloud.set('sessions/early', {
    ...early,
    classId: 'KA-90',
    roomId: 'cg-202',
    room: 'Phòng 202',
    staffUid: '',
  });
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  const [dialog, hand] = [dialogOf(page), handOf(page)];
  const confirm: Office['confirm'] = async (target, call, failure, retry = target) => {
    if (line === 'good') return hand.press(target);
    cloud.lose('call', call);
    await target.dblclick();
    await shown(dialog, failure);
    await retry.dblclick();
  };
  for (const step of [openWithWizard, enrolTen, cancelAndMakeUp, moveMonth, handOver])
    await step({ cloud, page, dialog, hand, confirm });
  expect(errors).toEqual([]);

  const lines = (collection: string, names: readonly string[]) =>
    cloud
      .list(collection)
      .filter(({ classId, code }) => (classId ?? code) === CODE)
      .map((row) => names.flatMap((name) => row[name] ?? []).join(' '))
      .sort();
  return {
    classes: lines('classes', ['status', 'capacity', 'roomId', 'staffUids']),
    enrolments: lines('enrollments', ['id', 'status']),
    sessions: lines('sessions', ['date', 'slot', 'contentSessionNo', 'staffUid', 'roomId']),
    logged: cloud.list('auditLog').length,
  };
}

test('a term’s office work leaves the same records by keyboard as with lost answers and doubled clicks', async () => {
  const records = await term(keyboardOf, 'good');
  const session = (after: number, no: number, teacher: string) =>
    `${day(after)} 06:00–07:00 ${no} ${teacher} cg-301`;
  expect(records.sessions).toEqual([
    session(0, 1, 'gv-2'),
    session(2, 1, 'gv-2'),
    ...[2, 3, 4, 5].map((no) => session(7 * no, no, 'gv-4')),
  ]);
  expect(records.enrolments).toHaveLength(10);
  expect(await term(mouseOf, 'bad')).toEqual(records);
});
