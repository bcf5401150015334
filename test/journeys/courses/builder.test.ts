import { expect, test } from 'vitest';
import { accessibilityFaults } from '../../support/axe';
import { open } from '../../support/phone';
import { holdBack, openBuilder, openLibrary } from '../../support/phone/courses';
import { formsOf } from '../../support/phone/forms';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

test('two people save one plan: the second keeps their text, is told, and chooses', async () => {
  const demo = await newSharedDemo();
  const [admin, teacher] = await Promise.all([
    demo.phone('admin', { width: 1440, height: 900 }),
    demo.phone('gv'),
  ]);
  const first = await openBuilder(admin.page, 'P16');
  const { builder, dialog } = await openBuilder(teacher.page);
  expect(await builder.button('Tạo khóa học').count()).toBe(0);
  await builder.field('Tìm khóa học').fill('không có');
  await builder.shows('Không có khóa phù hợp.');
  await builder.field('Tìm khóa học').fill('');
  expect(await accessibilityFaults(teacher.page)).toEqual([]);
  await builder.area.locator('[data-builder-course=P06]', { hasText: 'Chỉ xem' }).click();
  await builder.shows('Chỉ quản trị hoặc giáo viên đang dạy khóa này sửa được khóa học.');
  await builder.area.locator('fieldset:enabled').first().waitFor();
  expect(await builder.field('Mục tiêu').isEditable()).toBe(false);
  expect(await builder.button('Thêm hoạt động').isEnabled()).toBe(false);
  await builder.press('Khóa học');
  await builder.area.locator('[data-builder-course=P16]').click();

  await builder.field('Mục tiêu').fill('Chào hỏi <b>tự nhiên</b>');
  await builder.area.locator('[data-builder-lesson="2"]').click();
  await builder.shows('Lưu cấu trúc trước khi đổi buổi.');
  await first.builder.field('Mục tiêu').fill('Giới thiệu bản thân');
  await first.builder.press('Lưu cấu trúc');
  await first.builder.shows('Đã lưu cấu trúc trên Cloud.');

  await builder.press('Lưu cấu trúc');
  await dialog.shows(/Bạn đang soạn.*Chào hỏi <b>tự nhiên<\/b>.*Bản đã lưu trên Cloud.*Giới thiệu bản thân/s);
  expect(await accessibilityFaults(teacher.page)).toEqual([]);
  await dialog.press('Giữ phần đang soạn');
  await builder.shows(/Chưa lưu.*Phần đang soạn được giữ/s);
  await builder.press('Lưu cấu trúc');
  await builder.shows(/Bản nháp.*Đã lưu cấu trúc trên Cloud/s);

  await first.builder.field('Mục tiêu').fill('Bản cũ');
  await first.builder.press('Lưu cấu trúc');
  await first.dialog.press('Mở bản đã lưu');
  expect(await first.builder.field('Mục tiêu').inputValue()).toBe('Chào hỏi <b>tự nhiên</b>');

  // Leaving asks, and what was thrown away does not come back.
  await builder.field('Mục tiêu').fill('Bỏ đi');
  await builder.press('Học liệu của lớp');
  await teacher.page.getByRole('button', { name: 'Bỏ nháp' }).click();
  await openBuilder(teacher.page);
  expect(await builder.field('Mục tiêu').inputValue()).toBe('Chào hỏi <b>tự nhiên</b>');

  await teacher.page.route('**/course-library?*sessionNo=2*', (route) => route.abort());
  await builder.area.locator('[data-builder-lesson="2"]').click();
  await builder.shows('Không kết nối được demo chung.');
  expect(await builder.field('Mục tiêu').inputValue()).toBe('');
  expect([...admin.errors, ...teacher.errors]).toEqual([]);
});

