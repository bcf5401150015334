/*
 * Drives the administrator's staff, settings and role pages against a cloud that can lose an
 * answer, hold a call back or refuse one, and compares the messages on screen with the stored
 * records. Each test has its own cloud and one signed-in administrator, and its steps run on the
 * state left by the steps before them, so they cannot be reordered freely. After a lost answer the
 * store must hold the change once; after a refusal it must hold the old value, and the screen must
 * say so.
 */
import { expect, test } from 'vitest';
import { newcomer } from '../../../host/backend/seed';
import { DAY_MS, vietnamTime } from '../../../src/common/vietnam-time';
import { accessibilityFaults } from '../../support/axe';
import { newCloud, open } from '../../support/cloud';
import { press, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { panelOf, rowOf } from '../../support/portal/people';

test('a teacher is stopped only after a hand-over that was previewed, and the last administrator never', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminStaff' });
  const panel = panelOf(page);
  // The name must match exactly, because Playwright otherwise accepts it as a part of a longer
  // label. The locator looks anew at each use, so this one serves every confirmation in the test.
  const confirm = panel.getByRole('button', { name: 'Xác nhận', exact: true });
  // Taken before anything is handed over. The length is used twice, as the number of classes gv-3
  // still has and later as the number the successor has received.
  const taught = cloud.list('classes').filter(({ staffUids }) => String(staffUids).includes('gv-3'));
  // The successor starts with no classes, so the count in their row after the hand-over must equal
  // the number handed over.
  cloud.set('users/gv-new', {
    uid: 'gv-new',
    role: 'gv',
    name: 'Kiều Lan',
    email: 'lan@quilo.example',
    active: true,
  });
  // Who has taught today is not stopped before tomorrow, and this must hold at any hour.
  const tomorrow = vietnamTime(Date.now() + DAY_MS).date;
  // Gives all of gv-3's sessions up to and including tomorrow to gv-6. Tomorrow is included so
  // that a run that passes midnight still finds no session of gv-3 on the new day. The dates are
  // compared as text.
  for (const { id, staffUid, date } of cloud.list('sessions'))
    if (staffUid === 'gv-3' && String(date) <= tomorrow) cloud.update(`sessions/${id}`, { staffUid: 'gv-6' });

  await rowOf(page, 'gv-3').click();
  await press(panel, 'Ngừng công tác');
  await shown(panel, `Người này còn ${taught.length} lớp đang phụ trách`);
  await shown(panel, 'Chưa ngừng được');
  await panel.getByRole('searchbox').fill('Kiều');
  await panel.getByRole('button', { name: /^Kiều Lan/ }).click();
  await press(panel, 'Xem ảnh hưởng bàn giao');
  await confirm.waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);

  // Choosing someone else after the preview must take the confirmation away, since the preview was
  // for another successor. The search is cleared first so that both names can be clicked. Going
  // back to the previewed person brings the button back without a second preview.
  await panel.getByRole('searchbox').fill('');
  await panel.getByRole('button', { name: /^Vũ Hải Yến/ }).click();
  await confirm.waitFor({ state: 'detached' });
  await panel.getByRole('button', { name: /^Kiều Lan/ }).click();
  await confirm.click();
  await shown(panel, 'Đã bàn giao cho Kiều Lan và ngừng công tác Trần Quốc Việt.');
  await shown(panel, 'Chưa phụ trách lớp nào.');
  await shown(rowOf(page, 'gv-new'), `${taught.length} lớp`);
  expect(cloud.get('users/gv-3')?.active).toBe(false);

  await press(panel, 'Khôi phục hoạt động');
  await confirm.click();
  await shown(panel, 'Đã khôi phục hoạt động cho Trần Quốc Việt.');

  // The lock is carried out but its answer never arrives, however often the call is made, until
  // stop is called.
  const lost = cloud.lose('call', 'authLock', { times: Infinity });
  await press(panel, 'Khóa đăng nhập');
  await confirm.click();
  // The record is read again and shows that it is done, so nothing is left to confirm.
  await shown(panel, /chưa rõ đã lưu hay chưa/);
  await shown(panel, 'Đăng nhập đang bị khóa');
  await confirm.waitFor({ state: 'detached' });
  lost.stop();
  // One entry in the log shows that the lock was applied, and applied once, although the page
  // could not be told.
  expect(cloud.list('auditLog').filter(({ action }) => action === 'authLock')).toHaveLength(1);
  await press(panel, 'Mở khóa đăng nhập');
  await confirm.click();
  await shown(panel, 'Đã mở khóa đăng nhập cho Trần Quốc Việt.');

  await rowOf(page, 'demo-admin').click();
  await press(panel, 'Ngừng công tác');
  // On the signed-in administrator's own record there is no lock button at this point.
  expect(await panel.getByRole('button', { name: 'Khóa đăng nhập' }).count()).toBe(0);
  await confirm.click();
  // Here the confirmation is offered without a hand-over, and the refusal comes only after the
  // click. The stored record must still be active.
  await panel.getByRole('alert').waitFor();
  expect(cloud.get('users/demo-admin')?.active).toBe(true);
  expect(errors).toEqual([]);
});

