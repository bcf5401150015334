/** Cuts a transcript out of the PDF that it is printed in. */

import { isNumber } from '../../../common/number';
import { fields, list } from '../../../common/record';
import { sha256Of } from '../../../common/sha256';
import { collapsed } from '../../../common/text';
import type { LineEdit, TranscriptGuide } from '../tables';

import { whileWanted } from './transcript-file';

/** What is needed of an open PDF. Pages count from 1. */
interface ReadablePdf {
  readonly numPages: number;
  getPage(page: number): Promise<{ getTextContent(): Promise<{ readonly items: readonly unknown[] }> }>;
}

/**
 * One printed line while it is being put together. The text and endX grow with each piece that
 * joins it, while y and height stay those of its first piece.
 */
interface Line {
  text: string;
  endX: number;
  /** From the foot of the page. */
  readonly y: number;
  readonly height: number;
}

/** A PDF knows only pieces of text and their places. */
function linesOf(items: readonly unknown[]): Line[] {
  const lines: Line[] = [];
  for (const { str, transform, width, height } of items.map(fields)) {
    if (typeof str !== 'string' || !str) continue;
    // The last three entries of the six are the vertical scale and the place. A coordinate that is
    // not there becomes NaN, which fails the comparison of heights below, so such a piece begins a
    // line of its own.
    const [, , , scale, x = Number.NaN, y = Number.NaN] = list(transform).map(Number);
    const endX = x + (Number(width) || 0);
    const line = lines[lines.length - 1];
    // Pieces are taken in the order given and compared with the latest line only, without sorting.
    // One at 685 still joins a line at 684.
    if (line && Math.abs(y - line.y) < 2) {
      // Pieces may split a word, so a blank is put in only where there is a visible gap and
      // neither side has one. With height 10 the gap must exceed 1.5: after a line ending at 20, a
      // piece at 20 joins directly; after one ending at 40, a piece at 45 gets a blank.
      const isApart = x - line.endX > 0.15 * line.height && !/\s$/.test(line.text) && !/^\s/.test(str);
      line.text += isApart ? ` ${str}` : str;
      line.endX = endX;
    } else {
      lines.push({ text: str, endX, y, height: Math.abs(Number(height) || scale || 10) });
    }
  }
  return lines;
}

/** Lines that stand clearly further apart than most have a paragraph break between them. */
function paragraphsOf(lines: readonly Line[]): string[] {
  const distances = lines.map((line, index) => Math.abs(line.y - (lines[index - 1]?.y ?? Number.NaN)));
  const gaps = distances.filter((distance) => isNumber(distance) && distance > 2).sort((a, b) => a - b);
  // The median, so that a few wide gaps do not shift it. Gaps of 16, 16, 38 and 16 give 16, and
  // only the 38 exceeds 1.35 × 16 = 21.6 and breaks the paragraph. The first line has no distance
  // and starts none.
  const usual = gaps[Math.floor(gaps.length / 2)] ?? 16;
  const joined = lines.map(
    (line, index) => ((distances[index] ?? 0) > 1.35 * usual ? '\n\n' : ' ') + line.text,
  );
  return joined.join('').split('\n\n').map(collapsed).filter(Boolean);
}

function between(text: string, { startMarker = '', endMarker = '' }: TranscriptGuide): string | null {
  const start = text.indexOf(startMarker);
  // Searched for only behind the start marker, so an end marker printed earlier on the page does
  // not count.
  const end = text.indexOf(endMarker, start + startMarker.length);
  return start < 0 || end < 0 ? null : text.slice(start + startMarker.length, end).trim();
}

function isAsReviewed(flat: string, guide: TranscriptGuide, least: number, most: number): boolean {
  return (
    flat.startsWith(collapsed(guide.firstWords)) &&
    flat.endsWith(collapsed(guide.lastWords)) &&
    flat.length >= least &&
    flat.length <= most
  );
}

/** The passage on one page, in its paragraphs, without the page's heading or the answer key. */
export function transcriptText(items: readonly unknown[], guide: TranscriptGuide): string {
  const paragraphs = paragraphsOf(linesOf(items));
  const flat = between(paragraphs.join(' '), guide);
  if (flat === null) throw new Error('Chưa xác định được lời bài nghe trong tài liệu gốc.');
  if (!isAsReviewed(flat, guide, 200, 12_000)) throw new Error('Lời bài nghe không khớp bản đã đối chiếu.');
  // Checked as one flat line, but cut again from the text with its breaks. A marker that runs
  // across a paragraph break is found only in the flat form, which then serves as the answer.
  return between(paragraphs.join('\n\n'), guide) ?? flat;
}

async function itemsOn(doc: ReadablePdf, page: number): Promise<readonly unknown[]> {
  return (await (await doc.getPage(page)).getTextContent()).items;
}

export function transcriptDocument(
  doc: ReadablePdf,
  guide: TranscriptGuide,
  valid: () => boolean = () => true,
): Promise<string | null> {
  return whileWanted(valid, async () =>
    guide.format === 'multi-page-dialogue'
      ? dialogueIn(doc, guide, valid)
      : transcriptText(await itemsOn(doc, guide.documentPage ?? 1), guide),
  );
}

/**
 * Drops what stands in the lowest 40 units of a page, and counts such as "12 words" or "3 12
 * words".
 */
const isPageFurniture = ({ y, text }: Line): boolean => y < 40 || /^\d+(?:\s+\d+)? words$/.test(text.trim());

async function dialogueIn(
  doc: ReadablePdf,
  guide: TranscriptGuide,
  valid: () => boolean,
): Promise<string | null> {
  const { documentPages = [], lineEdits = [], startMarker = '' } = guide;
  // The guide has to list as many pages as the PDF has; they are then read in the guide's order.
  if (doc.numPages !== documentPages.length)
    throw new Error('Số trang lời bài nghe không khớp nguồn đã kiểm.');
  const applied = new Set<LineEdit>();
  // An edit matches a whole trimmed line on its page and may be used once. A second match throws
  // here, and an edit that matched nothing is caught by the count after the loop.
  const edited = (text: string, page: number): string => {
    const edit = lineEdits.find((row) => row.page === page && row.from === text);
    if (!edit) return text;
    if (applied.has(edit)) throw new Error('Dòng chỉnh sửa nguồn bị lặp.');
    applied.add(edit);
    return edit.to;
  };
  const kept: string[] = [];
  for (const page of documentPages) {
    const lines = linesOf(await itemsOn(doc, page)).filter((line) => !isPageFurniture(line));
    if (!valid()) return null;
    kept.push(...lines.map(({ text }) => edited(text.trim(), page)).filter(Boolean));
  }
  if (applied.size !== lineEdits.length) throw new Error('Chưa đối chiếu được dòng chỉnh sửa trong lời gốc.');
  const text = kept.join('\n');
  if (!text.includes(startMarker)) throw new Error('Chưa tìm thấy lời bài nghe.');
  const body = text.slice(text.indexOf(startMarker) + startMarker.length).trim();
  const flat = collapsed(body);
  if (!isAsReviewed(flat, guide, 1000, 30_000)) throw new Error('Lời bài nghe không khớp phạm vi đã kiểm.');
  // The digest is taken of the collapsed text, so line breaks do not affect it, although the text
  // handed back keeps them.
  if ((await sha256Of(flat)) !== guide.textSHA)
    throw new Error('Nội dung lời bài nghe khác bản đã đối chiếu.');
  return body;
}
