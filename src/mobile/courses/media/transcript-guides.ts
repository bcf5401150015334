import { onlyOne } from '../../../common/lists';
import type { TranscriptGuide } from '../tables';
import { type CourseItem, type CourseMaterial, copyOf, fits, isReviewed, type SessionNumber } from './items';

export interface ClassTranscriptGuide extends TranscriptGuide {
  /** The class material that holds the text. */
  readonly materialId: string;
}

export const copyTranscriptGuide: (guide: TranscriptGuide) => TranscriptGuide = copyOf;

export function isJSONTranscriptGuide(guide: Pick<TranscriptGuide, 'format'> | null | undefined): boolean {
  return guide?.format === 'reviewed-json-dialogue' || guide?.format === 'reviewed-json-passage';
}

/** The guide of a recording in the catalogue, provided that its text is there too. */
export function audioTranscriptGuide(
  guides: readonly TranscriptGuide[],
  asset: CourseItem,
  items: readonly CourseItem[],
  programId: string,
  sessionNo: SessionNumber,
): TranscriptGuide | null {
  const guide = guides.find(
    (row) =>
      row.audioId === asset.id &&
      row.programId === programId &&
      row.sessionNo === Number(sessionNo) &&
      row.audioBytes === asset.bytes &&
      fits(asset.name, row.audioName) &&
      fits(asset.sha256, row.audioSHA),
  );
  if (!guide) return null;
  const hasCompanion = items.some(
    (item) =>
      isReviewed(item, { id: guide.documentId, sha256: guide.documentSHA }) &&
      item.bytes === guide.documentBytes &&
      fits(item.name, guide.documentName),
  );
  return hasCompanion ? copyTranscriptGuide(guide) : null;
}

/** The guide of a class's recording, provided that the class has its text exactly once. */
export function classAudioTranscriptGuide(
  guides: readonly TranscriptGuide[],
  asset: CourseMaterial,
  materials: readonly CourseMaterial[],
): ClassTranscriptGuide | null {
  const guide = guides.find(
    (row) =>
      isOfSession(asset, row) &&
      row.audioId === asset.sourceId &&
      row.audioBytes === asset.fileSize &&
      row.audioName === asset.fileName &&
      fits(asset.sha256, row.audioSHA),
  );
  if (!guide) return null;
  // A class cannot store JSON, so it keeps the same bytes as a text file.
  const names = [guide.documentName];
  if (isJSONTranscriptGuide(guide)) names.push(guide.documentName.replace(/\.json$/, '.txt'));
  const companion = onlyOne(
    materials.filter(
      (row) =>
        row.id !== asset.id &&
        row.classId === asset.classId &&
        isOfSession(row, guide) &&
        row.sourceId === guide.documentId &&
        row.fileSize === guide.documentBytes &&
        fits(row.sha256, guide.documentSHA) &&
        names.includes(row.fileName ?? ''),
    ),
  );
  return companion?.id ? { ...copyTranscriptGuide(guide), materialId: companion.id } : null;
}

function isOfSession(material: CourseMaterial, guide: TranscriptGuide): boolean {
  return material.programId === guide.programId && Number(material.sessionNo) === guide.sessionNo;
}

/** The line under a transcript that says where its words come from. */
export function transcriptSourceLabel(guide: TranscriptGuide): string {
  if (guide.format === 'reviewed-json-passage') {
    return `${guide.attribution} · Lời đối chiếu nguồn, ${guide.sourceSection}`;
  }
  const pages = guide.documentPages?.join(', ') || guide.documentPage;
  const origin =
    guide.transcriptKind === 'introduction'
      ? 'Lời từ âm thanh; tên Test đối chiếu tài liệu'
      : 'Lời từ tài liệu gốc';
  return `${guide.attribution} · ${origin}, trang ${pages}`;
}
