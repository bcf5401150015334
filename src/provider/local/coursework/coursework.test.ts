/*
 * Runs the offline coursework operations from the form to the store: attendance and logs,
 * assignments, grades, reports, materials and handed-in work. Each test builds its own centre,
 * calls an operation as one user, and checks the returned record, the store or the file bytes.
 * Refusals are checked by message or code, often together with a store that has not changed.
 * Several tests move the clock or sign somebody else in halfway, so the order of their steps
 * matters.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import {
  fixtureCore,
  fixtureNow,
  memoryEnvironment,
  signInFixture,
} from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import type { Unread } from '../../../common/record';
import { fields } from '../../../common/record';
import { courseworkOperations } from './coursework';

// The expected refusals and roundings come from these rule scripts; the assignment operations skip
// such checks when their rules are not loaded.
beforeAll(() => loadScripts('materials', 'assign-ops', 'progress-ops'));

/**
 * The environment and the core are returned along with the operations, so that a test can move the
 * clock, look at stored bytes or change the user. A teacher is signed in unless the test says
 * otherwise.
 */
function centre(uid = 'demo-gv') {
  const environment = memoryEnvironment();
  const core = fixtureCore(uid, environment);
  return { core, environment, data: courseworkOperations(core) };
}

const refused = (message: string, code = 'demo-only') => ({ code, message });
/**
 * The type is empty by default, so the content type of an upload has to be found from the file's
 * name.
 */
const file = (name: string, content = 'Bài làm', type = '') => new File([content], name, { type });
/**
 * One minute after the fixture's clock, enough to tell a kept date from a renewed one.
 */
const later = fixtureNow + 60_000;

describe('attendance and logs', () => {
  const mismatch = 'Buổi lịch không khớp nội dung hoặc đã nghỉ.';

  // The key is the class and the session number; only a make-up adds its session id, as in
  // WAY-01_4_mmakeup1. A regular session therefore shares the key of a record made without a
  // session. Attendance puts the learner's id behind it.
  test.each<[string, unknown, string, string]>([
    ['without a session', 1, '', 'WAY-01_1'],
    ['of a regular session', '3', 's-today', 'WAY-01_3'],
    ['of a make-up', 4, 'makeup1', 'WAY-01_4_mmakeup1'],
  ])('a record %s has its own key', async (_, no, sessionId, key) => {
    // The number may arrive as text: '3' gives the key WAY-01_3 and is stored as the number 3.
    const { data } = centre();
    const attendance = await unchecked(data).saveAttendance('WAY-01', no, 'demo-hv-a', {
      sessionId,
      status: 'Có mặt',
    });
    expect(attendance).toMatchObject({ id: `${key}_demo-hv-a`, sessionNo: Number(no), status: 'Có mặt' });
    expect(await unchecked(data).saveSessionLog('WAY-01', no, { sessionId, taught: 'Nghe' })).toMatchObject({
      id: key,
      classId: 'WAY-01',
      sessionNo: Number(no),
      taught: 'Nghe',
    });
  });

  // A session must belong to the class, carry the same number and not be cancelled. The number is
  // needed even without a session, and a session that no longer exists has a message of its own.
  test.each<[string, unknown, string, string]>([
    ['other content', 5, 's-today', mismatch],
    ['a cancelled session', 4, 's-cancelled', mismatch],
    ["another class's session", 1, 'k-today', mismatch],
    ['no session number', 'x', '', mismatch],
    ['a session that is gone', 1, 'gone', 'Buổi không còn tồn tại.'],
  ])('refuses %s', async (_, no, sessionId, message) => {
    const { core, data } = centre();
    const before = core.store.text();
    await expect(unchecked(data).saveAttendance('WAY-01', no, 'demo-hv-a', { sessionId })).rejects.toThrow(
      message,
    );
    await expect(unchecked(data).saveSessionLog('WAY-01', no, { sessionId })).rejects.toThrow(message);
    // Comparing the whole text of the store shows that neither call left anything, in whichever
    // collection.
    expect(core.store.text()).toBe(before);
  });

  // The second save sends no note, so 'ốm' has to come from the stored record. `atMs` stays at the
  // first save and `updatedAtMs` moves with the clock.
  test('the day of the first record stays, and learners who have left can still be corrected', async () => {
    const { environment, data } = centre();
    await data.saveAttendance('WAY-01', 3, 'hv-chi', { status: 'Vắng', note: 'ốm' });
    environment.clock = later;
    expect(await data.saveAttendance('WAY-01', 3, 'hv-chi', { status: 'Có phép' })).toEqual({
      id: 'WAY-01_3_hv-chi',
      classId: 'WAY-01',
      sessionNo: 3,
      studentUid: 'hv-chi',
      status: 'Có phép',
      note: 'ốm',
      atMs: fixtureNow,
      updatedAtMs: later,
    });
  });

  test('only for learners of the own class, by its teacher', async () => {
    const { core, data } = centre();
    const message = 'Học viên không thuộc lớp demo được phép.';
    const save = (classId: string, uid: string) => data.saveAttendance(classId, 1, uid, { status: 'Vắng' });
    // Three ways to miss: an account that is not a learner of the class, an empty id, and a class
    // of another teacher.
    await expect(save('WAY-01', 'demo-ph')).rejects.toMatchObject(refused(message));
    await expect(save('WAY-01', '')).rejects.toMatchObject(refused(message));
    await expect(save('KID-01', 'hv-chi')).rejects.toMatchObject(refused(message));
    // The learner is this parent's own child, but the role is refused all the same, and with a
    // different message.
    signInFixture(core, 'demo-ph');
    await expect(save('WAY-01', 'demo-hv-a')).rejects.toThrow(
      'Vai demo hiện tại không có quyền thao tác này.',
    );
  });
});

