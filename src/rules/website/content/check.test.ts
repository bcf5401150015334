/*
 * Exercises the rules for website content from the smallest parts up to whole items. It starts
 * with the text forms that hold lists in a plain field, goes on to picture addresses and then runs
 * whole items through `checkData`, where the expected value is the exact message or null. The last
 * tests cover cleaning, contact values, confirmed facts and status labels. The messages are
 * compared word for word, so a change of wording in the rules has to be made here too.
 */
import { expect, test } from 'vitest';
import { checkData, clean, imageOk } from './check';
import { checkContact, contactFor, factsFor } from './facts';
import { blocks, paras, pipes, rvkDemo } from './text-forms';
import { ORDER, statusLabel, TYPES } from './types';

test('every content type has its tab', () => {
  // Both sides are sorted because only membership counts; `ORDER` is copied first, as `sort` would
  // change the shared array for the other tests.
  expect([...ORDER].sort()).toEqual(Object.keys(TYPES).sort());
});

test('text forms', () => {
  // With two columns, the last one takes the rest of the line, separators included. Short lines
  // are padded with empty cells and blank lines are skipped.
  expect(pipes('a | b | c | d\n\n a ', 2)).toEqual([
    ['a', 'b | c | d'],
    ['a', ''],
  ]);
  expect(pipes('a', 3)).toEqual([['a', '', '']]);
  expect(paras('một\nđoạn\r\n \r\nhai')).toEqual(['một đoạn', 'hai']);
  // Text before the first heading forms a block with an empty heading. A bare `##` is no heading
  // and stays in the text, while `##Mục 2` is one even without the space.
  expect(blocks('\nlời đầu\n##\n## Mục 1\nmột\n\nhai  ba\n##Mục 2')).toEqual([
    { h: '', p: 'lời đầu ##' },
    { h: 'Mục 1', p: 'một hai ba' },
    { h: 'Mục 2', p: '' },
  ]);
});

// The limits are tried from just outside: 101 is over the top value, and seven lines are one more
// than the chart may have.
test.each([
  [
    'Phát âm | 86%\nTừ vựng | 7',
    {
      rows: [
        { label: 'Phát âm', value: 86 },
        { label: 'Từ vựng', value: 7 },
      ],
    },
  ],
  ['Phát âm | 101', { error: 'Giá trị dòng 1 phải là số nguyên từ 0 đến 100.' }],
  ['Nghe | 5\nPhát âm | 8.5', { error: 'Giá trị dòng 2 phải là số nguyên từ 0 đến 100.' }],
  ['a | b | c', { error: 'Dòng 1 của biểu đồ RVK cần dạng “Tên | giá trị”.' }],
  ['a | 1\n'.repeat(7), { error: 'Biểu đồ RVK tối đa 6 dòng.' }],
  [' ', { error: 'Biểu đồ RVK cần ít nhất một dòng “Tên | giá trị”.' }],
])('the sample chart %j', (value, result) => {
  expect(rvkDemo(value)).toEqual(result);
});

const stored = 'https://firebasestorage.googleapis.com/v0/b/quilo.example/o/site%2Fnews%2Fn1%2Fa.png';

// The address ending in `&token=1?alt=media` has the right ending, so only the separate search for
// a token can refuse it.
test.each([
  ['', true],
  ['./assets/images/x.jpg', true],
  ['./assets/images/x.jpg?v=2', false],
  [`${stored}?alt=media`, true],
  [stored, false],
  [`${stored}?alt=media&token=1`, false],
  [`${stored}&token=1?alt=media`, false],
  [`${stored.replace('site', 'materials')}?alt=media`, false],
  [`${stored.replace('https://firebasestorage.googleapis.com', 'http://127.0.0.1:9199')}?alt=media`, true],
  ['https://example.com/x.png', false],
  ['javascript:alert(1)', false],
])('the picture %j', (reference, accepted) => {
  expect(imageOk(reference)).toBe(accepted);
});

const picture = { image: './assets/a.png', alt: 'Lớp học' };

