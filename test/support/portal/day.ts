/** What the centre's people do in the portal in the course of a day, each step as far as its confirmation. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { button, shown } from '../page';
import { closeDialog, dialogOf, fill, goTo, pdf, pick } from './index';
import { mark } from './teaching';

export interface Person {
  readonly uid: string;
  readonly name: string;
}

export interface Hours {
  readonly date: string;
  readonly start: string;
  readonly end: string;
}

/** Next week's. The centre's own classes meet in a weekday's evening, so until then rooms and people are free. */
export const wednesday = addDays(startOfWeek(todayVn()), 9);

/** Typing may begin once a dialog has filled its fields and taken the focus. */
async function openDialog(page: Page, opener: string): Promise<void> {
  await page.locator(opener).click();
  await dialogOf(page).locator(':focus').waitFor();
}

export async function createClass(page: Page, code: string, teacher: Person): Promise<void> {
  const dialog = dialogOf(page);
  await goTo(page, 'Lớp & ghi danh');
  await openDialog(page, '#oe-open-class');
  await dialog.getByLabel('Khóa học').selectOption('P16');
  await dialog.getByLabel('Mã lớp').fill(code);
  await dialog.getByLabel('Sức chứa').fill('12');
  await pick(page, 'oe-class-staff', teacher.name);
  await button(dialog, /Phòng 301/).click();
  await button(dialog, 'Tạo lớp').click();
  await shown(page.locator('main'), `Đã tạo lớp ${code}.`);
}

/** Into the class that is chosen in the list. */
export async function enrol(page: Page, learner: Person): Promise<void> {
  const panel = page.locator('#oe-class-panel');
  await button(panel, 'Ghi danh').click();
  await pick(page, 'oe-enroll-student', learner.name);
  await button(dialogOf(page), 'Ghi danh').click();
  await button(panel, `Bảo lưu ${learner.name}`).waitFor();
}

export async function planLesson(page: Page, code: string, teacher: Person, hours: Hours): Promise<void> {
  await goTo(page, 'Lịch học');
  await openDialog(page, '#oe-open-session');
  await fill(page, 'sess', { class: code, ...hours });
  await page.locator('#oe-sess-staff').selectOption(teacher.uid);
  await button(dialogOf(page), /Phòng 301/).click();
  await page.locator('#oe-sess-save').click();
  await dialogOf(page).waitFor({ state: 'detached' });
}

const lessonCards = (page: Page, name: string) =>
  page.locator('.week-table').getByRole('button', { name: new RegExp(name) });

export async function cancelLesson(page: Page, code: string, start: string, reason: string): Promise<void> {
  await goTo(page, 'Lịch học');
  await lessonCards(page, `(?=.*${code}).*${start}`).click();
  await openDialog(page, '#oe-sess-cancel-open');
  await fill(page, 'sess', { reason });
  await page.locator('#oe-sess-cancel-confirm').click();
  await shown(page, `Đã hủy buổi ${code}.`);
}

export async function planMakeup(page: Page, code: string, no: number, hours: Hours): Promise<void> {
  await lessonCards(page, `${code}.+Nghỉ · chưa bù`).click();
  await openDialog(page, '#oe-sess-makeup');
  await fill(page, 'mk', { no: String(no), ...hours });
  await page.locator('#oe-mk-save').click();
  await shown(page, `Đã tạo buổi bù ${code} ngày ${hours.date} (nội dung buổi ${no}).`);
}

/** On a lesson's page. `start` names the timetable's session where the page cannot know it yet. */
export async function takeRoll(page: Page, status: string, start?: string): Promise<void> {
  await page.locator('#oe-gv-tab-attend').click();
  if (start) {
    const taught = page.locator('#oe-gv-sess');
    await taught.selectOption(await taught.locator('option', { hasText: start }).getAttribute('value'));
  }
  await mark(page, 0, status).click();
  await button(page, 'Lưu điểm danh (1)').click();
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
}

export async function backToClass(page: Page): Promise<void> {
  await page.getByRole('link', { name: /^‹ Lớp / }).click();
}

export async function logLesson(page: Page, taught: string): Promise<void> {
  await openDialog(page, '#oe-gv-log-open');
  await fill(page, 'gv', { taught });
  await page.locator('#oe-gv-log-save').click();
  await dialogOf(page).waitFor({ state: 'detached' });
}

export async function giveHomework(page: Page, title: string): Promise<void> {
  const dialog = dialogOf(page);
  await openDialog(page, '#oe-open-asg');
  await fill(page, 'asg', { title, instructions: 'Viết 50 từ, nộp tệp PDF.' });
  await button(dialog, 'Lưu nháp').click();
  await shown(dialog, 'Đã lưu nháp.');
  await button(dialog, 'Phát hành').click();
  await shown(dialog, 'Đã giao bài.');
  await closeDialog(page);
}

