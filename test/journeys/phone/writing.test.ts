/*
 * Walks through the forms of the app as the people who use them would, from a first draft to the
 * point where someone else sees the result. The helpers of formsOf do the work: refused presses a
 * button and expects a complaint, save presses it and expects a notice. The steps of a test build
 * on each other, as each screen is reached with the records and filters the earlier steps left.
 * Most forms are first sent incomplete and then mended, so one pass covers both the refusal and
 * the success. The last test leaves the screens aside and runs the material editor directly inside
 * the page.
 */
import { expect, test } from 'vitest';
import { become, earlyMorning, newPhone, open, painted, signIn } from '../../support/phone';
import { formsOf, isUncovered } from '../../support/phone/forms';

test('a teacher sets work, a learner hands it in with the keyboard open, and sees the mark', async () => {
  const { page, errors } = await newPhone();
  const { button, box, choice, pick, press, save, refused, looksRight } = formsOf(page);
  // Serves teacher and learner alike. The button's wording varies, hence the three alternatives,
  // and the search must narrow the list to one such button because a click on several matches
  // fails.
  const openWork = async () => {
    await open(page, 'assignments');
    await page.getByRole('searchbox').fill('Cuối tuần của em');
    await page.getByRole('button', { name: /^Xem (bài|yêu cầu|kết quả)/ }).click();
    await painted(page);
  };
  await signIn(page, 'gv');
  await open(page, 'assignments');
  // Set in the list so that the new form can be seen to take over the class from it.
  await choice('Lớp học').selectOption('WAY-01');
  await choice('Trạng thái').selectOption('Đã lưu trữ');
  await press('Giao bài mới');
  expect(await choice('Lớp học').inputValue()).toBe('WAY-01');
  await box('Tên bài tập').fill('Cuối tuần của em');
  await box('Yêu cầu bài tập').fill('Viết 80 từ.');
  // Zero is the edge: the scale has to be greater than it, and the field itself must be marked as
  // invalid, not just the message shown.
  await box('Thang điểm').fill('0');
  await refused('Lưu bài giao', 'Thang điểm phải lớn hơn 0.');
  expect(await box('Thang điểm').getAttribute('aria-invalid')).toBe('true');
  await looksRight();
  await box('Thang điểm').fill('20');
  await save('Lưu bài giao', 'Đã lưu bài giao.');
  await page.getByRole('heading', { name: 'Cuối tuần của em' }).waitFor();
  await openWork();
  // Publishing is a second form and a second save, done before the learner's turn.
  await press('Sửa / phát hành bài giao');
  await choice('Phát hành').selectOption('Công bố');
  await save('Cập nhật phát hành', 'Đã cập nhật phát hành bài tập.');

  await become(page, 'hv');
  await openWork();
  await press('Nộp bài / lịch sử');
  await refused('Nộp bài', 'Nhập nội dung hoặc chọn tệp trước khi nộp.');
  // A viewport of 420 pixels together with the class below stands for a phone whose keyboard is
  // open.
  await page.setViewportSize({ width: 360, height: 420 });
  await page.evaluate('document.documentElement.classList.add("ime-open")');
  await box('Nội dung bài nộp').fill('I went fishing.');
  // Polled because the field may be scrolled into view only some moments after it gets the focus.
  await expect.poll(() => box('Nội dung bài nộp').evaluate(isUncovered)).toBe(true);
  await save('Nộp bài', 'Đã nộp phiên bản 1.');
  // One byte over the limit of 15 × 1024 × 1024 = 15,728,640 is refused; exactly that many, a few
  // lines down, are accepted.
  await pick('big.txt', 15 * 1024 * 1024 + 1);
  await refused('Nộp phiên bản mới', 'Tệp vượt 15 MB.');
  await pick('weekend.txt', 15 * 1024 * 1024);
  await save('Nộp phiên bản mới', 'Đã nộp phiên bản 2.');
  // The keyboard's two traces, the height and the class, are taken back together before the layout
  // is looked at.
  await page.setViewportSize({ width: 360, height: 740 });
  await page.evaluate('document.documentElement.classList.remove("ime-open")');
  await looksRight();

  await become(page, 'gv');
  await openWork();
  await press('Bài nộp & chấm điểm');
  await press('Chấm Trần Hà Anh');
  // Puts a recorder in place of the transfer function, so the name passed to it can be read from
  // the page. The closing 0 matters: Playwright calls a function that an evaluated string results
  // in, and the assignment alone would result in one.
  await page.evaluate('window.__quiloTransfer = (_, name) => { window.opened = name; }; 0');
  await button('Mở tệp weekend.txt phiên bản 2').click();
  await page.waitForFunction('window.opened === "weekend.txt"');
  // Typed with a decimal comma and left unsaved while the file is opened again; the learner later
  // has to see it as 17.5.
  await box('Điểm').fill('17,5');
  // In a browser the file would take the place of the mark.
  await page.evaluate('delete window.__quiloTransfer');
  // The wait is set up before the click, since a download that starts at once would otherwise be
  // missed.
  const [saved] = await Promise.all([
    page.waitForEvent('download'),
    button('Mở tệp weekend.txt phiên bản 2').click(),
  ]);
  expect(saved.suggestedFilename()).toBe('weekend.txt');
  await box('Nhận xét').fill('Kể rất sinh động.');
  await page.getByRole('radio', { name: 'Công bố' }).check();
  await looksRight();
  await save('Lưu kết quả', 'Đã công bố kết quả.');

  await become(page, 'hv');
  await openWork();
  await press('Nộp bài / lịch sử');
  // The mark read here was typed before the download, so it also proves that opening the file did
  // not cost the teacher the draft.
  expect(await page.locator('.work-state').innerText()).toMatch(
    /Kết quả đã công bố: 17.5 \/ 20\s+Kể rất sinh động./,
  );
  expect(errors).toEqual([]);
});