describe('assignments', () => {
  // The empty id makes `save` create one, and the numbers are text, as a form sends them.
  const form = { id: '', title: 'Nghe', classId: 'WAY-01', sessionNo: '4', maxScore: '10' };

  test('what the form sends as text is stored as the screens read it', async () => {
    const { data } = centre();
    // 18:00 at +07:00 is 11:00 UTC. Months count from 0 in `Date.UTC`, so 8 is September.
    const created = await data.saveAssignment({ ...form, dueAt: '2026-09-30T18:00:00+07:00' });
    expect(created).toMatchObject({
      id: expect.stringMatching(/^assignments-/),
      status: 'draft',
      byUid: 'demo-gv',
      sessionNo: 4,
      maxScore: 10,
      dueAtMs: Date.UTC(2026, 8, 30, 11),
    });
    const { id } = created;
    // This edit does not mention the due time, so the stored one must survive; the next one sends
    // it empty, which clears it to null.
    expect(await data.saveAssignment({ id, classId: 'WAY-01', title: 'Nói' })).toMatchObject({
      title: 'Nói',
      dueAtMs: Date.UTC(2026, 8, 30, 11),
    });
    expect(await unchecked(data).saveAssignment({ id, classId: 'WAY-01', dueAt: '' })).toMatchObject({
      dueAtMs: null,
    });
    // 'mai' does not parse as a date, and the save fails instead of storing NaN.
    await expect(data.saveAssignment({ ...form, dueAt: 'mai' })).rejects.toThrow('Hạn nộp không hợp lệ.');
  });

  test('what the rules refuse is not stored, here as in the cloud', async () => {
    const { data } = centre();
    await expect(data.saveAssignment({ ...form, title: ' ' })).rejects.toThrow('Nhập tiêu đề bài giao.');
    await expect(data.saveAssignment({ ...form, maxScore: '999' })).rejects.toThrow(
      'Thang điểm từ 1 đến 100.',
    );
    await expect(data.saveSessionLog('WAY-01', 20, { taught: ' ' })).rejects.toThrow('Ghi nội dung đã dạy.');
    // Lesson '0' means no lesson and is stored as null; 7.556 is rounded to 7.56.
    const bare = await data.saveAssignment({ ...form, sessionNo: '0', maxScore: '7.556' });
    expect(bare).toMatchObject({ sessionNo: null, maxScore: 7.56 });
    // Instructions may be missing from a draft and are demanded only when it is published.
    await expect(data.publishAssignment(bare.id, true)).rejects.toThrow(
      'Thêm hướng dẫn trước khi phát hành.',
    );
  });

  test('an assignment that shows keeps the day it was published', async () => {
    const { environment, data } = centre();
    // Gives the stored draft its instructions, without which the next step would be refused.
    await data.saveAssignment({ ...form, id: 'a-draft', instructions: 'Nghe hai lần.' });
    expect(await data.publishAssignment('a-draft', true)).toMatchObject({
      status: 'published',
      published: true,
      publishedAtMs: fixtureNow,
    });
    environment.clock = later;
    // The form has no status, so the stored 'published' is taken over, and with it the first date
    // of publication. Only `updatedAtMs` follows the clock.
    const saved = await data.saveAssignment({ id: 'a-draft', classId: 'WAY-01', title: 'Sửa' });
    expect(saved).toMatchObject({ status: 'published', publishedAtMs: fixtureNow, updatedAtMs: later });
    expect(await data.publishAssignment('a-draft', false)).toMatchObject({
      status: 'draft',
      published: false,
    });
  });

  test("another teacher's assignment stays as it is", async () => {
    const { core, data } = centre();
    core.write('assignments', 'a-kids', { classId: 'KID-01', status: 'draft' });
    const gone = 'Không có quyền nội dung demo hoặc nội dung không còn tồn tại.';
    // The form names the teacher's own class, so only the check on the stored record can refuse
    // this. The next call has no stored record and fails on the class.
    await expect(data.saveAssignment({ ...form, id: 'a-kids' })).rejects.toThrow(
      'Không có quyền nội dung demo.',
    );
    await expect(data.saveAssignment({ ...form, classId: 'KID-01' })).rejects.toThrow(
      'Không có quyền lớp demo.',
    );
    // A foreign assignment and a missing one give the same message, so the answer does not tell
    // whether the key exists.
    await expect(data.publishAssignment('a-kids', true)).rejects.toMatchObject(refused(gone));
    await expect(data.publishAssignment('a-gone', true)).rejects.toMatchObject(refused(gone));
  });
});