test('a new course takes a 20 MB source, which comes back whole after a restart', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin', { width: 1440, height: 900 });
  const { builder, dialog } = await openBuilder(page);
  // As on a phone that reaches the demo over http.
  await page.evaluate('delete Crypto.prototype.randomUUID');
  await builder.press('Tạo khóa học');
  await dialog.field('Tên khóa học').fill('Giao tiếp cơ bản');
  await dialog.press('Tạo và bắt đầu soạn');
  await builder.shows('Đã tạo khóa Giao tiếp cơ bản. Bắt đầu soạn từng buổi.');
  await builder.press('Thêm buổi học');
  await builder.shows('Buổi 13 · Buổi 13');
  await builder.press('Thêm hoạt động');
  await builder.press('Tải tệp mới');

  // Made in the page: handing it over from here would take longer than the upload.
  const sent = await dialog.area.locator('[type=file]').evaluate(async (picker: HTMLInputElement) => {
    const noise = Array.from({ length: 320 }, () => crypto.getRandomValues(new Uint8Array(65_536)));
    const file = new File(['%PDF-1.4\n', ...noise], 'Đáp án.pdf', { type: 'application/pdf' });
    const chosen = new DataTransfer();
    chosen.items.add(file);
    picker.files = chosen.files;
    return [...new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))];
  });
  await dialog.field('Tôi có quyền').check();
  expect(await accessibilityFaults(page)).toEqual([]);
  const release = await holdBack(page, '/course-source-commit');
  await dialog.press('Tải lên và gắn vào hoạt động');
  await dialog.shows('Đang tải lên Cloud · 100%');
  for (let times = 0; times < 3; times++) await page.keyboard.press('Escape');
  await page.evaluate('QuiloMobileBack()');
  expect(await dialog.area.isVisible()).toBe(true);
  await release();
  await builder.shows(/Hướng dẫn · 1 tệp Cloud · Nội bộ.*Đã tải và gắn tệp Cloud/s);
  await builder.press('Lưu cấu trúc');
  await builder.shows('Đã lưu cấu trúc trên Cloud.');
  await builder.press('Chuẩn bị cho lớp');
  await dialog.shows('Chưa có lớp dùng khóa học này.');
  await dialog.press('Đóng');

  await demo.restart();
  const library = await openLibrary(page);
  await library.choose(
    (await library.area.locator('[data-library-course^="C-"]').getAttribute('data-library-course')) ?? '',
    13,
  );
  const [download] = await Promise.all([page.waitForEvent('download'), library.press('Tải tệp')]);
  const kept = await page.evaluate(async (href) => {
    const bytes = await (await fetch(href)).arrayBuffer();
    return [...new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))];
  }, download.url());
  expect([download.suggestedFilename(), kept]).toEqual(['Đáp án.pdf', sent]);
  await library.shows('Đã nhận đủ tệp.');
  expect(errors).toEqual([]);
});

