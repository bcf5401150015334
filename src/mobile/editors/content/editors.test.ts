/*
 * Drives the content forms as a user would: sign in as a demo account, paint a screen, save one of
 * its forms with some entries changed, then look at what was stored. Entries left out keep the
 * values the form was painted with, so a save without entries is an untouched form. Rows are
 * seeded straight into the store with `core.write`, which lets a test set up states that the forms
 * would not produce. Each test asks for its own editors, and many paint again before a second save
 * so that the form starts from what is stored now.
 */
import { createHash } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { editorsOf } from '../../../../test/fixtures/phone-editors';

/**
 * The content is not empty by default; the case of an unfilled file field passes an empty name and
 * content itself.
 */
const file = (name: string, content = 'Hello', type = 'text/plain') => new File([content], name, { type });

describe('a material', () => {
  test('is refused until it has a name, a lesson of its class and a file', async () => {
    const { paint } = await editorsOf('demo-gv');
    const { save } = await paint('materialEdit', { classId: 'WAY-01' });
    // A complete set of entries, so that each case below fails for its one override. The lesson is
    // missing because the form for a new material starts at lesson 1.
    const whole = { title: 'Phiếu', file: file('phieu.txt') };
    // Lesson 1.5 is refused as not whole, while an emptied lesson reads as null and is refused
    // because this material is new. A browser sends an unfilled file field as an empty file
    // without a name, so that must count as no file. WAY-01 has 36 lessons, hence 37 is the first
    // number past its end.
    for (const [entries, message] of [
      [{ title: ' ' }, 'Nhập tên và chọn lớp học.'],
      [{ sessionNo: '1.5' }, 'Số buổi phải là số nguyên dương.'],
      [{ sessionNo: '' }, 'Chọn buổi nội dung trước khi tải tệp.'],
      [{ file: file('', '') }, 'Chọn tệp học liệu để tải lên Cloud.'],
      [{ file: file('chay.exe') }, 'Định dạng .exe chưa nhận.'],
      [{ classId: 'KID-01' }, 'Không có quyền sửa học liệu của lớp đã chọn.'],
      [{ sessionNo: '37' }, 'Lớp này có 36 buổi nội dung. Chọn số buổi trong chương trình.'],
    ] as const) {
      await expect(save('materialEdit', { ...whole, ...entries })).rejects.toThrow(message);
    }
    // A stored link has no file to keep, so saving it unchanged asks for an upload, unlike the
    // material of the next test.
    const link = await paint('materialEdit', { id: 'm-link' });
    await expect(link.save('materialEdit')).rejects.toThrow('Chọn tệp học liệu để tải lên Cloud.');
  });

  test('returns to a draft with its file at every edit, and is published again', async () => {
    const { paint, core } = await editorsOf('demo-gv');
    // A function and not a value, because the row is read again after every save.
    const stored = () => core.doc('materials', 'm-greetings');
    const save = async (kind: 'materialEdit' | 'materialState', entries: Record<string, string>) =>
      (await paint('materialEdit', { id: 'm-greetings' })).save(kind, entries);
    // An answer key is for staff, so the audience becomes teacher although the form asked for
    // enrolled. No file is sent, and the stored path has to survive.
    await save('materialEdit', { kind: 'answerKey', visibility: 'enrolled' });
    expect(stored()).toMatchObject({
      status: 'draft',
      visibility: 'teacher',
      storagePath: 'materials/m-greetings',
    });
    // Archiving is a flag beside the status, not a status: the row stays a draft and gains
    // `archived`.
    await save('materialState', { action: 'archived' });
    expect(stored()).toMatchObject({ status: 'draft', archived: true });
    // Publishing from the archive takes two writes, out of the archive and then published; both
    // fields are checked to show that neither was lost.
    await save('materialState', { action: 'published' });
    expect(stored()).toMatchObject({ status: 'published', archived: false });
  });

  test('gets the digest of a new file, and keeps that of a kept one', async () => {
    const { paint, core } = await editorsOf('demo-gv');
    // A made-up digest with the 64 characters of SHA-256 in hex. If a save without a file worked
    // out or cleared the digest, this value would be gone.
    core.write('materials', 'm-greetings', { sha256: 'a'.repeat(64) });
    const save = async (...entries: Parameters<Awaited<ReturnType<typeof paint>>['save']>) =>
      (await paint('materialEdit', { id: 'm-greetings' })).save(...entries);
    await save('materialEdit');
    expect(core.doc('materials', 'm-greetings')?.sha256).toBe('a'.repeat(64));
    // The expected digest is taken from the same text in UTF-8, which is also how `File` encodes a
    // string.
    await save('materialEdit', { file: file('moi.txt', 'Mới') });
    expect(core.doc('materials', 'm-greetings')?.sha256).toBe(
      createHash('sha256').update('Mới').digest('hex'),
    );
  });

  // The second column is what is seeded and the third what must remain after only the title is
  // edited. Without a lesson, the null must not turn into the default 1; without a class, the
  // material belongs to a whole course and must keep its programme and lesson 3.
  test.each([
    ['no lesson', { sessionNo: null }, { classId: 'WAY-01', sessionNo: null }],
    ['no class', { classId: '' }, { classId: '', programId: 'P16', sessionNo: 3 }],
  ])('of %s in particular keeps its place', async (_, place, kept) => {
    const { paint, core } = await editorsOf('demo-admin');
    // `place` is spread last so that its null replaces lesson 3 in the first case.
    core.write('materials', 'm-greetings', { programId: 'P16', sessionNo: 3, ...place });
    await (await paint('materialEdit', { id: 'm-greetings' })).save('materialEdit', { title: 'Tên mới' });
    expect(core.doc('materials', 'm-greetings')).toMatchObject({ title: 'Tên mới', ...kept });
  });

  test('for one learner stays theirs', async () => {
    const { paint, core } = await editorsOf('demo-admin');
    const personal = { visibility: 'personal', studentUid: 'demo-hv-a' };
    core.write('materials', 'm-greetings', personal);
    const { save } = await paint('materialEdit', { id: 'm-greetings' });
    // The new class is refused even for an administrator, since the file was meant for a learner
    // of the old one.
    await expect(save('materialEdit', { classId: 'KID-01' })).rejects.toThrow(
      'Không đổi lớp của tài liệu cá nhân.',
    );
    // The wider audience is not refused but ignored: the save succeeds and the row stays personal,
    // with its learner.
    await save('materialEdit', { visibility: 'enrolled' });
    expect(core.doc('materials', 'm-greetings')).toMatchObject(personal);
  });
});