// Two rows are easy to misread. The title of one letter and 160 spaces is refused because the
// length is taken before trimming, 161 characters in all. The date `31.02.2026` passes because
// only the pattern of digits and dots is checked, not the calendar.
test.each([
  ['facts', {}, 'Loại nội dung không hợp lệ.'],
  ['constructor', {}, 'Loại nội dung không hợp lệ.'],
  ['news', { title: '  ' }, 'Cần nhập “Tiêu đề”.'],
  ['news', { title: `a${' '.repeat(160)}` }, '“Tiêu đề” tối đa 160 ký tự.'],
  ['news', { title: 'a', catKey: 'blog' }, '“Chuyên mục” không hợp lệ.'],
  ['news', { title: 'a', date: '1.2.2026' }, 'Ngày theo dạng dd.mm.yyyy.'],
  ['news', { title: 'a', date: '31.02.2026', catKey: '' }, null],
  ['news', { title: 'a', image: 'x.png' }, 'Ảnh phải tải lên qua ô chọn ảnh (kho ảnh website).'],
  ['docset', { name: 'a', order: '12345' }, '“Thứ tự hiển thị (số nhỏ đứng trước)” tối đa 4 ký tự.'],
  ['docset', { name: 'a', order: '1a' }, 'Thứ tự là số.'],
  [
    'docset',
    { name: 'a', link: 'http://quilo.example' },
    'Link phải bắt đầu bằng https:// và không có khoảng trắng.',
  ],
  [
    'docsetpage',
    { chips: 'a\nb\nc\nd', portalTitle: 'a', ctaTitle: 'a' },
    '“Nhãn nổi bật cạnh quy mô bộ” tối đa 3 dòng.',
  ],
  ['policy', { title: 'a' }, 'Cần ít nhất một mục (dòng “## Tiêu đề”).'],
  ['policy', { title: 'a', sections: 'lời' }, null],
  ['homeblocks', { progTitle1: 'a', rvkDemo: 'Nghe' }, 'Dòng 1 của biểu đồ RVK cần dạng “Tên | giá trị”.'],
  ['progcard', picture, 'Ảnh thẻ cần ghi nguồn ảnh.'],
  ['pageimg', picture, 'Ảnh cần ghi nguồn ảnh.'],
  [
    'pageimg',
    { ...picture, credit: 'Quilo', creditHref: 'quilo.example' },
    'Link nguồn ảnh phải bắt đầu bằng https://.',
  ],
  ['eco', { title: 'a', rvkFacts: 'a | b\nc | d\ne | f' }, 'Ô thông tin dưới trụ cột RVK tối đa 2 dòng.'],
  [
    'eco',
    { title: 'a', rvkFacts: 'a | b', aiFacts: 'a | b\nc |' },
    'Ô thông tin trụ cột AI Coach, dòng 2: cần dạng “Nhãn đậm | mô tả”.',
  ],
])('checks an item of type %s: %j', (type, data, refusal) => {
  expect(checkData(type, data)).toBe(refusal);
});

test('cleaning keeps the fields of the type, all of them, and nothing else', () => {
  expect(clean('faq', { q: ' Học phí? ', extra: 'x' })).toEqual({ q: 'Học phí?', a: '' });
  expect(clean('facts', { q: 'a' })).toEqual({});
});

test('contact values: malformed ones are dropped from the website and reported to the editor', () => {
  const data = { hotlineDisplay: ' 024 7300 1234 ', email: 'quilo', zalo: '', other: 'x' };
  // Here the malformed email and the empty value vanish silently and the number is trimmed; the
  // next check reads the same data and names the email.
  expect(contactFor(data)).toEqual({ hotlineDisplay: '024 7300 1234' });
  expect(checkContact(data)).toBe('“Email tư vấn” chưa đúng định dạng.');
  // A value of spaces counts as not filled in, which is no error.
  expect(checkContact({ zalo: ' ' })).toBeNull();
});

test('no stored flag opens the forms or counts as confirmed without being exactly true', () => {
  const confirmed = { verified: true, evidence: 'Giám đốc duyệt' };
  // The text `'true'` does not count as confirmed, and an entry that is a bare `true` is left out
  // altogether.
  const facts = factsFor({ intake: confirmed, hotline: { verified: 'true' }, email: confirmed, hq: true });
  expect(facts).toEqual({ hotline: { verified: false, evidence: '' }, email: confirmed });
});

test('an unknown status is its own label', () => {
  expect(['default', 'archived', 'x'].map(statusLabel)).toEqual([
    'Có sẵn (đang hiện theo mặc định)',
    'Đã ẩn',
    'x',
  ]);
});
