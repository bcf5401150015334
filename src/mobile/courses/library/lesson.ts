/** A listing sorted into what a teacher looks for: what to hear, what to see, and where to begin. */

import { onlyOne } from '../../../common/lists';
import type { LibraryItem, Listing } from '../../../provider/shared-demo/protocol';
import { media } from '../connection';
import type { CourseAudioSet, Track } from '../media';
import { isImage, isVerified } from '../media/items';
import type { StudyGuide } from '../tables';

export type AudioTrack = Track<LibraryItem>;

export interface AudioSet extends CourseAudioSet<LibraryItem> {
  /** The workbook and the key of its book. */
  readonly documents: readonly LibraryItem[];
}

export interface Lesson {
  readonly programId: string;
  /** 0 for a search through the course, and for the course's own documents. */
  readonly sessionNo: number;
  readonly items: readonly LibraryItem[];
  /** A worksheet that opens puts its checked tracks in. */
  audioSets: readonly AudioSet[];
  readonly images: readonly LibraryItem[];
  readonly documents: readonly LibraryItem[];
  readonly guide: StudyGuide | null;
  readonly lacksPhonicsAudio: boolean;
}

const largestImage = 20 * 1024 * 1024;

export const isPdf = ({ name }: LibraryItem): boolean => /\.pdf$/i.test(name);

export function isViewableImage(item: LibraryItem): boolean {
  return isVerified(item) && isImage(item) && item.bytes <= largestImage;
}

export function isAnswerKey({ name, id }: LibraryItem): boolean {
  return media().documentLabel(name, id).kind === 'Đáp án';
}

export function itemOf({ items }: Pick<Lesson, 'items'>, id: string): LibraryItem | undefined {
  return items.find((item) => item.id === id);
}

/** The PDF that shows a slide deck. */
export function previewOf(lesson: Lesson, { id }: LibraryItem): LibraryItem | undefined {
  const preview = itemOf(lesson, `preview-${id}`);
  return preview && isVerified(preview) && isPdf(preview) ? preview : undefined;
}

export function lessonOf({ programId = '', items = [] }: Listing, sessionNo: number): Lesson {
  const rules = media();
  const learning = items.filter((item) => !rules.gameFragment(item));
  const { sets, documents } = rules.group(learning, sessionNo, programId);
  const listed = rules
    .sessionDocuments(documents, sessionNo)
    .filter(({ name }) => !/\.(html?|json)$/i.test(name))
    .filter(({ id }) => !items.some((source) => id === `preview-${source.id}`));
  const audioSets = sets.map((set) => ({ ...set, documents: booksOf(set, sets, listed) }));
  const rest = listed.filter((item) => !audioSets.some((set) => set.documents.includes(item)));
  return {
    programId,
    sessionNo,
    items,
    audioSets,
    images: rest.filter(isViewableImage),
    documents: rest.filter((item) => !isViewableImage(item)),
    guide: rules.studySteps(items, programId, sessionNo),
    lacksPhonicsAudio: rules.missingPhonicsAudio(items, sessionNo),
  };
}

/** A book stands once: under the session's own Test where there is one. */
function booksOf(set: CourseAudioSet, sets: readonly CourseAudioSet[], documents: readonly LibraryItem[]) {
  const ofBook = sets.filter(({ book }) => book && book === set.book);
  if (set !== (ofBook.find(({ reference }) => !reference) ?? ofBook[0])) return [];
  const names = new RegExp(`^Tests Movers ${set.book} (book|key)\\.pdf$`, 'i');
  return documents.filter(({ name }) => names.test(name));
}

export function testSetOf({ audioSets }: Lesson): AudioSet | undefined {
  return audioSets.find(({ test }) => test);
}

/** What "Bắt đầu" opens. Never an answer key: the screen may face the class. */
export function firstPreview(lesson: Lesson): LibraryItem | undefined {
  const own = testSetOf(lesson)?.documents ?? [];
  const first = (own.length > 0 ? own : lesson.documents).find(
    (item) => !isAnswerKey(item) && isVerified(item) && (isPdf(item) || previewOf(lesson, item)),
  );
  return first && (previewOf(lesson, first) ?? first);
}

/** The assessment sheet that the session's guide names, if the catalogue and the fetched file agree with it. */
export function reviewedSupportDocument({ guide, items, sessionNo }: Lesson, id: string, digest?: string) {
  const sheet = onlyOne((guide?.supportingDocuments ?? []).filter((one) => one.id === id));
  const item = onlyOne(
    items.filter((one) => one.id === id && isVerified(one) && one.sessionNos.includes(sessionNo)),
  );
  const agrees = [item?.sha256, digest].every((stated) => !stated || stated === sheet?.sha256);
  return item && agrees ? sheet : undefined;
}
