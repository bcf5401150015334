/*
 * Walks learners and staff through the materials screen and its viewer dialog in a real browser
 * page. The tests take a signed-in page from `listener` and drive the dialog with the helpers of
 * `viewerOf`, waiting for the text the viewer says before they look at what was drawn. Where a
 * failure or a slow file is needed, a function inside the page is replaced, and that must happen
 * before the step that calls it. Such replacements and the reading place live on between steps, so
 * the order within a test matters.
 */
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { accessibilityFaults } from '../../support/axe';
import { changeAnswer, open, painted, signIn, tap } from '../../support/phone';
import { changeOneByte, listener, materialId, viewerOf } from '../../support/phone/lessons';
import { overPlainHttp } from '../../support/plain-http';

const cannotShow = 'Không xem được tệp này. Bạn có thể tải tệp để mở.';

/** How many colours the first picture of the page has; a blank one has one. */
function colours(page: Page): Promise<number> {
  // The block's last expression is its value. Viewing the RGBA bytes as 32-bit numbers makes each
  // pixel one number: a canvas of 2 by 2 gives 16 bytes, four numbers, and the Set keeps the
  // different ones. Without a canvas in the dialog the call rejects.
  return page.evaluate(`{
    const canvas = document.querySelector('dialog canvas');
    new Set(new Uint32Array(canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height).data.buffer)).size;
  }`);
}

test('a learner is led through a lesson, leaves, and goes on where they stopped', async () => {
  const { page, errors } = await listener('hvB');
  const { dialog, button, says, press: choose } = viewerOf(page);
  const fetched: string[] = [];
  // Must listen before the screen opens, or the check below that browsing and searching fetch no
  // PDF could miss a request.
  page.on('request', (request) => fetched.push(request.url()));
  await open(page, 'materials');
  await page.getByLabel('Lớp học').selectOption('KA-90');
  const search = page.getByRole('searchbox', { name: 'Tìm buổi hoặc nội dung học' });
  // Typed without Vietnamese marks, and still has to find "Buổi 4".
  await search.fill('buoi 4');
  await page.getByText('Buổi 4 chưa có học liệu đã phát hành cho con đang chọn.').waitFor();
  await search.fill('do choi');
  await tap(page.locator('main'), 'Mở');
  await tap(page.locator('main'), '← Buổi 1');
  expect(await accessibilityFaults(page)).toEqual([]);
  expect(fetched.filter((url) => url.includes('/pdf/'))).toEqual([]);

  await tap(page.locator('main'), 'Mở hoạt động 1: Tìm đúng hình');
  await says('Trang 4 / ');
  expect(await colours(page)).toBeGreaterThan(20);
  // Page 4 is where this activity begins, so there is no way back within it, although the document
  // has pages before it.
  expect(await button('Trang trước').isDisabled()).toBe(true);
  await button('Hoạt động tiếp: Nhìn hình, gọi tên').press('Enter');
  await says('Trang 9 / ');
  // The arrow has kept the focus through the drawing, and its place.
  const place = await button('Trang sau').boundingBox();
  // Names no button on purpose: the key goes to whatever holds the focus, so moving from page 9 to
  // 10 shows that it is on the next-page arrow.
  await page.keyboard.press('Enter');
  await says('Trang 10 / ');
  await dialog.getByText('Còn 5 trang trong hoạt động này').waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  await dialog.getByLabel('Hoạt động', { exact: true }).selectOption('Gọi tên và tô màu');
  await dialog.getByText('Đã đến cuối phần hoạt động.').waitFor();
  expect(await button('Trang sau').boundingBox()).toEqual(place);
  await choose('Xem mọi trang');
  await choose('Trang trước');
  // The place the learner leaves at. After the reload the lesson has to resume here, not at page
  // 4, where it was opened.
  await says('Trang 24 / ');
  await page.keyboard.press('Escape');
  // Closing gives the focus back to the opener that was pressed first, the one for page 4,
  // whatever page was reached since.
  await page.locator('[data-study-page="4"]:focus').waitFor();

  // A reload empties the page's memory, so the place can come back only from something that
  // outlives it.
  await page.reload();
  await painted(page);
  await page.getByRole('region', { name: 'Buổi vừa xem' }).getByRole('button', { name: 'Tiếp tục' }).click();
  await page.getByRole('heading', { name: 'Buổi 1 · KA-90' }).waitFor();
  await tap(page.locator('main'), 'Học tiếp từ lần trước');
  await says('Trang 24 / ');
  await dialog.getByText('Tiếp tục từ lần trước').waitFor();
  await choose('Theo hoạt động');
  // Page 24 was reached outside the activities, yet the viewer knows which one comes next from
  // there.
  await choose('Hoạt động tiếp: Gọi tên và tô màu');
  await choose('Về buổi học');
  await dialog.waitFor({ state: 'detached' });

  await open(page, 'materials', { classId: 'KA-90', sessionNo: 63 });
  await tap(page.locator('main'), 'Mở phần thực hành');
  await says('Trang 14 / ');
  await dialog.getByText('Hoạt động 1 / 1 · Đọc và viết you/we').waitFor();
  await dialog.getByRole('region', { name: 'Các câu hỏi trong trang 14' }).waitFor();
  expect(await colours(page)).toBeGreaterThan(20);
  await choose('Đóng');
  // The practice has read in the document of lesson 62, which is still to be begun.
  await open(page, 'materials', { classId: 'KA-90', sessionNo: 62 });
  await tap(page.locator('main'), 'Vào bài học');
  await says('Trang 3 / ');
  expect(errors).toEqual([]);
});

