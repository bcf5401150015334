/** Two colleagues teach one class, and the line breaks: nobody's words are lost, and nothing is stored twice. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { button, expectSound, press, shown } from '../../support/page';
import { closeDialog, dialogOf } from '../../support/portal';
import { mark, openClass, openLesson } from '../../support/portal/teaching';
import { expectNoStaleRetry, expectStoredAsShown } from '../../support/portal/together';

/**
 * Goes by way of the home page, so it also serves to leave an open lesson and come back to the
 * class.
 */
async function toClass(page: Page): Promise<void> {
  await open(page, 'gvHome');
  await openClass(page, 'WAY-01');
}

/**
 * Returns a function, so nothing is pressed until the helper decides that it is time to save.
 */
const inDialog = (page: Page, name: string) => () => press(dialogOf(page), name);

/** A dialog has filled its fields once the focus is in it. */
async function openDialog(page: Page, opener: string): Promise<void> {
  await page.locator(opener).click();
  await dialogOf(page).locator(':focus').waitFor();
}

/** What the colleague writes into another field than the one in dispute. It stays. */
const beside = 'Của đồng nghiệp';

/**
 * Taken from the helper's own signature, so the descriptions below stop compiling if it changes.
 */
type Edit = Parameters<typeof expectStoredAsShown>[2];

/**
 * The id is made of class, learner and month, and must agree with the fields of `report`.
 */
const reportId = 'progressReports/pr_WAY-01_demo-hv-a_2030-01';
const report = {
  classId: 'WAY-01',
  studentUid: 'demo-hv-a',
  periodKey: '2030-01',
  ...{ strengths: 'Nghe tốt', improve: 'Nói', suggest: '', status: 'draft' },
};

/**
 * Leaves the form filled from the stored report. The notice can come before the right text does,
 * so typing has to wait for both.
 */
async function openReport(page: Page): Promise<void> {
  await toClass(page);
  await openDialog(page, '#oe-open-report');
  await page.locator('#oe-pr-student').selectOption('demo-hv-a');
  await page.locator('#oe-pr-period').fill('2030-01');
  await shown(dialogOf(page), /^Kỳ này đã có/);
  // The learner has one for this month too, which shows until the period is changed.
  await expect.poll(() => page.locator('#oe-pr-strengths').inputValue()).toBe(report.strengths);
}

/**
 * The class's own plan has three parts. The standard has the same three and two more, so tests can
 * change a part that is not in dispute.
 */
const plan = { sb: 'Như chuẩn khóa', note: 'Đổi cặp', hw: 'Viết ba câu hỏi' };
const standard = { ...plan, esl: 'Đóng vai', qa: 'Đọc 5 dãy số' };

/**
 * One description serves both table tests below. It is a function of the page because each run
 * signs in on a page of its own. In `mine` the typed text comes first and the stored fields
 * second. In `clash` the colleague's write comes first and then the words that the form must show.
 */
