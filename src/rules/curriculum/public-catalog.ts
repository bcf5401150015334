/** What the website may tell a visitor about each programme. */
import { levelOfProgram } from '../../common/centre/levels';
import type { ProgramId } from '../../records';
import programs from './programs';

interface PublicProgram {
  readonly programId: ProgramId;
  readonly level: string;
  readonly title: string;
  readonly declaredSessions: number | null;
  /** The sessions that the curriculum holds. */
  readonly sessionCount: number;
  readonly goal: string;
}

/**
 * The number of sessions in the curriculum, and the goal: what a learner can do at the end, and the exam or level
 * that the programme leads to.
 */
const curriculum: Readonly<Record<ProgramId, readonly [sessionCount: number, goal: string]>> = {
  P01: [72, 'Nghe, hát, gọi tên thế giới quanh con. Listening & speaking: bước đầu tới Starters.'],
  P02: [72, 'Trả lời bằng câu ngắn, ghép âm thành từ. Speaking & phonics: nền cho Starters.'],
  P03: [72, 'Tự đọc truyện tranh, viết những câu đầu tiên. Reading & writing: sẵn sàng học Starters.'],
  P04: [48, 'Tự tin giới thiệu mình, gia đình và lớp học. Target: Starters, chặng đầu.'],
  P05: [48, 'Hỏi đáp về đồ vật, thói quen và sở thích. Target: hoàn thành Starters.'],
  P06: [48, 'Kể một ngày của mình, tả tranh bằng câu trọn vẹn. Target: Movers, chặng đầu.'],
  P07: [48, 'Đọc truyện ngắn và kể lại chuyện đã qua. Target: hoàn thành Movers.'],
  P08: [48, 'Kể về chuyến đi, so sánh người và nơi mình biết. Target: Flyers, bước khởi động.'],
  P09: [48, 'Nói về kế hoạch và ước mơ, viết thư ngắn cho bạn. Target: Flyers, vững từ vựng.'],
  P10: [48, 'Nghe hiểu hội thoại dài, kể trọn câu chuyện theo tranh. Target: Flyers Listening.'],
  P11: [48, 'Đọc báo thiếu nhi, viết truyện ngắn của riêng mình. Target: Flyers Reading & Writing.'],
  P12: [48, 'Nêu ý kiến kèm lý do, thuyết trình cùng nhóm. Target: Flyers Speaking.'],
  P13: [48, 'Dùng cả bốn kỹ năng trong dự án cuối khóa. Target: hoàn thành Flyers, sẵn sàng lên IELTS.'],
  P14: [28, 'Vững lại phát âm, ngữ pháp và vốn từ hằng ngày. Target: CEFR A2.'],
  P15: [29, 'Nói thành đoạn, đọc và viết về chủ đề quen thuộc. Target: CEFR B1.'],
  P16: [28, 'Hiểu cả bốn phần thi, trả lời trôi chảy chuyện quen thuộc. Target: IELTS band 4.5.'],
  P17: [28, 'Bắt ý chính khi nghe và đọc, viết đoạn văn có bố cục. Target: IELTS band 5.0.'],
  P18: [28, 'Phát triển ý bằng lý do và ví dụ, viết trọn bài luận. Target: IELTS band 5.5.'],
  P19: [35, 'Lập luận chặt chẽ, diễn đạt tự nhiên, giữ nhịp trong phòng thi. Target: IELTS band 6.5+.'],
};

/** What anyone may know of the programmes. It stays when a user signs out. */
const catalog: { readonly programs: Readonly<Record<ProgramId, PublicProgram>> } = {
  programs: Object.fromEntries(
    programs.map(({ id, name, sessions }) => {
      const [sessionCount, goal] = curriculum[id] ?? [0, ''];
      const title = name.replace(/\s*-\s*\d+ buổi$/i, '');
      const level = levelOfProgram[id] ?? '';
      return [id, { programId: id, level, title, declaredSessions: sessions, sessionCount, goal }];
    }),
  ),
};

export default catalog;
