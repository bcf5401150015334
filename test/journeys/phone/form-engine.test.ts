/*
 * Drives the phone app's forms in a browser page and checks what a draft does to its surroundings:
 * which controls it locks, what is asked before it goes, and what a refused or broken save leaves
 * behind. Each test opens a new phone, signs in, opens one screen and works through the helpers
 * that formsOf binds to that page. Broken saves are staged by replacing a method of OEAuth.data
 * inside the page, which must happen before the save is pressed. The tests end by expecting that
 * the page reported no errors.
 */
import { expect, test } from 'vitest';
import { newPhone, open, painted, signIn, tab } from '../../support/phone';
import { formsOf, isUncovered } from '../../support/phone/forms';

test('a draft locks the other form, and is not lost to Back, a tab or a rotation without a question', async () => {
  const { page, errors, title } = await newPhone();
  const { button, box, choice, toast, pick } = formsOf(page);
  await signIn(page, 'gv');
  await open(page, 'materialEdit', { id: 'm-way-phong' });
  await box('Tên học liệu').fill('Bản sửa');
  await toast('Lưu hoặc bỏ thay đổi đang sửa trước khi dùng biểu mẫu khác.');
  // The chosen file is part of the draft as well: after the discard further down, the empty file
  // notice has to return.
  await pick('bài mới.txt', 100);
  await page.getByText('bài mới.txt').waitFor();
  expect([await choice('Trạng thái').isDisabled(), await button('Cập nhật phát hành').isDisabled()]).toEqual([
    true,
    true,
  ]);

  // Each way out has to raise the question. The click on "Ở lại" waits for that button, so a way
  // that left silently would time out here. Staying keeps the draft, which gives the next way
  // something to hold.
  for (const leave of [
    () => button('Quay lại').click(),
    () => page.evaluate('QuiloMobileBack()'),
    () => page.goBack(),
    () => tab(page, 'Lớp học').click(),
  ]) {
    await leave();
    await button('Ở lại').click();
  }
  await page.setViewportSize({ width: 740, height: 360 });
  expect(await box('Tên học liệu').inputValue()).toBe('Bản sửa');

  // This discards from script, without a question. Reading a field does not wait for its value to
  // change, so the empty file notice is awaited first as the sign that the form has been reset.
  await page.evaluate('QuiloNavigation.discard()');
  await page.getByText('Chưa chọn tệp').waitFor();
  expect(await box('Tên học liệu').inputValue()).toBe('Speaking Part 1: Your home');
  expect(await page.locator('main :disabled, [data-editor-locked]').count()).toBe(0);
  // The lock works in both directions: now the status form holds the draft, and the title box of
  // the first form is the one disabled.
  await choice('Trạng thái').selectOption('Lưu trữ');
  expect(await box('Tên học liệu').isDisabled()).toBe(true);
  await button('Quay lại').click();
  await button('Bỏ nháp').click();
  expect(await title()).not.toBe('Quản trị học liệu');
  expect(errors).toEqual([]);
});

test('an inline draft locks its list, and its save leaves the user there', async () => {
  const { page, errors } = await newPhone();
  const { button, box, choice, save, looksRight } = formsOf(page);
  const search = page.getByRole('searchbox');
  const [previous, next] = [button('Xem trang trước của danh sách'), button('Xem trang sau của danh sách')];
  // The states come back in the order search, class filter, previous page, next page.
  const locks = () => Promise.all([search, choice('Lớp học'), previous, next].map((one) => one.isDisabled()));
  await signIn(page, 'admin');
  await open(page, 'reports');
  await button('Mở báo cáo').first().click();
  await box('Điểm mạnh').fill('Nháp');
  expect(await locks()).toEqual([true, true, true, true]);
  await button('Thu gọn').click();
  await button('Bỏ nháp').click();
  // Previous stays disabled because the list stands on its first page. Letting the draft go must
  // bring back the earlier state, not simply enable everything.
  expect(await locks()).toEqual([false, false, true, false]);

  await search.fill('minh khoi');
  await button('Mở báo cáo').first().click();
  await box('Điểm mạnh').fill('Nói rõ ràng');
  await looksRight();
  await save('Lưu báo cáo', 'Đã lưu báo cáo.');
  // The kept search word shows that the save did not rebuild the list from scratch. Opening the
  // report again then reads the stored text.
  expect(await search.inputValue()).toBe('minh khoi');
  await button('Mở báo cáo').first().click();
  expect(await box('Điểm mạnh').inputValue()).toBe('Nói rõ ràng');
  expect(errors).toEqual([]);
});

