/*
 * Holds the built-in course pages, the headings those pages share and the general questions and
 * answers. Three small helpers build the repeated parts of a course, and they run while the module
 * loads, so they have to stay above COURSES: a const arrow function used before its declaration
 * throws. Prices are the one part that comes from elsewhere, looked up in the centre's draft
 * figures and formatted once. builtinContent passes the results on without consulting the facts,
 * so confirming a fact changes nothing here.
 */
import type { Course, CourseLevel, Faq } from '../../../rules/website/content/set';
import { DRAFT } from '../../../rules/website/facts/centre';
import { fmtVnd } from '../../../rules/website/facts/money';

/**
 * Turns five positional strings into one level. All five have the same type, so the compiler does
 * not notice two swapped arguments; check the order by eye. For example, level('KA', 'Kindergarten
 * A', 'Làm quen', …, '72 buổi') puts 'Làm quen' in cefr and '72 buổi' in hours. Both fields are
 * display text and looser than their names: cefr also carries exam bands such as 'Band 4.5' and
 * lead times such as 'Trước 18 tháng', and hours carries session counts or 'Theo cấp IELTS', so
 * neither can be parsed as a number. Keeping no as a string preserves the leading zero in '01'.
 */
const level = (no: string, name: string, cefr: string, focus: string, hours: string): CourseLevel => ({
  no,
  name,
  cefr,
  focus,
  hours,
});
/**
 * Pairs a short result with a sentence that makes it concrete, as in 'Nói trọn câu' followed by
 * phrases a child might say. No return type is given, so the shape is checked only where COURSES
 * is matched against Course. As with level, both arguments are strings and a swap would compile,
 * leaving the long sentence as the title.
 */
const outcome = (title: string, body: string) => ({ title, body });
/**
 * Looks up the draft price under a plan key and formats it for display. The argument is a plain
 * string, and a key that prices does not have makes the lookup undefined, which is then what
 * fmtVnd receives, so check the spelling against DRAFT when adding a course. The call runs once
 * for each priced course while the module loads; the result is a fixed string, and changing
 * DRAFT.prices afterwards does not reach it. Courses without a listed price, namely ai, stem and
 * study, write their own text instead of calling this.
 */
const price = (plan: string) => fmtVnd(DRAFT.prices[plan]);

/**
 * Using satisfies checks each entry against Course yet keeps the exact keys in the type, so
 * COURSES.kinder is known to exist and a mistyped key is a compile error. Property order counts,
 * because content.test.ts expects the keys from kinder through to study in this sequence. The
 * level count in length is typed by hand: kinder says 3 cấp and has three level calls, discovery
 * says 6 cấp and has six, so adding a level means editing both. Courses marked soon have empty
 * outcomes and levels, and code that reads these lists must cope with that.
 */
