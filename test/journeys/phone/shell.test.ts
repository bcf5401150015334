/*
 * Tests the frame around the screens: signing in, Back, drafts, locking during a write, searching
 * and paging lists, focus, and life inside the Android host. Where the real editors would get in
 * the way, the editors function is run in the page first and supplies small forms and a list of 35
 * rows, which the counts in the tests rely on. The app is then steered by clicks or through
 * QuiloNavigation and QuiloMobileBack. Operations of OEAuth.data are replaced where an answer has
 * to fail, change or wait.
 */
import { expect, test } from 'vitest';
import { password } from '../../../demo/settings';
import { newPhone, painted, signIn, tab } from '../../support/phone';

/** Editors of the tests: a form that can be saved, and a long list. */
function editors(): void {
  // Two special names and 33 numbered ones make 35 rows, four pages of ten. The first name has
  // markup in it, the second has Vietnamese marks for the search.
  const names = ['<b>Bảo</b>', 'Đỗ An', ...Array.from({ length: 33 }, (_, index) => `Học viên ${index + 1}`)];
  // Escaping the opening bracket is enough for these names, which contain neither quotes nor
  // ampersands.
  const safe = (text: string) => text.replaceAll('<', '&lt;');
  const rows = names
    .map((name) => `<div class="row" data-search="${safe(name)}">${safe(name)}</div>`)
    .join('');
  const screens: Record<string, string> = {
    submission: `<form data-editor="submission"><label>Bài làm<input name="text"></label>
      <button class="btn" type="submit">Nộp bài</button></form>`,
    people: `<section class="card"><div data-filter-group><input data-filter aria-label="Tìm hồ sơ">
      <span data-filter-count></span>
      ${rows}
      <div class="empty" data-filter-empty hidden>Không có</div></div></section>
      <button class="btn" data-go="submission" data-params='{"id":"a"}'>Mở bài</button>`,
  };
  // The id travels in the inline parameters to the render of content below and returns in the
  // label, so "Nhận xét A" tells which editor has opened.
  const trigger = (id: string) =>
    `<button class="btn" data-inline-editor="reportEdit" data-inline-params='{"id":"${id}"}' aria-expanded="false">Sửa ${id}</button>`;
  screens.materials = `<section class="card" data-filter-group><input data-filter aria-label="Tìm tài liệu">${rows}</section>`;
  screens.reports = ['A', 'B'].map((id) => `<article class="card">${trigger(id)}</article>`).join('');
  const content = {
    render: async (_: unknown, __: unknown, { params }: { params: { id: string } }) =>
      `<form data-editor="reportEdit"><label>Nhận xét ${params.id}<input></label></form>`,
  };
  const workflows = {
    render: async (_: unknown, __: unknown, { screen }: { screen: string }) => screens[screen] ?? null,
    install(
      app: HTMLElement,
      runtime: { markDraft(onDiscard: () => void): void; hasUnsavedChanges(): boolean; saved(): void },
    ) {
      // Listening on the app element also catches input in forms that are drawn later.
      app.addEventListener('input', ({ target }) => {
        const form = target instanceof HTMLInputElement ? target.form : null;
        // Only the first input marks the draft. The check keeps later keystrokes from marking it
        // again, and discarding resets the form to its drawn state.
        if (form?.dataset.editor && !runtime.hasUnsavedChanges()) runtime.markDraft(() => form.reset());
      });
    },
  };
  // Stays when the site brings editors of its own.
  Object.defineProperty(window, 'QuiloMobileWorkflows', { get: () => workflows, set() {} });
  Object.defineProperty(window, 'QuiloMobileContent', { get: () => content, set() {} });
}

test('signing in: one attempt at a time, a failure keeps what was typed, the phone remembers', async () => {
  const { page, errors, title } = await newPhone();
  // The spaces around the address must not matter. It is typed only once, so the second attempt
  // also proves that the failed one kept it.
  await page.getByLabel('Email').fill(' hoc-vien-a@quilo.example ');
  await page.getByLabel('Mật khẩu').fill('sai');
  await page.getByRole('button', { name: 'Đăng nhập' }).click();
  await page.getByText('Tài khoản demo hoặc mật khẩu chưa đúng.').waitFor();
  await page.getByLabel('Mật khẩu').fill(password);
  await page.keyboard.press('Enter');
  expect(await title()).toMatch(/^Chào /);
  await page.reload();
  expect(await title()).toMatch(/^Chào /);

  await page.getByRole('button', { name: 'Tài khoản' }).click();
  await page.keyboard.press('Escape');
  expect(await page.locator('[data-account]').getAttribute('aria-expanded')).toBe('false');
  await page.getByRole('button', { name: 'Tài khoản' }).click();
  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  await page.getByRole('heading', { name: 'Đăng nhập' }).waitFor();
  expect(errors).toEqual([]);
});

