/*
 * Drives the website, the portal and the phone pages in a browser to check that they can be used
 * by mouse, by keyboard, in high contrast and with a screen reader. Most tests start from a
 * visitor on the website or an administrator who has signed in but not yet entered the portal, and
 * walk on through real links and keys. Focus is polled, because it moves some time after the key
 * press. Scans by axe-core return lists of faults that must be empty, so a failure prints what was
 * found.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accessibilityFaults } from '../../support/axe';
import { newPage } from '../../support/browser';
import { newCloud, open } from '../../support/cloud';
import { button, drawn } from '../../support/page';
import { newPhone, signIn } from '../../support/phone';
import { takeRole } from '../../support/portal';
import { addDialogForms } from '../../support/portal/dialog-forms';

/**
 * Waits for the main heading, so callers can act on a drawn page at once. The options go to
 * newPage unchanged.
 */
async function visitor(as: Parameters<typeof newPage>[0] = {}): Promise<Page> {
  const { page } = await newPage(as);
  await page.goto('/lms/');
  await page.getByRole('heading', { level: 1 }).waitFor();
  return page;
}

/** Signed in, and still on the website. */
async function administrator(width: number): Promise<Page> {
  const page = await visitor({ width });
  await takeRole(page, 'Quản trị');
  await page.locator('#oe-go-portal').waitFor();
  return page;
}

/**
 * The name must match exactly, and the search is limited to the footer, since the same words may
 * also stand in a link elsewhere on the page.
 */
const footerLink = (page: Page, name: string) =>
  page.getByRole('contentinfo').getByRole('link', { name, exact: true });

/**
 * Returns a polling assertion, so callers must await a matcher on it. Focus is described by tag
 * and trimmed text, as in "H1 IELTS"; when nothing has focus the browser reports the body, which
 * reads as "nothing".
 */
function focusOf(page: Page) {
  const focused = () => {
    const { tagName, textContent } = document.activeElement ?? document.body;
    return tagName === 'BODY' ? 'nothing' : `${tagName} ${textContent?.trim()}`;
  };
  return expect.poll(() => page.evaluate(focused));
}

test.each([1024, 1440])(
  'at %i px a plain mouse finds every entry of the administrator’s row',
  async (width) => {
    const page = await administrator(width);
    await page.locator('#oe-go-portal').click();
    const menu = page.getByRole('navigation', { name: 'Mục quản trị' });
    const [back, on] = [menu.getByLabel('Xem các mục trước'), menu.getByLabel('Xem các mục sau')];
    // Not by Playwright's clicks, which scroll to what no mouse could reach.
    const inView = () =>
      menu.getByRole('link').evaluateAll((links) =>
        links
          .filter((link) => {
            // An entry counts only if the topmost element 8 px inside both of its ends is the link
            // itself. For a link from 100 to 200 px the points are 108 and 192, so one that is cut
            // off at the edge or lies under an arrow is left out.
            const { left, right, top, bottom } = link.getBoundingClientRect();
            return [left + 8, right - 8].every(
              (x) => document.elementFromPoint(x, (top + bottom) / 2) === link,
            );
          })
          .map((link) => link.textContent),
      );
    await on.waitFor();
    // The arrow back is missing at the start of the row, as the arrow on is at its end.
    expect(await back.count()).toBe(0);
    const seen = new Set(await inView());
    while (!seen.has('Thiết lập')) {
      await on.click();
      // Waits for an entry not seen before, since the row may still be moving after the click. If
      // an arrow brings nothing new, the test fails here instead of looping forever.
      await expect.poll(async () => (await inView()).some((entry) => !seen.has(entry))).toBe(true);
      for (const entry of await inView()) seen.add(entry);
    }
    // Entries are gathered at each stop, so an arrow that jumped past one would leave fewer than
    // 13.
    expect(seen.size).toBe(13);
    await on.waitFor({ state: 'detached' });
    await back.click();
    await on.waitFor();
  },
);

test('focus goes to the heading of a new page, subject or section, and Tab goes on from there', async () => {
  const page = await visitor();
  // Merely opening the site must not move the focus; only following a link does.
  await focusOf(page).toBe('nothing');
  await footerLink(page, 'Kindergarten (4 – 6 tuổi)').press('Enter');
  await focusOf(page).toBe('H1 Kindergarten');
  await footerLink(page, 'IELTS (12 tuổi trở lên)').press('Enter');
  await focusOf(page).toBe('H1 IELTS');
  await page.keyboard.press('Tab');
  // If focus had been left at the top of the document, Tab would land in the header and this count
  // would be 0.
  expect(await page.locator('main :focus').count()).toBe(1);
  await page.getByRole('banner').getByRole('link', { name: 'Giáo viên' }).press('Enter');
  // This link leads to a section, so its own h2 takes the focus and not the heading of a page.
  await page.locator('#giao-vien h2:focus').waitFor();
  await page.locator('#oe-go-login').press('Enter');
  await focusOf(page).toBe('H1 Đăng nhập');
});