test('a phone that comes over plain http opens activities, practice, a Test and a phrase', async () => {
  const { page, errors } = await listener('hvB', { origin: overPlainHttp(inject('origin')) });
  const { says, press: choose } = viewerOf(page);
  // Browsers offer `crypto.subtle` in secure contexts only, and count a loopback address as secure
  // even over http. This proves that the page really runs without it; otherwise the openings below
  // would show nothing new.
  expect(await page.evaluate('typeof crypto.subtle')).toBe('undefined');
  for (const [classId, sessionNo, opener, said] of [
    ['KA-90', 1, '[data-study-page="4"]', 'Trang 4 / '],
    ['KA-90', 63, '[data-practice]', 'Trang 14 / '],
    ['A3-90', 22, '[data-audio-lesson*=movers]', 'Đoạn 1 / 6'],
    ['PREA-90', 12, '[data-audio-lesson*=pronunciation]', 'Lượt 1 / '],
  ] as const) {
    await open(page, 'materials', { classId, sessionNo });
    await page.locator(opener).first().click();
    await says(said);
    await choose('Đóng');
  }
  expect(errors).toEqual([]);
});

test('a document with one byte changed is never shown as the reviewed one', async () => {
  const { page } = await listener('hvB');
  const { dialog, says, press: choose } = viewerOf(page);
  await changeOneByte(page, await materialId(page, 'We play together · Cùng chơi'));
  // Both ways lead into the same changed document, since the practice of lesson 63 reads in the
  // document of lesson 62.
  for (const [sessionNo, opener] of [
    [63, 'Mở phần thực hành'],
    [62, 'Mở hoạt động 2'],
  ] as const) {
    await open(page, 'materials', { classId: 'KA-90', sessionNo });
    await tap(page.locator('main'), opener);
    await says(cannotShow);
    // Counted after the refusal is on screen, so not even a first page was drawn.
    expect(await dialog.locator('canvas').count()).toBe(0);
    await choose('Đóng');
  }
  // As a whole it still opens, as any document would.
  await tap(page.locator('main'), 'Vào bài học');
  // The unchanged document starts this lesson at page 3. Here it starts at page 1 and without the
  // choice of activities, because page numbers set for the reviewed document may not fit another.
  await says('Trang 1 / ');
  expect(await dialog.getByLabel('Hoạt động', { exact: true }).isVisible()).toBe(false);
});

test('a page that cannot be drawn is tried again', async () => {
  const { page } = await listener('hvB');
  const { says, press: choose } = viewerOf(page);
  await open(page, 'materials', { classId: 'KA-90', sessionNo: 1 });
  await tap(page.locator('main'), 'Vào bài học');
  await says('Trang 4 / ');
  // As a phone that is short of memory refuses a canvas.
  await page.evaluate(`{
    const { prototype } = HTMLCanvasElement;
    const { getContext } = prototype;
    prototype.getContext = () => ((prototype.getContext = getContext), null);
    undefined;
  }`);
  // The replaced `getContext` puts the real one back on its first call and answers null, so
  // exactly one canvas is refused. Page 4 has to be open before the replacement, or its own
  // drawing could use up the failure meant for page 9.
  await choose('Hoạt động tiếp: Nhìn hình, gọi tên');
  await says('Chưa mở được trang 9. Chọn Thử lại.');
  await choose('Thử lại');
  await says('Trang 9 / ');
  expect(await colours(page)).toBeGreaterThan(20);
});

