/** Session texts mix what learners do with instructions for assistants and printers. Learners see only their part. */
import { collapsed, text } from '../../common/text';

/**
 * The two-sided guard on `bp hỗ trợ` stands in for `\b`, which takes accented letters for non-word
 * characters; it keeps `Abp hỗ trợ` a learner's line. The other phrases match anywhere in the
 * line.
 */
const staffWords =
  /trợ giảng|tro giang|bộ phận hỗ trợ|xếp bàn|in worksheet|in đề|in trước|kđcl|phòng đào tạo|(^|[^\p{L}\p{N}_])bp hỗ trợ(?![\p{L}\p{N}_])/iu;

export function isStaffInstruction(line: unknown): boolean {
  return staffWords.test(text(line));
}

interface AudienceCopy {
  readonly full: string;
  readonly learner: string;
  readonly staff: string;
}

export function audienceCopy(value: unknown): AudienceCopy {
  const full = text(value).replace(/\r/g, '').trim();
  // A hyphen splits only between two blanks within a line, so `Làm trang 12 - Học từ mới` gives
  // two lines, while one right after a line break stays as a bullet.
  const lines = full
    .replace(/<br\s*\/?>/gi, '\n')
    .split(/\n+|[^\S\n]-(?=[^\S\n])/)
    .map(collapsed)
    .filter(Boolean);
  return {
    full,
    learner: lines
      .map((line) => (isStaffInstruction(line) ? learnerPiece(line) : line))
      .filter(Boolean)
      .join('\n'),
    staff: lines.filter(isStaffInstruction).join('\n'),
  };
}

/** What an instruction for staff still tells the learner to do, else empty text. */
function learnerPiece(line: string): string {
  const piece = collapsed(learnerWords(line))
    .replace(/\s*\(in [^()]*\)$/i, '')
    .trim();
  return piece.charAt(0).toUpperCase() + piece.slice(1);
}

function learnerWords(line: string): string {
  const task = /(?:HS|Học sinh)\s+có thể.+/i.exec(line)?.[0];
  if (task) return task;
  // A closing bracket reaches learners if it names an exercise and doesn't begin with the word
  // `in`: `(tô màu con vật)` passes, `(in tranh tô màu)` gives nothing.
  const closing = /\(([^()]*)\)\s*$/.exec(line)?.[1] ?? '';
  if (
    /tô màu|ghép hình|tập viết|thực hành|vẽ|đếm/.test(closing) &&
    !/^\s*in(?![\p{L}\p{N}_])/iu.test(closing)
  )
    return closing;
  const given = /cho các bạn\s+(.+)/i.exec(line)?.[1] ?? '';
  return /tô màu|ghép hình|tập viết|thực hành/.test(given) ? given : '';
}
