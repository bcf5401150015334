/** A button beside a row is pressed for what the row says. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays, todayVn } from '../../../src/rules/schedule';
import { newCloud, open } from '../../support/cloud';
import { press, shown } from '../../support/page';
import { chooseClass, dialogOf, pick } from '../../support/portal';
import { panelOf, rowOf } from '../../support/portal/people';

interface Button {
  readonly record: string;
  /** What the row says, where the demo has it otherwise. */
  readonly first?: object;
  readonly open: (page: Page) => Promise<unknown>;
  readonly theirs: object;
  readonly press: (page: Page) => Promise<unknown>;
  readonly told: string;
  /** What a second press stores; without it the row no longer offers the button. */
  readonly stored?: object;
}

const users = (page: Page) => page.locator('#oe-role-users');
const link = (page: Page) =>
  page.getByRole('listitem').filter({ hasText: 'Phạm Văn Thành → Phạm Ngọc Linh' });

/** At an hour at which the demo centre has no session. */
const early = { startMin: 360, endMin: 420, status: 'scheduled' };
const lesson = { ...early, classId: 'A3-90', date: addDays(todayVn(), 7) };

const buttons: Record<string, Button> = {
  'the role of an account': {
    record: 'users/demo-hv-a',
    async open(page) {
      await open(page, 'adminRoles');
      await users(page).getByRole('searchbox').fill('hoc-vien-a@quilo.example');
      await users(page).getByLabel('Vai trò của Trần Hà Anh').waitFor();
    },
    theirs: { name: 'Trần Hà My' },
    press: (page) =>
      users(page)
        .getByLabel(/^Vai trò của/)
        .first()
        .selectOption('ph'),
    told: 'Họ tên: “Trần Hà My”',
    stored: { role: 'ph' },
  },
  'a family link': {
    record: 'familyLinks/ph-01_hv-02',
    first: { parentUid: 'ph-01', studentUid: 'hv-02', status: 'pending' },
    async open(page) {
      await open(page, 'adminRoles');
      await link(page).waitFor();
    },
    theirs: { status: 'ended' },
    press: (page) => press(link(page), 'Khôi phục'),
    told: 'Liên kết: “Đã thu hồi',
    stored: { status: 'active' },
  },
  'a teacher’s sign-in': {
    record: 'users/gv-3',
    async open(page) {
      await open(page, 'adminStaff');
      await rowOf(page, 'gv-3').click();
      await press(panelOf(page), 'Khóa đăng nhập');
    },
    theirs: { active: false },
    press: (page) => press(panelOf(page), 'Xác nhận'),
    told: 'Trạng thái: “Ngừng hoạt động”',
    stored: { authDisabled: true },
  },
  'the hand-over of a teacher who stops': {
    record: 'sessions/early',
    first: { ...lesson, staffUid: '' },
    async open(page) {
      await open(page, 'adminStaff');
      await rowOf(page, 'gv-2').click();
      await press(panelOf(page), 'Ngừng công tác');
      await pick(page, 'oe-stop-to', 'Hoàng Tuấn Anh');
      await press(panelOf(page), 'Xem ảnh hưởng bàn giao');
      await shown(panelOf(page), /^Xác nhận$/);
    },
    theirs: { staffUid: 'gv-2' },
    press: (page) => press(panelOf(page), 'Xác nhận'),
    told: 'Ảnh hưởng bàn giao: “1 buổi sẽ chuyển',
    stored: { staffUid: 'gv-5' },
  },
  'the teacher of a class': {
    record: 'sessions/early',
    first: { ...lesson, staffUid: 'gv-3' },
    async open(page) {
      await open(page, 'adminClasses');
      await page.locator('#oe-class-edit-A3-90').click();
      await press(dialogOf(page), 'Đổi / thêm giáo viên…');
      await pick(page, 'oe-sc-to', 'Hoàng Tuấn Anh');
      await press(dialogOf(page), 'Xem ảnh hưởng');
      await shown(dialogOf(page), '1 buổi sẽ chuyển');
    },
    theirs: { date: addDays(lesson.date, 1) },
    press: (page) => press(dialogOf(page), 'Xác nhận thay đổi'),
    told: 'Ảnh hưởng: “1 buổi sẽ chuyển',
    stored: { staffUid: 'gv-5' },
  },
  'an account that becomes a teacher’s': {
    record: 'users/new',
    first: { uid: 'new', role: 'hv', name: 'Kiều Lan', email: 'lan@quilo.example' },
    async open(page) {
      await open(page, 'adminStaff');
      await press(page, 'Thêm nhân sự');
      await page.locator('#oe-staff-email').fill('lan@quilo.example');
      await shown(dialogOf(page), 'Kiều Lan');
    },
    theirs: { name: 'Kiều My' },
    press: (page) => press(dialogOf(page), 'Chuyển sang Giáo viên'),
    told: 'Họ tên: “Kiều My”',
    stored: { role: 'gv' },
  },
  'a learner’s record': {
    record: 'people/cm-hv-001',
    first: { name: 'Bùi Tuệ Lâm', phone: '0900000111' },
    async open(page) {
      await open(page, 'adminPeople');
      await rowOf(page, 'p:cm-hv-001').click();
    },
    theirs: { phone: '0900000222' },
    press: (page) => press(panelOf(page), 'Lưu trữ'),
    told: 'Điện thoại: “0900000222”',
    stored: { archived: true },
  },
  'a campus': {
    record: 'campuses/cs-cg',
    async open(page) {
      await open(page, 'adminSettings');
      await press(page.getByRole('listitem').filter({ hasText: 'Cơ sở Cầu Giấy' }), 'Ngừng dùng');
    },
    theirs: { name: 'Cơ sở Sông Hồng' },
    press: (page) => press(dialogOf(page), 'Ngừng dùng'),
    told: 'Tên: “Cơ sở Sông Hồng”',
    stored: { status: 'inactive' },
  },
  'a learner’s place in a class': {
    record: 'enrollments/WAY-01_hv-02',
    async open(page) {
      await open(page, 'adminClasses');
      await chooseClass(page, 'WAY-01');
      await press(page.locator('#oe-class-panel'), 'Rút Phạm Ngọc Linh');
    },
    theirs: { status: 'reserved' },
    press: (page) => press(page.locator('#oe-class-panel'), 'Xác nhận rút'),
    told: 'Ghi danh: “Bảo lưu”',
  },
};

test('what a colleague has changed in the row is told before the button writes', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  for (const button of Object.values(buttons)) {
    const { record, first, theirs, told, stored } = button;
    if (first) cloud.set(record, { ...cloud.get(record), ...first });
    // Nothing of the last button is being read any more.
    await page.reload();
    await button.open(page);
    cloud.update(record, theirs);
    const now = cloud.get(record);
    await button.press(page);
    await shown(page, told);
    expect(cloud.get(record)).toEqual(now);
    if (!stored) continue;
    await button.press(page);
    await expect.poll(() => cloud.get(record)).toMatchObject(stored);
  }
});