test('a draft holds every way out until the user lets it go', async () => {
  const { page, errors, title } = await newPhone(editors);
  await signIn(page, 'hv');
  const back = () => page.evaluate('QuiloMobileBack()');
  const open = () => page.evaluate(`QuiloNavigation.go('submission', { id: 'a' })`);
  const question = page.getByRole('alertdialog', { name: 'Thay đổi chưa lưu' });
  // Back answers true when the app has used the press and false when nothing is left to go back
  // to, as here on the home screen.
  expect(await back()).toBe(false);

  await open();
  expect(await title()).toBe('Nộp bài & lịch sử');
  await page.getByLabel('Bài làm').fill('My weekend');
  await tab(page, 'Lịch học').click();
  await question.waitFor();
  // The first Back closes only the question. The draft is still there, so the second Back asks
  // again.
  expect([await back(), await question.count()]).toEqual([true, 0]);
  expect([await back(), await question.count()]).toEqual([true, 1]);
  await page.keyboard.press('Escape');
  expect([await question.count(), await page.getByLabel('Bài làm').inputValue()]).toEqual([0, 'My weekend']);

  await tab(page, 'Lịch học').click();
  await page.getByRole('button', { name: 'Bỏ nháp' }).click();
  expect(await title()).toBe('Lịch học');
  // A screen reached by its tab counts as a starting point like the home screen, so Back has
  // nothing to do.
  expect(await back()).toBe(false);

  await open();
  await page.getByLabel('Bài làm').fill('lost with its owner');
  // Signing out takes the draft with it, without a question; the next user must begin with nothing
  // unsaved.
  await page.evaluate('OEAuth.signOut()');
  await signIn(page, 'gv');
  expect([await title(), await page.evaluate('QuiloNavigation.hasUnsavedChanges()')]).toEqual([
    expect.stringMatching(/^Chào /),
    false,
  ]);
  expect(errors).toEqual([]);
});

test('an editor opens in its card, one at a time, and closes before the screen is left', async () => {
  const { page, errors } = await newPhone(editors);
  await signIn(page, 'admin');
  await page.evaluate(`QuiloNavigation.go('reports')`);
  await painted(page);
  const back = () => page.evaluate('QuiloMobileBack()');
  const panels = () => page.locator('[data-inline-panel] label').allTextContents();
  const question = page.getByRole('alertdialog');
  await page.getByRole('button', { name: 'Sửa A' }).click();
  // The panel is filled by an asynchronous render, so its labels are polled instead of read once.
  await expect.poll(panels).toEqual(['Nhận xét A']);
  // Nothing was typed in A, so opening B replaces it without a question.
  await page.getByRole('button', { name: 'Sửa B' }).click();
  await expect.poll(panels).toEqual(['Nhận xét B']);
  // The keys go to whatever has the focus. They make a draft only if opening the editor moved the
  // focus into its field.
  await page.keyboard.type('Tiến bộ');

  expect([await back(), await question.count()]).toEqual([true, 1]);
  // The second Back takes away the question and leaves the editor open with its draft.
  expect([await back(), await question.count(), await panels()]).toEqual([true, 0, ['Nhận xét B']]);
  await page.getByRole('button', { name: 'Thu gọn' }).click();
  await page.getByRole('button', { name: 'Bỏ nháp' }).click();
  expect(await panels()).toEqual([]);
  // Once the panel is gone, the focus has to return to the button that opened it.
  expect(await page.evaluate('document.activeElement.textContent')).toBe('Sửa B');
  expect(errors).toEqual([]);
});

test('a write locks the page, and only what it has locked comes free', async () => {
  const { page, errors } = await newPhone(editors);
  await signIn(page, 'admin');
  await tab(page, 'Nhân sự').click();
  await painted(page);
  const disabled = () =>
    page.locator('button:disabled').evaluateAll((all) => all.map((one) => one.textContent?.trim()));
  // On the first page the pager's own Previous button is disabled. It is the control that must not
  // come free after the write.
  expect(await disabled()).toEqual(['← Trước']);
  // The replaced operation stays pending until finish is called. void keeps evaluate from waiting
  // for the write, which would otherwise never return.
  await page.evaluate(`OEAuth.data.saveReport = () => new Promise((done) => { window.finish = done; });
    void QuiloNavigation.write('saveReport', {})`);
  expect((await disabled()).length).toBe(await page.locator('button').count());
  // During the write Back is used up without leaving, and a discard is refused.
  expect(await page.evaluate('[QuiloMobileBack(), QuiloNavigation.discardConfirmed()]')).toEqual([
    true,
    false,
  ]);
  await page.getByText('Vui lòng chờ thao tác hoàn tất.').waitFor();
  await page.evaluate('finish()');
  // Unlocking must restore the earlier state: Previous was disabled before the write and has to
  // remain so.
  await expect.poll(disabled).toEqual(['← Trước']);
  expect(errors).toEqual([]);
});

