/*
 * Turns file names and ids into the kind and title shown to learners. `documentLabel` tries the
 * most specific rule first: a fixed label by id, then an excerpt of the phonics book, then a
 * Movers workbook, and last a label read from the cleaned name, which always gives an answer.
 * `friendlyTitle` does the like for sets and tracks, starting from the transcript guides.
 */
import { entryOf } from '../../../common/record';
import type { TranscriptGuide } from '../tables';
import { clean, stem } from './items';

export interface DocumentLabel {
  readonly kind: string;
  readonly title: string;
  /** The page numbers that are printed on an excerpt's first and last page. */
  readonly printedStart?: number;
  readonly printedEnd?: number;
}

export const vocabularyWorksheetId = 'url_d23f591ce0dd4f99fb66f3da';
export const phonicsBookId = 'url_9b7224816a677040b80bc7fb';

/**
 * Keyed by id, so these labels hold whatever the file is called.
 */
const fixedLabels: Readonly<Record<string, DocumentLabel>> = {
  [vocabularyWorksheetId]: { kind: 'Bài tập', title: 'Đồ vật thường ngày · Phiếu luyện từ' },
  [phonicsBookId]: { kind: 'Sách học', title: 'Oxford Phonics World 1 · Sách đầy đủ' },
};

/**
 * The keys are names after `clean` and without extension: underscores have become spaces, but
 * hyphens stay.
 */
const fixedTitles: Readonly<Record<string, string>> = {
  'Classroom Objects coloring mini cards': 'Đồ dùng lớp học · Phiếu tô màu',
  'My-Printable-Alphabet-Book-ABC': 'Sổ chữ cái ABC · Bản in',
};

const seriesTitles: Readonly<Record<string, string>> = {
  'Everyday objects': 'Đồ vật thường ngày',
  Furniture: 'Đồ nội thất',
  'Daily routines': 'Sinh hoạt hằng ngày',
  'Holiday activities': 'Hoạt động kỳ nghỉ',
};

/** The kind and the title under which a course file is listed. */
export function documentLabel(name = '', id = ''): DocumentLabel {
  const fixed = entryOf(fixedLabels, id);
  // A copy, so that a caller who changes the label does not change the table.
  if (fixed) return { ...fixed };
  return excerptLabel(name, id) ?? workbookLabel(name) ?? plainLabel(name);
}

/** Null for a file that is no excerpt of the phonics book. */
export function excerptLabel(name = '', id = ''): DocumentLabel | null {
  // A name that does not match gives an empty list, which leaves `topic` undefined and leads to
  // null below.
  const [, topic, first, last] = /^Oxford-Phonics-World-1_(.+)_pages-(\d+)-(\d+)\.pdf$/.exec(name) ?? [];
  // The name is not enough: the id must also mark the file as a lesson excerpt.
  if (!topic || !id.startsWith('lesson-excerpt-')) return null;
  return {
    kind: 'Bài học',
    title: `Phonics · ${phonicsTopic(topic)} · Trang ${first}–${last}`,
    printedStart: Number(first),
    printedEnd: Number(last),
  };
}

function phonicsTopic(topic: string): string {
  // `Letters-K-L-and-Story` gives K, L and the story part, hence `Chữ K, L và truyện`. A single
  // letter leaves the second part out.
  const [, letter, second, story] = /^Letters?-([A-Z])(?:-([A-Z]))?(-and-Story)?$/.exec(topic) ?? [];
  if (letter) return `Chữ ${letter}${second ? `, ${second}` : ''}${story ? ' và truyện' : ''}`;
  // `Review-2` becomes `Ôn tập 2`; a topic of another form stays as it is.
  return topic.replace(/^Review-([1-4])$/, 'Ôn tập $1');
}

function workbookLabel(name: string): DocumentLabel | null {
  // Ignores case, so `tests movers 5 KEY.pdf` is the key of book 5.
  const [, book, part] = /^Tests Movers (\d+) (book|key)\.pdf$/i.exec(name) ?? [];
  if (!part) return null;
  const kind = part.toLowerCase() === 'key' ? 'Đáp án' : 'Sách bài tập';
  return { kind, title: `Movers ${book} · ${kind}` };
}

function plainLabel(name: string): DocumentLabel {
  // The digest is cut together with the extension: `Animals_worksheet__0123456789ab.pdf` becomes
  // `Animals worksheet`. A name without a dot keeps both.
  const title = clean(name).replace(/( [a-f0-9]{12,})?\.[^.]*$/i, '');
  const unit = title.replace(/^PreA1-Unit(\d+) Lesson(\d+)-(\d+)$/i, 'Unit $1 · Lesson $2–$3');
  // `kindOf` needs the raw name as well, because the title has lost its extension.
  return { kind: kindOf(title, name), title: entryOf(fixedTitles, title) ?? unit };
}

function kindOf(title: string, name: string): string {
  // The order decides: `Exercise answers.pptx` fits all three tests and must come out as answers,
  // not as slides or an exercise.
  if (/\banswers?\b|đáp án/i.test(title)) return 'Đáp án';
  if (/\.(pptx?|odp)$/i.test(name)) return 'Bài giảng';
  return /\b(exercises?|worksheets?|coloring)\b|bài tập/i.test(title) ? 'Bài tập' : 'Tài liệu';
}

/** The title of a set or a track as a learner would say it. */
export function friendlyTitle(guides: readonly TranscriptGuide[], title: string): string {
  // Every book has a Track02: the name alone tells no Test.
  const guide = guides.find(
    (row) => row.format !== 'reviewed-json-dialogue' && stem(row.audioName) === title,
  );
  // Falls back step by step: the guide's title, the series table, the shopping rule, and at last
  // the title as given.
  return (
    guide?.title ?? entryOf(seriesTitles, title) ?? (/shopping-prices/i.test(title) ? 'Nghe giá tiền' : title)
  );
}