export const COURSES = {
  kinder: {
    soon: false,
    tag: 'Tiếng Anh mầm non',
    name: 'Kindergarten',
    nameEn: 'First words, first songs',
    intro:
      'Con học tiếng Anh như từng học nói: nghe trước, hát theo, chỉ tay, rồi bật ra thành câu. Buổi nào cũng có một bài hát, một trò chơi và một câu mới để tối về khoe ba mẹ.',
    age: '4 – 6 tuổi',
    length: '3 cấp · 72 buổi / cấp',
    price: price('kinder'),
    outcomes: [
      outcome('Nghe và làm theo', 'Cô nói “Find something red”, con chạy đi tìm mà không đợi dịch.'),
      outcome('Nói trọn câu', '“I like mangoes”, “Can I have the blue one?” thay cho từng từ rời.'),
      outcome('Ghép âm thành từ', 'Nhìn c – a – t, con tự đọc ra “cat”, rồi thử với từ chưa gặp bao giờ.'),
      outcome('Viết dòng đầu tiên', 'Viết tên mình và một câu ngắn dưới bức tranh con vẽ.'),
    ],
    levels: [
      level('KA', 'Kindergarten A', 'Làm quen', 'Nghe, hát, gọi tên đồ vật và con vật quanh mình', '72 buổi'),
      level('KB', 'Kindergarten B', 'Tập nói', 'Trả lời bằng câu ngắn, nhận mặt âm', '72 buổi'),
      level('KC', 'Kindergarten C', 'Tập đọc', 'Tự đọc truyện tranh, viết những câu đầu tiên', '72 buổi'),
    ],
  },
  adventure: {
    soon: false,
    tag: 'Tiếng Anh tiểu học',
    name: 'Adventure',
    nameEn: 'Read a story, tell it your way',
    intro:
      'Mỗi chủ đề là một câu chuyện ngắn. Cả lớp đọc, đoán đoạn kết, đóng vai rồi từng em kể lại theo cách của mình. Từ mới nằm sẵn trong câu chuyện, nên con nhớ luôn lúc nào thì dùng.',
    age: '6 – 9 tuổi',
    length: '4 cấp · 48 buổi / cấp',
    price: price('adventure'),
    outcomes: [
      outcome('Kể lại truyện ngắn', 'Có mở đầu, có chuyện xảy ra, có kết thúc, không học thuộc lòng.'),
      outcome('Hỏi khi chưa hiểu', 'Dám nói “Can you say that again?” thay vì ngồi im.'),
      outcome('Đọc thành tiếng rõ ràng', 'Đúng âm cuối, biết nghỉ hơi ở dấu phẩy.'),
      outcome(
        'Viết năm câu về mình',
        'Gia đình, bạn thân, một ngày của con, câu nào cũng có chủ ngữ và động từ.',
      ),
    ],
    levels: [
      level('A1', 'Adventure 1', 'Starters · nửa đầu', 'Giới thiệu mình, gia đình và lớp học', '48 buổi'),
      level('A2', 'Adventure 2', 'Starters', 'Hỏi đáp về đồ vật, thói quen, sở thích', '48 buổi'),
      level(
        'A3',
        'Adventure 3',
        'Movers · nửa đầu',
        'Kể một ngày của mình, tả tranh bằng câu đủ ý',
        '48 buổi',
      ),
      level('A4', 'Adventure 4', 'Movers', 'Đọc truyện ngắn, kể chuyện đã qua', '48 buổi'),
    ],
  },
  discovery: {
    soon: false,
    tag: 'Tiếng Anh cho tuổi hay hỏi',
    name: 'Discovery',
    nameEn: 'Ask why, find out, write it down',
    intro:
      '“Tại sao ngôi sao lại sáng?” Từ những câu hỏi như thế, học viên tìm tài liệu, làm thử, tranh luận rồi viết thành đoạn. Tiếng Anh lúc này là công cụ để hiểu một điều mới, không chỉ là môn học.',
    age: '9 – 12 tuổi',
    length: '6 cấp · 48 buổi / cấp',
    price: price('discovery'),
    outcomes: [
      outcome('Nêu ý kiến kèm lý do', '“I think… because…” và biết nghe bạn phản đối đến hết câu.'),
      outcome('Đọc để tìm thông tin', 'Lướt một bài báo thiếu nhi, gạch đúng chỗ trả lời câu hỏi.'),
      outcome('Viết đoạn văn có bố cục', 'Một ý chính, hai ví dụ, một câu chốt.'),
      outcome(
        'Thuyết trình ba phút',
        'Nói trước lớp cùng nhóm, có hình minh họa và trả lời câu hỏi của bạn.',
      ),
    ],
    levels: [
      level('B1', 'Discovery 1', 'Vào Flyers', 'So sánh người và nơi mình biết, kể chuyến đi', '48 buổi'),
      level('B2', 'Discovery 2', 'Flyers · từ vựng', 'Nói về dự định, viết thư ngắn cho bạn', '48 buổi'),
      level(
        'B3',
        'Discovery 3',
        'Flyers · nghe',
        'Theo kịp hội thoại dài, kể trọn chuyện theo tranh',
        '48 buổi',
      ),
      level(
        'B4',
        'Discovery 4',
        'Flyers · đọc, viết',
        'Đọc báo thiếu nhi, viết truyện của riêng mình',
        '48 buổi',
      ),
      level('B5', 'Discovery 5', 'Flyers · nói', 'Bảo vệ ý kiến, thuyết trình cùng nhóm', '48 buổi'),
      level('B6', 'Discovery 6', 'Flyers', 'Dự án cuối khóa dùng cả bốn kỹ năng', '48 buổi'),
    ],
  },
  ielts: {
    soon: false,
    tag: 'Luyện thi trên nền vững',
    name: 'IELTS',
    nameEn: 'From steady basics to band 6.5+',
    intro:
      'Sáu cấp, mỗi cấp nhắm một mức điểm. Học viên viết hằng tuần, được chỉ ra lỗi nào đang kéo điểm xuống và sửa đúng lỗi đó trước khi học thêm mẹo làm bài.',
    age: '12 tuổi trở lên',
    length: '6 cấp · 30 – 45 giờ / cấp',
    price: price('ielts'),
    outcomes: [
      outcome('Listening', 'Nghe được ý chính ngay lần đầu, không mất dấu khi người nói đổi ý.'),
      outcome('Reading', 'Biết đoạn nào cần đọc kỹ, đoạn nào lướt, còn đủ giờ soát đáp án.'),
      outcome('Writing', 'Lập dàn ý trong năm phút, mỗi đoạn chỉ phát triển một luận điểm.'),
      outcome('Speaking', 'Trả lời thẳng câu hỏi rồi mới mở rộng bằng chuyện có thật của mình.'),
    ],
    levels: [
      level('01', 'IELTS Pre-A', 'CEFR A2', 'Chắc phát âm, ngữ pháp và vốn từ hằng ngày', '28 buổi'),
      level('02', 'IELTS Pre-B', 'CEFR B1', 'Nói thành đoạn, đọc và viết về chủ đề quen', '29 buổi'),
      level('03', 'IELTS Waystage', 'Band 4.5', 'Hiểu yêu cầu của cả bốn phần thi', '28 buổi'),
      level('04', 'IELTS Threshold', 'Band 5.0', 'Bắt ý chính, viết đoạn văn mạch lạc', '28 buổi'),
      level(
        '05',
        'IELTS Vantage',
        'Band 5.5',
        'Phát triển ý bằng lý do và ví dụ, viết trọn bài luận',
        '28 buổi',
      ),
      level(
        '06',
        'IELTS Advanced',
        'Band 6.5+',
        'Lập luận chặt, diễn đạt tự nhiên, giữ nhịp phòng thi',
        '35 buổi',
      ),
    ],
  },
  ai: {
    soon: true,
    tag: 'Đang xây dựng',
    name: 'Đào tạo AI',
    nameEn: 'Thinking with AI, in English',
    intro:
      'Khóa học dự kiến giúp học viên đặt câu hỏi rõ ràng cho công cụ AI bằng tiếng Anh, kiểm tra lại câu trả lời và biết điều gì không nên giao cho máy.',
    age: 'Công bố khi mở lớp',
    length: 'Công bố khi mở lớp',
    price: 'Chưa có',
    outcomes: [],
    levels: [],
  },
  stem: {
    soon: true,
    tag: 'Đang xây dựng',
    name: 'STEM',
    nameEn: 'Build it, test it, explain it',
    intro:
      'Khóa học dự kiến để các em tự tay làm cầu giấy, mạch điện nhỏ, mô hình chạy được, rồi giải thích bằng tiếng Anh vì sao nó chạy.',
    age: 'Công bố khi mở lớp',
    length: 'Công bố khi mở lớp',
    price: 'Chưa có',
    outcomes: [],
    levels: [],
  },
  corp: {
    soon: false,
    tag: 'Dành cho doanh nghiệp',
    name: 'Corporate Training',
    nameEn: 'English for the work you already do',
    intro:
      'Bài học lấy từ chính công việc của nhóm: email đang viết dở, cuộc họp tuần tới, bản trình bày cho đối tác. Trước khóa học, giáo viên gặp quản lý để chọn đúng tình huống cần luyện.',
    age: '18 tuổi trở lên',
    length: '4 cấp · 24 buổi / cấp',
    price: price('corp'),
    outcomes: [
      outcome('Email đọc một lần là hiểu', 'Nói rõ việc cần làm, ai làm, hạn nào.'),
      outcome('Họp không ngại lên tiếng', 'Xin nói, hỏi lại, phản đối lịch sự và chốt việc.'),
      outcome('Trình bày trước đối tác', 'Mở đầu gọn, đọc số liệu đúng, bình tĩnh khi bị hỏi khó.'),
      outcome('Điện thoại và gọi trực tuyến', 'Nghe được nhiều giọng, xác nhận lại con số và tên riêng.'),
    ],
    levels: [
      level('01', 'Starter at Work', 'CEFR A1 – A2', 'Chào hỏi, giới thiệu công việc, email ngắn', '24 buổi'),
      level('02', 'Daily Business', 'CEFR A2 – B1', 'Báo cáo tiến độ, gọi điện, đặt lịch', '24 buổi'),
      level('03', 'Meetings & Slides', 'CEFR B1', 'Điều phối cuộc họp, thuyết trình số liệu', '24 buổi'),
      level('04', 'Negotiation', 'CEFR B2', 'Thương lượng, viết đề xuất, xử lý khiếu nại', '24 buổi'),
    ],
  },
  study: {
    soon: false,
    tag: 'Đồng hành du học',
    name: 'Du học & Hồ sơ',
    nameEn: 'A plan before an application',
    intro:
      'Trước khi viết hồ sơ, gia đình và học viên cùng trả lời: học gì, ở đâu, chi phí bao nhiêu là vừa. Có câu trả lời rồi, từng giấy tờ, kỳ thi và hạn nộp được xếp thành một tờ lịch.',
    age: '15 tuổi trở lên',
    length: '4 bước, theo kỳ nhập học',
    price: 'Báo phí theo hồ sơ',
    outcomes: [
      outcome('Danh sách trường vừa sức', 'Có trường mơ ước, trường phù hợp và trường dự phòng.'),
      outcome('Lịch thi và hạn nộp', 'Gia đình biết tháng này cần xong việc gì.'),
      outcome('Bài luận của chính mình', 'Người hướng dẫn đặt câu hỏi và góp ý, không viết thay.'),
      outcome('Sẵn sàng ngày lên đường', 'Biết mở tài khoản, thuê nhà, gọi ai khi cần giúp.'),
    ],
    levels: [
      level('01', 'Định hướng', 'Trước 18 tháng', 'Chọn ngành, nước học và mức chi phí', '2 – 3 buổi tư vấn'),
      level(
        '02',
        'Chuẩn bị điểm',
        'Trước 12 tháng',
        'Học và thi chứng chỉ mà trường yêu cầu',
        'Theo cấp IELTS',
      ),
      level('03', 'Viết hồ sơ', 'Trước 8 tháng', 'Bài luận, thư giới thiệu, giấy tờ tài chính', '6 – 8 buổi'),
      level(
        '04',
        'Visa và lên đường',
        'Trước 3 tháng',
        'Tập phỏng vấn, chuẩn bị nơi ở và tuần đầu',
        '3 – 4 buổi',
      ),
    ],
  },
} satisfies Readonly<Record<string, Course>>;

