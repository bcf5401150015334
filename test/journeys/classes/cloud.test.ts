/** The office's classes against the backend, with answers that get lost and clicks that come twice. */
import { expect, test } from 'vitest';
import { DAY_MS, vietnamTime } from '../../../src/common/vietnam-time';
import { type Cloud, newCloud } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { chooseClass, dialogOf, pick } from '../../support/portal';

/**
 * Dates are counted from today in Vietnam time, so the schedules below stay valid on whatever day
 * the tests run.
 */
const dayIn = (days: number) => vietnamTime(Date.now() + days * DAY_MS).date;
const ofClass = (cloud: Cloud, collection: string, code: string) =>
  cloud.list(collection).filter(({ classId }) => classId === code);

/**
 * The common start: the office signed in at the class list. Dialog and panel are locators,
 * resolved when used, so they may be handed out before either is on screen.
 */
async function classList() {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  return { cloud, page, errors, dialog: dialogOf(page), panel: page.locator('#oe-class-panel') };
}

test('a class is opened with the wizard, gets ten learners and goes to another teacher', async () => {
  const { cloud, page, errors, dialog } = await classList();
  await button(page, 'Tạo lớp theo bước').click();
  await dialog.getByLabel('Mã lớp').fill('way-12');
  await dialog.getByLabel('Sức chứa').fill('12');
  await dialog.getByLabel('Chương trình').selectOption('P16');
  // A double click must move on by one step. If the second click counted too, the teacher field of
  // the next step would be skipped.
  await button(dialog, 'Tiếp ›').dblclick();
  await dialog.getByLabel('Giáo viên', { exact: true }).selectOption('gv-2');
  await button(dialog, /Phòng 301/).click();
  await expectSound(page);
  await button(dialog, 'Tiếp ›').dblclick();
  await dialog.getByLabel('Cách xếp lịch').selectOption('series');
  for (const day of ['T2', 'T5']) await button(dialog, day).click();
  // Five sessions from the day after tomorrow. One date is dropped in the preview, so 5 − 1 = 4
  // sessions are to be created.
  const series = { 'Từ ngày': dayIn(2), 'Số buổi': '5', 'Giờ bắt đầu': '06:00', 'Giờ kết thúc': '07:00' };
  for (const [label, value] of Object.entries(series)) await dialog.getByLabel(label).fill(value);
  await button(dialog, 'Xem trước lịch').click();
  await button(dialog, 'Bỏ ngày').nth(1).click();
  await shown(dialog, /^4 buổi sẽ tạo/);
  await expectSound(page);
  await button(dialog, 'Tiếp ›').click();

  // These calls lose their answers, in three different parts of creating the class: the class
  // itself, its capacity, and two of the session calls. The wizard must then report the work as
  // unfinished, not as done.
  cloud.lose('write', 'classes');
  cloud.lose('call', 'setClassCapacity');
  cloud.lose('call', 'sessionCreate', { times: 2 });
  await button(dialog, 'Xác nhận tạo lớp').dblclick();
  await shown(dialog, 'CHƯA hoàn tất');
  await expectSound(page);
  // The retry runs over parts that may already be stored, and again gets a double click. The
  // result must still be one class with its capacity, teacher and room.
  await button(dialog, 'Thử lại phần chưa xong').dblclick();
  await shown(dialog, 'Đã tạo lớp WAY-12 và mọi phần đã chọn.');
  expect(cloud.get('classes/WAY-12')).toMatchObject({ capacity: 12, staffUids: ['gv-2'], roomId: 'cg-301' });
  // A session made twice would show up as a repeated number or a fifth entry. The plain sort
  // compares as text, which is enough for the numbers 1 to 4.
  expect(
    ofClass(cloud, 'sessions', 'WAY-12')
      .map(({ contentSessionNo }) => contentSessionNo)
      .sort(),
  ).toEqual([1, 2, 3, 4]);

  await button(dialog, 'Mở hồ sơ lớp').press('Enter');
  await page.getByRole('tab', { name: 'Học viên' }).click();
  await button(page, 'Ghi danh nhiều…').click();
  await page.locator('#oe-bulk-search').fill('N');
  // Each round takes the first learner still on offer and waits for the count before going on, so
  // that no key press lands on a list about to change. Ten learners fit the capacity of 12.
  for (let count = 1; count <= 10; count++) {
    await button(dialog, /^\+ /).first().press('Enter');
    await shown(dialog, `Đã chọn: ${count}`);
  }
  await button(dialog, 'Kiểm tra').click();
  // Two of the ten answers are lost, so the dialog counts 8 written and 2 failed.
  cloud.lose('call', 'enrollStudent', { times: 2 });
  await button(dialog, 'Ghi danh các dòng đã chọn').dblclick();
  await shown(dialog, 'Đã ghi 8 · lỗi 2 · chờ 0');
  await expectSound(page);
  await button(dialog, 'Thử lại các dòng lỗi').dblclick();
  await shown(dialog, 'Đã ghi 10 · lỗi 0');
  await page.keyboard.press('Escape');
  await shown(page, '10 học viên đang học · đã tải 10');
  // Ten enrolments from twelve calls: ten at first and two on the retry. The retry must send just
  // the failed lines, and the double clicks must not add calls.
  expect([ofClass(cloud, 'enrollments', 'WAY-12').length, cloud.count('call', 'enrollStudent')]).toEqual([
    10, 12,
  ]);

  await page.getByRole('tab', { name: 'Giáo viên' }).click();
  await button(page, 'Đổi / thêm giáo viên…').click();
  await pick(page, 'oe-sc-to', 'Vũ Hải Yến');
  await button(dialog, 'Xem ảnh hưởng').click();
  await shown(dialog, '4 buổi sẽ chuyển.');
  await expectSound(page);
  // With the answer lost, the dialog can't know whether the change was stored and has to say so.
  // Confirming again must end with the same four sessions moved, not with an error or a second
  // change.
  cloud.lose('call', 'classReassignStaff');
  await button(dialog, 'Xác nhận thay đổi').dblclick();
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  await button(dialog, 'Xác nhận thay đổi').dblclick();
  await shown(dialog, 'Đã ghi: 4 buổi chuyển');
  await button(dialog.locator('footer'), 'Đóng').click();
  // The new teacher's period starts tomorrow, before the first session the day after tomorrow at
  // the earliest, so all four sessions change hands.
  await shown(page.getByRole('tabpanel'), `${dayIn(1)} → nay (main)`);
  expect(ofClass(cloud, 'sessions', 'WAY-12').map(({ staffUid }) => staffUid)).toEqual(Array(4).fill('gv-4'));
  expect(errors).toEqual([]);
});