test('a substitute is offered only their own classes for homework and reports', async () => {
  const { paint, core } = await editorsOf('demo-gv');
  // Taking over one session gives the teacher that session's class for the session only. Such
  // classes are filtered out before a screen is painted, so KID-01 must not appear.
  core.write('sessions', 'k-today', { staffUid: 'demo-gv' });
  for (const screen of ['assignmentEdit', 'reportEdit'] as const) {
    const { text } = await paint(screen);
    expect(text).toContain('WAY-01');
    expect(text).not.toContain('KID-01');
  }
  // With WAY-01 taken away, only the substitute's class is left, and the form refuses to open
  // instead of showing an empty choice.
  core.write('classes', 'WAY-01', { staffUids: [] });
  await expect(paint('assignmentEdit')).rejects.toThrow('Chưa có lớp để giao bài.');
});

test('new homework is a draft until it is published, and no lesson has half a number', async () => {
  const { paint, data } = await editorsOf('demo-gv');
  // Found by title, because the id is given on saving and the test does not know it.
  const stored = async () => (await data.listAssignments({})).find(({ title }) => title === 'Thư');
  const { save } = await paint('assignmentEdit', { classId: 'WAY-01' });
  const entries = { title: 'Thư', instructions: '80 từ' };
  await expect(save('assignmentEdit', { ...entries, sessionNo: '1.5' })).rejects.toThrow(
    'Số buổi phải là số nguyên dương.',
  );
  await save('assignmentEdit', entries);
  // The empty object lets a missing assignment fail at the status check below, not with a type
  // error here.
  const { id, status } = (await stored()) ?? {};
  expect(status).toBe('draft');
  // Publishing is a separate form, painted for the stored assignment, so the screen is opened
  // again with its id.
  await (await paint('assignmentEdit', { id })).save('assignmentState', { publish: 'published' });
  expect((await stored())?.status).toBe('published');
});

