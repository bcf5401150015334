/*
 * Opens the root on a small screen and waits for the move to `/lms/`, the first heading and the
 * end of the splash, with no errors.
 */
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';

test('the portal page boots, the splash goes and the home page stands there', async () => {
  const { page, errors } = await newPage({ width: 360, height: 740 });
  await page.goto('/');
  await page.waitForURL('**/lms/');
  await page.getByRole('heading', { level: 1 }).waitFor();
  await page.locator('#quilo-boot').waitFor({ state: 'detached' });
  expect(await page.title()).toBe('Trung tâm Anh ngữ Quilo');
  expect(errors).toEqual([]);
});
