/** Rolls and logs are stored by lesson number. Whatever shares a number, each day's record stands as it was marked. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays } from '../../../src/rules/schedule';
import { comeBack, itIs } from '../../support/clock';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, expectSound, press, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { backToClass, logLesson, wednesday } from '../../support/portal/day';
import { mark, openClass, openLesson } from '../../support/portal/teaching';

const tuesday = addDays(wednesday, -1);

/** Noon of a Wednesday, with two early lessons of the class in this week. */
async function twoLessons(classId: string, staffUid: string, numbers: readonly [number, number]) {
  await itIs(wednesday, '12:00');
  const cloud = await newCloud();
  const lesson = { classId, staffUid, status: 'scheduled', room: 'Sân' };
  const [first, second] = numbers;
  cloud.set('sessions/tue', {
    ...lesson,
    date: tuesday,
    startMin: 360,
    endMin: 420,
    contentSessionNo: first,
  });
  cloud.set('sessions/wed', {
    ...lesson,
    date: wednesday,
    startMin: 370,
    endMin: 430,
    contentSessionNo: second,
  });
  return cloud;
}

async function openDated(page: Page, hours: RegExp, name = 'Ghi nhận buổi này'): Promise<void> {
  await open(page, 'adminSchedule');
  await button(page, hours).first().click();
  await press(dialogOf(page), name);
  await page.locator('#oe-gv-tab-attend').click();
}

const early = /06:00.+07:00/;
const later = /06:10.+07:10/;

async function markFirst(page: Page, name: string): Promise<void> {
  await mark(page, 0, name).click();
  await press(page, 'Lưu điểm danh (1)');
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
}

const marksOf = (cloud: Cloud, classId: string) =>
  cloud
    .list('attendance')
    .filter((row) => row.classId === classId && ['tue', 'wed', 'thu', 'bu'].includes(String(row.sessionId)))
    .map(({ sessionId, sessionNo, status }) => [sessionId, sessionNo, status])
    .sort();

test('two series of one class have the same numbers, and a lesson is called off and planned anew', async () => {
  const cloud = await twoLessons('WAY-01', 'demo-gv', [22, 22]);
  const { page, errors } = await cloud.signIn('demo-gv', { width: 360 });
  // Entered for one day and not saved, a mark waits there, and is not stored with those of the other.
  await openDated(page, later);
  await mark(page, 1, 'Có mặt').click();
  await openDated(page, early);
  await markFirst(page, 'Vắng');

  const other = page.locator('#oe-gv-other-day');
  await openDated(page, later);
  await shown(
    other,
    /buổi số 22 thuộc buổi .* · 06:00–07:00, không phải buổi .* · 06:10–07:10\..*từ chính buổi vừa hủy/,
  );
  expect(await page.locator('.gv-roll-row, #oe-gv-log-open, #oe-gv-sess').count()).toBe(0);
  await expectSound(page);
  await open(page, 'gvHome');
  await openClass(page, 'WAY-01');
  await press(page, 'Điểm danh & ghi nhật ký');
  await other.waitFor();
  await press(other, 'Mở bản ghi ngày đó');
  await page.locator('#oe-gv-tab-attend').click();
  await page.locator('.gv-roll-row [data-mark=absent][aria-pressed=true]').waitFor();
  expect(await page.locator('.gv-roll-row [aria-pressed=true]').count()).toBe(1);

  cloud.update('sessions/tue', { status: 'cancelled' });
  await openDated(page, later);
  await shown(other, 'tạo buổi bù từ buổi đã nghỉ');
  cloud.update('sessions/wed', { status: 'cancelled' });
  cloud.update('sessions/tue', { makeupBy: 'bu' });
  cloud.set('sessions/bu', {
    ...cloud.get('sessions/wed'),
    status: 'scheduled',
    kind: 'makeup',
    makeupOf: 'tue',
  });
  await page.reload();
  await openDated(page, /06:10.+07:10.*[Bb]ù/, 'Ghi nhận buổi bù');
  await markFirst(page, 'Có mặt');
  expect(marksOf(cloud, 'WAY-01')).toEqual([
    ['bu', 22, 'present'],
    ['tue', 22, 'absent'],
  ]);
  expect(errors).toEqual([]);
});

test("a class that is a lesson behind its plan finds every roll and log by its row, and tonight's by the main button", async () => {
  const cloud = await twoLessons('A1-07', 'demo-gv', [30, 31]);
  const thursday = addDays(wednesday, 1);
  cloud.set('sessions/thu', { ...cloud.get('sessions/wed'), date: thursday, contentSessionNo: 32 });
  cloud.update('sessions/tue', { status: 'cancelled' });
  const { page, errors } = await cloud.signIn('demo-gv', { width: 360 });
  const roll = page.locator('#oe-gv-tab-attend');
  const stands = (key: string) =>
    page.locator(`.gv-roll-row [data-mark=${key}][aria-pressed=true]`).waitFor();
  const byRow = async (no: number, key: string) => {
    await button(page.locator('#oe-gv-lessons'), new RegExp(`^Buổi ${no} `)).click();
    await stands(key);
  };
  const byMainButton = async (no: number, key: string) => {
    await backToClass(page);
    await press(page, 'Điểm danh & ghi nhật ký');
    await shown(page, new RegExp(`^Buổi ${no}$`));
    await stands(key);
    await backToClass(page);
  };
  await openClass(page, 'A1-07');
  await openLesson(page, 30);
  await page.locator('#oe-gv-sess').selectOption('wed');
  await roll.click();
  await mark(page, 0, 'Vắng').click();
  await byMainButton(30, 'absent');
  await byRow(30, 'absent');
  await press(page, 'Lưu điểm danh (1)');
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
  await logLesson(page, 'Bài 30');
  await byMainButton(30, 'absent');

  await itIs(thursday, '12:00');
  await comeBack(page);
  await openLesson(page, 31);
  await page.locator('#oe-gv-sess').selectOption('thu');
  await roll.click();
  await markFirst(page, 'Có mặt');
  await byMainButton(31, 'present');
  await byRow(31, 'present');
  await backToClass(page);
  await openLesson(page, 30);
  await shown(page.locator('#oe-gv-log-sum'), 'Bài 30');
  expect(marksOf(cloud, 'A1-07')).toEqual([
    ['thu', 31, 'present'],
    ['wed', 30, 'absent'],
  ]);
  expect(errors).toEqual([]);
});

