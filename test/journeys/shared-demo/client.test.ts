import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Listing } from '../../../src/provider/shared-demo/protocol';
import { open, painted, signIn } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

const status = (page: Page, words: string) => page.getByText(words, { exact: true }).first().waitFor();
const outcome = (page: Page, call: string) =>
  page.evaluate(`${call}.then(() => 'done', (error) => error.message)`);

test('who saves the same record second keeps their text and is told; so is one whose session has ended', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const { box, refused, save } = formsOf(page);
  const marking = { id: 'way-bieu-do', studentUid: 'hv-02' };
  const grade = { assignmentId: marking.id, studentUid: marking.studentUid, version: 1 };
  const stored = async () => (await demo.state()).collections.grades?.['way-bieu-do_hv-02']?.comment;
  const write = async (comment: string) => {
    await open(page, 'grading', marking);
    await page.getByRole('textbox', { name: 'Điểm' }).fill('7');
    await box('Nhận xét').fill(comment);
  };
  await write('Của cô giáo');
  await demo.write('admin', 'saveGrade', { ...grade, score: 5, comment: 'Của văn phòng' });
  await demo.write('admin', 'setClassCapacity', 'WAY-01', 30);
  await refused('Lưu kết quả', '• Nhận xét: “Của văn phòng”');
  expect([await box('Nhận xét').inputValue(), await stored()]).toEqual(['Của cô giáo', 'Của văn phòng']);
  await save('Lưu kết quả', 'Đã lưu điểm nháp.');
  expect(await stored()).toBe('Của cô giáo');
  await open(page, 'assignmentEdit', { classId: 'WAY-01' });
  await box('Tên bài tập').fill('Thư cảm ơn');
  await box('Yêu cầu bài tập').fill('Viết 80 từ.');
  await demo.write('admin', 'setClassCapacity', 'WAY-01', 31);
  await save('Lưu bài giao', 'Đã lưu bài giao.');

  await write('Chưa kịp lưu');
  await demo.write('admin', 'adminUpdateUser', 'demo-gv', { active: false });
  await refused('Lưu kết quả', 'Phiên demo đã hết hạn.');
  expect(await box('Nhận xét').inputValue()).toBe('Chưa kịp lưu');
  expect(await outcome(page, 'OEAuth.data.myClasses()')).toBe(
    'Phiên demo đã hết hạn. Đăng nhập lại để tiếp tục.',
  );
  expect(await outcome(page, 'OEAuth.data.saveGrade({})')).toBe('Đăng nhập demo chung trước khi lưu.');
  await formsOf(page).looksRight();

  await demo.write('admin', 'adminUpdateUser', 'demo-gv', { active: true });
  await page.evaluate('QuiloNavigation.discard()');
  await page.getByRole('button', { name: 'Đăng nhập lại' }).click();
  await status(page, 'Phiên demo đã hết hạn · nhập tài khoản để đăng nhập lại');
  await signIn(page, 'gv');

  // Another account's token is not this phone's.
  await page.evaluate(`localStorage.setItem('quilo-shared-demo-token-v1', '${await demo.token('admin')}')`);
  await page.reload();
  await page.getByLabel('Mật khẩu').waitFor();
  await status(page, 'Phiên demo đã hết hạn · đăng nhập lại để tiếp tục');
  expect(errors).toEqual([]);
});

