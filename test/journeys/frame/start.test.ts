/*
 * Checks what a reader sees and can do on the portal between the first paint and the moment its
 * scripts have run. One helper holds the scripts back and hands out the function that frees them;
 * another records from inside the page what each painted frame showed, and a third compares that
 * record with the final page. The recorder has to be installed before the page is opened, and the
 * scripts are freed after the early reading, typing or clicking is done. The last test instead
 * counts how often one inline script runs across two sign-ins.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { password } from '../../../demo/settings';
import { newPage } from '../../support/browser';

/** Opens the portal while its first deferred script, and so every later one, is held back. Answers how to let them go. */
async function openWithoutScripts(page: Page, address = '/lms/'): Promise<() => void> {
  // The empty function satisfies the compiler until the next line. A promise runs its executor at
  // once, so by the time of the return this variable already holds the real resolver.
  let release = () => {};
  const released = new Promise<void>((done) => (release = done));
  await page.route('**/programs.js', (route) => released.then(() => route.continue()));
  // Waiting for the load event, as goto does by default, would hang here, since the held script
  // delays that event until the caller lets go.
  await page.goto(address, { waitUntil: 'commit' });
  // The state turns interactive when the HTML is parsed but before deferred scripts run, which is
  // exactly the moment the tests want to look at.
  await page.waitForFunction(() => document.readyState === 'interactive');
  return release;
}

/** From now on every page notes each text that any of its frames has shown. */
async function noteTexts(page: Page): Promise<void> {
  // An init script runs in each new document before the page's own scripts, so the set starts
  // empty again after a reload and a later check covers that load alone. While the element
  // quilo-boot is there, or dc-root is not, textsNow answers an empty list and nothing is noted.
  await page.addInitScript(`
    globalThis.shown = new Set();
    globalThis.textsNow = () => {
      const root = !document.getElementById('quilo-boot') && document.getElementById('dc-root');
      return root ? root.innerText.split('\\n') : [];
    };
    // A new observer of sizes is called last in a frame, right before it is painted.
    const look = () => {
      new ResizeObserver((_, observer) => {
        observer.disconnect();
        textsNow().forEach((text) => shown.add(text));
      }).observe(document.documentElement);
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);`);
}

/**
 * Waits for a text of the finished page, then answers the lines that some frame showed and the
 * page no longer has. With A and B noted and only A there now, the answer is B; an empty list
 * means nothing was taken back.
 */
async function vanishedTexts(page: Page): Promise<string[]> {
  await page.getByText('Ngày hội kể chuyện').first().waitFor();
  return page.evaluate('((now) => [...shown].filter((text) => !now.includes(text)))(textsNow())');
}

test.each([360, 1440])(
  'at %i px a visitor reads before the scripts have run, and no word is taken back',
  async (width) => {
    const { page, errors } = await newPage({ width });
    await noteTexts(page);
    const release = await openWithoutScripts(page);
    await page.getByRole('heading', { level: 1 }).waitFor();
    // At least one frame must be noted before the release. Otherwise the scripts could replace the
    // early text unseen, and the comparison below would have nothing to find.
    await page.waitForFunction('shown.size > 0');
    // Proves that the heading above came without the scripts: the global they bring is still
    // undefined.
    expect(await page.evaluate('[typeof OEAuth, document.getElementById("quilo-boot")]')).toEqual([
      'undefined',
      null,
    ]);
    release();
    expect(await vanishedTexts(page)).toEqual([]);
    expect(errors).toEqual([]);
  },
);

test('who is signed in never sees the visitor’s header, nor a visitor the headline that was replaced', async () => {
  const { page, errors } = await newPage();
  await noteTexts(page);
  await page.goto('/lms/');
  // Storage belongs to the origin, so the page has to be opened once before the account can be
  // written; the reload then starts as that account.
  await page.evaluate(() => localStorage.setItem('quiloAndroidDemo-account', 'demo-admin'));
  await page.reload();
  expect(await vanishedTexts(page)).toEqual([]);

  await page.getByRole('link', { name: /^Quản trị — / }).waitFor();
  // The areas were compiled beside the page. Had that failed, it would only be slower, and nothing else would tell.
  expect(await page.evaluate("typeof document.querySelector('script[data-compiles]').run")).toBe('function');
  // The headline is saved while the administrator is still signed in, and the sign-out waits for
  // it. The reload below is then a visitor's, and an old headline painted for even one frame would
  // be listed as vanished.
  await page.evaluate(`OEAuth.data
    .saveSiteContent({ type: 'home', key: 'hero', status: 'published', data: { line1: 'Mùa hè mới' } })
    .then(() => OEAuth.signOut())`);
  await page.reload();
  await page.getByRole('heading', { level: 1, name: 'Mùa hè mới' }).waitFor();
  expect(await vanishedTexts(page)).toEqual([]);
  expect(errors).toEqual([]);
});

