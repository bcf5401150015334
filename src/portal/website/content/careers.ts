/*
 * Holds the built-in texts of the careers page: the hero heading, the perks, the open jobs and the
 * hiring steps. builtinContent spreads the heading into its HIRE entry and turns perks and steps
 * into text there, while the jobs go out as a list of their own. Perks and steps depend on the
 * facts, but the jobs are passed on whatever the facts say.
 */
import type { Job } from '../../../rules/website/content/set';
import { kids, mint, navy, sun, teal } from './tones';

/**
 * One heading in two halves, which read on from each other, so change them together.
 */
export const HIRE_HERO_BASE = { heroTitle1: 'Dạy ở nơi', heroTitle2: 'người thầy được đầu tư' };

/** What the centre promises teachers. Shown once its jobs are confirmed. */
export const PERKS = [
  {
    no: '01',
    title: 'Lương rõ trước khi ký',
    body: 'Đơn giá giờ dạy, giờ soạn bài và phụ cấp nằm trên một trang, không có khoản nói miệng.',
    ...mint,
  },
  {
    no: '02',
    title: 'Giáo án dùng được ngay',
    body: 'Mỗi buổi có mục tiêu, học liệu và phương án dự phòng. Thầy cô dành sức cho học viên.',
    ...navy,
  },
  {
    no: '03',
    title: 'Có người dự giờ để giúp',
    body: 'Trưởng nhóm ngồi cuối lớp, ghi điều hay trước, rồi cùng thầy cô chọn một điểm để thử lại.',
    ...teal,
  },
  {
    no: '04',
    title: 'Học tiếp khi đi làm',
    body: 'Trung tâm trả phí cho một khóa nghiệp vụ mỗi năm theo kế hoạch hai bên thống nhất.',
    ...kids,
  },
  {
    no: '05',
    title: 'Lịch dạy báo trước một tháng',
    body: 'Cần đổi buổi thì có người xếp dạy thay; thầy cô không phải tự đi nhờ đồng nghiệp.',
    ...sun,
  },
  {
    no: '06',
    title: 'Bớt giấy tờ sau giờ học',
    body: 'Điểm danh, nhận xét và bài tập làm trên một cổng, ghi một lần là xong.',
    ...mint,
  },
];

/**
 * Entries have no key of their own, and content.test.ts expects exactly j1 to j6, so adding or
 * removing a job means updating that test. Pay is free text because the units differ: some jobs
 * are paid by the month and others by the hour.
 */
export const JOBS: readonly Job[] = [
  {
    title: 'Giáo viên tiếng Anh mầm non',
    loc: 'Quilo Cầu Giấy',
    type: 'Toàn thời gian',
    pay: '14 – 20 triệu / tháng',
    ...kids,
    tags: ['Thích hát và vận động cùng trẻ', 'Phát âm rõ, CEFR B2 trở lên'],
  },
  {
    title: 'Giáo viên tiếng Anh tiểu học',
    loc: 'Quilo Hai Bà Trưng',
    type: 'Toàn thời gian',
    pay: '15 – 22 triệu / tháng',
    ...mint,
    tags: ['Đã đứng lớp từ một năm', 'Biết kể chuyện để dạy ngữ pháp'],
  },
  {
    title: 'Giáo viên IELTS',
    loc: 'Quilo Quận 1',
    type: 'Toàn thời gian hoặc theo giờ',
    pay: '250 – 400 nghìn / giờ',
    ...navy,
    tags: ['IELTS 7.5, Writing 7.0 trở lên', 'Chấm bài chi tiết, đúng hẹn'],
  },
  {
    title: 'Giáo viên bản ngữ',
    loc: 'Hà Nội và TP.HCM',
    type: 'Bán thời gian',
    pay: '450 – 600 nghìn / giờ',
    ...sun,
    tags: ['Có giấy phép lao động hoặc đủ điều kiện xin', 'Có chứng chỉ sư phạm'],
  },
  {
    title: 'Trợ giảng',
    loc: 'Quilo Thủ Đức',
    type: 'Bán thời gian, buổi tối và cuối tuần',
    pay: '50 – 70 nghìn / giờ',
    ...teal,
    tags: ['Sinh viên năm hai trở lên', 'Kiên nhẫn với nhóm nhỏ'],
  },
  {
    title: 'Nhân viên học vụ',
    loc: 'Quilo Thủ Đức',
    type: 'Toàn thời gian',
    pay: '9 – 12 triệu / tháng',
    ...mint,
    tags: ['Nói chuyện ấm áp, ghi chép cẩn thận', 'Làm được ca tối'],
  },
];

/**
 * Used only when the facts bring no steps of their own; a list from the facts replaces this one
 * whole and is not merged with it. The numbers are written by hand, so moving a step means
 * renumbering the rest.
 */
export const HIRE_STEPS = [
  {
    no: '1',
    title: 'Gửi hồ sơ',
    body: 'CV và một video dạy thử khoảng năm phút. Nhân sự phản hồi trong 3 ngày làm việc.',
  },
  {
    no: '2',
    title: 'Trò chuyện',
    body: 'Bốn mươi phút với trưởng nhóm: kể về một lớp khó và cách thầy cô xoay xở.',
  },
  {
    no: '3',
    title: 'Dạy thử',
    body: 'Một buổi với học viên thật, có giáo viên của lớp ngồi cùng. Buổi này được trả công.',
  },
  {
    no: '4',
    title: 'Nhận lời mời',
    body: 'Kết quả và mức lương gửi bằng email trong 48 giờ, kèm góp ý cho buổi dạy thử.',
  },
];
