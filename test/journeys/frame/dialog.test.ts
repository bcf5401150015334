/*
 * Checks the dialogs that hold forms, using sample forms added to the page before it loads. Most
 * tests go through openForm, which opens a first dialog and from it the form that replaces it.
 * They follow what must survive there: the filled values, typed and composed letters, the focus
 * and a save in progress. Closing a changed form has to pass through a question first.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, type Visit } from '../../support/browser';
import { addDialogForms } from '../../support/portal/dialog-forms';

/**
 * Ends when the second dialog has been asked for, not when it is filled and focused, so callers
 * poll for whichever of these they need.
 */
async function openForm(size?: { width: number; height: number }): Promise<Visit> {
  const visit = await newPage(size);
  await addDialogForms(visit.page);
  await visit.page.goto('/lms/');
  await visit.page.getByRole('button', { name: 'Mở buổi học' }).click();
  await visit.page
    .getByRole('dialog', { name: 'Chi tiết buổi học' })
    .getByRole('button', { name: 'Sửa' })
    .click();
  return visit;
}

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Tạo buổi học' });
const question = (page: Page) => page.getByRole('alertdialog', { name: 'Đóng mà chưa lưu?' });
/**
 * Gives the id and not the text, so it suits only elements that have one.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.id);

test('a form that follows another dialog is filled, and focus returns to where the first was opened', async () => {
  const { page, errors } = await openForm();
  // Both locators must meet in one element, which proves that the label belongs to this very
  // field.
  await page.getByLabel('Ghi chú').and(page.locator('[id=note]')).waitFor();
  await expect.poll(() => page.getByLabel('Ghi chú').inputValue()).toBe('Đã điền');
  await expect
    .poll(() => page.getByLabel('Tìm').evaluate((field) => field === document.activeElement))
    .toBe(true);
  expect(await page.evaluate(() => document.body.style.overflow)).toBe('hidden');

  await page.getByLabel('Tìm').fill('Hoa Sen');
  await page.keyboard.press('Escape');
  await dialog(page).waitFor({ state: 'detached' });
  // The button inside the first dialog is gone by now, so focus must go back to the one on the
  // page that opened the first dialog.
  await expect.poll(() => focused(page)).toBe('open');
  expect(await page.evaluate(() => document.body.style.overflow)).toBe('');
  expect(errors).toEqual([]);
});

test('what is typed before a slow phone has painted the form is not overwritten by its fill', async () => {
  const { page } = await newPage();
  await addDialogForms(page);
  await page.goto('/lms/');
  await page.getByRole('button', { name: 'Mở buổi học' }).click();
  // Returned as a handle, because the function has to stay in the page, where it can run the held
  // steps later.
  const paint = await page.evaluateHandle(() => {
    const held: FrameRequestCallback[] = [];
    // Frames are collected and not run, as if the phone had not painted yet. The replacement must
    // come before the form is opened, or its fill would already be through.
    globalThis.requestAnimationFrame = (step) => held.push(step);
    return () => held.map((step) => step(0));
  });
  await page.getByRole('button', { name: 'Sửa' }).click();
  await page.locator('#note').fill('Vừa gõ');
  // Runs the held steps only after the typing, so a fill that ignored the typed text would
  // overwrite it here.
  await paint.evaluate((run) => run());
  expect(await page.locator('#note').inputValue()).toBe('Vừa gõ');
});

test('one typed letter is kept, and Escape asks before it is lost', async () => {
  const { page, errors } = await openForm();
  await page.getByLabel('Phòng').focus();
  await page.keyboard.press('A');
  await page.keyboard.press('Escape');
  await question(page).waitFor();
  expect(await page.getByLabel('Phòng').inputValue()).toBe('A');

  await page.getByRole('button', { name: 'Quay lại nhập tiếp' }).click();
  await question(page).waitFor({ state: 'detached' });
  // Types without focusing the field again. The result A12 shows that both the focus and the place
  // behind the A came back after the question.
  await page.keyboard.type('12');
  expect(await page.getByLabel('Phòng').inputValue()).toBe('A12');

  // A click in the corner, outside the dialog, must ask in the same way as Escape does.
  await page.mouse.click(5, 5);
  await page.getByRole('button', { name: 'Đóng và bỏ' }).click();
  await dialog(page).waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('letters being composed are left alone', async () => {
  const { page } = await openForm();
  await page.getByLabel('Phòng').focus();
  // Composition cannot be produced by ordinary key presses, so it is sent over the browser's
  // debugging protocol.
  const keyboard = await page.context().newCDPSession(page);
  // Each text replaces the one before it while it is still being composed, and insertText then
  // settles it. If the form rewrote the field in between, letters would be lost or doubled.
  for (const text of ['h', 'ho', 'hoa', 'hòa'])
    await keyboard.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  await keyboard.send('Input.insertText', { text: 'hòa' });
  await page.keyboard.type(' 2');
  expect(await page.getByLabel('Phòng').inputValue()).toBe('hòa 2');
});

test('Tab goes round inside the dialog', async () => {
  const { page } = await openForm();
  // Tab counts from the focused field, so the first field must have focus before the presses
  // begin.
  await expect
    .poll(() => page.getByLabel('Tìm').evaluate((field) => field === document.activeElement))
    .toBe(true);
  const names: (string | undefined)[] = [];
  for (let press = 0; press < 5; press += 1) {
    await page.keyboard.press('Tab');
    names.push(
      await page.evaluate(() => {
        const at = document.activeElement;
        // A button is named by its aria-label or its own text, a field by the label around it.
        return (
          at?.getAttribute('aria-label') ??
          at?.closest('label')?.textContent ??
          at?.textContent
        )?.trim();
      }),
    );
  }
  // Starting from the first field, the fifth press returns to it, so the round is closed. The two
  // steps back below cross the same seam the other way.
  expect(names).toEqual(['Phòng', 'Ghi chú', 'Lưu', 'Đóng', 'Tìm']);
  await page.keyboard.press('Shift+Tab');
  expect(await focused(page)).toBe('oe-modal-close');
  await page.keyboard.press('Shift+Tab');
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('Lưu');
});

test('a dialog that is saving stays open and says so', async () => {
  const { page } = await openForm();
  const note = page.getByText('Đang lưu — chờ xong rồi đóng để không mất kết quả.');
  await page.getByRole('button', { name: 'Lưu' }).click();
  await page.keyboard.press('Escape');
  await note.waitFor();
  // Ends the save that the button began. Until then Escape only brings up the note, and afterwards
  // it closes the dialog.
  await page.evaluate('saved()');
  await note.waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  await dialog(page).waitFor({ state: 'detached' });
});

// The two widths lie on either side of the change: at 899 px the dialog fills the width and
// touches the bottom at 700, at 900 px it does neither.
test.each([
  { width: 900, centred: true },
  { width: 899, centred: false },
])('at $width px the dialog is centred: $centred', async ({ width, centred }) => {
  const { page } = await openForm({ width, height: 700 });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const box = await dialog(page).boundingBox();
  // If the dialog has no box this gives null, which equals neither expectation and fails.
  expect(box && { wide: box.width === width, atTheEdge: box.y + box.height === 700 }).toEqual({
    wide: !centred,
    atTheEdge: !centred,
  });
});

test('a dialog that opens together with a page stays, and is filled again when it is opened anew', async () => {
  const { page, errors } = await newPage();
  await addDialogForms(page);
  await page.goto('/lms/');
  await page.getByRole('button', { name: 'Mở ở trang khác' }).click();
  const note = dialog(page).getByLabel('Ghi chú');
  await expect.poll(() => note.inputValue()).toBe('Đã điền');
  await expect.poll(() => dialog(page).evaluate((box) => box.contains(document.activeElement))).toBe(true);

  await note.fill('Khác');
  await page.getByRole('button', { name: 'Mục mới' }).click();
  // Opening the form anew must replace the changed note, unlike text typed while the first fill is
  // still waiting, which is kept.
  await expect.poll(() => note.inputValue()).toBe('Đã điền');
  expect(errors).toEqual([]);
});
