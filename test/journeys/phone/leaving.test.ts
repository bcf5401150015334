/*
 * Checks when leaving a screen raises a question about unsaved input, and when it must not. Marks
 * in a roll call and text typed in a course builder dialog hold the user, whichever way out is
 * taken; a form that was merely refused, or a dialog still empty, lets go at once. Ways inside the
 * app are answered through the app's own alert dialog, while a reload is answered through the
 * browser's, by way of askedByReload.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPhone, open, signIn, tab } from '../../support/phone';
import { openBuilder } from '../../support/phone/courses';
import { formsOf } from '../../support/phone/forms';
import { newSharedDemo } from '../../support/shared-demo';

/** Presses Reload, and answers what the browser asks; the user stays. */
async function askedByReload(page: Page): Promise<string> {
  // The wait is set up before the reload starts, and the reload is not awaited yet: it cannot
  // settle while the dialog is open, so awaiting it first would block the answer.
  const asked = page.waitForEvent('dialog');
  // A dismissed reload never loads a page. Its rejection or timeout is expected and becomes null,
  // and the short limit keeps the wait small.
  const leaving = page.reload({ timeout: 3000 }).catch(() => null);
  const dialog = await asked;
  await dialog.dismiss();
  await leaving;
  return dialog.type();
}

test.each(['', '?host'])(
  'marks of a roll call are left only after a question (/mobile/%s)',
  async (query) => {
    const { page, errors, title } = await newPhone(undefined, query);
    const { button } = formsOf(page);
    const question = page.getByRole('alertdialog', { name: 'Thay đổi chưa lưu' });
    await signIn(page, 'gv');
    await open(page, 'attendance', { id: 'way01s05' });
    const mark = button('Vắng', page.getByRole('group', { name: 'Trần Hà Anh' }));
    await mark.click();

    // The keys only serve to name the way in a failing comparison. The browser's Back is left out
    // when the query is ?host.
    const ways = {
      back: () => page.locator('[data-back]').click(),
      'the phone’s Back': () => page.evaluate('QuiloMobileBack()'),
      ...(query ? {} : { 'the browser’s Back': () => page.goBack() }),
      'a tab': () => tab(page, 'Lớp học').click(),
      async 'sign-out'() {
        await button('Tài khoản').click();
        await button('Đăng xuất').click();
      },
      async 'the account'() {
        await button('Tài khoản').click();
        await button('Xem tài khoản').click();
      },
    };
    for (const [name, leave] of Object.entries(ways)) {
      await leave();
      await question.waitFor();
      await button('Ở lại').click();
      // The pressed mark proves that staying kept the input, which the next way out needs in order
      // to be asked about.
      expect([name, await mark.getAttribute('aria-pressed')]).toEqual([name, 'true']);
    }
    expect(await askedByReload(page)).toBe('beforeunload');
    expect(await mark.getAttribute('aria-pressed')).toBe('true');

    await tab(page, 'Lớp học').click();
    await button('Bỏ nháp').click();
    expect(await title()).toBe('Lớp học');
    // With the draft gone, the reload has nothing to hold it, and the app starts again on the
    // greeting of its home screen.
    await page.reload();
    expect(await title()).toMatch(/^Chào /);
    expect(errors).toEqual([]);
  },
);

test('a refused form in which nobody has typed is left at once', async () => {
  const { page, errors, title } = await newPhone();
  await signIn(page, 'hv');
  await open(page, 'submission', { id: 'way-noi-muon-den' });
  // The refusal shows a message in the form, but that alone must not count as a draft: the tab
  // below has to open without a question.
  await formsOf(page).refused('Nộp bài', 'Nhập nội dung hoặc chọn tệp trước khi nộp.');
  await tab(page, 'Lớp học').click();
  expect(await title()).toBe('Lớp học');
  expect(errors).toEqual([]);
});

test('a dialog of the course builder asks before its typed text goes, and closes at once without any', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { builder, dialog } = await openBuilder(page);
  const question = page.getByRole('alertdialog', { name: 'Thay đổi chưa lưu' });
  const back = () => page.evaluate('QuiloMobileBack()');
  await builder.press('Tạo khóa học');
  // Nothing has been typed yet, so Back must remove the dialog itself; a question in between would
  // leave it attached and time out.
  await back();
  await dialog.area.waitFor({ state: 'detached' });

  await builder.press('Tạo khóa học');
  await dialog.field('Tên khóa học').fill('Luyện nói');
  await dialog.press('Đóng');
  await question.waitFor();
  // With the question open, Back answers only the question. The dialog beneath and its text have
  // to survive.
  await back();
  await question.waitFor({ state: 'detached' });
  expect(await dialog.field('Tên khóa học').inputValue()).toBe('Luyện nói');
  expect(await askedByReload(page)).toBe('beforeunload');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Bỏ nháp' }).click();
  await dialog.area.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});
