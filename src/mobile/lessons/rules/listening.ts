/** A lesson's recordings as sets, each of which plays as one: a word series, a Test, an exercise, the rest. */

import { groupedBy, onlyOne } from '../../../common/lists';
import { entryOf, filled, type Rows } from '../../../common/record';
import type { ClassTranscriptGuide } from '../../courses/media';
import type { Ipa, LessonTables, Series, SeriesTrack, WordTrack } from '../../courses/tables';
import {
  isArchived,
  isAudio,
  isDraft,
  isForLearners,
  isLessonNumber,
  isPersonal,
  isReady,
  isReleased,
  type LessonClass,
  type LessonMaterial,
} from './material';

/**
 * A material as one set plays it. The title may be replaced by a track's label or a transcript's
 * title, but the id stays that of the material, and `unplaced` relies on it.
 */
export type AudioRow = LessonMaterial & {
  readonly vocabulary?: true;
  readonly ipa?: Ipa;
  /**
   * The digest that the reviewed recording should have. It comes from the Test's table, and a
   * transcript guide overrides it.
   */
  readonly expectedSHA?: string;
  readonly transcriptGuide?: ClassTranscriptGuide;
};

export interface AudioSet {
  /**
   * For words and Tests this is the key of the series, by which `staffAudioSets` finds the full
   * number of tracks again.
   */
  readonly key: string;
  readonly title: string;
  readonly description: string;
  readonly rows: readonly AudioRow[];
  /** False: each track stops at its end. */
  readonly continuous?: false;
  /** The tracks of the whole Test. */
  readonly expectedCount?: number;
}

export interface SetOptions {
  /** For staff, who listen before they publish. */
  readonly includeDrafts?: boolean;
}

/** The programme whose exercises are known one by one. */
const exerciseCourse = 'P14';

/** The files that everybody in the class may open in this lesson. */
function permittedFiles(
  materials: Rows<LessonMaterial>,
  classId: string,
  sessionNo: number | string,
  { includeDrafts }: SetOptions,
): LessonMaterial[] {
  // Number(null) is 0, so without this check a request for lesson 0 would match materials that
  // have no lesson. Text such as "05" passes, because it is turned into 5 first.
  if (!classId || !isLessonNumber(Number(sessionNo))) return [];
  // Drafts loosen only the release rule. Archived rows stay out, and the filters for a usable
  // file, for learners and against personal material hold for staff too.
  const isOpen = (row: LessonMaterial) =>
    isReleased(row) ||
    (includeDrafts && !isArchived(row) && (row.status === 'draft' || row.status === 'published'));
  return filled(materials)
    .filter((row) => row.classId === classId && Number(row.sessionNo) === Number(sessionNo))
    .filter((row) => isReady(row) && isOpen(row) && isForLearners(row) && !isPersonal(row));
}

/**
 * Built at the first comparison and then reused, so a list with fewer than two recordings never
 * needs it.
 */
let byNumberInName: Intl.Collator | undefined;

/** Track 2 comes before track 10. */
export function audioGroup(
  materials: Rows<LessonMaterial>,
  classId: string,
  sessionNo: number | string,
  options: SetOptions = {},
): LessonMaterial[] {
  // An empty file name falls back to the title, too, which `??` would not do.
  const nameOf = ({ fileName, title }: LessonMaterial) => fileName || title || '';
  return permittedFiles(materials, classId, sessionNo, options)
    .filter(isAudio)
    .sort((a, b) => {
      byNumberInName ??= new Intl.Collator(undefined, { numeric: true });
      return byNumberInName.compare(nameOf(a), nameOf(b));
    });
}

/**
 * Sets claim recordings in turn: reviewed series and exercises first, then the pickers by book,
 * then one set for what remains. The order matters, since each later step sees only what is still
 * unplaced. A Test track of the wrong size, for example, is refused by its Test, lands in the
 * picker of its book and so stays out of the remaining set.
 */
export function audioSets(
  tables: LessonTables,
  materials: Rows<LessonMaterial>,
  classId: string,
  sessionNo: number | string,
  options: SetOptions = {},
): AudioSet[] {
  const lesson = Number(sessionNo);
  const permitted = permittedFiles(materials, classId, lesson, options);
  // `permitted` is kept beside the audio rows because transcripts are text files, which this
  // filter removes.
  const rows = audioGroup(permitted, classId, lesson, options);
  // Only the lesson number is compared here. The programme is checked row by row, so a series of
  // another programme ends up empty and is dropped by `hasRows`.
  const isOfLesson = (series: Series) => series.sessionNo === lesson;
  const reviewed = [
    ...tables.vocabularySeries.filter(isOfLesson).map((series) => wordSet(series, rows)),
    ...exerciseSets(tables, lesson, rows),
    ...tables.moversSeries.filter(isOfLesson).map((series) => testSet(series, rows)),
  ].filter(hasRows);
  const placed = [...reviewed, ...bookPickers(tables, unplaced(rows, reviewed))];
  const rest = restSet(unplaced(rows, placed), placed.length > 0);
  return [...placed, rest].filter(hasRows).map((set) => withTranscripts(set, permitted));
}

