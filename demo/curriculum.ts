/*
 * Builds the lesson content of the demo data: the programmes by id, the standard lessons of two
 * programmes, two plans for one class and two older teacher notes. lessonContent turns the
 * standards table into collections keyed by path and looks up the linked materials in the map
 * passed to it, so the materials must be built first. curriculum takes no input and returns the
 * older notes as records of a single collection. Standards, plans and notes get their lesson ids
 * from the same helper, which is how a plan and a standard for one lesson can be matched.
 */
import type { ClassRecord, Material, Program, ProgramId } from '../src/records';
import { levelCodeOfProgram } from '../src/rules/classes';
import programList from '../src/rules/curriculum/programs';
import type { StoredMaterial } from './materials';

/** What the training office asks of a session. */
interface Content {
  readonly sb: string;
  readonly note: string;
  readonly hw: string;
  readonly esl: string;
  readonly qa: string;
}

/**
 * The title and kind are copied from the material while the records are built, so they agree with
 * the map passed in at that moment.
 */
interface StaffLink {
  readonly materialId: Material['id'];
  readonly title: string;
  readonly kind: string;
}

/**
 * Were two programmes in the list to share an id, the later one would silently replace the
 * earlier.
 */
export const programs: Readonly<Record<ProgramId, Program>> = Object.fromEntries(
  programList.map((program) => [program.id, program]),
);

/**
 * The inner keys are lesson numbers. Lesson 15 of P16 also has a custom plan below, while lesson
 * 16 has a plan but no standard here. A lesson may leave out its links and then gets an empty
 * list.
 */
const standards: Readonly<
  Record<ProgramId, Readonly<Record<number, Content & { readonly links?: readonly Material['id'][] }>>>
> = {
  P16: {
    2: {
      sb: 'Nghe Section 1: số điện thoại, địa chỉ, tên đánh vần. Mỗi bạn làm ít nhất một biểu mẫu trọn vẹn.',
      note: 'Không phát lời thoại trước lần nghe thứ hai.',
      hw: 'Hai bài điền biểu mẫu, ghi lại chỗ nghe sai.',
      esl: 'Đóng vai lễ tân khách sạn ghi thông tin khách.',
      qa: 'Cuối giờ đọc 5 dãy số, 80% lớp ghi đúng.',
      links: ['m-p16-giao-an-nghe'],
    },
    8: {
      sb: 'Đọc True / False / Not Given: gạch từ khóa, tìm dòng, so nghĩa.',
      note: 'Dành ít nhất 20 phút cho loại Not Given.',
      hw: 'Một bài 13 câu, ghi số dòng chứa bằng chứng.',
      esl: 'Mỗi nhóm viết ba câu về lớp mình để nhóm khác phân loại.',
      qa: 'Hỏi ngẫu nhiên: "Dòng nào cho em biết điều đó?"',
      links: ['m-p16-dap-an-doc'],
    },
    15: {
      sb: 'Speaking Part 2 về địa điểm: một phút chuẩn bị, nói từ một đến hai phút.',
      note: 'Cho phép nhìn dàn ý, không cho đọc bài viết sẵn.',
      hw: 'Nghe lại bản ghi âm của mình và đếm số lần ngập ngừng.',
      esl: 'Chợ du lịch: nửa lớp mời chào, nửa lớp chọn điểm đến.',
      qa: 'Lưu hai bản ghi âm đầu và cuối giờ để so sánh.',
    },
  },
  P04: {
    16: {
      sb: 'Thời tiết và quần áo: nối "It is cold" với "Put on your hat".',
      note: 'Dùng đồ thật, tránh chỉ chiếu hình.',
      hw: 'Sáng mai con tự chọn đồ và nói một câu.',
      esl: 'Chạy tiếp sức mặc áo mưa, đội mũ, đeo găng.',
      qa: 'Con làm theo ba mệnh lệnh mà không cần nhìn bạn.',
      links: ['m-p04-tro-choi'],
    },
    17: {
      sb: 'Quần áo của con: hat, socks, gloves, T-shirt. Hỏi "Whose hat is this?"',
      note: 'Chuẩn bị giỏ đồ thất lạc của trung tâm.',
      hw: 'Phân loại tất theo đôi và đếm bằng tiếng Anh.',
      esl: 'Trình diễn thời trang, bạn dẫn chương trình tả trang phục.',
      qa: 'Mỗi con gọi đúng ít nhất ba món.',
      links: ['m-p04-quan-sat', 'm-p04-tro-choi'],
    },
    18: {
      sb: 'Ngôi nhà của con: kitchen, bedroom, bathroom. Đặt búp bê vào phòng theo lời nghe.',
      note: 'Cắt sẵn hộp giấy làm nhà, bốn con một hộp.',
      hw: 'Dẫn một con gấu bông đi thăm nhà và gọi tên từng phòng.',
      esl: 'Trốn tìm với búp bê: "Is she in the kitchen?"',
      qa: 'Nghe và đặt đúng 4 trên 5 lần.',
    },
  },
};

