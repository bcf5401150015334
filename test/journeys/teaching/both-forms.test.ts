/** A teacher's evening on a phone. */
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { button, expectSound, shown } from '../../support/page';
import { closeDialog, dialogOf, enterAs } from '../../support/portal';
import { bothForms } from '../../support/portal/forms';
import { expectSoundSheet, mark, openClass, openLesson } from '../../support/portal/teaching';

// Runs once for each entry of bothForms, which supplies its own way to sign in. The steps build on
// each other: the mark published here turns up in the report at the end.
test.each(bothForms)('%s, a teacher keeps the records of a lesson and marks work', async (_, enter) => {
  const { page, errors } = await enter('demo-gv', 360);
  const dialog = dialogOf(page);
  await shown(page.getByRole('article', { name: 'Lớp WAY-01' }), /^\d+ buổi đã điểm danh$/);
  await shown(page.getByRole('region', { name: 'Buổi sắp tới' }), /^\S+ · [\d/]{10} · [\d:]+–[\d:]+/);
  await expectSound(page);
  await openClass(page, 'WAY-01');
  await shown(page, 'Đã ghi nhật ký');
  await expectSound(page);

  await openLesson(page, 7);
  await expectSound(page);
  await page.locator('#oe-gv-tab-attend').click();
  await shown(page, /^Sửa gần nhất: Có phép · /);
  // This lesson already has a stored roll, so its session can't be changed any more.
  expect(await page.locator('#oe-gv-sess').isDisabled()).toBe(true);
  await mark(page, 2, 'Đi muộn').click();
  await page.locator('.gv-roll-row input').nth(2).fill('Mưa to');
  await expectSoundSheet(page);

  // Marks that are not saved outlast a save of the log, and a look at the class's page.
  await page.locator('#oe-gv-log-open').click();
  await expect.poll(() => page.locator('#oe-gv-taught').inputValue()).not.toBe('');
  // An empty text is refused and the dialog stays open, so that the teacher can go on typing.
  await page.locator('#oe-gv-taught').fill('');
  await page.locator('#oe-gv-log-save').click();
  await shown(dialog, 'Ghi nội dung đã dạy. Nội dung đang nhập vẫn còn.');
  await expectSound(page);
  await page.locator('#oe-gv-taught').fill('Nghe chỉ đường\nVẽ bản đồ');
  await page.locator('#oe-gv-log-save').click();
  await dialog.waitFor({ state: 'detached' });
  await page.getByRole('link', { name: '‹ Lớp WAY-01' }).click();
  await button(page, 'Điểm danh & ghi nhật ký').click();
  await page.locator('#oe-gv-tab-content').click();
  await shown(page.locator('#oe-gv-log-sum'), /^Đã ghi$/);
  await shown(page.locator('#oe-gv-log-sum'), 'Vẽ bản đồ');
  await page.locator('#oe-gv-tab-attend').click();
  // The one mark from before the log and the visit to the class page is still waiting to be saved.
  await button(page, 'Lưu điểm danh (1)').click();
  await shown(page, 'Đã lưu điểm danh 1 học viên.');

  await page.locator('#oe-gv-tab-students').click();
  // Typed without capitals or accents, it still has to find “Hà Anh”.
  await page.locator('#oe-gv-stu-q').fill('ha anh');
  await button(page, /Hà Anh/).click();
  await expectSound(page);
  await button(page, 'Điểm danh học viên này').click();
  // The button leads to the roll and puts the focus on this learner, with no searching through the
  // rows.
  await page.locator('#oe-att-demo-hv-a:focus').waitFor();

  await page.getByRole('link', { name: '‹ Lớp WAY-01' }).click();
  await page.locator('#oe-open-asg').click();
  await expect.poll(() => page.locator('#oe-asg-max').inputValue()).toBe('10');
  await page.locator('#oe-asg-title').fill('Viết về cuối tuần');
  // Publishing needs a stored draft first, and then instructions. Both refusals leave the
  // assignment unpublished.
  await button(dialog, 'Phát hành').click();
  await shown(dialog, 'Lưu nháp trước khi phát hành.');
  // Two quick presses must create one assignment. The count of the title further down would be 2
  // if both had gone through.
  await button(dialog, 'Lưu nháp').dblclick();
  await shown(dialog, 'Đã lưu nháp.');
  await button(dialog, 'Phát hành').click();
  await shown(dialog, 'Thêm hướng dẫn trước khi phát hành.');
  await shown(page.locator('#oe-gv-assignments li', { hasText: 'Viết về cuối tuần' }), 'Nháp');
  await page.locator('#oe-asg-instructions').fill('Viết 80 từ.');
  await button(dialog, 'Phát hành').click();
  await shown(dialog, 'Đã giao bài.');
  await shown(page.locator('#oe-gv-assignments li', { hasText: 'Viết về cuối tuần' }), 'Đã giao');
  await button(dialog, 'Lưu').click();
  await shown(dialog, 'học viên thấy ngay bản vừa sửa');
  await expectSound(page);
  await closeDialog(page);
  await expect.poll(() => page.getByText('Viết về cuối tuần').count()).toBe(1);

  await page.locator('#oe-asg-grade-way-bieu-do').click();
  const work = dialog.getByRole('group', { name: /Hà Anh/ });
  // An empty score is not a zero: it is refused and nothing is published.
  await work.getByLabel('Điểm').fill('');
  await button(work, 'Công bố').click();
  await shown(dialog, 'Nhập điểm trước khi lưu.');
  await work.getByLabel('Điểm').fill('8,5');
  await button(work, 'Công bố').click();
  await shown(work, 'Đã công bố · 8,5/10');
  await button(dialog, /^Xem các bản nộp/)
    .first()
    .click();
  await shown(dialog, /^Bản 1 · /);
  await expectSound(page);
  await page.locator('#oe-grade-close').click();

  await page.locator('#oe-open-report').click();
  await page.locator('#oe-pr-student').selectOption('demo-hv-a');
  // A slash in the period is refused, and the same month with a hyphen is accepted.
  await page.locator('#oe-pr-period').fill('2030/01');
  await button(dialog, 'Công bố báo cáo').click();
  await shown(dialog, 'không dùng dấu /');
  await page.locator('#oe-pr-period').fill('2030-01');
  await page.locator('#oe-pr-strengths').fill('Viết rõ ý');
  await button(dialog, 'Công bố báo cáo').click();
  await shown(dialog, 'Đã công bố báo cáo.');
  await expectSound(page);
  await page.locator('#oe-pr-cancel').click();
  await shown(page, '2030-01 · Đã công bố');

  const reports = await page.evaluate(() => globalThis.OEAuth?.data.listReports({ classId: 'WAY-01' }));
  // The report keeps a copy of the marks as they stood when it was published, so the 8,5 had to be
  // published before it.
  expect(reports?.find(({ periodKey }) => periodKey === '2030-01')).toMatchObject({
    strengths: 'Viết rõ ý',
    snapshot: { grades: expect.stringContaining('8,5/10') },
  });
  expect(errors).toEqual([]);
});

