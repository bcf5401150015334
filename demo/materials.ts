/*
 * Turns a hand-written list of teaching materials, plus the handouts of the course library, into
 * stored records and their audit events. `materials` sends each item through `record`, which
 * registers the item's file with the shared `Files` collector and copies size, type and hash from
 * there into the record. That collector is therefore filled as a side effect, and its entries are
 * complete only after `materials` has run. `materialAudit` needs the finished records, because the
 * events follow from their `published` and `archived` flags.
 */
import type { Material, MaterialKind } from '../src/records';
import { buildCreateData, storagePath } from '../src/rules/materials/record';
import type { Calendar } from './calendar';
import { classPlans } from './classes';
import { handouts } from './courses/class-materials';
import type { CourseFile } from './courses/library';
import { type Page, pdf } from './courses/print/pdf';
import type { Files } from './files';
import { sheets } from './sheets';

/**
 * The short form in which a material is written down. `record` derives the rest, so an entry needs
 * only what differs from a published upload by `demo-gv`.
 */
interface Item {
  /**
   * Becomes the key of the record and the start of its audit event ids, so it has to be unique
   * across this list and the handouts. With a duplicate the later item would replace the earlier
   * one.
   */
  readonly id: Material['id'];
  readonly kind: MaterialKind;
  readonly title: string;
  readonly description?: string;
  readonly programId: string;
  /** Absent: the material belongs to the whole programme, until somebody binds it to a class. */
  readonly classId?: string;
  /**
   * Refers to the same numbering as the keys in `lessons`. It may lie ahead of the last logged
   * session, as with the plan for session 15 of `WAY-01`, whose log ends at 14.
   */
  readonly sessionNo?: number;
  /**
   * Set on a report about one learner. The blank report form has `isTemplate` instead and names
   * nobody.
   */
  readonly studentUid?: string;
  readonly isTemplate?: true;
  /** A https link, or the name of the file; neither on a record that still waits for its file. */
  readonly url?: string;
  /**
   * Serves both as the visible file name and, unless `source` supplies the bytes, as the key into
   * `sheets`. It needs an extension, because `Files.add` splits the name there and takes the
   * content type from the name.
   */
  readonly file?: string;
  /** The file of the course library that it was made from. */
  readonly source?: CourseFile;
  /**
   * Keeps the item unpublished. The entries that wait for a file, and those in this list without a
   * class, all carry it.
   */
  readonly draft?: true;
  /**
   * Also keeps the item unpublished, so an archived entry needs no `draft` of its own.
   */
  readonly archived?: true;
  /**
   * Falls back to `demo-gv` when absent.
   */
  readonly byUid?: string;
}

