/*
 * Runs the Vietnamese-to-English reader over its real dictionary, so an edit to an entry in
 * `rooms` can break a case here. The tables cover three things in turn: texts that get an English
 * form, texts that must come back untouched, and texts holding somebody's own words. The last test
 * looks at the dictionary itself, whose faults a translation would not reveal.
 */
import { expect, test } from 'vitest';
import { rooms } from './english';
import { translate, translateAround } from './to-english';

// The spaces in the first row survive because only the trimmed core is looked up and then put back
// in its place. A plural ending depends on the value filled in just before it, so 1 gives
// "student" and 12 gives "seats".
test.each([
  [' Lưu ', ' Save '],
  ['CN', 'Sun'],
  ['Buổi 3 · Có mặt', 'Session 3 · Present'],
  ['Lớp: Buổi 3', 'Class: Session 3'],
  ['Thứ Hai, 12/05', 'Monday, 12/05'],
  ['Đã nộp phiên bản 3.', 'Submitted version 3.'],
  ['Mã lớp: WAY-01 · Buổi 4', 'Class: WAY-01 · Session 4'],
  ['1 học viên / 12 chỗ', '1 student / 12 seats'],
  ['Chọn lớp khác (2 lớp)', 'Choose another class (2 classes)'],
  ['1–10 / 24 kết quả · Trang 1/3', '1–10 / 24 results · Page 1/3'],
  ['Trường đã sửa: Trạng thái, slot, Phòng', 'Changed fields: Status, slot, Room'],
  ['Chọn tệp: Chưa chọn tệp', 'Choose file: No file chosen'],
  ['Điểm (0–7.5)', 'Grade (0–7.5)'],
  ['Quản trị · an@quilo.example', 'Administrator · an@quilo.example'],
  [
    'Đã lưu 2/5 học viên; còn 3 chưa lưu. Không có quyền lớp. Bấm lưu để thử lại phần chưa lưu.',
    'Saved 2/5 students; 3 unsaved. You have no access to the class. Save again to retry only unsaved records.',
  ],
  [
    'Đã lưu 2/5 học viên. Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.',
    'Saved 2/5 students. The connection was lost, so it is not known whether this was saved. Check your connection and save again.',
  ],
  [
    'Trùng giáo viên và phòng với buổi A1 ngày 2026-09-21 18:00–19:00 tại P.201. Chọn lớp.',
    'Same teacher and room as session A1 on 2026-09-21 18:00–19:00 in P.201. Choose a class.',
  ],
  // A name is put in as it is, whatever it looks like.
  ['Chào Lưu', 'Hello Lưu'],
  ["Chào $& $1 $' {} {s}", "Hello $& $1 $' {} {s}"],
  ['Chào Mr. Smith', 'Hello Mr. Smith'],
])('%s', (text, english) => {
  expect(translate(text)).toBe(english);
});

// An entry's absence must not show. The doubled space stays although the lookup itself collapses
// white space, and `constructor` finds nothing because the entries sit in a Map. The last two
// begin like a label, but go on in lower case with Vietnamese letters, which `fits` refuses.
test.each([
  'T8',
  '',
  ' \n',
  'constructor',
  '__proto__',
  'Một câu  lạ · chưa ai dịch',
  'Lớp mình hôm nay rất vui.',
  'Lớp học của con',
])('%j stays as it is', (text) => {
  expect(translate(text)).toBe(text);
});

// The last occurrence is the one kept, so "Mở Mở" still has its first word translated. A "·"
// within the own words does not split the text, as a placeholder hides it. Words that are not in
// the text at all leave a plain translation.
test.each([
  ['Mở Trang Anh', 'Trang Anh', 'Open Trang Anh'],
  ['Mở Mở', 'Mở', 'Open Mở'],
  ['Chào đức', 'đức', 'Hello đức'],
  ['Mở tệp $& · Lưu phiên bản 2', '$& · Lưu', 'Open file $& · Lưu, version 2'],
  ['Lưu', 'An', 'Save'],
])('%s keeps the words %s', (text, ownWords, english) => {
  expect(translateAround(text, ownWords)).toBe(english);
});

test('no text has two entries, and the two sides of each have the same holes', () => {
  const entries = Object.values(rooms).flatMap((room): [string, string][] => Object.entries(room));
  const sources = entries.map(([source]) => source);
  // The plural marks `{s}` and `{es}` are not matched, since they stand for no value. Order counts
  // as well as kind, for the values are filled in from left to right.
  const holes = (text: string) => text.match(/\{[#*,]?\}/g)?.join();
  expect(sources.filter((source, place) => sources.indexOf(source) !== place)).toEqual([]);
  expect(entries.filter(([source, english]) => holes(source) !== holes(english))).toEqual([]);
});