test('an assignment keeps its due time until the field is emptied', async () => {
  const { paint, core } = await editorsOf('demo-gv');
  const due = () => core.doc('assignments', 'a-letter')?.dueAtMs;
  const before = due();
  const { save } = await paint('assignmentEdit', { id: 'a-letter' });
  // The seeded assignment has no instructions, so even an untouched form is refused. `edit`
  // supplies them, leaving each later call to test one field.
  await expect(save('assignmentEdit')).rejects.toThrow('Nhập tên bài, yêu cầu và chọn lớp.');
  const edit = (entries = {}) => save('assignmentEdit', { instructions: '80 từ', ...entries });
  await expect(edit({ maxScore: '' })).rejects.toThrow('Thang điểm phải lớn hơn 0.');
  await expect(edit({ dueAt: 'mai' })).rejects.toThrow('Hạn nộp không hợp lệ.');
  // The due field is sent as it was painted. The stored milliseconds must come back exactly, not
  // shifted by the trip through text.
  await edit();
  expect(due()).toBe(before);
  // An emptied field is a decision to have no due time, which is stored as null and not as the old
  // value or 0.
  await edit({ dueAt: '' });
  expect(due()).toBeNull();
});

describe('a report', () => {
  test('corrected to its right learner is not overwritten by that of the first', async () => {
    const { paint, core } = await editorsOf('demo-gv');
    // With an id it corrects that report; without one it writes a new report for the class.
    const write = (studentUid: string, strengths: string, id?: string) =>
      paint('reportEdit', id ? { id } : { classId: 'WAY-01' }).then(({ save }) =>
        save('reportEdit', { studentUid, periodKey: '2027-01', strengths }),
      );
    await write('demo-hv-a', 'Bình đọc trôi chảy');
    // The id is needed because the report keeps the one it was created with, even after its
    // learner is corrected.
    const [moved] = core.rows('progressReports', (row) => row.periodKey === '2027-01');
    await write('demo-hv-b', 'Bình đọc trôi chảy', moved?.id);
    // The first learner's usual id is already taken by the corrected report. Writing there would
    // replace Bình's text with An's, so both rows must exist afterwards.
    await write('demo-hv-a', 'An nghe tốt');
    const reports = core.rows('progressReports', (row) => row.periodKey === '2027-01');
    // Sorted, so that the check does not depend on the order of the rows.
    expect(reports.map((row) => [row.studentUid, row.strengths]).sort()).toEqual([
      ['demo-hv-a', 'An nghe tốt'],
      ['demo-hv-b', 'Bình đọc trôi chảy'],
    ]);
    // The clash is found by learner and period, not by id: this learner's report sits under an id
    // made for the other.
    await expect(write('demo-hv-b', 'Lần nữa')).rejects.toThrow('Kỳ này đã có báo cáo.');
  });

  const learner = { classId: 'WAY-01', studentUid: 'demo-hv-b' };
  // The id that a first report gets: class, learner and period. It stays when the period is
  // changed later.
  const id = 'WAY-01_demo-hv-b_2027-01';

  test('that was moved to another period is not overwritten, and no period has two', async () => {
    const { paint, core } = await editorsOf('demo-gv');
    const write = async (strengths: string) =>
      (await paint('reportEdit', learner)).save('reportEdit', { periodKey: '2027-01', strengths });
    const move = async (periodKey: string) =>
      (await paint('reportEdit', { id })).save('reportEdit', { periodKey });
    await write('Đầu');
    await expect(write('Trùng')).rejects.toThrow('Kỳ này đã có báo cáo.');
    // Saving a report under the period it already has must not count as a clash with itself.
    await move('2027-01');
    await move('2027-02');
    // January is free again, but its id still belongs to the report now in February. The new
    // report therefore takes the same id with `_2`.
    await write('Sau');
    expect(core.doc('progressReports', id)).toMatchObject({ periodKey: '2027-02', strengths: 'Đầu' });
    expect(core.doc('progressReports', `${id}_2`)).toMatchObject({ periodKey: '2027-01', strengths: 'Sau' });
    // The first report cannot go back, since `_2` now holds January.
    await expect(move('2027-01')).rejects.toThrow('Kỳ này đã có báo cáo.');
  });

  test('of a learner who has left stays theirs', async () => {
    const { paint, core } = await editorsOf('demo-gv');
    const report = { classId: 'WAY-01', studentUid: 'hv-chi', periodKey: '2027-01', strengths: 'Chăm' };
    core.write('progressReports', 'left', report);
    const { save } = await paint('reportEdit', { id: 'left' });
    // The save is refused outright. Falling back to a learner who is still in the class would hand
    // the report to the wrong person.
    await expect(save('reportEdit')).rejects.toThrow('Không có quyền báo cáo');
    expect(core.doc('progressReports', 'left')).toMatchObject(report);
  });

  test('of a class without a programme is listed as such', async () => {
    const { paint, core } = await editorsOf('demo-admin');
    core.write('classes', 'WAY-01', { programId: '' });
    core.write('progressReports', id, { ...learner, periodKey: '2027-01' });
    // The painted text joins neighbouring elements without a space, as in `BìnhChưa`. A report
    // without a status reads as not published.
    expect((await paint('reports')).text).toMatch(/Trần BìnhChưa phát hành \w*Chưa gắn khóa · WAY-01/);
  });
});