describe('grades', () => {
  // Version 2 is the one stored for this submission; the version check comes before the score
  // check, so the score cases need it as well.
  const grade = { assignmentId: 'a-letter', studentUid: 'demo-hv-a', version: 2, comment: 'Tốt' };

  test('a grade belongs to the version that was read, and is dated by its publication', async () => {
    const { environment, data } = centre();
    // The text '0' must become the number 0 and count as a real score.
    expect(await data.saveGrade({ ...grade, score: '0' }, false)).toMatchObject({
      id: 'a-letter_demo-hv-a',
      classId: 'WAY-01',
      score: 0,
      status: 'draft',
      published: false,
      byUid: 'demo-gv',
    });
    expect(await data.saveGrade({ ...grade, score: 8.5 }, true)).toMatchObject({
      score: 8.5,
      status: 'published',
      publishedAtMs: fixtureNow,
    });
    // Publishing another score for the same version keeps the first date, although the clock has
    // moved on.
    environment.clock = later;
    expect(await data.saveGrade({ ...grade, score: 9 }, true)).toMatchObject({ publishedAtMs: fixtureNow });

    await expect(data.saveGrade({ ...grade, version: 1, score: 9 })).rejects.toMatchObject(
      refused('Học viên đã nộp bản mới. Mở lại bài nộp trước khi chấm.', 'work-version-changed'),
    );
  });

  // Blank values and words are no number, -1 is below zero, and 10.5 is above the assignment's
  // highest score.
  test.each([undefined, null, '', ' ', 'chín', -1, 10.5])('refuses the score %j', async (score) => {
    const { data } = centre();
    await expect(unchecked(data).saveGrade({ ...grade, score })).rejects.toMatchObject(
      refused('Điểm phải nằm trong thang điểm của bài giao.'),
    );
  });
});