/** The catalogue id of a lesson, as the offline provider names the lessons of a programme. */
function lessonId(programId: ProgramId, no: number): string {
  // Lesson 8 of P16 becomes "P16_demo_8". The tests look a standard up by that exact id, so the
  // format cannot change here alone.
  return `${programId}_demo_${no}`;
}

type Materials = Readonly<Record<Material['id'], StoredMaterial>>;

function staffLinks(materials: Materials, ids: readonly Material['id'][] = []): StaffLink[] {
  // Keeps the order of the ids given.
  return ids.map((materialId) => {
    const material = materials[materialId];
    // An unknown id stops the whole build here, rather than leaving a link without title or kind
    // in the data.
    if (!material) throw new Error(`No material ${materialId}`);
    return { materialId, title: material.title, kind: material.kind };
  });
}

type Records = Record<string, Readonly<Record<string, unknown>>>;

/** The collections of standards and plans, which lie below their programme or class. */
export function lessonContent(materials: Materials): Record<string, Records> {
  // A programme without an entry in the table yields no records instead of failing.
  const standardsOf = (programId: ProgramId): Records =>
    Object.fromEntries(
      Object.entries(standards[programId] ?? {}).map(([no, { links, ...content }]) => {
        // Object keys arrive as strings, so "8" is turned into the number 8 here and again for
        // sessionNo.
        const sessionId = lessonId(programId, Number(no));
        // The links were split off above, so content holds just the texts, and the links are
        // stored beside it in resolved form.
        const record = {
          programId,
          sessionId,
          sessionNo: Number(no),
          exists: true,
          content,
          staffLinks: staffLinks(materials, links),
          byUid: 'demo-admin',
        };
        return [sessionId, record];
      }),
    );
  // The keys are full collection paths, such as "programs/P16/sessionStandards". The class code in
  // the plans' path must agree with the one passed to plan, as nothing compares them.
  return {
    ...Object.fromEntries(
      Object.keys(standards).map((id) => [`programs/${id}/sessionStandards`, standardsOf(id)]),
    ),
    'classes/WAY-01/sessionPlans': {
      ...plan('WAY-01', 'P16', 15, 'custom', staffLinks(materials, ['m-way-giao-an-15']), {
        sb: 'Như chuẩn khóa, thêm 15 phút Part 3 vì lớp đã nộp dàn ý trước.',
        note: 'Xếp Khôi nói cùng Hà Anh ở lượt đầu, đổi cặp ở lượt sau.',
        hw: 'Viết ba câu hỏi Part 3 cho bạn cùng cặp.',
      }),
      ...plan('WAY-01', 'P16', 16, 'standard', [], {
        sb: 'Tham quan bảo tàng và phỏng vấn khách nước ngoài.',
        note: 'Tạm dùng nội dung chuẩn, chờ bảo tàng xác nhận ngày.',
      }),
    },
  };
}

/**
 * Returns an object with one entry, keyed by lesson id, so that several plans can be spread into
 * one collection. Two plans for the same lesson would leave just the last.
 */
function plan(
  classId: ClassRecord['code'],
  programId: ProgramId,
  no: number,
  mode: 'custom' | 'standard',
  links: readonly StaffLink[],
  custom: Partial<Content>,
): Records {
  const sessionId = lessonId(programId, no);
  // hasCustom is true in both modes: the plan for lesson 16 has mode "standard" and still carries
  // its own sb and note.
  const record = { classId, sessionId, sessionNo: no, programId, mode, custom, hasCustom: true };
  return { [sessionId]: { ...record, staffLinks: links, byUid: 'demo-admin' } };
}

/** Notes for one class's teacher, from before standards and plans existed. */
export function curriculum(): Records {
  // The key is the lesson id with a prefix, for example "sess_P01_demo_13", while the sessionId
  // field holds it without one. The class is not part of the key, so two classes with a note on
  // the same lesson would overwrite each other.
  const note = (classId: string, programId: ProgramId, no: number, esl: string, qa: string): Records => ({
    [`sess_${lessonId(programId, no)}`]: {
      visibility: 'teacher',
      kind: 'sessionStaff',
      programId,
      level: levelCodeOfProgram(programId),
      classId,
      sessionId: lessonId(programId, no),
      esl,
      qa,
      staffMaterials: [],
      byUid: 'demo-admin',
    },
  });
  return {
    ...note(
      'KA-03',
      'P01',
      13,
      'Bày chợ đồ chơi trên thảm, mỗi bé được đổi ba lần.',
      'Bé đưa đồ chơi và nói "Here you are" khi được nhắc bằng ánh mắt.',
    ),
    ...note(
      'A3-02',
      'P06',
      1,
      'Phỏng vấn chạy: hỏi một câu, chạy về ghi, đổi người hỏi.',
      'Mỗi bạn hỏi được ít nhất năm bạn khác nhau.',
    ),
  };
}
