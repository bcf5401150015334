/** The store of materials: on the local backend, and as far as it goes without one. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { newCloud } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf, enterAs } from '../../support/portal';

/**
 * Sent as an in-memory file, so nothing has to lie on disk. The first test also compares its name
 * with the record's fileName after the retry.
 */
const worksheet = { name: 'phieu-14.txt', mimeType: 'text/plain', buffer: Buffer.from('Fill in the gaps.') };
/**
 * Matches by text contained in the row, so the title passed in has to be distinctive enough to
 * leave one row.
 */
const rowOf = (page: Page, title: string) => page.locator('[data-material]', { hasText: title });

/** The form is filled a moment after it shows, and takes the focus then. */
async function formReady(page: Page): Promise<void> {
  await page.locator('#oe-mat-title:focus').waitFor();
  // A material's internal note is read by itself, and a save without it leaves the form unsaved.
  await page.locator('#oe-mat-source-note:enabled').waitFor();
}

/**
 * Fills the form but leaves the last save to the caller, so that a test can arrange a refused
 * upload between filling and saving.
 */
async function enterWorksheet(page: Page, title: string): Promise<void> {
  await page.locator('#oe-mat-add').click();
  await formReady(page);
  // Saved while still empty: the form has to ask for a title and stay open, since the fields below
  // are filled in the same form.
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'Nhập tên học liệu.');
  await page.locator('#oe-mat-title').fill(title);
  await page.locator('#oe-mat-program').selectOption('P16');
  // Typed in lower case on purpose; the stored record is expected to hold WAY-01.
  await page.locator('#oe-mat-class').fill('way-01');
  await page.locator('#oe-mat-session').fill('2');
  await page.locator('#oe-mat-source-note').fill('Sách bài tập, trang 14');
  await page.locator('#oe-mat-file').setInputFiles(worksheet);
}

/**
 * Expects the list to be in reach with no dialog over it, and leaves it that way. The search box
 * keeps the title afterwards, so later lookups of the row still work on a narrowed list.
 */
async function publish(page: Page, title: string): Promise<void> {
  await page.locator('#oe-mat-q').fill(title);
  // The button in the row only opens the confirmation, which names the class and its 12 learners.
  // The publishing itself is done by #oe-r4-publish.
  await button(rowOf(page, title), 'Phát hành').click();
  await shown(dialogOf(page), 'Học viên lớp WAY-01 — 12 học viên.');
  await expectSound(page, '#oe-modal');
  await page.locator('#oe-r4-publish').click();
  // The edit button shows that the dialog has gone on from the confirmation to the material's
  // details, where the outcome is told. The same outcome is looked for again in the list once the
  // dialog is closed.
  await button(dialogOf(page), 'Sửa / tải tệp').waitFor();
  await shown(dialogOf(page), 'Đã phát hành.');
  await page.keyboard.press('Escape');
  await shown(page.locator('#oe-mat-notice'), 'Đã phát hành.');
}