test('focus goes to a page of the portal that was picked in the row', async () => {
  const page = await administrator(1440);
  await page.locator('#oe-go-portal').press('Enter');
  await page.locator('main h1:focus').waitFor();
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().press('Enter');
  await focusOf(page).toBe('H1 Nội dung website');
});

test('the quiz is answered by keyboard alone, each question in focus as it comes', async () => {
  const page = await visitor({ width: 360, height: 640 });
  await footerLink(page, 'Tìm lộ trình phù hợp').press('Enter');
  await page.getByRole('button', { name: /^12 – 17 tuổi/ }).press('Enter');
  // The age picked above answers question 1, so the loop covers the other three.
  for (const step of [2, 3, 4]) {
    await page.getByText(`Câu ${step} / 4`).waitFor();
    // Tab starts from whatever has focus, so the new heading must have it before the key is
    // pressed. Otherwise Tab would set out from the previous question.
    await page.locator('.quiz-card h2:focus').waitFor();
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
  }
  await focusOf(page).toBe('H2 Discovery');
  expect(await accessibilityFaults(page)).toEqual([]);
});

test('the ticker stops in focus; under reduced motion it stands whole', async () => {
  const page = await visitor({ width: 768, motion: true });
  const ticker = page.getByRole('group', { name: 'Thông tin nổi bật' });
  // The subtree option is needed to include animations that run on elements inside the bar.
  const motion = () =>
    ticker.evaluate((bar) => bar.getAnimations({ subtree: true }).map((one) => one.playState));
  await page.mouse.move(100, 300);
  await expect.poll(motion).toEqual(['running']);
  await ticker.focus();
  // Read once without polling: the ticker has to be paused as soon as it has focus.
  expect(await motion()).toEqual(['paused']);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await expect.poll(motion).toEqual([]);
  // A difference of 0 means that no text is cut off, which matters once nothing scrolls it into
  // view.
  expect(await ticker.evaluate((bar) => bar.scrollWidth - bar.clientWidth)).toBe(0);
});

test('nothing in the signed-in website header overlaps or leaves the window, even in a wide font', async () => {
  const page = await administrator(1440);
  // The style stays for all the widths below, because the page is resized and never loaded again.
  await page.addStyleTag({ content: ':root { --ql-font: "DejaVu Sans", Verdana, sans-serif !important }' });
  for (const width of [1024, 1100, 1180, 1280, 1340, 1440]) {
    await page.setViewportSize({ width, height: 800 });
    await drawn(page);
    const crowded = () =>
      page.locator('[data-nav] :is(a, button)').evaluateAll((controls) =>
        controls
          .filter((control, index) => {
            // The text's own width is used, since it can stick out of its box. With left 100 and
            // width 80 the end is 180, so a neighbour at 183 is too near and one at 184 is just
            // far enough. The last control is measured against the window's edge.
            const end = control.getBoundingClientRect().left + control.scrollWidth;
            const box = control.getBoundingClientRect();
            const next = controls[index + 1]?.getBoundingClientRect().left ?? innerWidth;
            return end + 4 > next || box.height > 56;
          })
          .map((control) => control.textContent?.trim()),
      );
    await expect.poll(crowded, { message: `at ${width} px` }).toEqual([]);
  }
});

/** One page of each kind: its link in the footer and, for some, the link that leads on from there. */
const websitePages: readonly (readonly [name: string, onward?: string])[] = [
  ['Kindergarten (4 – 6 tuổi)'],
  ['IELTS (12 tuổi trở lên)'],
  ['STEM — đang xây dựng'],
  ['Câu chuyện thương hiệu'],
  ['Tài liệu & học liệu'],
  ['Tài liệu & học liệu', '.doc-set a[target=_self]'],
  ['Hệ sinh thái RVK'],
  ['Hệ thống cơ sở'],
  ['Tin tức & sự kiện'],
  ['Tin tức & sự kiện', '.news-card'],
  ['Học phí & ưu đãi'],
  ['Tuyển dụng giáo viên'],
  ['Tìm lộ trình phù hợp'],
  ['Liên hệ & đặt lịch'],
  ['Điều khoản'],
  ['Cổng học viên (LMS)'],
];

