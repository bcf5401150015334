/*
 * Decides which reviewed study aid may accompany a document, class material or session. Guides are
 * looked up by the SHA-256 digest of the file and then checked against the session's reviewed
 * sources; workbook pages and worksheet words are bound to a digest in the same way. Anything
 * ambiguous or altered yields null instead of a best guess. The functions keep no state: the
 * tables are passed in, and guides, references and page lists are copied before they are returned.
 */
import { isClassKind } from '../../../common/centre/material-kinds';
import { onlyOne } from '../../../common/lists';
import { entryOf } from '../../../common/record';
import type { Digest, MediaTables, StudyGuide, StudySource } from '../tables';
import type { CourseAudioSet, Track } from './audio-sets';
import {
  type CourseItem,
  type CourseMaterial,
  type CourseSession,
  copyOf,
  fits,
  gameFragment,
  isAudio,
  isInSession,
  isReviewed,
  mappingKey,
  type SessionNumber,
} from './items';
import { excerptLabel } from './labels';

export type StudyTables = Pick<MediaTables, 'studyGuides' | 'reviewedStudySources'>;

/** The guide of the PDF with exactly these bytes, as the caller's own copy. */
export function documentGuide(tables: StudyTables, sha256: Digest): StudyGuide | null {
  // The comparison is exact, so a digest in upper case finds nothing.
  const guide = tables.studyGuides.find(({ expectedSHA }) => expectedSHA === sha256);
  return guide ? copyOf(guide) : null;
}

/**
 * A matching digest is not enough: the guide must also name the source's own document, otherwise
 * the two tables disagree and the guide is withheld.
 */
function guideOf(tables: StudyTables, source: StudySource): StudyGuide | null {
  const guide = documentGuide(tables, source.sha256);
  return guide?.documentId === source.assetId ? guide : null;
}

/**
 * The filter looks at the session number alone, so the programme has to be ruled out first;
 * otherwise session 4 of any other programme would receive the sources of P01.
 */
function sourcesOf(tables: StudyTables, programId: unknown, sessionNo: SessionNumber): StudySource[] {
  if (programId !== 'P01') return [];
  return tables.reviewedStudySources.filter((source) => source.sessionNo === Number(sessionNo));
}

/** The one guide of a session in the catalogue. With a digest: only if the downloaded file is the reviewed one. */
export function studySteps(
  tables: StudyTables,
  items: readonly CourseItem[],
  programId: string,
  sessionNo: SessionNumber,
  sha256?: Digest,
): StudyGuide | null {
  // Uniqueness is required twice: one catalogue row for each source, then one guide for the
  // session. Two listed documents with a guide each give null, unless the downloaded digest
  // excludes one of them.
  const guides = sourcesOf(tables, programId, sessionNo).flatMap((source) => {
    const item = onlyOne(
      items.filter((row) => row.id === source.assetId && isInSession(row, source.sessionNo)),
    );
    // Both digests must fit the source: the one in the catalogue and the one of the download. A
    // digest that is absent does not count against it.
    const isBound = item && fits(item.sha256, source.sha256) && fits(sha256, source.sha256);
    // A failed binding or a missing guide becomes an empty array, which flatMap drops, so the
    // count below covers real guides only.
    return (isBound && guideOf(tables, source)) || [];
  });
  return onlyOne(guides) ?? null;
}

/** The guide of a class material that learners may open. */
export function materialStudyGuide(
  tables: StudyTables,
  material: CourseMaterial | null | undefined,
  sessionNo: SessionNumber,
): StudyGuide | null {
  // A session number that cannot be read becomes NaN, which equals nothing, so two unreadable
  // numbers do not match each other.
  if (!material || Number(material.sessionNo) !== Number(sessionNo) || !isLearnersPdf(material)) return null;
  const source = onlyOne(
    sourcesOf(tables, material.programId, sessionNo).filter(({ assetId }) => assetId === material.sourceId),
  );
  // The material's own digest takes precedence; the note is consulted only without one. The
  // lookahead refuses a longer hexadecimal run, whose first 64 digits would otherwise pass as a
  // digest.
  const recorded =
    material.sha256 || /SHA-256 ([0-9a-f]{64})(?![0-9a-f])/.exec(material.sourceNote ?? '')?.[1];
  return source && recorded === source.sha256 ? guideOf(tables, source) : null;
}

/**
 * Every condition must hold, and a missing field counts as a refusal. The file must be stored and
 * have a path, since a bare link offers no bytes that the digest could stand for.
 */
function isLearnersPdf(material: CourseMaterial): boolean {
  return (
    !material.archived &&
    material.status === 'published' &&
    material.published === true &&
    material.visibility === 'enrolled' &&
    Boolean(material.cloudStored && material.storagePath) &&
    material.sourceType !== 'url' &&
    material.contentType === 'application/pdf' &&
    isClassKind(material.kind)
  );
}

/** Whether the session has phonics pages but nothing to listen to. */
export function missingPhonicsAudio(items: readonly CourseItem[], sessionNo: SessionNumber): boolean {
  // Written as a negated comparison so that NaN is turned away along with zero and negative
  // numbers.
  if (!(Number(sessionNo) > 0)) return false;
  const own = items.filter((item) => isInSession(item, Number(sessionNo)));
  // Pages are recognised by having an excerpt label. Sounds that belong to a game are left out, so
  // a session with nothing else to play still counts as missing its audio.
  return (
    own.some(({ name, id }) => excerptLabel(name, id)) &&
    !own.some((item) => isAudio(item) && !gameFragment(item))
  );
}