test('a class, a learner and a period have one report', async () => {
  const { core, data } = centre();
  // Without an id the key is built from class, learner and period, so saving twice reaches the
  // same record.
  const report = { classId: 'WAY-01', studentUid: 'demo-hv-a', periodKey: '2026-09', strengths: 'Đọc' };
  expect(await data.saveReport(report)).toMatchObject({ id: 'pr_WAY-01_demo-hv-a_2026-09', status: 'draft' });
  // Counted after the first save: the second must replace the report and not add one.
  const reports = core.store.entries('progressReports').length;
  expect(await data.saveReport({ ...report, strengths: 'Viết' }, true)).toMatchObject({
    strengths: 'Viết',
    status: 'published',
    published: true,
    publishedAtMs: fixtureNow,
  });
  expect(core.store.entries('progressReports')).toHaveLength(reports);

  const message = 'Không có quyền báo cáo của học viên/lớp demo.';
  // This learner has no active enrolment in the class, while the next call names a class that is
  // not the teacher's. Both get the same message.
  await expect(data.saveReport({ ...report, studentUid: 'hv-chi' })).rejects.toMatchObject(refused(message));
  await expect(data.saveReport({ ...report, classId: 'KID-01' })).rejects.toMatchObject(refused(message));
});

describe('materials', () => {
  const form = {
    id: '',
    kind: 'worksheet',
    title: 'Đáp án 4',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: '4',
  };

  // Where the form names no visibility, the kind decides it. The status 'published' in the form is
  // ignored: a new material starts as a draft.
  test.each([
    ['answerKey', 'teacher'],
    ['worksheet', 'enrolled'],
    ['progressReport', 'personal'],
  ])('a new %s is a draft for: %s', async (kind, visibility) => {
    const { core, data } = centre();
    const saved = await unchecked(data).saveMaterial({
      ...form,
      kind,
      studentUid: visibility === 'personal' ? 'demo-hv-a' : '',
      status: 'published',
    });
    expect(saved).toMatchObject({
      status: 'draft',
      published: false,
      visibility,
      sessionNo: 4,
      byUid: 'demo-gv',
    });
    // A draft is hidden from learners whatever its visibility, even a personal one about this very
    // learner.
    signInFixture(core, 'demo-hv-a');
    expect(core.scope('materials').map(({ id }) => id)).not.toContain(saved.id);
  });

  // The address is checked for an upload too, not only for an outside link. An edit that empties
  // the title is refused like a new material without one.
  test.each([
    [{ title: ' ' }, 'Nhập tên học liệu.'],
    [{ sourceType: 'url', url: 'javascript:alert(1)' }, 'URL ngoài phải bắt đầu bằng https://'],
    [{ sourceType: 'upload', url: 'javascript:alert(1)' }, 'URL ngoài phải bắt đầu bằng https://'],
    [{ id: 'm-greetings', title: '' }, 'Nhập tên học liệu.'],
  ])('%j is not stored', async (change, message) => {
    const { core, data } = centre();
    const before = core.store.entries('materials');
    await expect(unchecked(data).saveMaterial({ ...form, ...change })).rejects.toThrow(message);
    expect(core.store.entries('materials')).toEqual(before);
  });

  test('a published material comes back from the archive as a draft', async () => {
    const { core, data } = centre();
    // The stored fields are spread in, so the material keeps its published status while it lies in
    // the archive.
    core.write('materials', 'm-greetings', { ...core.doc('materials', 'm-greetings'), archived: true });
    // Taking it out of the archive does not show it again; it has to be published anew.
    expect(await data.archiveMaterial('m-greetings', false)).toMatchObject({
      archived: false,
      status: 'draft',
    });
    signInFixture(core, 'demo-hv-a');
    expect(core.scope('materials').map(({ id }) => id)).not.toContain('m-greetings');
  });

  test('an edit keeps what the form does not know', async () => {
    const { data } = centre();
    const id = 'm-greetings';
    await unchecked(data).saveMaterial({ id, sourceNote: 'Sách A', visibility: 'teacher' });
    // With `keepStaffMeta` the empty note does not erase the stored one. The visibility stays
    // 'teacher' as well, although a new worksheet would get 'enrolled'.
    const edited = await unchecked(data).saveMaterial({
      id,
      title: 'Chào',
      kind: 'worksheet',
      sourceNote: '',
      keepStaffMeta: true,
    });
    expect(edited).toMatchObject({
      title: 'Chào',
      status: 'published',
      visibility: 'teacher',
      sourceNote: 'Sách A',
    });
    expect(await data.getMaterialStaffMeta(id)).toEqual(edited);
    // Here only the kind changes, and the visibility follows it to 'teacher'.
    expect(await unchecked(data).saveMaterial({ id: 'm-draft', kind: 'answerKey' })).toMatchObject({
      visibility: 'teacher',
    });
    expect(await data.archiveMaterial(id, true)).toMatchObject({ archived: true });
    expect(await data.publishMaterial('m-draft', true)).toMatchObject({
      status: 'published',
      published: true,
    });
  });

  test('a form can not point at a file that lies on the device already', async () => {
    const { core, data } = centre();
    const path = 'certificates/cert-1/v1/chung-nhan.pdf';
    // The path points at a certificate's file. A new material drops it under both field names, and
    // an edit keeps the path that was stored before.
    const stolen = await unchecked(data).saveMaterial({ ...form, storagePath: path, filePath: path });
    expect([stolen.storagePath, fields(stolen).filePath]).toEqual([undefined, undefined]);
    const storagePath = core.store.get('materials', 'm-greetings')?.storagePath;
    expect(await unchecked(data).saveMaterial({ id: 'm-greetings', storagePath: path })).toMatchObject({
      storagePath,
    });
  });

  test("learners see the material without the staff's note on its source", async () => {
    // The note is first stored by a teacher and then read as a learner, because `scope` removes it
    // only for learners and parents.
    const { core, data } = centre();
    await unchecked(data).saveMaterial({ id: 'm-greetings', sourceNote: 'Sách A' });
    signInFixture(core, 'demo-hv-a');
    const [material] = core.scope('materials').filter(({ id }) => id === 'm-greetings');
    expect(material).toMatchObject({ id: 'm-greetings', status: 'published' });
    expect(material).not.toHaveProperty('sourceNote');
  });

  test('a file is kept on the device and makes the material a draft again', async () => {
    const { core, environment, data } = centre();
    const saved = await unchecked(data).saveMaterial(
      { ...form, id: 'm-greetings' },
      file('Bài 4.PDF', 'bytes'),
    );
    // The defaults keep this from throwing when no bytes were stored, so that the path check below
    // fails instead.
    const [path = '', bytes] = [...environment.bytes][0] ?? [];
    expect(path).toMatch(/^local-demo\/m-greetings\/file-/);
    expect(await bytes?.text()).toBe('bytes');
    // The file has no type of its own: the ending .PDF gives application/pdf, whatever its case.
    // The size is the five letters of 'bytes'.
    const described = {
      storagePath: path,
      contentType: 'application/pdf',
      fileName: 'Bài 4.PDF',
      fileSize: 5,
    };
    // The material was published before; a new file turns it back into a draft, so learners do not
    // get it unseen.
    expect(saved).toMatchObject({ ...described, id: 'm-greetings', status: 'draft', published: false });
    expect(core.store.get('demoFiles', path)).toMatchObject({
      local: true,
      mime: 'application/pdf',
      name: 'Bài 4.PDF',
      size: 5,
    });
    await expect(unchecked(data).saveMaterial(form, file('virus.exe'))).rejects.toMatchObject({
      code: 'demo-only',
    });
  });

  test('a file that comes too late, or that the device has no room to note, leaves nothing behind', async () => {
    const { core, environment, data } = centre();
    const before = core.store.entries('materials');
    // Left pending, so that the open files are dropped while the upload is still under way.
    const late = unchecked(data).saveMaterial(form, file('a.pdf'));
    core.dropOpenFiles();
    await expect(late).rejects.toMatchObject(refused('Quyền hoặc nội dung đã thay đổi — thử lại.', 'stale'));

    // Room for the bytes, but not for the records.
    environment.device.write = () => {
      throw new Error('QuotaExceededError');
    };
    // The bytes find room but the record cannot be written, so the bytes must be taken away again.
    // Otherwise a file would remain that no record points to.
    const unnoted = unchecked(data).saveMaterial(form, file('a.pdf'));
    await expect(unnoted).rejects.toMatchObject({ code: 'demo-storage-failed' });
    expect(core.store.entries('materials')).toEqual(before);
    // Covers both failures at once: no file records and no bytes are left from either.
    expect([core.store.entries('demoFiles'), environment.bytes.size]).toEqual([[], 0]);
  });

  test.each<[string, string, Unread, string]>([
    ['another class', 'demo-gv', { classId: 'KID-01' }, 'Không có quyền lớp demo.'],
    ['another programme', 'demo-gv', { programId: 'P04' }, 'Không có quyền chương trình demo.'],
    ["another teacher's material", 'demo-gv', { id: 'm-kids' }, 'Không có quyền nội dung demo.'],
    ['a learner', 'demo-hv-a', {}, 'Không có quyền.'],
  ])('refuses %s', async (_, uid, change, message) => {
    const { core, data } = centre(uid);
    // Puts another teacher's material in the store; the form that names it carries an own class,
    // so the stored record has to be what refuses it.
    core.write('materials', 'm-kids', { classId: 'KID-01' });
    await expect(unchecked(data).saveMaterial({ ...form, ...change })).rejects.toMatchObject(
      refused(message),
    );
    await expect(data.getMaterialStaffMeta('m-kids')).rejects.toThrow(
      'Không có quyền dữ liệu riêng giáo viên.',
    );
  });
});