test('a link material waits on its row to be followed, and a recording comes into sight', async () => {
  const { page, errors } = await newPage({ height: 500 });
  // The route is set on the context and not on the page, so that it also answers the tab that the
  // link opens. The test needs no network for it.
  await page.context().route('https://example.com/**', (route) => route.fulfill({ body: 'IPA' }));
  await enterAs(page, 'demo-gv');
  await openClass(page, 'WAY-01');
  const material = (title: RegExp) => page.locator('#oe-gv-materials li', { has: page.getByText(title) });
  const open = (title: RegExp) => button(material(title), 'Mở').click();

  await open(/^Bảng âm tương tác/);
  const link = material(/^Bảng âm tương tác/).getByRole('link');
  // The wait for the new tab starts together with the click; started afterwards, it could miss the
  // event.
  const [tab] = await Promise.all([page.context().waitForEvent('page'), link.click()]);
  await tab.waitForURL('https://example.com/phonemic-chart');
  // The opened site gets no handle on the portal's window.
  expect(await tab.evaluate(() => window.opener)).toBeNull();
  await tab.close();

  await open(/^Luyện phát âm/);
  const player = page.locator('.mat-preview audio');
  // Until its metadata has loaded, the duration is NaN, which is not greater than 1, so the poll
  // goes on.
  await expect.poll(() => player.evaluate((audio: HTMLAudioElement) => audio.duration)).toBeGreaterThan(1);
  // The player has to come to rest more than 60 pixels below the upper edge. The position is
  // polled because the page may still be scrolling.
  await expect.poll(async () => (await page.locator('.mat-preview').boundingBox())?.y).toBeGreaterThan(60);
  expect(errors).toEqual([]);
});
