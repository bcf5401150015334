/*
 * Marks a learner absent without saving and checks that the mark outlasts a visit to another
 * lesson, and that a reload, the way back and signing out each ask first. The steps build on each
 * other: the one unsaved mark from the start has to last until it is discarded at the end.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newCloud } from '../../support/cloud';
import { shown } from '../../support/page';
import { closeDialog } from '../../support/portal';
import { mark, openClass, openLesson } from '../../support/portal/teaching';

/** Whether the browser has asked on the way; the user then stays. */
async function asksBefore(page: Page, leave: () => Promise<unknown>): Promise<boolean> {
  // Waiting starts before the step, or a quick question could be missed.
  const asked = page.waitForEvent('dialog');
  // Not awaited, because a reload that the user refuses does not complete; its failure is
  // swallowed.
  const step = () => void leave().catch(() => {});
  step();
  // A busy browser may still be taking back the step before, and then loses this one.
  const again = setInterval(step, 5000);
  const question = await asked.finally(() => clearInterval(again));
  await question.dismiss();
  return question.type() === 'beforeunload';
}

test('marks that are not saved wait for the return, and nothing ends the page or the session unasked', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  await openClass(page, 'WAY-01');
  await openLesson(page, 2);
  await page.locator('#oe-gv-tab-attend').click();
  await mark(page, 0, 'Vắng').click();
  const isMarked = () => mark(page, 0, 'Vắng').getAttribute('aria-pressed');

  await page.getByRole('link', { name: /^‹ Lớp / }).click();
  await openLesson(page, 3);
  await page.locator('#oe-gv-tab-attend').click();
  // Lesson 3 must not show the mark made in lesson 2.
  expect(await isMarked()).toBe('false');
  await page.getByRole('link', { name: /^‹ Lớp / }).click();
  await openLesson(page, 2);
  await page.locator('#oe-gv-tab-attend').click();
  expect(await isMarked()).toBe('true');

  expect(await asksBefore(page, () => page.reload())).toBe(true);
  await page.goBack();
  await shown(page, 'Rời đi mà chưa lưu?');
  await closeDialog(page);
  await page.getByRole('button', { name: 'Đăng xuất' }).first().click();
  await shown(page, 'Rời đi mà chưa lưu?');
  await closeDialog(page);
  expect(await isMarked()).toBe('true');

  await page.getByRole('button', { name: 'Đăng xuất' }).first().click();
  await page.locator('#oe-leave-discard').click();
  await page.waitForFunction(() => globalThis.OEAuth?.state.status === 'anon');
});
