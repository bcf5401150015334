/** One piece of work from the learner to the teacher and back. */
import { expect, test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { openClass, openOwnCourse } from '../../support/portal/teaching';

const assignment = {
  classId: 'WAY-01',
  status: 'published',
  title: 'Bưu thiếp',
  instructions: 'Viết 50 từ.',
  maxScore: 10,
};

test('a learner hands in, sees no draft of the grade, and with the parent sees the published one', async () => {
  const cloud = await newCloud();
  cloud.set('assignments/buu-thiep', { ...assignment, materialId: 'm-way-bieu-do', sessionNo: 10 });
  const { page, errors } = await cloud.signIn('demo-hv-a', { width: 360 });
  const dialog = dialogOf(page);
  const row = page.getByRole('listitem').filter({ has: page.locator('#oe-sub-open-buu-thiep') });
  await openOwnCourse(page);
  await button(row, 'Xem đề').click();
  await shown(row, 'Tệp đã sẵn trên dòng này.');
  await button(row, 'Nộp bài').click();
  await page.locator('#oe-sub-send').click();
  await shown(dialog, 'Nộp văn bản hoặc chọn tệp.');
  await page.locator('#oe-sub-text').fill('Dear Mai,\nI am in Hue.');
  await page
    .locator('#oe-sub-file')
    .setInputFiles({ name: 'hue.txt', mimeType: 'text/plain', buffer: Buffer.from('Hue') });
  await expectSound(page, '#oe-modal');
  await page.locator('#oe-sub-send').dblclick();
  await shown(page, 'Đã nộp bản 1.');
  await button(row, 'Xem bài đã nộp').click();
  await page.locator('#oe-submitted-file').click();
  await page.locator('#oe-submitted-download[download="hue.txt"]').waitFor();
  await shown(dialog, 'I am in Hue.');
  await expectSound(page, '#oe-modal');
  await page.locator('#oe-submitted-close').click();

  const teacher = await cloud.signIn('demo-gv');
  const grading = dialogOf(teacher.page);
  await openClass(teacher.page, 'WAY-01');
  await teacher.page.locator('#oe-asg-grade-buu-thiep').click();
  await grading.getByLabel('Điểm').fill('7,75');
  await button(grading, 'Lưu nháp').click();
  await shown(grading, 'Nháp chấm · 7,75/10');
  const lookAgain = async () => {
    await open(page, 'lms');
    await openOwnCourse(page);
  };
  await lookAgain();
  await shown(row, 'Bản 1 đang chờ chấm.');

  await grading.getByLabel('Điểm').fill('8,25');
  await button(grading, 'Công bố').click();
  await shown(grading, 'Đã công bố · 8,25/10');
  await lookAgain();
  await shown(row, 'Điểm đã công bố (bản 1): 8,25/10');
  const parent = await cloud.signIn('demo-ph');
  await parent.page.getByRole('tab', { name: /Bài/ }).click();
  await shown(parent.page, '8,25/10');
  expect([...errors, ...teacher.errors, ...parent.errors]).toEqual([]);
});