function hasRows({ rows }: AudioSet): boolean {
  return rows.length > 0;
}

function unplaced(rows: readonly LessonMaterial[], sets: readonly AudioSet[]): LessonMaterial[] {
  // Compared by id, because the sets hold copies of the rows with other titles.
  const placed = new Set(sets.flatMap((set) => set.rows.map(({ id }) => id)));
  return rows.filter(({ id }) => !placed.has(id));
}

function isSameFile(row: LessonMaterial, track: SeriesTrack): boolean {
  return row.fileName === track.fileName && row.fileSize === track.fileSize;
}

function wordSet(
  { key, title, programId, tracks }: Series<WordTrack>,
  audio: readonly LessonMaterial[],
): AudioSet {
  const rows = tracks.flatMap((track): AudioRow[] => {
    // The name and size are part of the search, so a copy of another size does not compete with
    // the right one. Two equal copies leave the word out, and both fall through to a later set.
    const row = onlyOne(
      audio.filter(
        (one) => one.programId === programId && one.sourceId === track.sourceId && isSameFile(one, track),
      ),
    );
    return row ? [{ ...row, title: track.label, ipa: { ...track.ipa }, vocabulary: true }] : [];
  });
  return { key, title, description: `${rows.length} từ · nghe nối tiếp hoặc nghỉ để nhắc lại.`, rows };
}

/** Exercises that must not run on into the words, or into each other. */
function exerciseSets(tables: LessonTables, lesson: number, audio: readonly LessonMaterial[]): AudioSet[] {
  // Unlike words and Tests, an exercise is bound by its source id alone, without a check of the
  // file's name or size.
  const bound = (sourceId: string, title: string): AudioRow[] => {
    const row = onlyOne(audio.filter((one) => one.programId === exerciseCourse && one.sourceId === sourceId));
    return row ? [{ ...row, title }] : [];
  };
  if (lesson === 10) {
    const description = 'Bài nghe riêng, không phát nối vào phần luyện từ.';
    const rows = bound(tables.pricesSource, 'Nghe giá tiền');
    return [{ key: 'shopping-prices', title: 'Nghe giá tiền', description, rows }];
  }
  if (lesson !== 12) return [];
  // The number in the title follows the place in the table, not the files found: with only the
  // third source present, it is still "Bài tập 3". An empty table gives an empty main set.
  const [main = [], ...extra] = tables.clothesSources.map((id, index) =>
    bound(id, `Quần áo · Bài tập ${index + 1}`),
  );
  // Sets without a recording are returned as well, and `audioSets` filters them out.
  return [
    {
      key: 'clothes-main',
      title: 'Quần áo · Bài tập 1',
      description: 'Bài nghe theo giáo trình.',
      rows: main,
    },
    {
      key: 'clothes-extra',
      title: 'Quần áo · Luyện thêm',
      description: 'Bài tập 2–5: chọn nghe khi muốn luyện thêm.',
      rows: extra.flat(),
    },
    {
      key: 'pronunciation',
      title: 'Luyện phát âm · Fresh fried fish',
      description: 'Bài phát âm riêng; nghe mẫu rồi luyện đọc.',
      rows: bound(tables.pronunciationSource, 'Fresh fried fish'),
    },
  ];
}

/** A Test with a part missing does not play on: the child would answer the wrong page. */
function testSet({ key, title, programId, tracks }: Series, audio: readonly LessonMaterial[]): AudioSet {
  const rows = tracks.flatMap((track): AudioRow[] => {
    // Here the file is checked after the search, so a second row with the same source id rules out
    // both, even if its size is wrong.
    const row = onlyOne(
      audio.filter((one) => one.programId === programId && one.sourceId === track.sourceId),
    );
    // A row without a digest passes on its name and size, but a digest that is present must agree.
    const isReviewed = row && isSameFile(row, track) && (!row.sha256 || row.sha256 === track.sha256);
    return isReviewed ? [{ ...row, title: track.label, expectedSHA: track.sha256 }] : [];
  });
  const set = { key, title, rows, expectedCount: tracks.length };
  // `continuous` is left out for a whole Test, which lets it play on. With one of two tracks, the
  // set below says "1 / 2" and stops after each.
  if (rows.length === tracks.length) {
    return { ...set, description: 'Giới thiệu và Part 1–5 · chỉ phát nối trong Test này.' };
  }
  const description = `${rows.length} / ${tracks.length} đoạn được phép xem · Test chưa đủ, chỉ nghe các phần hiện có.`;
  return { ...set, description, continuous: false };
}

