/** The teacher's pages against the backend, with writes that are refused and answers that come late. */
import { expect, test } from 'vitest';
import { DAY_MS, vietnamTime } from '../../../src/common/vietnam-time';
import { newCloud, open } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { chooseClass, closeDialog, dialogOf } from '../../support/portal';
import { expectSoundSheet, mark, openClass, openLesson, turnToMakeup } from '../../support/portal/teaching';

test('the roll of a new session: a refused row is named and kept, and marks made meanwhile stay', async () => {
  const cloud = await newCloud();
  // Yesterday by the Vietnamese calendar, so the session is over at whatever hour the test runs.
  const date = vietnamTime(Date.now() - DAY_MS).date;
  const session = { classId: 'WAY-01', staffUid: 'demo-gv', status: 'scheduled', contentSessionNo: 22 };
  cloud.set('sessions/early', { ...session, date, startMin: 360, endMin: 420 });
  const { page, errors } = await cloud.signIn('demo-gv');
  // Reads the store anew at each call and leaves out attendance of other sessions.
  const recorded = () => cloud.list('attendance').filter(({ sessionId }) => sessionId === 'early');
  await shown(page.getByRole('article', { name: 'Lớp WAY-01' }), /^\d+ buổi đã điểm danh$/);
  // The number on the class card has to come from somewhere else than the attendance records,
  // which would be a lot to read for a home page.
  expect(cloud.recordsRead('attendance')).toBe(0);
  await openClass(page, 'WAY-01');
  await openLesson(page, 22);
  await page.locator('#oe-gv-tab-attend').click();
  for (const row of [0, 1, 2]) await mark(page, row, 'Có mặt').click();
  await page.locator('#oe-gv-sess').waitFor();
  // Nothing is sent without a session. The three marks have to survive the refusal, since the next
  // save still counts 3.
  await button(page, 'Lưu điểm danh (3)').click();
  await shown(page, 'Chọn “Buổi lịch đã dạy” ở thanh trên trước khi lưu.');
  await page.locator('#oe-gv-sess').selectOption('early');

  // One of the three writes will be refused. The delay holds the save long enough for another mark
  // to be made while it is under way.
  cloud.refuse('write', 'attendance');
  const slow = cloud.delay('write', 'attendance');
  await button(page, 'Lưu điểm danh (3)').click();
  await slow.reached;
  // This fourth mark is not part of the running save, so it may neither vanish when the answer
  // comes nor pass for stored.
  await mark(page, 3, 'Vắng').click();
  slow.stop();
  // The pattern allows no comma in the names, so exactly one learner is reported as not saved.
  await shown(page, /^Lưu được 2\/3\. Chưa lưu: [^,]+\. Máy chủ từ chối \(.*thử lại các dòng này\.$/);
  // Part of the roll is now stored under this session, and choosing another would split it.
  expect(await page.locator('#oe-gv-sess').isDisabled()).toBe(true);
  await expectSoundSheet(page);
  // Two are left: the refused row and the mark that was made meanwhile.
  await button(page, 'Lưu điểm danh (2)').click();
  await shown(page, 'Đã lưu điểm danh 2 học viên.');
  // Three first marks and the later absence, each stored once. Sorting makes the check independent
  // of the order of the rows.
  expect(
    recorded()
      .map(({ status }) => status)
      .sort(),
  ).toEqual(['absent', 'present', 'present', 'present']);

  // The first text is stored but can't be read back; the corrected one must not pass for a retry of it.
  await page.locator('#oe-gv-log-open').click();
  // The selector matches once the field has the focus, so this also checks that opening the dialog
  // puts the cursor there.
  await page.locator('#oe-gv-taught:focus').fill('Bản đầu');
  const written = cloud.delay('write', 'sessionLogs');
  await page.locator('#oe-gv-log-save').click();
  await written.reached;
  // The refusal is set while the write is held. Set any later, the read that follows the write
  // could get through first.
  cloud.refuse('read', 'sessionLogs');
  written.stop();
  await shown(page.locator('#oe-gv-log-err'), 'Nội dung đang nhập vẫn còn.');
  await page.locator('#oe-gv-taught').fill('Bản đã sửa');
  await page.locator('#oe-gv-log-save').click();
  await dialogOf(page).waitFor({ state: 'detached' });
  // The log takes its session from the one chosen for the roll; nobody was asked for it again.
  expect(cloud.get('sessionLogs/WAY-01_22')).toMatchObject({ taught: 'Bản đã sửa', sessionId: 'early' });

  await page.getByRole('link', { name: '‹ Lớp WAY-01' }).click();
  await page.locator('#oe-asg-grade-way-bieu-do').click();
  const work = dialogOf(page).getByRole('group', { name: /Hà Anh/ });
  await work.getByLabel('Điểm').fill('9,25');
  await button(work, 'Công bố').click();
  await shown(work, 'Đã công bố · 9,25/10');
  // Opening the file shows which version is being marked, and this has to come before the newer
  // one arrives.
  await button(dialogOf(page), /^Mở tệp bản/)
    .first()
    .click();
  await dialogOf(page).getByRole('link', { name: 'Tải tệp bản đang chấm' }).waitFor();
  // The submission changes in the store without the page knowing. The mark must not be published
  // for work that the teacher hasn't seen.
  cloud.update('submissions/way-bieu-do_demo-hv-a', { version: 9 });
  await button(work, 'Công bố').click();
  await shown(dialogOf(page), 'Học viên đã nộp bản mới.');
  expect(errors).toEqual([]);
});

test('a teacher of two classes stays in the one that is open, and marks the child that was meant', async () => {
  const cloud = await newCloud();
  // Of these two the centre has only a record, and the other class is the one that meets today.
  for (const personId of ['cm-hv-005', 'cm-hv-006'])
    cloud.set(`enrollments/A1-07_${personId}`, { classId: 'A1-07', uid: '', personId, status: 'active' });
  // The material is archived and a draft at once, so the filter for archived ones has to go by the
  // flag and not by the status.
  cloud.update('materials/m-way-bieu-do', { archived: true, status: 'draft' });
  const { page, errors } = await cloud.signIn('demo-gv');
  await openClass(page, 'A1-07');
  await button(page, 'Điểm danh & ghi nhật ký').click();
  // The way back names the class, which shows that the button led to a lesson of A1-07 and not of
  // the teacher's other class.
  await page.getByRole('link', { name: '‹ Lớp A1-07' }).waitFor();
  await page.locator('#oe-gv-tab-attend').click();
  const roll = page.locator('.gv-roll-row');
  await shown(roll, 'Phạm Hải Nam');
  await button(roll.filter({ hasText: 'Đỗ Mỹ Duyên' }), 'Đi muộn').click();
  await button(page, 'Lưu điểm danh (1)').click();
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
  const marked = cloud.list('attendance').filter(({ id }) => /^A1-07_\d+_cm-/.test(id));
  // The array must match in length too: one row for cm-hv-006 and none for cm-hv-005, who was not
  // marked.
  expect(marked).toMatchObject([{ studentUid: 'cm-hv-006', status: 'late' }]);

  await open(page, 'adminMaterials');
  const archived = page.locator('#oe-mat-list').getByText('Phiếu viết: biểu đồ thư viện');
  await archived.waitFor();
  await page.getByLabel('Lọc trạng thái').selectOption('published');
  // It has to disappear and come back. A filter that did nothing would pass if only its presence
  // were checked.
  await archived.waitFor({ state: 'detached' });
  await page.getByLabel('Lọc trạng thái').selectOption('archived');
  await archived.waitFor();
  expect(errors).toEqual([]);
});

test("an administrator keeps a class's own plan and sources, and never writes over one that is unread", async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'gvHome' });
  const dialog = dialogOf(page);
  // A function, since the plan is compared at several points and has to be read from the store
  // each time.
  const stored = () => cloud.get('classes/WAY-01/sessionPlans/P16_demo_15');
  const before = stored();
  await shown(page.locator('#oe-gv-todo'), /^Còn \d+ buổi đã điểm danh chưa có nhật ký/);
  await openClass(page, 'WAY-01');

  // Set before the lesson is opened, so that the first read of the class's plan is the one that
  // fails.
  cloud.refuse('read', 'sessionPlans');
  await openLesson(page, 15);
  await page.locator('#oe-sess-links-edit').click();
  await shown(dialog, 'Chưa tải được bản riêng của lớp');
  // Saving now would replace a plan whose content the page doesn't know, so the store must stay
  // exactly as it was.
  await page.locator('#oe-links-save').click();
  await shown(dialog, 'không lưu để tránh ghi đè');
  expect(stored()).toEqual(before);
  await button(dialog, 'Thử lại').click();
  await button(dialog, 'Thêm').first().click();
  await expectSound(page);
  await page.locator('#oe-links-save').click();
  // One source was added but two are saved: what the retry loaded is kept along with the new one.
  await shown(page, 'Đã lưu nguồn riêng GV (2) cho buổi này.');
  // Saving the sources leaves the class's own plan as it was before.
  expect(stored()).toMatchObject({ mode: 'custom', custom: before?.custom });

  await page.locator('#oe-plan-edit').click();
  await expect.poll(() => page.locator('#oe-plan-hw').inputValue()).toContain('Part 3');
  await expectSound(page);
  await page.locator('#oe-plan-std').click();
  await shown(page.locator('#oe-plan-tag'), 'lớp có bản riêng đang tạm không dùng');
  // Going back to the standard puts the class's plan aside without deleting it. The two empty
  // objects match any content, but there must be two sources.
  expect(stored()).toMatchObject({ mode: 'standard', hasCustom: true, staffLinks: [{}, {}] });

  const materials = page.locator('#oe-sess-mats');
  await button(materials, 'Rút về nháp').first().click();
  await shown(materials, 'Nháp — học viên chưa thấy');
  await button(page, 'Mở tệp trên kho lớp').first().click();
  await materials.locator('[data-mat-download]').waitFor();
  expect(errors).toEqual([]);
});