test("a parent's profile follows the children of approved links; one's own account is not changed", async () => {
  const { paint, core } = await editorsOf('demo-admin');
  core.write('familyLinks', 'demo-ph_demo-hv-b', { status: 'pending' });
  // Taken before the session was called off.
  const calledOff = { classId: 'WAY-01', sessionNo: 4, sessionId: 's-cancelled' };
  // An absence in a cancelled session. If it counted, the history would read 1/2 and not the 1/1
  // expected below.
  core.write('attendance', 'off', { ...calledOff, studentUid: 'demo-hv-a', status: 'Vắng' });
  // Cut at the heading of the history, so that a name can be present in one half and absent from
  // the other.
  const [family, history] = (await paint('personEdit', { uid: 'demo-ph' })).text.split(
    'Lớp học & lịch sử học tập',
  );
  // A pending link is listed with its state, yet opens nothing of that child's history.
  expect(family).toContain('Trần BìnhHọc viên · Chờ duyệt');
  expect(history).toMatch(/Trần AnWAY-01 1\/1 buổi có đi học/);
  expect(history).not.toContain('Trần Bình');
  const { save } = await paint('personEdit', { uid: 'demo-admin' });
  await expect(save('personEdit')).rejects.toThrow('Không đổi hồ sơ/quyền tài khoản đang dùng.');
});