test("a teacher's day: the roll, the journal, a report, a worksheet", async () => {
  const { page, errors } = await newPhone(earlyMorning);
  const { button, box, pick, press, save, refused, looksRight } = formsOf(page);
  const counters = () => page.locator('.tile b').allTextContents();
  // Adds up the first number of every “n/m buổi” in the main area: “5/24 buổi” and “3/20 buổi”
  // give 8. It reads whatever screen is open, so go to the home screen before calling it.
  const lessonsTaught = async () =>
    [...(await page.locator('main').innerText()).matchAll(/(\d+)\/\d+ buổi/g)].reduce(
      (sum, [, done]) => sum + Number(done),
      0,
    );
  await signIn(page, 'gv');
  const before = await lessonsTaught();
  await page.getByRole('button', { name: 'Điểm danh ngay' }).click();
  await painted(page);
  // The first learner is held back on purpose, so that one missing mark is enough to have the roll
  // refused.
  const [first, ...others] = await page.getByRole('group', { name: 'Điểm danh' }).all();
  for (const learner of others) await button('Có mặt', learner).click();
  await refused('Lưu điểm danh', 'Chọn trạng thái cho tất cả học viên trước khi lưu.');
  await button('Có phép', first).click();
  const size = others.length + 1;
  // For ten learners this is 10, 10/10, 9 and 1: all of them, those marked, those present and the
  // one excused.
  const marked = [`${size}`, `${size}/${size}`, `${size - 1}`, '1'];
  expect(await counters()).toEqual(marked);
  await save('Lưu điểm danh', `Đã lưu điểm danh ${size} học viên.`);
  // The same figures are expected before the save, after it and when the roll is opened again
  // later.
  expect(await counters()).toEqual(marked);
  await page.evaluate('scrollTo(0, 0)');
  await looksRight();

  await press('Quay lại');
  await page.getByRole('button', { name: 'Viết nhật ký buổi học' }).click();
  await refused('Lưu nhật ký', 'Nhập nội dung đã dạy trước khi lưu.');
  await box('Nội dung đã dạy thực tế').fill('Speaking Part 2');
  // The line break at the start is deliberate. An HTML parser drops the first one inside a
  // textarea, so a form drawn again from the stored text could lose it.
  await box('Việc buổi sau').fill('\nChữa bài');
  await save('Lưu nhật ký', 'Đã lưu nhật ký.');
  expect(await box('Việc buổi sau').inputValue()).toBe('\nChữa bài');
  await looksRight();
  await open(page, 'home');
  // The first half guards the second: if the pattern matched nothing on the home screen, the sum
  // before would be 0. Roll and journal of one session may add just one lesson between them.
  expect([before > 0, await lessonsTaught()]).toEqual([true, before + 1]);
  await press('Mở buổi');
  await looksRight();
  await press('Điểm danh');
  expect(await counters()).toEqual(marked);

  await open(page, 'classes', { id: 'WAY-01' });
  await press('Danh sách học viên');
  await press('Vũ Tuấn Kiệt');
  await looksRight();
  await press('Viết báo cáo tiến độ');
  await box('Điểm mạnh').fill('Chịu khó đặt câu hỏi.');
  await save('Lưu báo cáo', 'Đã lưu báo cáo.');
  // Typed without capitals or accents, the search still has to find the learner.
  await page.getByRole('searchbox').fill('tuan kiet');
  await page.getByRole('article').filter({ hasText: 'Bản nháp' }).waitFor();

  await open(page, 'materialEdit', { classId: 'WAY-01' });
  await box('Tên học liệu').fill('Phiếu mới');
  // The name alone is not enough for new material; the file is the part that is missing.
  await refused('Lưu học liệu', 'Chọn tệp học liệu để tải lên Cloud.');
  await pick('phieu.txt', 100);
  await save('Lưu học liệu', 'Đã lưu học liệu nháp.');
  expect(errors).toEqual([]);
});