test('a make-up is recorded apart from the session that it replaces, and a log finds its session late', async () => {
  const cloud = await newCloud();
  const makeup = cloud.get('sessions/way01bu1');
  const no = Number(makeup?.contentSessionNo);
  // Without these two fields the copy is a regular session. The rest is kept, so that it belongs
  // to the same class and teacher.
  const { kind: _, makeupOf: __, ...regular } = makeup ?? {};
  cloud.set('sessions/early', { ...regular, startMin: 360, endMin: 420, contentSessionNo: 22 });
  const { page, errors } = await cloud.signIn('demo-gv', { width: 768 });
  const dialog = dialogOf(page);
  await openClass(page, 'WAY-01');
  await openLesson(page, no);
  await turnToMakeup(page);
  await shown(page, 'Đang ghi nhận BUỔI BÙ');
  // The make-up already has a log while the session it replaces has none, which is checked after
  // the way back. The two states must not be mixed up.
  await shown(page.locator('#oe-gv-log-sum'), /^Đã ghi$/);
  await page.locator('#oe-gv-log-open').click();
  await page.locator('#oe-gv-taught:focus').fill('Dạy bù');
  await page.locator('#oe-gv-log-save').click();
  await dialog.waitFor({ state: 'detached' });
  await expectSound(page);
  await button(page, 'Về buổi đã nghỉ').click();
  await shown(page.locator('#oe-gv-log-sum'), /^Chưa ghi nhận$/);
  // The make-up's session id is added to the key after “_m”, which leaves the plain key of the
  // class and number free for the regular session.
  expect(cloud.get(`sessionLogs/WAY-01_${no}_mway01bu1`)).toMatchObject({ taught: 'Dạy bù' });

  await page.getByRole('link', { name: '‹ Lớp WAY-01' }).click();
  await openLesson(page, 22);
  await page.locator('#oe-gv-log-open').click();
  // No session was chosen on the lesson page, so the dialog has to ask for it itself.
  await page.locator('#oe-gv-log-sess').waitFor();
  await dialog.locator(':focus').waitFor();
  await page.locator('#oe-gv-taught').fill('Viết thân bài');
  await page.locator('#oe-gv-log-save').click();
  // The text is typed once and has to outlast this refusal, for the second save stores it.
  await shown(dialog, 'Chọn buổi lịch đã dạy trước khi lưu.');
  await page.locator('#oe-gv-log-sess').selectOption('early');
  await page.locator('#oe-gv-log-save').click();
  await dialog.waitFor({ state: 'detached' });
  expect(cloud.get('sessionLogs/WAY-01_22')).toMatchObject({ taught: 'Viết thân bài', sessionId: 'early' });
  expect(errors).toEqual([]);
});

