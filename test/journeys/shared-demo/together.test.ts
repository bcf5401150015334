import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open, painted, tab } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

/** What the phone does by itself every few seconds. */
const hearOfOthers = (page: Page) => page.evaluate('QuiloSharedDemo.refresh()');

test('a roll, an essay and the office’s work at the same time are all stored', async () => {
  const demo = await newSharedDemo();
  const [teacher, learner] = await Promise.all([demo.phone('gv'), demo.phone('hv')]);
  await open(teacher.page, 'attendance', { id: 'way01s08' });
  await teacher.page.getByRole('button', { name: 'Vắng' }).first().click();
  await open(learner.page, 'submission', { id: 'way-noi-muon-den' });
  await formsOf(learner.page).box('Nội dung bài nộp').fill('Da Lat');

  await demo.write('admin', 'setClassCapacity', 'WAY-01', 30);
  await demo.write('admin', 'enrollStudent', 'WAY-01', 'hv-21');
  const late = { sessionId: 'way01s08', status: 'Đi muộn' };
  await demo.write('admin', 'saveAttendance', 'WAY-01', 8, 'hv-02', late);
  await formsOf(learner.page).save('Nộp bài', 'Đã nộp phiên bản 1.');
  await formsOf(teacher.page).refused('Lưu điểm danh', '“Đi muộn”');
  await formsOf(teacher.page).save('Lưu điểm danh', 'Đã lưu điểm danh 12 học viên.');
  const { classes, submissions, attendance = {} } = (await demo.state()).collections;
  expect(classes?.['WAY-01']).toMatchObject({ capacity: 30, studentUids: expect.arrayContaining(['hv-21']) });
  expect(submissions?.['way-noi-muon-den_demo-hv-a']?.text).toBe('Da Lat');
  const roll = Object.values(attendance).filter((row) => row.classId === 'WAY-01' && row.sessionNo === 8);
  expect(roll.filter(({ status }) => status === 'Vắng')).not.toEqual([]);
  expect(roll.find(({ studentUid }) => studentUid === 'hv-02')?.status).toBe('Đi muộn');
  expect([...teacher.errors, ...learner.errors]).toEqual([]);
});

test('a server that refuses every older revision is written to again, unless the record itself has changed', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  await page.route('**/shared-demo/op', async (route) => {
    const { opId: _, ...body } = route.request().postDataJSON();
    const { revision } = await demo.state();
    if (body.revision === revision) return route.continue({ postData: body });
    await route.fulfill({ status: 409, json: { error: 'Demo vừa được thay đổi.' } });
  });
  const capacityOf = async (classId: string) => (await demo.state()).collections.classes?.[classId]?.capacity;
  const write = (seats: number) =>
    page.evaluate(
      `OEAuth.data.setClassCapacity('WAY-01', ${seats}).then(() => 'stored', ({ code }) => code)`,
    );
  await demo.write('admin', 'setClassCapacity', 'A1-07', 20);
  expect([await write(31), await capacityOf('WAY-01')]).toEqual(['stored', 31]);
  await demo.write('admin', 'setClassCapacity', 'WAY-01', 20);
  expect([await write(32), await capacityOf('WAY-01')]).toEqual(['shared-conflict', 20]);
  expect([await write(32), await capacityOf('WAY-01')]).toEqual(['stored', 32]);
  expect(errors).toEqual([]);
});

test('what a learner hears and has opened stays while others write, until it is withdrawn', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('hvB');
  const { dialog, press, says, hurry, button } = viewerOf(page);
  let seats = 15;
  const othersWrite = async () => {
    seats += 1;
    await demo.write('admin', 'setClassCapacity', 'WAY-01', seats);
    await hearOfOthers(page);
  };
  await open(page, 'materials', { classId: 'A3-90', sessionNo: 22 });
  await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
  await button('Tạm dừng').waitFor();
  await othersWrite();
  const playing = await page.evaluate(`!document.querySelector('dialog audio').paused`);
  await hurry();
  await othersWrite();
  await says('Đã đến cuối danh sách (6 đoạn).');
  expect(playing).toBe(true);
  await press('Đóng');

  await open(page, 'materials', { classId: 'PREA-90', sessionNo: 10 });
  await page.getByRole('button', { name: 'Nghe liên tục' }).click();
  await dialog.getByLabel('Khoảng nghỉ giữa các từ').selectOption('4');
  await button('Tạm dừng').waitFor();
  await demo.write('admin', 'publishMaterial', 'm-prea-90-10-1', false);
  await hearOfOthers(page);
  await dialog.waitFor({ state: 'detached' });

  await open(page, 'materials', { classId: 'KA-90', sessionNo: 2 });
  await page.getByRole('button', { name: 'Mở hoạt động 1' }).click();
  await says(/^Trang \d+ \/ /);
  await othersWrite();
  await press('Xem mọi trang');
  await says(/^Trang \d+ \/ /);
  await demo.write('admin', 'publishMaterial', 'm-ka-90-2-1', false);
  await hearOfOthers(page);
  await dialog.waitFor({ state: 'detached' });
  await formsOf(page).toast('Học liệu đang mở vừa được thu hồi');

  await open(page, 'profile');
  await page.getByRole('button', { name: 'Tài khoản', exact: true }).first().click();
  await othersWrite();
  await page.getByRole('button', { name: 'Xem tài khoản' }).click();
  await painted(page);
  expect(errors).toEqual([]);
});

