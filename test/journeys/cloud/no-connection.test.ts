/** What people read while the server can't be reached: their own language, and nothing that isn't so. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PageKey } from '../../../src/portal/portal';
import { newCloud, open } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { tab } from '../../support/phone';
import { signInToWindow } from '../../support/phone/operational';

/** The words of the client library, which nobody at the centre understands. */
const foreign =
  /\b(cache|client|connection|documents?|error|failed|functions?|internal|server|unavailable)\b/i;

/** The first read waits ten seconds before it gives up. */
async function expectOwnLanguage(page: Page): Promise<void> {
  const alerts = page.getByRole('main').getByRole('alert');
  await alerts.first().waitFor();
  const said = (await alerts.allInnerTexts()).join('\n');
  // A code in brackets is for whoever is asked for help.
  expect(said.replace(/\([a-z/-]+\)/g, '')).not.toMatch(foreign);
}

test.each([
  ['demo-gv', 'WAY-01', ['gvClass', 'gvSession', 'adminSchedule', 'adminMaterials']],
  [
    'demo-admin',
    'Việc cần xử lý',
    ['adminClasses', 'adminStaff', 'adminPeople', 'adminContent', 'adminSettings'],
  ],
] as const)('the pages of %s tell of a lost connection in Vietnamese', async (uid, known, pages) => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn(uid);
  await shown(page.getByRole('main'), known);
  cloud.disconnect();
  for (const key of pages satisfies readonly PageKey[]) {
    await open(page, key);
    await expectOwnLanguage(page);
  }
});

test('so does the read-only window', async () => {
  const cloud = await newCloud();
  const { page } = await signInToWindow(cloud, 'demo-gv');
  cloud.disconnect();
  await tab(page, 'Lớp học').click();
  await expectOwnLanguage(page);
});

test('a teacher whose classes could not be read is told so, and not that there are none', async () => {
  const cloud = await newCloud();
  const refused = cloud.refuse('call', 'gvMyClasses', {
    code: 'unavailable',
    message: 'unavailable',
    times: Number.POSITIVE_INFINITY,
  });
  const { page, errors } = await cloud.signIn('demo-gv');
  await shown(page, 'Chưa tải được dữ liệu của bạn');
  await shown(page, 'Không kết nối được máy chủ. Kiểm tra mạng rồi thử lại.');
  refused.stop();
  await button(page, 'Thử lại').click();
  await page.getByRole('article', { name: 'Lớp WAY-01' }).waitFor();
  expect(errors).toEqual([]);
});

test.each(['firebase.js', 'init.json'])(
  'the line was gone when the page asked for %s: once it is back, signing in works',
  async (file) => {
    const cloud = await newCloud();
    const { page } = await cloud.visit({ width: 360, height: 740 });
    await page.route(`**/${file}`, (route) => route.abort());
    await page.goto('/lms/');
    await open(page, 'login');
    await shown(page, 'Hiện chưa kết nối được hệ thống đăng nhập.');
    await page.unroute(`**/${file}`);
    await cloud.fillSignIn(page, 'demo-gv');
    await page.getByRole('article', { name: 'Lớp WAY-01' }).waitFor();
  },
);