test('a list is searched without marks, paged by ten and found again as it was left', async () => {
  const { page, errors, title } = await newPhone(editors);
  await signIn(page, 'admin');
  await tab(page, 'Nhân sự').click();
  await painted(page);
  const rows = page.locator('[data-search]:visible');
  const count = page.locator('.ux-pager-count');
  expect([await rows.count(), await rows.first().textContent(), await count.textContent()]).toEqual([
    10,
    '<b>Bảo</b>',
    '1–10 / 35 kết quả · Trang 1/4',
  ]);
  // Typing "do" must find "Đỗ An". Unicode does not decompose Đ into a D and a mark, so stripping
  // combining marks alone would miss it.
  await page.getByLabel('Tìm hồ sơ').fill('do');
  expect(await rows.allTextContents()).toEqual(['Đỗ An']);
  // This matches the 33 numbered rows, and two steps forward lead to page 3, rows 21 to 30.
  await page.getByLabel('Tìm hồ sơ').fill('hoc vien');
  await page.getByLabel('Xem trang sau của danh sách').click();
  await page.getByLabel('Xem trang sau của danh sách').click();
  const left = await page.evaluate('scrollY');

  // A screen that fails is no view of its own to remember.
  await page.evaluate(`window.listAssignments = OEAuth.data.listAssignments;
    OEAuth.data.listAssignments = async () => { throw new Error('Mất <b>mạng</b>'); };
    QuiloNavigation.go('profile')`);
  // The tags are part of the text looked for; had the message been inserted as markup, they would
  // be missing and the wait would fail.
  await page.getByText('Mất <b>mạng</b>').waitFor();
  // The real operation is put back before going back, so the failure cannot spread to the screens
  // that follow.
  await page.evaluate('OEAuth.data.listAssignments = listAssignments; QuiloNavigation.back()');
  await painted(page);
  // A dispatched event does not scroll the button into view as a real click would, so the scroll
  // position noted above is still the one the list is left with.
  await page.getByRole('button', { name: 'Mở bài' }).dispatchEvent('click');
  expect(await title()).toBe('Nộp bài & lịch sử');
  await page.getByRole('button', { name: 'Quay lại' }).click();
  await painted(page);
  expect([
    await page.getByLabel('Tìm hồ sơ').inputValue(),
    await count.textContent(),
    await page.evaluate('scrollY'),
  ]).toEqual(['hoc vien', '21–30 / 33 kết quả · Trang 3/4', left]);
  // Clearing the search also leaves page 3 and starts again at the first page of all 35.
  await page.getByLabel('Xóa từ khóa tìm kiếm').click();
  expect(await count.textContent()).toBe('1–10 / 35 kết quả · Trang 1/4');
  expect(errors).toEqual([]);
});

test('the focus, which lays out the page, waits until a long list is cut to its page', async () => {
  const { page, errors } = await newPhone(editors);
  await signIn(page, 'admin');
  // Each call of focus first records how many rows are not hidden at that moment; a later call
  // overwrites the number, so the last one counts.
  await page.evaluate(`const { focus } = HTMLElement.prototype;
    HTMLElement.prototype.focus = function (...given) {
      window.rowsAtFocus = [...document.querySelectorAll('[data-search]')].filter(({ hidden }) => !hidden).length;
      return focus.apply(this, given);
    }`);
  await tab(page, 'Nhân sự').press('Enter');
  await painted(page);
  // The last focus goes to the heading, and by then only 10 of the 35 rows may be showing.
  expect(await page.evaluate('[document.activeElement.localName, rowsAtFocus]')).toEqual(['h1', 10]);
  expect(errors).toEqual([]);
});

test('in the Android host the next lesson comes into the page that stands, its list at the beginning', async () => {
  const { page, errors } = await newPhone(editors, '?host');
  await signIn(page, 'hv');
  const open = (sessionNo: number) =>
    page.evaluate(`QuiloNavigation.go('materials', { classId: 'WAY-01', sessionNo: ${sessionNo} }, true)`);
  await open(1);
  await painted(page);
  await page.getByLabel('Tìm tài liệu').fill('hoc vien');
  await page.getByLabel('Xem trang sau của danh sách').click();
  // These handles are bound to the elements themselves. If the page were rebuilt, they would be
  // detached even though equal elements stood in their place.
  const [header, row] = [await page.$('header'), await page.$('[data-search]')];

  // The answer is held until finish is called, which leaves time to look at the page while the
  // next lesson is loading.
  await page.evaluate(`const answer = OEAuth.data.listMaterials;
    OEAuth.data.listMaterials = (...given) => new Promise((done) => { window.finish = done; }).then(() => answer(...given))`);
  await open(2);
  // While waiting, the old list stays in place but inert. The count of 35 includes the rows hidden
  // by the search and the pager.
  expect([await page.locator('.demo').textContent(), await page.locator('main[inert] .row').count()]).toEqual(
    ['Đang mở Buổi 2…', 35],
  );
  await page.evaluate('finish()');
  await painted(page);
  // The search and the page number start afresh, yet the header and first row are the same
  // elements as before, so the content was updated in place.
  expect([
    await page.getByLabel('Tìm tài liệu').inputValue(),
    await page.locator('.ux-pager-count').textContent(),
    await header?.evaluate((element) => element.isConnected),
    await row?.evaluate((element) => element.isConnected),
  ]).toEqual(['', '1–10 / 35 kết quả · Trang 1/4', true, true]);
  expect(errors).toEqual([]);
});