describe('handing in work', () => {
  const work = { assignmentId: 'a-letter', classId: 'WAY-01', text: 'Dear Minh' };
  // A submission's key is the assignment and the learner, so each pair has one current record.
  const id = 'a-letter_demo-hv-b';

  test('the next version takes nothing over from the one before, which stays', async () => {
    const { core, environment, data } = centre('demo-hv-b');
    // The path in the payload must give way to the one made for the uploaded file.
    const first = await unchecked(data).submitWork(
      { ...work, storagePath: 'elsewhere' },
      file('thu.docx', 'abc'),
    );
    // Version and attempt are both part of the path, so a later hand-in does not write over an
    // earlier file.
    const path = `local-demo/submission/${id}-v1/${first.attemptId}`;
    const described = { storagePath: path, filePath: path, fileName: 'thu.docx', fileSize: 3 };
    expect(first).toMatchObject({ id, version: 1, submission: { ...described, status: 'submitted' } });
    expect(environment.bytes.has(path)).toBe(true);

    const second = await data.submitWork(work);
    // Compared with `toEqual`, so a file field carried over from version 1 would fail the test:
    // the second hand-in is text alone.
    const submission = {
      ...work,
      id,
      studentUid: 'demo-hv-b',
      byUid: 'demo-hv-b',
      version: 2,
      attemptId: second.attemptId,
      status: 'submitted',
      submittedAtMs: fixtureNow,
    };
    expect(second).toEqual({ id, version: 2, attemptId: second.attemptId, submission });
    expect(core.store.get('submissions', id)).toEqual({ ...submission, updatedAtMs: fixtureNow });
    // The first version is kept under its own key with its file fields, while `submissions` holds
    // the latest.
    expect(core.store.get('submissionVersions', `${id}_v1`)).toMatchObject({ ...described, version: 1 });
  });

  test('of two hand-ins under way, the first counts', async () => {
    const { core, data } = centre('demo-hv-b');
    // Both calls start before either has written. The first commit changes what the second relied
    // on, so the second fails as stale instead of becoming version 2.
    const [first, second] = await Promise.allSettled([data.submitWork(work), data.submitWork(work)]);
    expect(first).toMatchObject({ status: 'fulfilled', value: { version: 1 } });
    expect(second).toMatchObject({ status: 'rejected', reason: { code: 'stale' } });
    expect(core.store.get('submissions', id)).toMatchObject({ version: 1 });
  });

  const closed = 'Bài giao không tồn tại, chưa phát hành hoặc không thuộc lớp đã chọn.';
  // A draft and a wrong class share one message, and text of spaces alone counts as nothing handed
  // in.
  test.each<[string, string, Unread, string]>([
    ['nothing', 'demo-hv-b', { text: '  ' }, 'Nộp văn bản hoặc chọn tệp.'],
    ['a draft', 'demo-hv-b', { assignmentId: 'a-draft' }, closed],
    ['the wrong class', 'demo-hv-b', { classId: 'KID-01' }, closed],
    ['a teacher', 'demo-gv', {}, 'Chỉ học viên của lớp demo nộp bài.'],
  ])('refuses %s', async (_, uid, change, message) => {
    const { core, data } = centre(uid);
    const before = core.store.text();
    await expect(data.submitWork({ ...work, ...change })).rejects.toMatchObject(refused(message));
    expect(core.store.text()).toBe(before);
  });
});
