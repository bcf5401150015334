/** The lessons of two levels, for a preview without an account and for a class whose catalogue is still empty. */

interface BuiltInLesson {
  /** "Extra" on a supplementary lesson. */
  readonly no: string;
  readonly unit: string;
  readonly sb: string;
  readonly note: string;
  /**
   * Filled in even for a lesson without homework, which says so in words, so an empty check does
   * not find those lessons.
   */
  readonly hw: string;
  /** Who teaches it: the Vietnamese teacher or the foreign one. */
  readonly gv?: 'GVVN' | 'GVNN';
  /**
   * In the built-in lessons, `esl` and `qa` are set for WAY alone and `gv` for A3 alone, so a
   * reader has to do without any of the three.
   */
  readonly esl?: string;
  readonly qa?: string;
}

/**
 * All three places are strings, so the compiler does not notice when two of them are swapped.
 */
type Line = readonly [unit: string, sb: string, hw: string];

/**
 * Makes the seven lessons of one unit: two on `words`, two on `grammar`, then a story, a project
 * and a review, whose texts differ between units by the unit's name alone. The count matters to
 * `adventureLessons`: one more line here would make its 48 lessons 54.
 */
function unitLines(unit: string, words: string, grammar: string): Line[] {
  return [
    [unit, `Từ vựng: ${words}`, 'Vẽ và ghi tên mười từ mới.'],
    [unit, `Nghe và hỏi đáp theo cặp: ${words}`, 'Nghe lại bài hội thoại hai lần.'],
    [`${unit} · Grammar`, `Ngữ pháp: ${grammar}`, 'Làm phiếu ngữ pháp của buổi.'],
    [`${unit} · Grammar`, `Trò chơi đặt câu: ${grammar}`, 'Thu âm năm câu của con.'],
    [unit, 'Đọc truyện ngắn và kể lại theo tranh', 'Đọc lại truyện cho bố mẹ nghe.'],
    [unit, 'Đóng vai và làm dự án nhóm', 'Hoàn thành áp phích của nhóm.'],
    [`${unit} · Review`, 'Ôn từ vựng và mẫu câu của unit', 'Làm phiếu ôn tập.'],
  ];
}

/**
 * `units` is put into running text, so it may be any phrase: 'Unit 1 – 3' gives "Review Unit 1 –
 * 3", and the calls for the midterm and the whole course pass words instead of unit numbers.
 */
const reviewLine = (units: string): Line => [
  `Review ${units}`,
  `Ôn tập ${units} qua trò chơi`,
  'Xem lại sổ từ vựng.',
];

/**
 * Builds the lessons of level A3 in teaching order; number and teacher both follow from the place
 * in the list.
 */
function adventureLessons(): BuiltInLesson[] {
  // Each half has three units of seven lessons and three single ones, 24 in all, so the course
  // comes to the 48 sessions that `LMS_LEVELS` gives for A3. The mock test is lesson 23 and the
  // achievement test lesson 48.
  const lines: Line[] = [
    ...unitLines('Unit 1: My day', 'giờ giấc và việc hằng ngày', 'thì hiện tại đơn'),
    ...unitLines('Unit 2: Around town', 'nơi chốn trong phố', 'giới từ chỉ vị trí'),
    ...unitLines('Unit 3: Wild animals', 'con vật và nơi chúng sống', 'so sánh hơn'),
    reviewLine('Unit 1 – 3'),
    ['Mock test', 'Bài thi thử giữa khóa', 'Ghi lại ba câu con thấy khó.'],
    reviewLine('bài giữa khóa'),
    ...unitLines('Unit 4: At the market', 'món ăn và số lượng', 'some và any'),
    ...unitLines('Unit 5: Rain or shine', 'thời tiết và trang phục', 'thì hiện tại tiếp diễn'),
    ...unitLines('Unit 6: Last weekend', 'trò chơi và chuyến đi', 'thì quá khứ đơn'),
    reviewLine('Unit 4 – 6'),
    reviewLine('cả khóa'),
    ['Achievement test', 'Bài thi cuối khóa', 'Không có bài về nhà.'],
  ];
  // `place` counts from 0, so lesson 1 has place 0 and goes to GVVN, lesson 2 to GVNN, and so on
  // by turns. As a unit has seven lessons, an odd number, the turns swap from unit to unit: Unit 1
  // opens with GVVN at place 0, Unit 2 with GVNN at place 7. A line inserted above renumbers all
  // later lessons and swaps their teachers.
  return lines.map(([unit, sb, hw], place) => ({
    no: String(place + 1),
    gv: place % 2 === 0 ? 'GVVN' : 'GVNN',
    unit,
    sb,
    note: 'Mang sách học và sổ từ vựng.',
    hw,
  }));
}