test('the office opens a class, fills it, links a parent and replaces a session', async () => {
  const { page, errors, title } = await newPhone();
  const { box, choice, number, press, save, refused, looksRight } = formsOf(page);
  // Works only while the screen has a single checkbox, as Playwright refuses to act on several
  // matches.
  const tick = () => page.getByRole('checkbox').check();
  await signIn(page, 'admin');
  // Offers one course to choose from, without a server behind it. The closing 0 gives the
  // evaluation a plain result in place of an object made of functions.
  await page.evaluate(`window.QuiloSharedDemo = {
    courseRequest: async () => ({ courses: [{ programId: 'P16', name: 'Waystage' }] }),
    catchUp: async () => {},
  }; 0`);
  await open(page, 'classEdit');
  await choice('Khóa học').selectOption('Waystage');
  // With a listed course the code is not asked for. Switching to another programme brings the
  // field, already filled with the code of the course chosen before.
  expect(await box('Mã chương trình').count()).toBe(0);
  await choice('Khóa học').selectOption('Nhập chương trình khác');
  expect(await box('Mã chương trình').inputValue()).toBe('P16');
  // Only the course list needed it; the saves that follow run without it.
  await page.evaluate('delete window.QuiloSharedDemo');
  await box('Mã lớp').fill('WAY-09');
  // Room for one, so that the single enrolment below fills the class and the notice about it must
  // appear.
  await number('Sức chứa').fill('1');
  await save('Lưu lớp', 'Đã lưu lớp.');

  await press('Ghi danh học viên');
  await page.locator('summary', { hasText: 'Ghi danh học viên mới' }).click();
  await page.getByRole('searchbox').fill('tuan kiet');
  await page.keyboard.press('Enter');
  // Searching for a learner, even with Enter, is no edit: it must not count as an unsaved change.
  expect(await page.evaluate('QuiloNavigation.hasUnsavedChanges()')).toBe(false);
  await choice('Học viên cần ghi danh').selectOption('hv-05');
  await looksRight();
  await save('Ghi danh học viên', 'Đã ghi danh học viên.');
  await page.getByText('Lớp đã đủ sức chứa.').waitFor();
  await page.locator('summary', { hasText: 'Vũ Tuấn Kiệt' }).click();
  // Sent without the tick first, to see that an enrolment cannot be ended by a single press.
  await refused('Kết thúc ghi danh', 'Xác nhận trước khi kết thúc ghi danh.');
  await tick();
  await save('Kết thúc ghi danh', 'Đã kết thúc ghi danh.');

  await open(page, 'family');
  await page.getByText('Tạo liên kết phụ huynh mới').click();
  await choice('Phụ huynh').selectOption('u:demo-ph');
  await choice('Học viên').selectOption('u:hv-01');
  await save('Tạo đề xuất chờ duyệt', 'Đã tạo đề xuất chờ duyệt.');
  // The new link is looked up among those waiting for approval, then approved and revoked from the
  // same screen.
  await choice('Trạng thái liên kết').selectOption('Chờ duyệt');
  await press('Nguyễn Thu Hà → Nguyễn Đức Huy · Chờ duyệt');
  await looksRight();
  await tick();
  await save('Duyệt liên kết', 'Đã duyệt liên kết.');
  await tick();
  await save('Thu hồi liên kết', 'Đã thu hồi liên kết.');

  // One session goes through the whole chain: moved, cancelled, made up for, the make-up cancelled
  // and made up for again. Each step is pressed on the screen the previous save led to, so the
  // order cannot be changed.
  await open(page, 'session', { id: 'way01s24' });
  await press('Điều chỉnh lịch');
  await page.getByLabel('Ngày học').fill('2099-01-05');
  await box('Lý do điều chỉnh').fill('Trùng lịch thi');
  await looksRight();
  await save('Lưu lịch', 'Đã điều chỉnh lịch.');
  await press('Nghỉ cả lớp');
  await box('Lý do nghỉ').fill('Bão');
  await tick();
  await save('Xác nhận nghỉ cả lớp', 'Đã ghi nghỉ cả lớp');
  await press('Học bù cả lớp');
  await page.getByLabel('Ngày học').fill('2099-01-12');
  await box('Lý do điều chỉnh').fill('Bù buổi bão');
  await save('Tạo buổi học bù', 'Đã tạo buổi học bù');
  // Waiting for this text makes sure that the make-up's own screen is open, as the cancelled
  // session has a button of the same name.
  await page.getByText('Học bù, giữ nội dung buổi gốc', { exact: true }).waitFor();
  // The make-up falls out too: from its screen the original is made up for again.
  await press('Nghỉ cả lớp');
  await box('Lý do nghỉ').fill('Lại bão');
  await tick();
  await save('Xác nhận nghỉ cả lớp', 'Đã ghi nghỉ cả lớp');
  await press('Học bù cả lớp');
  await page.getByLabel('Ngày học').fill('2099-01-19');
  await box('Lý do điều chỉnh').fill('Bù lần hai');
  await save('Tạo buổi học bù', 'Đã tạo buổi học bù');
  await press('Quay lại');
  // Going back must skip the editor that was just saved, or the office would land in a form that
  // is already done with.
  expect(await title()).not.toBe('Điều phối buổi học');
  expect(errors).toEqual([]);
});

