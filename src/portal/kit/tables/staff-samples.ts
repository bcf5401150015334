/** Invented people and figures, for the local preview that opens the staff's pages without an account. */
import type { Toned } from './learner';

/**
 * The same invented teacher appears in `ADMIN_USERS` with '3 lớp', which agrees with the three
 * rows of `GV_CLASSES`, and in `ADMIN_LOG`. Change the name in all of them together.
 */
export const GV_USER = { name: 'Đặng Thu Hà', initials: 'TH', role: 'Giáo viên · Chủ nhiệm', code: 'GV-014' };

/**
 * `done` less `logged` is the number of lessons that still lack a journal: WAY-01 has 13 - 12 = 1,
 * A3-05 has 17 - 15 = 2 and KA-02 has none. The missing lesson 13 of WAY-01 is the first task in
 * `GV_TODO`. An empty `ta` stands for a class without an assistant; otherwise the text already
 * holds its own label.
 */
export const GV_CLASSES = [
  {
    id: 'WAY-01',
    level: 'WAY',
    room: 'Phòng 401',
    sched: 'T5, T7 · 19:00–20:30',
    size: 6,
    done: 13,
    logged: 12,
    ta: 'Trợ giảng: Bùi Gia Hân',
  },
  {
    id: 'A3-05',
    level: 'A3',
    room: 'Phòng 203',
    sched: 'T3, T5 · 17:30–19:00',
    size: 11,
    done: 17,
    logged: 15,
    ta: 'Trợ giảng: Hoàng Mai',
  },
  {
    id: 'KA-02',
    level: 'KA',
    room: 'Phòng Hoa Sen',
    sched: 'T2, T4, T6 · 17:30–19:00',
    size: 10,
    done: 31,
    logged: 31,
    ta: '',
  },
] as const;

/**
 * Six rows, as many as the `size` of WAY-01. `quiz` is text with a decimal comma, so
 * `Number('7,4')` gives NaN; convert the comma before any arithmetic.
 */
export const GV_STUDENTS = [
  { name: 'Ngô Khánh Linh', initials: 'KL', attend: 'Có mặt', hw: 'Đã nộp', quiz: '7,4' },
  { name: 'Trịnh Bảo Nam', initials: 'BN', attend: 'Có mặt', hw: 'Đã nộp', quiz: '8,0' },
  { name: 'Lâm Tuệ Nhi', initials: 'TN', attend: 'Đi muộn', hw: 'Nộp muộn', quiz: '6,5' },
  { name: 'Cao Đức Minh', initials: 'ĐM', attend: 'Có phép', hw: 'Chưa nộp', quiz: '7,0' },
  { name: 'Tạ Hải Yến', initials: 'HY', attend: 'Có mặt', hw: 'Đã nộp', quiz: '9,2' },
  { name: 'Mạc Anh Quân', initials: 'AQ', attend: 'Vắng', hw: 'Chưa nộp', quiz: '5,8' },
] as const;

/**
 * The class codes in these texts are typed by hand, so renaming a class in `GV_CLASSES` doesn't
 * reach them.
 */
export const GV_TODO: readonly Toned<'t' | 'meta'>[] = [
  { t: 'Ghi nhật ký buổi 13 — lớp WAY-01', meta: 'Hôm nay', tone: 'warn' },
  { t: 'Chấm bài viết — lớp WAY-01', meta: 'Trước thứ Bảy', tone: 'warn' },
  { t: 'Viết nhận xét tháng — lớp A3-05', meta: 'Trước cuối tháng', tone: 'info' },
  { t: 'Chuẩn bị thẻ từ — lớp KA-02', meta: 'Tuần sau', tone: 'ok' },
];

/**
 * `n` is text here, while `ADMIN_FUNNEL` holds numbers. The 6 lessons without a journal are told
 * again in words in `ADMIN_ALERTS`, so the two must change together.
 */
export const ADMIN_STATS: readonly Toned<'n' | 'label'>[] = [
  { n: '212', label: 'Học viên đang học', tone: 'ok' },
  { n: '21', label: 'Lớp đang mở', tone: 'info' },
  { n: '14', label: 'Giáo viên', tone: 'info' },
  { n: '6', label: 'Buổi chưa có nhật ký', tone: 'warn' },
];

/**
 * `pct` is the share of the first step, not of the step before: 90 of 120 is 75, 66 of 120 is 55,
 * and 30 of 120 is 25. It is written out rather than computed, so a new `n` needs a new `pct`, and
 * a new first `n` changes them all.
 */
