/*
 * Checks the kind and title that `documentLabel` gives to file names, with and without an id that
 * decides the label.
 */
import { expect, test } from 'vitest';
import { documentLabel } from './labels';

// `any.pdf` is labelled by its id alone. The id `constructor` must not find the property that
// plain objects inherit, so it falls through to the label made from the name.
test.each([
  ['Lesson_20Plan_final.pdf', '', 'Tài liệu', 'Lesson Plan final'],
  ['Animals_worksheet__0123456789ab.pdf', '', 'Bài tập', 'Animals worksheet'],
  ['Exercise answers.pptx', '', 'Đáp án', 'Exercise answers'],
  ['PreA1-Unit3_Lesson1-2.pptx', '', 'Bài giảng', 'Unit 3 · Lesson 1–2'],
  ['Classroom_Objects_coloring_mini_cards.pdf', '', 'Bài tập', 'Đồ dùng lớp học · Phiếu tô màu'],
  ['tests movers 5 KEY.pdf', '', 'Đáp án', 'Movers 5 · Đáp án'],
  [
    'Oxford-Phonics-World-1_Letters-K-L-and-Story_pages-4-9.pdf',
    'lesson-excerpt-x-3',
    'Bài học',
    'Phonics · Chữ K, L và truyện · Trang 4–9',
  ],
  [
    'Oxford-Phonics-World-1_Review-2_pages-4-9.pdf',
    'lesson-excerpt-x-3',
    'Bài học',
    'Phonics · Ôn tập 2 · Trang 4–9',
  ],
  ['any.pdf', 'url_d23f591ce0dd4f99fb66f3da', 'Bài tập', 'Đồ vật thường ngày · Phiếu luyện từ'],
  ['constructor.pdf', 'constructor', 'Tài liệu', 'constructor'],
])('%s', (name, id, kind, title) => {
  // Compares just the kind and title, so the page numbers of an excerpt are not tested here.
  expect(documentLabel(name, id)).toMatchObject({ kind, title });
});