const records: readonly (readonly [what: string, who: string, edit: (page: Page) => Edit])[] = [
  [
    "a session's log",
    'demo-gv',
    (page) => ({
      // The colleague's clashing write also carries another attemptId, so the stored log no longer
      // bears the id of an attempt by this form.
      async open() {
        await toClass(page);
        await openLesson(page, 7);
        await openDialog(page, '#oe-gv-log-open');
      },
      record: 'sessionLogs/WAY-01_7',
      theirs: { homework: 'Trang 12' },
      field: 'oe-gv-taught',
      mine: ['Nghe chỉ đường', { taught: 'Nghe chỉ đường' }],
      clash: [
        { taught: 'Vẽ bản đồ', homework: beside, attemptId: 'theirs' },
        'Nội dung đã dạy thực tế: “Vẽ bản đồ”',
      ],
      save: inDialog(page, 'Lưu ghi nhận'),
    }),
  ],
  [
    'an assignment',
    'demo-gv',
    (page) => ({
      async open() {
        await toClass(page);
        await openDialog(page, '#oe-asg-edit-way-bieu-do');
      },
      record: 'assignments/way-bieu-do',
      theirs: { instructions: 'Viết 150 từ.', status: 'draft' },
      field: 'oe-asg-title',
      mine: ['Biểu đồ cột', { title: 'Biểu đồ cột' }],
      clash: [{ title: 'Biểu đồ tròn', rubric: beside }, 'Tiêu đề: “Biểu đồ tròn”'],
      // The label depends on the status: 'Lưu' for published homework and 'Lưu nháp' for a draft.
      // The colleague's change to draft can switch it, so only the beginning is matched.
      save: () => button(dialogOf(page), /^Lưu/).click(),
      // This dialog stays open after saving, so its message is the sign that the save is done.
      saved: () => shown(dialogOf(page), /^Đã lưu/),
    }),
  ],
  [
    "a learner's report",
    'demo-gv',
    (page) => ({
      open: () => openReport(page),
      record: reportId,
      theirs: { improve: 'Phát âm' },
      field: 'oe-pr-strengths',
      mine: ['Viết rõ ý', { strengths: 'Viết rõ ý' }],
      clash: [{ strengths: 'Đọc nhanh', improve: beside }, 'Điểm mạnh: “Đọc nhanh”'],
      save: inDialog(page, 'Lưu nháp'),
      saved: () => shown(dialogOf(page), /^Đã lưu nháp\./),
    }),
  ],
  [
    "a class's own plan",
    'demo-admin',
    (page) => ({
      async open() {
        await toClass(page);
        await openLesson(page, 15);
        await openDialog(page, '#oe-plan-edit');
        // Waits until the stored plan has reached the field. Text typed earlier could be
        // overwritten by it.
        await expect.poll(() => page.locator('#oe-plan-hw').inputValue()).not.toBe('');
      },
      record: 'classes/WAY-01/sessionPlans/P16_demo_15',
      theirs: { custom: { ...plan, note: beside } },
      field: 'oe-plan-hw',
      mine: ['Trang 30', { custom: { hw: 'Trang 30' } }],
      clash: [{ custom: { ...plan, hw: 'Trang 31', note: beside } }, 'Bài tập về nhà cần giao: “Trang 31”'],
      save: () => page.locator('#oe-plan-save').click(),
    }),
  ],
  [
    "a programme's standard",
    'demo-admin',
    (page) => ({
      async open() {
        await open(page, 'adminMaterials');
        await press(page.locator('[data-program="P16"]'), 'Nội dung chuẩn');
        // The dot after the number keeps lesson 20 from matching as lesson 2.
        await press(
          dialogOf(page)
            .getByRole('listitem')
            .filter({ hasText: /Buổi 2 ·/ }),
          'Sửa chuẩn',
        );
        await expect.poll(() => page.locator('#oe-std-hw').inputValue()).not.toBe('');
      },
      record: 'programs/P16/sessionStandards/P16_demo_2',
      theirs: { staffLinks: [] },
      field: 'oe-std-hw',
      mine: ['Trang 40', { content: { hw: 'Trang 40' } }],
      clash: [
        { content: { ...standard, hw: 'Trang 41', esl: beside } },
        'Bài tập về nhà cần giao: “Trang 41”',
      ],
      save: () => page.locator('#oe-std-save').click(),
      saved: () => shown(dialogOf(page), 'Đã lưu nội dung chuẩn'),
    }),
  ],
];

/**
 * Stores the records that the descriptions count on. Without homework text in the plan and the
 * standard, opening their forms would wait until the poll gives up.
 */
async function filledCentre() {
  const cloud = await newCloud();
  cloud.set(reportId, report);
  cloud.update('classes/WAY-01/sessionPlans/P16_demo_15', { custom: plan });
  cloud.update('programs/P16/sessionStandards/P16_demo_2', { content: standard });
  return cloud;
}

test.each(records)('two colleagues change %s', async (_, who, edit) => {
  const cloud = await filledCentre();
  const { page } = await cloud.signIn(who);
  const wanted = edit(page);
  await expectStoredAsShown(cloud, page, wanted);
  // Each clash puts this text into a field that is not in dispute, at different depths such as
  // custom.note or content.esl. Searching the whole record as text covers them all, and finds it
  // gone if a save overwrote the other field.
  expect(JSON.stringify(cloud.get(wanted.record))).toContain(beside);
});

/** The report's form follows its record, so it has seen by the second press that the first has worked. */
const unseen = records.filter(([what]) => what !== "a learner's report");

