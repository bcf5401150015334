/** The same day on the phone. It plans no new lessons, so the lesson is that of a class which meets today. */
import { expect, test } from 'vitest';
import { todayVn } from '../../../src/rules/schedule';
import { itIs } from '../../support/clock';
import { become, follow, newPhone, open, said, signIn, tab } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';

/**
 * One value serves the clock, the lookup of the lesson and the date typed for the make-up lesson,
 * so these cannot disagree about the day.
 */
const date = todayVn();

// One chain on a single page: each role builds on what the roles before it have saved, so no block
// can be moved or run alone.
test('one day on the phone', async () => {
  await itIs(date, '07:30');
  const { page, errors } = await newPhone();
  const { button, box, choice, number, pick, press, save } = formsOf(page);
  // The teacher and the learner both use this. The pattern accepts three wordings of the link, so
  // it does not matter which of them a role is shown.
  const openWork = async () => {
    await open(page, 'assignments', { classId: 'WAY-12' });
    await follow(page, /^Xem (bài|yêu cầu|kết quả)/);
  };

  // The office opens a class, enrols a learner and links a parent.
  await signIn(page, 'admin');
  await open(page, 'classEdit');
  await box('Mã lớp').fill('WAY-12');
  await box('Tên chương trình').fill('IELTS Waystage');
  await box('Mã chương trình').fill('P16');
  await number('Sức chứa').fill('12');
  await choice('Giáo viên phụ trách').selectOption('demo-gv');
  await save('Lưu lớp', 'Đã lưu lớp.');
  await press('Ghi danh học viên');
  await page.locator('summary', { hasText: 'Ghi danh học viên mới' }).click();
  await choice('Học viên cần ghi danh').selectOption('demo-hv-a');
  await save('Ghi danh học viên', 'Đã ghi danh học viên.');
  await open(page, 'family');
  await page.getByText('Tạo liên kết phụ huynh mới').click();
  await choice('Phụ huynh').selectOption('u:demo-ph');
  await choice('Học viên').selectOption('u:hv-02');
  await save('Tạo đề xuất chờ duyệt', 'Đã tạo đề xuất chờ duyệt.');
  // The new link is only a proposal. It has to be found among those still waiting and then
  // approved before the parent's page below can count it.
  await choice('Trạng thái liên kết').selectOption('Chờ duyệt');
  await press('Nguyễn Thu Hà → Phạm Ngọc Linh · Chờ duyệt');
  await page.getByRole('checkbox').check();
  await save('Duyệt liên kết', 'Đã duyệt liên kết.');

  // Today's lesson is cancelled, and made up when the day's other lessons are over.
  const lesson = await page.evaluate(
    async (day) => (await globalThis.OEAuth?.data.listSessionsRange?.(day, day, ['WAY-01']))?.[0]?.id,
    date,
  );
  // The id comes from a range that begins and ends on the same day. The optional chaining gives
  // undefined if the class does not meet, so the lookup itself does not fail then.
  await open(page, 'session', { id: lesson });
  await press('Nghỉ cả lớp');
  await box('Lý do nghỉ').fill('Mất điện');
  await page.getByRole('checkbox').check();
  await save('Xác nhận nghỉ cả lớp', 'Đã ghi nghỉ cả lớp');
  await press('Học bù cả lớp');
  await page.getByLabel('Ngày học').fill(date);
  // The later clock times depend on these hours: 21:20 is five minutes into the lesson, and 22:45
  // is half an hour after its end.
  await page.getByLabel('Bắt đầu').fill('21:15');
  await page.getByLabel('Kết thúc').fill('22:15');
  await box('Lý do điều chỉnh').fill('Có điện trở lại');
  await save('Tạo buổi học bù', 'Đã tạo buổi học bù');
  await become(page, 'ph');
  // The s flag lets the dots run across lines, so the order of the facts is checked too. The 14
  // records are the morning's count, which the end of the test compares with.
  expect(await said(page)).toMatch(/3 hồ sơ đã duyệt.+21:15 – 22:15.+Buổi 15.+Tính trên 14 bản ghi/s);

  // The teacher takes the roll, logs the lesson and gives homework.
  await itIs(date, '21:20');
  await become(page, 'gv');
  await follow(page, /Điểm danh ngay/);
  // Each learner's group holds a button of the same name, so the button is looked up inside its
  // group.
  for (const learner of await page.getByRole('group', { name: 'Điểm danh' }).all())
    await button('Có mặt', learner).click();
  await save('Lưu điểm danh', 'Đã lưu điểm danh 12 học viên.');
  await press('Quay lại');
  await follow(page, /Viết nhật ký buổi học/);
  await box('Nội dung đã dạy thực tế').fill('Hỏi và chỉ đường');
  await save('Lưu nhật ký', 'Đã lưu nhật ký.');
  await open(page, 'assignments', { classId: 'WAY-12' });
  await press('Giao bài mới');
  await box('Tên bài tập').fill('Bưu thiếp từ Huế');
  await box('Yêu cầu bài tập').fill('Viết 50 từ.');
  await save('Lưu bài giao', 'Đã lưu bài giao.');
  await openWork();
  // Saving and releasing are two steps. The release comes before the learner's turn, who has to
  // open the homework next.
  await press('Sửa / phát hành bài giao');
  await choice('Phát hành').selectOption('Công bố');
  await save('Cập nhật phát hành', 'Đã cập nhật phát hành bài tập.');

  // The learner hands in a file; the teacher marks it and publishes a report.
  await become(page, 'hv');
  await openWork();
  await press('Nộp bài / lịch sử');
  await pick('buu-thiep.pdf', 100, 'application/pdf');
  await save('Nộp bài', 'Đã nộp phiên bản 1.');
  await become(page, 'gv');
  await openWork();
  await press('Bài nộp & chấm điểm');
  await press('Chấm Trần Hà Anh');
  await box('Điểm').fill('8.5');
  await box('Nhận xét').fill('Lời văn tự nhiên.');
  await page.getByRole('radio', { name: 'Công bố' }).check();
  await save('Lưu kết quả', 'Đã công bố kết quả.');
  await open(page, 'reportEdit', { classId: 'WAY-12', studentUid: 'demo-hv-a' });
  await box('Điểm mạnh').fill('Mạnh dạn phát biểu');
  await choice('Phát hành').selectOption('Công bố');
  await save('Lưu báo cáo', 'Đã lưu báo cáo.');

  // The office issues a certificate, and its log tells the day.
  await become(page, 'admin');
  await open(page, 'certificateEdit', { classId: 'WAY-12' });
  await box('Tên chứng nhận').fill('Bưu thiếp hay nhất');
  // Three saves in a fixed order: the draft, its file, then the publication. Each waits for a
  // message of its own.
  await save('Lưu chứng nhận nháp', 'Đã lưu chứng nhận.');
  await pick('chung-nhan.pdf', 100, 'application/pdf');
  await save('Lưu tệp chứng nhận', 'Đã đính kèm tệp chứng nhận.');
  await save('Công bố chứng nhận', 'Đã công bố chứng nhận.');
  await open(page, 'audit');
  // The log runs from newest to oldest: the certificate was made last and the lesson log first, so
  // the pattern names them in reverse.
  expect(await said(page)).toMatch(
    /Bưu thiếp hay nhất.+Báo cáo tiến độ.+Bưu thiếp từ Huế.+Nhật ký buổi học/s,
  );

  // The parent reads all of it, and finds one lesson more than in the morning.
  await itIs(date, '22:45');
  await become(page, 'ph');
  // The roll taken at 21:20 adds one record to the morning's 14, which makes 15.
  expect(await said(page)).toMatch(/Tính trên 15 bản ghi.+8.5 \/ 10\s+Lời văn tự nhiên.+Mạnh dạn phát biểu/s);
  await tab(page, 'Kết quả').click();
  // Without the s flag a match ends with its line, so this collects each mention of lesson 15.
  // Exactly one may remain, and it must be the make-up lesson; no match gives null and fails as
  // well.
  expect((await said(page)).match(/Buổi 15\s+.+/g)).toEqual([expect.stringContaining('Học bù')]);
  await open(page, 'certificates');
  expect(await said(page)).toContain('Bưu thiếp hay nhất');
  // Checked last, so that it covers the pages of all the roles above.
  expect(errors).toEqual([]);
});
