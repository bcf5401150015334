/*
 * Drives the administrator's people, class, role and staff pages, with a parent's own page beside
 * them in the first test, and checks that what is saved on one page decides what another may see.
 * The first three tests start a cloud of their own, sign accounts in to it and compare the screens
 * with its records or its read counts; the last enters the demo from a plain page instead. Steps
 * within a test build on one another: a link is proposed, then approved, and only then revoked or
 * restored. Page errors are gathered along the way and must be empty at the end.
 */
import { expect, test } from 'vitest';
import { centreSeed } from '../../../host/backend/seed';
import { accessibilityFaults } from '../../support/axe';
import { newPage } from '../../support/browser';
import { newCloud, open } from '../../support/cloud';
import { press, shown } from '../../support/page';
import { chooseClass, dialogOf, enterAs, pick } from '../../support/portal';
import { approveLink, choosePerson, panelOf, proposeLink, rowOf } from '../../support/portal/people';

test('a parent sees a child only between approval and revocation', async () => {
  const cloud = await newCloud();
  const [{ page, errors }, parent] = await Promise.all([
    cloud.signIn('demo-admin', { at: 'adminPeople' }),
    cloud.signIn('ph-01', { at: 'phHome' }),
  ]);
  // Asks for the child's record through the parent's own session, so it measures access and not
  // what happens to be drawn. A refused read and an empty answer both give false. If OEAuth is
  // absent the result is undefined, which fails the checks for true and for false alike.
  const parentSees = () =>
    parent.page.evaluate(() => globalThis.OEAuth?.data.userOf('hv-02').then(Boolean, () => false));
  const childPicker = parent.page.locator('#oe-ph-pick-home');
  const child = parent.page.getByRole('option', { name: 'Phạm Ngọc Linh' });
  const panel = panelOf(page);

  await choosePerson(page, 'u:hv-02', 'Phạm Ngọc Linh');
  await shown(panel, 'WAY-01');
  await proposeLink(page, 'u:ph-01', 'Phạm Văn Thành');
  expect(await parentSees()).toBe(false);
  expect(await accessibilityFaults(page)).toEqual([]);
  // The list is opened here and stays open while the administrator approves. The child's option is
  // clicked below without opening it again, so it has to appear in the open list by itself.
  await childPicker.click();
  // Waits until some option is drawn. Without this a count of zero could simply mean that the list
  // was not ready.
  await parent.page.getByRole('option').first().waitFor();
  expect(await child.count()).toBe(0);
  await approveLink(page);
  await child.click();
  await parent.page.getByRole('tab', { name: /^Bài tập/ }).click();
  await shown(parent.page, 'Bài tập của Phạm Ngọc Linh');
  await press(panel, 'Thu hồi');
  await press(dialogOf(page), 'Thu hồi liên kết');
  await shown(panel, 'Đã thu hồi liên kết giữa Phạm Văn Thành và Phạm Ngọc Linh.');
  // The parent's page is not reloaded between the revocation and this notice, so the change has to
  // reach a page that is already showing the child's work.
  await shown(parent.page, /^Trung tâm vừa thay đổi liên kết gia đình\./);
  expect(await parent.page.getByRole('main').innerText()).not.toContain('Ngọc Linh');
  expect(await parentSees()).toBe(false);
  await press(panel, 'Xem lịch sử liên kết đã thu hồi (1)');
  await press(panel, 'Khôi phục');
  await press(dialogOf(page), 'Khôi phục liên kết');
  // Restoring on this page puts the link back to waiting for approval, so the parent still sees
  // nothing.
  await shown(panel, 'Chờ quản trị xác minh và duyệt');
  expect(await parentSees()).toBe(false);

  await open(page, 'adminRoles');
  const link = page
    .locator('#oe-family-links')
    .getByRole('listitem')
    .filter({ hasText: 'Phạm Văn Thành → Phạm Ngọc Linh' });
  // On the roles page the same button puts the link in force at once, with no approval in between.
  // The revoke button is awaited first, since only then has the change been made that the parent's
  // read depends on.
  await press(link, 'Khôi phục');
  await link.getByRole('button', { name: 'Thu hồi' }).waitFor();
  expect(await parentSees()).toBe(true);
  // The learner is not among the first 25, who come unasked.
  await page.getByLabel('Chọn phụ huynh').selectOption('ph-04');
  await page.getByLabel('Tìm học viên').fill('Vũ Hoàng Sơn');
  await page.getByLabel('Chọn học viên').selectOption('hv-57');
  await press(page, 'Tạo liên kết');
  await shown(page, 'Vũ Đình Nam → Vũ Hoàng Sơn');

  // A grandfather without an account: the learner's side stands only in the link's id.
  await open(page, 'adminPeople');
  await choosePerson(page, 'u:hv-03', 'Lê Quang Dũng');
  await proposeLink(page, 'p:cm-ph-003', 'Kiều Công Thành');
  // The reload drops whatever the page held in memory, so the proposal that is approved next must
  // come from the stored link.
  await page.reload();
  await open(page, 'adminPeople');
  await choosePerson(page, 'u:hv-03', 'Lê Quang Dũng');
  await approveLink(page);
  await shown(panel, 'chỉ là liên hệ');
  expect([...errors, ...parent.errors]).toEqual([]);
});