test('a clash is confirmed, a full class refuses, and what could not be read never looks empty', async () => {
  const { cloud, page, errors, dialog, panel } = await classList();
  // The name is read from the backend, so the learner picked is the one whose enrolments are
  // checked by id.
  const name = String(cloud.get('users/hv-57')?.name);
  // Enrolments are keyed by learner and class. Undefined means that no record exists, which is
  // different from an ended one.
  const statusIn = (code: string) => cloud.get(`enrollments/hv-57_${code}`)?.status;
  await chooseClass(page, 'A2-05');
  await button(panel, 'Ghi danh').click();
  await pick(page, 'oe-enroll-student', name);
  await button(dialog, 'Ghi danh').dblclick();
  await shown(dialog, '(lớp A2-05) trùng lớp B5-02');
  await expectSound(page);
  // The clash warning must come before anything is written, even after a double click. The
  // enrolment is made once the office chooses to go on.
  expect(statusIn('A2-05')).toBeUndefined();
  await button(dialog, 'Vẫn tiếp tục').dblclick();
  await shown(panel, 'Đã ghi danh vào A2-05 (đã xác nhận cảnh báo trùng lịch).');

  await button(panel, 'Ghi danh').click();
  // What is typed next takes the place of the last learner's name.
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe(name);
  // This class is full. The refusal must leave the form usable, so that another class can be
  // picked right after it.
  await pick(page, 'oe-enroll-to', 'KA-03');
  await button(dialog, 'Chuyển lớp').click();
  await shown(dialog, 'Lớp đã đủ chỗ.');
  await pick(page, 'oe-enroll-to', 'A3-90');
  cloud.lose('call', 'transferStudent');
  await button(dialog, 'Chuyển lớp').dblclick();
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  await button(dialog, 'Chuyển lớp').click();
  await shown(dialog, 'Đã chuyển sang A3-90.');
  // The old enrolment is kept and marked as moved, not deleted, while the new class has the active
  // one.
  expect([statusIn('A2-05'), statusIn('A3-90')]).toEqual(['moved', 'active']);
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });

  // Refused without an end, so that repeated reads fail too. The panel must then say that the
  // number of learners is unknown, not show zero.
  const roster = cloud.refuse('read', 'enrollments', { times: Number.POSITIVE_INFINITY });
  await button(page, /^WAY-01/).click();
  await shown(panel, 'Không đọc được sĩ số lớp WAY-01. Không coi là lớp trống.');
  roster.stop();
  await button(panel, 'Hồ sơ lớp').click();
  await shown(page, /\d+ buổi 30 ngày tới/);
  const scan = cloud.refuse('read', 'sessionLogs', { times: Number.POSITIVE_INFINITY });
  await page.getByRole('tab', { name: 'Điểm danh & nhật ký' }).click();
  const unlinked = page.locator('#oe-cw-unlinked');
  await shown(unlinked, 'Chưa quét được');
  // Read once, right after the failure shows: the message must have replaced the scanning text,
  // not joined it.
  expect(await unlinked.textContent()).not.toContain('Đang quét');
  scan.stop();
  await button(unlinked, 'Thử lại').click();
  await shown(unlinked, 'CÒN bản ghi chưa quét');
  // Now the other half of the scan fails. Leaving the tab until the block is gone, then coming
  // back, makes sure that the texts checked next belong to a new scan.
  const rescan = cloud.refuse('read', 'attendance', { times: Number.POSITIVE_INFINITY });
  await page.getByRole('tab', { name: 'Giáo viên' }).click();
  await unlinked.waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: 'Điểm danh & nhật ký' }).click();
  await shown(unlinked, 'Chưa quét được');
  // A scan that failed must also say that records are left over, so that what it has found so far
  // isn't taken for the whole.
  await shown(unlinked, 'CÒN bản ghi chưa quét');
  rescan.stop();
  await button(unlinked, 'Thử lại').click();
  await button(unlinked, 'Quét tiếp').click();
  // The total is compared with the backend's own count of attendance records, so the scan is known
  // to cover the class.
  await shown(unlinked, `/ ${ofClass(cloud, 'attendance', 'WAY-01').length} điểm danh của lớp`);
  expect(errors).toEqual([]);
});