test("a programme's standard is written from the store and shows in its classes", async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminMaterials' });
  const dialog = dialogOf(page);
  await button(page.locator('[data-program="P16"]'), 'Nội dung chuẩn').click();
  // The space and dot after the number keep sessions 30 to 39 out.
  const lesson = dialog.getByRole('listitem').filter({ hasText: /Buổi 3 ·/ });
  await shown(lesson, 'Theo danh mục');
  await expectSound(page, '#oe-modal');
  await button(lesson, 'Sửa chuẩn').click();
  await shown(dialog, 'Buổi chưa có bản chuẩn');
  // The form is filled from the catalogue although no standard is stored yet. Waiting for that
  // keeps the typing from running into the loading.
  await expect.poll(() => page.locator('#oe-std-sb').inputValue()).not.toBe('');
  await page.locator('#oe-std-esl').fill('Trò chơi đoán nghề');
  await button(dialog, 'Thêm').first().click();
  // Going back with changes unsaved gives a warning and leaves the form open, so the save can
  // still follow.
  await page.locator('#oe-std-back').click();
  await shown(dialog, 'Đang có thay đổi chưa lưu.');
  await expectSound(page, '#oe-modal');
  await page.locator('#oe-std-save').click();
  await shown(dialog, 'Đã lưu nội dung chuẩn P16 / buổi 3 (1 nguồn chuẩn).');
  await shown(lesson, 'Đã có bản chuẩn');
  await page.locator('#oe-std-pick-close').click();

  // The teacher signs in to the same store after the standard was saved, so what shows here came
  // from there and not from the administrator's page.
  const teacher = await cloud.signIn('demo-gv');
  await openClass(teacher.page, 'WAY-01');
  await openLesson(teacher.page, 3);
  await shown(teacher.page, 'Hoạt động ESL gợi ý · chuẩn khóa P16');
  await button(teacher.page.locator('#oe-sess-sources'), 'Mở tệp trên kho lớp').waitFor();
  await expectSound(teacher.page);
  await open(teacher.page, 'adminMaterials');
  for (const code of ['WAY-01', 'A1-07']) await shown(teacher.page.locator('#oe-mat-list'), `lớp ${code}`);
  expect([...errors, ...teacher.errors]).toEqual([]);
});