/** Headings that all course pages share. */
export const COURSECOMMON_BASE = {
  outKicker: 'Sau khóa học',
  outTitle: 'Học xong, làm được gì?',
  pathKicker: 'Lộ trình',
  pathTitle: 'Lên từng cấp, biết rõ đích đến',
  priceTitle: 'Học phí & lịch học',
  ctaTitle1: 'Chưa chắc nên vào cấp nào?',
  ctaTitle2: 'Để bài kiểm tra trả lời.',
  ctaBody: 'Học viên nghe, nói, đọc và viết một chút, rồi gia đình nhận gợi ý nên bắt đầu từ đâu.',
};

/**
 * Questions have no key of their own, and content.test.ts expects exactly f1 to f5, so adding or
 * removing one means updating that test as well. Each entry must also pass checkData, which the
 * same test runs on it under both fact views. The answers describe how lessons, reports and the
 * student portal work, and they read the same whichever facts are confirmed, so a claim that needs
 * confirmation does not belong here. The readonly type stops edits at compile time only; nothing
 * freezes the array at run time.
 */
export const FAQS: readonly Faq[] = [
  {
    q: 'Con chưa học tiếng Anh bao giờ, vào lớp có bị ngợp không?',
    a: 'Độ tuổi nào cũng có lớp cho người mới. Những tuần đầu con nghe và làm theo là chính, giáo viên không ép nói. Khi đã quen cô, quen bạn, con sẽ tự lên tiếng.',
  },
  {
    q: 'Ba mẹ không giỏi tiếng Anh thì kèm con ở nhà thế nào?',
    a: 'Không cần dạy lại bài. Hãy hỏi con “Hôm nay lớp làm gì vui?” và để con diễn lại. Nhận xét của giáo viên viết bằng tiếng Việt, việc ở nhà được ghi thành từng bước ngắn.',
  },
  {
    q: 'Nghỉ một buổi thì con theo lại bằng cách nào?',
    a: 'Nội dung buổi học và bài về nhà nằm trên cổng học viên sau giờ học. Con xem lại ở nhà, đầu buổi sau giáo viên hỏi thêm phần con đã lỡ.',
  },
  {
    q: 'Khi nào con được lên cấp?',
    a: 'Sau bài kiểm tra cuối cấp. Giáo viên xem cả điểm lẫn cách con dùng tiếng Anh trong lớp. Nếu còn hổng, gia đình được báo rõ hổng ở đâu để chọn ôn thêm hay học lại.',
  },
  {
    q: 'Con học trước quên sau thì có đáng lo không?',
    a: 'Quên là một phần của việc học. Từ mới được ôn lại ở buổi sau, tuần sau và trong dự án cuối khóa. Mười phút mỗi tối giúp con nhớ lâu hơn hai tiếng vào Chủ nhật.',
  },
];