test('a screen that could not be read comes by itself, whether or not the phone has noticed the gap', async () => {
  const { page } = await (await newSharedDemo()).phone('ph');
  await page.route('**/shared-demo/**', (route) => route.abort());
  // What was read a moment ago serves the next screen too.
  await page.waitForTimeout(2000);
  await tab(page, 'Lịch').click();
  await page.getByRole('button', { name: 'Thử lại' }).waitFor();
  await page.unrouteAll();
  await page.getByLabel('Tìm lịch').waitFor();
});

test('while one request keeps failing, the way to try again stays under the finger', async () => {
  const { page } = await (await newSharedDemo()).phone('gv');
  await page.route('**/course-library*', (route) => route.abort());
  await page.evaluate("QuiloNavigation.go('materials', {})");
  const retry = page.getByRole('button', { name: 'Thử lại' });
  await retry.waitFor();
  const button = await retry.elementHandle();
  for (let times = 0; times < 2; times++) {
    const asked = page.waitForRequest('**/course-library*');
    await hearOfOthers(page);
    await asked;
  }
  expect(await button?.evaluate(({ isConnected }) => isConnected)).toBe(true);
  await page.unrouteAll();
  await hearOfOthers(page);
  await page.getByLabel('Tìm khóa học').waitFor();
});

test('the search for a learner offers whoever is free by now', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const options = formsOf(page).choice('Học viên cần ghi danh').locator('option');
  const offered = () => options.allTextContents();
  await open(page, 'enrollment', { id: 'WAY-01' });
  await page.getByText('Ghi danh học viên mới').first().click();
  const search = page.getByRole('searchbox', { name: 'Tìm học viên', exact: true });
  const [taken, uid] = [await options.nth(1).textContent(), await options.nth(1).getAttribute('value')];
  await search.fill('duc huy');
  expect(await offered()).not.toContain(taken);
  await demo.write('admin', 'setClassCapacity', 'WAY-01', 30);
  await demo.write('admin', 'enrollStudent', 'WAY-01', uid);
  await demo.write('admin', 'unenrollStudent', 'WAY-01', 'hv-01', 'withdrawn');
  await hearOfOthers(page);
  await expect.poll(offered).toContainEqual(expect.stringContaining('Nguyễn Đức Huy'));
  await search.fill('');
  expect(await offered()).not.toContain(taken);
  expect(errors).toEqual([]);
});

test('a report that is open in its list stays open, with the cursor in it, when another report comes in', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { button, box, save } = formsOf(page);
  const counted = () => page.locator('.ux-pager-count').first().textContent();
  await open(page, 'reports');
  await button('Mở báo cáo').first().click();
  await box('Điểm mạnh').focus();
  const [field, before] = [await box('Điểm mạnh').elementHandle(), await counted()];
  const report = { classId: 'WAY-01', studentUid: 'demo-hv-a', periodKey: '2025-01', strengths: 'Đọc' };
  await demo.write('gv', 'saveReport', report);
  await hearOfOthers(page);
  await expect.poll(counted).not.toBe(before);
  expect(await field?.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.keyboard.type('Nói rõ. ');
  await save('Lưu báo cáo', 'Đã lưu báo cáo.');
  const { progressReports = {} } = (await demo.state()).collections;
  expect(
    Object.values(progressReports).filter(({ strengths }) => /Nói rõ\. /.test(String(strengths))),
  ).toHaveLength(1);
  expect(errors).toEqual([]);
});
