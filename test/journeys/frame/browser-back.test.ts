/*
 * Checks what the browser's Back and reload do to the portal. Moving between its pages must add no
 * history entries, while an open form with typed text must stop Back and ask first. A reload drops
 * the open page and returns to the website.
 */
import { expect, test } from 'vitest';
import { newCloud } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { openClass, openLesson } from '../../support/portal/teaching';

test("the browser's Back knows no pages of the portal, but asks before it drops what was typed", async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv', { width: 360 });
  const steps = () => page.evaluate(() => history.length);
  const atFirst = await steps();
  await openClass(page, 'WAY-01');
  await openLesson(page, 2);
  await page.getByRole('link', { name: /^‹ Lớp / }).click();
  expect(await steps()).toBe(atFirst);

  await page.locator('#oe-open-asg').click();
  const title = page.locator('#oe-asg-title');
  await title.fill('Bức thư');
  await page.goBack();
  await shown(page, 'Đóng mà chưa lưu?');
  await button(page, 'Quay lại nhập tiếp').click();
  expect(await title.inputValue()).toBe('Bức thư');
  // The first Back was refused and the form kept, so a second one must ask again.
  await page.goBack();
  await button(page, 'Đóng và bỏ').click();
  await dialogOf(page).waitFor({ state: 'detached' });
  // With the form gone, one more Back leaves the site for the blank page the tab began with.
  await page.goBack();
  await page.waitForURL('about:blank');
});

test('a reload starts on the website', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  await openClass(page, 'A1-07');
  await page.reload();
  await page.locator('#oe-go-portal').waitFor();
  expect(await page.getByRole('heading', { name: 'Lớp A1-07' }).count()).toBe(0);
});
