/*
 * Plays one conflict after another on a shared demo: a form is opened and filled, a colleague's
 * write changes the same record, and the form is then saved. The table of cases holds the data,
 * and the single test at the end runs each entry through the same steps. Where a case has a
 * message to expect, the first press must be refused with it and the second must save. What is
 * stored at the end has to hold the draft and the colleague's change together. The entries run in
 * order on one page and one set of records, so a later one can start from what an earlier one
 * stored.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Unread } from '../../../src/common/record';
import { addDays, startOfMonth, todayVn } from '../../../src/rules/schedule';
import type { Params } from '../../../src/runtime/phone';
import type { ScreenName } from '../../../src/runtime/phone-screens';
import { become, open, type PhoneRole } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';
import { newSharedDemo } from '../../support/shared-demo';

/**
 * One conflict, from the screen it happens on to the record that must come out of it.
 */
interface Case {
  /** An administrator unless told otherwise. Whoever else has a turn comes last. */
  readonly role?: PhoneRole;
  /**
   * Spread into open after the page, so the screen comes first and its parameters second.
   */
  readonly place: readonly [ScreenName, Params];
  /**
   * Fills in the draft and stops there; saving is left to the test, which has to put the
   * colleague's write in between.
   */
  readonly type: (page: Page) => Promise<unknown>;
  /** A colleague's write on another device: to the same field, and to another. */
  readonly write: readonly [method: string, ...args: unknown[]];
  /** What the form tells of the field that both have changed. Absent where the write is none of its business. */
  readonly told?: string;
  /**
   * The same button serves for the refused press and for the one that saves.
   */
  readonly press: string;
  /**
   * Only the fields named here are compared, so list those of the draft and those of the
   * colleague; a field left out may hold anything.
   */
  readonly stored: readonly [collection: string, id: string, record: Unread];
}

/**
 * These helpers take the page last because the table is built when the module loads, before there
 * is any page.
 */
const box = (name: string, words: string) => (page: Page) => formsOf(page).box(name).fill(words);
/**
 * The 100 is the size of the file, a small one, as the case is about the record and not about
 * limits.
 */
const pick = (name: string, type: string) => (page: Page) => formsOf(page).pick(name, 100, type);
const number = (name: string, figure: string) => (page: Page) => formsOf(page).number(name).fill(figure);

/** The demo reports on a month once the next one is a week old. */
const lastMonth = addDays(startOfMonth(addDays(todayVn(), -7)), -1).slice(0, 7);
/**
 * The period is the year and month alone. On 5 March, seven days back is 26 February, whose month
 * starts on the 1st, and the day before that lies in January; from 8 March on it is February.
 */
const report = { classId: 'WAY-01', studentUid: 'hv-01', periodKey: lastMonth };
/**
 * Repeats class, learner and period of the record above in its key, so the two have to change
 * together.
 */
const reportId = `pr_WAY-01_hv-01_${lastMonth}`;
/**
 * Shared by the key fields of the write only; score and comment are added in the case itself, and
 * the stored id joins assignment and learner.
 */
const grade = { assignmentId: 'way-thu-moi', studentUid: 'hv-02', version: 1 };
const certificate = { certId: 'cert-way-ha-anh', classId: 'WAY-01', studentUid: 'demo-hv-a' };

/**
 * Keep the order when adding entries. The three certificate cases use one record: the second
 * leaves the note “Mới”, and only because of that can the third be told that the note is now
 * empty. The second enrolment case likewise has its colleague remove hv-22, whom the first one
 * enrolled.
 */
