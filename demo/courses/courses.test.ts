/** The generated files against the generated tables, through the rules that the phone runs. */

import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { beforeAll, describe, expect, test } from 'vitest';
import { collapsed } from '../../src/common/text';
import * as media from '../../src/mobile/courses/media';

import { Files } from '../files';
import { materials } from '../materials';
import { courseFiles, courseSessions } from './catalogue';
import { courses } from './courses';
import { digest } from './digest';
import { generate } from './generate';
import { passages } from './source/dialogues';
import { pagesOf } from './study-guides';

const { mediaTables: tables, lessonTables } = courses();

function itemsOf(programId: string, sessionNo: number): media.CourseItem[] {
  return courseFiles(programId, sessionNo).map((file) => ({
    ...file,
    bytes: file.size,
    cloudStatus: 'verified',
  }));
}

function fileOf(id: string) {
  const file = courseFiles().find((one) => one.id === id);
  if (!file) throw new Error(`No course file ${id}`);
  return file;
}

const opened = (id: string) => getDocument({ data: new Uint8Array(fileOf(id).bytes), verbosity: 0 }).promise;

const outline = ({ sets }: ReturnType<typeof media.group>) =>
  sets.map(
    ({ title, reference, tracks }) =>
      `${reference ? '(' : ''}${media.friendlyTitle(title)}: ${tracks.length}`,
  );

/** Every recording has 32 kbit/s. */
const secondsOf = (size: number) => size / 4000;

test('the same source gives the same files', () => {
  expect(generate().files.map(({ bytes }) => digest(bytes))).toEqual(
    courseFiles().map(({ sha256 }) => sha256),
  );
});

test('the tables have all their rows, and no two files are one', () => {
  const distinct = (values: readonly string[]) => new Set(values).size;
  const testTracks = tables.moversReferenceTests.flatMap(({ tracks }) => tracks);
  const words = lessonTables.vocabularySeries.flatMap(({ tracks }) => tracks);
  expect({
    guides: distinct(tables.studyGuides.map(({ expectedSHA }) => expectedSHA)),
    excerpts: tables.studyGuides.filter(({ documentId }) => documentId.startsWith('lesson-excerpt-')).length,
    withPanels: tables.studyGuides.filter(({ mobilePanels }) => mobilePanels).length,
    testTracks: distinct(testTracks.map(({ sha256 }) => sha256)),
    words: distinct(words.map(({ sha256 }) => sha256)),
    transcripts: tables.passageTranscripts.length,
    series: distinct(lessonTables.moversSeries.map(({ key }) => key)),
  }).toEqual({
    guides: 67,
    excerpts: 20,
    withPanels: 27,
    testTracks: 153,
    words: 48,
    transcripts: 38,
    series: 20,
  });
  expect(distinct(courseFiles().map(({ programId, id }) => programId + id))).toBe(courseFiles().length);
  expect(words.filter(({ fileSize }) => secondsOf(fileSize) > 5)).toEqual([]);
});

describe('the kindergarten course', () => {
  test('every session has its guide or goes back to a step of the session before', () => {
    const practised = courseSessions('P01').flatMap((session) => {
      if (media.studySteps(itemsOf('P01', session.no), 'P01', session.no)) return [];
      const { sessionNo = 0, page } = media.practiceReference('P01', session) ?? {};
      const guide = media.studySteps(itemsOf('P01', sessionNo), 'P01', sessionNo);
      expect(guide?.steps.map((step) => step.page)).toContain(page);
      const { id, size, sha256 } = fileOf(guide?.documentId ?? '');
      return { sessionNo: session.no, sourceSessionNo: sessionNo, page, sourceId: id, size, sha256 };
    });
    expect(practised.map(({ sessionNo }) => sessionNo)).toEqual([63, 66, 69]);
    expect(lessonTables.practiceSources).toMatchObject(practised);
  });

  test('steps rise inside their file, and panels lie inside the pages of steps', async () => {
    for (const { documentId, steps, mobilePanels = {} } of tables.studyGuides) {
      const { numPages } = await opened(documentId);
      const pages = steps.flatMap(pagesOf);
      const regions = Object.values(mobilePanels).flatMap((panel) => panel.regions);
      expect(
        {
          steps: steps.length >= 2 && steps.length <= 7,
          rising: pages.every((page, index) => page > (pages[index - 1] ?? 0) && page <= numPages),
          panels: Object.entries(mobilePanels).every(
            ([page, { regions }]) =>
              pages.includes(Number(page)) && regions.length >= 1 && regions.length <= 8,
          ),
          regions: regions.every(
            ({ label, x, y, width, height }) =>
              label && Math.min(x, y, width - 0.2, height - 0.1, 1 - x - width, 1 - y - height) >= 0,
          ),
        },
        fileOf(documentId).name,
      ).toEqual({ steps: true, rising: true, panels: true, regions: true });
    }
  });

  test('a phonics session lists its excerpt in place of the book', () => {
    const shown = media.sessionDocuments(itemsOf('P01', 9), 9);
    expect(shown.map(({ name, id }) => media.documentLabel(name, id).title)).toEqual([
      'Phonics · Chữ C và truyện · Trang 9–13',
    ]);
  });
});