test('accounts become teachers, each confirmed by itself, and get a profile', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminStaff', width: 360 });
  const dialog = dialogOf(page);
  // Found anew at each use, so it serves the dialog for adding staff and the one for assigning a
  // role.
  const email = dialog.getByLabel('Email đăng nhập');

  await press(page, 'Thêm nhân sự');
  await email.fill('ai-do@quilo.example');
  await shown(dialog, 'Chưa có tài khoản nào dùng email này.');
  // Typed in capitals, the address still finds the learner's account.
  await email.fill('HOC-VIEN-A@quilo.example');
  await press(dialog, 'Chuyển sang Giáo viên');
  await shown(dialog, 'Tài khoản còn ghi danh hoặc liên kết phụ huynh.');
  // The warning for the first account is left unconfirmed and the address changed. The second
  // account has to bring up its own warning; agreement to one is not carried over to the other.
  await email.fill('hoc-vien-b@quilo.example');
  // A refused read of the enrolments must not pass for having none. The first press therefore ends
  // in an error, and the second, whose read is answered, ends in the warning with the role still
  // unchanged.
  cloud.refuse('read', 'enrollments');
  await press(dialog, 'Chuyển sang Giáo viên');
  await shown(dialog, /^Chưa lưu được: /);
  await press(dialog, 'Chuyển sang Giáo viên');
  await shown(dialog, 'Tài khoản còn ghi danh hoặc liên kết phụ huynh.');
  expect(cloud.get('users/demo-hv-b')?.role).toBe('hv');
  await press(dialog, 'Xác nhận đổi vai trò, không rút ghi danh');
  await shown(page.getByRole('main'), 'Đã chuyển Trần Minh Khôi sang vai trò Giáo viên.');
  expect([cloud.get('users/demo-hv-a')?.role, cloud.get('users/demo-hv-b')?.role]).toEqual(['hv', 'gv']);

  await press(page, 'Cấp vai trò tài khoản mới');
  await email.fill(newcomer.email);
  await dialog.getByLabel('Họ tên hiển thị').fill('An Nhiên');
  // Holds the call back so that the dialog can be closed while the save is under way. Waiting for
  // reached makes sure that the call has been sent before the cancelling begins.
  const slow = cloud.delay('call', 'adminAssignRole');
  await press(dialog, 'Cấp vai trò');
  await slow.reached;
  await press(dialog, 'Hủy');
  await press(dialog, 'Đóng và bỏ');
  // The dialog must be gone before the call is let through. Otherwise the message could arrive
  // while it is still open, and the case of a result with no dialog left would not be tried.
  await dialog.waitFor({ state: 'detached' });
  slow.stop();
  await shown(page.getByRole('main'), `Đã cấp vai trò Giáo viên cho ${newcomer.email}.`);
  await rowOf(page, newcomer.uid).waitFor();

  const profiles = page.locator('#oe-staff-profiles');
  await profiles.getByLabel('Tên hoặc mã nhân sự').fill('An Nhiên');
  await page.keyboard.press('Enter');
  const row = profiles.getByRole('listitem').filter({ hasText: 'An Nhiên' });
  await press(row, 'Hồ sơ');
  await dialog.getByLabel('Mã nhân sự').fill('GV-77');
  await dialog.getByLabel(/^P02/).check();
  await press(dialog, 'Thêm khoảng');
  await press(dialog, 'Lưu hồ sơ');
  await shown(dialog, 'Khoảng 1: chọn ít nhất một thứ.');
  // Sunday is ticked before Monday, yet the profile stores [1, 7] and the row reads T2, CN: the
  // days are put in weekday order, with Monday as 1 and Sunday as 7.
  await dialog.getByLabel('CN', { exact: true }).check();
  await dialog.getByLabel('T2', { exact: true }).check();
  await dialog.getByLabel('Từ giờ').fill('17:30');
  await dialog.getByLabel('Đến giờ').fill('21:00');
  expect(await accessibilityFaults(page, '#oe-modal')).toEqual([]);
  await press(dialog, 'Lưu hồ sơ');
  await shown(row, 'Nhận lớp: T2, CN 17:30–21:00');
  expect(cloud.get(`staffProfiles/${newcomer.uid}`)).toMatchObject({
    programs: ['P02'],
    availability: [{ days: [1, 7] }],
  });

  // Typed, and not asked for: it counts from the next visit on.
  await profiles.getByLabel('Tên hoặc mã nhân sự').fill('');
  await open(page, 'adminHome');
  await open(page, 'adminStaff');
  // A second entry exists only if the list is no longer narrowed to the one name searched for
  // above.
  await profiles.getByRole('listitem').nth(1).waitFor();

  await rowOf(page, newcomer.uid).click();
  await panelOf(page).waitFor();
  await page.keyboard.press('Escape');
  await panelOf(page).waitFor({ state: 'detached' });
  // Closing with Escape has to return the focus to the row that opened the panel, recognised by
  // its data-row value.
  expect(await page.evaluate(() => document.activeElement?.getAttribute('data-row'))).toBe(newcomer.uid);
  expect(errors).toEqual([]);
});