test.each(unseen)(
  'after a lost answer, %s does not lose what a colleague has written since',
  async (_, who, edit) => {
    const cloud = await filledCentre();
    const { page } = await cloud.signIn(who);
    // The same descriptions are used with a lost answer. What the colleague wrote after it must
    // not be replaced by a blind repeat.
    await expectNoStaleRetry(cloud, page, edit(page));
  },
);

test("a colleague's long text leaves the form and its buttons within reach on a phone", async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv', { width: 360 });
  await page.setViewportSize({ width: 360, height: 640 });
  await toClass(page);
  await openLesson(page, 7);
  await openDialog(page, '#oe-gv-log-open');
  await page.locator('#oe-gv-taught').fill('Nghe chỉ đường');
  // Written while the form is open. Thirty repeats make about 1200 characters, far more than fits
  // on a screen 640 pixels high.
  cloud.update('sessionLogs/WAY-01_7', { taught: 'Cả lớp vẽ bản đồ rồi đổi cặp và kể lại. '.repeat(30) });
  const save = button(dialogOf(page), 'Lưu ghi nhận');
  await save.click();
  await shown(dialogOf(page), /người khác đã đổi nội dung này/);
  await expectSound(page);
  // Playwright scrolls to the button and clicks only if nothing covers it. A notice lying over the
  // button would fail here after ten seconds.
  await save.click({ timeout: 10_000 });
  await dialogOf(page).waitFor({ state: 'detached' });
  expect(cloud.get('sessionLogs/WAY-01_7')).toMatchObject({ taught: 'Nghe chỉ đường' });
});

const gradeId = 'grades/way-bieu-do_demo-hv-a';

/**
 * The returned locator is looked up anew on each use, so tests can go on using it after the dialog
 * was closed and opened again.
 */
async function openGrading(page: Page) {
  await toClass(page);
  await page.locator('#oe-asg-grade-way-bieu-do').click();
  const work = dialogOf(page).getByRole('group', { name: /Hà Anh/ });
  await work.waitFor();
  return work;
}

test('a grade that was published meanwhile is shown, not withdrawn', async () => {
  const cloud = await newCloud();
  // A grade belongs to one version of the hand-in, so the colleague's grade has to carry the
  // version that is stored now.
  const version = cloud.get('submissions/way-bieu-do_demo-hv-a')?.version;
  const { page } = await cloud.signIn('demo-gv');
  const work = await openGrading(page);
  const theirs = { version, score: 9, comment: 'Ý hay', status: 'published', classId: 'WAY-01' };
  // Published after the form was opened, so the form still takes the work for ungraded.
  cloud.set(gradeId, { ...theirs, assignmentId: 'way-bieu-do', studentUid: 'demo-hv-a', byUid: 'gv-3' });
  await work.getByLabel('Điểm').fill('7,5');
  await press(work, 'Lưu nháp');
  // The flag s lets the dots run across line breaks, since the three values may stand on separate
  // lines.
  await shown(dialogOf(page), /“9”.*“Ý hay”.*“Đã công bố”/s);
  await shown(work, 'Đã công bố · 9/10');
  expect(cloud.get(gradeId)).toMatchObject(theirs);
  // The teacher had not touched the comment, so the field takes over the colleague's text. The
  // typed score stays for the next press.
  expect(await work.getByLabel('Nhận xét').inputValue()).toBe('Ý hay');
  // The scale decides what a score means: 7.5 of 10 is not 7.5 of 100. Publishing therefore stops
  // once more to show the new scale.
  cloud.update('assignments/way-bieu-do', { maxScore: 100 });
  await press(work, 'Công bố');
  await shown(dialogOf(page), 'Thang điểm: “100”');
  expect(cloud.get(gradeId)).toMatchObject(theirs);
  await press(work, 'Công bố');
  await shown(work, 'Đã công bố · 7,5/100');
  // The hand-ins that the last press has asked for would bring the new version.
  await closeDialog(page);
  await openGrading(page);
  // Raised only after the form has been opened again, so the form holds the old version. A new
  // hand-in has to be read first, and so this press is refused.
  cloud.update('submissions/way-bieu-do_demo-hv-a', { version: Number(version) + 1 });
  await work.getByLabel('Điểm').fill('8');
  await press(work, 'Công bố');
  await shown(dialogOf(page), /^Học viên đã nộp bản mới/);
  // Still the grade for the old version: 7,5 was stored as 7.5, and the 8 typed afterwards never
  // arrived.
  expect(cloud.get(gradeId)).toMatchObject({ ...theirs, score: 7.5 });
});

