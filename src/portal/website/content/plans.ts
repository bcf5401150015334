/*
 * Describes what the centre sells: the programmes with their price and contents, the current
 * offers and the wording of the fees page. Prices are not written here but read from
 * `DRAFT.prices`, so a figure is changed there. Each programme takes its card colours from a tone,
 * while an offer takes only the accent.
 */
import type { Plan, Promo } from '../../../rules/website/content/set';
import { DRAFT } from '../../../rules/website/facts/centre';
import { kids, mint, navy, sun, teal } from './tones';

/**
 * `sessions` is text with its own unit, since IELTS is given as a range of hours and the others as
 * sessions per level. The counts tie in with `DOC_SETS`: 72 sessions over 3 levels make the 216
 * shown for Kindergarten, 48 over 4 make 192 for Adventure, and 48 over 6 make 288 for Discovery.
 * Change one and the total there has to follow.
 */
export const PLANS: readonly Plan[] = [
  {
    key: 'kinder',
    name: 'Kindergarten',
    age: '4 – 6 tuổi',
    base: DRAFT.prices.kinder,
    sessions: '72 buổi / cấp',
    ...kids,
    feats: [
      'Bài hát và trò chơi trong từng buổi',
      'Học âm trước, học chữ sau',
      'Sách tranh con được mang về nhà',
      'Câu tiếng Anh của tuần để cả nhà cùng nói',
      'Buổi diễn nhỏ cuối cấp cho ba mẹ xem',
    ],
  },
  {
    key: 'adventure',
    name: 'Adventure',
    age: '6 – 9 tuổi',
    base: DRAFT.prices.adventure,
    sessions: '48 buổi / cấp',
    ...mint,
    feats: [
      'Mỗi chủ đề một truyện ngắn',
      'Đóng vai để nói, không chỉ chép từ',
      'Luyện âm cuối, lỗi hay gặp ở tuổi này',
      'Chuẩn bị cho Starters và Movers',
      'Truyện đọc thêm vừa sức từng em',
    ],
  },
  {
    key: 'discovery',
    name: 'Discovery',
    age: '9 – 12 tuổi',
    base: DRAFT.prices.discovery,
    sessions: '48 buổi / cấp',
    ...teal,
    feats: [
      'Bắt đầu từ một câu hỏi khoa học hoặc đời sống',
      'Viết đoạn văn và sửa bản nháp cùng bạn',
      'Tranh luận theo cặp, theo nhóm',
      'Chuẩn bị cho Flyers',
      'Dự án nhóm, thuyết trình trước lớp',
    ],
  },
  {
    key: 'ielts',
    name: 'IELTS',
    age: '12 tuổi trở lên',
    base: DRAFT.prices.ielts,
    sessions: '30 – 45 giờ / cấp',
    ...navy,
    feats: [
      'Mỗi cấp nhắm một mức điểm cụ thể',
      'Bài viết hằng tuần, sửa theo tiêu chí chấm thi',
      'Luyện Speaking với câu hỏi theo chủ đề',
      'Sổ ghi lỗi riêng để không lặp lại',
      'Làm đề đủ giờ ở cuối cấp',
    ],
  },
  {
    key: 'corp',
    name: 'Corporate Training',
    age: '18 tuổi trở lên',
    base: DRAFT.prices.corp,
    sessions: '24 buổi / cấp',
    ...sun,
    feats: [
      'Khảo sát công việc trước khi soạn bài',
      'Email, cuộc họp và bản trình bày thật của nhóm',
      'Lịch học tính theo ca làm việc',
      'Học tại văn phòng hoặc trực tuyến',
      'Báo cáo tiến bộ gửi người phụ trách đào tạo',
    ],
  },
];

/**
 * `value` and `until` are words to show, not data to reckon with. The percentages start with a
 * typographic minus sign, which `Number` does not read, and the last offer has a gift in place of
 * a percentage and no end date. The condition of each offer is stated only in its `body`.
 */
export const PROMOS: readonly Promo[] = [
  {
    value: '−10%',
    title: 'Giữ chỗ sớm cho năm học mới',
    body: 'Áp dụng khi hoàn tất đăng ký trước ngày khai giảng ít nhất hai tuần.',
    until: 'Đến 31.08.2026',
    accent: mint.accent,
  },
  {
    value: '−5%',
    title: 'Anh chị em cùng học',
    body: 'Trừ vào học phí của em thứ hai trở đi, không cần học cùng cơ sở hay cùng chương trình.',
    until: 'Đến 31.08.2026',
    accent: kids.accent,
  },
  {
    value: '−12%',
    title: 'Đóng trọn lộ trình',
    body: 'Tính trên học phí mỗi cấp khi gia đình đăng ký tất cả các cấp còn lại của chương trình.',
    until: 'Đến 31.08.2026',
    accent: navy.accent,
  },
  {
    value: 'Tặng sách',
    title: 'Bạn cũ giới thiệu bạn mới',
    body: 'Mỗi em chọn một cuốn truyện tiếng Anh khi bạn được giới thiệu bắt đầu khóa đầu tiên.',
    until: 'Khi còn sách',
    accent: sun.accent,
  },
];

/**
 * `heroChips` and `payNotes` are lists held in one string, an entry to a line. The notes on
 * written amounts, receipts, and reserving or refunding a place say the same as the fees section
 * of `terms`, so keep both in agreement. `quizBody` speaks of four questions, which is the length
 * of `QUIZ`.
 */
export const PRICING_BASE = {
  heroLead: 'Học phí tính theo cấp độ. Chọn chương trình để xem số buổi và những gì con học trong một cấp.',
  heroChips: 'Đóng theo từng cấp\nHoặc trọn lộ trình\nHọc liệu đã bao gồm',
  tableTitle: 'Chọn chương trình',
  payTitle: 'Đóng học phí thế nào?',
  payBody: 'Gia đình nhận bảng phí của đúng lớp con học, đọc kỹ rồi mới đóng.',
  payNotes: [
    'Học vụ xác nhận lớp, lịch và số tiền bằng văn bản.',
    'Gia đình chọn đóng một cấp hoặc các cấp còn lại.',
    'Mỗi lần đóng đều có phiếu thu ghi tên học viên.',
    'Bảo lưu và hoàn phí theo phiếu đăng ký của khóa.',
  ].join('\n'),
  includedTitle: 'Trong học phí có gì?',
  quizTitle: 'Chưa biết chọn khóa nào?',
  quizBody: 'Trả lời bốn câu hỏi, Quilo gợi ý chương trình và cấp độ bắt đầu.',
};
