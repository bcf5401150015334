/*
 * Checks the library from sorted listing to visible words, with small invented files run through
 * the real sorting and rendering code. Markup is compared as plain text, so the order of buttons
 * and hints is tested and attributes are not. The later tests cover joining a session's pages and
 * fetching tracks ahead, where stubs stand in for the server.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import type { LibraryItem, Listing } from '../../../provider/shared-demo/protocol';
import { wholeSession } from '../catalogue';
import * as media from '../media';
import { defaultKind } from './class-draft';
import { fileTable } from './file-table';
import { lessonOf } from './lesson';
import { lessonView } from './lesson-view';
import { Tracks } from './listening/tracks';

// The global holds the real media module and not a mock, so the expected labels and groups depend
// on its actual rules.
beforeAll(() => void vi.stubGlobal('QuiloCourseMedia', media));

/**
 * The defaults describe a verified file of session 3, the session that the tests below open; its
 * 2048 bytes appear as "2 KB".
 */
function file(id: string, name: string, more: Partial<LibraryItem> = {}): LibraryItem {
  return {
    id,
    name,
    bytes: 2048,
    sha256: '',
    cloudStatus: 'verified',
    sessionNos: [3],
    sourceCells: ['G10'],
    ...more,
  };
}

const listingOf = (items: LibraryItem[]): Listing => ({ courses: [], programId: 'P14', items });
/**
 * Each tag becomes a space before blanks are collapsed, so words from neighbouring cells do not
 * run together.
 */
const wordsOf = (markup: unknown) =>
  String(markup)
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
/**
 * The id "preview-deck" is what ties the PDF to the deck: previewOf looks for "preview-" followed
 * by the deck's id.
 */
const deck = file('deck', 'Animals.pptx');
const preview = file('preview-deck', 'Animals.pdf');

test.each<[string, LibraryItem[], string]>([
  [
    'a shared file',
    [file('a', 'Cats.pdf', { sessionNos: [3, 7] })],
    'Cats Tài liệu · PDF 3 · Dùng chung 2 KB Xem bài Tải tệp Chuẩn bị cho lớp',
  ],
  [
    'slides, listed once',
    [deck, preview],
    'Animals Bài giảng · PPTX 3 2 KB Xem slide Tải tệp Chuẩn bị cho lớp',
  ],
  [
    'slides that are still imported',
    [{ ...deck, cloudStatus: 'pending' }, preview],
    'Animals Bài giảng · PPTX 3 2 KB Xem slide Đang nhập',
  ],
  [
    'a picture too large to show',
    [file('a', 'Map.png', { bytes: 21 * 1024 ** 2, sessionNos: [] })],
    'Map Tài liệu · PNG Cấp khóa 21.0 MB Tải tệp Chuẩn bị cho lớp',
  ],
])('the row of %s', (_, items, expected) => {
  // The lesson's documents are passed, not the raw items, so the case with slides also proves that
  // the preview gets no row of its own.
  const lesson = lessonOf(listingOf(items), 3);
  expect(wordsOf(fileTable(lesson, lesson.documents))).toBe(`Tài liệu Buổi Dung lượng ${expected}`);
});

test.each<[string, LibraryItem[], string]>([
  [
    'never with an answer key',
    [file('k', 'Answers.pdf'), file('s', 'Song.mp3')],
    'Bắt đầu: nghe bài Nghe liên tục',
  ],
  [
    'with the listening before a document',
    [deck, preview, file('s', 'Song.mp3')],
    'Bắt đầu: nghe bài Tiếp: xem bài',
  ],
  ['with a picture where nothing else is', [file('p', 'Cat.png')], 'Xem học liệu dạng hình Mở tài liệu'],
  [
    'not with a piece of a game',
    [file('g', 'Win.mp3', { sourceKinds: ['linked_game_audio'] })],
    'và đối chiếu. 0 tài liệu Bản nháp Tệp gốc và đối chiếu (1)',
  ],
])('a lesson begins %s', (_, items, expected) => {
  // The fragments span neighbouring elements. "nghe bài Nghe liên tục" joins the audio button to
  // the hint, so a button for the answer key between them would break the match.
  const listing = listingOf(items);
  expect(wordsOf(lessonView(listing, lessonOf(listing, 3), ''))).toContain(expected);
});

test("a draft's kind follows from its file", () => {
  const files = [
    file('preview-k', 'Answers.pdf'),
    preview,
    file('lesson-excerpt-b-3', 'Book.pdf'),
    file('w', 'Cats.pdf'),
  ];
  // The first file shows that the name "Answers" outweighs the "preview-" id, which makes the
  // second file a slide.
  expect(files.map(defaultKind)).toEqual(['answerKey', 'slide', 'syllabus', 'worksheet']);
});

test.each<[string, Partial<Listing>, string]>([
  ['whole', {}, 'a,b'],
  ['changed between two pages', { total: 3 }, 'changed'],
  ['with one file twice', { items: [file('a', '')] }, 'incomplete'],
  ['cut short', { items: [] }, 'incomplete'],
])('a session of two pages, %s', async (_, second, expected) => {
  const first = { ...listingOf([file('a', '')]), total: 2, page: 1, pages: 2 };
  // The case is spread last, so its total or items replace those of the second page. The first
  // page promises two files: a total of 3 contradicts it, while a repeated or absent file leaves
  // too few.
  const askPage = async (page: number) => ({ ...first, page, items: [file('b', '')], ...second });
  const outcome = await wholeSession(first, askPage, { changed: 'changed', incomplete: 'incomplete' }).then(
    (items) => items.map(({ id }) => id).join(),
    (error: Error) => error.message,
  );
  expect(outcome).toBe(expected);
});

test('two small tracks are fetched ahead and one is kept behind; a missing picture stops none', async () => {
  const asked: string[] = [];
  vi.stubGlobal('QuiloSharedDemo', {
    async courseFile(_: string, id: string) {
      // The picture fails before anything is logged, so the log holds audio ids alone and shows
      // that the tracks still arrive.
      if (id === 'picture') throw new Error('gone');
      asked.push(id);
      return { blob: new Blob([id]), name: `${id}.wav`, sha256: id };
    },
  });
  // Track d has 3 MB and the others 9 bytes, which makes d the one too large to be fetched ahead.
  const rows = [...'abcde'].map((id) => ({
    asset: file(id, `${id}.wav`, { bytes: id === 'd' ? 3 * 1024 ** 2 : 9 }),
    label: id,
    image: file('picture', 'a.png'),
  }));
  const tracks = new Tracks('P14', rows, { signal: new AbortController().signal, still: () => true });
  const fetchedFor = async (index: number) => {
    await Promise.all(rows.slice(index, index + 1).map((row) => tracks.prepare(row, true)));
    // Emptying the log makes each step report just its own new requests.
    return asked.splice(0).join('');
  };
  const fetched = [];
  // The steps run one after another on the same Tracks, since each result depends on what the
  // earlier ones left behind.
  for (const index of [0, 1, 2, 1, 3, 1]) fetched.push(await fetchedFor(index));
  // At 0, a is fetched with b and c ahead. At 1 nothing is new, as d is too large; at 2, e
  // follows. Going back to 1 finds b still kept. At 3, d is fetched as the current track and e
  // again, having been let go. The last step has to fetch b once more, because at 3 just c was
  // kept behind.
  expect(fetched).toEqual(['abc', '', 'e', '', 'de', 'b']);
});
