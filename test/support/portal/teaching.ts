/** The ways through a teacher's pages. */
import type { Locator, Page } from 'playwright-core';
import { button, expectSound, shown } from '../page';

export async function openClass(page: Page, code: string): Promise<void> {
  await button(page.getByRole('article', { name: `Lớp ${code}` }), 'Mở lớp').click();
  await page.getByRole('heading', { level: 1, name: `Lớp ${code}` }).waitFor();
}

/** From the class's page, and until the session's records are read. */
export async function openLesson(page: Page, no: number): Promise<void> {
  await button(page.locator('#oe-gv-lessons'), new RegExp(`^Buổi ${no} `)).click();
  await recordsRead(page);
}

/** From the page of the lesson that was cancelled, and until the make-up's own records are read. */
export async function turnToMakeup(page: Page): Promise<void> {
  await button(page, /^Ghi nhận buổi bù /).click();
  await shown(page, 'Đang ghi nhận BUỔI BÙ');
  await recordsRead(page);
}

const recordsRead = (page: Page) => shown(page.locator('#oe-gv-log-sum'), /^(Đã ghi|Chưa ghi nhận)$/);

/** The button of one mark in one row of the roll call. */
export const mark = (page: Page, row: number, name: string) =>
  button(page.locator('.gv-roll-row').nth(row), name);

/** Presses Tab, or the given key, until the control has the focus. */
export async function reach(control: Locator, key = 'Tab'): Promise<void> {
  await control.waitFor();
  while (!(await control.evaluate((element) => element === document.activeElement)))
    await control.page().keyboard.press(key);
}

/** In a window that holds the whole sheet: a row that has scrolled half under the save bar is no small target. */
export async function expectSoundSheet(page: Page): Promise<void> {
  const size = page.viewportSize() ?? { width: 1440, height: 900 };
  await page.setViewportSize({ ...size, height: 3600 });
  await expectSound(page);
  await page.setViewportSize(size);
}

/** From a learner's home, once it names the course. */
export async function openOwnCourse(page: Page): Promise<void> {
  await page.getByRole('link', { name: /^Xem toàn bộ [^—]/ }).click();
}
