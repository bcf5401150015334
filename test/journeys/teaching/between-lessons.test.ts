/** What has to be quick, and what has to hold when the server answers something else than was sent. */
import { expect, test } from 'vitest';
import { DAY_MS, vietnamTime } from '../../../src/common/vietnam-time';
import { newCloud } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { mark, openClass, openLesson, reach } from '../../support/portal/teaching';

test('on a phone and by keyboard: the roll in two keys a learner, and a log that was overwritten meanwhile', async () => {
  const cloud = await newCloud();
  const date = vietnamTime(Date.now() - DAY_MS).date;
  const session = { classId: 'WAY-01', staffUid: 'demo-gv', status: 'scheduled', contentSessionNo: 22 };
  cloud.set('sessions/early', { ...session, date, startMin: 360, endMin: 420 });
  const { page, errors } = await cloud.signIn('demo-gv', { width: 360, height: 740 });
  const { keyboard } = page;
  await openClass(page, 'WAY-01');
  await openLesson(page, 22);
  await page.locator('#oe-gv-sess').selectOption('early');
  await reach(page.locator('#oe-gv-tab-content'));
  await keyboard.press('ArrowRight');
  // The second learner's buttons have to lie in the upper 600 of 740 pixels, so that marking can
  // begin without scrolling.
  await expect.poll(async () => (await mark(page, 1, 'Vắng').boundingBox())?.y).toBeLessThan(600);

  await reach(mark(page, 0, 'Có mặt'));
  const size = await page.locator('.gv-roll-row').count();
  // Space sets the mark and the arrow moves on to the next learner. The count on the save button
  // then proves that no row was skipped.
  for (let row = 0; row < size; row += 1) {
    await keyboard.press('Space');
    await keyboard.press('ArrowDown');
  }
  await reach(button(page, `Lưu điểm danh (${size})`));
  await keyboard.press('Enter');
  await shown(page, `Đã lưu điểm danh ${size} học viên.`);

  await page.locator('#oe-gv-log-open').press('Enter');
  await page.locator('#oe-gv-taught:focus').fill('Của tôi');
  const written = cloud.delay('write', 'sessionLogs');
  await page.locator('#oe-gv-log-save').press('Enter');
  await written.reached;
  // While the save is waiting, the stored log gets somebody else's text. When it goes on, the page
  // finds that text instead of what it sent.
  cloud.update('sessionLogs/WAY-01_22', { taught: 'Của người khác' });
  written.stop();
  await shown(dialogOf(page), 'Nội dung đã dạy thực tế: “Của người khác”');
  // The other text is shown beside the form, and what the teacher typed stays in the field.
  expect(await page.locator('#oe-gv-taught').inputValue()).toBe('Của tôi');
  // The focus is still on the save button. Pressing it again after seeing the other text is a
  // decision, so this time the teacher's own version is stored.
  await keyboard.press('Enter');
  await dialogOf(page).waitFor({ state: 'detached' });
  expect(cloud.get('sessionLogs/WAY-01_22')).toMatchObject({ taught: 'Của tôi' });
  expect(errors).toEqual([]);
});

test("a log that is opened again while it is still being saved is no colleague's", async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-gv');
  // The focus arrives once the dialog is ready, and typing before that could be lost.
  const openLog = async () => {
    await page.locator('#oe-gv-log-open').click();
    await dialogOf(page).locator(':focus').waitFor();
  };
  await openClass(page, 'WAY-01');
  await openLesson(page, 7);
  await openLog();
  await page.locator('#oe-gv-hw').fill('Trang 12');
  const written = cloud.delay('write', 'sessionLogs');
  await page.locator('#oe-gv-log-save').click();
  await written.reached;
  // Closing the dialog discards the form but can't call back the write, which is still on its way.
  await button(dialogOf(page), 'Hủy').click();
  await button(dialogOf(page), 'Đóng và bỏ').click();
  await openLog();
  await page.locator('#oe-gv-next').fill('Ôn bài 6');
  written.stop();
  // The answer to the first save fills the homework into the newly opened form. It must not be
  // taken for somebody else's change, nor wipe out what has just been typed.
  await expect.poll(() => page.locator('#oe-gv-hw').inputValue()).toBe('Trang 12');
  await page.locator('#oe-gv-log-save').click();
  await dialogOf(page).waitFor({ state: 'detached' });
  // One field comes from the first save and the other from the second, so neither has overwritten
  // the other.
  expect(cloud.get('sessionLogs/WAY-01_7')).toMatchObject({ homework: 'Trang 12', nextWork: 'Ôn bài 6' });
  expect(errors).toEqual([]);
});

test('an old session gets a free number of its catalogue, and then its log', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin');
  const dialog = dialogOf(page);
  const choose = async (no: string) => {
    await page.locator('#oe-logc-no').fill(no);
    await page.locator('#oe-logc-save').click();
  };
  const unlogged = page.locator('[data-work=noLog]');
  // Listing the buttons below doesn't wait for them, so the first row has to be there before.
  await unlogged.locator('li').first().waitFor();
  // In the evening today's sessions fill the folded list.
  for (const more of await button(unlogged, 'Tải thêm').all()) await more.click();
  await button(unlogged.locator('li', { hasText: 'KB-01' }), 'Ghi nhật ký').click();
  await shown(dialog, 'Khóa của lớp có 72 buổi theo mục lục.');
  // One more than the catalogue's 72 sessions.
  await choose('73');
  await shown(dialog, 'Chọn số buổi nội dung theo mục lục khóa');
  await choose('70');
  await shown(dialog, 'đã gắn cho buổi khác của lớp');
  await expectSound(page, '#oe-modal');
  // The session gets its number from elsewhere while the dialog is open. The next choice has to
  // show 71 and leave it stored.
  cloud.update('sessions/kb01cu', { contentSessionNo: 71 });
  await choose('69');
  await shown(dialog, 'Nội dung buổi số: “71”');
  expect(cloud.get('sessions/kb01cu')).toMatchObject({ contentSessionNo: 71 });
  // The same number chosen once more, now with 71 in sight, counts as meant and goes through.
  await choose('69');
  await shown(page.locator('#oe-gv-log-sum'), /^Chưa ghi nhận$/);
  await page.locator('#oe-gv-log-open').click();
  await page.locator('#oe-gv-taught:focus').fill('Ôn tập cuối khóa');
  await page.locator('#oe-gv-log-save').click();
  await dialog.waitFor({ state: 'detached' });
  // The log is filed under the newly chosen number but still points to the old session.
  expect(cloud.get('sessionLogs/KB-01_69')).toMatchObject({
    taught: 'Ôn tập cuối khóa',
    sessionId: 'kb01cu',
  });
  expect(errors).toEqual([]);
});