test('a file that fails can be tried again, a late one is dropped, and each kind finds its way', async () => {
  const { page } = await listener('hv');
  const { dialog, says, press: choose } = viewerOf(page);
  await open(page, 'materials', { classId: 'WAY-01', sessionNo: 'general' });
  await changeAnswer(page, 'openMaterial', '(file) => window.arrive(file)');
  // `void` is needed because Playwright calls a function that an evaluated string results in;
  // without it `arrive` would run at once, with no file.
  const arrives = (how: string) => page.evaluate(`void (window.arrive = ${how})`);

  await arrives(`() => { throw new Error('Mất mạng.'); }`);
  await tap(page.locator('main'), 'Mở học liệu');
  await says('Mất mạng.');
  // The charset after the semicolon must not hide that this is a CSV.
  await arrives(`(file) => ({ ...file, type: 'text/csv; charset=utf-8' })`);
  await choose('Thử lại');
  await says('Đã mở học liệu.');
  expect(await dialog.locator('pre').textContent()).toContain('IELTS');
  expect(await accessibilityFaults(page)).toEqual([]);
  expect(await page.evaluate('QuiloMobileBack()')).toBe(true);

  // Holds the file back until `late()` is called, which releases it and answers its address.
  // `window.late` exists only once the viewer has asked, so waiting for it puts the cancel in the
  // middle of the request.
  await arrives('(file) => new Promise((resolve) => { window.late = () => (resolve(file), file.href); })');
  await tap(page.locator('main'), 'Mở học liệu');
  await page.waitForFunction('window.late');
  await choose('Hủy');
  // The inner call runs first and lets the file arrive after the cancel. Its address then has to
  // leave `alive`, and no dialog may come up for it.
  await page.waitForFunction(`!alive.has(${JSON.stringify(await page.evaluate('late()'))})`);
  expect(await dialog.count()).toBe(0);

  await arrives(`(file) => ({ ...file, type: 'video/mp4' })`);
  await tap(page.locator('main'), 'Mở học liệu');
  await says(cannotShow);
  expect(await dialog.locator('video').count()).toBe(0);
  await choose('Đóng');

  await arrives(`(file) => ({ ...file, type: 'application/msword' })`);
  await page.evaluate('void (window.__quiloTransfer = (...given) => { window.handed = given.at(-1); })');
  await tap(page.locator('main'), 'Mở học liệu');
  // A Word file goes to the host, with 'preview' as the last argument, and the viewer closes
  // itself.
  await page.waitForFunction(
    `window.handed === 'preview' && !document.querySelector('.material-viewer-dialog')`,
  );
});

test('staff find their materials by class and lesson, hear a draft set and edit in the card', async () => {
  const { page, errors } = await listener('admin');
  const { says, press: choose } = viewerOf(page);
  const cards = page.locator('article:visible');
  await open(page, 'materials', { classId: 'PREA-90', sessionNo: 14 });
  expect(await cards.count()).toBe(1);
  expect(await cards.innerText()).toContain('12/12 từ · Bản nháp');
  await tap(page.locator('main'), 'Nghe kiểm tra');
  // Either a word or its repeat may be on when the text is read, so both are accepted.
  await says(/^(Từ \d+ \/ 12|Nhắc lại)/);
  await choose('Đóng');

  await page.getByLabel('Buổi nội dung').selectOption('10');
  await page.getByRole('searchbox', { name: 'Tìm học liệu' }).fill('phieu');
  // Reading the text of `cards` fails when several match, so this also proves that the search left
  // a single card.
  expect(await cards.innerText()).toContain('Đã phát hành · Học viên đã ghi danh');
  await tap(page.locator('main'), 'Sửa & phát hành');
  await cards.getByRole('button', { name: 'Thu gọn' }).waitFor();
  expect(await accessibilityFaults(page)).toEqual([]);
  expect(errors).toEqual([]);
});

test('with shared records, planned lessons join the list and a draft set is published at once', async () => {
  const { page, errors } = await listener('hvB');
  await page.evaluate(`void (window.QuiloSharedDemo = {
    status: '',
    async coursePlanRequest(path) {
      const lessons = [{ sessionNo: 2, title: 'Ôn tập' }, { sessionNo: 4, title: 'Màu sắc', activityCount: 3 }];
      const plan = { title: 'Màu sắc', activities: [{ title: 'Đọc sách', materialIds: ['m-ka-90-2-1'] }] };
      return path.includes('sessionNo=0') ? { lessons } : { plan };
    },
    async publishCourseAudioSet({ classId, sessionNo, ids }) { window.published = [classId, sessionNo, ids.length]; },
  })`);
  await open(page, 'materials', { classId: 'KA-90' });
  const row = (lesson: number) => page.locator(`tr[data-lesson="${lesson}"]:visible`);
  expect(await row(2).innerText()).toMatch(/Ôn tập\s+1 tài liệu/);
  // Lesson 4 has no material of its own, so the row counts the planned activities instead, and
  // opening it leads to the file that the plan names.
  expect(await row(4).innerText()).toMatch(/Màu sắc\s+3 hoạt động\s+Mở/);
  await page.getByText('KA-90: 10 / 72 buổi có học liệu').waitFor();
  await row(4).click();
  await tap(page.locator('main'), 'Mở học liệu');
  await viewerOf(page).says('Trang 2 / ');

  await page.evaluate('OEAuth.signOut()');
  await signIn(page, 'admin');
  await open(page, 'materials', { classId: 'PREA-90', sessionNo: 14 });
  await page.locator('article:visible summary').click();
  await tap(page.locator('main'), 'Phát cả bộ cho lớp');
  await page.getByText('Đã phát cả bộ nghe cho lớp.').waitFor();
  // Twelve ids in the one recorded call: publishing word by word would leave a length of 1.
  expect([await page.evaluate('published'), errors]).toEqual([['PREA-90', 14, 12], []]);
});
