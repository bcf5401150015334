/*
 * Signs in and out of the site in a browser and checks where each role lands, what a failed
 * sign-in leaves in the form, and how pages behave under separate public and staff addresses.
 * openLogin leads from the website to the form and fillIn submits it; tests that start at the
 * staff address need fillIn alone. withAddresses answers both hosts from the one test server, so
 * it has to be set before the first visit to either. The last test replaces the provider's script,
 * so that the test itself decides when the sign-in is answered and which classes remain.
 */
import type { BrowserContext, Page, Route } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { password } from '../../../demo/settings';
import { pageRoles, roleLabels } from '../../../src/provider/roles';
import { newPage } from '../../support/browser';

const email = (page: Page) => page.getByLabel('Email');
const header = (page: Page) => page.getByRole('banner');

/**
 * Replaces whatever both fields hold, so it also serves for a second try after a failure. It does
 * not wait for the outcome: the caller has to wait for what it expects next.
 */
async function fillIn(page: Page, account: string, secret = password): Promise<void> {
  await email(page).fill(`${account}@quilo.example`);
  await page.getByLabel('Mật khẩu').fill(secret);
  await page.getByLabel('Mật khẩu').press('Enter');
}

async function openLogin(page: Page): Promise<void> {
  await page.goto('/lms/');
  // The bar for changing the role lies over the page's own buttons on small screens.
  await page.getByLabel('Đóng bộ chọn tài khoản demo').click();
  // isVisible answers at once instead of waiting, so a layout that shows no menu button simply
  // skips this step.
  if (await page.getByLabel('Mở menu').isVisible()) await page.getByLabel('Mở menu').click();
  await page.getByRole('link', { name: /^Đăng nhập/ }).click();
}

test.each([
  { account: 'quan-tri', chip: 'Quản trị', home: 'Quản trị trung tâm' },
  { account: 'giao-vien', chip: 'Cổng giáo viên', home: 'Cổng giáo viên' },
  { account: 'hoc-vien-a', chip: 'Cổng học viên' },
  { account: 'phu-huynh', chip: 'Cổng phụ huynh' },
])('$account signs in, lands at home, is still known after a reload, and signs out', async (role) => {
  const { page, errors } = await newPage();
  await openLogin(page);
  await fillIn(page, role.account);
  // The locator is looked up anew at each use. One constant therefore serves before the reload,
  // after it, and for the count of zero after the sign-out.
  const account = header(page).getByRole('link', { name: `${role.chip} — ` });
  await account.waitFor();
  // The first round checks the page right after the sign-in, the second the same page after a
  // reload.
  for (const again of [false, true]) {
    if (again) {
      // The address names no page here, so a visit begins on the website.
      await page.reload();
      await account.click();
    }
    // Two roles are recognised by the current entry of a menu, the other two by the name of the
    // navigation itself. That name must match exactly, as a plain string would also match longer
    // names that contain it.
    if (role.home) await page.locator('nav [aria-current="page"]', { hasText: role.home }).waitFor();
    else await page.getByRole('navigation', { name: role.chip, exact: true }).waitFor();
  }

  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  await header(page).getByRole('link', { name: 'Đăng nhập' }).waitFor();
  // count does not wait, so this holds only because the line before has seen the signed-out
  // header.
  expect(await account.count()).toBe(0);
  // A session that was merely hidden, not ended, would come back with this reload.
  await page.reload();
  await header(page).getByRole('link', { name: 'Đăng nhập' }).waitFor();
  expect(errors).toEqual([]);
});

test('a wrong password is told, and what was typed stays', async () => {
  const { page } = await newPage({ width: 360, height: 740 });
  await openLogin(page);
  // The account is one that signs in elsewhere in these tests, so the password alone is at fault.
  await fillIn(page, 'giao-vien', 'sai');
  await page.getByRole('alert').getByText('Tài khoản demo hoặc mật khẩu chưa đúng.').waitFor();
  expect(await email(page).inputValue()).toBe('giao-vien@quilo.example');
  await page.getByRole('link', { name: 'Quên mật khẩu?' }).click();
  await page.getByRole('alert').getByText('Không gửi được email đặt lại. Liên hệ quản trị viên.').waitFor();
  await fillIn(page, 'giao-vien');
  await page.getByRole('button', { name: 'Cổng giáo viên' }).waitFor();
});

/** The site under its public and staff addresses. */
async function withAddresses(context: BrowserContext): Promise<void> {
  // Set on the context, this covers its pages as a whole, and a route set on a single page still
  // goes first. Two tests below rely on that order.
  await context.route(/^https:\/\/(staff\.)?quilo\.example\//, async (route: Route) => {
    const { pathname } = new URL(route.request().url());
    // `/` becomes `/lms/` and `/auth.js` becomes `/lms/auth.js`, while paths that begin with
    // `/lms/` or `/demo-` stay as they are. The query is dropped, and a fragment is not part of a
    // request at all.
    const path = pathname === '/' ? '/lms/' : pathname.replace(/^\/(?!lms\/|demo-)/, '/lms/');
    // The content comes from the test server, but the page still believes itself at the address it
    // asked for.
    await route.fulfill({ response: await route.fetch({ url: inject('origin') + path }) });
  });
}

const staff = 'https://staff.quilo.example/';

