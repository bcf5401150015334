/*
 * Adds enough campuses for two presses on the button for more rows, then checks where the focus
 * goes once the button has disappeared.
 */
import { expect, test } from 'vitest';
import { newCloud } from '../../support/cloud';

test('when the last “Tải thêm” goes, focus stays where the new rows begin', async () => {
  const cloud = await newCloud();
  const [campus] = cloud.list('campuses');
  for (let no = 0; no < 45; no += 1) cloud.set(`campuses/extra-${no}`, { ...campus, id: `extra-${no}` });
  const { page } = await cloud.signIn('demo-admin', { at: 'adminSettings' });
  const rows = page.locator('main .lms-row');
  for (const shown of [20, 40]) {
    await expect.poll(() => rows.count()).toBe(shown);
    await page.getByRole('button', { name: 'Tải thêm' }).press('Enter');
  }
  // Index 39 is the last of the 40 rows shown before the second press, so index 40 is the first
  // new one.
  await rows.nth(39).and(page.locator(':focus')).waitFor();
  // Past that row's two buttons.
  for (let press = 0; press < 3; press += 1) await page.keyboard.press('Tab');
  expect(await rows.nth(40).locator(':focus').count()).toBe(1);
});
