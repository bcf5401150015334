/** The Movers Tests: their tracks, workbooks and transcripts. */

import type { LessonTables, MediaTables, MoversTest, TranscriptGuide } from '../../src/mobile/courses/tables';
import { digest } from './digest';
import { type CourseFile, driveId, type Library, type Place, seriesTrack, sessionOf } from './library';
import { pdf } from './print/pdf';
import { recording } from './recordings';
import {
  revisionSession,
  series,
  setTests,
  type Test,
  type TestTrack,
  tests,
  transcribed,
} from './source/movers';
import { addCompanion, attribution, guideOf, rowOf, sourceOf } from './transcripts';
import { keyPages, testPages, workbookPages } from './workbooks';

/**
 * A test whose tracks are already in the library. The key joins book and test, as in 2-1, and is
 * the form in which series and setTests refer to a test.
 */
interface Recorded extends Test {
  readonly key: string;
  readonly places: readonly Place[];
  readonly tracks: readonly (TestTrack & { readonly file: CourseFile })[];
}

/**
 * Files each track once for all the sessions that use the test. They are gathered from series and
 * from the matching row of transcribed; the Set keeps a session named in both from being listed
 * twice.
 */
function recorded(library: Library, test: Test): Recorded {
  const key = `${test.book}-${test.test}`;
  const asked = new Set([
    ...series.filter(([, one]) => one === key).map(([place]) => place),
    ...(transcribed.find((row) => `${row.book}-${row.test}` === key)?.sessions ?? []),
  ]);
  // Library.add throws when it gets no place, so a test that no session asks for is filed under
  // the revision session.
  const places = asked.size > 0 ? [...asked] : [revisionSession];
  const tracks = test.tracks.map((track) => {
    // The name holds the book and the track number but not the test, and the id follows from it.
    // Track numbers therefore have to be unique within a book.
    const name = `movers-${test.book}-${track.number}`;
    const id = driveId(name);
    // The store told this track from a namesake by the end of its id.
    const prefix = name === 'movers-5-15' ? `${id.slice(-8)}__` : '';
    return {
      ...track,
      file: library.add(places, id, `${prefix}${track.packLabel}.mp3`, recording(name).bytes),
    };
  });
  return { ...test, key, places, tracks };
}

const referenceOf = ({ book, test, tracks }: Recorded): MoversTest => ({
  book,
  test,
  tracks: tracks.map(({ file: { id, sha256 }, label }) => ({ id, sha256, label })),
});

/**
 * Prints one PDF from all tests of a book and files it under each session that uses at least one
 * of them. The part is in the name, which is also the key of the id, so workbook and answer key
 * get separate ids.
 */
function addBook(library: Library, all: readonly Recorded[], book: number, part: 'book' | 'key'): CourseFile {
  const own = all.filter((test) => test.book === book);
  const places = [...new Set(own.flatMap((test) => test.places))];
  const name = `Tests Movers ${book} ${part}.pdf`;
  const pages = part === 'book' ? workbookPages(book, own) : keyPages(book, own);
  return library.add(places, driveId(name), name, pdf('sheet', pages, { name: `Movers ${book}` }));
}

/**
 * Gives one guide for each pair of session and part: two sessions and three parts make six guides,
 * ordered by session. The answer key of book 2 serves as the source of every row; the workbook is
 * filed for the library alone.
 */
function guidesOf(library: Library, all: readonly Recorded[]): TranscriptGuide[] {
  const source = sourceOf(addBook(library, all, 2, 'key'));
  addBook(library, all, 2, 'book');
  return transcribed.flatMap(({ book, test, pages, sessions }) => {
    // Tracks with part 0 stay out of both the transcript and the guides.
    const parts = testOf(all, `${book}-${test}`).tracks.filter(({ part }) => part > 0);
    const names = { slug: `movers${book}-test${test}`, name: `Movers_${book}_Test_${test}_transcript.json` };
    // One transcript file serves all sessions of the test. Its rows and the guides below are built
    // from the same parts, so they match in number and order.
    const companion = addCompanion(library, sessions, names, {
      kind: 'reviewed-audio-transcript',
      book,
      test,
      ...source,
      sourcePages: pages,
      rows: parts.map(({ part, file, text }) => ({ part, ...rowOf(file, text) })),
    });
    return sessions.flatMap((place) =>
      parts.map(
        ({ part, file, text }): TranscriptGuide => ({
          format: 'reviewed-json-dialogue',
          ...guideOf(place, file, companion, `Movers ${book} · Test ${test} · Part ${part}`),
          attribution: `${attribution}, Movers ${book}`,
          playbackNote:
            'Nghe và làm bài trước, rồi mới mở lời để kiểm tra. Tên người nói không được đọc lên.',
          ...source,
          book,
          test,
          part,
          documentPages: pages,
          textSHA: digest(text),
        }),
      ),
    );
  });
}

/**
 * Throws on an unknown key, so a slip in series, setTests or transcribed stops the run instead of
 * leaving a gap in the tables.
 */
function testOf(all: readonly Recorded[], key: string): Recorded {
  const found = all.find((test) => test.key === key);
  if (!found) throw new Error(`No Movers Test ${key}`);
  return found;
}

type Tables = Pick<
  MediaTables,
  'moversSources' | 'moversReferenceTests' | 'moversTests' | 'moversBookPages'
> &
  Pick<LessonTables, 'moversSeries' | 'moversBooks'> & { readonly guides: readonly TranscriptGuide[] };

/**
 * Fills the library as a side effect while it builds the tables. The tracks are filed first,
 * because the later steps take their ids, digests and places from the recorded tests.
 */
export function movers(library: Library): Tables {
  const all = tests.map((test) => recorded(library, test));
  // Pairs keyed by file id, used for two tables. Track 15 of book 5 gives book, track and label in
  // moversSources and just the number 5 in moversBooks.
  const sources = all.flatMap(({ book, tracks }) =>
    tracks.map(
      ({ file, number, packLabel }) => [file.id, { book, track: number, label: packLabel }] as const,
    ),
  );
  const set = Object.entries(setTests).map(([place, key]) => [place, testOf(all, key)] as const);
  return {
    moversSources: Object.fromEntries(sources),
    moversBooks: Object.fromEntries(sources.map(([id, { book }]) => [id, book])),
    moversReferenceTests: all.map(referenceOf),
    moversTests: Object.fromEntries(set.map(([place, test]) => [place, referenceOf(test)])),
    moversBookPages: Object.fromEntries(
      set.map(([place, { book, test }]) => {
        // The id and digest are those of the PDF filed at this moment, so the entry cannot differ
        // from the library's copy.
        const { id, sha256 } = addBook(library, all, book, 'book');
        return [place, { id, sha256, test, ...testPages(test) }];
      }),
    ),
    moversSeries: series.map(([place, key]) => {
      // The colon of the place becomes a hyphen in the key: P06:22 with test 2-1 would give
      // movers-P06-22-2-1. The place is part of it because two sessions may use the same test.
      const { book, test, tracks } = testOf(all, key);
      return {
        ...sessionOf(place),
        key: `movers-${place.replace(':', '-')}-${key}`,
        title: `Movers ${book} · Test ${test}`,
        tracks: tracks.map(({ file, label }) => seriesTrack(file, label)),
      };
    }),
    guides: guidesOf(library, all),
  };
}