test('the change log puts ids and codes into words', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // 450 minutes are 7 × 60 + 30, shown as 07:30. `gone` matches no account. `constructor` exists
  // on every plain object, so a careless lookup of its label would find a function instead of the
  // words for an unknown field.
  const before = { startMin: 450, staffUid: 'gone', published: false, constructor: 'x' };
  const after = { classId: 'OLD-01', sessionNo: 3, status: 'cancelled', staffUid: 'demo-gv', title: 'Lưu' };
  // `Date.UTC` counts months from 0, so 11 is December, and 09:20:05 UTC is 16:20:05 in Vietnam.
  // `slot` has no label of its own and falls under other information.
  core.write('audit', 'one', {
    action: 'update',
    entity: 'sessions',
    changedFields: ['status', 'slot'],
    before,
    after,
    atMs: Date.UTC(2026, 11, 26, 9, 20, 5),
  });
  // The barest entry: no time, no person and nothing to name the session by.
  core.write('audit', 'two', { action: 'delete', entity: 'sessions', before: {} });
  const { text, translatable } = await paint('audit');
  for (const words of [
    'Lớp OLD-01 · Buổi 3',
    '16:20:05 26/12/2026 (giờ Việt Nam) · Chưa ghi người thực hiện',
    'Trường đã sửa: Trạng thái, Thông tin khác',
    'Bắt đầu: 07:30Giáo viên: Giáo viên không còn trong danh sáchPhát hành: KhôngThông tin khác: x',
    'Trạng thái: Đã nghỉGiáo viên: Lê Thu GiangTên: Lưu',
    'Buổi học không còn thông tin Chưa ghi thời gian',
  ]) {
    expect(text).toContain(words);
  }
  // The title is somebody's own text, so the line that holds it must not be offered for
  // translation.
  expect(translatable).not.toContain('Tên: Lưu');
});

describe('a certificate', () => {
  // The forms are compared in order and in full. A certificate without a status can only be
  // revoked, and a revoked one offers nothing.
  test.each([
    ['draft', ['certificateSave', 'certificateFile', 'certificatePublish']],
    ['published', ['certificateSave', 'certificateFile', 'certificateRevoke']],
    [undefined, ['certificateRevoke']],
    ['revoked', []],
  ])('in the state %s offers %j', async (status, kinds) => {
    const { paint, core } = await editorsOf('demo-admin');
    // The status is left out altogether when undefined, as in a row that never had one.
    core.write('certificates', 'one', {
      classId: 'WAY-01',
      studentUid: 'demo-hv-a',
      ...(status && { status }),
    });
    expect((await paint('certificateEdit', { id: 'one' })).kinds).toEqual(kinds);
  });

  test('keeps a kind of its own, counts its files and tells its history in Vietnam time', async () => {
    const { paint, core } = await editorsOf('demo-admin');
    // The kind is not one of the usual choices, so an untouched save shows whether the form holds
    // on to it.
    const stored = { title: 'Giải', kind: 'Giải hùng biện', status: 'draft', issuedAtMs: 0, fileVersion: 2 };
    core.write('certificates', 'one', { classId: 'WAY-01', studentUid: 'demo-hv-a', ...stored });
    // An unknown action and a time that is no date must still give a readable line.
    core.write('certificates', 'one/private/meta', { history: [{ action: 'other', at: 'hôm qua' }] });
    const { save } = await paint('certificateEdit', { id: 'one' });
    await expect(save('certificateSave', { title: '' })).rejects.toThrow('Nhập tên chứng nhận.');
    await expect(save('certificateFile')).rejects.toThrow('Chỉ nhận PDF hoặc ảnh');
    await save('certificateSave');
    // The count goes from 2 to 3 for the new file; the plain save just before must not add to it.
    await save('certificateFile', { file: file('giai.pdf', '%PDF', 'application/pdf') });
    expect(core.doc('certificates', 'one')).toMatchObject({ kind: 'Giải hùng biện', fileVersion: 3 });
    const { text } = await paint('certificateEdit', { id: 'one' });
    expect(text).toContain('Thay đổi chứng nhận · Chưa rõ thời điểm');
    // The time is written out here, so the fixture's clock has to stand still.
    expect(text).toContain('Thay tệp · bản tệp v3 · 22/09/2026 10:00 (giờ Việt Nam)');
  });

  test('of the other child is not shown to a parent', async () => {
    const { paint, core } = await editorsOf('demo-ph');
    for (const studentUid of ['demo-hv-a', 'demo-hv-b']) {
      core.write('certificates', studentUid, { classId: 'WAY-01', studentUid, title: `Của ${studentUid}` });
    }
    const { text } = await paint('certificates');
    expect(text).toContain('Của demo-hv-a');
    // Besides the other child's certificate, the management heading and the filter by state must
    // be missing for a parent.
    expect(text).not.toMatch(/Của demo-hv-b|Quản lý chứng nhận|Tất cả trạng thái/);
  });
});

