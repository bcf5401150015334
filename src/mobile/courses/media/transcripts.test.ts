/*
 * Checks how a recording is bound to the document that holds its words, and how those words are
 * then read from a JSON companion or a PDF. Small builders make a file and a guide that agree with
 * each other, and each refused case spoils one side, so that the expected message points at a
 * single check. The messages are matched by a fragment of their Vietnamese text. No real files are
 * used: JSON companions are buffers built here, and PDFs are plain objects with the two methods
 * that the reader calls.
 */
import { describe, expect, test } from 'vitest';
import { digest } from '../../../../demo/courses/digest';
import type { TranscriptGuide } from '../tables';
import type { CourseMaterial } from './items';
import { reviewMethod, transcriptJSON } from './transcript-file';
import { audioTranscriptGuide, classAudioTranscriptGuide, transcriptSourceLabel } from './transcript-guides';
import { transcriptDocument, transcriptText } from './transcript-pdf';

type Change = Partial<TranscriptGuide>;

/**
 * Has no format, which makes it a guide to one page of a PDF. The groups below spread it and add
 * the fields of their own format.
 */
const base: TranscriptGuide = {
  audioId: 'audio',
  audioName: 'a.mp3',
  audioBytes: 9,
  audioSHA: 'sound',
  programId: 'P06',
  sessionNo: 22,
  documentId: 'words',
  documentName: 'a.json',
  documentBytes: 7,
  documentSHA: 'text',
  title: 'A',
  attribution: 'Quilo',
};

describe('binding', () => {
  const guide: TranscriptGuide = { ...base, format: 'reviewed-json-dialogue', documentPages: [6, 7] };
  const lesson = { classId: 'A3', programId: 'P06', sessionNo: 22 };
  const audio = { ...lesson, id: 'm1', sourceId: 'audio', fileName: 'a.mp3', fileSize: 9 };
  const words = { ...lesson, id: 'm2', sourceId: 'words', fileName: 'a.txt', fileSize: 7 };

  // The first row is the one that binds; each other row departs from it in one respect. Two
  // equally fitting companions give no guide at all, not the first of them.
  test.each<[string, TranscriptGuide, CourseMaterial[], string | undefined]>([
    ['JSON kept as text', guide, [words], 'm2'],
    ['a PDF guide under the name of a text', base, [words], undefined],
    ['two companions', guide, [words, { ...words, id: 'm3' }], undefined],
    ["another class's companion", guide, [{ ...words, classId: 'A4' }], undefined],
    ['a changed companion', guide, [{ ...words, sha256: 'other' }], undefined],
    ['the guide of another session', { ...guide, sessionNo: 45 }, [words], undefined],
  ])('in a class: %s', (_, row, others, materialId) => {
    expect(classAudioTranscriptGuide([row], audio, [audio, ...others])?.materialId).toBe(materialId);
  });

  test('in the library the companion must be verified, and the guide is a copy', () => {
    const found = (cloudStatus: string) =>
      audioTranscriptGuide(
        [guide],
        { id: 'audio', bytes: 9 },
        [{ id: 'words', bytes: 7, cloudStatus }],
        'P06',
        22,
      );
    expect([found('verified'), found('pending')]).toEqual([guide, null]);
    // Equal in content but another array, so a caller that changes its guide cannot alter the
    // table.
    expect(found('verified')?.documentPages).not.toBe(guide.documentPages);
  });

  // The first row's empty list of pages leaves the single page to be named; the last names a
  // section instead of a page.
  test.each<[Change, string]>([
    [{ documentPage: 2, documentPages: [] }, 'Quilo · Lời từ tài liệu gốc, trang 2'],
    [
      { ...guide, transcriptKind: 'introduction' },
      'Quilo · Lời từ âm thanh; tên Test đối chiếu tài liệu, trang 6, 7',
    ],
    [{ format: 'reviewed-json-passage', sourceSection: 'Part 1' }, 'Quilo · Lời đối chiếu nguồn, Part 1'],
  ])('the line under a transcript, %#', (change, line) => {
    expect(transcriptSourceLabel({ ...base, ...change })).toBe(line);
  });
});