test('hundreds of people come a page at a time, and a search finds who is not loaded', async () => {
  const cloud = await newCloud(centreSeed({ times: 10 }));
  const contact = { kind: 'contact', parentUid: '', studentUid: '', studentPersonId: '', status: 'active' };
  // Adds a hundred links between people without accounts; number 7, for instance, is
  // pl_pph-7__uhv-x7 with the parent ph-7. Because there are this many, the bound of fewer than
  // 100 links read, checked below, shows that the page does not fetch them all.
  for (let number = 1; number <= 100; number++)
    cloud.set(`familyLinks/pl_pph-${number}__uhv-x${number}`, { ...contact, parentPersonId: `ph-${number}` });
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminPeople' });
  // Takes the number out of the sentence on the page. While the sentence is missing the result is
  // NaN, which fails the comparison, so the poll below keeps trying until the text is back.
  const loaded = async () =>
    Number(/trong (\d+) hồ sơ đã tải/.exec(await page.getByRole('main').innerText())?.[1]);
  await shown(page, /hồ sơ đã tải\./);
  const first = await loaded();
  // Must be measured before more records are asked for, as the count covers the opening of the
  // page alone.
  expect(cloud.recordsRead('users')).toBeLessThan(200);
  await press(page, 'Tải thêm hồ sơ từ máy chủ');
  await expect.poll(loaded).toBeGreaterThanOrEqual(first + 50);
  // Loading and showing are separate: at least fifty more records are in memory, yet the table
  // still draws 25 rows.
  expect(await page.locator('[data-row]').count()).toBe(25);
  expect(cloud.recordsRead('familyLinks')).toBeLessThan(100);
  await choosePerson(page, 'u:hv-57', 'Vũ Hoàng Sơn');
  await shown(panelOf(page), 'B5-02');
  expect(errors).toEqual([]);
});

test('a learner without an account is enrolled, and not entered twice, however many stand before them', async () => {
  const cloud = await newCloud();
  // The page reads the first fifty records.
  cloud.set('people/cm-last', { kind: 'hv', name: 'Xa Yến Vy', nameNoMark: 'xa yen vy', archived: false });
  const [{ page, errors }, classes] = await Promise.all([
    cloud.signIn('demo-admin', { at: 'adminPeople' }),
    cloud.signIn('demo-admin', { at: 'adminClasses' }),
  ]);
  await press(page, 'Thêm học viên');
  await dialogOf(page).getByLabel('Họ tên').fill('Xa Yến Vy');
  await press(dialogOf(page), 'Lưu hồ sơ');
  // The record is found although it lies beyond what the page has read, and the dialog shows it
  // instead of saving a second one.
  await shown(dialogOf(page), 'Xa Yến Vy · cm-last');

  await chooseClass(classes.page, 'THRE-02');
  await press(classes.page.locator('#oe-class-panel'), 'Ghi danh');
  await pick(classes.page, 'oe-enroll-student', 'Xa Yến Vy');
  await shown(dialogOf(classes.page), 'Đã chọn: Xa Yến Vy · cm-last');
  expect([
    [...errors, ...classes.errors],
    cloud.list('people').filter(({ name }) => name === 'Xa Yến Vy').length,
  ]).toEqual([[], 1]);
});

test('in the demo a record is made, renamed and archived, and what only a server does is refused in place', async () => {
  const { page, errors } = await newPage();
  await enterAs(page, 'Quản trị');
  await page.setViewportSize({ width: 768, height: 900 });
  await page.locator('#oe-staff-nav-btn').click();
  await page.locator('#oe-staff-drawer').getByText('Học viên & phụ huynh').click();
  const [dialog, panel] = [dialogOf(page), panelOf(page)];
  const name = dialog.getByLabel('Họ tên');

  await shown(page, /hồ sơ đã tải\./);
  await press(page, 'Thêm học viên');
  await press(dialog, 'Lưu hồ sơ');
  await shown(dialog, 'Nhập họ tên trước khi lưu.');
  await name.fill('bui tue lam');
  await press(dialog, 'Lưu hồ sơ');
  // The name was typed without marks or capitals and still finds the existing learner.
  await shown(dialog, 'Bùi Tuệ Lâm · cm-hv-001');
  await name.fill('Ngô Gia Khánh');
  await press(dialog, 'Lưu hồ sơ');
  await shown(dialog, 'Ngô Gia Khánh · cm-hv-002');
  expect(await accessibilityFaults(page, '#oe-modal')).toEqual([]);
  // A namesake holds up only the first press. Pressed again with the name unchanged, the button
  // saves the new record; changing the name in between, as above, starts the check anew.
  await press(dialog, 'Lưu hồ sơ');
  await shown(panel, /^Đã lưu hồ sơ Ngô Gia Khánh · .+\.$/);
  expect(await page.locator('[data-row]').count()).toBe(2);

  await press(panel, 'Sửa hồ sơ');
  await dialog.getByLabel('Điện thoại').fill('0900 000 111');
  await press(dialog, 'Lưu thay đổi');
  // The number was typed in groups, 0900 000 111, and is kept without the spaces.
  await shown(panel, '0900000111');
  await press(panel, 'Lưu trữ');
  await shown(panel, 'Đã lưu trữ hồ sơ.');
  // The archived record leaves the list, which goes from two rows to one.
  expect(await page.locator('[data-row]').count()).toBe(1);
  await press(panel, 'Khôi phục');
  await shown(panel, 'Đã khôi phục hồ sơ.');
  await proposeLink(page, 'u:ph-02', 'Lý Đức Toàn');
  await approveLink(page);
  await press(panel, 'Ghép tài khoản đăng nhập');
  // The refusal has to appear inside the open panel, which the next step then closes in the usual
  // way.
  await panel.getByRole('alert').waitFor();
  await press(panel, 'Đóng hồ sơ');

  await page.locator('#oe-staff-nav-btn').click();
  await page.locator('#oe-staff-drawer').getByText('Nhân sự').click();
  await rowOf(page, 'gv-1').click();
  await press(panel, 'Khóa đăng nhập');
  await press(panel, 'Xác nhận');
  await shown(panel, /^Chưa khóa được: /);
  expect(errors).toEqual([]);
});
