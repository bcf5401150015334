/*
 * Sorts the files of one session into listening sets and leaves the rest as documents. `group`
 * puts the items on a `Shelf` and runs its passes in a fixed order, from reviewed Tests and
 * activities through loose tracks and named series to single tracks. Sets are added through
 * `Shelf.add`, which marks their files as used, so an earlier pass has first claim on a file. A
 * reviewed set forms whole or not at all; when it fails, its sounds stay free for the later
 * passes. `audioGapSeconds` stands apart and works out the pause between tracks.
 */
import { groupedBy, onlyOne } from '../../../common/lists';
import { entryOf } from '../../../common/record';
import type { Digest, MediaTables, MoversTest, ReviewedFile } from '../tables';
import {
  type CourseItem,
  gameFragment,
  isAudio,
  isImage,
  isInSession,
  isReviewed,
  isVerified,
  mappingKey,
  type SessionNumber,
  stem,
} from './items';

/**
 * The expected digests are copied from the reviewed row, not from the item, so they are there even
 * when the catalogue states none. Loose, series and single tracks have none.
 */
export interface Track<Item = CourseItem> {
  readonly asset: Item;
  readonly label: string;
  readonly image: Item | null;
  /** Absent where nobody has reviewed the recording. */
  readonly expectedSHA?: Digest;
  /**
   * Set for the pronunciation activity alone, together with its digest.
   */
  readonly instruction?: Item;
  readonly expectedImageSHA?: Digest;
  readonly expectedInstructionSHA?: Digest;
  readonly attribution?: string;
}

/**
 * A set has `test` or `referenceTest`, or neither, but not both. The `id` is a position, so it
 * means something only within one result of `group`.
 */
export interface CourseAudioSet<Item = CourseItem> {
  /** The set's position among those of the session. */
  readonly id: string;
  readonly title: string;
  readonly book?: number;
  /** On the Test that the curriculum sets; the others have `referenceTest`. */
  readonly test?: number;
  readonly referenceTest?: number;
  /** Optional listening, shown folded. */
  readonly reference?: boolean;
  readonly referenceDescription?: string;
  /** Tracks whose Test is not settled: they never play one after another. */
  readonly unmapped?: boolean;
  readonly guidance?: string;
  readonly tracks: readonly Track<Item>[];
}

export type SetTables = Pick<
  MediaTables,
  'moversTests' | 'moversReferenceTests' | 'moversSources' | 'tacticsClothes' | 'fishActivity'
>;

/** The files of one session while they are sorted into sets. */
class Shelf<Item extends CourseItem> {
  readonly sets: CourseAudioSet<Item>[] = [];
  /**
   * Holds ids, not objects: when one copy of a doubled file is used, the other copies count as
   * used too.
   */
  private readonly used = new Set<string>();

  constructor(
    readonly items: readonly Item[],
    readonly sessionNo: number,
  ) {}

  /**
   * The id is the length before the push, so the first set is `0`. Sound, picture and instruction
   * are all marked, which keeps them out of later passes and out of the documents.
   */
  add(set: Omit<CourseAudioSet<Item>, 'id'>): void {
    this.sets.push({ id: String(this.sets.length), ...set });
    for (const { asset, image, instruction } of set.tracks) {
      for (const item of [asset, image, instruction]) if (item) this.used.add(item.id);
    }
  }

  isFree(item: Item): boolean {
    return !this.used.has(item.id);
  }

  /**
   * Gives a new list as of this moment; files used afterwards stay in it.
   */
  freeAudio(): Item[] {
    return this.items.filter((item) => this.isFree(item) && isVerified(item) && isAudio(item));
  }

  /**
   * Does not ask whether a file is free. `addReferenceTest` must do that itself, while the primary
   * Test runs before anything is used.
   */
  copiesOf(file: ReviewedFile): Item[] {
    return this.items.filter((item) => isReviewed(item, file) && isInSession(item, this.sessionNo));
  }
}

/** The listening sets of one session, reviewed ones first, and the files that are in none. */
export function group<Item extends CourseItem>(
  tables: SetTables,
  items: readonly Item[],
  sessionNo: SessionNumber,
  programId?: string,
): { sets: CourseAudioSet<Item>[]; documents: Item[] } {
  // Text such as `12` becomes a number; `all` becomes NaN, fails the comparison below, and leaves
  // every file a document.
  const shelf = new Shelf(items, Number(sessionNo));
  if (shelf.sessionNo > 0) {
    const session = `${programId}:${shelf.sessionNo}`;
    // Must run before the reference Tests: the same Test may be in both tables, and the later pass
    // skips it because its files are taken.
    addPrimaryTest(shelf, entryOf(tables.moversTests, session));
    if (session === 'P14:12') {
      addClothes(shelf, tables.tacticsClothes);
      addPronunciation(shelf, tables.fishActivity);
    }
    for (const test of tables.moversReferenceTests) addReferenceTest(shelf, test);
    addLooseTracks(shelf, tables.moversSources);
    addNamedSeries(shelf);
    addSingleTracks(shelf);
  }
  // Filters the original list, so the documents keep the order in which they came.
  return { sets: shelf.sets, documents: items.filter((item) => shelf.isFree(item)) };
}

