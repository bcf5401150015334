/** The read-only window's road from the waiting card to the sign-in form, and every way off it. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { seedPassword } from '../../../src/provider/cloud/seed-accounts';
import { accessibilityFaults } from '../../support/axe';
import { newPage } from '../../support/browser';
import { newCloud } from '../../support/cloud';
import { said, submitSignIn } from '../../support/phone';

/**
 * Returns the reason printed on the card, but only after holding it against the state of the page.
 * A caller that gets a text back also knows that the boot object reports the same error, that
 * QuiloNavigation was never put on window and that the app element has exactly one child.
 */
async function reasonOnCard(page: Page): Promise<string> {
  await page.locator('.operational-boot-error').waitFor();
  const shown = await page.locator('.operational-boot-error .error').innerText();
  expect(
    await page.evaluate(
      '[QuiloOperationalBoot.status, QuiloOperationalBoot.error, "QuiloNavigation" in window, app.children.length]',
    ),
  ).toEqual(['error', shown, false, 1]);
  return shown;
}

test('on this machine’s own name it asks for no configuration', async () => {
  const { page } = await newPage({ width: 360 });
  const asked: string[] = [];
  // The listener has to be in place before the page is opened. Attached later it would miss the
  // first requests, and the empty list below would prove nothing.
  page.on('request', (request) => asked.push(request.url()));
  await page.goto('/operational/');
  expect(await reasonOnCard(page)).toContain('Mở cổng vận hành bằng quilo.localhost');
  expect(asked.filter((url) => url.endsWith('.json'))).toEqual([]);
  expect(await accessibilityFaults(page)).toEqual([]);
  // On the same host, the query parameter alone leads to a different reason.
  await page.goto('/operational/?qaMock');
  expect(await reasonOnCard(page)).toContain('Tham số kiểm thử');
});

test('whatever is wrong ends in the card, and "Thử lại" begins anew', async () => {
  const { page } = await (await newCloud()).visit();
  const faults = [
    ['firebase-config.json', { status: 404 }, 'Không đọc được ./firebase-config.json (HTTP 404).'],
    ['firebase-config.json', { json: { projectId: 'other' } }, 'Firebase config không khớp'],
    ['production-load-order.json', { json: ['programs.js'] }, 'thiếu auth.js ở cuối.'],
    ['production-load-order.json', { json: ['programs.js', '../app.js', 'auth.js'] }, 'Có đường dẫn script'],
    ['production-load-order.json', { json: ['<b>x.js', 'auth.js'] }, 'Không tải được production/<b>x.js'],
    ['operational-settings.json', { json: { policy: 'read-only' } }, 'Cấu hình chỉ đọc'],
    ['production/auth.js', { body: '' }, 'Không khởi tạo được OEAuth production.'],
    ['operational-provider.js', { body: '' }, 'Provider không xác nhận chính sách chỉ đọc.'],
    ['workflows.js', { status: 404 }, 'Không tải được workflows.js'],
  ] as const;
  // Each round spoils one file for a single request and opens the page afresh, so the next round
  // meets the real file again and one fault at a time is seen. The reason need only be a part of
  // the text on the card.
  for (const [file, answer, reason] of faults) {
    await page.route(`**/operational/${file}`, (route) => route.fulfill(answer), { times: 1 });
    await page.goto('/operational/');
    expect(await reasonOnCard(page)).toContain(reason);
  }
  // The page's globals are gone with each navigation, so this reads the failures of the last round
  // alone. It holds because the workflows.js case stands last in the table; a case added after it
  // changes the expected list.
  expect(await page.evaluate('__quiloLoadFailures')).toEqual(['workflows.js']);
  // The spoiled answer was good for one request and is used up, so this second attempt gets the
  // real workflows.js and can reach the form.
  await page.getByRole('button', { name: 'Thử lại' }).click();
  await page
    .locator('html[data-operational-ready=true][data-read-only=true] #operational-login-form')
    .waitFor();
});

test('the sign-in screen says why nobody gets in', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.visit({ width: 360 });
  await page.route('**/vendor/firebase.js', (route) => route.abort(), { times: 1 });
  await page.goto('/operational/');
  await page.getByRole('heading', { name: 'Chưa thể kết nối' }).waitFor();
  expect(await page.locator('form').count()).toBe(0);

  // Set before the retry, because that is when the settings are read again. The file comes from
  // the build output, so a build must exist under dist before this test runs.
  await page.route('**/operational-settings.json', (route) =>
    route.fulfill({ path: 'dist/hosting/public/operational/operational-settings.json' }),
  );
  await page.getByRole('button', { name: 'Thử lại' }).click();
  await submitSignIn(page, 'nguoi-moi@quilo.example', 'wrong');
  await page.getByText('Email hoặc mật khẩu không đúng.').waitFor();
  expect(await page.getByLabel('Email').inputValue()).toBe('nguoi-moi@quilo.example');
  expect(await accessibilityFaults(page)).toEqual([]);

  // The right password is not enough: this account signs in and is then shown that it has no
  // access. Signing out brings back the form that the next account needs.
  await submitSignIn(page, 'nguoi-moi@quilo.example', seedPassword);
  await page.getByRole('heading', { name: 'Tài khoản chưa có quyền truy cập' }).waitFor();
  await page.getByRole('button', { name: 'Đăng xuất' }).click();

  // The packaged settings prove no reference key.
  await submitSignIn(page, 'hoc-vien-a@quilo.example', seedPassword);
  expect(await said(page)).toContain('Chưa xác nhận khóa tham chiếu học liệu');
  // The learner is stopped before the app has asked for a single assignment list, and not merely
  // shown an empty one.
  expect(cloud.count('call', 'learnerAssignmentList')).toBe(0);
});
