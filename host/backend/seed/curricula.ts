/** A curriculum for each of the 19 programmes, with library sources in every state that the materials office meets. */
import { classPlans } from '../../../demo/classes';
import { lessons as classLogs } from '../../../demo/lessons';
import { levelOfProgram } from '../../../src/common/centre/levels';
import type { Unread } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import programs from '../../../src/rules/curriculum/programs';
import catalog from '../../../src/rules/curriculum/public-catalog';
import { type Curriculum, curriculumCollection, type Lesson, type Source } from '../functions/ground/library';
import type { Write } from '../store/documents';

type Step = readonly [name: string, inClass: string, homework: string];

/** Each topic is taught in the steps of its stage, one lesson a step. */
interface Stage {
  readonly topics: readonly string[];
  readonly steps: readonly Step[];
}

const kindergarten: Stage = {
  topics: 'Hello,Colours,Shapes,My body,Toys,Family,Pets,Fruit,Weather,Clothes,My house,The farm'.split(','),
  steps: [
    ['Từ mới', 'Làm quen sáu từ qua đồ thật và thẻ tranh.', 'Chỉ và gọi tên ba đồ vật ở nhà.'],
    ['Bài hát', 'Hát và vận động theo bài của chủ đề.', 'Hát lại cho cả nhà nghe.'],
    ['Truyện tranh', 'Nghe kể truyện, đoán trang tiếp theo.', 'Vẽ nhân vật con thích nhất.'],
    ['Âm và chữ', 'Nghe âm đầu, tô chữ trên khay cát.', 'Tô một trang chữ.'],
    ['Thủ công', 'Cắt, dán và nói về sản phẩm của mình.', 'Khoe sản phẩm bằng một câu tiếng Anh.'],
    ['Ôn tập', 'Trò chơi theo trạm với cả sáu từ.', 'Chơi lật thẻ cùng bố mẹ.'],
  ],
};

const children: Stage = {
  topics:
    'About me,At school,Animals,Family and friends,Food,Weather,My home,Sports,In town,Holidays,Jobs,Our planet'.split(
      ',',
    ),
  steps: [
    ['Vocabulary', 'Học mười từ mới, hỏi đáp theo cặp.', 'Viết mỗi từ vào một câu của riêng con.'],
    ['Grammar', 'Rút mẫu câu từ hội thoại, luyện qua trò chơi.', 'Làm hai trang sách bài tập.'],
    ['Listening & speaking', 'Nghe và nối tranh, đóng vai theo nhóm.', 'Ghi âm năm câu về chủ đề.'],
    ['Reading & writing', 'Đọc truyện ngắn, viết đoạn theo mẫu.', 'Viết một đoạn năm câu, kèm tranh vẽ.'],
  ],
};

const ielts: Stage = {
  topics: 'Home,Education,Travel,Work,Health,Technology'.split(','),
  steps: [
    ['Listening', 'Đọc trước câu hỏi, đoán loại từ, nghe và soát bẫy.', 'Làm một bài nghe, ghi lại chỗ sai.'],
    ['Reading', 'Đọc lướt lấy ý chính, tìm dòng chứa bằng chứng.', 'Làm một bài đọc trong 20 phút.'],
    ['Speaking', 'Lập dàn ý trong một phút, nói theo cặp.', 'Ghi âm hai phút và tự chấm.'],
    ['Writing', 'Phân tích đề, viết chung mở bài, sửa chéo.', 'Viết trọn bài và nộp trên hệ thống.'],
  ],
};

/** How every stretch of twelve lessons ends. */
const closingSteps: Readonly<Record<number, string>> = {
  10: 'Mock test',
  11: 'Chữa mock test',
  0: 'Kiểm tra chặng',
};

const MB = 1024 * 1024;

/** Every so many lessons name a source of this sort. */
const sourceSorts: readonly (readonly [every: number, Omit<Source, 'sourceId'>])[] = [
  [2, { reason: 'ok', kind: 'slide', name: 'Slide.pptx', bytes: 3 * MB }],
  [3, { reason: 'ok', kind: 'worksheet', name: 'Worksheet.pdf', bytes: 240_000 }],
  [5, { reason: 'noManifest', kind: 'worksheet', name: 'Homework.pdf', bytes: -1 }],
  [7, { reason: 'oversize', kind: 'slide', name: 'Video.mp4', bytes: 48 * MB }],
  [8, { reason: 'webapp', kind: '', name: 'Quiz', bytes: -1, href: 'https://example.com/quiz' }],
  [9, { reason: 'kind', kind: '', name: 'Scan.pdf', bytes: 910_000 }],
  [11, { reason: 'missing', kind: 'answerKey', name: 'Answers.docx', bytes: -1 }],
  [13, { reason: 'folder', kind: '', name: 'Flashcards', bytes: -1 }],
  [17, { reason: 'external', kind: 'slide', name: 'Song', bytes: -1, href: 'https://example.com/songs' }],
  [19, { reason: 'brand', kind: 'test', name: 'Test (mẫu cũ).pdf', bytes: 520_000 }],
];