test('a failed upload keeps the form, its retry makes one record, and that is published to a known class', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminMaterials' });
  const dialog = dialogOf(page);
  const title = 'Phiếu điền từ';
  // Starts from page 2 so that closing the form can be seen to come back to page 2 and not to the
  // first page.
  await button(page, 'Trang sau ›').click();
  await shown(page, /^Trang 2 · 25 tài liệu/);
  await page.locator('#oe-mat-list h2:focus').waitFor();

  await enterWorksheet(page, title);
  // Arranged after the form is filled, because the empty save in enterWorksheet must not be the
  // one it meets. The next save is refused its file, and the one after that goes through.
  cloud.refuse('file', undefined, {});
  await page.locator('#oe-mat-save').click();
  await shown(dialog, 'Đã tạo mục lục nháp nhưng chưa tải được tệp lên kho.');
  await expectSound(page, '#oe-modal');
  // Saving again from the same form has to complete the draft that the failed attempt already
  // made, not add a second one.
  await page.locator('#oe-mat-save').click();
  await shown(dialog, 'Đã lưu tài liệu và tệp. Đang ở trạng thái nháp');
  // An array given to toMatchObject must also agree in length, so a duplicate record with this
  // title would fail here.
  expect(cloud.list('materials').filter((row) => row.title === title)).toMatchObject([
    { classId: 'WAY-01', fileName: worksheet.name, status: 'draft' },
  ]);
  await page.locator('#oe-mat-new').click();
  // Polled because the fields are emptied a moment after the click.
  await expect.poll(() => page.locator('#oe-mat-title').inputValue()).toBe('');
  await page.keyboard.press('Escape');
  await shown(page, /^Trang 2 · /);

  await publish(page, title);
  await button(rowOf(page, title), 'Mở').click();
  await page.getByRole('group', { name: 'Tệp học liệu đã mở' }).waitFor();

  // A note that could not be read is not saved as empty.
  const unread = cloud.refuse('read', undefined, { times: Infinity });
  await button(rowOf(page, title), 'Sửa').click();
  await shown(dialog, 'Chưa tải được ghi chú nội bộ.');
  unread.stop();
  // Saves while the note field is still unread. When the retry below brings back the text about
  // page 14, it proves that this save did not overwrite the note with a blank.
  await page.locator('#oe-mat-save').click();
  await shown(dialog, 'Đã lưu tài liệu và tệp. Tài liệu vẫn đang phát hành.');
  await button(dialog, 'Thử lại').click();
  await expect.poll(() => page.locator('#oe-mat-source-note').inputValue()).toBe('Sách bài tập, trang 14');

  // A second person on the same backend sees the status that the office stored. The anchored
  // pattern asks for an element whose whole text is the status.
  const teacher = await cloud.signIn('demo-gv', { at: 'adminMaterials' });
  await shown(rowOf(teacher.page, title), /^Đã phát hành$/);
  expect([...errors, ...teacher.errors]).toEqual([]);
});

test('a waiting source becomes a draft, gets its file, its sessions and a class, and is vouched for', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminMaterials', width: 360 });
  const dialog = dialogOf(page);
  // Buttons are looked for inside this program's block, so that the same button under another
  // program is not clicked.
  const program = page.locator('[data-program=P16]');

  await button(program, /^Cần xử lý \d+: Mở \d+ mục cần xử lý của /).click();
  await button(program, /^Xem thêm \d+ mục$/).click();
  await expectSound(page);
  await button(program, 'Mở form khóa · buổi 5').click();
  await formReady(page);
  await page.locator('#oe-mat-file').setInputFiles(worksheet);
  await page.locator('#oe-mat-save').click();
  await shown(dialog, 'Đã lưu tài liệu và tệp.');
  await page.keyboard.press('Escape');
  // The details button appears in the program once the list has caught up with the saved file.
  await button(program, 'Mở chi tiết tài liệu').waitFor();

  await button(program, 'Nguồn từ kho').click();
  await dialog.getByLabel('Tìm tên tệp').fill('book');
  await shown(dialog, /^1 nguồn khớp/);
  await button(dialog, 'Gắn vào buổi…').click();
  await expectSound(page, '#oe-modal');
  await page.locator('#oe-r4-map').click();
  // A source mapped from the store becomes a course-level draft tied to session 1, still without a
  // file. That is why the edit form is opened next to upload one.
  await shown(dialog, 'Đã tạo bản nháp cấp khóa gắn buổi 1 — CHƯA có tệp');
  await button(dialog, 'Phát hành…').click();
  await shown(dialog, 'Chưa gắn lớp — tài liệu cấp khóa chỉ tới học viên khi gắn một lớp cụ thể.');
  // A course-level material reaches no learner without a class, so the button must be disabled as
  // well as explained.
  expect(await page.locator('#oe-r4-publish').isDisabled()).toBe(true);
  await page.locator('#oe-r4-back').click();
  await button(dialog, 'Sửa / tải tệp').click();
  await formReady(page);
  await page.locator('#oe-mat-file').setInputFiles(worksheet);
  await page.locator('#oe-mat-save').click();
  await shown(dialog, 'Đã lưu tài liệu và tệp.');
  await page.keyboard.press('Escape');

  // A locator is resolved anew at each use, so it can be named before the dialog lists the book
  // and still find the right entry on later screens.
  const book = dialog.locator('li', { hasText: "Student's book" });
  await button(program, 'Theo buổi').click();
  // Index 1 is the second session. The book already sits in session 1, so attaching it here gives
  // sessions 1 and 2 on one record and one file.
  await button(dialog, 'Mở buổi').nth(1).click();
  // An arrow opens the list of materials; it does not attach the first of them.
  const attach = page.locator('#oe-r4-attach');
  await attach.press('ArrowDown');
  await page.locator('#oe-r4-attach:open').waitFor();
  await attach.blur();
  await button(book, 'Gắn bản cấp khóa vào buổi này').click();
  await shown(dialog, '(cùng bản ghi, cùng tệp). Đang gắn: buổi 1, 2.');
  await expectSound(page, '#oe-modal');
  await button(book, 'Chi tiết').click();
  // Taking away session 1 must leave session 2 in place, and the history must say who did it.
  await button(dialog, 'Gỡ Buổi 1').click();
  await shown(dialog, 'Đã gỡ buổi 1. Còn gắn buổi 2.');
  await shown(page.locator('#oe-r4-history'), 'Gỡ buổi · buổi 1 · Phan Thanh Hương');
  await page.locator('#oe-r4-link-class').fill('way-01');
  await page.locator('#oe-r4-link-class-no').fill('2');
  await button(dialog, 'Gắn vào lớp').click();
  await shown(dialog, 'Đã tạo bản nháp cho lớp WAY-01 buổi 2. Tệp đã có ở bản của lớp.');
  await expectSound(page, '#oe-modal');

  await page.locator('#oe-r4-back').click();
  // The book now exists twice, at course level and as the copy for WAY-01, so the entry is
  // narrowed down by the class in its text.
  await button(book.filter({ hasText: 'Đề cương · Lớp WAY-01' }), 'Chi tiết').click();
  await shown(dialog, 'chép từ bản cấp khóa');
  await button(dialog, 'Phát hành…').click();
  await page.locator('#oe-r4-rights').waitFor();
  // For this class copy, publishing waits for the confirmed right to distribute: disabled before
  // the box is checked, clicked after it, and written into the history.
  expect(await page.locator('#oe-r4-publish').isDisabled()).toBe(true);
  await page.locator('#oe-r4-rights').check();
  await page.locator('#oe-r4-publish').click();
  await shown(page.locator('#oe-r4-history'), 'Phát hành · lớp WAY-01 · đã xác nhận quyền phân phối');
  expect(errors).toEqual([]);
});

