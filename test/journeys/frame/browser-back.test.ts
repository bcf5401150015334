import { expect, test } from 'vitest';
import { newCloud } from '../../support/cloud';
import { shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { openClass } from '../../support/portal/teaching';

test("the browser's Back closes a dialog, leads to the page before, and leaves only from the first", async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  const classPage = page.locator('#oe-open-asg');
  await openClass(page, 'WAY-01');
  await classPage.click();
  const title = page.locator('#oe-asg-title');
  await title.fill('Bức thư');
  await page.goBack();
  await shown(page, 'Đóng mà chưa lưu?');
  await page.getByRole('button', { name: 'Quay lại nhập tiếp' }).click();
  expect(await title.inputValue()).toBe('Bức thư');
  await page.goBack();
  await page.getByRole('button', { name: 'Đóng và bỏ' }).click();
  await dialogOf(page).waitFor({ state: 'detached' });

  await page.goBack();
  await page.getByRole('article', { name: 'Lớp WAY-01' }).waitFor();
  await page.goForward();
  await classPage.waitFor();
  await page.goBack();
  await page.getByRole('article', { name: 'Lớp WAY-01' }).waitFor();
  await page.goBack();
  // The website, from which the teacher has signed in.
  expect(await page.evaluate(() => [history.state.quiloEntry.page, location.pathname])).toEqual([
    'home',
    '/lms/',
  ]);
});