test('a room is added once and a campus stopped with its uses in view; roles change or snap back', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminSettings' });
  const dialog = dialogOf(page);

  await page.getByRole('tab', { name: 'Phòng' }).click();
  await press(page, 'Thêm phòng');
  await dialog.getByLabel('Cơ sở', { exact: true }).selectOption({ index: 1 });
  await dialog.getByLabel('Mã', { exact: true }).fill('P909');
  await dialog.getByLabel('Tên', { exact: true }).fill('Phòng Cầu Vồng');
  await dialog.getByLabel(/^Sức chứa/).fill('1.5');
  await press(dialog, 'Thêm phòng');
  await shown(dialog, 'Sức chứa là số nguyên dương');
  await dialog.getByLabel(/^Sức chứa/).fill('14');
  // The room may already be stored when the page reports that it cannot tell. Pressing again with
  // the same form must then end in success with a single P909, neither refused as a duplicate nor
  // added twice.
  const lost = cloud.lose('call', 'catalogSave', { times: Infinity });
  await press(dialog, 'Thêm phòng');
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  lost.stop();
  await press(dialog, 'Thêm phòng');
  await shown(page, 'Đã thêm phòng Phòng Cầu Vồng.');
  await shown(page, 'Phòng Cầu Vồng · mã P909');
  expect(cloud.list('rooms').filter(({ code }) => code === 'P909')).toHaveLength(1);

  await page.getByRole('tab', { name: 'Cơ sở' }).click();
  await page.getByRole('button', { name: 'Ngừng dùng' }).first().click();
  const sessions = dialog.getByText(/ · lớp /);
  await sessions.first().waitFor();
  const first = await sessions.count();
  await press(dialog, 'Tải thêm buổi');
  // Positions count from zero, so this waits for the first line beyond those already shown: with
  // 20 lines before, it is the 21st.
  await sessions.nth(first).waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  await press(dialog, 'Ngừng dùng');
  await shown(page, /^Đã ngừng dùng .+\. Lịch và lớp không tự đổi\.$/);
  await page.getByRole('button', { name: 'Khôi phục' }).waitFor();

  await open(page, 'adminRoles');
  const users = page.locator('#oe-role-users');
  await users.getByRole('searchbox').fill('hoc-vien-a@quilo.example');
  const role = users.getByLabel('Vai trò của Trần Hà Anh');
  // Moving through the choices with an arrow key must not settle on a role. Escape puts the old
  // value back.
  await role.press('ArrowUp');
  await page.keyboard.press('Escape');
  expect(await role.inputValue()).toBe('hv');
  // No refusal was arranged here: the server itself turns this change down, and the selector has
  // to go back to the stored role.
  await role.selectOption('admin');
  await shown(users, 'Máy chủ từ chối đổi vai trò.');
  expect(await role.inputValue()).toBe('hv');
  await role.selectOption('ph');
  await shown(users, 'Đã đổi vai trò của Trần Hà Anh thành Phụ huynh.');
  await shown(users, /^Phụ huynh · /);
  // Now the write itself fails. The selector must return to ph, the role saved last, and not to
  // the hv it had when the page was opened.
  cloud.refuse('write', 'users');
  await role.selectOption('hv');
  await shown(users, 'Máy chủ từ chối đổi vai trò.');
  expect(await role.inputValue()).toBe('ph');
  expect(await accessibilityFaults(page)).toEqual([]);
  expect(errors).toEqual([]);
});
