/*
 * Produces the demo's monthly progress reports by joining hand-written remarks with figures summed
 * up from sessions, attendance and coursework. Two tables hold the remarks, one for each of two
 * neighbouring months. progressReports works out which months these are, and its inner function
 * gathers one learner's figures for a month and passes them to buildReport along with the remarks.
 * The sessions, attendance and coursework have to be built first, as they come in as arguments.
 */
import { vietnamMidnight } from '../src/common/vietnam-time';
import type { Attendance, ProgressReport, Session } from '../src/records';
import { formatScore } from '../src/rules/coursework';
import {
  buildReport,
  reportId,
  summarizeAssignments,
  summarizeAttendance,
  summarizeGrades,
} from '../src/rules/progress';
import { addDays, endOfMonth, startOfMonth } from '../src/rules/schedule';
import type { Calendar } from './calendar';
import type { Coursework } from './coursework';
import { type StoredSession, sessionStates } from './timetable';

/**
 * The compiler checks that there are three texts but not their order. The report takes them apart
 * by position, so swapping two would put the advice under the strengths.
 */
type Words = readonly [strengths: string, improve: string, suggest: string];

interface Item {
  /**
   * Class and learner are plain strings here and have to match the class ids of the assignments
   * and the uids of demo/people.ts. With a misspelt class the filter on assignments finds nothing
   * instead of failing.
   */
  readonly classId: string;
  readonly learner: string;
  readonly words: Words;
  /**
   * Can only be true or absent, and absent means published.
   */
  readonly draft?: true;
}