describe('listening', () => {
  test.each([
    ['P14', 10, ['Đồ vật thường ngày: 12', 'Nghe giá tiền: 1']],
    [
      'P14',
      12,
      ['Quần áo · Bài tập 1: 1', '(Quần áo · Luyện thêm: 4', 'Luyện phát âm · Fresh fried fish: 1'],
    ],
    ['P15', 9, ['Đồ nội thất: 12']],
    ['P13', 35, ['Bài nghe · Chợ đêm: 1']],
    ['P04', 48, ['Bài nghe cuối khóa · Starters: 1']],
    [
      'P07',
      45,
      [
        'Movers 6 · Test 3: 6',
        ...['1 · Test 1', '1 · Test 2', '1 · Test 3', '2 · Test 1', '5 · Test 3'].map(
          (name) => `(Movers ${name}: 6`,
        ),
      ],
    ],
  ])('the sets of %s, session %i', (programId, sessionNo, expected) => {
    expect(outline(media.group(itemsOf(programId, sessionNo), sessionNo, programId))).toEqual(expected);
  });

  test('the worksheet finds its twelve words', () => {
    const sheet = fileOf(tables.vocabularyWorksheet.documentId);
    const { sets } = media.group(itemsOf('P14', 10), 10, 'P14');
    const audio = media.worksheetAudio({ ...sheet, bytes: sheet.size }, 'P14', 10, sheet.sha256, sets);
    expect(audio?.tracks.map(({ expectedSHA }) => expectedSHA)).toEqual(
      lessonTables.vocabularySeries[0]?.tracks.map(({ sha256 }) => sha256),
    );
  });

  test('a workbook shows each Part on the page that its track opens', async () => {
    for (const { id, test: number, end, audioPages } of Object.values(tables.moversBookPages)) {
      const book = await opened(id);
      expect(book.numPages).toBeGreaterThanOrEqual(end);
      for (const [index, page] of audioPages.entries()) {
        const { items } = await (await book.getPage(page)).getTextContent();
        const text = collapsed(items.map((item) => ('str' in item ? item.str : '')).join(' '));
        expect(text).toContain(`Test ${number} · Listening Part ${Math.max(index, 1)}.`);
      }
    }
  });

  test('every transcript is found in its session and read from its file', async () => {
    const texts: Record<string, string | null> = {};
    for (const guide of tables.passageTranscripts) {
      const { programId, sessionNo, audioId, documentId } = guide;
      const audio = fileOf(audioId);
      const items = itemsOf(programId, sessionNo);
      expect(
        media.audioTranscriptGuide({ ...audio, bytes: audio.size }, items, programId, sessionNo),
      ).toEqual(guide);
      texts[guide.title] = media.isJSONTranscriptGuide(guide)
        ? await media.transcriptJSON(fileOf(documentId).bytes, guide)
        : await media.transcriptDocument(await opened(documentId), guide);
    }
    for (const { vietnamese, paragraphs } of passages) {
      expect(texts[`Bài nghe · ${vietnamese}`]).toBe(paragraphs.join('\n\n'));
    }
    expect(texts['Bài nghe mẫu A2']).toContain('four pounds and a sandwich.\nPart three.');
  });

  test('the rounds of a phrase fill its recording', () => {
    const phrases = tables.passageTranscripts.filter(({ practiceRounds }) => practiceRounds);
    expect(phrases.map(({ practiceRounds }) => practiceRounds?.length)).toEqual([2, 2, 4]);
    for (const { practiceRounds = [], audioBytes } of phrases) {
      const ends = practiceRounds.map(({ end }) => end);
      expect(practiceRounds.map(({ start }) => start)).toEqual([0, ...ends.slice(0, -1)]);
      expect(secondsOf(audioBytes) - Math.max(...ends)).toSatisfy((rest: number) => rest >= 0 && rest < 0.2);
    }
  });
});

describe("the demo's classes", () => {
  let rows: media.CourseMaterial[];
  beforeAll(() => {
    rows = Object.values(materials(new Files())).map(({ kind: _, ...row }) => row);
  });

  test('read their kindergarten lessons with a guide', () => {
    const own = rows.filter(({ classId }) => classId === 'KA-90');
    expect(
      own.filter((row) => media.materialStudyGuide(row, row.sessionNo ?? 0)).map((row) => row.sessionNo),
    ).toEqual([1, 2, 3, 5, 9, 43, 45, 62]);
  });

  test('have the words of their Test, exercises and phrases', () => {
    const bound = rows.flatMap((row) => media.classAudioTranscriptGuide(row, rows)?.title ?? []);
    expect(bound).toEqual([
      ...[1, 2, 3, 4, 5].map((part) => `Movers 2 · Test 1 · Part ${part}`),
      'Luyện phát âm · Fresh fried fish',
      ...[1, 2, 3, 4, 5].map((exercise) => `Quần áo · Bài tập ${exercise}`),
      'Luyện phát âm · Three thin thinkers',
    ]);
  });
});