const cases: Readonly<Record<string, Case>> = {
  'a class': {
    place: ['classEdit', { id: 'WAY-01' }],
    type: number('Sức chứa', '30'),
    write: ['updateClass', { id: 'WAY-01', capacity: 25, sched: 'Thứ bảy' }],
    told: '• Sức chứa: “25”',
    press: 'Lưu lớp',
    stored: ['classes', 'WAY-01', { capacity: 30, sched: 'Thứ bảy' }],
  },
  'a lesson': {
    place: ['sessionEdit', { id: 'way01s24' }],
    // Both change the end, and the draft wins: 20:45 is stored as 20 × 60 + 45 = 1245 minutes. The
    // date, which the draft leaves alone, stays as the colleague set it.
    async type(page) {
      await page.getByLabel('Kết thúc').fill('20:45');
      await box('Lý do điều chỉnh', 'Thi thử')(page);
    },
    write: ['sessionMove', { sessionId: 'way01s24', date: '2099-01-05', end: '20:30' }],
    told: '• Kết thúc: “20:30”',
    press: 'Lưu lịch',
    stored: ['sessions', 'way01s24', { date: '2099-01-05', endMin: 1245 }],
  },
  'a lesson that falls out': {
    place: ['sessionEdit', { id: 'way01s23', mode: 'cancel' }],
    // Cancelling changes neither the day nor the teacher, so the new date must survive next to the
    // cancelled status.
    async type(page) {
      await box('Lý do nghỉ', 'Bão')(page);
      await page.getByRole('checkbox').check();
    },
    write: ['sessionMove', { sessionId: 'way01s23', date: '2099-01-12', staffUid: 'gv-1', reason: 'Bão' }],
    told: '• Giáo viên: “Nguyễn Mai Hoa”',
    press: 'Xác nhận nghỉ cả lớp',
    stored: ['sessions', 'way01s23', { date: '2099-01-12', status: 'cancelled' }],
  },
  'a roll call': {
    place: ['attendance', { id: 'way01s05' }],
    // The status button is looked for within the group of one learner, as the other learners have
    // buttons of the same name.
    type: (page) =>
      formsOf(page)
        .button('Đi muộn', page.getByRole('group', { name: 'Dương Bảo Trâm' }))
        .click(),
    write: ['saveAttendance', 'WAY-01', 5, 'hv-10', { sessionId: 'way01s05', status: 'Vắng', note: '' }],
    told: '“Vắng”',
    press: 'Lưu điểm danh',
    stored: ['attendance', 'WAY-01_5_hv-10', { status: 'Đi muộn' }],
  },
  'a log': {
    place: ['journal', { id: 'way01s05' }],
    type: box('Nội dung đã dạy thực tế', 'Speaking'),
    write: [
      'saveSessionLog',
      'WAY-01',
      5,
      { sessionId: 'way01s05', taught: 'Writing', nextWork: 'Chữa bài' },
    ],
    told: '• Nội dung đã dạy thực tế: “Writing”',
    press: 'Lưu nhật ký',
    stored: ['sessionLogs', 'WAY-01_5', { taught: 'Speaking', nextWork: 'Chữa bài' }],
  },
  'a grade': {
    place: ['grading', { id: 'way-thu-moi', studentUid: 'hv-02' }],
    type: box('Nhận xét', 'Rất tốt'),
    write: ['saveGrade', { ...grade, score: 8, comment: 'Khá' }, true],
    told: '• Nhận xét: “Khá”',
    press: 'Lưu kết quả',
    stored: ['grades', 'way-thu-moi_hv-02', { score: 8, comment: 'Rất tốt', status: 'published' }],
  },
  'an assignment': {
    place: ['assignmentEdit', { id: 'way-bieu-do' }],
    type: box('Thang điểm', '20'),
    write: ['saveAssignment', { id: 'way-bieu-do', classId: 'WAY-01', maxScore: 15, title: 'Biểu đồ' }],
    told: '• Thang điểm: “15”',
    press: 'Lưu bài giao',
    stored: ['assignments', 'way-bieu-do', { maxScore: 20, title: 'Biểu đồ' }],
  },
  'homework that is withdrawn': {
    place: ['assignmentEdit', { id: 'way-thi-thu' }],
    // The draft only changes the publishing state, yet the form still has to tell of the new title
    // before the work goes back to a draft.
    type: (page) => formsOf(page).choice('Phát hành').selectOption('Lưu nháp'),
    write: ['saveAssignment', { id: 'way-thi-thu', classId: 'WAY-01', title: 'Thi thử' }],
    told: '• Tên bài tập: “Thi thử”',
    press: 'Cập nhật phát hành',
    stored: ['assignments', 'way-thi-thu', { title: 'Thi thử', status: 'draft' }],
  },
  'a material': {
    place: ['materialEdit', { id: 'm-way-phong' }],
    type: box('Tên học liệu', 'Nói về nhà'),
    write: ['saveMaterial', { id: 'm-way-phong', title: 'Your home', description: 'Ba trang' }],
    told: '• Tên học liệu: “Your home”',
    press: 'Lưu học liệu',
    stored: ['materials', 'm-way-phong', { title: 'Nói về nhà', description: 'Ba trang' }],
  },
  'a material that is withdrawn': {
    place: ['materialEdit', { id: 'm-way-phong' }],
    // The case before stored another title for this material, so the colleague's title is a real
    // change here. Archiving must keep it.
    type: (page) => formsOf(page).choice('Trạng thái').selectOption('Lưu trữ'),
    write: ['saveMaterial', { id: 'm-way-phong', title: 'Nói về phòng' }],
    told: '• Tên học liệu: “Nói về phòng”',
    press: 'Cập nhật phát hành',
    stored: ['materials', 'm-way-phong', { title: 'Nói về phòng', archived: true }],
  },
  'a report': {
    place: ['reportEdit', { id: reportId }],
    type: box('Điểm mạnh', 'Chăm'),
    write: ['saveReport', { id: reportId, ...report, strengths: 'Ngoan\nvà vui', suggest: 'Đọc' }, true],
    told: '• Điểm mạnh: “Ngoan',
    press: 'Lưu báo cáo',
    stored: ['progressReports', reportId, { strengths: 'Chăm', suggest: 'Đọc', status: 'published' }],
  },
  'a report in its list': {
    place: ['reports', {}],
    // Here the form opens inside a card of the list instead of on a screen of its own. The draft
    // and the colleague touch different fields, and both must be in the stored report.
    async type(page) {
      // The card is found by the report's id within its parameters, which does not depend on the
      // words the card shows.
      const card = page
        .getByRole('article')
        .filter({ has: page.locator(`[data-inline-params*="${reportId}"]`) });
      await formsOf(page).button('Mở báo cáo', card).click();
      await box('Cần cải thiện', 'Nói to')(page);
    },
    write: ['saveReport', { id: reportId, ...report, strengths: 'Vui' }, true],
    told: '• Điểm mạnh: “Vui”',
    press: 'Lưu báo cáo',
    stored: ['progressReports', reportId, { strengths: 'Vui', improve: 'Nói to' }],
  },
  'the file of a certificate': {
    place: ['certificateEdit', { id: 'cert-way-ha-anh' }],
    type: pick('chang-1.pdf', 'application/pdf'),
    write: [
      'certSave',
      { ...certificate, title: 'Chặng I', kind: 'Hoàn thành chặng', issuedAt: '2026-12-20', note: '' },
    ],
    told: '• Tên chứng nhận: “Chặng I”',
    press: 'Thay tệp chứng nhận',
    stored: ['certificates', 'cert-way-ha-anh', { title: 'Chặng I', fileName: 'chang-1.pdf' }],
  },
  'a certificate': {
    place: ['certificateEdit', { id: 'cert-way-ha-anh' }],
    type: box('Tên chứng nhận', 'Chặng một'),
    write: [
      'certSave',
      { ...certificate, title: 'Chặng 1', kind: 'Hoàn thành chặng', issuedAt: '2026-12-20', note: 'Mới' },
    ],
    told: '• Tên chứng nhận: “Chặng 1”',
    press: 'Lưu thông tin chứng nhận',
    stored: ['certificates', 'cert-way-ha-anh', { title: 'Chặng một', note: 'Mới' }],
  },
  'a certificate that is revoked': {
    place: ['certificateEdit', { id: 'cert-way-ha-anh' }],
    type: box('Lý do thu hồi (chỉ quản trị thấy)', 'Nhầm'),
    write: [
      'certSave',
      { ...certificate, title: 'Chặng 2', kind: 'Hoàn thành chặng', issuedAt: '2026-12-20', note: '' },
    ],
    told: '• Ghi chú: (để trống)',
    press: 'Thu hồi chứng nhận',
    stored: ['certificates', 'cert-way-ha-anh', { title: 'Chặng 2', status: 'revoked' }],
  },
  'a person': {
    place: ['personEdit', { uid: 'hv-05' }],
    type: box('Họ tên', 'Vũ Anh Kiệt'),
    write: ['adminUpdateUser', 'hv-05', { name: 'Vũ Kiệt', email: 'kiet@quilo.example' }],
    told: '• Họ tên: “Vũ Kiệt”',
    press: 'Lưu hồ sơ',
    stored: ['users', 'hv-05', { name: 'Vũ Anh Kiệt', email: 'kiet@quilo.example' }],
  },
  'a website item': {
    place: ['content', { id: 'faq__xhocbu' }],
    type: box('Tiêu đề', 'Có học bù không?'),
    write: [
      'saveSiteContent',
      { id: 'faq__xhocbu', status: 'draft', title: 'Học bù?', body: 'Có.', data: { q: 'Học bù?', a: 'Có.' } },
    ],
    told: '• Tiêu đề: “Học bù?”',
    press: 'Lưu nội dung',
    stored: ['siteContent', 'faq__xhocbu', { data: { q: 'Có học bù không?', a: 'Có.' }, status: 'draft' }],
  },
  'an enrolment': {
    place: ['enrollment', { id: 'WAY-01' }],
    // The select sits under a heading that has to be unfolded first. As the two enrol different
    // learners there is nothing to tell, and the first press must save; the list is checked for
    // both without regard to order or to others in it.
    async type(page) {
      await page.getByText('Ghi danh học viên mới').first().click();
      await formsOf(page).choice('Học viên cần ghi danh').selectOption('hv-21');
    },
    write: ['enrollStudent', 'WAY-01', 'hv-22'],
    press: 'Ghi danh học viên',
    stored: ['classes', 'WAY-01', { studentUids: expect.arrayContaining(['hv-21', 'hv-22']) }],
  },
  'a withdrawal': {
    place: ['enrollment', { id: 'WAY-01' }],
    // Ending an enrolment is refused until the box is ticked, so without the tick the save would
    // fail for a reason that has nothing to do with the colleague.
    async type(page) {
      await page.getByText('Dương Bảo Trâm').first().click();
      await page.getByRole('checkbox').check();
    },
    write: ['unenrollStudent', 'WAY-01', 'hv-22', 'reserved'],
    press: 'Kết thúc ghi danh',
    stored: ['enrollments', 'WAY-01_hv-10', { status: 'withdrawn' }],
  },
  'a family link': {
    place: ['family', { id: 'ph-09_hv-14' }],
    // The two decisions contradict each other: the link is revoked meanwhile, and the approval,
    // pressed again after the message, is what stands.
    type: (page) => page.getByRole('checkbox').check(),
    write: ['familyLinkRevoke', 'ph-09_hv-14'],
    told: '• Trạng thái: “Đã thu hồi”',
    press: 'Duyệt liên kết',
    stored: ['familyLinks', 'ph-09_hv-14', { status: 'active' }],
  },
  'work that is handed in': {
    role: 'hv',
    place: ['submission', { id: 'way-bieu-do' }],
    type: pick('bieu-do.txt', 'text/plain'),
    write: ['submitWork', { assignmentId: 'way-bieu-do', classId: 'WAY-01', text: 'Trên máy khác' }],
    told: '• Nội dung bài nộp: “Trên máy khác”',
    press: 'Nộp phiên bản mới',
    stored: ['submissions', 'way-bieu-do_demo-hv-a', { text: 'Trên máy khác', fileName: 'bieu-do.txt' }],
  },
};