test('the office issues a certificate, posts a notice, mends a name and finds it in the log', async () => {
  const { page, errors } = await newPhone();
  const { button, box, pick, press, save, refused, looksRight } = formsOf(page);
  await signIn(page, 'admin');
  await open(page, 'certificates');
  await press('Tạo chứng nhận');
  await box('Tên chứng nhận').fill('Chuyên cần');
  await save('Lưu chứng nhận nháp', 'Đã lưu chứng nhận.');
  // On its own screen now: each save must bring a form with a new operation id.
  for (const words of ['Lần một', 'Lần hai']) {
    // Two rounds are needed, as it is the second that would fail if the form still carried the id
    // of the first.
    await box('Ghi chú').fill(words);
    await save('Lưu chứng nhận nháp', 'Đã lưu chứng nhận.');
  }
  // A refused form that nobody has edited leaves the others free.
  await refused('Công bố chứng nhận', 'Chưa có tệp');
  // Choosing a file is an edit, which locks the publish button of the neighbouring form until the
  // file is saved.
  await pick('chuyen-can.pdf', 100, 'application/pdf');
  expect(await button('Công bố chứng nhận').isDisabled()).toBe(true);
  await save('Lưu tệp chứng nhận', 'Đã đính kèm tệp chứng nhận.');
  await save('Công bố chứng nhận', 'Đã công bố chứng nhận.');
  await page.evaluate('scrollTo(0, 0)');
  await looksRight();
  await box('Lý do thu hồi (chỉ quản trị thấy)').fill('Cấp nhầm');
  await save('Thu hồi chứng nhận', 'Đã thu hồi chứng nhận.');
  await page.getByText('Lý do thu hồi: Cấp nhầm').waitFor();

  await open(page, 'content');
  await press('Thêm nội dung website');
  await box('Tiêu đề').fill('Nghỉ Tết');
  await box('Nội dung').fill('Trung tâm nghỉ một tuần.');
  await save('Lưu nội dung', 'Đã lưu nội dung demo.');
  // The list shows the item with its state, so this also confirms that the new content is a draft.
  await button('Nghỉ Tết · Bản nháp').waitFor();

  await open(page, 'personEdit', { uid: 'hv-05' });
  await looksRight();
  await box('Họ tên').fill('Vũ Anh Kiệt');
  await save('Lưu hồ sơ', 'Đã lưu hồ sơ demo.');
  await open(page, 'audit');
  // Looks for the new name, while the entry's details further down have to show the old one.
  await page.getByRole('searchbox').fill('anh kiet');
  // The list also holds entries that are hidden, so the first match has to be taken from the
  // visible ones.
  await page.getByText('Chi tiết thay đổi').filter({ visible: true }).first().click();
  await page.getByText('Họ tên: Vũ Tuấn Kiệt').filter({ visible: true }).waitFor();
  await looksRight();
  expect(errors).toEqual([]);
});