/** The learner pages find milestones and quizzes by their words, such as "mock test" and "kiểm tra 15". */
const waystage: readonly (readonly [no: string, ...Line])[] = [
  ['1', 'Làm quen với bài thi', 'Bốn phần thi và mục tiêu của từng bạn', 'Viết năm câu về mục tiêu của em.'],
  ['2', 'Unit 1: Family', 'Listening: nghe tên riêng và con số', 'Chép chính tả một đoạn hội thoại.'],
  ['Extra', 'Phát âm', 'Âm cuối và trọng âm của từ', 'Thu âm hai mươi từ.'],
  ['3', 'Unit 1: Family', 'Reading: đọc lướt tìm ý chính', 'Tóm tắt bài đọc trong ba câu.'],
  ['4', 'Unit 1: Family', 'Speaking Part 1. Kiểm tra 15 phút', 'Thu âm năm câu trả lời.'],
  ['5', 'Unit 2: Home town', 'Writing: câu đơn và câu ghép', 'Viết 80 từ về quê em.'],
  ['Extra', 'Ngữ pháp', 'Hiện tại đơn và hiện tại tiếp diễn', 'Làm phiếu ngữ pháp.'],
  ['6', 'Unit 2: Home town', 'Listening: theo dõi chỉ đường trên bản đồ', 'Nghe lại và vẽ đường đi.'],
  ['7', 'Unit 2: Home town', 'Reading: đúng, sai hay không có', 'Làm một bài đọc trong 20 phút.'],
  ['8', 'Ôn Unit 1 – 2', 'Sổ lỗi của em. Kiểm tra 15 phút', 'Ôn từ vựng hai unit.'],
  ['9', 'Mock test 1', 'Listening và Reading', 'Ghi lại các câu chưa chắc.'],
  ['10', 'Unit 3: School', 'Writing Task 1: đọc biểu đồ cột', 'Viết câu mở bài và câu tổng quan.'],
  ['11', 'Unit 3: School', 'Speaking Part 2: kể về một người', 'Thu âm bài nói hai phút.'],
  ['12', 'Unit 3: School', 'Listening: chọn đáp án. Kiểm tra 15 phút', 'Nghe một bài giảng ngắn.'],
  ['Extra', 'Từ vựng', 'Học từ theo cụm', 'Làm mười thẻ từ.'],
  ['13', 'Unit 4: Health', 'Reading: nối tiêu đề với đoạn', 'Gạch câu chủ đề của từng đoạn.'],
  ['14', 'Unit 4: Health', 'Writing Task 1: tả xu hướng', 'Viết 150 từ về một biểu đồ đường.'],
  ['15', 'Mock test 2', 'Listening và Reading', 'Ghi lại các câu chưa chắc.'],
  ['16', 'Unit 4: Health', 'Speaking Part 2. Kiểm tra 15 phút', 'Thu âm bài nói về một thói quen.'],
  ['17', 'Unit 5: Travel', 'Listening: điền ghi chú', 'Chép chính tả một đoạn độc thoại.'],
  ['18', 'Unit 5: Travel', 'Writing Task 2: lập dàn ý', 'Lập dàn ý cho hai đề.'],
  ['19', 'Mock test 3', 'Speaking + W test', 'Tự chấm bài viết theo tiêu chí.'],
  ['20', 'Chữa mock test 3', 'Nhận xét bài nói và bài viết của từng bạn', 'Viết lại bài đã được chữa.'],
  ['21', 'Unit 5: Travel', 'Reading: điền tóm tắt. Kiểm tra 15 phút', 'Làm một bài đọc trong 20 phút.'],
  ['22', 'Unit 6: Technology', 'Writing Task 2: đoạn thân bài', 'Viết hai đoạn thân bài.'],
  ['23', 'Unit 6: Technology', 'Speaking Part 3: nêu lý do', 'Thu âm ba câu trả lời.'],
  ['24', 'Ôn Unit 3 – 6', 'Chia thời gian làm bài. Kiểm tra 15 phút', 'Ôn từ vựng bốn unit.'],
  ['25', 'Mock test 4', 'Đủ bốn kỹ năng', 'Ghi lại các câu chưa chắc.'],
  ['26', 'Tổng ôn', 'Những lỗi cả lớp hay gặp', 'Xem lại sổ lỗi.'],
  ['27', 'Thi cuối khóa', 'Đủ bốn kỹ năng', 'Không có bài về nhà.'],
  ['28', 'Tổng kết', 'Chữa bài thi cuối khóa và chọn chặng tiếp theo', 'Không có bài về nhà.'],
];

/**
 * Keyed by level code, with entries for A3 and WAY alone. The type promises a list for every
 * string, but a code such as 'KA' gives undefined, so look before use. WAY has 31 rows: 28
 * numbered lessons and three marked "Extra", so `no` is not unique there and the length of the
 * list is not the number of sessions. The lists are built once, when the module loads, and this
 * has to stay below `reviewLine` and `waystage`: both are constants and cannot be read before
 * their own lines have run.
 */
export const LMS_SESSIONS: Readonly<Record<string, readonly BuiltInLesson[]>> = {
  A3: adventureLessons(),
  WAY: waystage.map(([no, unit, sb, hw]) => ({
    no,
    unit,
    sb,
    note: 'Mang tập bài giảng và sổ lỗi.',
    hw,
    esl: 'Khởi động năm phút theo cặp; cuối buổi mỗi bạn nói một điều vừa học được.',
    qa: 'Kiểm bài về nhà đầu giờ và ghi lại những bạn cần kèm thêm.',
  })),
};
