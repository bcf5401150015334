/** The week table on the offline provider, as each role meets it. */
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf, enterAs } from '../../support/portal';

async function timetable(role: string, width: number) {
  const visit = await newPage({ width: 1440 });
  const { page } = visit;
  await enterAs(page, role);
  await page.getByRole('link', { name: 'Lịch học', exact: true }).first().click();
  await page.setViewportSize({ width, height: 900 });
  await page.locator('.week-badge').first().waitFor();
  return visit;
}

test('the office narrows the week by keyboard, keeps the filter across weeks, and is told what needs the server', async () => {
  const { page, errors } = await timetable('Quản trị', 1440);
  const dialog = dialogOf(page);
  const codes = async () => [...new Set(await page.locator('.week-table .week-card b').allInnerTexts())];
  await page.getByRole('region', { name: 'Hôm nay' }).waitFor();
  await expectSound(page);

  const search = page.getByLabel('Lọc lớp', { exact: true });
  await search.fill('way-0');
  await button(page, /^WAY-01 · /).waitFor();
  await search.press('Enter');
  await page.getByRole('group', { name: 'Đang lọc: lớp WAY-01' }).waitFor();
  expect(await codes()).toEqual(['WAY-01']);
  await button(page, 'Tuần sau').click();
  await shown(page, 'Hôm nay nằm ngoài khoảng đang xem.');
  await expect.poll(codes).toEqual(['WAY-01']);
  await page.getByLabel('Lọc cơ sở').selectOption('__none');
  await shown(page, 'Không có buổi nào khớp bộ lọc.');
  await button(page, 'Xóa lọc').click();
  await expect.poll(async () => (await codes()).length).toBeGreaterThan(2);

  await button(page, /· WAY-01 · .+Theo lịch/)
    .first()
    .click();
  await page.locator('#oe-sess-cancel-open').click();
  await page.locator('#oe-sess-cancel-confirm').click();
  await shown(page.locator('#oe-sched-notice'), 'Đã hủy buổi WAY-01.');
  await button(page, /WAY-01.+Nghỉ · chưa bù/).waitFor();
  await expectSound(page);

  await page.locator('#oe-open-bulkmove').click();
  await page.locator('#oe-bm-class').fill('WAY-01');
  await page.locator('#oe-bm-list').click();
  await shown(dialog, 'Không tải được buổi (chưa phải “không có buổi”)');
  expect(errors).toEqual([]);
});

test('a teacher on a phone scrolls the days past the rooms, and only reads', async () => {
  const { page, errors } = await timetable('Giáo viên', 360);
  await page.getByRole('region', { name: 'Hôm nay' }).waitFor({ state: 'detached' });
  await expectSound(page);
  const room = page.getByRole('rowheader').first();
  const before = await room.boundingBox();
  await page.locator('#oe-sched-rooms').evaluate((table) => table.scrollTo({ left: table.scrollWidth }));
  expect((await room.boundingBox())?.x).toBe(before?.x);

  await page.locator('.week-open').first().click();
  await page.locator('#oe-sess-view-close').waitFor();
  expect(await page.locator('#oe-sess-edit-open, #oe-sess-cancel-open, #oe-open-session').count()).toBe(0);
  await expectSound(page);
  expect(errors).toEqual([]);
});

test('what is done from a class’s own page is reported there, and leads on to its week', async () => {
  const { page, errors } = await timetable('Quản trị', 768);
  await page.goto('/lms/#lop/WAY-01/sched');
  await page.reload();
  await button(page, /Theo lịch/)
    .first()
    .click();
  await page.locator('#oe-sess-cancel-open').click();
  await page.locator('#oe-sess-cancel-confirm').click();
  await shown(page.locator('#oe-sched-notice'), 'Đã hủy buổi WAY-01.');
  await button(page, /Nghỉ · chưa bù/).waitFor();

  await page.locator('#oe-open-series').click();
  await button(dialogOf(page), 'T6').click();
  await page.locator('#oe-ser-count').fill('2');
  await page.locator('#oe-ser-no').fill('1');
  await page.locator('#oe-ser-preview').click();
  await shown(dialogOf(page), 'Chưa kiểm được lịch học viên (chưa phải “không trùng”)');
  await page.keyboard.press('Escape');
  await page.locator('#oe-ask-discard').click();

  await button(page, 'Mở Lịch học (lọc lớp này)').click();
  await shown(page, 'Đang lọc: lớp WAY-01');
  expect(errors).toEqual([]);
});

test('the week shows without the script that knows campuses and rooms', async () => {
  const { page, errors } = await newPage({ expected: /catalog-ops/ });
  await page.route('**/catalog-ops.js', (route) => route.abort());
  await enterAs(page, 'Giáo viên');
  await page.getByRole('link', { name: 'Lịch học', exact: true }).first().click();
  await page.locator('.week-badge').first().waitFor();
  expect(errors).toEqual([]);
});