const items: readonly Item[] = [
  {
    id: 'm-way-de-cuong',
    kind: 'syllabus',
    title: 'Đề cương IELTS Waystage 4.5',
    description: 'Bốn kỹ năng theo từng chặng, ngày kiểm tra và cách tính chuyên cần.',
    programId: 'P16',
    classId: 'WAY-01',
    file: 'de-cuong-waystage.txt',
  },
  {
    id: 'm-way-phong',
    kind: 'slide',
    title: 'Speaking Part 1: Your home',
    description: 'Ba trang chiếu: câu hỏi, cụm từ, mẫu trả lời ba ý.',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 1,
    file: 'speaking-your-home.pdf',
  },
  {
    id: 'm-way-bieu-do',
    kind: 'worksheet',
    title: 'Phiếu viết: biểu đồ thư viện',
    description: 'Số liệu sáu tháng và khung câu tổng quan.',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 10,
    file: 'library-chart.pdf',
  },
  {
    id: 'm-way-kiem-tra',
    kind: 'test',
    title: 'Kiểm tra chặng 1 – phần đọc',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 12,
    file: 'progress-test-1-reading.pdf',
  },
  {
    id: 'm-way-dap-an',
    kind: 'answerKey',
    title: 'Đáp án kiểm tra chặng 1',
    description: 'Có dẫn dòng chứa bằng chứng để chữa trên lớp.',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 12,
    file: 'dap-an-chang-1.txt',
  },
  {
    id: 'm-way-du-lich',
    kind: 'worksheet',
    title: 'Từ vựng du lịch: đi đâu, bằng gì, với ai',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 14,
    file: 'travel-words.pdf',
  },
  {
    id: 'm-way-giao-an-15',
    kind: 'lessonPlan',
    title: 'Giáo án buổi 15: nói về nơi muốn đến',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 15,
    file: 'giao-an-buoi-15.txt',
  },
  {
    id: 'm-way-the-noi',
    kind: 'worksheet',
    title: 'Thẻ Speaking Part 2: A place you would like to visit',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 15,
    file: 'cue-card-place.pdf',
  },
  {
    id: 'm-way-phat-am',
    kind: 'worksheet',
    title: 'Bảng âm tương tác',
    description: 'Bấm vào từng âm để nghe. Dùng khi luyện đuôi -ed, -s.',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 11,
    url: 'https://example.com/phonemic-chart',
  },
  {
    id: 'm-way-tu-vung-cu',
    kind: 'worksheet',
    title: 'Danh sách từ chặng 1 (bản cũ)',
    description: 'Đã thay bằng bộ thẻ từ mới.',
    programId: 'P16',
    classId: 'WAY-01',
    file: 'tu-vung-chang-1-cu.txt',
    archived: true,
  },
  {
    id: 'm-way-thi-thu',
    kind: 'test',
    title: 'Đề thi thử chặng 2 – phần nghe',
    description: 'Chờ thu âm lại đoạn 3.',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 20,
    draft: true,
  },
  {
    id: 'm-bao-cao-ha-anh',
    kind: 'progressReport',
    title: 'Nhận xét giữa chặng – Trần Hà Anh',
    programId: 'P16',
    classId: 'WAY-01',
    studentUid: 'demo-hv-a',
    file: 'nhan-xet-ha-anh.txt',
  },
  {
    id: 'm-bao-cao-minh-khoi',
    kind: 'progressReport',
    title: 'Nhận xét giữa chặng – Trần Minh Khôi',
    programId: 'P16',
    classId: 'WAY-01',
    studentUid: 'demo-hv-b',
    file: 'nhan-xet-minh-khoi.txt',
  },
  {
    id: 'm-way-mau-bao-cao',
    kind: 'progressReport',
    title: 'Mẫu nhận xét giữa chặng',
    programId: 'P16',
    classId: 'WAY-01',
    isTemplate: true,
    file: 'mau-nhan-xet.txt',
  },
  {
    id: 'm-p16-giao-an-nghe',
    kind: 'lessonPlan',
    title: 'Khung giáo án nghe Section 1 – 2',
    description: 'Dùng chung cho mọi lớp Waystage.',
    programId: 'P16',
    sessionNo: 2,
    file: 'khung-giao-an-nghe.txt',
    draft: true,
    byUid: 'gv-4',
  },
  {
    id: 'm-p16-dap-an-doc',
    kind: 'answerKey',
    title: 'Đáp án bộ bài đọc True / False / Not Given',
    programId: 'P16',
    sessionNo: 8,
    file: 'dap-an-tfng.txt',
    draft: true,
    byUid: 'gv-4',
  },
  {
    id: 'm-a1-de-cuong',
    kind: 'syllabus',
    title: 'Đề cương A1: 48 buổi đầu tiên với tiếng Anh',
    description: 'Gửi phụ huynh: con học gì mỗi tháng và cách đồng hành ở nhà.',
    programId: 'P04',
    classId: 'A1-07',
    file: 'de-cuong-a1.txt',
  },
  {
    id: 'm-a1-mau-sac',
    kind: 'slide',
    title: 'Colours around us',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 3,
    file: 'colours-around-us.pdf',
  },
  {
    id: 'm-a1-nong-trai',
    kind: 'worksheet',
    title: 'On the farm – tô màu và viết tên',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 7,
    file: 'on-the-farm.pdf',
  },
  {
    id: 'm-a1-gia-dinh',
    kind: 'worksheet',
    title: 'My family tree',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 10,
    file: 'my-family-tree.pdf',
  },
  {
    id: 'm-a1-bai-hat',
    kind: 'slide',
    title: 'Bài hát "Head, shoulders, knees and toes"',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 11,
    url: 'https://example.com/songs/head-shoulders',
  },
  {
    id: 'm-a1-kiem-tra',
    kind: 'test',
    title: 'Trò chơi kiểm tra nhỏ số 1',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 8,
    file: 'mini-test-1.pdf',
  },
  {
    id: 'm-a1-dap-an',
    kind: 'answerKey',
    title: 'Đáp án và cách chấm trò chơi số 1',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 8,
    file: 'dap-an-tro-choi-1.txt',
  },
  {
    id: 'm-a1-trang-phuc',
    kind: 'worksheet',
    title: 'Búp bê giấy: hat, socks, gloves',
    description: 'Chờ bản vẽ từ bộ phận thiết kế.',
    programId: 'P04',
    classId: 'A1-07',
    sessionNo: 17,
    draft: true,
  },
  {
    id: 'm-p04-quan-sat',
    kind: 'lessonPlan',
    title: 'Phiếu quan sát lớp A1',
    description: 'Dự giờ ghi theo phiếu này; dùng chung cho khóa.',
    programId: 'P04',
    file: 'phieu-quan-sat-a1.txt',
    draft: true,
    byUid: 'demo-admin',
  },
  {
    id: 'm-p04-tro-choi',
    kind: 'lessonPlan',
    title: 'Mười trò khởi động không cần chuẩn bị',
    programId: 'P04',
    file: 'muoi-tro-khoi-dong.txt',
    draft: true,
    byUid: 'gv-2',
  },
  {
    id: 'm-ka-hinh',
    kind: 'worksheet',
    title: 'Hình tròn và hình vuông để tô',
    programId: 'P01',
    classId: 'KA-03',
    sessionNo: 4,
    file: 'circles-and-squares.pdf',
    byUid: 'gv-1',
  },
  {
    id: 'm-ka-giao-an',
    kind: 'lessonPlan',
    title: 'Giáo án buổi 13 cho cô dạy thay',
    description: 'Kèm tên ở nhà và lưu ý dị ứng của từng bé.',
    programId: 'P01',
    classId: 'KA-03',
    sessionNo: 13,
    file: 'giao-an-day-thay.txt',
    byUid: 'gv-1',
  },
  {
    id: 'm-a3-buoi-1',
    kind: 'worksheet',
    title: 'Find someone who… – phiếu làm quen',
    programId: 'P06',
    classId: 'A3-02',
    sessionNo: 1,
    file: 'find-someone-who.pdf',
    byUid: 'gv-3',
  },
  {
    id: 'm-prea-de-cuong',
    kind: 'syllabus',
    title: 'Giới thiệu khóa IELTS Pre-A cho phụ huynh',
    programId: 'P14',
    classId: 'PREA-04',
    file: 'gioi-thieu-pre-a.txt',
    byUid: 'gv-4',
  },
  {
    id: 'm-p12-tranh-luan',
    kind: 'slide',
    title: 'Mini debate: Homework – yes or no?',
    description: 'Bản nháp của khóa B5, cần thêm trang luật chơi.',
    programId: 'P12',
    sessionNo: 6,
    file: 'mini-debate.pdf',
    draft: true,
    byUid: 'gv-6',
  },
];