test('at the staff address a link to a page waits for the sign-in; other roles are sent to their own address', async () => {
  const { page, errors } = await newPage();
  await withAddresses(page.context());
  await page.goto(`${staff}#adminRoles`);
  await fillIn(page, 'quan-tri');
  const current = page.getByRole('navigation', { name: 'Mục quản trị' }).locator('[aria-current="page"]');
  // textContent waits until the entry exists, so it also waits for the sign-in to finish.
  expect(await current.textContent()).toBe('Phân quyền & người dùng');

  // From the same address with the same fragment, goto would not load the document again. The
  // blank page in between forces a full start with the session already there.
  await page.goto('about:blank');
  const fetched: string[] = [];
  // Has to listen before the visit begins, or early requests would be missed and the empty list
  // below would prove less.
  page.on('request', (request) => fetched.push(request.url()));
  await page.goto(`${staff}#adminRoles`);
  expect(await current.textContent()).toBe('Phân quyền & người dùng');
  // The website, with its picture, is not drawn on the way.
  expect(fetched.filter((address) => address.includes('home-hero'))).toEqual([]);

  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  await page.waitForURL('https://quilo.example/');
  await page.goto(staff);
  await fillIn(page, 'phu-huynh');
  await page.waitForURL('https://quilo.example/#phHome');
  // The sign-in at the staff address does not count at this one, so the form is filled a second
  // time before the portal shows.
  await fillIn(page, 'phu-huynh');
  await page.getByRole('navigation', { name: 'Cổng phụ huynh' }).waitFor();
  expect(errors).toEqual([]);
});

test('whoever comes back from the website finds the staff’s portal as it was', async () => {
  const { page, errors } = await newPage();
  await withAddresses(page.context());
  await page.goto(staff);
  await fillIn(page, 'quan-tri');
  const current = page.getByRole('navigation', { name: 'Mục quản trị' }).locator('[aria-current="page"]');
  expect(await current.textContent()).toBe('Quản trị trung tâm');

  // The tests' browser keeps no page for the way back. When the other address is aborted, this one stays as it was left.
  const left: string[] = [];
  // This page's route goes before the one on the context, so the public address is cut off while
  // the staff address is still served.
  await page.route('https://quilo.example/**', (route) => {
    left.push(route.request().url());
    return route.abort('aborted');
  });
  await page.getByRole('link', { name: 'Chính sách bảo mật' }).press('Enter');
  await expect.poll(() => left).toEqual(['https://quilo.example/']);
  // The page was never really left, so the events that a return would bring are sent by hand.
  await page.evaluate(() => {
    for (const event of ['pageshow', 'focus']) dispatchEvent(new Event(event));
  });
  await page.getByRole('link', { name: 'Lớp & ghi danh' }).first().click();
  await expect.poll(() => current.textContent()).toBe('Lớp & ghi danh');
  // A length still at one shows that neither the return nor the click has tried to go to the
  // public address again.
  expect([left.length, errors]).toEqual([1, []]);
});

/** In place of the site's provider: one that the test tells what to say. */
const toldProvider = `
  const state = { status: 'loading', mode: 'firebase', user: null, error: '' };
  let classes = ['A1-02', 'B2-01'], tell = () => {};
  const rows = () => classes.map((code) => ({ id: code, code }));
  const none = async () => [];
  globalThis.OEAuth = {
    state, pageRoles: ${JSON.stringify(pageRoles)}, roleLabels: ${JSON.stringify(roleLabels)}, seedAccounts: [],
    data: {
      myClasses: async () => rows(), listSessionsRange: none, publicSiteContent: none, watchMyUser: () => () => {},
      watchMyMembership(onSnapshot) { tell = () => onSnapshot({ kind: 'classes', rows: rows() }); tell(); return () => {}; },
    },
    dropOpenFiles() {},
  };
  globalThis.told = {
    signedIn() {
      Object.assign(state, { status: 'signed', user: { uid: 'gv1', role: 'gv', name: 'Lê Minh Châu', email: '' } });
      dispatchEvent(new CustomEvent('oe-auth', { detail: state }));
    },
    classes(...left) { classes = left; tell(); },
  };
`;

test('a page opened before the provider has answered waits, then shows; a class taken away is told', async () => {
  const { page, errors } = await newPage({ width: 768, height: 900 });
  await withAddresses(page.context());
  // Must stand before the visit, since the provider's script is loaded with the page.
  await page.route('**/auth.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: toldProvider }),
  );
  await page.goto(`${staff}#adminSchedule`);
  await page.getByRole('heading', { name: 'Đang kiểm tra đăng nhập…' }).waitFor();
  // Until now the state says `loading`. This fills the same state object with a signed-in teacher
  // and announces it with an `oe-auth` event.
  await page.evaluate('told.signedIn()');
  await page.getByRole('button', { name: 'Cổng giáo viên' }).click();
  expect(await page.locator('[aria-current="page"]').textContent()).toBe('Lịch học');
  await page.keyboard.press('Escape');

  // The list shrinks from A1-02 and B2-01 to A1-02, and the watcher that the page has registered
  // is called again. The notice therefore has to come from comparing the new rows with the old.
  await page.evaluate('told.classes("A1-02")');
  const notice = page.getByRole('status').filter({ hasText: 'Lớp B2-01 vừa được trung tâm cập nhật' });
  await notice.waitFor();
  await page.getByRole('button', { name: 'Đóng thông báo' }).click();
  await notice.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});