test("a plan reaches the learner's lesson, in its order and without what is the teachers' own", async () => {
  const demo = await newSharedDemo();
  const [admin, learner] = await Promise.all([demo.phone('admin'), demo.phone('hvB')]);
  const { page } = admin;
  const { builder, dialog } = await openBuilder(page, 'P06');
  await builder.field('Tìm buổi học').fill('buổi 45');
  await builder.area.locator('[data-builder-lesson="45"]').click();
  await builder.field('Tên buổi').fill('Thi thử Movers');
  const add = async (title: string, file?: string) => {
    await builder.press('Thêm hoạt động');
    await expect.poll(() => page.locator('input:focus').inputValue()).toBe('Hoạt động mới');
    await page.keyboard.insertText(title);
    if (!file) return;
    await builder.press('Chọn tệp Cloud');
    await dialog.field('Tìm tệp Cloud').fill('.pdf');
    await dialog.field(file).check();
    await dialog.press('Gắn tệp đã chọn');
  };
  await add('Làm bài', 'Tests Movers 2 book.pdf');
  await add('Chữa bài', 'Tests Movers 2 key.pdf');
  await add('Khởi động');
  for (const position of [3, 2]) await builder.press(`Đưa hoạt động ${position} lên`);
  expect(await accessibilityFaults(page)).toEqual([]);
  await builder.press('Xem như người học');
  expect(await dialog.area.locator('li > b').allInnerTexts()).toEqual(['Khởi động', 'Làm bài']);
  await page.keyboard.press('Escape');
  await builder.press('Chuẩn bị cho lớp');
  await builder.shows('Lưu cấu trúc trước khi chuẩn bị cho lớp.');
  await builder.press('Lưu cấu trúc');
  await builder.press('Chuẩn bị cho lớp');
  await dialog.press('Phát lộ trình');
  await dialog.shows('Chọn lớp nhận học liệu.');
  await dialog.field('Lớp nhận').selectOption('A3-90');
  await dialog.press('Chuẩn bị tệp nháp');
  await dialog.shows('Đã chuẩn bị tệp nháp.');

  const drafts = Object.entries((await demo.state()).collections.materials ?? {}).filter(
    ([, { classId, sessionNo }]) => classId === 'A3-90' && sessionNo === 45,
  );
  expect(drafts.map(([, { title, kind }]) => [title, kind])).toEqual([
    ['Làm bài', 'worksheet'],
    ['Chữa bài', 'lessonPlan'],
  ]);
  await page.evaluate(`OEAuth.data.publishMaterial('${drafts[0]?.[0]}', true)`);
  await dialog.press('Phát lộ trình');
  await dialog.shows('Đã phát lộ trình cho lớp A3-90.');
  await dialog.press('Mở học liệu của lớp');
  await page.getByRole('heading', { name: 'Chữa bài' }).waitFor();

  await learner.page.evaluate('QuiloSharedDemo.refresh()');
  await open(learner.page, 'materials', { classId: 'A3-90', sessionNo: 45 });
  const plan = learner.page.locator('.cb-learner-plan');
  await expect
    .poll(() => plan.locator('h2, li > b').allInnerTexts())
    .toEqual(['Thi thử Movers', 'Khởi động', 'Làm bài']);
  await plan.getByRole('button', { name: 'Mở học liệu' }).click();
  await viewerOf(learner.page).says(/^Trang 1 \//);
  expect([...admin.errors, ...learner.errors]).toEqual([]);
});

test('what a class has of a file stays as it is, and is named where the plan has it for others', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { builder, dialog } = await openBuilder(page, 'P06');
  await builder.field('Tìm buổi học').fill('buổi 45');
  await builder.area.locator('[data-builder-lesson="45"]').click();
  const attach = async (file: string) => {
    await builder.press('Chọn tệp Cloud');
    await dialog.field('Tìm tệp Cloud').fill('.pdf');
    for (const held of await dialog.area.locator(':checked').all()) await held.uncheck();
    await dialog.field(file).check();
    await dialog.press('Gắn tệp đã chọn');
  };
  const deliver = async (...steps: readonly (readonly [string, string])[]) => {
    await builder.press('Lưu cấu trúc');
    await builder.shows('Đã lưu cấu trúc trên Cloud.');
    await builder.press('Chuẩn bị cho lớp');
    await dialog.field('Lớp nhận').selectOption('A3-90');
    for (const [press, words] of steps) {
      await dialog.press(press);
      await dialog.shows(words);
    }
    await dialog.press('Đóng');
  };
  const held = async () =>
    Object.entries((await demo.state()).collections.materials ?? {})
      .filter(([, { classId, sessionNo }]) => classId === 'A3-90' && sessionNo === 45)
      .map(([id, { kind, status, visibility }]) => ({ id, is: [kind, status, visibility] }));
  const prepare = ['Chuẩn bị tệp nháp', 'Đã chuẩn bị tệp nháp.'] as const;
  const stillSeen = ['Phát lộ trình', 'Lớp vẫn thấy tệp “Tests Movers 2 book.pdf”.'] as const;

  await builder.press('Thêm hoạt động');
  await attach('Tests Movers 2 book.pdf');
  await deliver(prepare);
  const publish = async () => page.evaluate(`OEAuth.data.publishMaterial('${(await held())[0]?.id}', true)`);
  await publish();
  const given = [{ is: ['worksheet', 'published', 'enrolled'] }];
  await builder.field('Đối tượng').selectOption('Nội bộ giáo viên');
  await deliver(stillSeen, [prepare[0], 'Tệp “Tests Movers 2 book.pdf” trong lớp vẫn là “Phiếu bài tập”.']);
  expect(await held()).toMatchObject(given);
  await builder.field('Đối tượng').selectOption('Học viên & phụ huynh');

  // The teachers' own activity uses the learners' workbook.
  await builder.press('Thêm hoạt động');
  await attach('Tests Movers 2 book.pdf');
  await builder.field('Đối tượng').selectOption('Nội bộ giáo viên');
  await builder.press('Đưa hoạt động 2 lên');
  await deliver(['Phát lộ trình', 'Đã phát lộ trình cho lớp A3-90.'], prepare);
  expect(await held()).toMatchObject(given);
  await builder.press('Xóa');
  await builder.area.locator('.cb-activity summary').click();

  // Another file takes its place, under the same name.
  await attach('Tests Movers 2 key.pdf');
  await builder.field('Đối tượng').selectOption('Học viên & phụ huynh');
  await deliver(stillSeen, prepare);

  // Prepared for teachers, it is the learners' once the activity is. An answer key stays one: somebody has seen to that.
  const [, key] = await held();
  const keyIs = (kind: string) =>
    page.evaluate(`OEAuth.data.saveMaterial({ id: '${key?.id}', kind: '${kind}' })`);
  await keyIs('lessonPlan');
  await deliver(prepare);
  expect(await held()).toMatchObject([...given, { is: ['worksheet', 'draft', 'enrolled'] }]);
  await keyIs('answerKey');
  await deliver([prepare[0], 'Tệp “Tests Movers 2 key.pdf” trong lớp vẫn là “Đáp án”.']);
  expect(await held()).toMatchObject([...given, { is: ['answerKey', 'draft', 'teacher'] }]);
  expect(errors).toEqual([]);
});

