/*
 * Checks the frame around the pages: the administrator's row, the drawers that replace menus on a
 * phone, and the width of it all. The portal tests sign in through the website's demo accounts in
 * a wide window, and only then take the size under test. A drawer must hold the keyboard while it
 * is open and hand focus back when it closes, and the website's drawer also stops the page behind
 * it from scrolling.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, type Visit } from '../../support/browser';
import { overflow } from '../../support/page';

/** Signs in with the first demo account of the role and opens its home page. */
async function signedIn(role: string, size: { width: number; height: number }): Promise<Visit> {
  // The width stands after the spread and so overrides the caller's. Signing in uses the links of
  // the wide banner, and the wanted size is set at the end.
  const visit = await newPage({ ...size, width: 1440 });
  const { page } = visit;
  await page.goto('/lms/');
  await page.getByLabel('Vai trải nghiệm').selectOption(role);
  await page.getByRole('banner').getByRole('link', { name: / — / }).click();
  await page.getByRole('contentinfo').waitFor();
  await page.setViewportSize(size);
  return visit;
}

/**
 * Gives the text of the focused element, or undefined if there is none, so callers compare it with
 * an entry's label.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent?.trim());

test('an administrator reaches the last of thirteen entries and still sees which one is open', async () => {
  const { page, errors } = await signedIn('Quản trị', { width: 1440, height: 800 });
  const menu = page.getByRole('navigation', { name: 'Mục quản trị' });
  expect(await menu.getByRole('link').allTextContents()).toEqual([
    'Cổng giáo viên',
    'Quản trị trung tâm',
    'Lớp & ghi danh',
    'Lịch học',
    'Nhân sự',
    'Học viên & phụ huynh',
    'Chứng nhận',
    'Báo cáo',
    'Nhật ký thay đổi',
    'Kho học liệu',
    'Nội dung website',
    'Phân quyền & người dùng',
    'Thiết lập',
  ]);
  await menu.getByRole('link', { name: 'Kho học liệu' }).click();
  await menu.locator('[aria-current="page"]', { hasText: 'Kho học liệu' }).waitFor();
  await menu.getByRole('link', { name: 'Thiết lập' }).click();
  const current = menu.locator('[aria-current="page"]', { hasText: 'Thiết lập' });
  await expect
    .poll(async () => {
      // The row may still be scrolling, so this is polled. A missing box gives null, which is not
      // true and is tried again; the entry passes once its right edge lies inside the 1440 px.
      const box = await current.boundingBox();
      return box && box.x + box.width < 1440;
    })
    .toBe(true);
  expect(errors).toEqual([]);
});

test('on a phone the teacher’s menu is a drawer that keeps the keyboard until it closes', async () => {
  const { page, errors } = await signedIn('Giáo viên', { width: 360, height: 740 });
  const button = page.getByRole('button', { name: 'Cổng giáo viên' });
  const drawer = page.getByRole('dialog', { name: 'Cổng giáo viên' });
  await button.click();
  await expect.poll(() => focused(page)).toBe('Cổng giáo viên');
  expect(await button.getAttribute('aria-expanded')).toBe('true');
  const entries = ['Cổng giáo viên', 'Lịch học', 'Kho học liệu', 'Trang giới thiệu'];
  expect(await drawer.getByRole('link').allTextContents()).toEqual(entries);
  // Focus begins on the first entry, so three presses of Tab visit the rest and the fourth must
  // come round to the first again instead of leaving the drawer.
  for (const entry of [...entries.slice(1), 'Cổng giáo viên']) {
    await page.keyboard.press('Tab');
    expect(await focused(page)).toBe(entry);
  }
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
  // Compares the element itself, because the button and the drawer's first entry have the same
  // text.
  await expect.poll(() => button.evaluate((element) => element === document.activeElement)).toBe(true);

  await button.click();
  await drawer.getByRole('link', { name: 'Lịch học' }).click();
  await drawer.waitFor({ state: 'detached' });
  await button.click();
  // The layout changes between 1023 and 1024 px. An open drawer must vanish when the window
  // reaches 1024, and its button must be back one pixel below.
  await page.setViewportSize({ width: 1024, height: 740 });
  await drawer.waitFor({ state: 'detached' });
  await page.getByRole('navigation', { name: 'Cổng giáo viên' }).getByText('Lịch học').waitFor();
  await page.setViewportSize({ width: 1023, height: 740 });
  await button.waitFor();
  expect(errors).toEqual([]);
});

test.each(['Quản trị', 'Giáo viên', 'Học viên', 'Phụ huynh'])(
  'nothing of the frame is wider than a small phone for: %s',
  async (role) => {
    const { page } = await signedIn(role, { width: 360, height: 740 });
    await page.getByRole('button', { name: 'Đăng xuất' }).waitFor();
    expect(await overflow(page)).toBe(0);
    // Leads back to the website, whose own frame is then measured at the same width.
    await page.getByRole('contentinfo').getByRole('link', { name: 'Trang giới thiệu' }).click();
    await page.getByRole('button', { name: 'Mở menu' }).waitFor();
    expect(await overflow(page)).toBe(0);
  },
);

test('a touch beside the website’s menu closes it', async () => {
  const { page, errors } = await newPage({ width: 360, height: 900 });
  await page.goto('/lms/');
  const drawer = page.getByRole('dialog', { name: 'Menu trang' });
  await page.getByRole('button', { name: 'Mở menu' }).click();
  await drawer.waitFor();
  expect(await page.evaluate(() => document.body.style.overflow)).toBe('hidden');
  // A point 20 px above the bottom of the 900 px window, outside the drawer.
  await page.mouse.click(180, 880);
  await drawer.waitFor({ state: 'detached' });
  // An empty value means that the inline style is gone, so the page can scroll again.
  expect(await page.evaluate(() => document.body.style.overflow)).toBe('');
  expect(errors).toEqual([]);
});