test('two people edit one record: the one who saves second sees what both changed, and both changes stand', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { refused, save, looksRight } = formsOf(page);
  // String keys like these are walked in the order they are written, which the cases rely on.
  for (const [name, { role = 'admin', place, type, write, told, press, stored }] of Object.entries(cases)) {
    // Nothing switches back to the administrator afterwards, so an entry without a role placed
    // behind one with a role would run as the wrong person.
    if (role !== 'admin') await become(page, role);
    await open(page, ...place);
    await type(page);
    // Has to come after the form is open and filled: written earlier, the change would already be
    // in the form and there would be no conflict.
    await demo.write(role, ...write);
    // The refusal leaves the draft in place, so the save below presses the same button on the same
    // form. Without a message to expect, that save is the first press.
    if (told) await refused(press, told);
    // The draft still locks whatever other form its screen has.
    expect(await page.locator('form[data-editor]:has(:enabled)').count(), name).toBe(1);
    await looksRight();
    // Just the start of the notice is given, since the rest of the wording differs from form to
    // form.
    await save(press, 'Đã');
    const [collection, id, record] = stored;
    // Read afresh in each round, after the save, to compare what is stored and not what the screen
    // shows.
    const { collections } = await demo.state();
    expect(Reflect.get(collections, collection)[id], name).toMatchObject(record);
  }
  // Errors gather over the whole run, so one that appears here may come from any of the cases.
  expect(errors).toEqual([]);
});