test('a published grade stays with the family until the teacher agrees to take it back', async () => {
  const cloud = await newCloud();
  const published = { version: 1, score: 6, comment: 'Số liệu đúng.\nThêm nhận xét.', status: 'published' };
  const [assignmentId, studentUid, classId] = ['way-bieu-do', 'demo-hv-a', 'WAY-01'];
  cloud.set(gradeId, { ...published, assignmentId, studentUid, classId });
  cloud.update('submissions/way-bieu-do_demo-hv-a', { version: 1 });
  const { page } = await cloud.signIn('demo-gv');
  const dialog = dialogOf(page);
  const work = await openGrading(page);
  // The phone's form writes comments of several lines.
  await work.getByLabel('Nhận xét').press('Control+End');
  await page.keyboard.type(' Tốt!');
  await press(work, 'Công bố');
  await shown(dialog, /^Đã công bố điểm/);
  // The line break inside the comment has to survive the editing, with the new words behind the
  // last line.
  expect(cloud.get(gradeId)).toMatchObject({ ...published, comment: `${published.comment} Tốt!` });

  // The published grade is now for version 1 while the work is at version 2. Opening the form
  // again makes it load the new hand-in.
  cloud.update('submissions/way-bieu-do_demo-hv-a', { version: 2 });
  await closeDialog(page);
  await openGrading(page);
  await work.getByLabel('Điểm').fill('8');
  await press(work, 'Lưu nháp');
  await shown(dialog, 'Thu điểm đã công bố?');
  await press(dialog, 'Giữ điểm đã công bố');
  // Keeping the grade writes nothing, and the typed 8 is still in the field so that the teacher
  // need not enter it again.
  expect([cloud.get(gradeId), await work.getByLabel('Điểm').inputValue()]).toMatchObject([
    { score: 6, status: 'published' },
    '8',
  ]);
  // A family signs in to the same cloud. It must still see 6 of 10 for version 1, although a newer
  // hand-in exists and a draft was tried.
  const family = await cloud.signIn('demo-ph');
  await family.page.getByRole('tab', { name: /Bài/ }).click();
  await shown(family.page, /Điểm đã công bố của bản 1: 6\/10/);
  await press(work, 'Lưu nháp');
  await press(dialog, 'Thu về và lưu nháp');
  await shown(dialog, 'Đã lưu nháp chấm. Học viên chưa thấy.');
  expect(cloud.get(gradeId)).toMatchObject({ version: 2, score: 8, status: 'draft' });
});

test('a grade whose answer was lost is corrected', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  const work = await openGrading(page);
  const lost = cloud.lose('write', 'grades');
  await work.getByLabel('Điểm').fill('7');
  await press(work, 'Công bố');
  // The write has to arrive before the connection is cut. Otherwise no grade might be stored, and
  // there would be nothing to correct.
  await lost.reached;
  cloud.disconnect();
  await shown(dialogOf(page), /chưa rõ đã lưu hay chưa/);
  cloud.reconnect();
  await work.getByLabel('Điểm').fill('8');
  // One press is enough: the stored 7 is the teacher's own and must not be shown as a colleague's
  // change.
  await press(work, 'Công bố');
  await shown(work, 'Đã công bố · 8/10');
  expect(cloud.get(gradeId)).toMatchObject({ score: 8, status: 'published' });
});