export function curricula(materials: readonly Unread[]): Write[] {
  return programs.flatMap(({ id, sessions }) => {
    const sessionCount = sessions ?? 24;
    const ofProgram = materials.filter(({ programId }) => programId === id);
    return [
      { path: `${curriculumCollection}/${id}`, data: curriculum(id, sessionCount, ofProgram) },
      // A browser may read only the number of sessions, which a class's progress is measured against.
      { path: `curriculum/${id}`, data: { sessionCount } },
    ];
  });
}

function curriculum(programId: string, count: number, materials: readonly Unread[]): Curriculum {
  const stage = count === 72 ? kindergarten : count === 48 ? children : ielts;
  const lessons = Array.from({ length: count }, (_, index) => lesson(programId, stage, index + 1, materials));
  // The youngest end their year with one show, over two sessions.
  const show = stage === kindergarten ? lessons.splice(-2)[0] : undefined;
  if (show) lessons.push({ ...show, no: `${count - 1}-${count}`, unit: 'Biểu diễn cuối khóa' });
  if (stage === ielts) {
    const clinic = { id: `${programId}_extra_1`, no: 'Extra', kind: 'extra', unit: 'Bổ trợ: chữa bài viết' };
    lessons.push({ ...lesson(programId, stage, count, []), ...clinic, sources: [] });
  }
  return { courseGuide: { text: `Mục tiêu: ${catalog.programs[programId]?.goal}` }, lessons };
}

function lesson(
  programId: string,
  { topics, steps }: Stage,
  no: number,
  materials: readonly Unread[],
): Lesson {
  const unit = Math.ceil(no / steps.length);
  const [step, inClass = '', homework = ''] = steps[(no - 1) % steps.length] ?? [];
  // What a demo class has really been taught in this lesson goes before the pattern.
  const classId = Object.keys(classLogs).find((code) => classPlans[code]?.programId === programId);
  const log = classLogs[text(classId)]?.[no];
  const isTest = no % 12 === 0;
  const isLast = no === topics.length * steps.length;
  const closing = isLast ? 'Thi cuối khóa' : closingSteps[no % 12];
  const pattern = `Unit ${unit}: ${topics[unit - 1]} · ${closing ?? step}`;
  return {
    // The demo's standards and plans are kept under these ids.
    id: `${programId}_demo_${no}`,
    no: String(no),
    kind: isTest ? 'test' : 'core',
    gv: no % 4 === 3 ? 'GVNN' : 'GVVN',
    unit: log ? headline(log.taught) : pattern,
    sb: log ? asPlanned(log.taught) : inClass,
    note: no % 3 === 0 ? 'Trợ giảng in worksheet trước giờ học.' : '',
    hw: log?.homework ?? homework,
    sources: [...imported(materials, no), ...waiting(programId, no)],
  };
}

/** That one class had to make a lesson up says nothing about the course. */
const asPlanned = (taught: string) => taught.replace(/^Học bù\. /, '');

/** The first thought of a teacher's log. */
function headline(taught: string): string {
  return text(asPlanned(taught).split(/[.:;](?: |$)/)[0]);
}

/** A file that was uploaded by hand has its own name as its source, which is no code of the library. */
function imported(materials: readonly Unread[], no: number): Source[] {
  return materials
    .filter(({ sessionNo, sourceId }) => sessionNo === no && /^[\w-]{4,90}$/.test(text(sourceId)))
    .map(({ sourceId, kind, title, fileSize }) => ({
      sourceId: text(sourceId),
      reason: 'ok',
      kind: text(kind),
      name: text(title),
      bytes: Number(fileSize),
    }));
}

function waiting(programId: string, no: number): Source[] {
  const level = levelOfProgram[programId];
  const own = sourceSorts
    .filter(([every]) => no % every === 0)
    .map(([every, sort]) => ({
      ...sort,
      sourceId: `google_${programId}_lesson${no}_${every}`,
      name: `${level} buổi ${no} – ${sort.name}`,
    }));
  // One book serves the first three lessons.
  const book = {
    sourceId: `google_${programId}_book`,
    kind: 'syllabus',
    name: `${level} – Student's book.pdf`,
  };
  return no <= 3 ? [{ ...book, reason: 'ok', bytes: 9 * MB }, ...own] : own;
}
