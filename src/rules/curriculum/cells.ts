/** What the cells of the curriculum workbook mean: damaged texts, kinds that nobody has written down. */
import { numeric } from '../../common/number';
import { text } from '../../common/text';
import type { MaterialKind } from '../../records';

/** A spreadsheet turns entries such as "3-4" into dates and hands out the date's serial number. */
export function looksExcelSerial(value: unknown): boolean {
  const number = numeric(value);
  return Number.isInteger(number) && number >= 30000;
}

interface RecoveredText {
  readonly text: string;
  readonly issues: readonly string[];
}

/** The text of a cell, with what stands beside it where the cell itself is lost to a date or blank. */
export function recoverDisplay(raw: unknown, display?: unknown, occurrence?: unknown): RecoveredText {
  const beside = (text(occurrence).split(/\r?\n/)[0] ?? '').trim();
  if (looksExcelSerial(raw))
    return { text: beside, issues: [beside ? 'excel_serial_recovered' : 'excel_serial_unrecovered'] };
  const shown = text(display) || text(raw);
  return { text: shown.trim() === '' && beside ? beside : shown, issues: [] };
}

const joined = (...cells: unknown[]) => cells.map(text).join(' ').toLowerCase();

export function sessionKind(no: unknown, unit?: unknown, content?: unknown): 'core' | 'extra' | 'test' {
  const words = joined(no, unit, content);
  if (text(no).toLowerCase() === 'extra' || words.includes('bổ trợ')) return 'extra';
  return /mock|achievement|final test|kiểm tra 15|speaking test/.test(words) ? 'test' : 'core';
}

/** The first that matches counts: an answer key of a test is an answer key. */
const kindWords: readonly (readonly [MaterialKind, RegExp])[] = [
  ['answerKey', /answers?\b|answer\s*key|đáp án|dap an|rubric/],
  ['lessonPlan', /teacher.?guide|giáo án|giao an|lesson\s*plan/],
  ['progressReport', /progress.?report|phiếu đánh giá|phieu danh gia/],
  ['syllabus', /syllabus|course guide/],
  // A test's name alone is also a book title; only with a file or a booklet is it a paper.
  ['test', /^(?=.*\b(mock|test|exam|starters|movers|flyers)\b).*(\.pdf|\.mp3|audio|booklet)/s],
  ['worksheet', /worksheet|homework|phiếu|phieu|\bwb\b/],
  ['slide', /\.pptx|slide|nearpod|presentation/],
];

export function guessKind(title: unknown, link?: unknown, path?: unknown): MaterialKind | null {
  const words = joined(title, link, path);
  return kindWords.find(([, pattern]) => pattern.test(words))?.[0] ?? null;
}
