import { expect, test } from 'vitest';
import { translate } from '../../src/mobile/language/to-english';
import { phoneTexts, untranslated } from './phone-texts';

/** What a course teaches and what it is called is content, like everything that people write. */
const content = [
  'src/mobile/courses/generated/',
  'src/rules/curriculum/',
  'src/mobile/language/english/',
  'demo/',
];

const neverShownAlone = [
  // For the console, and for a search.
  '[nộp bài]',
  '[Quilo DEMO] Chưa mô phỏng:',
  '{} Buổi {} {} {}',
  // Pieces of texts whose every whole has its entry.
  ...['Chủ Nhật', 'Thứ Hai', 'Thứ Ba', 'Thứ Tư', 'Thứ Năm', 'Thứ Sáu', 'Thứ Bảy'],
  'và',
  'tại {}',
  '{} trước',
  '{} sau',
  'Ôn tập $1',
  'Tháng $2/$1',
  'gốc',
  'Xem {}',
  'Tìm {}',
  'Tìm trong {}',
  'Buổi {} {}',
  '{} {} có thể chọn',
  'Không có {} phù hợp.',
  '{} · {}, trang {}',
  '{} Điểm đã công bố của bản {}: {}',
  '{} Chọn đoạn để thử lại.',
  ...['Điểm danh buổi số {}', 'Nhật ký buổi số {}', '{} đã nối với một buổi lịch khác — không đổi được.'],
  '{} buổi số {} là của {}. Để buổi này có bản ghi riêng, quản trị cần hủy buổi này, rồi tạo buổi bù từ buổi đã nghỉ.',
  '{} Phần tô màu là trang PDF để xem hoặc tải/in phiếu.',
  // The switch's name, which both languages must understand.
  'English / Tiếng Việt',
];

const advice = `These texts can show on the phone and have no English. Add each line, with its English, to the file of
its area in src/mobile/language/english/ (index.ts there explains the holes). A text that never shows as it stands here
goes into neverShownAlone in tools/checks/phone-texts.test.ts.
`;

test('every text of the phone has its English', async () => {
  const texts = await phoneTexts(content);
  // A label in markup, an attribute, a template, a refusal of the provider and one of the server.
  expect(texts.map(({ text }) => text)).toEqual(
    expect.arrayContaining([
      'Mật khẩu',
      'Đóng tài khoản',
      'Mở lớp {}',
      'Lớp đã đủ sức chứa.',
      'Trang không hợp lệ.',
    ]),
  );
  const missing = untranslated(texts, translate).filter(({ text }) => !neverShownAlone.includes(text));
  expect(
    missing.map(({ text, file }) => `'${text}': '', // ${file}`),
    advice,
  ).toEqual([]);
});

test('a text that only begins like a known one is found', () => {
  const texts = ['Lớp {}', 'Lớp {} đã đổi phòng', 'Buổi {} · Chữ mới tinh'].map((text) => ({
    text,
    file: '',
  }));
  expect(untranslated(texts, translate)).toEqual(texts.slice(1));
});