test('an address that names a page shows nothing else first', async () => {
  const { page } = await newPage();
  const release = await openWithoutScripts(page, '/lms/#nhan-dien');
  // A count does not wait, so this reads the page as it stands while the scripts are still held.
  expect(await page.locator('#dc-root').count()).toBe(0);
  release();
  await page.locator('#quilo-boot').waitFor({ state: 'detached' });
});

test('a sign-in that is typed and sent before the provider has come goes through, and brings the areas', async () => {
  const { page, errors } = await newPage();
  const release = await openWithoutScripts(page);
  await page.getByRole('link', { name: 'Đăng nhập', exact: true }).click();
  await page.getByLabel('Email').fill('quan-tri@quilo.example');
  await page.getByLabel('Mật khẩu').fill(password);
  await page.keyboard.press('Enter');
  // This label appears while the scripts are held, so the form was certainly sent before the
  // provider came.
  await page.getByRole('button', { name: 'Đang kiểm tra…' }).waitFor();
  release();
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
  await page.locator('[data-site-row]').first().waitFor();
  expect(errors).toEqual([]);
});

test('what is typed before the provider has come stays, with the caret', async () => {
  const { page } = await newPage();
  const release = await openWithoutScripts(page);
  await page.getByRole('link', { name: 'Đăng nhập', exact: true }).click();
  await page.getByLabel('Email').fill('giao-');
  release();
  await page.getByText('giao-vien@quilo.example').first().waitFor();
  // The keys go to whatever has the focus. The result is “giao-vien” only if the text, the focus
  // and the caret all survived; a caret put back at the start would give “viengiao-”.
  await page.keyboard.type('vien');
  expect(await page.getByLabel('Email').inputValue()).toBe('giao-vien');
});

test.each([
  ['Kiểm tra trình độ miễn phí', '#dang-ky', false],
  ['Khoá học', '#chuong-trinh', true],
])('“%s” leads to its section before the scripts have run, and a name typed below stays', async (...way) => {
  const [name, section, isInMenu] = way;
  const { page, errors } = await newPage({ width: 360, height: 740 });
  const release = await openWithoutScripts(page);
  if (isInMenu) await page.getByRole('button', { name: 'Mở menu' }).click();
  const links = isInMenu ? page.getByRole('dialog', { name: 'Menu trang' }) : page.getByRole('main');
  await links.getByRole('link', { name, exact: true }).click();
  const top = () => page.locator(section).evaluate((one) => Math.round(one.getBoundingClientRect().top));
  // Scrolling may take a while, so the position is polled. The section must come to within 120
  // pixels of the top edge, and the next line checks that it has not gone past it.
  await expect.poll(top).toBeLessThan(120);
  expect(await top()).toBeGreaterThanOrEqual(0);

  const field = page.locator('#dang-ky').getByLabel('Họ và tên');
  await field.pressSequentially('Đỗ Thanh');
  release();
  await page.getByText('Ngày hội kể chuyện').first().waitFor({ state: 'attached' });
  await page.waitForLoadState('load');
  await page.keyboard.type(' Hằng');
  expect(await field.inputValue()).toBe('Đỗ Thanh Hằng');
  expect(errors).toEqual([]);
});

test('the areas are not evaluated for a visitor, and once for all who sign in afterwards', async () => {
  const { page, errors } = await newPage();
  await page.route('**/lms/', async (route) => {
    const html = await (await route.fetch()).text();
    // The “$&” puts the matched tag end back, so the counter becomes the first statement inside
    // that script. If the tag were not found, the count would stay 0 and the check for 1 would
    // fail.
    const body = html.replace('data-name="./areas.js">', '$&globalThis.areaRuns += 1;');
    await route.fulfill({ contentType: 'text/html; charset=utf-8', body });
  });
  await page.addInitScript('globalThis.areaRuns = 0');
  await page.goto('/lms/');
  await page.getByText('Ngày hội kể chuyện').first().click();
  await page.getByRole('link', { name: 'Đăng nhập', exact: true }).click();
  await page.getByLabel('Email').waitFor();
  expect(await page.evaluate('areaRuns')).toBe(0);

  for (const turn of [1, 2]) {
    await page.getByLabel('Email').fill('quan-tri@quilo.example');
    await page.getByLabel('Mật khẩu').fill(password);
    await page.keyboard.press('Enter');
    await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
    await page.locator('[data-site-row]').first().waitFor();
    // Running the script again for the second sign-in in the same document would make this 2.
    expect(await page.evaluate('areaRuns'), `sign-in ${turn}`).toBe(1);
    await page.getByRole('button', { name: 'Đăng xuất' }).click();
    await page.getByRole('link', { name: 'Đăng nhập', exact: true }).click();
  }
  expect(errors).toEqual([]);
});
