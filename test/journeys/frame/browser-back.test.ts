import { expect, test } from 'vitest';
import { newCloud } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { openClass, openLesson } from '../../support/portal/teaching';

test("the browser's Back closes what lies open, leads to the place before, and leaves from the first", async () => {
  const cloud = await newCloud();
  const { page } = await cloud.visit({ width: 360 });
  const menu = page.locator('#oe-mkt-nav-btn');
  const drawer = page.locator('#oe-mkt-drawer');
  await page.goto('/lms/');
  await menu.click();
  await drawer.waitFor();
  await page.goBack();
  await drawer.waitFor({ state: 'detached' });
  await menu.click();
  await page.locator('#oe-go-login-drawer').click();
  await cloud.fillSignIn(page, 'demo-gv');

  const heading = (name: string) => page.getByRole('heading', { level: 1, name }).waitFor();
  const home = 'Lớp của Lê Thu Giang';
  await openClass(page, 'A1-07');
  await openLesson(page, 2);
  await page.locator('#oe-staff-nav-btn').click();
  await page.locator('#oe-staff-drawer').getByRole('link', { name: 'Cổng giáo viên' }).click();
  await openClass(page, 'WAY-01');
  await page.locator('#oe-open-asg').click();
  const title = page.locator('#oe-asg-title');
  await title.fill('Bức thư');
  await page.goBack();
  await shown(page, 'Đóng mà chưa lưu?');
  await button(page, 'Quay lại nhập tiếp').click();
  expect(await title.inputValue()).toBe('Bức thư');
  await page.goBack();
  await button(page, 'Đóng và bỏ').click();
  await dialogOf(page).waitFor({ state: 'detached' });

  await page.goBack();
  await heading(home);
  await page.goForward();
  await heading('Lớp WAY-01');
  await page.reload();
  await page.waitForFunction(() => !!globalThis.OEAuth?.state.user);
  await page.goBack();
  await heading(home);
  await page.goBack();
  await shown(page, 'Số 1 – 10');
  await page.goBack();
  // Another class than the one that was opened last.
  await heading('Lớp A1-07');
  await page.goBack();
  await heading(home);
  await page.goBack();
  await menu.waitFor();
  await page.goBack();
  expect(page.url()).toBe('about:blank');
});

test('a reload leads back to the class that was open', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv', { width: 360 });
  await openClass(page, 'A1-07');
  await page.reload();
  await page.getByRole('heading', { name: 'Lớp A1-07' }).waitFor();
});