/**
 * `kind` is widened to a plain string here. `published` repeats what `status` says, and `record`
 * sets both from one value so that they cannot disagree. The hash exists only when the material
 * has a file.
 */
export type StoredMaterial = Omit<Material, 'kind'> & {
  readonly kind: string;
  readonly published: boolean;
  readonly sha256?: string;
};

interface MaterialEvent {
  readonly id: string;
  readonly materialId: Material['id'];
  readonly classId: string;
  readonly action: string;
  readonly byUid: string;
  readonly atMs: number;
}

/**
 * Fills `files` while building the records, so read the collector's entries and assets only after
 * this call.
 */
export function materials(files: Files): Record<Material['id'], StoredMaterial> {
  // A handout counts as made by the first teacher of its class. If the class has no plan or no
  // teacher this is undefined, and `record` then falls back to `demo-gv`.
  const handedOut = handouts().map((item) => ({ ...item, byUid: classPlans[item.classId]?.teachers[0] }));
  return Object.fromEntries([...items, ...handedOut].map((item) => [item.id, record(item, files)]));
}

/**
 * The item and the facts about its stored file are merged before `buildCreateData` sees them, and
 * the fields after that call override its result.
 */
function record(item: Item, files: Files): StoredMaterial {
  const { id, file, url, source } = item;
  // Bytes from the course library take precedence, and only without them is the content looked up
  // by name. An item without a file registers nothing, so a link or a record still waiting for its
  // file has no hash.
  const stored = file
    ? files.add(storagePath(item, file), file, source?.bytes ?? contentOf(file))
    : undefined;
  // An archived item ends up with the status `draft` plus the `archived` flag, as
  // `m-way-tu-vung-cu` does. There is no separate archived status.
  const isPublished = !item.draft && !item.archived;
  // The source type depends on `url` alone, so a record that still waits for its file counts as an
  // upload too.
  return {
    id,
    ...buildCreateData({ ...item, ...stored, sourceType: url ? 'url' : 'upload' }, item.byUid ?? 'demo-gv'),
    status: isPublished ? 'published' : 'draft',
    published: isPublished,
    ...(item.archived && { archived: true }),
    ...(stored && { sha256: stored.sha256 }),
    ...(source && { sourceId: source.id, cloudStored: true }),
  };
}

