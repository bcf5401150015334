/** The administrator's home, the class report, the change log and certificates, against the local backend. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { DAY_MS, vietnamTime } from '../../../src/common/vietnam-time';
import { newCloud, open } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { closeDialog, dialogOf, pick } from '../../support/portal';

const tasks = (page: Page, kind: string) => page.locator(`[data-work=${kind}]`);

async function backToWork(page: Page): Promise<void> {
  await closeDialog(page);
  await page.locator('#oe-work-back').press('Enter');
  await page.locator('#oe-admin-work h2:focus').waitFor();
}

test('every task of the home page leads to where it is settled, and back to lists without it', async () => {
  const cloud = await newCloud();
  cloud.set('sessionLogs/WAY-01_2', null);
  // The trial lesson must have ended at whatever hour this runs.
  cloud.update('sessions/prea04thu', { date: vietnamTime(Date.now() - DAY_MS).date });
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminHome' });
  const dialog = dialogOf(page);
  await shown(page, /Tuần này có \d+ buổi/);
  await shown(page, 'Đã đối chiếu đủ khoảng này.');
  await shown(page, /^\d+ buổi đã điểm danh$/);
  await expectSound(page);
  expect([cloud.count('call', 'adminOpsStats'), cloud.count('call', 'adminWork')]).toEqual([1, 4]);

  await page.locator('#oe-conflict-mode').selectOption('day');
  await button(tasks(page, 'noStaff'), 'Gán giáo viên').press('Enter');
  await shown(dialog, 'Sửa lớp A2-05');
  await button(dialog, 'Đổi / thêm giáo viên…').press('Enter');
  await pick(page, 'oe-sc-to', 'Vũ Hải Yến');
  await button(dialog, 'Xem ảnh hưởng').press('Enter');
  await expect.poll(() => button(dialog, 'Xác nhận thay đổi').isEnabled()).toBe(true);
  await button(dialog, 'Xác nhận thay đổi').press('Enter');
  await shown(dialog, 'Đã ghi: ');
  await backToWork(page);
  await shown(page, 'Không có lớp đang mở nào thiếu giáo viên.');
  await shown(page, 'Đã đối chiếu đủ khoảng này.');

  const regrade = tasks(page, 'toGrade').locator('li', { hasText: 'Trần Hà Anh · nộp lại sau khi chấm' });
  await button(regrade, 'Chấm bài').press('Enter');
  const work = dialog.getByRole('group', { name: /Hà Anh/ });
  await work.getByLabel('Điểm').fill('8');
  await button(work, 'Công bố').press('Enter');
  await shown(work, 'Đã công bố · 8/10');
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  await backToWork(page);
  await regrade.waitFor({ state: 'detached' });

  await tasks(page, 'noLog').locator('li').first().waitFor();
  if (await button(tasks(page, 'noLog'), 'Tải thêm').count())
    await button(tasks(page, 'noLog'), 'Tải thêm').click();
  // An old session gets its lesson's number first, and none that another session of the class has.
  await button(tasks(page, 'noLog').locator('li', { hasText: 'PREA-04' }), 'Ghi nhật ký').click();
  await page.locator('#oe-logc-no:focus').fill('2');
  await page.locator('#oe-logc-save').click();
  await shown(dialog, 'Nội dung buổi 2 đã gắn cho buổi khác của lớp.');
  await page.locator('#oe-logc-no').fill('20');
  await page.locator('#oe-logc-save').click();
  await page.locator('#oe-gv-log-open').waitFor();
  await backToWork(page);

  const unlogged = tasks(page, 'noLog').locator('li', { hasText: /WAY-01.*Buổi 2 ·/ });
  await button(unlogged, 'Ghi nhật ký').click();
  await shown(page.locator('#oe-gv-log-sum'), /^Chưa ghi nhận$/);
  await page.locator('#oe-gv-log-open').click();
  await dialog.locator(':focus').waitFor();
  await page.locator('#oe-gv-taught').fill('Ôn thì hiện tại đơn');
  await page.locator('#oe-gv-log-save').click();
  await dialog.waitFor({ state: 'detached' });
  await backToWork(page);
  await unlogged.waitFor({ state: 'detached' });

  const [session] = cloud
    .list('sessions')
    .filter(({ classId, status }) => classId === 'WAY-01' && status !== 'cancelled');
  const { id: _, ...copy } = session ?? { id: '' };
  cloud.set('sessions/twin', { ...copy, classId: 'A1-07' });
  await page.locator('#oe-conflict-mode').selectOption('day');
  await page.locator('#oe-conflict-date').fill(String(session?.date));
  await page.locator('#oe-conflict-check').click();
  const twin = button(page.locator('#oe-schedule-conflicts'), /^A1-07 · /).first();
  await twin.click();
  await shown(dialog, 'A1-07');
  // Back on the page the list is read again. What it shows until then may be gone.
  const reread = cloud.delay('call', 'adminScheduleConflicts');
  await backToWork(page);
  await reread.reached;
  cloud.set('sessions/twin', null);
  await twin.click();
  await shown(page, 'Buổi này không còn tồn tại. Đối chiếu lại lịch.');
  expect(errors).toEqual([]);
});

test("an administrator reads a class's month and finds who changed what", async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminReports', width: 360 });
  await page.locator('#oe-rep-class').fill('way-01');
  await page.locator('#oe-rep-go').click();
  await shown(page.locator('#oe-rep-body'), 'Trần Hà Anh');
  await page.locator('#oe-rep-from').fill('');
  await page.locator('#oe-rep-go').click();
  await shown(page, 'Không tải được báo cáo: Chọn ngày bắt đầu và kết thúc hợp lệ.');
  await page.locator('#oe-rep-last').click();
  await page.locator('#oe-rep-class').press('Enter');
  await shown(page.locator('#oe-rep-body'), 'Trần Hà Anh');
  expect(await page.locator('#oe-rep-title').textContent()).toMatch(/^Lớp WAY-01 · .+ · 01\/\d\d\/\d{4} – /);
  await expectSound(page);

  await open(page, 'adminAudit');
  const entries = page.locator('#oe-admin-audit li');
  await page.locator('#oe-aud-go').click();
  await button(entries.filter({ hasText: 'Lê Thu Giang' }).first(), 'Chỉ người này').click();
  await shown(page.locator('#oe-aud-by'), 'Người thực hiện: Lê Thu Giang');
  await expect.poll(() => entries.filter({ hasNotText: 'Lê Thu Giang' }).count()).toBe(0);
  await expectSound(page);
  await page.locator('#oe-aud-by-clear').click();
  await page.locator('#oe-aud-action').selectOption('familyLinkPropose');
  await page.locator('#oe-aud-go').click();
  await button(entries.filter({ hasText: 'Đề nghị liên kết' }).first(), 'Mở hồ sơ').click();
  await page.getByRole('heading', { level: 1, name: /Học viên/ }).waitFor();
  await page.locator('#oe-work-back').waitFor();
  expect(errors).toEqual([]);
});

test('a learner has a certificate from its publication until it is revoked; a lost answer makes no second', async () => {
  const cloud = await newCloud();
  const [{ page, errors }, learner] = await Promise.all([
    cloud.signIn('demo-admin', { at: 'adminCerts' }),
    cloud.signIn('demo-hv-a', { at: 'lmsProgress' }),
  ]);
  const dialog = dialogOf(page);
  const title = 'Giải nhất kể chuyện';
  await page.locator('#oe-cert-new').click();
  await shown(page, 'Tìm và chọn học viên trước khi tạo chứng nhận.');
  await page.locator('#oe-cert-q').fill('Trần Hà');
  await button(page, /^Trần Hà Anh/).click();
  await page.locator('#oe-cert-new').click();
  await page.locator('#oe-cert-cls').fill('way-01');
  await page.locator('#oe-cert-title').fill(title);
  await page
    .locator('#oe-cert-file')
    .setInputFiles({ name: 'giai-nhat.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') });
  cloud.lose('call', 'certSave');
  cloud.lose('call', 'certAttach');
  await button(dialog, 'Lưu nháp').click();
  await page.locator('#oe-cert-err').waitFor();
  await button(dialog, 'Lưu nháp').click();
  await shown(dialog, 'chưa rõ tệp đã gắn hay chưa');
  await expectSound(page);
  await button(dialog, 'Lưu lại (gắn tiếp tệp đã tải)').click();
  await shown(dialog, 'Đã lưu và gắn tệp (bản v1).');
  expect(cloud.list('certificates').filter((row) => row.title === title)).toMatchObject([{ fileVersion: 1 }]);
  await page.keyboard.press('Escape');

  const row = page.locator('[data-cert]', { hasText: title });
  await button(row, 'Xem tệp').click();
  await page.locator('#oe-cert-download').waitFor();
  await page.keyboard.press('Escape');
  await button(row, 'Công bố…').click();
  expect(await page.locator('#oe-cert-pub-do').isDisabled()).toBe(true);
  await page.locator('#oe-cert-pub-ok').check();
  await expectSound(page);
  await page.locator('#oe-cert-pub-do').click();
  await shown(page, `Đã công bố: ${title}`);
  await shown(learner.page, title);

  await button(row, 'Thu hồi…').click();
  await page.locator('#oe-cert-reason').fill('  ');
  expect(await page.locator('#oe-cert-rev-do').isDisabled()).toBe(true);
  await page.locator('#oe-cert-reason').fill('Nhầm học viên');
  await page.locator('#oe-cert-rev-do').click();
  await learner.page.getByText(title).waitFor({ state: 'detached' });
  // The button that opened the dialog has gone, and the focus stays in its row.
  await row.and(page.locator(':focus-within')).waitFor();
  await button(row, 'Lịch sử').click();
  await shown(dialog, 'Lý do thu hồi (chỉ quản trị thấy): Nhầm học viên');
  await expectSound(page);
  expect(errors).toEqual([]);
});