test('the roll: a colleague marks another learner, and the same one', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  const marked = (uid: string) => `attendance/WAY-01_7_${uid}`;
  await toClass(page);
  await openLesson(page, 7);
  await page.locator('#oe-gv-tab-attend').click();
  const notes = page.locator('.gv-roll-row input');
  await notes.nth(1).waitFor();
  // The learners' ids are read from the ids of the inputs, in the order of the page. So `mine` is
  // row 0, which `mark` uses further down. evaluateAll does not wait, hence the wait for the
  // second row above.
  const [mine = '', theirs = ''] = await notes.evaluateAll((inputs) =>
    inputs.map(({ id }) => id.replace('oe-att-', '')),
  );
  // Both marks arrive after the roll was loaded, so the page does not know them yet. Only the
  // first learner is edited here too.
  cloud.update(marked(mine), { status: 'late', note: '', byUid: 'gv-3' });
  cloud.update(marked(theirs), { status: 'excused', note: 'Ốm', byUid: 'gv-3' });
  await page.locator(`#oe-att-${mine}`).fill('Chăm chỉ');
  await press(page, 'Lưu điểm danh (1)');
  await shown(page, /Chưa lưu: .* \(người khác vừa ghi “Đi muộn”\)/);
  // The second press saves what the teacher has changed, which is the note. The status 'late' was
  // never touched and remains the colleague's.
  await press(page, 'Lưu điểm danh (1)');
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
  expect([cloud.get(marked(mine)), cloud.get(marked(theirs))]).toMatchObject([
    { status: 'late', note: 'Chăm chỉ' },
    { status: 'excused', note: 'Ốm' },
  ]);

  cloud.update(marked(mine), { status: 'excused', note: 'Về sớm', byUid: 'gv-3' });
  await mark(page, 0, 'Vắng').click();
  // It waits for the return from another lesson.
  await toClass(page);
  await openLesson(page, 6);
  await toClass(page);
  await openLesson(page, 7);
  await page.locator('#oe-gv-tab-attend').click();
  await press(page, 'Lưu điểm danh (1)');
  // The mark is still compared with what the teacher saw when making it. Loading the roll again on
  // return must not hide the colleague's change.
  await shown(page, /Chưa lưu: .* \(người khác vừa ghi “Có phép · Về sớm”\)/);
  expect(cloud.get(marked(mine))).toMatchObject({ status: 'excused', note: 'Về sớm' });
  await press(page, 'Lưu điểm danh (1)');
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
  // This time the teacher changed only the status, so the colleague's note replaces 'Chăm chỉ' for
  // good.
  expect(cloud.get(marked(mine))).toMatchObject({ status: 'absent', note: 'Về sớm' });
});

/** Typed, and not yet saved. */
async function newHomework() {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  const dialog = dialogOf(page);
  // Looks by the instructions, because the tests change the title. A second copy would make the
  // list longer.
  const made = () => cloud.list('assignments').filter(({ instructions }) => instructions === 'Viết thư.');
  await toClass(page);
  await openDialog(page, '#oe-open-asg');
  await page.locator('#oe-asg-instructions').fill('Viết thư.');
  await page.locator('#oe-asg-title').fill('Bức thư');
  // Stored as 7.56, which is nobody's change.
  await page.locator('#oe-asg-max').fill('7.555');
  return { cloud, page, dialog, made };
}

test('an assignment whose answer was lost is made once, and is published as it stands on the screen', async () => {
  const { cloud, page, dialog, made } = await newHomework();
  // Without a count the page still reports the draft as saved, so it gets over this loss by
  // itself.
  cloud.lose('write', 'assignments');
  await press(dialog, 'Lưu nháp');
  await shown(dialog, /^Đã lưu nháp\./);
  await page.locator('#oe-asg-title').fill('Thư cho bạn');
  await press(dialog, 'Phát hành');
  await shown(dialog, 'Đã giao bài.');
  // One entry means that the repeat and the publishing both went to the same record.
  expect(made()).toMatchObject([{ title: 'Thư cho bạn', status: 'published' }]);
});

test('homework stays published when that answer is lost', async () => {
  const { page, dialog, made } = await newHomework();
  await press(dialog, 'Lưu nháp');
  await shown(dialog, /^Đã lưu nháp\./);
  await page.evaluate(() => {
    const data = globalThis.OEAuth?.data;
    if (!data) return;
    // The real function is put back before it is called, so just one publishing is affected. It
    // runs to its end and only then fails like a broken fetch, which leaves the homework published
    // and the page in doubt.
    const publish = data.publishAssignment;
    data.publishAssignment = async (...given) => {
      data.publishAssignment = publish;
      await publish(...given);
      throw new TypeError('Failed to fetch');
    };
  });
  await press(dialog, 'Phát hành');
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  // The list behind the dialog already shows the homework as given out, although the dialog cannot
  // say so.
  await shown(page.locator('#oe-gv-assignments li', { hasText: 'Bức thư' }), 'Đã giao');
  await press(dialog, 'Lưu');
  await shown(dialog, 'học viên thấy ngay bản vừa sửa');
  await page.locator('#oe-asg-title').fill('Thư cho bạn');
  await press(dialog, 'Phát hành');
  await shown(dialog, 'Đã giao bài.');
  expect(made()).toMatchObject([{ title: 'Thư cho bạn', status: 'published' }]);
});

