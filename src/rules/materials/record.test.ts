/*
 * Follows a material from form to store: the checks before saving and before publishing, the
 * record built from a form, its storage path and source id, and the filter over stored rows. The
 * tables start from small valid objects and spoil them one at a time, so the expected text also
 * shows which check answers first.
 */
import { expect, test } from 'vitest';
import { checkMeta, checkPublish, checkUrl } from './checks';
import { buildCreateData, filterRows, sourceIdOf, storagePath } from './record';

const programs = [{ id: 'P04' }];
/**
 * The least that passes the form check. It has no class, which is demanded only at publishing.
 */
const slide = { kind: 'slide', title: 'Unit 1', programId: 'P04' };
const report = { ...slide, kind: 'progressReport' };

// The 7 in the refusal comes from the length of KINDS, so adding a kind changes this text. The
// long description has 1000 letters and one leading blank, 1001 in all, because it is measured
// untrimmed.
test.each([
  ['a slide', slide, programs, null],
  ['no form', undefined, programs, 'Chọn một trong 7 nhóm học liệu.'],
  ['a blank title', { ...slide, title: '  ' }, programs, 'Nhập tên học liệu.'],
  [
    'a description over the limit only by a blank',
    { ...slide, description: ` ${'a'.repeat(1000)}` },
    programs,
    'Mô tả tối đa 1000 ký tự.',
  ],
  ['no programme list', slide, undefined, 'Khóa phải nằm trong danh mục 19 khóa.'],
  [
    'an unsafe link',
    { ...slide, sourceType: 'url', url: 'http://a.example' },
    programs,
    'URL ngoài phải bắt đầu bằng https://',
  ],
  [
    'a report of nobody',
    { ...report, classId: 'A1-01' },
    programs,
    'Báo cáo cá nhân cần chọn lớp và học viên. Mẫu thì đánh dấu đây là mẫu.',
  ],
  ['a template with a learner', { ...report, isTemplate: true, studentUid: 'hv1' }, programs, null],
  [
    'a slide of one learner',
    { ...slide, studentUid: 'hv1' },
    programs,
    'Chỉ progress report cá nhân mới gắn học viên.',
  ],
])('the form of %s', (_, form, known, refusal) => {
  expect(checkMeta(form, known)).toBe(refusal);
});

test('links are taken in any case, from their first character on', () => {
  expect(['HTTPS://a.example', 'xem https://a.example', ' '].map(checkUrl)).toEqual([
    null,
    'URL ngoài phải bắt đầu bằng https://',
    'Chưa nhập URL.',
  ]);
});

// The lesson plan lacks a class as well, yet the visibility refusal is expected because that check
// comes first. The class slide has everything its kind and source type ask for, storage path
// included.
test.each([
  [
    'a class slide',
    { kind: 'slide', visibility: 'enrolled', classId: 'A', sourceType: 'upload', storagePath: 'p' },
    null,
  ],
  ['nothing', null, 'Không có mục lục.'],
  [
    'a lesson plan open to learners, without class',
    { kind: 'lessonPlan', visibility: 'enrolled' },
    'Giáo án và đáp án chỉ dành giáo viên hoặc quản trị.',
  ],
  [
    'an answer key without class',
    { kind: 'answerKey', visibility: 'teacher' },
    'Giáo án và đáp án cần gắn lớp trước khi phát hành.',
  ],
  ['a slide without class', { kind: 'slide', visibility: 'enrolled' }, 'Phát hành cho học viên cần gắn lớp.'],
  [
    'a template that only one learner sees',
    { kind: 'progressReport', isTemplate: true, visibility: 'personal', classId: 'A' },
    'Mẫu báo cáo cần visibility teacher và gắn lớp trước khi phát hành.',
  ],
  [
    'a report without learner',
    { kind: 'progressReport', visibility: 'personal', classId: 'A' },
    'Báo cáo cá nhân cần visibility personal, lớp và studentUid trước khi phát hành.',
  ],
  [
    'a record without its file',
    { kind: 'slide', visibility: 'enrolled', classId: 'A', sourceType: 'upload' },
    'Chưa có tệp trên kho. Tải lại rồi phát hành.',
  ],
])('publishing %s', (_, record, refusal) => {
  expect(checkPublish(record)).toBe(refusal);
});