/** A track for every row, all of one activity; or none at all. */
function wholeSet<Item extends CourseItem>(
  rows: MoversTest['tracks'],
  find: (row: ReviewedFile) => Item | undefined,
): Track<Item>[] | null {
  // A row without a file is dropped here and noticed by the length below. Order and labels come
  // from the rows, not from the files.
  const tracks = rows.flatMap((row) => {
    const asset = find(row);
    return asset ? [{ asset, label: row.label, expectedSHA: row.sha256, image: null }] : [];
  });
  // Two tracks from different cells give two keys, and so no set. An empty list of rows gives no
  // key, and no set either.
  const activities = new Set(tracks.map(({ asset }) => mappingKey(asset)));
  return tracks.length === rows.length && activities.size === 1 ? tracks : null;
}

const titleOf = ({ book, test }: MoversTest) => `Movers ${book} · Test ${test}`;

function addPrimaryTest<Item extends CourseItem>(shelf: Shelf<Item>, test: MoversTest | undefined): void {
  // Takes the first copy, so a doubled file does not stop the session's own Test.
  const tracks = test && wholeSet(test.tracks, (row) => shelf.copiesOf(row)[0]);
  if (tracks) shelf.add({ title: titleOf(test), book: test.book, test: test.test, reference: false, tracks });
}

function addReferenceTest<Item extends CourseItem>(shelf: Shelf<Item>, test: MoversTest): void {
  // Stricter than the primary Test: a doubled file leaves its row without a track, and the Test
  // fails.
  const tracks = wholeSet(test.tracks, (row) => onlyOne(shelf.copiesOf(row)));
  if (!tracks?.every(({ asset }) => shelf.isFree(asset))) return;
  shelf.add({
    title: titleOf(test),
    book: test.book,
    reference: true,
    referenceTest: test.test,
    referenceDescription:
      'Test tham khảo riêng; không phát nối sang Test khác. Bài chính của buổi vẫn ở phía trên.',
    tracks,
  });
}

function inClothesLesson<Item extends CourseItem>(shelf: Shelf<Item>, row: ReviewedFile): Item | undefined {
  // The key must match in full: a file that is also linked from another cell or session is not
  // taken.
  return shelf.copiesOf(row).find((item) => mappingKey(item) === '[12]|["G19"]');
}

function addClothes<Item extends CourseItem>(shelf: Shelf<Item>, rows: SetTables['tacticsClothes']): void {
  const exercises = rows.map((row) => ({ ...row, label: `Bài tập ${row.exercise}` }));
  const tracks = wholeSet(exercises, (row) => inClothesLesson(shelf, row));
  if (!tracks) return;
  // The table's order decides which exercise stands alone, so exercise 1 must be its first row.
  // All exercises must be found before either set is added.
  shelf.add({ title: 'Quần áo · Bài tập 1', tracks: tracks.slice(0, 1) });
  shelf.add({
    title: 'Quần áo · Luyện thêm',
    reference: true,
    referenceDescription:
      'Bài tập 2–5 từ cùng nguồn. Giáo trình buổi này yêu cầu Bài tập 1; chọn bài luyện thêm khi cần.',
    tracks: tracks.slice(1),
  });
}

function addPronunciation<Item extends CourseItem>(shelf: Shelf<Item>, rows: readonly ReviewedFile[]): void {
  // The rows are read by position: sound, picture, instruction. The digests below are taken in the
  // same order, so reordering the table would mix them up.
  const [asset, image, instruction] = rows.map((row) => inClothesLesson(shelf, row));
  if (!asset || !image || !instruction) return;
  const [expectedSHA, expectedImageSHA, expectedInstructionSHA] = rows.map((row) => row.sha256);
  shelf.add({
    title: 'Luyện phát âm · Fresh fried fish',
    guidance: 'Nghe mẫu, đọc chậm theo câu bên dưới, rồi thử đọc nhanh hơn mà vẫn rõ từng từ.',
    tracks: [
      {
        asset,
        label: 'Fresh fried fish',
        image,
        instruction,
        expectedSHA,
        expectedImageSHA,
        expectedInstructionSHA,
        attribution: 'British Council LearnEnglish Kids',
      },
    ],
  });
}

