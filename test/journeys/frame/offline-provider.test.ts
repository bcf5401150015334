/*
 * Bundles the local provider and runs it on an otherwise empty page, to check its role picker, its
 * stored files and its behaviour without data. The bundle is built once before the tests; open
 * then answers the page, the script and the demo data from routes, so these need no files on the
 * server. A reload goes through the same routes, and what outlasts it has to come from the
 * browser's own storage.
 */
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { demoData } from '../../fixtures/local-provider';
import { newPage } from '../../support/browser';

let script = '';
beforeAll(async () => {
  // With `write` off the bundle stays in memory, and `define` puts the edition's name into the
  // code in place of `EDITION`.
  const { outputFiles } = await build({
    stdin: {
      contents: "import value from './src/provider/local/portal'; globalThis.OEAuth = value;",
      resolveDir: process.cwd(),
    },
    bundle: true,
    write: false,
    define: { EDITION: '"portal"' },
  });
  script = outputFiles[0]?.text ?? '';
});

/** An empty page that holds only the provider and notes what it announces. */
async function open(page: Page, data: unknown = demoData()): Promise<void> {
  // The listener comes before the provider's script, so that the first announcement is heard too.
  // It notes the user's id and whether the event carries the very state object that the provider
  // exposes. The empty icon spares a request that could fail and be noted as an error.
  const html = `<!doctype html><meta charset="utf-8"><title>Quilo</title><link rel="icon" href="data:,"><script>
    heard = [];
    addEventListener('oe-auth', ({ detail }) => heard.push([detail.user?.uid, detail === OEAuth.state]));
  </script><script src="/provider.js"></script>`;
  await page.route('**/provider.html', (route) => route.fulfill({ contentType: 'text/html', body: html }));
  await page.route('**/provider.js', (route) =>
    route.fulfill({ contentType: 'text/javascript; charset=utf-8', body: script }),
  );
  await page.route('**/demo-data.json', (route) =>
    data ? route.fulfill({ json: data }) : route.fulfill({ status: 404 }),
  );
  await page.goto('/provider.html');
}

const state = (page: Page) => page.evaluate(() => globalThis.OEAuth?.state);

test('the role picker changes the account, and the next load remembers it', async () => {
  const { page, errors } = await newPage({ width: 360 });
  await open(page);
  const bar = page.locator('#quilo-android-demo-picker');
  const roles = page.getByRole('combobox');
  expect(await roles.locator('option').allTextContents()).toEqual([
    'Chọn vai trải nghiệm',
    'Quản trị',
    'Giáo viên',
    'Học viên',
    'Phụ huynh',
  ]);
  expect((await bar.boundingBox())?.width).toBeLessThanOrEqual(360 - 36);

  const said: string[] = [];
  // Dismissing refuses the change, so both rounds leave the account as it was.
  page.on('dialog', async (dialog) => {
    said.push(dialog.message());
    await dialog.dismiss();
  });
  // Unsaved changes are reported in both rounds. The first is busy as well, and only the busy
  // message may come.
  for (const busy of [true, false]) {
    await page.evaluate((isBusy) => {
      Reflect.set(window, 'QuiloNavigation', { isBusy: () => isBusy, hasUnsavedChanges: () => true });
    }, busy);
    await roles.selectOption('Giáo viên');
  }
  expect(said).toEqual([
    'Đang lưu hoặc tải tệp. Chờ thao tác hoàn tất rồi đổi vai.',
    'Đổi vai demo sẽ bỏ thay đổi chưa lưu. Tiếp tục?',
  ]);
  // After a refusal the picker must not go on showing a role that was not taken.
  expect(await roles.inputValue()).toBe('');

  // With this object gone there is nothing to ask about, and the next choice goes straight
  // through.
  await page.evaluate(() => Reflect.deleteProperty(window, 'QuiloNavigation'));
  // The wait for the load is started together with the choice, since the reload could otherwise be
  // over before anyone listens.
  await Promise.all([page.waitForEvent('load'), roles.selectOption('Giáo viên')]);
  expect(await state(page)).toMatchObject({ status: 'signed', user: { uid: 'demo-gv' } });
  // The list starts empty with each load, so both entries belong to the page after the change.
  await expect
    .poll(() => page.evaluate(() => Reflect.get(window, 'heard')))
    .toEqual([
      ['demo-gv', true],
      ['demo-gv', true],
    ]);
  expect(await bar.isVisible()).toBe(false);
  await page.evaluate(() => globalThis.QuiloDemo?.showPicker());
  expect(await roles.inputValue()).toBe('demo-gv');
  expect(await roles.evaluate((select) => select === document.activeElement)).toBe(true);
  await page.getByRole('button', { name: 'Đóng bộ chọn tài khoản demo' }).click();
  expect(await bar.isVisible()).toBe(false);
  expect(errors).toEqual([]);
});

test('a file that a learner hands in survives a reload, until the demo is put back', async () => {
  const { page, errors } = await newPage();
  await open(page);
  await page.evaluate(async () => {
    const provider = globalThis.OEAuth;
    await provider?.signIn('demo-hv-b@quilo.example', provider.seedPassword);
    const file = new File(['Bài của Bình'], 'bai.txt', { type: 'text/plain' });
    await provider?.data.submitWork({ assignmentId: 'a-letter', classId: 'WAY-01', text: '' }, file);
  });
  await page.reload();
  // The id is the assignment and the learner joined by an underscore: `a-letter` and `demo-hv-b`.
  const work = { id: 'a-letter_demo-hv-b', assignmentId: 'a-letter', studentUid: 'demo-hv-b' };
  const read = () =>
    page.evaluate(async (request) => {
      const opened = await globalThis.OEAuth?.data.openSubmissionFile(request);
      // The file is fetched inside the page, and its name and text alone are handed out.
      return opened && [opened.fileName, await (await fetch(opened.href)).text()];
    }, work);
  expect(await read()).toEqual(['bai.txt', 'Bài của Bình']);

  // Without a listener Playwright dismisses dialogs, and the demo would not be put back.
  page.on('dialog', (dialog) => dialog.accept());
  await page.evaluate(() => globalThis.QuiloDemo?.showPicker());
  await Promise.all([page.waitForEvent('load'), page.getByTitle('Khôi phục dữ liệu demo').click()]);
  expect(await state(page)).toMatchObject({ status: 'anon', user: null });
  // The session and the stored file both have to go: no key and no database may remain.
  expect(await page.evaluate(async () => [localStorage.length, await indexedDB.databases()])).toEqual([
    0,
    [],
  ]);
  expect(errors).toEqual([]);
});

test('without the demo data there is nothing to do, and nothing breaks', async () => {
  const { page } = await newPage();
  await open(page, null);
  expect(await state(page)).toEqual({
    status: 'error',
    mode: 'offline',
    error: 'Chưa nạp được dữ liệu demo.',
  });
  // A provider that is absent altogether would give `x` here, so the empty list shows that it
  // stands there with empty data.
  expect(
    await page.evaluate(() => [Object.keys(globalThis.OEAuth?.data ?? { x: 1 }), typeof QuiloDemo]),
  ).toEqual([[], 'undefined']);
});
