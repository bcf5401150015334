/*
 * Drives the three page collectors with a scripted server and pins their common promise: a list
 * comes back whole or the call fails. The cases cover order and duplicates, faulty pages,
 * repeating cursors and a user who changes during a read. The last tests check how an assignment
 * row is reduced and how an error becomes the text shown.
 */
import { expect, test } from 'vitest';
import { assignmentListError } from './assignment-list';
import { collectLearnerAssignmentPages, collectLearnerMaterialPages, collectProgramPages } from './pages';

/** Serves the pages one after the other and notes the cursors that it was asked with. */
function server(...pages: unknown[]) {
  const cursors: unknown[] = [];
  return {
    cursors,
    fetchPage: async (cursor: unknown) => {
      cursors.push(cursor);
      // The cursor is noted first, so the first call answers with page 0. A call beyond the last
      // page gets undefined.
      return pages[cursors.length - 1];
    },
  };
}

test('learner materials come whole, each once, by session and title', async () => {
  // The middle page is empty yet has a cursor: the reading must go on, since only a missing or
  // empty cursor ends this list.
  const { cursors, fetchPage } = server(
    { rows: [{ ref: 'late' }, { ref: 'b', title: 'Đọc', sessionNos: [2] }], cursor: 'c1' },
    { rows: [], cursor: 'c2' },
    {
      classId: 'A',
      rows: [
        { ref: 'a', title: 'Dạo đầu', sessionNos: [2] },
        { ref: 'b', title: 'again', sessionNos: [1] },
        { title: 'without ref' },
      ],
      cursor: '',
    },
  );
  const rows = await collectLearnerMaterialPages(fetchPage, () => true, 'A');
  // The first 'b' wins, so it keeps session 2 and its title. 'a' shares that session and precedes
  // it because Vietnamese sorts D before Đ. 'late' has no session and goes last, and the row
  // without ref is dropped.
  expect(rows.map(({ ref }) => ref)).toEqual(['a', 'b', 'late']);
  expect(cursors).toEqual([null, 'c1', 'c2']);
});

/**
 * Carries both ref and id because learner materials are keyed by ref and the other two lists by
 * id.
 */
const page = { rows: [{ ref: 'a', id: 'a' }] };
/**
 * A programme cursor is an object of three parts; reading can't go on without its 'after'.
 */
const after = { classId: 'A', programId: 'P04', after: 'a' };
// In the loop cases the first page's cursor is noted as seen, and the second page hands out the
// same one, which stops a reading that would never end. A foreign assignment cursor is refused
// because it doesn't begin with a_.
test.each([
  [
    'materials: no page',
    collectLearnerMaterialPages,
    [null],
    'Không tải được danh sách học liệu đầy đủ.',
    undefined,
  ],
  [
    'materials: refused',
    collectLearnerMaterialPages,
    [{ ...page, ok: false }],
    'Không tải được danh sách học liệu đầy đủ.',
    undefined,
  ],
  [
    'materials: another class',
    collectLearnerMaterialPages,
    [{ ...page, classId: 'B' }],
    'Danh sách học liệu không đúng lớp. Bấm Tải lại.',
    undefined,
  ],
  [
    'materials: a loop',
    collectLearnerMaterialPages,
    [
      { ...page, cursor: 'c' },
      { ...page, cursor: 'c' },
    ],
    'Chưa tải hết học liệu. Bấm Tải lại.',
    'cursor-loop',
  ],
  [
    'assignments: a foreign cursor',
    collectLearnerAssignmentPages,
    [{ ...page, cursor: 'm_1' }],
    'Danh sách bài giao không còn hợp lệ. Bấm Tải lại.',
    'invalid-argument',
  ],
  [
    'assignments: a loop',
    collectLearnerAssignmentPages,
    [
      { ...page, cursor: 'a_1' },
      { ...page, cursor: 'a_1' },
    ],
    'Chưa tải hết bài giao. Bấm Tải lại.',
    'cursor-loop',
  ],
  [
    'programme: no place to go on',
    collectProgramPages,
    [{ ...page, truncated: true, cursor: {} }],
    'Chưa tải hết học liệu. Vui lòng thử lại.',
    undefined,
  ],
  [
    'programme: the right is lost on the way',
    collectProgramPages,
    [
      { ...page, truncated: true, cursor: after },
      { rows: [], reason: 'no-class' },
    ],
    'Quyền hoặc khóa học đã thay đổi. Tải lại học liệu.',
    undefined,
  ],
])('a list fails whole. %s', async (_, collect, pages, message, code) => {
  // The null skips the check for a changed user. The catch turns the rejection into a value; a
  // list that wrongly succeeded would have no message and fail the comparison.
  const failure = await collect(server(...pages).fetchPage, null, 'A').catch((error) => error);
  expect({ message: failure.message, code: failure.code }).toEqual({ message, code });
});

test('a list is given up when the user changes while a page is read', async () => {
  let current = true;
  const { cursors, fetchPage } = server({ ...page, cursor: 'c1' }, page);
  const answer = collectLearnerMaterialPages(
    (cursor) => {
      // The user changes while the page is on its way, so the check after the await has to notice
      // it.
      current = false;
      return fetchPage(cursor);
    },
    () => current,
  );
  await expect(answer).rejects.toMatchObject({ message: 'Phiên học liệu đã thay đổi.', code: 'stale' });
  // One request only: the rows of the first page are thrown away and c1 is never asked for.
  expect(cursors).toEqual([null]);
});

test('programme materials end with the first page that is not truncated', async () => {
  // On a first page the reason is no error. As truncated isn't true, the cursor is ignored and the
  // reading ends with the rows at hand.
  const reason = { ...page, reason: 'no-class', cursor: after };
  await expect(collectProgramPages(server(reason).fetchPage)).resolves.toEqual(page.rows);
});

test('a learner assignment keeps neither material nor rubric', async () => {
  // The due time is a string and is expected as null, not converted. The empty second row has no
  // id and disappears.
  const { fetchPage } = server({
    rows: [{ id: 'a1', maxScore: 10, dueAtMs: '5', materialId: 'm1', rubric: 'x' }, {}],
  });
  await expect(collectLearnerAssignmentPages(fetchPage)).resolves.toEqual([
    {
      id: 'a1',
      classId: '',
      title: 'Bài tập',
      instructions: '',
      sessionNo: null,
      dueAtMs: null,
      maxScore: 10,
      status: 'published',
      hasMaterial: false,
      createdAtMs: null,
      updatedAtMs: null,
      publishedAtMs: null,
      titleRedacted: false,
      instructionsRedacted: false,
    },
  ]);
});

// Known codes and messages get a fixed text, even where the error has its own, as with 'x'. An
// unrecognised message is shown as it stands, and no error at all gives the general text.
test.each([
  [{ code: 'functions/permission-denied' }, 'Không mở được bài giao này'],
  [{ code: 'cursor-loop' }, 'Danh sách bài giao không còn hợp lệ. Bấm Tải lại.'],
  [new Error('UNAUTHENTICATED'), 'Phiên đã hết. Đăng nhập lại.'],
  [{ code: 'stale', message: 'x' }, 'Danh sách bài giao đã thay đổi. Bấm Tải lại.'],
  [new Error('Mất mạng'), 'Mất mạng'],
  [undefined, 'Không tải được bài giao. Bấm Tải lại.'],
])('the error text of %o', (error, shown) => {
  expect(assignmentListError(error)).toBe(shown);
});
