/** Lost answers, a dropped connection, another account and a lost right: in a real browser, on the real client. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { seedPassword } from '../../../src/provider/cloud/seed-accounts';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { shown } from '../../support/page';
import { openClass, openOwnCourse } from '../../support/portal/teaching';

async function fillNewClass(page: Page): Promise<void> {
  await page.locator('#oe-open-class').click();
  await page.locator('#oe-class-code').fill('MOI-01');
  await page.locator('#oe-class-program').selectOption('P16');
  await page.locator('#oe-class-capacity').fill('12');
}

const entriesOf = (cloud: Cloud, action: string) =>
  cloud.list('auditLog').filter((entry) => entry.action === action && entry.classId === 'MOI-01');

test('a new class is made once, though the answers for it and for its seats are lost', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  await fillNewClass(page);
  cloud.lose('write', 'classes');
  // Every time, because Chromium repeats by itself a request that dies on a connection it has used before.
  const lost = cloud.lose('call', 'setClassCapacity', { times: Number.POSITIVE_INFINITY });
  await page.locator('#oe-class-save').click();
  const dialog = page.getByRole('dialog');
  await dialog
    .locator('#oe-class-notice')
    .getByText(/sức chứa/i)
    .waitFor();
  await shown(dialog, 'Lớp đã được tạo. Chưa rõ sức chứa đã lưu hay chưa');

  lost.stop();
  await page.locator('#oe-class-save').click();
  await dialog.waitFor({ state: 'detached' });
  expect(cloud.get('classes/MOI-01')).toMatchObject({ programId: 'P16', capacity: 12 });
  expect([entriesOf(cloud, 'classCreate').length, entriesOf(cloud, 'setClassCapacity').length]).toEqual([
    1, 1,
  ]);
});

test('without a connection the form keeps what was typed, and saves it afterwards', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  await page.locator('#oe-class-edit-A1-07').waitFor();
  await fillNewClass(page);
  cloud.disconnect();
  await page.locator('#oe-class-save').click();
  const dialog = page.getByRole('dialog');
  // The client tries several times before it gives up.
  await dialog.locator('#oe-class-notice').getByText('Mất kết nối').waitFor({ timeout: 60_000 });
  expect([cloud.get('classes/MOI-01'), await page.locator('#oe-class-code').inputValue()]).toEqual([
    undefined,
    'MOI-01',
  ]);

  cloud.reconnect();
  await page.locator('#oe-class-save').click();
  await dialog.waitFor({ state: 'detached' });
  expect([cloud.get('classes/MOI-01')?.capacity, entriesOf(cloud, 'classCreate').length]).toEqual([12, 1]);
});

test('a learner signs in from another tab in mid-write: nothing is written, or left to see', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  await page.locator('#oe-class-edit-A1-07').waitFor();
  const otherTab = await page.context().newPage();
  await otherTab.goto('/lms/');
  await open(otherTab, 'home');
  await fillNewClass(page);
  const slow = cloud.delay('read', 'auditLog');
  await page.locator('#oe-class-save').click();
  await slow.reached;

  await otherTab.evaluate(
    (password) => globalThis.OEAuth?.signIn('hoc-vien-a@quilo.example', password).then(() => {}),
    seedPassword,
  );
  await page.waitForFunction(() => globalThis.OEAuth?.state.user?.uid === 'demo-hv-a');
  slow.stop();
  const asLearner = await page.evaluate(async () => ({
    own: (await globalThis.OEAuth?.data.myClasses())?.map(({ id }) => id),
    seenBefore: await globalThis.OEAuth?.data.classesByIds(['A1-07']).catch((error) => error.code),
  }));
  expect(asLearner).toEqual({ own: ['WAY-01'], seenBefore: 'permission-denied' });
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect([cloud.count('write'), await page.getByText('A1-07').count()]).toEqual([0, 0]);
});

test('a class that is taken from a teacher or a learner ends on their open pages', async () => {
  const cloud = await newCloud();
  const [admin, teacher, learner] = await Promise.all([
    cloud.signIn('demo-admin'),
    cloud.signIn('demo-gv'),
    cloud.signIn('demo-hv-a'),
  ]);
  const hasRead = (uid: string, name: string) =>
    cloud.asked.some((asked) => asked.uid === uid && asked.names.includes(name));
  await expect.poll(() => hasRead('demo-gv', 'classes') && hasRead('demo-hv-a', 'classes')).toBe(true);

  await admin.page.evaluate(() => globalThis.OEAuth?.data.unenrollStudent('WAY-01', 'demo-hv-a'));
  cloud.update('classes/WAY-01', { staffUids: ['gv-2'], formerStaffUids: ['demo-gv'] });
  for (const { page } of [learner, teacher]) {
    await page.getByText('Lớp WAY-01 vừa được trung tâm cập nhật').waitFor();
  }
  const saved = await teacher.page.evaluate(() =>
    globalThis.OEAuth?.data.saveSessionLog('WAY-01', 1, { taught: 'Muộn' }).catch((error) => error.code),
  );
  expect(saved).toBe('permission-denied');
});

test('a file whose upload lost its answer is handed in once, and opens as it was, as bytes', async () => {
  const cloud = await newCloud();
  cloud.set('assignments/anh', { classId: 'WAY-01', status: 'published', title: 'Ảnh', maxScore: 10 });
  const { page } = await cloud.signIn('demo-hv-a');
  await openOwnCourse(page);
  await page.locator('#oe-sub-open-anh').click();
  const buffer = Buffer.from(Array.from({ length: 256 }, (_, byte) => byte));
  await page
    .locator('#oe-sub-file')
    .setInputFiles({ name: 'Bài của Hà 100%.txt', mimeType: 'text/html', buffer });
  const lost = cloud.lose('call', 'learnerWorkFile', { times: Number.POSITIVE_INFINITY });
  await page.locator('#oe-sub-send').click();
  await shown(page.locator('#oe-sub-notice'), /mạng|kết nối/);
  lost.stop();
  await page.locator('#oe-sub-send').click();
  await shown(page, 'Đã nộp bản 1.');
  expect(cloud.list('_files').filter(({ id }) => id.includes('%2Fanh%2F'))).toHaveLength(1);

  const teacher = await cloud.signIn('demo-gv');
  const opened = await teacher.page.evaluate(async () => {
    const data = globalThis.OEAuth?.data;
    const work = (await data?.listSubmissions({ classId: 'WAY-01' }))?.find(
      (row) => row.assignmentId === 'anh',
    );
    const file = work && (await data?.openSubmissionFile(work));
    const blob = await (await fetch(file?.href ?? '')).blob();
    return [file?.title, blob.type, [...new Uint8Array(await blob.arrayBuffer())]];
  });
  expect(opened).toEqual(['Bài của Hà 100%.txt', 'application/octet-stream', [...buffer]]);
});

test('a teacher goes on grading when the question for their classes gets no answer', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  await openClass(page, 'WAY-01');
  await page.locator('#oe-asg-grade-way-bieu-do').click();
  const comment = page.locator('#oe-grade-comment-demo-hv-a');
  await comment.fill('Đang viết dở');
  const lost = cloud.lose('call', 'gvMyClasses', { times: Number.POSITIVE_INFINITY });
  const failed = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/gvMyClasses'));
  cloud.update('classes/WAY-01', { room: 'Phòng 202' });
  await failed;
  lost.stop();
  // The next question is asked only when the page has heard of the failure.
  const answered = page.waitForResponse(/\/gvMyClasses$/);
  cloud.update('classes/WAY-01', { room: 'Phòng 201' });
  await answered;
  expect(await comment.inputValue()).toBe('Đang viết dở');
});