function addLooseTracks<Item extends CourseItem>(
  shelf: Shelf<Item>,
  sources: SetTables['moversSources'],
): void {
  const known = shelf.freeAudio().flatMap((asset) => {
    const source = entryOf(sources, asset.id);
    return source ? [{ asset, ...source }] : [];
  });
  // Split by activity as well as by book, so one book's tracks from two cells make two sets.
  const buckets = [...groupedBy(known, ({ asset, book }) => `${mappingKey(asset)}|${book}`).values()];
  for (const bucket of buckets.sort(([a], [b]) => a.book - b.book)) {
    const [{ book }] = bucket;
    shelf.add({
      title: `Movers ${book}`,
      book,
      reference: true,
      unmapped: true,
      referenceDescription:
        'Chưa xác định đầy đủ Test/Part của các Track này. Chọn riêng đoạn theo hướng dẫn giáo viên; không phát nối cả kho hoặc chuẩn bị cả kho như một bài.',
      tracks: bucket
        .sort((a, b) => a.track - b.track)
        .map(({ asset, label }) => ({ asset, label, image: null })),
    });
  }
}

/** One cell may link to several activities, so only files that are named as a series are joined. */
function addNamedSeries<Item extends CourseItem>(shelf: Shelf<Item>): void {
  // Files without cells would all share one key and look like one activity, so they are left out.
  const named = shelf
    .freeAudio()
    .filter((item) => !gameFragment(item) && item.sourceCells?.length)
    .map((asset) => {
      const name = stem(asset.name);
      // `Part 3` gives 3. Any other name gives NaN, which fails `part >= 0` in the filter below.
      const part = Number(/^Part (\d+)$/i.exec(name)?.[1]);
      // `Furniture - chair` belongs to the series `Furniture`; a name without the spaced hyphen
      // has no series.
      return { asset, name, part, series: name.includes(' - ') ? name.split(' - ')[0] : undefined };
    })
    .filter(({ part, series }) => part >= 0 || series !== undefined);
  const buckets = groupedBy(named, (row) => `${mappingKey(row.asset)}|${row.series ?? 'numbered-parts'}`);
  for (const bucket of buckets.values()) {
    // A lone file is no series; it stays free and becomes a single track.
    if (bucket.length < 2) continue;
    const [{ series }] = bucket;
    // Numbered Parts have no series, so they start with the session's title and get their own
    // below.
    let title =
      series && bucket.every((row) => row.series === series) ? series : `Bài nghe buổi ${shelf.sessionNo}`;
    if (bucket.every(({ part }) => part >= 0)) {
      bucket.sort((a, b) => a.part - b.part);
      // Parts must run 1, 2, 3 without gap or repeat. With Parts 1 and 3, the second is not 2, so
      // the bucket is skipped and its files become single tracks.
      if (bucket.some(({ part }, index) => part !== index + 1)) continue;
      title = 'Bài nghe theo phần';
    }
    // Cuts the series off the label: `Furniture - chair` is shown as `chair` under the title
    // `Furniture`.
    const lead = `${title} - `;
    const tracks = bucket.map(({ asset, name }) => ({
      asset,
      label: name.startsWith(lead) ? name.slice(lead.length) : name,
      image: illustrationOf(asset, shelf.items),
    }));
    shelf.add({ title, tracks });
  }
}

/**
 * Compares names without case, extension or the `original image` ending, within the same cells and
 * sessions. It searches all items, used ones too, and two matching pictures count as none.
 */
function illustrationOf<Item extends CourseItem>(audio: Item, items: readonly Item[]): Item | null {
  const nameOf = (item: Item) => `${mappingKey(item)}|${stem(item.name).toLowerCase()}`;
  const wanted = nameOf(audio);
  return (
    onlyOne(items.filter((item) => isVerified(item) && isImage(item) && nameOf(item) === wanted)) ?? null
  );
}

function addSingleTracks<Item extends CourseItem>(shelf: Shelf<Item>): void {
  for (const asset of shelf.freeAudio()) {
    // The list was made before the loop, so a doubled id may have been used by an earlier turn;
    // asking again keeps it to one set.
    if (gameFragment(asset) || !shelf.isFree(asset)) continue;
    // `song__0123456789ab.mp3` becomes `song 0123456789ab` in `stem`, and `song` here.
    const title = stem(asset.name).replace(/ [a-f0-9]{12,}$/i, '');
    shelf.add({ title, tracks: [{ asset, label: title, image: null }] });
  }
}

/** The pause after a track. Left to itself, the player does not wait after a single word. */
export function audioGapSeconds(setting: string | number | undefined, duration?: number): number {
  // Compares as text, so 4 and `4` are the same. Anything else, such as `auto` or an empty
  // setting, goes on to the duration.
  if (['0', '2', '4'].includes(String(setting))) return Number(setting);
  // A duration that is absent, zero or NaN gives 2 seconds, as does one of five seconds or more.
  return duration !== undefined && duration > 0 && duration < 5 ? 0 : 2;
}