function bookPickers({ moversBooks }: LessonTables, audio: readonly LessonMaterial[]): AudioSet[] {
  // Book 0 stands for a source that is in no book. The next step drops it, and those recordings go
  // to the remaining set.
  return [...groupedBy(audio, ({ sourceId }) => entryOf(moversBooks, sourceId) ?? 0)]
    .filter(([book]) => book > 0)
    .sort(([a], [b]) => a - b)
    .map(([book, rows]) => ({
      key: `movers-source-${book}`,
      title: `Movers ${book} · Chọn đoạn`,
      description:
        'Các đoạn chưa xác định đủ Test/Part. Chọn theo hướng dẫn giáo viên; mỗi đoạn nghe xong sẽ dừng.',
      rows,
      continuous: false,
    }));
}

/**
 * One recording gives the set its own title if it stands alone in the lesson. Beside other sets
 * the title is "Bài nghe khác" however many recordings there are.
 */
function restSet(rows: readonly LessonMaterial[], hasOthers: boolean): AudioSet {
  const isOne = rows.length === 1;
  const alone = isOne ? rows[0]?.title || 'Bài nghe' : 'Bài nghe của buổi';
  const description = isOne
    ? 'Nghe và luyện lại trong một trình phát.'
    : `${rows.length} đoạn · nghe liên tục hoặc chọn từng đoạn`;
  return { key: 'lesson-audio', title: hasOthers ? 'Bài nghe khác' : alone, description, rows };
}

function withTranscripts(set: AudioSet, permitted: readonly LessonMaterial[]): AudioSet {
  const rows = set.rows.map((row): AudioRow => {
    // Where the global is not loaded there is no guide, and the rows are passed on as they are.
    // The lookup gets the permitted files only, so a learner's set is not matched against drafts.
    const guide = globalThis.QuiloCourseMedia?.classAudioTranscriptGuide(row, permitted);
    return guide
      ? { ...row, title: guide.title, expectedSHA: guide.audioSHA, transcriptGuide: guide }
      : { ...row };
  });
  // Only a set of one recording takes over the guide's title, since a longer one may hold several
  // guides.
  const title = (rows.length === 1 && rows[0]?.transcriptGuide?.title) || set.title;
  return { ...set, title, rows };
}

export interface StaffAudioSet extends AudioSet {
  readonly classId: string;
  readonly sessionNo: number;
  readonly expectedCount: number;
  /**
   * False for a picker by book, however many recordings it has, because nobody knows how many
   * belong there.
   */
  readonly complete: boolean;
  readonly transcriptRows: readonly LessonMaterial[];
  /** Among the tracks and their transcripts. */
  readonly draftCount: number;
}

/** Every set of every class that the user teaches in full, drafts too, with what it lacks. */
export function staffAudioSets(
  tables: LessonTables,
  materials: Rows<LessonMaterial>,
  classes: Rows<LessonClass>,
): StaffAudioSet[] {
  const series = [...tables.vocabularySeries, ...tables.moversSeries];
  const byClass = groupedBy(filled(materials), ({ classId }) => classId);
  // Materials without a lesson gather under 0 here, for which `audioSets` returns nothing.
  const lessonsOf = ({ id }: LessonClass) =>
    [...groupedBy(byClass.get(id) ?? [], (row) => Number(row.sessionNo))].map(([sessionNo, own]) => ({
      id,
      sessionNo,
      own,
    }));
  return filled(classes)
    .filter(({ sessionOnly }) => !sessionOnly)
    .flatMap(lessonsOf)
    .flatMap(({ id: classId, sessionNo, own }) =>
      audioSets(tables, own, classId, sessionNo, { includeDrafts: true }).map((set) => {
        // Exercises and the remaining set have no series, so they are measured against themselves
        // and count as complete.
        const expectedCount = series.find(({ key }) => key === set.key)?.tracks.length ?? set.rows.length;
        const complete = !set.key.startsWith('movers-source-') && set.rows.length === expectedCount;
        // Searched among the lesson's own materials, because a transcript is not a row of the set.
        // A draft track with a draft transcript thus counts as two drafts.
        const transcriptRows = own.filter(({ id }) =>
          set.rows.some((row) => row.transcriptGuide?.materialId === id),
        );
        const draftCount = [...set.rows, ...transcriptRows].filter(isDraft).length;
        return { ...set, classId, sessionNo, expectedCount, complete, transcriptRows, draftCount };
      }),
    );
}