test('20 MB go up in parts and come back the same, and a broken transfer hands out nothing', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname.replace('/shared-demo', '')));
  const times = (path: string) => asked.filter((one) => one === path).length;
  await page.evaluate(`{
    window.lesson = { programId: 'P16', sessionNo: 3, rightsConfirmed: true };
    window.digest = async (blob) => [...new Uint8Array(await crypto.subtle.digest('SHA-256', await blob.arrayBuffer()))]
      .map((byte) => byte.toString(16).padStart(2, '0')).join('');
    window.source = new File([new Uint32Array(5 * 1024 * 1024).map((_, index) => index)], 'Bài giảng.mp4');
  }`);
  const sent = await page.evaluate('digest(source)');
  const id = await page.evaluate(
    'QuiloSharedDemo.uploadCourseSource(lesson, source).then((item) => item.id)',
  );
  await demo.restart();
  const download = `QuiloSharedDemo.courseFile('P16', '${id}'`;
  const back = await page.evaluate(
    `${download}).then(async (file) => [file.name, file.sha256, await digest(file.blob)])`,
  );
  expect(back).toEqual(['Bài giảng.mp4', sent, sent]);
  expect([times('/material-upload-chunk'), times('/course-library-file')]).toEqual([40, 1 + 3]);

  const small = "new File([source.slice(0, 600 * 1024)], 'nghe.mp3')";
  expect(await outcome(page, `OEAuth.data.submitWork({}, ${small})`)).toMatch('tối đa 512 KB');
  expect(times('/op')).toBe(0);
  const opened =
    await page.evaluate(`OEAuth.data.saveMaterial({ classId: 'WAY-01', title: 'Nghe', kind: 'worksheet', programId: 'P16' }, ${small})
    .then(({ id }) => OEAuth.data.openMaterial({ id })).then(({ href }) => fetch(href)).then(async (answer) => digest(await answer.blob()))`);
  expect(opened).toBe(await page.evaluate(`digest(${small})`));

  await page.route('**/material-upload-chunk', (route) => route.fulfill({ json: { offset: 1 } }));
  expect(await outcome(page, `QuiloSharedDemo.uploadCourseSource(lesson, ${small})`)).toBe(
    'Cloud chưa xác nhận đủ phần tệp.',
  );
  expect(times('/course-source-commit')).toBe(1);
  expect(await outcome(page, `${download}, () => OEAuth.signOut())`)).toBe('Tài khoản đã thay đổi.');
  expect(errors).toEqual([]);
});

test('a Test goes from the library to a class, whose learner plays it and reads its words', async () => {
  const demo = await newSharedDemo();
  const lesson = { classId: 'A3-02', sessionNo: 22 };
  await demo.write('admin', 'enrollStudent', 'A3-02', 'demo-hv-a');
  const tracks = Object.values((await demo.state()).collections.materials ?? {})
    .filter((row) => row.classId === 'A3-90' && /^Movers 2 · Test 1 · /.test(String(row.title)))
    .map(({ sourceId }) => sourceId);
  const { items = [] } = await demo.ask<Listing>(
    'admin',
    '/course-library?programId=P06&sessionNo=22&q=book',
  );
  expect(items.map(({ name }) => name)).toContain('Tests Movers 2 book.pdf');

  const office = await demo.phone('admin');
  const draft = {
    ...lesson,
    programId: 'P06',
    assetId: tracks[0],
    assetIds: tracks,
    kind: 'slide',
    title: 'Test 1',
  };
  await office.page.evaluate(`QuiloSharedDemo.draftCourseMaterial(${JSON.stringify(draft)})`);
  await open(office.page, 'materials', lesson);
  await office.page.locator('.staff-audio-set[data-class=A3-02] summary').click();
  await office.page.getByRole('button', { name: 'Phát cả bộ cho lớp' }).click();
  await formsOf(office.page).toast('Đã phát cả bộ nghe cho lớp.');
  await demo.restart();

  const { page, errors } = await demo.phone('hv');
  await page.getByRole('button', { name: 'Thông báo', exact: true }).click();
  await page.getByRole('button', { name: 'A3-02 · Buổi 22 · 7 học liệu' }).click();
  await painted(page);
  await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
  const { dialog, press, says, hurry } = viewerOf(page);
  await viewerOf(page).pauseOnTrack(2);
  await dialog.getByText('Lời bài nghe · Transcript').click();
  await dialog.getByText('Which pet has Peter got?').waitFor();
  await hurry();
  await press('Tiếp tục nghe');
  await says('Đã đến cuối danh sách (6 đoạn).');
  expect([...office.errors, ...errors]).toEqual([]);
});