// The form carries a learner and a link on purpose: both must come out empty, since the result is
// a template with an uploaded file. The title is trimmed, the session '3' becomes a number, and
// the file name serves as source id.
test('a saved report template has no learner and no link', () => {
  const form = {
    ...report,
    title: ' Mẫu ',
    isTemplate: true,
    studentUid: 'hv1',
    sessionNo: '3',
    url: 'https://a.example',
  };
  // A new record starts as a draft without a storage path, so the publish check would refuse it
  // until class and file are there.
  expect(buildCreateData({ ...form, fileName: 'mau.pdf', fileSize: 12 }, 'gv1')).toEqual({
    kind: 'progressReport',
    title: 'Mẫu',
    description: '',
    programId: 'P04',
    classId: '',
    sessionNo: 3,
    status: 'draft',
    visibility: 'teacher',
    sourceType: 'upload',
    storagePath: '',
    url: '',
    fileName: 'mau.pdf',
    fileSize: 12,
    contentType: '',
    sourceId: 'mau.pdf',
    studentUid: '',
    isTemplate: true,
    templateLabel: 'Mẫu — chưa phải báo cáo học viên',
    byUid: 'gv1',
  });
  // Unreadable, empty and missing sessions must all end as null, not as 0 or NaN.
  expect(['abc', '', null].map((sessionNo) => buildCreateData({ sessionNo }, 'gv1').sessionNo)).toEqual([
    null,
    null,
    null,
  ]);
});

// The first folder tells the audience. A class goes before a programme, as the worksheet with both
// shows, and an answer key without class stays under draft. A report without class still gets its
// learner's folder, with _none in place of the class. The material id stands in each path, which
// keeps equal file names apart.
test.each([
  [{ kind: 'answerKey' }, 'draft/m1/b.pdf'],
  [{ kind: 'answerKey', classId: 'A' }, 'answers/A/m1/b.pdf'],
  [{ kind: 'lessonPlan', classId: 'A' }, 'staff/A/m1/b.pdf'],
  [{ kind: 'progressReport', classId: 'A', isTemplate: true }, 'staff/A/m1/b.pdf'],
  [{ kind: 'progressReport', studentUid: 'hv1' }, 'personal/_none/hv1/m1/b.pdf'],
  [{ kind: 'worksheet', classId: 'A', programId: 'P04' }, 'enrolled/A/m1/b.pdf'],
  [{ kind: 'worksheet', programId: 'P04' }, 'programs/P04/m1/b.pdf'],
  [{ kind: 'worksheet' }, 'draft/m1/b.pdf'],
])('%j is stored at %s', (meta, path) => {
  expect(storagePath({ id: 'm1', ...meta }, 'b.pdf')).toBe(path);
});

// An id beginning with google_ is taken out of the words around it. From a note with a path only
// the last part is kept, whichever slash divides it. A blank source id gives an empty result even
// though a file name is there.
test.each([
  [{ sourceId: 'xem google_Ab-12345_9 (2)', fileName: 'a.pdf' }, 'google_Ab-12345_9'],
  [{ sourceNote: 'D:\\kho\\Unit 1/bai.pdf' }, 'bai.pdf'],
  [{ sourceNote: 'Trang 1/2\nXem a/b' }, '2\nXem a/b'],
  [{ sourceNote: 'Trang 1\nXem a/b' }, 'b'],
  [{ sourceId: '  ', fileName: 'a.pdf' }, ''],
])('the source id of %j', (form, id) => {
  expect(sourceIdOf(form)).toBe(id);
});

test('the store filter', () => {
  // The rows differ in class, programme and relation, so each filter below has something to leave
  // out.
  const rows = [
    { id: 'a', kind: 'answerKey', title: 'Đáp án', classId: 'A1-01' },
    { id: 'b', kind: 'syllabus', title: 'Đề cương', programId: 'P04', relation: 'direct' },
    { id: 'c', kind: 'slide', title: 'Unit 1', programId: 'P04', classId: '' },
  ];
  // The filter type is read from the function's own signature, so the cases follow it when it
  // changes.
  const found = (filter?: Parameters<typeof filterRows>[1]) => filterRows(rows, filter).map(({ id }) => id);
  expect(found()).toEqual(['a', 'b', 'c']);
  // The term is trimmed, compared without regard to case and also matched against the kind: the
  // title of this row doesn't contain it.
  expect(found({ term: ' ANSWERKEY ' })).toEqual(['a']);
  // Accents count: the unaccented term doesn't find 'Đề cương'.
  expect(found({ term: 'de cuong' })).toEqual([]);
  // Both rows name P04 and have no class, one by a missing field and one by an empty text.
  expect(found({ bind: 'program', programId: 'P04' })).toEqual(['b', 'c']);
  expect(found({ relation: 'direct' })).toEqual(['b']);
});