test('of two learners with one name, each is known before anything is written about them', async () => {
  const cloud = await newCloud();
  for (const uid of ['hv-01', 'hv-02']) cloud.update(`users/${uid}`, { name: 'Nguyễn Minh Anh' });
  // The tail of the uid tells them apart: the last four characters of hv-01 give “…v-01”.
  const [first, second] = ['Nguyễn Minh Anh · mã …v-01', 'Nguyễn Minh Anh · mã …v-02'];
  const [{ page, errors }, office] = await Promise.all([
    cloud.signIn('demo-gv'),
    cloud.signIn('demo-admin', { at: 'adminClasses' }),
  ]);
  const dialog = dialogOf(page);
  await openClass(page, 'WAY-01');
  await page.locator('#oe-asg-grade-way-bieu-do').click();
  await dialog.getByRole('group', { name: first }).waitFor();
  const work = dialog.getByRole('group', { name: second });
  await work.getByLabel('Điểm').fill('7,5');
  await button(work, 'Lưu nháp').click();
  await shown(work, /7,5\/10/);
  // The typed comma becomes a decimal point, and the key shows that the second of the two was
  // marked.
  expect(cloud.get('grades/way-bieu-do_hv-02')).toMatchObject({ score: 7.5, status: 'draft' });
  await closeDialog(page);

  await page.locator('#oe-open-report').click();
  await page.locator('#oe-pr-student').selectOption({ label: second });
  await page.locator('#oe-pr-strengths').fill('Phát âm rõ.');
  await button(dialog, 'Lưu nháp').click();
  await shown(dialog, 'Đã lưu nháp');
  await closeDialog(page);
  await shown(page.locator('#oe-gv-reports'), `${second} · Nháp`);

  await openLesson(page, 15);
  await page.locator('#oe-gv-tab-attend').click();
  const roll = page.locator('.gv-roll-row');
  await roll.filter({ hasText: first }).waitFor();
  // Exactly these two carry a code; learners whose name is their own are shown without one.
  expect(await roll.filter({ hasText: 'mã …' }).count()).toBe(2);
  await button(page.getByRole('group', { name: `Điểm danh ${second}` }), 'Vắng').click();
  await expectSoundSheet(page);

  const panel = office.page.locator('#oe-class-panel');
  await chooseClass(office.page, 'WAY-01');
  // This first question is left unanswered and withdraws nobody. It is asked again from the
  // class's profile, and confirmed there.
  await button(panel, `Rút ${second}`).click();
  await shown(panel, `Rút ${second} khỏi lớp WAY-01?`);
  await button(panel, 'Hồ sơ lớp').click();
  await office.page.getByRole('tab', { name: 'Học viên' }).click();
  await button(office.page, `Rút ${second}`).click();
  await shown(office.page, `Rút ${second} ở lớp WAY-01?`);
  await button(office.page, 'Xác nhận rút').click();
  await shown(office.page, 'Đã rút khỏi lớp.');
  // Both are checked, since withdrawing the wrong one of the pair is the mistake that the equal
  // names invite.
  expect(['hv-01', 'hv-02'].map((uid) => cloud.get(`enrollments/WAY-01_${uid}`)?.status)).toEqual([
    'active',
    'withdrawn',
  ]);
  expect([...errors, ...office.errors]).toEqual([]);
});