test('a save that is refused with a question has the answer in sight', async () => {
  const { page, errors } = await newPhone(undefined, '', { height: 640 });
  const { box, choice, save, refused } = formsOf(page);
  await signIn(page, 'admin');
  await open(page, 'classEdit', { id: 'WAY-01' });
  await box('Mã chương trình').fill('P17');
  await choice('Trạng thái do quản trị chọn').selectOption('Tạm dừng');
  await refused('Lưu lớp', 'Đổi khóa của lớp đã học?');
  const answer = page.getByRole('checkbox', { name: 'Vẫn đổi khóa' });
  // Finding the checkbox by its role would also succeed if it lay under another element, so its
  // visibility to the user is tested on the element itself.
  expect(await answer.evaluate(isUncovered)).toBe(true);
  await answer.check();
  await save('Lưu lớp', 'Đã lưu lớp.');
  expect(errors).toEqual([]);
});

test('an unedited roll call that fails half-way stays on screen, and resumes where it stopped', async () => {
  const { page, errors } = await newPhone();
  const { button, box, refused, toast } = formsOf(page);
  const saveLabels = () => page.locator('[data-attendance-save]').allTextContents();
  await signIn(page, 'gv');
  await open(page, 'attendance', { id: 'way01s08' });
  // Every write raises the revision, as with shared records; that calls for a repaint.
  await page.evaluate(`{
    window.asked = [];
    window.QuiloSharedDemo = { revision: 0, catchUp: async () => {} };
    const write = OEAuth.data.saveAttendance;
    OEAuth.data.saveAttendance = async (...given) => {
      if (asked.push(given[2]) === 3) throw new Error('Mất mạng.');
      QuiloSharedDemo.revision += 1;
      return write(...given);
    };
  }`);
  // As the translation leaves it.
  await button('Lưu điểm danh').evaluate((submit) => submit.replaceChildren('Save attendance'));
  // push returns the new length, so the third call throws before it reaches the real write: two of
  // twelve students are stored and ten remain. The list of asked ids keeps the failed third one
  // too.
  await refused(
    'Save attendance',
    'Đã lưu 2/12 học viên; còn 10 chưa lưu. Mất mạng. Bấm lưu để thử lại phần chưa lưu.',
  );
  expect((await saveLabels()).slice(0, 3)).toEqual(['Đã lưu', 'Đã lưu', 'Chưa lưu thay đổi']);

  await page.getByText('Nhận xét gửi phụ huynh', { exact: true }).first().click();
  await box('Nhận xét gửi phụ huynh của Nguyễn Đức Huy').fill('Phát biểu nhiều');
  // Editing a student who is already stored makes that row unsaved again, so the next save has to
  // include it.
  expect((await saveLabels())[0]).toBe('Chưa lưu thay đổi');
  // Two presses are one save.
  await button('Lưu điểm danh').evaluate((submit: HTMLButtonElement) => {
    // Both submits run in one task, so the second arrives before the first can have finished its
    // asynchronous writes.
    submit.form?.requestSubmit();
    submit.form?.requestSubmit();
  });
  await toast('Đã lưu điểm danh 12 học viên.');
  await page.getByText('Nhận xét gửi phụ huynh · Đã có').first().waitFor();
  await painted(page);
  const asked = await page.evaluate<string[]>('asked.slice(3)');
  // slice(3) drops the calls of the first attempt. The second covers the ten left over plus the
  // edited hv-01, which makes 11; hv-02 is stored and unchanged, so hv-03 comes next.
  expect([asked.length, ...asked.slice(0, 2)]).toEqual([11, 'hv-01', 'hv-03']);
  expect(errors).toEqual([]);
});

test('a certificate whose answer was lost is stored once, with the title as it was corrected', async () => {
  const { page, errors } = await newPhone();
  const { box, refused, save, looksRight } = formsOf(page);
  await signIn(page, 'admin');
  await open(page, 'certificateEdit');
  await box('Tên chứng nhận').fill('Chuyen can');
  await page.evaluate(`{
    const save = OEAuth.data.certSave;
    OEAuth.data.certSave = async (...given) => {
      await save(...given);
      OEAuth.data.certSave = save;
      throw new TypeError('Failed to fetch');
    };
  }`);
  // The replaced operation stores the record, puts the real one back and only then throws. The
  // page therefore sees a lost connection although the certificate exists, and the next save goes
  // through normally.
  await refused('Lưu chứng nhận nháp', 'Mất kết nối nên chưa rõ đã lưu hay chưa.');
  await looksRight();
  await box('Tên chứng nhận').fill('Chuyên cần');
  await save('Lưu chứng nhận nháp', 'Đã lưu chứng nhận.');
  const titles = 'OEAuth.data.listCertificates({}).then((rows) => rows.map((row) => row.title))';
  // Both spellings begin with "Chuy", so a second record or an uncorrected title would show up in
  // this list.
  expect((await page.evaluate<string[]>(titles)).filter((title) => title.startsWith('Chuy'))).toEqual([
    'Chuyên cần',
  ]);
  expect(errors).toEqual([]);
});