test('records that others change leave the search to its user', async () => {
  const { page, errors } = await newPhone(() => {
    const shared = { status: 'Demo chung', revision: 1, expired: false };
    Object.defineProperty(window, 'QuiloSharedDemo', { get: () => shared, set() {} });
  });
  // Raising the revision by hand plays the part of a change made by someone else; saved then gives
  // the app the occasion to notice it.
  const change = () => page.evaluate('QuiloSharedDemo.revision += 1; QuiloNavigation.saved()');
  await page.getByLabel('Email').fill('hoc-vien');
  await change();
  expect(await page.getByLabel('Email').inputValue()).toBe('hoc-vien');
  await signIn(page, 'hv');
  await tab(page, 'Lịch học').click();
  await painted(page);
  const search = page.locator('main').getByRole('searchbox');
  await search.fill('WA');
  // The new room name exists only in answers read after this point, so seeing it proves that the
  // screen was painted again.
  await page.evaluate(`{
    const read = OEAuth.data.listSessionsRange;
    OEAuth.data.listSessionsRange = async (...given) => (await read(...given)).map((row) => ({ ...row, room: 'Phòng mới' }));
  }`);
  await change();
  await page.locator('main').getByText('Phòng mới').first().waitFor();
  // No field is clicked before typing. "WAY" results only if the repaint kept the text, the focus
  // and the caret behind "WA".
  await page.keyboard.type('Y');
  expect(await search.inputValue()).toBe('WAY');
  expect(errors).toEqual([]);
});

test('the browser’s Back does what the phone’s does, and leaves the app from its home', async () => {
  const { page, errors, title } = await newPhone();
  await signIn(page, 'hv');
  await page.evaluate('scrollTo(0, 300)');
  await page.getByRole('button', { name: 'Tài khoản' }).click();
  // Back closes the account panel and nothing else; the page beneath must keep its scroll
  // position.
  await page.goBack();
  expect([await page.locator('#account-panel[open]').count(), await page.evaluate('scrollY')]).toEqual([
    0, 300,
  ]);
  await page.evaluate(`QuiloNavigation.go('profile')`);
  expect(await title()).toBe('Tài khoản');
  await page.goBack();
  expect(await title()).toMatch(/^Chào /);
  // From the home screen the app no longer holds Back, and the browser returns to the blank page
  // it came from.
  await page.goBack();
  await page.waitForURL('about:blank');
  expect(errors).toEqual([]);
});

test('inside the Android host the store, the account and the keyboard are the host’s', async () => {
  const { page, errors, title } = await newPhone(undefined, '?host');
  await page.getByLabel('Email').focus();
  // The comparison covers the whole class attribute: the host class is there, and focusing a text
  // field adds the one for the open keyboard.
  expect(await page.evaluate('document.documentElement.className')).toBe('quilo-android ime-open');
  await signIn(page, 'ph');
  // Everything in localStorage outside the quilo-host- prefix is removed, so the sign-in can
  // survive the reload only if it does not depend on those other keys.
  await page.evaluate(
    `for (const key of Object.keys(localStorage)) if (!key.startsWith('quilo-host-')) localStorage.removeItem(key)`,
  );
  await page.reload();
  expect(await title()).toMatch(/^Chào /);
  // On the home screen in the host, Back leads to the offer to leave the app.
  await page.getByRole('button', { name: 'Quay lại' }).click();
  await page.getByText('Thoát ứng dụng').waitFor();
  expect(errors).toEqual([]);
});

test('without its data the app says so and offers to start again', async () => {
  const { page } = await newPhone(() => {
    // The store answers, but without a value, and claims that saving works. The app then has
    // nothing to start from and must show its failure screen with a retry button.
    Object.assign(window, {
      QuiloDemoStore: { read: () => ({ version: 2, value: null }), save: () => true },
    });
  });
  await page.getByRole('heading', { name: 'Chưa mở được ứng dụng' }).waitFor();
  await page.getByRole('button', { name: 'Thử lại' }).waitFor();
});