test("the portal's website item opens with its words, and an edit reaches them", async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // This item keeps its words under `data`, with `q` as the title and `a` as the body. The edit
  // must land in `q` and leave `tag`, which the form does not ask for, as it was.
  core.write('siteContent', 'faq__x', {
    type: 'faq',
    status: 'draft',
    data: { q: 'Hỏi', a: 'Đáp', tag: 'x' },
  });
  await (await paint('content', { id: 'faq__x' })).save('siteContent', { title: 'Hỏi lại' });
  expect(core.doc('siteContent', 'faq__x')).toMatchObject({
    kind: 'faq',
    data: { q: 'Hỏi lại', a: 'Đáp', tag: 'x' },
  });
});

test("the portal's item that has no body is published without one", async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // There is no body here, and publishing must neither demand one nor add words to the data.
  const data = { title: 'Trợ giảng', loc: 'Cầu Giấy' };
  core.write('siteContent', 'job__x', { type: 'job', status: 'archived', data });
  await (await paint('content', { id: 'job__x' })).save('siteContent', { publish: 'published' });
  expect(core.doc('siteContent', 'job__x')).toMatchObject({ type: 'job', status: 'published', data });
});

test("the change log names the portal's actions, and shows one that nobody knows as it is", async () => {
  const { paint, core } = await editorsOf('demo-admin');
  core.write('audit', 'one', { action: 'transferStudent', targetId: 'WAY-01', atMs: 1 });
  core.write('audit', 'two', { action: 'somethingNew', atMs: 2 });
  const { text } = await paint('audit');
  // A known action is shown in words, an unknown one by its raw name, so that no entry is hidden.
  expect(text).toMatch(/Chuyển lớp\s*Thay đổi\s*WAY-01/);
  expect(text).not.toContain('transferStudent');
  expect(text).toContain('somethingNew');
});

test('a website item of another kind keeps it', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  core.write('siteContent', 'one', { title: 'Hỏi', kind: 'faq', body: 'Đáp', status: 'archived' });
  // Only the title is sent, so neither the kind nor the archived status may fall back to a
  // default.
  await (await paint('content', { id: 'one' })).save('siteContent', { title: 'Hỏi lại' });
  expect(core.doc('siteContent', 'one')).toMatchObject({ title: 'Hỏi lại', kind: 'faq', status: 'archived' });
});

test.each([
  ['classEdit', { id: 'WAY-01' }],
  ['enrollment', { id: 'WAY-01' }],
  ['family', {}],
  ['attendance', { id: 's-past' }],
  ['grading', { id: 'a-letter', studentUid: 'demo-hv-a' }],
  ['reports', {}],
  ['roster', { classId: 'WAY-01' }],
  ['student', { classId: 'WAY-01', uid: 'demo-hv-a' }],
  ['personEdit', { uid: 'demo-ph' }],
  ['certificateEdit', {}],
] as const)(
  '%s shows names as they were written: not as markup, and never translated',
  async (screen, params) => {
    const { paint, core } = await editorsOf('demo-admin');
    // Each part catches a different slip: unescaped, the tag would vanish from the text; the quote
    // could end an attribute; `$&` is expanded by `String.replace`; and `Vắng` is also an
    // attendance status, which a translator would replace.
    const name = '<i>"Vắng $&';
    for (const uid of ['demo-hv-a', 'demo-gv']) core.write('users', uid, { name });
    // Gives the report library a row in which the learner's name can appear.
    core.write('progressReports', 'one', { classId: 'WAY-01', studentUid: 'demo-hv-a' });
    const { text, translatable } = await paint(screen, params);
    expect(text).toContain(name);
    expect(translatable).not.toContain(name);
  },
);
