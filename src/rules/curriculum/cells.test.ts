/*
 * Checks the three readers of workbook cells on tables of Vietnamese and English samples. The near
 * misses matter most: they pin the word boundaries and the order in which patterns are tried.
 */
import { expect, test } from 'vitest';
import { guessKind, recoverDisplay, sessionKind } from './cells';

// "Latest" contains "test", but no word starts there, so nothing matches. "Phiếu đánh giá" also
// contains the worksheet word "phiếu"; the progress report wins because its pattern is tried
// earlier.
test.each([
  ['Unit 3 test — answer key.pdf', 'answerKey'],
  ['Answers.docx', 'answerKey'],
  ['Unanswered questions', null],
  ["Teacher's book", null],
  ['Teacher-Guide 4', 'lessonPlan'],
  ['Phiếu đánh giá giữa khóa', 'progressReport'],
  ['Movers booklet 2', 'test'],
  ['Movers unit 2', null],
  ['Latest news.pdf', null],
  ['WB trang 12', 'worksheet'],
  ['Unit 1.pptx', 'slide'],
])('the material %j is taken for %j', (title, kind) => {
  expect(guessKind(title)).toBe(kind);
});

test.each([
  [['Extra', '', ''], 'extra'],
  [['12', 'Bổ trợ: Mock test', ''], 'extra'],
  [['12', 'Speaking Test', ''], 'test'],
  [['12', 'Unit 3', 'Kiểm tra 15 phút'], 'test'],
  [['12', 'Unit 3', ''], 'core'],
])('the session %j is %s', ([no, unit, content], kind) => {
  expect(sessionKind(no, unit, content)).toBe(kind);
});

// 45352 gives way to the first line of the text beside it, while 12 lies below the serial
// threshold of 30000 and stays.
test.each([
  [[45352, '', 'Unit 3-4\nmore'], { text: 'Unit 3-4', issues: ['excel_serial_recovered'] }],
  [['45352', '', ''], { text: '', issues: ['excel_serial_unrecovered'] }],
  [[' ', '', 'Unit 5'], { text: 'Unit 5', issues: [] }],
  [['raw', 'Shown', 'Unit 5'], { text: 'Shown', issues: [] }],
  [[12, '', 'Unit 5'], { text: '12', issues: [] }],
])('the cell %j reads', ([raw, display, occurrence], recovered) => {
  expect(recoverDisplay(raw, display, occurrence)).toEqual(recovered);
});