// Runs within the page. Published files are sorted by class, kind, visibility and content type,
// and the map keeps the last id of each sort. The editor of each is drawn into an element outside
// the document, and each of its forms is saved unchanged except for the action, set to published.
// A refused save is noted with its id and the rest go on; an error while drawing ends the test.
test('every packaged file can be edited and published again', async () => {
  const { page } = await newPhone();
  await signIn(page, 'admin');
  // One of each sort: the device would take minutes to store hundreds of edits.
  const failures = await page.evaluate(`(async () => {
    const [runtime, editors] = [QuiloNavigation, QuiloMobileContent];
    const files = (await runtime.read('listMaterials', {})).filter((row) => row.storagePath && row.status === 'published');
    const sorts = new Map(files.map((row) => [[row.classId, row.kind, row.visibility, row.contentType].join(), row.id]));
    const failures = sorts.size > 5 ? [] : ['too few materials'];
    for (const id of sorts.values()) {
      const page = document.createElement('div');
      page.innerHTML = await editors.render(runtime, runtime.snapshot().user, { screen: 'materialEdit', params: { id } });
      for (const form of page.querySelectorAll('form')) {
        const data = new FormData(form);
        data.set('action', 'published');
        await editors.save(runtime, form.dataset.editor, JSON.parse(form.dataset.context), data)
          .catch((error) => failures.push(id + ': ' + error.message));
      }
    }
    return failures;
  })()`);
  // Five sorts or fewer also leave an entry in this list, so a demo with hardly any files cannot
  // pass by having nothing to try.
  expect(failures).toEqual([]);
});