export const ADMIN_FUNNEL = [
  { step: 'Lead mới', n: 120, pct: 100, color: 'var(--ql-navy)' },
  { step: 'Đã tư vấn', n: 90, pct: 75, color: 'var(--ql-navy)' },
  { step: 'Kiểm tra phân loại', n: 66, pct: 55, color: 'var(--ql-teal)' },
  { step: 'Học thử', n: 48, pct: 40, color: 'var(--ql-teal)' },
  { step: 'Ghi danh', n: 36, pct: 30, color: 'var(--ql-sun-deep)' },
  { step: 'Tái tục cuối khóa', n: 30, pct: 25, color: 'var(--ql-sun-deep)' },
] as const;

/**
 * Rows run from the most pressing tone to the mildest: `danger`, `warn`, `info`, `ok`. The order
 * is that of the literal, so a new alert has to be put in its place by hand.
 */
export const ADMIN_ALERTS: readonly Toned<'t' | 'meta'>[] = [
  { t: 'Lớp B2-03 chưa có giáo viên', meta: 'Khai giảng tuần sau', tone: 'danger' },
  { t: 'Sáu buổi chưa có nhật ký', meta: 'Trong tuần này', tone: 'warn' },
  { t: 'Ba học viên vắng hai buổi liền', meta: 'Cần gọi phụ huynh', tone: 'warn' },
  { t: 'Lớp KA-02 sắp đủ chỗ', meta: 'Còn hai chỗ', tone: 'info' },
  { t: 'Tám chứng nhận chờ công bố', meta: 'Lớp A2-01', tone: 'ok' },
];

export const ADMIN_STOCK: readonly Toned<'n' | 'label'>[] = [
  { n: '340', label: 'Slide', tone: 'info' },
  { n: '185', label: 'Giáo án', tone: 'info' },
  { n: '420', label: 'Phiếu bài tập', tone: 'ok' },
  { n: '76', label: 'Bài kiểm tra', tone: 'warn' },
];

/**
 * `initials` come from the last two words of the name, leaving out the family name. `role` holds
 * the display names from `ROLES`, not its keys, so comparing it with 'gv' or 'hv' finds nothing.
 * `last` is relative wording and can't be sorted as a date.
 */
export const ADMIN_USERS = [
  {
    name: 'Phan Thanh Tâm',
    initials: 'TT',
    role: 'Quản trị',
    scope: 'Toàn trung tâm',
    state: 'Đang hoạt động',
    last: 'Hôm nay',
  },
  {
    name: 'Đặng Thu Hà',
    initials: 'TH',
    role: 'Giáo viên',
    scope: '3 lớp',
    state: 'Đang hoạt động',
    last: 'Hôm nay',
  },
  {
    name: 'Lưu Quang Huy',
    initials: 'QH',
    role: 'Giáo viên',
    scope: '2 lớp',
    state: 'Đang hoạt động',
    last: 'Hôm qua',
  },
  {
    name: 'Ngô Khánh Linh',
    initials: 'KL',
    role: 'Học viên',
    scope: 'Lớp WAY-01',
    state: 'Đang hoạt động',
    last: 'Hôm qua',
  },
  {
    name: 'Ngô Văn Thành',
    initials: 'VT',
    role: 'Phụ huynh',
    scope: '1 con',
    state: 'Chờ kích hoạt',
    last: '3 ngày trước',
  },
  {
    name: 'Kiều Mỹ Duyên',
    initials: 'MD',
    role: 'Giáo viên',
    scope: 'Chưa có lớp',
    state: 'Tạm khóa',
    last: '2 tháng trước',
  },
] as const;

/**
 * Newest first by hand, since `at` mixes clock times with words such as 'Hôm qua'. The entry for
 * lesson 12 of WAY-01 agrees with `logged: 12` in `GV_CLASSES`.
 */
export const ADMIN_LOG = [
  { t: 'Ghi danh một học viên vào lớp A3-05', who: 'Phan Thanh Tâm', at: '09:12' },
  { t: 'Ghi nhật ký buổi 12 của lớp WAY-01', who: 'Đặng Thu Hà', at: '08:40' },
  { t: 'Phát hành phiếu bài tập Unit 3', who: 'Phan Thanh Tâm', at: 'Hôm qua' },
  { t: 'Dời một buổi của lớp KA-02', who: 'Phan Thanh Tâm', at: 'Hôm qua' },
  { t: 'Công bố điểm bài viết của lớp B2-01', who: 'Lưu Quang Huy', at: '2 ngày trước' },
] as const;