test('homework keeps the material that a colleague has just added and attached', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv');
  const dialog = dialogOf(page);
  await toClass(page);
  await openDialog(page, '#oe-asg-edit-way-bieu-do');
  // Added while the form is open, so the choices loaded with the form cannot include this
  // material.
  cloud.set('materials/m-new', {
    ...{ title: 'Biểu đồ tròn', kind: 'worksheet', programId: 'P16', classId: 'WAY-01', status: 'published' },
    ...{ sourceType: 'url', url: 'https://quilo.example/bieu-do' },
  });
  cloud.update('assignments/way-bieu-do', { materialId: 'm-new' });
  await page.locator('#oe-asg-rubric').fill('Ý 5');
  await press(dialog, 'Lưu');
  await shown(dialog, 'Học liệu liên quan: “Biểu đồ tròn”');
  // The field can only hold m-new if the form has added it to its choices. Otherwise the next save
  // would detach the colleague's material.
  expect(await page.locator('#oe-asg-material').inputValue()).toBe('m-new');
  await press(dialog, 'Lưu');
  await shown(dialog, /^Đã lưu/);
  expect(cloud.get('assignments/way-bieu-do')).toMatchObject({ rubric: 'Ý 5', materialId: 'm-new' });

  const office = await cloud.signIn('demo-admin', { at: 'adminMaterials' });
  await office.page.locator('#oe-mat-q').fill('m-new');
  await office.page.locator('#oe-mat-edit-m-new').click();
  // The field is enabled only later, so this waits for the form to be ready before anything is
  // cleared.
  await office.page.locator('#oe-mat-source-note:enabled').waitFor();
  await office.page.locator('#oe-mat-class').fill('');
  await office.page.locator('#oe-mat-save').click();
  // Without its class the material would no longer fit the homework that uses it, so the change is
  // refused and the class stays.
  await shown(dialogOf(office.page), /^Bài giao “.+” của lớp WAY-01 dùng tài liệu này làm đề/);
  expect(cloud.get('materials/m-new')).toMatchObject({ classId: 'WAY-01' });
});

test('homework is withdrawn, and a class gets back its own plan, as the person has read them', async () => {
  const cloud = await filledCentre();
  const { page } = await cloud.signIn('demo-admin');
  const dialog = dialogOf(page);
  await toClass(page);
  await openDialog(page, '#oe-asg-edit-way-bieu-do');
  const homework = 'assignments/way-bieu-do';
  // Changed behind the open form. Withdrawing then has to stop once, so that nobody takes back a
  // text they have not read.
  cloud.update(homework, { instructions: 'Viết 150 từ.' });
  await press(dialog, 'Thu về nháp');
  await shown(dialog, 'Hướng dẫn: “Viết 150 từ.”');
  expect(cloud.get(homework)).toMatchObject({ status: 'published' });
  await press(dialog, 'Thu về nháp');
  await shown(dialog, /^Đã thu về nháp/);
  expect(cloud.get(homework)).toMatchObject({ instructions: 'Viết 150 từ.', status: 'draft' });
  // Publishing follows the same rule as withdrawing: the first press shows the new text and leaves
  // the draft, the second one publishes.
  cloud.update(homework, { instructions: 'Viết' });
  await press(dialog, 'Phát hành');
  await shown(dialog, 'Hướng dẫn: “Viết”');
  expect(cloud.get(homework)).toMatchObject({ status: 'draft' });
  await press(dialog, 'Phát hành');
  await shown(dialog, /^Đã giao bài/);
  await page.keyboard.press('Escape');

  const ownPlan = 'classes/WAY-01/sessionPlans/P16_demo_15';
  // The class follows the standard here, but its own plan is kept and can be taken up again.
  cloud.update(ownPlan, { mode: 'standard', hasCustom: true });
  await openLesson(page, 15);
  await openDialog(page, '#oe-plan-edit');
  await expect.poll(() => page.locator('#oe-plan-hw').inputValue()).toBe(plan.hw);
  cloud.update(ownPlan, { custom: { ...plan, hw: 'Trang 31' } });
  await press(dialog, 'Dùng lại bản riêng lớp');
  await shown(dialog, 'Bài tập về nhà cần giao: “Trang 31”');
  // The first press only shows the colleague's homework text. The mode changes after the person
  // has seen it.
  expect(cloud.get(ownPlan)).toMatchObject({ mode: 'standard' });
  await page.locator('#oe-plan-note').fill('Đổi nhóm');
  await press(dialog, 'Dùng lại bản riêng lớp');
  await press(dialog, 'Bỏ và đi tiếp');
  await dialog.waitFor({ state: 'detached' });
  // The stored plan comes back with the colleague's homework text. The note 'Đổi nhóm' was typed
  // and then given up, so `plan.note` remains.
  expect(cloud.get(ownPlan)).toMatchObject({ mode: 'custom', custom: { ...plan, hw: 'Trang 31' } });

  await openDialog(page, '#oe-sess-links-edit');
  const [source] = cloud
    .list('materials')
    .filter((row) => row.classId === 'WAY-01' && row.visibility === 'teacher');
  const theirs = { staffLinks: [{ materialId: source?.id, title: 'Giáo án', kind: 'plan' }] };
  await shown(dialog, /nguồn đang chọn/);
  cloud.update(ownPlan, { staffLinks: [] });
  await press(dialog, 'Lưu nguồn riêng');
  await shown(dialog, 'Nguồn đang gắn: (để trống)');
  // The colleague has emptied the list and the selection follows. Pressing again without this
  // would bring the removed sources back.
  await shown(dialog, /^0 nguồn đang chọn/);
  cloud.update(ownPlan, theirs);
  await press(dialog, 'Lưu nguồn riêng');
  await shown(dialog, /Nguồn đang gắn: “/);
  // The press found a newer list and wrote nothing, so the colleague's source is still attached.
  expect(cloud.get(ownPlan)).toMatchObject(theirs);
});