describe('companion files', () => {
  // The digest is made from the text itself, so a row is sound until a case replaces one of the
  // two.
  const rowOf = (text: string) => ({ audioId: 'audio', audioSHA: 'sound', textSHA: digest(text), text });

  // Size and digest are measured from the finished bytes. The change is spread last, so a case can
  // falsify either of them, while a change to the file alone keeps both right and reaches the
  // later checks.
  function reviewed(file: object, change: Change): [Buffer, TranscriptGuide] {
    const bytes = Buffer.from(JSON.stringify({ schemaVersion: 1, sourcePages: [], ...file }));
    return [
      bytes,
      { ...base, documentPages: [], documentBytes: bytes.length, documentSHA: digest(bytes), ...change },
    ];
  }

  // The same origin goes into the file and the guide. A case that alters only one of them makes
  // the two disagree.
  function phrase(text: string, inFile: object = {}, change: Change = {}) {
    const origin = {
      sourceKind: 'text',
      sourceSection: 'Fish',
      reviewMethod,
      contentType: 'practice-phrase',
    } as const;
    return reviewed(
      { kind: 'reviewed-source-audio-transcript', ...origin, rows: [rowOf(text)], ...inFile },
      { format: 'reviewed-json-passage', ...origin, textSHA: digest(text), ...change },
    );
  }

  // 210 characters, the last of them a blank. The test below expects it back unchanged, so the
  // text is not trimmed on the way.
  const said = 'Hello. '.repeat(30);
  // The guide asks for Part 2. All rows carry the same words, so a refusal comes from the Part
  // numbers and not from the text.
  const dialogue = (parts: number[], change: Change = {}) =>
    reviewed(
      {
        kind: 'reviewed-audio-transcript',
        book: 2,
        test: 1,
        rows: parts.map((part) => ({ part, ...rowOf(said) })),
      },
      { format: 'reviewed-json-dialogue', book: 2, test: 1, part: 2, textSHA: digest(said), ...change },
    );

  test('gives the reviewed text', async () => {
    expect(await transcriptJSON(...phrase('Fishy'))).toBe('Fishy');
    expect(await transcriptJSON(...dialogue([1, 2, 3, 4, 5]))).toBe(said);
  });

  // "Fishy" passes and "Fish" does not, which sets the shortest phrase at five letters. The note
  // of 128 × 1024 letters takes the file over the limit by itself, as the guide's size is measured
  // with it.
  test.each([
    ['another size', phrase('Fishy', {}, { documentBytes: 3 }), 'không đúng định dạng'],
    ['over 128 KiB', phrase('Fishy', { note: 'x'.repeat(128 * 1024) }), 'không đúng định dạng'],
    ['other bytes', phrase('Fishy', {}, { documentSHA: 'other' }), 'đã thay đổi'],
    ['a source on page 0', phrase('Fishy', {}, { sourceKind: 'pdf', documentPages: [0] }), 'chưa được kiểm'],
    ['another section', phrase('Fishy', { sourceSection: 'Chips' }), 'Nguồn lời bài nghe không khớp'],
    ['other pages', phrase('Fishy', { sourcePages: [1] }), 'Nguồn lời bài nghe không khớp'],
    ['four letters', phrase('Fish'), 'bài nghe đã chọn'],
    [
      'other words than its digest says',
      phrase('Fishy', { rows: [{ ...rowOf('Fishy'), text: 'Chips' }] }),
      'bài nghe đã chọn',
    ],
    ['six Parts', dialogue([1, 2, 3, 4, 5, 6]), 'Nguồn lời bài nghe không khớp'],
    ['a Part twice', dialogue([1, 2, 2, 4, 5]), 'phần nghe đã chọn'],
    ['an introduction that is a Part', dialogue([2], { transcriptKind: 'introduction' }), 'Lời giới thiệu'],
  ])('refuses %s', async (_, [bytes, guide], message) => {
    await expect(transcriptJSON(bytes, guide)).rejects.toThrow(message);
  });

  // The dialog closes after the reading has begun and before it is awaited. The second row would
  // fail on its digest, yet it too must end in null and not in an error.
  test.each([{}, { documentSHA: 'other' }])(
    'says nothing once the dialog has closed (%o)',
    async (change) => {
      let isOpen = true;
      const reading = transcriptJSON(...phrase('Fishy', {}, change), () => isOpen);
      isOpen = false;
      expect(await reading).toBeNull();
    },
  );
});

