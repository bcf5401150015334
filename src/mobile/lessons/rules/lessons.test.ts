/*
 * Checks what a learner's or parent's screens derive from raw material records: grouped lessons,
 * detail rows, search matches, gaps, neighbours and a bookmark. The records come from `material`,
 * whose defaults pass the release rules, so a case overrides just the field it is about. One
 * shared `materials` list serves the group, row and bookmark tests, so a row added to it changes
 * the expected values in more than one place.
 */
import { describe, expect, test } from 'vitest';
import { memoryStorage } from '../../../../test/fixtures/memory-storage';
import type { PracticeSource } from '../../courses/tables';
import { createResumeStore, lessonAvailability, lessonNavigation, matchesQuery } from './finding';
import { detailRows, groups } from './groups';
import type { LessonMaterial } from './material';

/**
 * Only these two classes are known. The row of class B1 below must therefore appear nowhere,
 * though it is published and ready.
 */
const classes = [
  { id: 'KA', code: 'KA', programId: 'P01' },
  { id: 'A3', code: 'A3', programId: 'P06' },
];

/**
 * `more` is spread last so that it can override any default, even the storage path, which
 * otherwise equals the id and makes the row count as ready.
 */
function material(id: string, sessionNo: number | null, more: Partial<LessonMaterial> = {}): LessonMaterial {
  const file = { storagePath: id, fileName: `${id}.pdf`, contentType: 'application/pdf', fileSize: 10 };
  const open = { status: 'published', visibility: 'enrolled', kind: 'worksheet' } as const;
  return { id, title: id, classId: 'KA', programId: 'P01', sessionNo, ...file, ...open, ...more };
}

/**
 * The empty content type leaves only the file name to tell that this is audio, and the capital
 * extension needs a match that ignores case.
 */
const sound = (id: string, no: number) => material(id, no, { contentType: '', fileName: `${id}.MP3` });
const lessonsOf = (...numbers: number[]) =>
  groups(
    [],
    numbers.map((no) => material(`m${no}`, no)),
    classes,
  );

/**
 * In KA's lesson 5, "dogs" has no stored file and "birds" is a link, so both are listed but not
 * ready. The rows from "draft" to "staff" each break one rule of release or audience and must
 * vanish altogether.
 */
const materials = [
  material('report', 5, { kind: 'progressReport' }),
  material('cats', 5, { title: 'KA · Buổi 5 – Cats' }),
  material('cats again', 5, { title: 'Cats' }),
  material('dogs', 5, { storagePath: '' }),
  material('birds', 5, { sourceType: 'url' }),
  sound('song', 5),
  sound('chant', 10),
  material('rules', null),
  material('other class', 5, { classId: 'A3' }),
  material('not my class', 5, { classId: 'B1' }),
  material('draft', 5, { status: 'draft' }),
  material('withdrawn', 5, { published: false }),
  material('archived', 5, { archived: true }),
  material('key', 5, { kind: 'answerKey' }),
  material('plan', 5, { kind: 'lessonPlan' }),
  material('staff', 5, { visibility: 'teacher' }),
];

test('what is published for learners is told lesson by lesson', () => {
  const told = groups([], [null, ...materials], classes).map((group) => [
    `${group.className} ${group.title}`,
    group.contentLabel,
    group.materialSummary,
    group.count - group.readyCount,
  ]);
  // Classes go by name, not by their order in `classes`, and lesson 10 follows 5 as a number. In
  // lesson 5 the two "Cats" titles merge once the class and lesson prefix is gone, which leaves
  // Cats, dogs and birds: two named, one counted as other content.
  expect(told).toEqual([
    ['A3 Buổi 5', 'other class', '1 tài liệu', 0],
    ['KA Tài liệu chung', 'rules', '1 tài liệu', 0],
    ['KA Buổi 5', 'Cats · dogs · +1 nội dung khác', '4 tài liệu · 1 đoạn nghe', 2],
    ['KA Buổi 10', 'Luyện nghe', '1 đoạn nghe', 0],
    ['KA Báo cáo cá nhân', 'report', '1 tài liệu', 0],
  ]);
});