test('without a server the store still publishes and archives, and a teacher only reads it', async () => {
  const { page, errors } = await newPage();
  async function openStoreAs(role: string): Promise<void> {
    await enterAs(page, role);
    await page.getByRole('link', { name: 'Kho học liệu', exact: true }).first().click();
  }
  const title = 'Phiếu điền từ';
  await openStoreAs('Quản trị');
  await enterWorksheet(page, title);
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'Đã lưu tài liệu và tệp.');
  await page.keyboard.press('Escape');
  await publish(page, title);
  await button(rowOf(page, title), 'Lưu trữ').click();
  await shown(page.locator('#oe-mat-notice'), `Đã lưu trữ “${title}”`);
  // The archived material is looked up under its own status. Restoring brings it back as a draft,
  // not as published, which the teacher's view below checks again.
  await page.getByLabel('Lọc trạng thái').selectOption('archived');
  await button(rowOf(page, title), 'Khôi phục').click();
  await shown(page.locator('#oe-mat-notice'), `Đã khôi phục “${title}” về nháp`);

  // The role changes within the same page, so that what the office entered is still there for the
  // teacher.
  await button(page, 'Đăng xuất').click();
  await page.locator('#oe-go-login').waitFor();
  await openStoreAs('Giáo viên');
  await page.locator('#oe-mat-q').fill('điền từ');
  await shown(page, /^1 \/ \d+ tài liệu khớp bộ lọc$/);
  await shown(rowOf(page, title), /^Nháp$/);
  // Compares the whole list of button texts: a teacher gets the button to open, and none to edit,
  // publish or archive.
  expect(await page.locator('#oe-mat-list button').allTextContents()).toEqual(['Mở']);
  await expectSound(page);
  expect(errors).toEqual([]);
});
