/** Reads a transcript from its reviewed companion file. Nothing is shown of a file that fails one check. */

import { onlyOne } from '../../../common/lists';
import { fields, list, type Unread } from '../../../common/record';
import { sha256Of } from '../../../common/sha256';
import type { TranscriptGuide } from '../tables';
import { isJSONTranscriptGuide } from './transcript-guides';

/**
 * In bytes: 131,072. It applies even when the guide itself announces a larger file.
 */
const largestFile = 128 * 1024;
const otherSource = 'Nguồn lời bài nghe không khớp bản đã đối chiếu.';

/**
 * A guide for a passage must carry this value, and the file must repeat it.
 */
export const reviewMethod = 'written_source_with_full_audio_review';

/** The row that a guide names, how long its text may be, and what to say when it is another. */
interface Claim {
  /**
   * Undefined when no row fits; the text is then missing too, and the refusal is thrown.
   */
  readonly row: Unread | undefined;
  /**
   * Both ends are allowed. The unit is that of a string's length, not bytes.
   */
  readonly length: readonly [least: number, most: number];
  readonly refusal: string;
}

/** A read that nobody waits for any more ends with null, also when it fails. */
export async function whileWanted(
  valid: () => boolean,
  read: () => Promise<string | null>,
): Promise<string | null> {
  // The read is awaited inside the try so that its failure reaches the catch. Validity is asked
  // again afterwards, because the reader may have moved on in the meantime.
  try {
    const text = valid() ? await read() : null;
    return valid() ? text : null;
  } catch (error) {
    // A failure matters only to someone still waiting; otherwise it is swallowed and ends as null.
    if (valid()) throw error;
    return null;
  }
}

export function transcriptJSON(
  bytes: ArrayBuffer | Uint8Array,
  guide: TranscriptGuide,
  valid: () => boolean = () => true,
): Promise<string | null> {
  return whileWanted(valid, async () => {
    // The checks that need no hashing come first, so a file of the wrong size is refused before
    // any digest is computed.
    if (
      !isJSONTranscriptGuide(guide) ||
      bytes.byteLength !== guide.documentBytes ||
      bytes.byteLength > largestFile
    ) {
      throw new Error('Bản lời bài nghe không đúng định dạng đã kiểm.');
    }
    // The digest is confirmed before parsing, so only the exact bytes that the guide names are
    // ever interpreted.
    if ((await sha256Of(bytes)) !== guide.documentSHA) {
      throw new Error('Lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.');
    }
    // With fatal set, malformed UTF-8 throws instead of silently turning into replacement
    // characters.
    const file = fields(JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes)));
    const claim = guide.format === 'reviewed-json-passage' ? passageIn(file, guide) : dialogueIn(file, guide);
    const [least, most] = claim.length;
    const text = claim.row?.text;
    // The type is tested first because the length and the digest need a string. The text is hashed
    // itself, as the textSHA in its row is only the file's own statement.
    const isReviewed =
      typeof text === 'string' &&
      text.length >= least &&
      text.length <= most &&
      (await sha256Of(text)) === guide.textSHA;
    if (!isReviewed) throw new Error(claim.refusal);
    return text;
  });
}

/**
 * Comparison is strict, and a field absent on both sides counts as agreement. Arrays would agree
 * only if they were the same object, so the page lists are compared as JSON.
 */
function agree(record: Unread, guide: TranscriptGuide, names: readonly (keyof TranscriptGuide)[]): boolean {
  return names.every((name) => record[name] === guide[name]);
}

/**
 * The number of rows must be exact: a file with one row too many is refused as a whole, even if
 * the wanted row is in it.
 */
function rowsOf(file: Unread, guide: TranscriptGuide, kind: string, count: number): Unread[] {
  const rows = list(file.rows).map(fields);
  const isOfSource =
    file.schemaVersion === 1 &&
    file.kind === kind &&
    agree(file, guide, ['sourceDocumentId', 'sourceDocumentSHA']) &&
    JSON.stringify(file.sourcePages) === JSON.stringify(guide.documentPages);
  if (!isOfSource || rows.length !== count) throw new Error(otherSource);
  return rows;
}

const isOfRecording = (row: Unread, guide: TranscriptGuide) =>
  agree(row, guide, ['audioId', 'audioSHA', 'textSHA']);

/**
 * The guide is examined before the file, since agreement with an incomplete guide would prove
 * nothing. A row that has a part belongs to a dialogue and is passed over.
 */
function passageIn(file: Unread, guide: TranscriptGuide): Claim {
  if (!namesItsSource(guide)) throw new Error('Thông tin nguồn lời bài nghe chưa được kiểm.');
  if (!agree(file, guide, ['sourceKind', 'sourceSection', 'reviewMethod', 'contentType']))
    throw new Error(otherSource);
  const rows = rowsOf(file, guide, 'reviewed-source-audio-transcript', 1);
  return {
    row: rows.find((row) => !('part' in row) && isOfRecording(row, guide)),
    length: guide.contentType === 'practice-phrase' ? [5, 1000] : [50, 60_000],
    refusal: 'Lời không khớp bài nghe đã chọn.',
  };
}

function namesItsSource(guide: TranscriptGuide): boolean {
  const { sourceKind, documentPages: pages, sourceSection = '', contentType = '' } = guide;
  // A PDF needs at least one page, counted from 1: [3, 4] passes, [] and [0] do not. The length is
  // tested because every() accepts an empty list. HTML and text need a list that is present but
  // empty.
  const hasFittingPages =
    sourceKind === 'pdf'
      ? pages?.length && pages.every((page) => Number.isInteger(page) && page >= 1)
      : (sourceKind === 'html' || sourceKind === 'text') && pages?.length === 0;
  return (
    Boolean(hasFittingPages) &&
    sourceSection.length >= 1 &&
    sourceSection.length <= 120 &&
    guide.reviewMethod === reviewMethod &&
    ['dialogue', 'passage', 'practice-phrase'].includes(contentType)
  );
}

/**
 * An introduction is part 0 in a file of one row; a dialogue is one of exactly five rows. Two rows
 * that both fit the part and the recording leave no claim, so the text is refused.
 */
function dialogueIn(file: Unread, guide: TranscriptGuide): Claim {
  const isIntroduction = guide.transcriptKind === 'introduction';
  if (isIntroduction && guide.part !== 0) throw new Error('Lời giới thiệu không phải một phần bài tập.');
  if (!agree(file, guide, ['book', 'test'])) throw new Error(otherSource);
  const rows = isIntroduction
    ? rowsOf(file, guide, 'reviewed-audio-introduction', 1)
    : rowsOf(file, guide, 'reviewed-audio-transcript', 5);
  return {
    row: onlyOne(rows.filter((row) => row.part === guide.part && isOfRecording(row, guide))),
    length: isIntroduction ? [50, 1000] : [200, 15_000],
    refusal: 'Lời không khớp phần nghe đã chọn.',
  };
}