test.each([
  ['KA', '10', ['chant', 'rules']],
  ['KA', 'general', ['rules']],
  ['KA', 'personal', ['report']],
  ['', '5', ['cats', 'cats again', 'dogs', 'birds', 'song', 'rules', 'other class']],
  ['B1', '5', []],
  ['KA', '05', []],
])('the rows of class "%s", lesson %s', (classId, lesson, ids) => {
  // A numbered lesson brings the general material along, an empty class id means both known
  // classes, and "05" is no lesson number. Rows keep the order of the input.
  expect(detailRows(materials, classes, classId, lesson).map(({ id }) => id)).toEqual(ids);
});

describe('a practice lesson', () => {
  const source: PracticeSource = {
    sessionNo: 63,
    sourceSessionNo: 62,
    sourceId: 'book',
    size: 10,
    sha256: 'a',
    page: 14,
    label: 'you/we',
    note: '',
  };
  // Its source id and its size of 10 agree with `source`. The cases below change one condition at
  // a time, and a second row with the same source id leaves no single file to choose.
  const book = material('book', 62, { sourceId: 'book' });

  test.each([
    ['reuses the reviewed file', [book], true],
    ['stays beside a draft of its own', [book, material('own', 63, { status: 'draft' })], true],
    ['gives way to material of its own', [book, material('own', 63)], false],
    ['trusts neither of two copies', [book, { ...book, id: 'copy' }], false],
    ['needs the reviewed size', [{ ...book, fileSize: 11 }], false],
  ])('%s', (_, rows, stands) => {
    const summaries = groups([source], rows, classes).map((group) => group.materialSummary);
    expect(summaries.includes('Thực hành từ Buổi 62')).toBe(stands);
  });
});

test.each([
  ['12', '', '12', true],
  ['12', '', ' BUỔI   12 ', true],
  ['112', 'Unit 12', 'buoi12', false],
  ['general', '0', '0', false],
  ['3', 'Đồ vật  thường ngày', 'do vat thuong', true],
  ['3', 'Đồ vật', '', true],
])('lesson %s with "%s" for the query "%s": %s', (lesson, search, query, found) => {
  // A query that names a number must equal the lesson's number, so "buoi12" finds neither lesson
  // 112 nor the text "Unit 12". Other text matches without accents, case or repeated spaces.
  expect(matchesQuery(lesson, search, query)).toBe(found);
});

test('the missing lessons of a kindergarten class are told as ranges', () => {
  // Lesson 80 lies beyond the course's 72 lessons, so four of the five count as available and no
  // gap is told after 72.
  expect(lessonAvailability(lessonsOf(1, 2, 5, 72, 80), classes)).toMatchObject([
    {
      className: 'KA',
      available: 4,
      ranges: [
        { from: 3, to: 4 },
        { from: 6, to: 71 },
      ],
    },
  ]);
});

test('previous and next pass over lessons without material, and say so', () => {
  // The lessons are given out of order to show that neighbours go by number: from 2, the next is 5
  // and lessons 3 to 4 are skipped.
  const around = (lesson: string) => lessonNavigation(lessonsOf(5, 1, 2), 'KA', lesson);
  expect(around('2')).toMatchObject({
    previous: { lesson: '1' },
    next: { lesson: '5' },
    position: 2,
    count: 3,
    skipped: { from: 3, to: 4 },
  });
  expect(around('1')).toMatchObject({ previous: null, skipped: null });
  expect(around('5')).toMatchObject({ next: null, skipped: null });
  expect(around('3')).toBeNull();
});

test('each child has a bookmark, which goes when its lesson does', () => {
  const parent = { uid: 'p', role: 'ph' as const, active: true, selectedStudentUid: 'an' };
  // The store asks for the user through the callback, so the changes made to `parent` below take
  // effect at the next call.
  const store = createResumeStore(memoryStorage(), () => parent);
  const allowed = groups([], materials, classes);
  expect(store.save('KA', 'personal', allowed)).toBe(false);
  expect(store.save('KA', 5, allowed)).toBe(true);
  parent.selectedStudentUid = 'binh';
  expect(store.get(allowed)).toBeNull();
  parent.selectedStudentUid = 'an';
  expect(store.get(allowed)?.title).toBe('Buổi 5');
  parent.active = false;
  expect(store.get(allowed)).toBeNull();
  parent.active = true;
  // The order of the two calls matters: the first finds the lesson gone and drops the bookmark, so
  // the second is null even though the lesson is allowed again.
  expect([store.get([]), store.get(allowed)]).toEqual([null, null]);
});
