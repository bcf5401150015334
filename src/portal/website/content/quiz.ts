/*
 * Holds the placement quiz: its questions, the text of each result and the starting level to
 * suggest. Short answer codes tie the parts together, so `QUIZRES_ANSWERS` and the keys of
 * `LEVEL_START` must use the codes given in `QUIZ`. The campus question is the exception: its
 * options are built from `CAMPUSES` when the module loads, and the preview answers leave it out.
 */
import { CAMPUSES } from './campuses';

/**
 * `sub` tells the visitor there are four questions, as does `quizBody` in `PRICING_BASE`; adding
 * or dropping one in `QUIZ` means rewording both.
 */
export const QUIZ_INTRO = {
  title: 'Lộ trình nào hợp với bạn?',
  sub: 'Trả lời bốn câu để gợi ý chương trình và cấp độ bắt đầu. Học phí và địa chỉ cơ sở chỉ hiện khi trung tâm xác nhận.',
};

/**
 * `v` is the code and the other two are words to show. All three are plain strings, so the
 * compiler notices neither swapped arguments nor a mistyped code. Compare answers by `v`: the code
 * '4-7' has a bare hyphen, while its label '4 – 7 tuổi' has a spaced dash.
 */
const option = (v: string, label: string, desc: string) => ({ v, label, desc });

/** The answer codes decide the result; only their words may change. */
export const QUIZ = [
  {
    key: 'age',
    q: 'Học viên bao nhiêu tuổi?',
    sub: 'Quilo xếp lớp theo độ tuổi trước, trình độ sau — để bạn học cùng nhóm bạn đồng trang lứa.',
    opts: [
      option('4-7', '4 – 7 tuổi', 'Mầm non & tiểu học đầu cấp'),
      option('8-11', '8 – 11 tuổi', 'Tiểu học'),
      option('12-17', '12 – 17 tuổi', 'THCS & THPT'),
      option('18+', '18 tuổi trở lên', 'Sinh viên & người đi làm'),
    ],
  },
  {
    key: 'level',
    q: 'Trình độ tiếng Anh hiện tại?',
    sub: 'Cứ ước lượng — bài kiểm tra RVK tại cơ sở sẽ xác định chính xác.',
    opts: [
      option('new', 'Mới bắt đầu', 'Chưa học hoặc học chưa đều'),
      option('basic', 'Giao tiếp cơ bản', 'Hiểu câu ngắn, nói được vài câu'),
      option('good', 'Khá, cần nâng cao', 'Tự tin nghe nói, yếu viết học thuật'),
      option('cert', 'Đã có chứng chỉ', 'IELTS, TOEIC hoặc Cambridge'),
    ],
  },
  {
    key: 'goal',
    q: 'Mục tiêu quan trọng nhất?',
    sub: 'Chúng tôi chọn giáo trình và cách đánh giá theo mục tiêu này.',
    opts: [
      option('found', 'Nền tảng & yêu thích tiếng Anh', 'Phát âm chuẩn, dám nói, học đều mỗi ngày'),
      option('school', 'Học tốt ở trường & thi chứng chỉ', 'Cambridge, học sinh giỏi, thi vào lớp 10'),
      option('ielts', 'IELTS hoặc du học', 'Cần điểm số và hồ sơ trong 6 – 18 tháng'),
      option('work', 'Công việc & doanh nghiệp', 'Email, họp, thuyết trình với đối tác'),
    ],
  },
  {
    key: 'city',
    q: 'Bạn muốn học ở cơ sở nào?',
    sub: 'Chọn nơi thuận tiện nhất — chúng tôi sẽ giữ chỗ dự giờ tại đó.',
    opts: CAMPUSES.map(({ key, name, city }) => option(key, name, city)),
  },
];

/** Why a programme fits, for the answers that lead to it. */
export const QUIZRES_BASE = {
  kinder: {
    label: 'Kết quả Kindergarten',
    why: 'Ở tuổi này con học bằng tai trước. Kindergarten cho con nghe, hát và chơi thật nhiều, để lúc cầm bút viết thì âm đã quen miệng.',
  },
  adventure: {
    label: 'Kết quả Adventure',
    why: 'Con đã biết đọc và rất thích nghe chuyện. Adventure dùng truyện ngắn để con nói thành câu, rồi chuẩn bị dần cho Starters và Movers.',
  },
  discovery: {
    label: 'Kết quả Discovery',
    why: 'Bắt đầu ở tuổi cấp hai không hề muộn. Discovery bù phần nền bằng chủ đề hợp tuổi, không bắt bạn học lại bài hát thiếu nhi, rồi nối sang IELTS.',
  },
  ielts: {
    label: 'Kết quả IELTS',
    why: 'Chương trình có sáu cấp, từ củng cố nền tảng đến band 6.5+. Bài kiểm tra đầu vào cho biết bạn nên vào cấp nào và kỹ năng nào cần luyện trước.',
  },
  corp: {
    label: 'Kết quả Corporate Training',
    why: 'Bạn cần tiếng Anh cho việc của ngày mai. Corporate Training luyện ngay trên email, cuộc họp và bài thuyết trình bạn đang làm.',
  },
};

/** Answers that lead to each result, for its preview. */
export const QUIZRES_ANSWERS = {
  kinder: { age: '4-7', level: 'new', goal: 'found' },
  adventure: { age: '8-11', level: 'new', goal: 'school' },
  discovery: { age: '12-17', level: 'new', goal: 'school' },
  ielts: { age: '12-17', level: 'basic', goal: 'ielts' },
  corp: { age: '18+', level: 'good', goal: 'work' },
};

/** Where the result says to start, by the answer on the level. */
export const LEVEL_START = {
  new: 'Cấp độ 1 · Foundation',
  basic: 'Cấp độ 2 · Explorer',
  good: 'Cấp độ 3 – 4 · Achiever',
  cert: 'Chặng nâng cao · Mastery',
};

/**
 * Pairs each level code with its starting point, taken from `LEVEL_START` so that the wording is
 * kept once: 'good' gives 'Cấp độ 3 – 4 · Achiever'. `labelAdmin` quotes the option's label from
 * `QUIZ` by hand and has to be updated when that label is reworded.
 */
export const QUIZLEVEL_BASE = {
  new: { labelAdmin: 'Mức “Mới bắt đầu”', label: LEVEL_START.new },
  basic: { labelAdmin: 'Mức “Giao tiếp cơ bản”', label: LEVEL_START.basic },
  good: { labelAdmin: 'Mức “Khá, cần nâng cao”', label: LEVEL_START.good },
  cert: { labelAdmin: 'Mức “Đã có chứng chỉ”', label: LEVEL_START.cert },
};