test("a lesson that was planned without a number does not take over the last one's roll", async () => {
  const cloud = await twoLessons('A1-07', 'demo-gv', [30, 31]);
  cloud.update('sessions/wed', { contentSessionNo: null });
  const { page, errors } = await cloud.signIn('demo-gv', { width: 360 });
  await openClass(page, 'A1-07');
  await openLesson(page, 30);
  await page.locator('#oe-gv-sess').selectOption('tue');
  await page.locator('#oe-gv-tab-attend').click();
  await markFirst(page, 'Vắng');

  await page.reload();
  await open(page, 'gvHome');
  await openClass(page, 'A1-07');
  await press(page, 'Điểm danh & ghi nhật ký');
  await shown(
    page.locator('#oe-gv-other-day'),
    /số 30 thuộc buổi .* · 06:00–07:00, không phải buổi .* · 06:10–07:10\..*“Nhật ký từng buổi”/,
  );
  await expectSound(page);
  await page.getByRole('link', { name: '‹ Lớp A1-07' }).click();
  await openLesson(page, 31);
  await page.locator('#oe-gv-sess').selectOption('wed');
  await page.locator('#oe-gv-tab-attend').click();
  await markFirst(page, 'Có mặt');
  expect(marksOf(cloud, 'A1-07')).toEqual([
    ['tue', 30, 'absent'],
    ['wed', 31, 'present'],
  ]);
  expect(errors).toEqual([]);
});

test('the last two lessons of a Kindergarten class share a row of the catalogue, and no roll', async () => {
  const cloud = await twoLessons('KA-03', 'gv-1', [71, 72]);
  const { page, errors } = await cloud.signIn('gv-1');
  await openDated(page, early);
  await shown(page, /^Buổi 71–72$/);
  await markFirst(page, 'Vắng');
  await openDated(page, later);
  await shown(page, /^Buổi 71–72$/);
  await markFirst(page, 'Có mặt');
  expect(marksOf(cloud, 'KA-03')).toEqual([
    ['tue', 71, 'absent'],
    ['wed', 72, 'present'],
  ]);

  await open(page, 'gvHome');
  await openClass(page, 'KA-03');
  // Which of its two lessons a row opens is known as soon as the main button can be pressed.
  await button(page, 'Điểm danh & ghi nhật ký').click({ trial: true });
  await button(page.locator('#oe-gv-lessons'), /^Buổi 71–72 /).click();
  await page.locator('#oe-gv-tab-attend').click();
  await page.locator('.gv-roll-row [data-mark=present][aria-pressed=true]').waitFor();
  expect(errors).toEqual([]);
});

test('a colleague has stood in: the teacher records her own day, he records his, and she reads it', async () => {
  const cloud = await twoLessons('A1-07', 'demo-gv', [21, 22]);
  cloud.update('sessions/wed', { staffUid: 'gv-3' });
  const { page, errors } = await cloud.signIn('demo-gv');
  await openClass(page, 'A1-07');
  await press(page, 'Điểm danh & ghi nhật ký');
  await shown(page, /^Buổi 21$/);
  await page.locator('#oe-gv-tab-attend').click();
  await markFirst(page, 'Vắng');

  const substitute = await cloud.signIn('gv-3', { at: 'adminSchedule' });
  const record = dialogOf(substitute.page);
  await button(substitute.page, later).first().click();
  await press(record, 'Ghi buổi dạy thay');
  await record.getByLabel('Nội dung đã dạy').fill('Thì quá khứ');
  await record
    .getByLabel(/^Điểm danh /)
    .first()
    .selectOption('late');
  await press(record, 'Lưu buổi dạy thay');
  await shown(record, /^Đã lưu nhật ký và 1 điểm danh/);

  const log = page.locator('#oe-gv-log-sum');
  await openDated(page, later);
  await page.locator('.gv-roll-row [data-mark=late][aria-pressed=true]').waitFor();
  await page.locator('#oe-gv-tab-content').click();
  await shown(log, 'Thì quá khứ');
  expect(marksOf(cloud, 'A1-07')).toEqual([
    ['tue', 21, 'absent'],
    ['wed', 22, 'late'],
  ]);

  cloud.update('sessions/way01bu1', { staffUid: 'gv-3' });
  cloud.update('sessionLogs/WAY-01_9_mway01bu1', { generalNote: 'Cần ôn bài 8', bySubstitute: true });
  await open(page, 'gvHome');
  await openClass(page, 'WAY-01');
  await openLesson(page, 9);
  await button(page, /^Ghi nhận buổi bù /).click();
  await shown(log, 'Cần ôn bài 8');
  expect([...errors, ...substitute.errors]).toEqual([]);
});
