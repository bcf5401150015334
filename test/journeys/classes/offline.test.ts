/** The office's classes on the offline provider. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { button, expectSound, shown } from '../../support/page';
import { chooseClass, dialogOf, pick, takeRole } from '../../support/portal';

/**
 * Signs in as the office and then follows a malformed class link. Each test thus starts at the
 * class list, with proof that a bad link is refused with a message.
 */
async function classList(width: number) {
  const visit = await newPage({ width });
  const { page } = visit;
  await page.goto('/lms/');
  await takeRole(page, 'Quản trị');
  // The role must be in the page's state before the link is followed, because the reload there
  // depends on a finished sign-in.
  await page.waitForFunction(() => globalThis.OEAuth?.state.user?.role === 'admin');
  await follow(page, '#lop/-x');
  await shown(page, 'Liên kết hồ sơ lớp không hợp lệ.');
  return visit;
}

async function follow(page: Page, link: string): Promise<void> {
  await page.goto(`/lms/${link}`);
  // Going to an address that differs in its hash alone doesn't load the page again, so the reload
  // makes the app read the link as it would on a fresh visit.
  await page.reload();
}

const hashOf = (page: Page) => new URL(page.url()).hash;

test('a class is created and filled, and a learner pauses and comes back', async () => {
  const { page, errors } = await classList(1440);
  const dialog = dialogOf(page);
  const panel = page.locator('#oe-class-panel');
  await button(page, 'Tạo lớp mới').click();
  await dialog.getByLabel('Khóa học').selectOption('P16');
  await dialog.getByLabel('Sức chứa').fill('12');
  await pick(page, 'oe-class-staff', 'Daniel');
  await button(dialog, /Phòng 202/).click();
  // An empty code, one with a space and a slash, and one that exists in capitals: each is refused
  // with its own reason while the dialog keeps the other fields.
  for (const [code, refusal] of [
    ['', 'Nhập mã lớp.'],
    ['way 12/x', 'Mã lớp không hợp lệ.'],
    ['way-01', 'Mã này đã có lớp.'],
  ] as const) {
    await dialog.getByLabel('Mã lớp').fill(code);
    await button(dialog, 'Tạo lớp').click();
    await shown(dialog, refusal);
  }
  await expectSound(page);
  await dialog.getByLabel('Mã lớp').fill('way-12');
  await button(dialog, 'Tạo lớp').click();
  await shown(page.locator('main'), 'Đã tạo lớp WAY-12. Sức chứa 12 học viên.');
  await shown(page.getByRole('row', { name: /WAY-12/ }), 'Daniel Hughes');

  await button(panel, 'Ghi danh').click();
  await pick(page, 'oe-enroll-student', 'Trần Hà Anh');
  await pick(page, 'oe-enroll-to', 'A1-07');
  // Transfers aren't simulated offline, and the form has to say so. It stays open, and plain
  // enrolment from it still works, giving 1 of 12 places.
  await button(dialog, 'Chuyển lớp').click();
  await shown(dialog.getByRole('alert'), 'chưa mô phỏng');
  await expectSound(page);
  await button(dialog, 'Ghi danh').click();
  await shown(panel, 'Lớp WAY-12: 1 đang học / 12 sức chứa.');

  await button(panel, 'Bảo lưu Trần Hà Anh').press('Enter');
  await button(panel, 'Xác nhận bảo lưu').waitFor();
  await expectSound(page);
  // The confirmation is reached by keyboard: one step back from where the focus lands, then Enter,
  // which carries out the pause.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await shown(panel, 'Lớp WAY-12 chưa có học viên đang học.');
  await button(panel, 'Khôi phục Trần Hà Anh').click();
  await button(panel, 'Xác nhận khôi phục').click();
  await shown(panel, 'Đã khôi phục Trần Hà Anh vào lớp WAY-12.');

  await button(page, 'Lọc giáo viên được phân công').click();
  await button(page, /^Daniel Hughes/).click();
  await page.getByLabel('Tìm lớp').fill('way');
  // Teacher and search text work together: the new class is the one match.
  await shown(page, '1–1 / 1 lớp khớp');
  await page.getByLabel('Lọc trạng thái lớp').selectOption('draft');
  await shown(page, 'Không có lớp khớp.');
  // The filters must go first, or the class chosen next would stay hidden by the search text.
  await button(page, 'Xóa lọc').click();
  await chooseClass(page, 'A1-07');
  expect(errors).toEqual([]);
});

test('on a phone the workspace opens by its link, shows every tab and leads back to the list', async () => {
  const { page, errors } = await classList(360);
  await follow(page, '#lop/KHONG-CO');
  await shown(page, 'Không mở được hồ sơ lớp “KHONG-CO”');
  // A link to an unknown class is also dropped from the address, so that a reload doesn't repeat
  // the failure.
  expect(hashOf(page)).toBe('');

  // The code in the link is in lower case; the address is later expected to hold WAY-01.
  await follow(page, '#lop/way-01/students');
  await shown(page, /\d+ học viên đang học · đã tải \d+/);
  await page.getByLabel('Tìm học viên trong lớp').fill('hà anh');
  await shown(page, '1 khớp “hà anh” đã tải');
  await button(page, 'Rút Trần Hà Anh').click();
  await button(page, 'Xác nhận rút').click();
  await shown(page.getByRole('list', { name: /^Lịch sử/ }), 'đã rút');
  // The overview comes last because the address checked after the loop must name the tab opened
  // last. The pattern for homework asks for at least one piece waiting to be marked.
  for (const [tab, text] of [
    ['Lịch', /nội dung buổi \d+|Tuần này lớp chưa có buổi/],
    ['Giáo viên', 'Lê Thu Giang'],
    ['Học liệu', 'Đã công bố'],
    ['Điểm danh & nhật ký', 'Đã quét 0 nhật ký / 0 điểm danh'],
    ['Bài tập & kết quả', /\d+ đã nộp · [1-9]\d* chờ chấm/],
    ['Tổng quan', /\d+ buổi 30 ngày tới/],
  ] as const) {
    await page.getByRole('tab', { name: tab, exact: true }).click();
    await shown(page.getByRole('tabpanel'), text);
    await expectSound(page);
  }
  expect(hashOf(page)).toBe('#lop/WAY-01/overview');

  await button(page, 'Sửa lớp').click();
  // Waits until the form holds the class, so that the capacity typed next isn't overwritten by the
  // filling.
  await expect.poll(() => page.getByLabel('Mã lớp').inputValue()).toBe('WAY-01');
  // Set below the number of learners on purpose: the capacity is still saved, and the workspace
  // warns that the class is over it.
  await dialogOf(page).getByLabel('Sức chứa').fill('3');
  await button(page, 'Chỉ lưu sức chứa').click();
  await shown(dialogOf(page), 'Đã lưu sức chứa lớp WAY-01.');
  await page.keyboard.press('Escape');
  await shown(page, /Sĩ số \d+ vượt sức chứa 3\./);

  await page.getByRole('link', { name: '‹ Lớp & ghi danh' }).click();
  await shown(page, /Lớp WAY-01: \d+ đang học \/ 3 sức chứa/);
  expect([hashOf(page), errors]).toEqual(['', []]);
});