test('a class whose capacity failed is finished without being created again', async () => {
  const { cloud, page, dialog } = await classList();
  await button(page, 'Tạo lớp mới').click();
  await dialog.getByLabel('Khóa học').selectOption('P16');
  await dialog.getByLabel('Mã lớp').fill('way-13');
  await dialog.getByLabel('Sức chứa').fill('20');
  // Unlike a lost answer, this call is refused: the class is created but its capacity of 20 is not
  // stored.
  cloud.refuse('call', 'setClassCapacity', { code: 'aborted', message: 'ABORTED' });
  await button(dialog, 'Tạo lớp').dblclick();
  await shown(dialog, 'Đã tạo lớp WAY-13. Lớp đã tạo nhưng chưa lưu được sức chứa.');
  // An emptied field must not pass for a finished save; the capacity is still reported as missing.
  await dialog.getByLabel('Sức chứa').fill('');
  await button(dialog, 'Lưu lại sức chứa').click();
  await shown(dialog, 'Sức chứa lớp WAY-13 vẫn chưa lưu.');
  // The capacity is changed from 20 to 18 and a schedule added before the retry. Both must arrive
  // in the class that already exists, which shows that the form saves what it now holds.
  await dialog.getByLabel('Sức chứa').fill('18');
  await dialog.getByLabel('Lịch học').fill('Thứ 2');
  await button(dialog, 'Lưu lại sức chứa').click();
  await shown(page.locator('main'), 'Đã ghi thay đổi mới và sức chứa lớp WAY-13.');
  expect(cloud.get('classes/WAY-13')).toMatchObject({ capacity: 18, sched: 'Thứ 2' });
});

test('records without a session are sorted out before a class changes hands', async () => {
  const { cloud, page, dialog } = await classList();
  // A log for session number 99 without a sessionId, put in directly so that the handover has a
  // record to sort out.
  cloud.set('sessionLogs/WAY-01_99', { classId: 'WAY-01', sessionNo: 99, taught: 'Ôn tập' });
  await button(page, 'Sửa lớp WAY-01').click();
  await button(dialog, 'Đổi / thêm giáo viên…').click();
  await pick(page, 'oe-sc-to', 'Nguyễn Mai Hoa');
  await button(dialog, 'Xem ảnh hưởng').click();
  // Nothing has been chosen yet, so this first click must be refused with a request to settle at
  // least one group.
  await button(dialog, 'Ghi đối chiếu các nhóm đã chọn').click();
  await shown(dialog, 'cho ít nhất một nhóm bản ghi.');
  // Index 1 is the second option; the one selected at the start counts as no choice.
  await dialog.getByLabel('Buổi số 99 — 1 nhật ký').selectOption({ index: 1 });
  await expectSound(page);
  await button(dialog, 'Ghi đối chiếu các nhóm đã chọn').dblclick();
  await shown(dialog, 'Đã ghi đối chiếu 1 bản ghi.');
  await dialog.getByLabel('Buổi số 99').waitFor({ state: 'detached' });
});