test("what was typed before its learner was chosen takes the place of the teacher's own draft", async () => {
  const cloud = await newCloud();
  cloud.set(reportId, { ...report, byUid: 'demo-gv' });
  const { page } = await cloud.signIn('demo-gv');
  await toClass(page);
  await openDialog(page, '#oe-open-report');
  // Typed while no learner is chosen, so the form cannot know yet that a draft exists. Choosing
  // one must not overwrite these words.
  await page.locator('#oe-pr-strengths').fill('Viết rõ ý');
  await page.locator('#oe-pr-student').selectOption('demo-hv-a');
  await page.locator('#oe-pr-period').fill('2030-01');
  // The notice quotes the stored text that the typed one will replace, so the teacher can still
  // save it from being lost.
  await shown(dialogOf(page), /^Kỳ này đã có .* sẽ thay: Điểm mạnh: “Nghe tốt”$/);
  await press(dialogOf(page), 'Lưu nháp');
  await shown(dialogOf(page), /^Đã lưu nháp\./);
  // Only the strengths were typed. The other part, 'Nói', comes from the stored draft and must not
  // be emptied.
  expect(cloud.get(reportId)).toMatchObject({ strengths: 'Viết rõ ý', improve: 'Nói' });
});

test('a published report goes back to a draft only when its teacher agrees', async () => {
  const cloud = await newCloud();
  cloud.set(reportId, { ...report, status: 'published' });
  const { page } = await cloud.signIn('demo-gv');
  const dialog = dialogOf(page);
  await openReport(page);
  await page.locator('#oe-pr-suggest').fill('Đọc to');
  await press(dialog, 'Lưu nháp');
  await press(dialog, 'Giữ bản đã công bố');
  // Refusing writes nothing at all: neither the status nor the typed suggestion has reached the
  // record.
  expect(cloud.get(reportId)).toMatchObject({ suggest: '', status: 'published' });
  // The typed suggestion is still in the form after the refusal. Publishing takes no report away
  // from anyone, so no question is asked.
  await press(dialog, 'Công bố báo cáo');
  await shown(dialog, 'Đã công bố báo cáo.');
  expect(cloud.get(reportId)).toMatchObject({ suggest: 'Đọc to', status: 'published' });
  await press(dialog, 'Lưu nháp');
  // With the teacher's consent the status goes back to draft, and the text published before is
  // kept.
  await press(dialog, 'Thu về và lưu nháp');
  await shown(dialog, 'Đã lưu nháp.');
  expect(cloud.get(reportId)).toMatchObject({ suggest: 'Đọc to', status: 'draft' });
});
