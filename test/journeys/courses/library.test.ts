import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accessibilityFaults } from '../../support/axe';
import { open } from '../../support/phone';
import { controlsOf, holdBack, openLibrary } from '../../support/phone/courses';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

const audio = `document.querySelector('.course-player audio[src]')`;

/** The demo's tracks last seconds: at their own speed they would end before a busy machine has looked. */
async function slowDown(page: Page): Promise<void> {
  await page.evaluate(
    `for (const audio of document.querySelectorAll('audio')) audio.defaultPlaybackRate = 0.0625`,
  );
}

/** Brings the playing track to its last moment. */
async function skipToEnd(page: Page): Promise<void> {
  await page.waitForFunction(`${audio}?.duration > 0 && !${audio}.paused`);
  await page.evaluate(`${audio}.currentTime = ${audio}.duration - 0.01`);
}

test('a Test is heard inside its workbook, resumed, and handed to a class whose learner plays it', async () => {
  const demo = await newSharedDemo();
  const [{ page, errors }, learner] = await Promise.all([demo.phone('admin'), demo.phone('hvB')]);
  const fetched = (name: string) =>
    page.evaluate(`performance.getEntriesByType('resource').some((row) => row.name.includes('${name}'))`);
  expect([await fetched('course-builder.js'), await fetched('course-library-dialog.js')]).toEqual([
    false,
    false,
  ]);
  let library = await openLibrary(page);
  await library.choose('P06', 45);
  expect(await accessibilityFaults(page)).toEqual([]);

  await library.press('Bắt đầu: xem bài');
  const book = controlsOf(page.locator('[data-document-view]'));
  await book.shows(/Trang 42 \//);
  await slowDown(page);
  await book.press('▶ Nghe Test 3');
  for (const track of [2, 3]) {
    await book.press('Đoạn tiếp theo');
    await book.shows(`${track} / 6`);
  }
  await book.shows(/Trang 43 \//);
  expect(await accessibilityFaults(page)).toEqual([]);
  await book.field('Theo đoạn nghe').uncheck();

  // The pause between two tracks can be held, and the next press starts the waiting track.
  const set = controlsOf(page.locator('[data-audio-set="0"]'));
  await set.field('Khoảng nghỉ giữa các đoạn').selectOption('4');
  await skipToEnd(page);
  await set.shows('Nghỉ 4 giây rồi chuyển đoạn.');
  await set.press('Tạm dừng');
  await book.press('▶ Tiếp tục nghe');
  await book.shows(/4 \/ 6.*Trang 43 \//s);
  await book.press('Đóng tài liệu');
  await set.press('Tạm dừng');
  await page.keyboard.press('Escape');
  await page.locator('[data-course-library]:focus').waitFor();

  library = await openLibrary(page);
  await library.shows(/Đang học: .* · Buổi 45 · Bài nghe/);
  await library.press('Học tiếp');
  await set.shows(/4 \/ 6.*Sẵn sàng nghe tiếp/s);

  await set.field('Lặp cả bài').check();
  await slowDown(page);
  for (const track of [5, 6]) {
    await set.press('Đoạn tiếp theo');
    await set.shows(`${track} / 6`);
  }
  await set.field('Khoảng nghỉ giữa các đoạn').selectOption('0');
  await skipToEnd(page);
  await set.shows('1 / 6');

  await set.press('Chuẩn bị cho lớp');
  await library.field('Lớp nhận bản nháp').selectOption('A3-90');
  expect(await accessibilityFaults(page)).toEqual([]);
  const release = await holdBack(page, '/material-library-draft');
  await library.press('Lưu bản nháp cho lớp');
  for (let times = 0; times < 3; times++) await page.keyboard.press('Escape');
  await release();
  await library.shows(/Đã chuẩn bị 6 đoạn.* cho lớp A3-90/);
  await library.press('Mở học liệu của lớp để kiểm tra');
  const card = page.locator('.staff-audio-set[data-lesson="45"]');
  await card.getByText('Kiểm tra & phát hành bộ nghe').click();
  await card.getByRole('button', { name: 'Phát cả bộ cho lớp' }).click();
  await card.getByText('Đã phát hành').waitFor();

  // From the class the library opens at its lesson, where the workbook follows as a draft.
  await page.getByRole('button', { name: 'Bài học theo giáo trình' }).click();
  await library.area.locator('[data-library-draft]').first().click();
  await library.field('Lớp nhận bản nháp').selectOption('A3-90');
  await library.press('Lưu bản nháp cho lớp');
  await library.shows('Đã có bản nháp cho lớp A3-90');
  await library.press('Mở để kiểm tra và phát hành');
  await page.locator('main[data-screen=materialEdit] input[value="Movers 5 · Sách bài tập"]').waitFor();

  await learner.page.evaluate('QuiloSharedDemo.refresh()');
  await open(learner.page, 'materials', { classId: 'A3-90', sessionNo: 45 });
  await learner.page.locator('[data-audio-lesson*="movers"]').first().click();
  await viewerOf(learner.page).button('Tạm dừng').waitFor();
  await learner.page.waitForFunction(`document.querySelector('dialog audio').currentTime > 0`);
  expect([...errors, ...learner.errors]).toEqual([]);
});

test('a Test whose next part does not come says so in the workbook, and goes on there', async () => {
  const { page } = await (await newSharedDemo()).phone('gv');
  const library = await openLibrary(page);
  await library.choose('P06', 45);
  await library.press('Bắt đầu: xem bài');
  const book = controlsOf(page.locator('[data-document-view]'));
  await book.shows(/Trang 42 \//);
  await slowDown(page);
  await book.press('▶ Nghe Test 3');
  await book.shows('1 / 6');
  await page.waitForFunction(`${audio}?.duration > 0`);
  // The next two parts have come ahead.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  for (const part of [2, 3, 4]) {
    await skipToEnd(page);
    await book.shows(`${part} / 6`);
  }
  await library.shows('Không kết nối được demo chung.');
  await page.context().setOffline(false);
  await book.press('▶ Tiếp tục nghe');
  await page.waitForFunction(`!${audio}?.paused`);
  await book.shows('4 / 6');
  expect(await library.area.locator('[data-library-status]').textContent()).toBe('');
});

test('guided pages, words, a phrase, a picture and a transcript; a changed recording never plays', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv', { width: 1440, height: 900 });
  const library = await openLibrary(page);
  const book = controlsOf(page.locator('[data-document-view]'));
  const viewer = viewerOf(page);

  await library.choose('P01', 63);
  await library.press('Mở phần you/we · Buổi 62');
  await book.shows(/Trang 14 \//);
  await book.area.locator('[data-study-page="14"][aria-current=step]').waitFor();
  await book.press('Phóng to');
  await book.button('Vừa màn hình').waitFor();
  await expect.poll(() => book.area.locator('canvas').evaluate((canvas) => canvas.clientWidth)).toBe(1800);

  await library.choose('P01', 21);
  await library.press('Phiếu quan sát chặng 1');
  await book.shows(/Phiếu quan sát chặng 1.*Trang 1 \/ 1/s);

  await library.choose('P14', 10);
  await library.press('Tiếp: xem bài');
  await book.press('▶ Nghe bộ từ');
  await viewer.says(/^Nhắc lại: /);
  await viewer.press('Đóng');

  await library.choose('P14', 12);
  await library.area
    .locator('[data-audio-set]', { hasText: 'Luyện phát âm' })
    .locator('[data-audio-all]')
    .click();
  await viewer.dialog.locator('.word', { hasText: /fried fish/i }).waitFor();
  await page.keyboard.press('Escape');
  await library.area.getByText('Tệp gốc và đối chiếu (').click();
  await library.press('Xem hình');
  await library.shows('Đã mở hình.');
  const pictureWidth = () => book.area.locator('img').evaluate((picture) => picture.clientWidth);
  const fitted = await pictureWidth();
  await book.press('Phóng to');
  expect(await pictureWidth()).toBe(2 * fitted);
  expect(await accessibilityFaults(page)).toEqual([]);

  const set = controlsOf(page.locator('[data-audio-set="0"]'));
  await page.route('**/course-library-file?*info=1*', async (route) =>
    route.fulfill({ json: { ...(await (await route.fetch()).json()), sha256: '0'.repeat(64) } }),
  );
  await set.press('▶ Nghe');
  await set.shows('Bài nghe đã thay đổi; cần đối chiếu lại nguồn trước khi phát. Chọn đoạn để thử lại.');
  expect(await page.locator('audio[src], [data-document-view]').count()).toBe(0);
  await page.unrouteAll();
  await set.press('▶ Nghe');
  await set.area.getByText('Lời bài nghe · Transcript').click();
  await set.area.locator('[data-part=transcript-text][lang=en]').waitFor();

  // A long track is taken up at its second.
  await page.evaluate(`${audio}.pause(); ${audio}.currentTime = 3`);
  await library.press('Đóng kho học liệu');
  await (await openLibrary(page)).press('Học tiếp');
  await page.waitForFunction(`${audio}?.currentTime === 3 && ${audio}.paused`);

  // Not even a download keeps the library open for the next person.
  await holdBack(page, '/course-library-file');
  await library.area.getByText('Tệp gốc và đối chiếu (').click();
  await library.press('Tải tệp');
  await page.evaluate('OEAuth.signOut()');
  await library.area.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});