test('a substitute records the one session that is theirs, once', async () => {
  const cloud = await newCloud();
  // From midnight on, so that the hours for writing have begun whenever this runs.
  const hours = { date: dayIn(0), startMin: 0, endMin: 60, slot: '00:00–01:00' };
  // The class is taught by someone else, but this one session carries demo-gv as its teacher,
  // which is what lets them record it as a substitute.
  cloud.set('sessions/thay', {
    ...hours,
    classId: 'KA-03',
    staffUid: 'demo-gv',
    status: 'scheduled',
    room: 'Sân',
  });
  const { page, errors } = await cloud.signIn('demo-gv', { at: 'adminSchedule', width: 360 });
  const dialog = dialogOf(page);
  await button(page, /00:00.+01:00/)
    .first()
    .click();
  await button(dialog, 'Ghi buổi dạy thay').click();
  const marks = dialog.getByLabel(/^Điểm danh /);
  await marks.nth(0).selectOption('late');
  // Marked and then cleared again, so this learner must end up with no attendance record. One
  // mark, the late one, is left to save.
  await marks.nth(1).selectOption('absent');
  await marks.nth(1).selectOption('');
  await button(dialog, 'Lưu buổi dạy thay').click();
  await shown(dialog, 'Nhập số buổi theo danh mục khóa');
  await expectSound(page, '#oe-modal');
  await dialog.getByLabel('Buổi số').fill('70');
  await dialog.getByLabel('Nội dung đã dạy').fill('Ôn màu sắc');
  const theirs = { classId: 'KA-03', sessionNo: 70, taught: 'Học đếm', byUid: 'gv-3' };
  // Another teacher's log for session 70 appears while the form is open. The save must notice it
  // and leave that record exactly as it is.
  cloud.set('sessionLogs/KA-03_70', theirs);
  await button(dialog, 'Lưu buổi dạy thay').click();
  await shown(dialog, /Nhật ký buổi: “giáo viên khác đã ghi”/);
  expect(cloud.get('sessionLogs/KA-03_70')).toEqual(theirs);
  cloud.lose('call', 'subSessionRecord');
  // Armed after the conflict has been answered, so that it hits the next save. That one ends in
  // doubt and has to be repeated.
  await button(dialog, 'Lưu buổi dạy thay').dblclick();
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  await button(dialog, 'Lưu buổi dạy thay').dblclick();
  await shown(dialog, 'Đã lưu nhật ký và 1 điểm danh cho buổi dạy thay (buổi số 70).');
  const written = (collection: string) =>
    cloud.list(collection).filter(({ sessionId }) => sessionId === 'thay');
  // After two double clicks and a lost answer there must still be one log and one attendance
  // record. The other teacher's log has no sessionId and so isn't counted here.
  expect([...written('sessionLogs'), ...written('attendance')]).toMatchObject([
    { taught: 'Ôn màu sắc' },
    { status: 'late' },
  ]);
  expect(errors).toEqual([]);
});

test('the workspace leads to the class’s materials, grading and report, and back to the same tab', async () => {
  const { page, errors, dialog, panel } = await classList();
  await chooseClass(page, 'WAY-01');
  await button(panel, 'Hồ sơ lớp').click();
  // Checks that the return button leads to the tab the visit started from, with that tab selected,
  // and not merely to the workspace.
  const back = async (name: string) => {
    await page.locator('#oe-cw-return').click();
    await page.getByRole('tab', { name, selected: true }).waitFor();
  };

  await page.getByRole('tab', { name: 'Học liệu' }).click();
  await button(page, 'Mở Kho học liệu (lọc lớp)').click();
  await page.locator('.store-program').first().waitFor();
  const filter = page.locator('#oe-mat-filter-class');
  // The filter must be scrolled into reach. This is polled because the page may still be moving,
  // and a missing box gives undefined, which doesn't pass either.
  await expect.poll(async () => (await filter.boundingBox())?.y).toBeLessThan(700);
  expect(await filter.inputValue()).toBe('WAY-01');
  await back('Học liệu');

  await page.getByRole('tab', { name: 'Bài tập & kết quả' }).click();
  await button(page, 'Chấm').first().click();
  await shown(dialog, /^Bài nộp · /);
  await page.keyboard.press('Escape');
  await back('Bài tập & kết quả');
  await button(page, 'Báo cáo lớp / kỳ').click();
  // The report must open with the class already filled in, carried over from the workspace.
  expect(await page.getByLabel('Mã lớp').inputValue()).toBe('WAY-01');
  expect(errors).toEqual([]);
});