test.each([360, 1440])('at %i px axe-core finds nothing on the website or the sign-in', async (width) => {
  const page = await visitor({ width });
  await page.getByRole('contentinfo').waitFor();
  const faults = await accessibilityFaults(page);
  const follow = async (link: Locator) => {
    // Pressing a key on the link first takes focus away from the old heading, so the wait below
    // can only be met by the next page.
    await link.press('Enter');
    await page.locator('main h1:focus').waitFor();
  };
  for (const [name, onward] of websitePages) {
    await follow(footerLink(page, name));
    if (onward) await follow(page.locator(onward).first());
    // The frame was scanned once above, so here only the main part is. The link's name is put
    // before each fault to tell which page it belongs to.
    faults.push(...(await accessibilityFaults(page, 'main')).map((fault) => `${name}: ${fault}`));
  }
  expect(faults).toEqual([]);
});

test.each([360, 1440])('at %i px axe-core finds nothing in the editor', async (width) => {
  const page = await administrator(1440);
  await page.locator('#oe-go-portal').click();
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
  // The window is narrowed only now, because the entry was picked from the row of the wide layout.
  await page.setViewportSize({ width, height: 900 });
  await page.locator('[data-site-row]').first().waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  await page.getByRole('tab', { name: 'Phần đầu trang chủ', exact: true }).click();
  await page.locator('#oe-site-edit-home-hero').press('Enter');
  await page.locator('#oe-site-save').waitFor();
  expect(await accessibilityFaults(page, '#oe-modal')).toEqual([]);
});

test('axe-core finds nothing in the menu’s drawer, in a dialog or in its question', async () => {
  const { page } = await newPage({ width: 360 });
  await addDialogForms(page);
  await page.goto('/lms/');
  await page.getByRole('button', { name: 'Mở menu' }).click();
  await page.getByRole('dialog').waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  await page.keyboard.press('Escape');
  // Or the focus that goes back to the menu's button would take the next key with it.
  await page.locator('#oe-mkt-nav-btn:focus').waitFor();
  await page.getByRole('button', { name: 'Mở buổi học' }).press('Enter');
  await page.getByRole('button', { name: 'Sửa' }).click();
  // Something must be typed, or Escape would have no reason to ask and no question would appear to
  // be scanned.
  await page.getByLabel('Phòng').fill('A1');
  await page.keyboard.press('Escape');
  await page.getByRole('alertdialog').waitFor();
  expect(await accessibilityFaults(page, '#oe-modal')).toEqual([]);
});

test('high contrast shows which one of several is chosen', async () => {
  const [phone, portal] = [await newPhone(), await (await newCloud()).signIn('demo-gv')];
  await signIn(phone.page, 'gv');
  for (const { page } of [phone, portal]) {
    await page.emulateMedia({ forcedColors: 'active' });
    // Takes the current entries together with the links and buttons that are not current, so that
    // their grounds can be compared.
    const entries = page
      .getByRole('navigation')
      .locator('[aria-current=page], :is(a, button):not([aria-current])');
    const grounds = await entries.evaluateAll((all) =>
      all.map((one) => [one.ariaCurrent === 'page', getComputedStyle(one).backgroundColor] as const),
    );
    const chosen = grounds.filter(([isCurrent]) => isCurrent).map(([, ground]) => ground);
    // Without a current entry the next check would compare with an empty list and pass for
    // nothing.
    expect(chosen.length).toBeGreaterThan(0);
    // Forced colours replace the page's own, so a chosen entry must still have a ground that no
    // other entry shares.
    expect(grounds.filter(([isCurrent, ground]) => !isCurrent && chosen.includes(ground))).toEqual([]);
  }
});

test('no two buttons of the office’s lists sound the same', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  for (const [key, action] of [
    ['adminHome', 'Chấm bài'],
    ['adminSettings', 'Sửa'],
    ['adminStaff', 'Hồ sơ'],
    ['adminMaterials', 'Theo buổi'],
    ['adminRoles', 'Thu hồi'],
  ] as const) {
    await open(page, key);
    const buttons = button(page.getByRole('main'), action);
    // Waits for a second button, since a list with only one could not show a repeated description.
    await buttons.nth(1).waitFor();
    const heard = await buttons.evaluateAll((all) =>
      all.map((one) => document.getElementById(one.getAttribute('aria-describedby') ?? '')?.textContent),
    );
    // A set drops repeats: A, B, A becomes A, B and the lists differ. Two buttons without a
    // description both give undefined, so they fail as well.
    expect(heard, key).toEqual([...new Set(heard)]);
  }
});
