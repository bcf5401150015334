import { expect, test } from 'vitest';
import { editorsOf } from '../../../../test/fixtures/phone-editors';
import { create } from '../../../runtime/phone';
import { savingOf } from '../editor';
import { saveGrade } from './grading';
import { tally } from './roll-call';

test.each([
  ['demo-ph', 'submission', { id: 'a-letter' }, 'Màn nộp bài chỉ dành cho học viên.'],
  ['demo-hv-a', 'submission', { id: 'a-draft' }, 'Bài giao không còn tồn tại hoặc không được phép xem.'],
  ['demo-gv', 'attendance', { id: 'k-today' }, 'Không có quyền truy cập buổi học.'],
  ['demo-gv', 'journal', { id: 's-cancelled' }, 'Buổi đã nghỉ. Mở buổi học bù để ghi nhận.'],
  ['demo-gv', 'grading', { id: 'a-letter', studentUid: 'demo-hv-b' }, 'Bài nộp không còn tồn tại.'],
] as const)('%s cannot open %s %j', async (uid, screen, params, message) => {
  const { paint } = await editorsOf(uid);
  await expect(paint(screen, params)).rejects.toThrow(message);
});

test('the history has each version once, and a grade counts for its own version only', async () => {
  const { paint, core } = await editorsOf('demo-hv-a');
  const work = { assignmentId: 'a-letter', classId: 'WAY-01', studentUid: 'demo-hv-a' };
  core.write('submissionVersions', 'again', { ...work, version: 2, text: 'Bản lưu' });
  core.write('grades', 'a-letter_demo-hv-a', { ...work, version: 1, score: 6, status: 'published' });
  const { text } = await paint('submission', { id: 'a-letter' });
  expect(text).toContain('Chưa có kết quả công bố cho phiên bản này.');
  expect(text).toMatch(/2 lần nộp Phiên bản 2Mới nhấtDear Lan .* Phiên bản 1Dear/);
});

test.each([
  ['in time', 900, 1000, false],
  ['in time, and again afterwards', 1000, 3000, false],
  ['late', 3000, 4000, true],
  ['at an unknown time', undefined, undefined, true],
])('after the due date, work handed in %s', async (_, first, last, isOverdue) => {
  const { paint, core } = await editorsOf('demo-hv-a');
  core.write('assignments', 'a-letter', { dueAtMs: 2000 });
  core.write('submissionVersions', 'a-letter_demo-hv-a_v1', { submittedAtMs: first });
  core.write('submissions', 'a-letter_demo-hv-a', { submittedAtMs: last });
  expect((await paint('submission', { id: 'a-letter' })).text.includes('Quá hạn')).toBe(isOverdue);
});

test("a make-up's journal is its own, under the standard of the lesson that it replaces", async () => {
  const { paint, core } = await editorsOf('demo-gv');
  core.write('programs/P16/sessionStandards', 'four', {
    sessionNo: 4,
    content: { sb: 'Số đếm', note: '', hw: 'Trang 9' },
  });
  core.write('sessionLogs', 'WAY-01_4', { classId: 'WAY-01', sessionNo: 4, taught: 'Của buổi gốc' });
  const { text } = await paint('journal', { id: 'makeup1' });
  expect(text).toContain('Nội dung trên lớpSố đếmBài tập về nhàTrang 9');
  expect(text).not.toContain('Của buổi gốc');
});

test('a second day of one lesson number shows whose records there are, and takes none', async () => {
  const { paint, core } = await editorsOf('demo-gv');
  core.write('sessions', 's-next', { contentSessionNo: 1 });
  for (const screen of ['attendance', 'journal'] as const) {
    expect((await paint(screen, { id: 's-past' })).kinds).toEqual([screen]);
    const { kinds, text } = await paint(screen, { id: 's-next' });
    expect(kinds).toEqual([]);
    expect(text).toContain('buổi số 1 là của buổi ngày 15/09/2026.');
  }
});

test('a lesson that is still ahead says so above its form', async () => {
  const { paint, core } = await editorsOf('demo-gv');
  const ahead = 'Buổi này chưa diễn ra.';
  core.write('sessions', 's-next', { date: '2099-09-29' });
  expect((await paint('journal', { id: 's-next' })).text).toContain(ahead);
  core.write('sessions', 's-next', { date: '2020-09-29' });
  expect((await paint('journal', { id: 's-next' })).text).not.toContain(ahead);
});

test('a draft takes the published grade of an earlier version from the family only when that is confirmed', async () => {
  const { paint, core } = await editorsOf('demo-gv');
  const published = { assignmentId: 'a-letter', studentUid: 'demo-hv-a', score: 6, status: 'published' };
  const draft = { score: '8', publish: 'draft' };
  const saveOver = async (version: number, form: object) => {
    core.write('grades', 'a-letter_demo-hv-a', { ...published, version });
    const { save } = await paint('grading', { id: 'a-letter', studentUid: 'demo-hv-a' });
    return save('grading', { ...draft, ...form });
  };
  const asked = { message: expect.stringContaining('Thu điểm đã công bố?'), field: 'withdrawn' };
  await expect(saveOver(1, {})).rejects.toMatchObject(asked);
  expect(core.doc('grades', 'a-letter_demo-hv-a')).toMatchObject({ ...published, version: 1 });
  expect(await saveOver(1, { withdrawn: 'yes' })).toBe('Đã lưu điểm nháp.');
  expect(await saveOver(2, {})).toBe('Đã lưu điểm nháp.');
  expect(core.doc('grades', 'a-letter_demo-hv-a')).toMatchObject({ score: 8, status: 'draft' });
});

test('a status in another spelling is not yet marked', () => {
  expect(tally(['Có mặt', 'Đi muộn', 'Có phép', 'present', ''])).toEqual({
    marked: '3/5',
    present: '2',
    absent: '1',
  });
});

test('without a scale a score runs from 0 to 10', async () => {
  const { paint, core, provider } = await editorsOf('demo-gv');
  core.write('assignments', 'a-letter', { maxScore: undefined });
  expect((await paint('grading', { id: 'a-letter', studentUid: 'demo-hv-a' })).text).toContain('Điểm / 10');
  const grade = (score: string, version = 2) => {
    const data = new FormData();
    data.set('score', score);
    return saveGrade(
      savingOf(create(provider), { assignmentId: 'a-letter', studentUid: 'demo-hv-a', version }, data),
    );
  };
  for (const score of ['', '-1', '10.5'])
    await expect(grade(score)).rejects.toThrow('Điểm cần nằm trong khoảng 0–10.');
  await expect(grade('7', 1)).rejects.toThrow('Học viên đã nộp bản mới.');
  expect(await grade('7,5')).toBe('Đã lưu điểm nháp.');
});