describe('PDFs', () => {
  // A piece as a PDF library reports it: the last two entries of the transform are its place, with
  // y counted from the foot. Each is 20 wide and 10 high whatever its text.
  const piece = (str: string, y: number, x = 0) => ({
    str,
    transform: [1, 0, 0, 10, x, y],
    width: 20,
    height: 10,
  });
  const page = (...lines: string[]) => lines.map((line, index) => piece(line, 700 - index * 16));
  // 1,099 characters, enough for the least length of a passage (200) and of a dialogue (1,000).
  const long = 'and so on '.repeat(110).trim();
  // The two blanks in the first words are meant: the guide's words are collapsed before they are
  // compared.
  const passage = {
    ...base,
    startMarker: 'Script',
    endMarker: 'Key',
    firstWords: 'Once  upon',
    lastWords: 'The end.',
  };

  // "On" ends at 20 where "ce" begins, so they form one word; "upon" starts 5 further on and gets
  // a blank. The drop from 668 to 630 is the only paragraph break.
  test('a passage keeps its paragraphs and the blanks between its pieces', () => {
    const items = [
      ...page('Script', 'On'),
      piece('ce', 684, 20),
      piece('upon', 685, 45),
      piece(long, 668),
      piece('The end.', 630),
      piece('Key', 614),
    ];
    expect(transcriptText(items, passage)).toBe(`Once upon ${long}\n\nThe end.`);
  });

  // In turn: the end marker stands only before the start, the passage is too short, and the first
  // words differ.
  test.each([
    [['Key', 'Script', 'Once upon', long, 'The end.'], 'Chưa xác định được'],
    [['Script', 'Once upon', 'The end.', 'Key'], 'không khớp bản đã đối chiếu'],
    [['Script', 'Twice upon', long, 'The end.', 'Key'], 'không khớp bản đã đối chiếu'],
  ])('a passage is refused, %#', (lines, message) => {
    expect(() => transcriptText(page(...lines), passage)).toThrow(message);
  });

  // Page 1 is fixed and carries a count of words and a footer at height 30, both to be dropped; a
  // case supplies page 2. The digest is that of the edited text on one line.
  function read(second: string[], change: Change = {}) {
    const pages = [[...page('Script', 'Hello', long, '12 words'), piece('Page 1', 30)], page(...second)];
    const doc = {
      numPages: 2,
      getPage: async (number: number) => ({
        getTextContent: async () => ({ items: pages[number - 1] ?? [] }),
      }),
    };
    return transcriptDocument(doc, {
      ...base,
      format: 'multi-page-dialogue',
      documentPages: [1, 2],
      startMarker: 'Script',
      firstWords: 'Hello',
      lastWords: 'Bye',
      textSHA: digest(`Hello ${long} four Bye`),
      lineEdits: [
        { page: 2, from: '4', to: 'four' },
        { page: 2, from: '[Pause]', to: '' },
      ],
      ...change,
    });
  }

  const printed = ['4', '[Pause]', 'Bye'];

  test('a dialogue is edited, and loses footers and counts of words', async () => {
    expect(await read(printed)).toBe(`Hello\n${long}\nfour\nBye`);
  });

  // "More" spoils the last words. "Well" stands in the middle, where the first words, last words
  // and length still fit, so only the digest can refuse it.
  test.each<[string[], Change, string]>([
    [printed, { documentPages: [1] }, 'Số trang'],
    [['4', ...printed], {}, 'bị lặp'],
    [['4', 'Bye'], {}, 'Chưa đối chiếu được dòng'],
    [printed, { startMarker: 'Tape' }, 'Chưa tìm thấy'],
    [[...printed, 'More'], {}, 'phạm vi'],
    [['Well', ...printed], {}, 'khác bản đã đối chiếu'],
  ])('a dialogue is refused, %#', async (second, change, message) => {
    await expect(read(second, change)).rejects.toThrow(message);
  });
});