/**
 * The session and page to open, with the wording to show for them.
 */
export interface PracticeReference {
  readonly sessionNo: number;
  readonly page: number;
  readonly title: string;
  readonly description: string;
  readonly label: string;
}

/**
 * For you/we, session 62 and page 14, the label reads "Mở phần you/we · Buổi 62".
 */
const sightWords = (words: string, sessionNo: number, page: number): PracticeReference => ({
  sessionNo,
  page,
  title: `Thực hành đọc và viết ${words}`,
  description: `Cùng con đọc và tìm ${words} trong bài trước; dùng giấy khi muốn luyện viết. Chương trình không gắn phiếu riêng cho buổi này.`,
  label: `Mở phần ${words} · Buổi ${sessionNo}`,
});

/** By session, with the row of the curriculum sheet for which the reference was reviewed. */
const practiceReferences: Readonly<Record<string, { row: number; reference: PracticeReference }>> = {
  63: { row: 70, reference: sightWords('you/we', 62, 14) },
  66: { row: 73, reference: sightWords('go/do/some', 65, 14) },
  69: {
    row: 76,
    reference: {
      sessionNo: 68,
      page: 3,
      title: 'Phần sight words còn thiếu nguồn',
      description:
        'Video và âm mẫu sight words của bài trước chưa có. Buổi này không có phiếu riêng; cùng giáo viên xem phần đọc câu và luyện chữ hiện có ở Buổi 68.',
      label: 'Mở phần luyện chữ · Buổi 68',
    },
  },
};

/** The page of the session before that a practice session goes back to. */
export function practiceReference(
  programId: string,
  session: CourseSession | null | undefined,
): PracticeReference | null {
  // For any other programme this is false, and for a session without an entry it holds nothing;
  // both end in null below.
  const reviewed = programId === 'P01' && entryOf(practiceReferences, session?.no);
  const row = onlyOne(session?.sourceRows ?? []);
  // The sheet must still have a single row for the session, at the recorded position and with the
  // exact wording. If a row is inserted above it or the text is edited, the reference disappears
  // until the table is brought up to date.
  const isUnchanged =
    reviewed &&
    row?.row === reviewed.row &&
    row.content?.C === 'Practice' &&
    row.content.D === 'Thực hành đọc và viết các Sightwords bài trước';
  return isUnchanged ? { ...reviewed.reference } : null;
}

/** Where a workbook opens for the session's Test, and the page of each of its tracks. */
export function lessonDocument(
  tables: Pick<MediaTables, 'moversBookPages'>,
  item: CourseItem,
  programId: string,
  sessionNo: SessionNumber,
  sha256: Digest,
  saved?: { readonly sha256: string; readonly page: number } | null,
): { test: number; page: number; audioPages: number[] } | null {
  // Number brings the session into the form of the key, so both 22 and "22" give "P06:22".
  const book = entryOf(tables.moversBookPages, `${programId}:${Number(sessionNo)}`);
  if (!book || book.id !== item.id || book.sha256 !== sha256) return null;
  // A saved page counts only for the same bytes, because another edition may be paged differently.
  // Both ends are included: for a Test on pages 23 to 41, page 41 is resumed and page 42 reopens
  // at 23.
  const resumes =
    saved?.sha256 === sha256 &&
    Number.isInteger(saved.page) &&
    saved.page >= book.start &&
    saved.page <= book.end;
  return { test: book.test, page: resumes ? saved.page : book.start, audioPages: [...book.audioPages] };
}

/** The words that go with the vocabulary worksheet: all of them, or none. */
export function worksheetAudio<Item extends CourseItem>(
  { vocabularyWorksheet: sheet }: Pick<MediaTables, 'vocabularyWorksheet'>,
  item: CourseItem,
  programId: string,
  sessionNo: SessionNumber,
  sha256: Digest,
  sets: readonly CourseAudioSet<Item>[],
): { setId: string; tracks: Track<Item>[]; label: string; guidance: string } | null {
  // The mapping key of an item that belongs to session 10 and cell G17 alone. The worksheet and
  // each word must have it, so a file that is also used elsewhere does not qualify.
  const activity = '[10]|["G17"]';
  const isSheet =
    item.id === sheet.documentId && sha256 === sheet.documentSHA && mappingKey(item) === activity;
  if (!isSheet || programId !== sheet.programId || Number(sessionNo) !== sheet.sessionNo) return null;
  const count = sheet.tracks.length;
  // The count is compared here so that a set with extra words is refused, even if it contains all
  // the right ones.
  const set = sets.find((row) => !row.reference && row.title === sheet.title && row.tracks.length === count);
  // Words that are not on the sheet drop out here. The others keep the order of the set and take
  // the digest expected of them from the sheet.
  const tracks = (set?.tracks ?? []).flatMap((track) => {
    const word = sheet.tracks.find((row) => isReviewed(track.asset, row));
    return word && mappingKey(track.asset) === activity ? [{ ...track, expectedSHA: word.sha256 }] : [];
  });
  // Counting distinct ids catches both gaps and repeats: for a sheet of two words, "key" listed
  // twice leaves one id, and the whole set is refused.
  if (!set || new Set(tracks.map(({ asset }) => asset.id)).size !== count) return null;
  return {
    setId: set.id,
    tracks,
    label: '▶ Nghe bộ từ',
    guidance:
      'Nghe và đọc theo từng từ, rồi làm phiếu bên dưới. Tạm dừng khi cần; tải phiếu nếu muốn viết trên giấy.',
  };
}
