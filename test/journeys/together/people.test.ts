/*
 * Drives the people, staff and class pages in a browser while the test changes the same records
 * directly in the cloud behind them. Each test starts a cloud of its own, so no record carries
 * over to the next. Two describe one edit and hand it to expectStoredAsShown, one does the same
 * with expectOneRecord, and the last walks through its steps itself. That last one compares the
 * page's message with the stored status after each change that got its answer.
 */
import { expect, test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { button, press, shown } from '../../support/page';
import { chooseClass, dialogOf, pick } from '../../support/portal';
import { expectOneRecord } from '../../support/portal/lost-answer';
import { choosePerson, panelOf } from '../../support/portal/people';
import { expectStoredAsShown } from '../../support/portal/together';

/**
 * With an endless count only stop() ends the loss. A finite one could run out while the page
 * repeats its call, and the answer would then get through.
 */
const always = { times: Number.POSITIVE_INFINITY };

test("two administrators change one learner's record", async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  const name = String(cloud.get('people/cm-hv-001')?.name);
  await expectStoredAsShown(cloud, page, {
    async open() {
      await open(page, 'adminPeople');
      await choosePerson(page, 'p:cm-hv-001', name);
      await press(panelOf(page), 'Sửa hồ sơ');
    },
    record: 'people/cm-hv-001',
    theirs: { phone: '0900000111' },
    field: 'oe-people-name',
    mine: ['Bùi Tuệ Lâm Anh', { name: 'Bùi Tuệ Lâm Anh' }],
    clash: [{ name: 'Bùi Tuệ Linh' }, 'Họ tên: “Bùi Tuệ Linh”'],
    save: () => press(dialogOf(page), 'Lưu thay đổi'),
  });
});

test('a learner whose answer was lost is renamed, not entered twice', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminPeople' });
  await press(page, 'Thêm học viên');
  // Typed with spaces but stored as 0912000333, which is the form that `made` looks for.
  await page.locator('#oe-people-phone').fill('0912 000 333');
  await expectOneRecord(cloud, page, {
    field: 'oe-people-name',
    typed: ['Đặng Én', 'Đặng Yến'],
    save: () => press(dialogOf(page), 'Lưu hồ sơ'),
    lost: ['call', 'peopleUpsert'],
    // The record is found by its phone, because the name is what changes between the two attempts.
    // A second record would add a second name to this list.
    made: () => cloud.list('people').flatMap(({ phone, name }) => (phone === '0912000333' ? [name] : [])),
  });
});

test('two administrators change one staff profile', async () => {
  const cloud = await newCloud();
  const evening = { from: '', to: '', days: [1, 3], startMin: 1080, endMin: 1260 };
  const profile = {
    staffCode: 'GV-3',
    title: 'Giáo viên',
    programs: ['P02'],
    availability: [evening],
    note: '',
  };
  cloud.set('staffProfiles/gv-3', { ...profile, codeKey: 'gv3', titleKey: 'giao vien' });
  const { page } = await cloud.signIn('demo-admin');
  const profiles = page.locator('#oe-staff-profiles');
  // The colleague's other change is nested: the evening ends at 1200 instead of 1260 minutes, so
  // at 20:00 instead of 21:00. Only the title is written by both.
  await expectStoredAsShown(cloud, page, {
    async open() {
      await open(page, 'adminStaff');
      await profiles.getByLabel('Tên hoặc mã nhân sự').fill('Trần Quốc Việt');
      await page.keyboard.press('Enter');
      await press(profiles.getByRole('listitem').filter({ hasText: 'Mã GV-3' }), 'Hồ sơ');
    },
    record: 'staffProfiles/gv-3',
    theirs: { programs: ['P02', 'P04'], availability: [{ ...evening, endMin: 1200 }] },
    field: 'oe-st-title',
    mine: ['Tổ trưởng', { title: 'Tổ trưởng' }],
    clash: [{ title: 'Trợ giảng' }, 'Chức danh: “Trợ giảng”'],
    save: () => press(dialogOf(page), 'Lưu hồ sơ'),
  });
});

test('whoever is enrolled, withdrawn and enrolled again over a bad line ends up as the page says', async () => {
  const cloud = await newCloud();
  // Without a timetable, so that nobody's other lessons clash.
  cloud.set('classes/ZZ-01', { ...cloud.get('classes/A3-90'), code: 'ZZ-01', capacity: 9, studentUids: [] });
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  const [dialog, panel] = [dialogOf(page), page.locator('#oe-class-panel')];
  const enrolment = 'enrollments/hv-57_ZZ-01';
  const name = String(cloud.get('users/hv-57')?.name);
  // Reads the store at once and does not wait, so a message on the page has to be awaited first.
  const stands = (status: string) => expect(cloud.get(enrolment)?.status).toBe(status);
  // The panel and the dialog each have a button 'Ghi danh': the panel's opens the form and the
  // dialog's sends it. Hence the two scopes.
  const enrol = async () => {
    await press(panel, 'Ghi danh');
    await pick(page, 'oe-enroll-student', name);
    await press(dialog, 'Ghi danh');
  };
  const withdraw = async () => {
    await press(panel, `Rút ${name}`);
    await press(panel, 'Xác nhận rút');
  };
  await page.getByRole('searchbox').first().fill('ZZ');
  await chooseClass(page, 'ZZ-01');

  // The answer to the dialog's button is lost, and then that to the roster's.
  const enrolled = cloud.lose('call', 'enrollStudent', always);
  await enrol();
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  enrolled.stop();
  await press(dialog, 'Hủy');
  await press(dialog, 'Đóng và bỏ');
  const withdrawn = cloud.lose('call', 'unenrollStudent', always);
  // This needs the learner on the roster, so the enrolment must have been stored although its
  // answer was lost.
  await withdraw();
  await button(panel, `Rút ${name}`).waitFor({ state: 'detached' });
  await shown(panel, /chưa rõ đã lưu hay chưa/);
  withdrawn.stop();
  await enrol();
  await shown(panel, 'Đã ghi danh vào ZZ-01.');
  stands('active');
  await withdraw();
  await shown(panel, `Đã rút ${name}.`);
  stands('withdrawn');

  await press(panel, 'Ghi danh nhiều');
  await page.locator('#oe-bulk-search').fill(name);
  await button(dialog, new RegExp(`^\\+ ${name}`)).click();
  await press(dialog, 'Kiểm tra');
  const inBulk = cloud.lose('call', 'enrollStudent', always);
  await press(dialog, 'Ghi danh các dòng đã chọn');
  // A line without an answer counts as an error, even if its enrolment has reached the store.
  await shown(dialog, 'Đã ghi 0 · lỗi 1');
  inBulk.stop();
  // A colleague withdraws the learner, whom the next check then finds free.
  cloud.update(enrolment, { status: 'withdrawn' });
  await press(dialog, 'Kiểm tra');
  await shown(dialog, 'Hợp lệ');
  await press(dialog, 'Ghi danh các dòng đã chọn');
  await shown(dialog, 'Đã ghi 1 · lỗi 0');
  stands('active');
  expect(errors).toEqual([]);
});