/**
 * Finds the written content for a file name: text is returned as it is, and pages are rendered to
 * PDF. The page count picks the layout, not the kind of material, so a worksheet that grows to two
 * pages switches from `sheet` to `slide`.
 */
function contentOf(file: string): Buffer | string {
  const content = sheets[file];
  // An empty text fails here as well as a missing one, so a misspelt file name stops the build of
  // the data instead of yielding an empty file.
  if (!content) throw new Error(`Nobody has written ${file}`);
  if (typeof content === 'string') return content;
  const pages: readonly Page[] = content;
  return pdf(pages.length > 1 ? 'slide' : 'sheet', pages);
}

/** Every material was saved once; those that learners or teachers see were released a little later. */
export function materialAudit(
  calendar: Calendar,
  records: Readonly<Record<Material['id'], StoredMaterial>>,
): Record<string, MaterialEvent> {
  // The index spreads the save dates over 50 days, from day -54 to day -5, and then starts again:
  // index 9 gives day -45, and index 50 is back at -54. Reordering the records thus moves their
  // events.
  const events = Object.values(records).flatMap(({ id, classId, byUid, published, archived }, index) => {
    const atMs = calendar.at(-54 + (index % 50), '14:05');
    // The action is part of the id, which keeps the events of one material apart as long as each
    // action occurs once for it.
    const event = (action: string, minutesLater: number): MaterialEvent => ({
      id: `${id}-${action}`,
      materialId: id,
      classId,
      action,
      byUid,
      atMs: atMs + minutesLater * 60_000,
    });
    // Publishing follows at 14:17. The 20,000 minutes until archiving are 13 days, 21 hours and 20
    // minutes, so an item saved on day -45 at 14:05 is archived on day -31 at 11:25. An archived
    // item should stand early in the list: at index 40 its archiving would fall on today, and up
    // to index 49 even later.
    return [
      event('materialSave', 0),
      ...(published ? [event('materialPublish', 12)] : []),
      ...(archived ? [event('materialArchive', 20_000)] : []),
    ];
  });
  // Keyed by event id, not by material, so one material can own several entries.
  return Object.fromEntries(events.map((event) => [event.id, event]));
}
