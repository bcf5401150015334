/*
 * Checks of the reader's rules on plain data, with no page drawn. A small guide of three
 * activities is shared by the tables below. From it they check the page on which startOf begins or
 * its refusal to begin, the arrows and hints that follow from a place, and the areas and regions
 * for which panelsOf gives question panels. Each row changes only what its title names, so a
 * failing title points at the broken rule.
 */
import { describe, expect, test } from 'vitest';
import type { StudyGuide } from '../../courses/tables';
import { type Known, startOf } from './binding';
import { backward, forward, hintsOf } from './guidance';
import { panelsOf } from './page';

/**
 * Pages 1, 2, 8, 10, 11 and 15 belong to no activity, which gives the cases their gaps. A step
 * without endPage is one page long.
 */
const steps = [
  { label: 'Nghe', page: 3, endPage: 7 },
  { label: 'Tô màu', page: 9 },
  { label: 'Đọc', page: 12, endPage: 14 },
];
const guide: StudyGuide = { documentId: 'book', expectedSHA: 'sha', notice: '', steps };

describe('where a reading begins', () => {
  const document = { sha: 'sha', size: 100, pages: 15 };
  const practice = { size: 100, page: 13, label: 'you/we', note: 'Đọc lại' };
  const known: Known = { guide, practice, page: null, allPages: null };
  const studyTarget = { page: 9, expectedSHA: 'sha', sourceId: 'book' };
  // The added step begins on page 14, inside the activity of pages 12 to 14.
  const overlapping = { ...guide, steps: [...steps, { label: 'Lại', page: 14 }] };
  const plain = { guide: null, page: 1, followSteps: false };

  test.each([
    ['at the first activity', {}, {}, {}, { page: 3, followSteps: true, resumed: false, hasModes: true }],
    ['where it stopped', {}, {}, { page: 9 }, { page: 9, followSteps: true, resumed: true }],
    ['with all pages, as it was left', {}, {}, { page: 9, allPages: true }, { followSteps: false }],
    ['with all pages, between two activities', {}, {}, { page: 8 }, { followSteps: false }],
    [
      'at the activity asked for',
      {},
      { studyTarget },
      { page: 4, allPages: true },
      { page: 9, followSteps: true, resumed: false },
    ],
    [
      'at the practice page',
      {},
      { practiceTarget: 63 },
      { page: 4 },
      { page: 13, guide: { steps: [{ label: 'you/we', page: 13, endPage: 14 }] } },
    ],
    ['unguided in other bytes', { sha: 'other' }, {}, {}, plain],
    ['unguided in a file of 9 MiB', { size: 9 * 2 ** 20 }, {}, {}, plain],
    ['unguided when a step runs past the end', { pages: 13 }, {}, {}, plain],
    ['unguided when steps overlap', {}, {}, { guide: overlapping }, plain],
  ])('%s', (_, facts, asked, remembered, start) => {
    // The row's facts are spread last and so win. Only the fields a row lists are compared.
    expect(startOf({ ...document, ...facts }, asked, { ...known, ...remembered })).toMatchObject(start);
  });

  // When something definite was asked for, startOf throws, where the cases above fall back to page
  // 1 without a guide.
  test.each([
    ['an activity in other bytes', { sha: 'other' }, { studyTarget }],
    ['an activity that begins elsewhere', {}, { studyTarget: { ...studyTarget, page: 4 } }],
    ['an activity of another document', {}, { studyTarget: { ...studyTarget, sourceId: 'other' } }],
    ['a practice page in a file of another size', { size: 101 }, { practiceTarget: 63 }],
    ['a practice page past the end', { pages: 12 }, { practiceTarget: 63 }],
  ])('never at %s', (_, facts, asked) => {
    expect(() => startOf({ ...document, ...facts }, asked, known)).toThrow();
  });
});

// A missing target shows up as the word "undefined" in the joined text. From page 7 the next arrow
// leads to 9 when following the activities, but to 8 when leafing.
test.each([
  [3, true, 'undefined Trang trước', '4 Trang sau', 'Còn 4 trang trong hoạt động này'],
  [7, true, '6 Trang trước', '9 Hoạt động tiếp: Tô màu', 'Tiếp: Tô màu'],
  [12, true, '9 Hoạt động trước: Tô màu', '13 Trang sau', 'Còn 2 trang trong hoạt động này'],
  [14, true, '13 Trang trước', 'undefined Trang sau', 'Đã đến cuối phần hoạt động.'],
  [7, false, '6 Trang trước', '8 Trang sau', ''],
  [15, false, '14 Trang trước', 'undefined Trang sau', ''],
])('the arrows of page %i, following the activities: %s', (page, followSteps, ...expected) => {
  const place = { steps, followSteps, page, pages: 15 };
  const arrows = [backward(place), forward(place)].map(({ target, label }) => `${target} ${label}`);
  expect([...arrows, hintsOf(place).next]).toEqual(expected);
});

/**
 * Here x + width is exactly 1, which is still inside; x at 0.6 makes 1.1 and fails.
 */
const region = { label: 'Câu 1', x: 0.5, y: 0, width: 0.5, height: 0.5 };

test.each([
  ['sound regions', [region], 312, true],
  ['a wide area, which has no panels of its own', [region], 521, false],
  ['nine regions', Array(9).fill(region), 312, false],
  ['a narrow region', [{ ...region, width: 0.15 }], 312, false],
  ['a region over the edge', [{ ...region, x: 0.6 }], 312, false],
])('question panels for %s', (_, regions, areaWidth, used) => {
  const mobilePanels = { 9: { instruction: 'Chọn', regions } };
  expect(panelsOf({ ...guide, mobilePanels }, 9, areaWidth) !== undefined).toBe(used);
});