/** From the learner's home. */
export async function handIn(page: Page, code: string, title: string, file: string): Promise<void> {
  await page.getByRole('link', { name: 'Khóa học của tôi' }).click();
  await button(page.getByRole('article', { name: `Lớp ${code}` }), 'Xem lớp').click();
  await button(page.locator('#oe-lms-work li', { hasText: title }), 'Nộp bài').click();
  await page.locator('#oe-sub-file').setInputFiles(pdf(file));
  await page.locator('#oe-sub-send').click();
  await shown(page.locator('#oe-lms-work'), /^Đã nộp bản 1\./);
}

/** The class's only piece of work, after a look at its file. */
export async function markWork(page: Page, file: string, score: string, words: string): Promise<void> {
  const dialog = dialogOf(page);
  await button(page.locator('#oe-gv-assignments'), 'Bài nộp').click();
  await button(dialog, /^Mở tệp bản/).click();
  expect(await dialog.getByRole('link', { name: 'Tải tệp bản đang chấm' }).getAttribute('download')).toBe(
    file,
  );
  await dialog.getByLabel('Điểm').fill(score);
  await dialog.getByLabel('Nhận xét').fill(words);
  await button(dialog, 'Công bố').click();
  await shown(dialog, `Đã công bố · ${score}/10`);
  await closeDialog(page);
}

export async function publishReport(page: Page, learner: Person, strengths: string): Promise<void> {
  await openDialog(page, '#oe-open-report');
  await page.locator('#oe-pr-student').selectOption(learner.uid);
  await fill(page, 'pr', { strengths });
  await button(dialogOf(page), 'Công bố báo cáo').click();
  await shown(dialogOf(page), 'Đã công bố báo cáo.');
  await closeDialog(page);
}

export async function issueCertificate(
  page: Page,
  learner: Person,
  code: string,
  title: string,
): Promise<void> {
  await goTo(page, 'Chứng nhận');
  await fill(page, 'cert', { q: learner.name });
  await button(page, new RegExp(`^${learner.name}`)).click();
  await openDialog(page, '#oe-cert-new');
  await fill(page, 'cert', { cls: code, title });
  await page.locator('#oe-cert-file').setInputFiles(pdf('chung-nhan.pdf'));
  await button(dialogOf(page), 'Lưu nháp').click();
  await shown(dialogOf(page), 'Đã lưu và gắn tệp (bản v1).');
  await closeDialog(page);
  await button(page.locator('[data-cert]', { hasText: title }), 'Công bố…').click();
  await page.locator('#oe-cert-pub-ok').check();
  await page.locator('#oe-cert-pub-do').click();
  await shown(page, `Đã công bố: ${title}`);
}

/** Opens a tab of the parents' page and waits until it says all of this. */
export async function readTab(
  page: Page,
  name: string,
  ...texts: readonly (string | RegExp)[]
): Promise<void> {
  await page.getByRole('tab', { name }).click();
  for (const text of texts) await shown(page.getByRole('tabpanel'), text);
}

/** The figures of a class's month, by their labels. */
export async function classReport(page: Page, code: string): Promise<Record<string, string | undefined>> {
  await goTo(page, 'Báo cáo');
  await fill(page, 'rep', { class: code });
  await page.locator('#oe-rep-this').click();
  await page.locator('#oe-rep-go').click();
  const facts = page.locator('.report-facts');
  await facts.waitFor();
  const [labels, values] = await Promise.all([
    facts.locator('dt').allTextContents(),
    facts.locator('dd').allTextContents(),
  ]);
  return Object.fromEntries(labels.map((label, place) => [label, values[place]]));
}

/** What the change log holds of one day, oldest first; by its code what the log has no words for. The day may fill more than one page. */
export async function changeLog(page: Page, date: string): Promise<string[]> {
  await goTo(page, 'Nhật ký thay đổi');
  await fill(page, 'aud', { from: date, to: date });
  await page.locator('#oe-aud-go').click();
  const titles = page.locator('#oe-admin-audit li b');
  await titles.first().waitFor();
  if (await page.locator('#oe-aud-more').isVisible()) {
    await page.locator('#oe-aud-more').click();
    await page.locator('#oe-aud-more').waitFor({ state: 'detached' });
  }
  const said = await titles.allTextContents();
  return said.map((title) => title.replace(/^Thao tác “(.*)”$/, '$1')).reverse();
}

/** Three entries in the timetable, and two lessons: the make-up counts in the place of the one that was cancelled. */
export const figuresOfTheDay = {
  'Buổi theo lịch trong kỳ': '2 buổi · 1 buổi đã nghỉ · 1 buổi bù',
  'Buổi đã kết thúc / có điểm danh': '2/2',
  'Chuyên cần cả lớp': expect.stringMatching(/^2\/2 lượt có mặt/),
  'Bài tập có hạn trong kỳ': '1 bài đã phát hành',
};
