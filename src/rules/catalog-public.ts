/*
 * Builds one fixed table of programmes, keyed by programme id, when the module loads. Every call
 * in the list gives an id, a title and two session numbers; the helper adds the level and the goal
 * that stand under the same id and returns a key and value pair. Object.fromEntries then turns the
 * pairs into the exported record. A new programme therefore needs a row in the list, a goal and an
 * entry in the shared level table.
 */
import { levelOfProgram } from '../common/levels';
import type { ProgramId } from '../records';

interface PublicProgram {
  readonly programId: ProgramId;
  /**
   * Empty text when the shared level table has no entry for the id.
   */
  readonly level: string;
  readonly title: string;
  /**
   * Null for P14 to P19, which still have a sessionCount, so a reader has to handle null apart
   * from a number.
   */
  readonly declaredSessions: number | null;
  /** The sessions that the curriculum holds. */
  readonly sessionCount: number;
  readonly goal: string;
}

/** What a learner can do at the end, and the exam or level that the programme leads to. */
const goals: Readonly<Record<ProgramId, string>> = {
  P01: 'Nghe, hát, gọi tên thế giới quanh con. Listening & speaking: bước đầu tới Starters.',
  P02: 'Trả lời bằng câu ngắn, ghép âm thành từ. Speaking & phonics: nền cho Starters.',
  P03: 'Tự đọc truyện tranh, viết những câu đầu tiên. Reading & writing: sẵn sàng học Starters.',
  P04: 'Tự tin giới thiệu mình, gia đình và lớp học. Target: Starters, chặng đầu.',
  P05: 'Hỏi đáp về đồ vật, thói quen và sở thích. Target: hoàn thành Starters.',
  P06: 'Kể một ngày của mình, tả tranh bằng câu trọn vẹn. Target: Movers, chặng đầu.',
  P07: 'Đọc truyện ngắn và kể lại chuyện đã qua. Target: hoàn thành Movers.',
  P08: 'Kể về chuyến đi, so sánh người và nơi mình biết. Target: Flyers, bước khởi động.',
  P09: 'Nói về kế hoạch và ước mơ, viết thư ngắn cho bạn. Target: Flyers, vững từ vựng.',
  P10: 'Nghe hiểu hội thoại dài, kể trọn câu chuyện theo tranh. Target: Flyers Listening.',
  P11: 'Đọc báo thiếu nhi, viết truyện ngắn của riêng mình. Target: Flyers Reading & Writing.',
  P12: 'Nêu ý kiến kèm lý do, thuyết trình cùng nhóm. Target: Flyers Speaking.',
  P13: 'Dùng cả bốn kỹ năng trong dự án cuối khóa. Target: hoàn thành Flyers, sẵn sàng lên IELTS.',
  P14: 'Vững lại phát âm, ngữ pháp và vốn từ hằng ngày. Target: CEFR A2.',
  P15: 'Nói thành đoạn, đọc và viết về chủ đề quen thuộc. Target: CEFR B1.',
  P16: 'Hiểu cả bốn phần thi, trả lời trôi chảy chuyện quen thuộc. Target: IELTS band 4.5.',
  P17: 'Bắt ý chính khi nghe và đọc, viết đoạn văn có bố cục. Target: IELTS band 5.0.',
  P18: 'Phát triển ý bằng lý do và ví dụ, viết trọn bài luận. Target: IELTS band 5.5.',
  P19: 'Lập luận chặt chẽ, diễn đạt tự nhiên, giữ nhịp trong phòng thi. Target: IELTS band 6.5+.',
};

/**
 * The id is returned twice, as the key and inside the value, so that an entry taken out of the
 * record still carries its id.
 */
function program(
  programId: ProgramId,
  title: string,
  declaredSessions: number | null,
  sessionCount: number,
): readonly [ProgramId, PublicProgram] {
  const level = levelOfProgram[programId] ?? '';
  // The type of the goals table demands a text for every ProgramId, so the fallback matters only
  // for an id that got past the compiler.
  const goal = goals[programId] ?? '';
  return [programId, { programId, level, title, declaredSessions, sessionCount, goal }];
}

/** What anyone may know of the programmes. It stays when a user signs out. */
const catalog: { readonly programs: Readonly<Record<ProgramId, PublicProgram>> } = {
  programs: Object.fromEntries([
    program('P01', 'Kindergarten A', 72, 72),
    program('P02', 'Kindergarten B', 72, 72),
    program('P03', 'Kindergarten C', 72, 72),
    program('P04', 'A1', 48, 48),
    program('P05', 'A2', 48, 48),
    program('P06', 'A3', 48, 48),
    program('P07', 'A4', 48, 48),
    program('P08', 'B1', 48, 48),
    program('P09', 'B2', 48, 48),
    program('P10', 'B3', 48, 48),
    program('P11', 'B4', 48, 48),
    program('P12', 'B5', 48, 48),
    program('P13', 'B6', 48, 48),
    program('P14', 'IELTS Pre-A', null, 28),
    program('P15', 'IELTS Pre-B', null, 29),
    program('P16', 'IELTS WAYSTAGE 4.5', null, 28),
    program('P17', 'IELTS THRESHOLD 5.0', null, 28),
    program('P18', 'IELTS VANTAGE 5.5', null, 28),
    program('P19', 'IELTS ADVANCED 6.5+', null, 35),
  ]),
};

/**
 * Importers share this one object, and readonly binds the compiler alone, so copy an entry before
 * changing it.
 */
export default catalog;