/** Of the last month that is over, all published. */
const lastMonth: readonly Item[] = [
  {
    classId: 'WAY-01',
    learner: 'demo-hv-a',
    words: [
      'Mạnh dạn nói trước lớp, biết kéo dài câu trả lời bằng một ví dụ của mình.',
      'Khi đọc còn dịch từng từ nên hay hết giờ ở bài thứ ba.',
      'Mỗi tối đọc một mẩu tin ngắn trong 3 phút, gấp lại rồi kể ý chính.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'demo-hv-b',
    words: [
      'Nghe số, giờ và địa chỉ rất chắc; thường là người đầu tiên có đáp án.',
      'Động từ ngôi thứ ba hay thiếu -s, cả khi nói lẫn khi viết.',
      'Chọn một nhân vật hoạt hình và kể ba việc bạn ấy làm mỗi ngày, ghi âm lại.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'hv-01',
    words: [
      'Chuẩn bị bài kỹ, hay giúp bạn cùng bàn tìm lỗi.',
      'Bài nói còn đọc thuộc, ít nhìn người nghe.',
      'Chỉ ghi năm từ khóa ra giấy rồi nói với gương trong một phút.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'hv-02',
    words: [
      'Vốn từ phong phú, viết thư có cảm xúc.',
      'Phát âm đuôi -ed chưa ổn định: "wanted", "watched".',
      'Nghe và nhại theo một đoạn phim 20 giây mỗi ngày.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'hv-09',
    words: [
      'Hiểu bài nhanh khi được xem hình hoặc sơ đồ.',
      'Vào lớp muộn nhiều nên lỡ phần khởi động và hướng dẫn.',
      'Gia đình giúp em rời nhà sớm hơn 20 phút; cô để sẵn phiếu khởi động trên bàn.',
    ],
  },
  {
    classId: 'A1-07',
    learner: 'hv-11',
    words: [
      'Con nhớ từ rất lâu và thích dạy lại cho em trai.',
      'Chữ viết còn to nhỏ chưa đều, con hay nóng ruột khi viết sai.',
      'Cho con viết trên bảng con ở nhà, xóa đi làm lại thoải mái.',
    ],
  },
  {
    classId: 'A1-07',
    learner: 'hv-13',
    words: [
      'Con lắng nghe bạn và luôn chờ đến lượt.',
      'Giọng con còn nhỏ, bạn ngồi xa chưa nghe được.',
      'Chơi trò "gọi điện thoại" từ phòng này sang phòng kia bằng tiếng Anh.',
    ],
  },
];

/** Of the month that is running or has just ended. */
const thisMonth: readonly Item[] = [
  {
    classId: 'WAY-01',
    learner: 'demo-hv-a',
    words: [
      'Đã nộp lại bài biểu đồ với câu tổng quan rõ và hai so sánh đúng.',
      'Nói Part 3 còn dừng lâu trước khi nêu lý do.',
      'Tập bắt đầu ngay bằng "The main reason is…", nghĩ ví dụ trong lúc nói.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'demo-hv-b',
    draft: true,
    words: [
      'Tự lập sổ lỗi sau bài kiểm tra, lỗi thiếu -s đã giảm một nửa.',
      'Chưa nộp bài biểu đồ; em nói không biết mở đầu thế nào.',
      'Cô gửi khung ba câu mở đầu, em chọn một và viết tiếp trong 15 phút.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'hv-03',
    draft: true,
    words: [
      'Làm bài đọc True / False / Not Given đúng 11 trên 13 câu.',
      'Ít phát biểu nếu không được gọi tên.',
      'Nhận vai đọc đáp án của nhóm trong hai buổi tới.',
    ],
  },
  {
    classId: 'WAY-01',
    learner: 'hv-06',
    words: [
      'Câu văn đa dạng, dùng "dipped", "peak", "in a row" đúng chỗ.',
      'Nghe bản đồ còn nhầm trái – phải khi nhân vật đổi hướng.',
      'Xoay tờ giấy theo hướng đi trong lúc nghe.',
    ],
  },
  {
    classId: 'A1-07',
    learner: 'hv-21',
    words: [
      'Con đã lên trước lớp một mình và giới thiệu đủ sáu người trong ảnh.',
      'Hai âm /f/ và /v/ con còn đọc giống nhau.',
      'Soi gương: với /f/ thì thổi bay mẩu giấy, với /v/ thì môi rung nhột.',
    ],
  },
  {
    classId: 'A1-07',
    learner: 'hv-18',
    draft: true,
    words: [
      'Con có trí nhớ tốt với bài hát và động tác.',
      'Con mệt ở 20 phút cuối, hay nằm ra bàn.',
      'Cho con ăn nhẹ trước giờ học; cô sẽ đổi hoạt động vận động xuống cuối giờ.',
    ],
  },
];

/**
 * A draft has published false and no publishedAtMs key at all, rather than a key that holds
 * undefined.
 */
type StoredReport = ProgressReport & { readonly published: boolean; readonly publishedAtMs?: number };

export function progressReports(
  calendar: Calendar,
  sessions: Readonly<Record<Session['id'], StoredSession>>,
  attendance: Readonly<Record<Attendance['id'], Attendance>>,
  work: Coursework,
): Record<ProgressReport['id'], StoredReport> {
  // A month that began less than a week ago has nothing to report yet.
  const running = startOfMonth(calendar.day(-7));
  // The day before the first of a month lies in the previous month, whatever its length. If day 0
  // of the calendar is the 5th, day -7 falls in the previous month, so both reported months are
  // over; from the 8th on, running is the current month.
  const before = startOfMonth(addDays(running, -1));
  const states = sessionStates(sessions);
  // Joined once for all reports. Each report passes the whole list on, together with a scope that
  // names the learner, the class and the month.
  const versions = [...Object.values(work.submissions), ...Object.values(work.submissionVersions)];

  const report = (
    month: string,
    publishedOn: string,
    { classId, learner, words, draft }: Item,
  ): StoredReport => {
    // Cuts YYYY-MM-DD down to YYYY-MM. This part of the id keeps two reports on the same learner
    // in the same class apart.
    const periodKey = month.slice(0, 7);
    const fromMs = vietnamMidnight(month);
    // The last millisecond of the month in Vietnam: midnight after its last day, less one. Both
    // ends belong to the month, and the next month's fromMs is this value plus one, so the two
    // neither overlap nor leave a gap.
    const toMs = vietnamMidnight(addDays(endOfMonth(month), 1)) - 1;
    const scope = { studentUid: learner, classId, fromMs, toMs };
    // Attendance, submissions and grades are handed over whole, but assignments are cut down to
    // the class first. The same short list then serves the summary of assignments and that of
    // grades.
    const ownTasks = Object.values(work.assignments).filter((task) => task.classId === classId);
    const present = summarizeAttendance(Object.values(attendance), { ...scope, sessions: states });
    const tasks = summarizeAssignments(ownTasks, versions, scope);
    const grades = summarizeGrades(Object.values(work.grades), ownTasks, scope);
    // Without graded rows the join gives an empty string. That is falsy, so the snapshot falls
    // back on grades.label through ||, where ?? would keep the empty text.
    const scores = grades.rows.map(({ score, maxScore }) => formatScore(score, maxScore)).join(', ');
    const [strengths, improve, suggest] = words;
    // The draft flag decides three things that must agree: this status, the published field, and
    // whether publishedAtMs exists. Spreading false adds no key, which is how a draft goes without
    // the time. A published report gets 20:00 Vietnam time on its day, midnight plus 20 hours.
    const status = draft ? 'draft' : 'published';
    return {
      id: reportId(classId, learner, periodKey),
      ...buildReport({
        classId,
        studentUid: learner,
        periodKey,
        fromMs,
        toMs,
        strengths,
        improve,
        suggest,
        status,
        snapshot: {
          attendance: present.label,
          assignments: tasks.detail,
          grades: scores || grades.label,
          dateNotes: [present.note, tasks.note, grades.note],
        },
        byUid: 'demo-gv',
      }),
      published: !draft,
      ...(!draft && { publishedAtMs: vietnamMidnight(publishedOn) + 20 * 3_600_000 }),
    };
  };
  // Reports of the earlier month go out on the third day of the running one. As running starts no
  // later than calendar.day(-7), that is day -5 at the latest, so they come before the reports of
  // the running month, which go out on day -1.
  const rows = [
    ...lastMonth.map((item) => report(before, addDays(running, 2), item)),
    ...thisMonth.map((item) => report(running, calendar.day(-1), item)),
  ];
  // The two demo learners stand in both tables, but for different months, so their reports have
  // different ids. The same learner and class twice in one table would share an id, and the later
  // row would silently replace the earlier.
  return Object.fromEntries(rows.map((row) => [row.id, row]));
}
