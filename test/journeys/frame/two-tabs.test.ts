/*
 * Checks that work handed in from one tab is still there after another tab, opened earlier, has
 * written to the same storage. Both pages belong to one browser context and so share localStorage,
 * while each has its own account signed in through the page's global. The order is the point: the
 * older tab loads first, the newer one hands in, and then the older one writes.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { password } from '../../../demo/settings';
import { newPage } from '../../support/browser';

async function signIn(page: Page, account: string): Promise<void> {
  // The global comes with the page's scripts, so calling it straight after opening or reloading
  // could be too early.
  await page.waitForFunction(() => globalThis.OEAuth);
  const given = { email: `${account}@quilo.example`, password };
  await page.evaluate(({ email, password }) => globalThis.OEAuth?.signIn(email, password), given);
}

test.each([
  ['/lms/', 'quiloAndroidDemo-v1'],
  ['/mobile/', 'quiloMobileDemo-v1'],
])("%s: a hand-in outlives an older tab's write", async (address, storeKey) => {
  const text = 'Bài làm ở thẻ mới';
  const { page: older, errors } = await newPage();
  await older.goto(address);
  await signIn(older, 'phu-huynh');

  const newer = await older.context().newPage();
  await newer.goto(address);
  await signIn(newer, 'hoc-vien-a');
  await newer.evaluate(async (text) => {
    const data = globalThis.OEAuth?.data;
    const [assignment] = (await data?.listAssignments({ classId: 'WAY-01' })) ?? [];
    await data?.submitWork({ assignmentId: assignment?.id ?? '', classId: 'WAY-01', text });
  }, text);

  // The browser takes a moment to tell its other processes.
  await older.waitForFunction((given) => localStorage.getItem(given.storeKey)?.includes(given.text), {
    storeKey,
    text,
  });
  // This is the older tab's write. If it saved the state it had loaded at the start, the new
  // hand-in would be lost.
  await older.evaluate(() => globalThis.OEAuth?.data.selectChild('demo-hv-b'));

  // Reloading drops what the tab holds in memory, so the list below comes from what was stored.
  await older.reload();
  await signIn(older, 'hoc-vien-a');
  const handedIn = await older.evaluate(() => globalThis.OEAuth?.data.listSubmissions({ classId: 'WAY-01' }));
  expect(handedIn?.map((row) => row.text)).toContain(text);
  expect(errors).toEqual([]);
});