test('a guided lesson keeps its activities in the class, and preparing it twice makes one copy', async () => {
  const demo = await newSharedDemo();
  const [{ page, errors }, learner] = await Promise.all([demo.phone('admin'), demo.phone('hvB')]);
  const { builder, dialog } = await openBuilder(page, 'P01');
  await builder.area.locator('[data-builder-lesson="4"]').click();
  await builder.press('Thêm hoạt động');
  await builder.press('Chọn tệp Cloud');
  await dialog.area.locator('[type=checkbox][value^=preview-]').check();
  await dialog.press('Gắn tệp đã chọn');
  await builder.press('Lưu cấu trúc');
  await builder.shows('Đã lưu cấu trúc trên Cloud.');
  await builder.press('Chuẩn bị cho lớp');
  await dialog.field('Lớp nhận').selectOption('KA-90');
  for (let times = 0; times < 2; times++) {
    await dialog.press('Chuẩn bị tệp nháp');
    await dialog.shows('Đã chuẩn bị tệp nháp.');
  }
  await dialog.press('Phát lộ trình');
  await dialog.shows('Đã phát lộ trình cho lớp KA-90.');
  await dialog.press('Đóng');
  const drafts = Object.entries((await demo.state()).collections.materials ?? {}).filter(
    ([, { classId, sessionNo }]) => classId === 'KA-90' && sessionNo === 4,
  );
  expect(drafts).toHaveLength(1);
  const { save, choice } = formsOf(page);
  await open(page, 'materialEdit', { id: drafts[0]?.[0] });
  await save('Lưu học liệu', 'Đã lưu học liệu nháp.');
  await open(page, 'materialEdit', { id: drafts[0]?.[0] });
  await choice('Trạng thái').selectOption('Phát hành');
  await save('Cập nhật phát hành', 'Đã cập nhật phát hành học liệu.');

  await learner.page.evaluate('QuiloSharedDemo.refresh()');
  await open(learner.page, 'materials', { classId: 'KA-90', sessionNo: 4 });
  await learner.page.locator('.cb-learner-plan').getByRole('button', { name: 'Mở học liệu' }).click();
  const viewer = viewerOf(learner.page);
  await viewer.dialog.getByText(/^Hoạt động 1 \/ /).waitFor();
  await viewer.press('Đóng');
  await learner.page.getByRole('button', { name: /^Mở hoạt động 2: / }).click();
  await viewer.dialog.getByText(/^Hoạt động 2 \/ /).waitFor();
  expect([...errors, ...learner.errors]).toEqual([]);
});
