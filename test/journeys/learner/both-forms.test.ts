/*
 * Takes a learner and a parent through their pages on a narrow screen, once for each entry in
 * bothForms, which supplies a name for the test and the function that enters. The walks use the
 * pages as a person would, by link, button and keyboard, and check the soundness of the page after
 * the larger steps. Another test changes records as the administrator and then comes back as the
 * parent in the same browser page, so it relies on the demo keeping its data across the change of
 * account.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf, enterAs } from '../../support/portal';
import { bothForms } from '../../support/portal/forms';
import { openOwnCourse } from '../../support/portal/teaching';

/**
 * Looks inside the named navigation, so that a link of the same name elsewhere on the page is not
 * clicked by mistake.
 */
const menu = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Mục trong cổng học viên' }).getByRole('link', { name }).click();

test.each(bothForms)('%s, a learner hands in work and opens a material', async (_, enter) => {
  const { page, errors } = await enter('demo-hv-a', 360);
  const dialog = dialogOf(page);
  await shown(page.locator('#oe-next'), /^WAY-01 · \d\d\/\d\d\/\d{4}$/);
  await shown(page.locator('#oe-lms-figures'), '2/3');
  await expectSound(page);
  await button(page, 'Mở buổi học').click();
  await shown(dialog, 'WAY-01');
  await page.keyboard.press('Escape');
  // Closing the dialog must give the focus back to the button that opened it; otherwise a keyboard
  // user would have to start again from the top.
  await page.locator('#oe-next-open:focus').waitFor();

  await openOwnCourse(page);
  await button(page, 'Nộp bài').click();
  await page.locator('#oe-sub-text').fill('Da Lat, by train, with my family.');
  await page.locator('#oe-sub-send').click();
  await shown(page.locator('#oe-lms-work'), /^Đã nộp bản 1\./);
  // The confirmation has come, so the list is drawn. It must hold neither the other learner's
  // name, nor an answer key, nor this test paper.
  expect(await page.locator('main').innerText()).not.toMatch(/Thi thử chặng 2 – phần viết|Đáp án|Minh Khôi/);
  await expectSound(page);

  await page.getByRole('link', { name: /^Buổi 10 / }).click();
  const worksheet = page.locator('[data-material]', { hasText: 'biểu đồ thư viện' });
  await button(worksheet, 'Mở tệp trên kho lớp').click();
  await shown(worksheet, 'Tệp đã sẵn trên dòng này.');
  await expectSound(page);
  await button(page, 'Buổi tiếp theo →').click();
  await shown(page.locator('[data-material]'), 'Bảng âm tương tác');
  // The file opened in the lesson before must not stay open when the learner goes on to the next.
  expect(await page.locator('[data-mat-preview]').count()).toBe(0);

  await menu(page, 'Tổng quan');
  await menu(page, 'Lịch học');
  await menu(page, 'Lộ trình 19 khóa');
  const ownLevel = page.getByRole('link', { name: /^WAY.*Bạn đang ở đây/ });
  await ownLevel.waitFor();
  await expectSound(page);
  await ownLevel.click();
  await shown(page.locator('#oe-lms-work'), 'Dàn ý nói');
  await menu(page, 'Tiến độ & Chứng chỉ');
  await shown(page.locator('#oe-lms-summary'), /^3\/3 đã nộp/);
  await expectSound(page);
  await button(page, 'Xem / Tải chứng nhận').click();
  // The file name carries the learner's name without its accents: Trần Hà Anh becomes Tran-Ha-Anh.
  expect(await page.locator('#oe-cert-download').getAttribute('download')).toMatch(/Tran-Ha-Anh\.pdf$/);
  await expectSound(page);
  expect(errors).toEqual([]);
});

test.each(bothForms)('%s, a parent chooses the child by keyboard', async (_, enter) => {
  const { page, errors } = await enter('demo-ph', 360);
  await shown(page, 'Còn 1 bài chưa nộp');
  await shown(page.locator('#oe-ph-attendance'), 'Buổi 13 · Đi muộn');
  await expectSound(page);
  await button(page, 'Mở mục Bài tập →').click();
  await shown(page, 'Bài tập của Trần Hà Anh');

  // The list is opened three times. Escape and then Tab each close it and must leave the focus on
  // the picker, or the next locator with “:focus” would wait in vain. The third time, the arrow
  // moves from the current child to the next and Enter chooses that one.
  await page.locator('#oe-ph-pick-home').press('Enter');
  await page.locator('[role=option]:focus', { hasText: 'Trần Hà Anh' }).waitFor();
  await expectSound(page, '.ph-list');
  await page.keyboard.press('Escape');
  await page.locator('#oe-ph-pick-home:focus').press('Enter');
  await page.locator('[role=option]:focus').press('Tab');
  await page.locator('#oe-ph-pick-home[aria-expanded=false]:focus').press('Enter');
  await page.locator('[role=option]:focus').press('ArrowDown');
  await page.keyboard.press('Enter');
  await shown(page, 'Bài tập của Trần Minh Khôi');
  await shown(page, /\(bản 1\): 7\/10/);
  // The mark of the chosen child is on the page by now, so a 9/10 here would be left from the
  // other child.
  expect(await page.getByRole('tabpanel').innerText()).not.toMatch(/9\/10|Thi thử chặng 2/);
  await expectSound(page);

  await page.getByRole('link', { name: 'Lịch học' }).click();
  await page.locator('#oe-ph-pick').click();
  await page.getByRole('listbox', { name: 'Chọn con để xem lịch' }).getByText('Trần Hà Anh').click();
  await button(page, /^Đang xem Trần Hà Anh\. Bấm để đổi trong 2 con/).waitFor();
  expect(errors).toEqual([]);
});

test('what the office has revoked in the demo is gone when the parent comes', async () => {
  const { page, errors } = await newPage();
  await enterAs(page, 'demo-admin');
  // The office's two changes are made straight through the page's data layer and awaited one after
  // the other, so both are done before the page is left.
  await page.evaluate(async () => {
    const data = globalThis.OEAuth?.data;
    await data?.familyLinkRevoke('demo-ph_demo-hv-b');
    await data?.certRevoke({ certId: 'cert-way-ha-anh', reason: 'Sai tên', opId: 'revoke' });
  });
  await page.goto('/lms/');
  await page.locator('#quilo-demo-role').waitFor({ state: 'attached' });
  // Choosing a role loads the page anew. The wait has to be set up together with the choice,
  // because a load that finished first would be missed.
  await Promise.all([
    page.waitForEvent('load'),
    page.locator('#quilo-demo-role').selectOption('demo-ph', { force: true }),
  ]);
  await page.locator('#oe-go-portal').click();
  await page.getByRole('tab', { name: 'Nhận xét & kết quả' }).click();
  await shown(page, 'Chưa có chứng nhận trên hồ sơ');
  await page.locator('#oe-ph-pick-home').click();
  // Waiting for this option makes sure the list is open before the check that the other child's
  // name is gone.
  await page.getByRole('option', { name: 'Trần Hà Anh' }).waitFor();
  expect(await page.locator('main').innerText()).not.toContain('Minh Khôi');
  expect(errors).toEqual([]);
});
