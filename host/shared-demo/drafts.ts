/** From the library to a class: as drafts first, which staff then publish. */
import { titleOf } from '../../demo/courses/class-materials';
import { courses } from '../../demo/courses/courses';
import { materialKindIds } from '../../src/common/centre/material-kinds';
import { text } from '../../src/common/text';
import { isArchived } from '../../src/provider/local/materials/materials';
import type { CourseSessionName } from '../../src/provider/shared-demo/protocol';
import type { MaterialKind } from '../../src/records';
import { buildCreateData } from '../../src/rules/materials/record';
import { malformed } from '../backend/refusal';
import type { Turn } from './centre';
import { type Asset, assetNamed, assetsOf, courseNamed, receivingClass } from './courses';
import { boundedText, type Endpoint, filledText, idList, oneOf, sessionNumber } from './input';
import { perform } from './operations';

const kinds = materialKindIds.filter((kind) => kind !== 'progressReport');
const largestSet = 200;
const setChanged = 'Bộ nghe đã thay đổi. Mở lại danh sách để kiểm tra.';

interface Lesson extends CourseSessionName {
  readonly classId: string;
}

function materialsOf({ core }: Turn, { classId, sessionNo }: Lesson) {
  return core
    .scope('materials', { classId })
    .filter((row) => Number(row.sessionNo) === sessionNo && !isArchived(row));
}

/** The files that hold the words of these recordings. A phone names only the recordings. */
function transcriptsOf({ programId, sessionNo }: Lesson, audioIds: readonly unknown[]): string[] {
  const guides = courses().mediaTables.passageTranscripts.filter(
    (guide) =>
      guide.programId === programId && guide.sessionNo === sessionNo && audioIds.includes(guide.audioId),
  );
  return [...new Set(guides.map(({ documentId }) => documentId))];
}

/** A class has a file once in a lesson: with two copies no player could tell which is meant. */
async function draft(
  turn: Turn,
  lesson: Lesson,
  { item, mime, read }: Asset,
  words: { readonly kind: MaterialKind; readonly title: string; readonly description: string },
): Promise<unknown> {
  const held = materialsOf(turn, lesson).find(
    (row) => row.sourceId === item.id && row.sha256 === item.sha256,
  );
  if (held) return held;
  const { core, user } = turn;
  const record = {
    ...buildCreateData({ ...lesson, ...words }, user.uid),
    // The course's own id as it is: a form's rule would shorten it, and no guide or plan would know the file again.
    sourceId: item.id,
    cloudStored: true,
  };
  // A class cannot store JSON, so it keeps the same bytes as a text file.
  const file = new File([await read()], item.name.replace(/\.json$/, '.txt'), { type: mime });
  return perform(core, 'saveMaterial', record, file);
}

export const draftFromLibrary: Endpoint = async (turn, input) => {
  const course = courseNamed(turn, input.programId);
  const { programId } = course;
  const sessionNo = sessionNumber(input.sessionNo);
  const lesson = { programId, sessionNo, classId: receivingClass(turn, course, input.classId) };
  const words = {
    kind: oneOf(input.kind, kinds, 'Loại học liệu không hợp lệ.'),
    title: filledText(input.title, 180, 'Nhập tên học liệu, tối đa 180 ký tự.'),
    // An activity's instruction may be longer than a material's description, which is cut to fit.
    description: boundedText(input.description, 3000, 'Hướng dẫn quá dài.'),
  };
  const assets = assetsOf(turn, course);
  if (input.assetIds === undefined)
    return draft(turn, lesson, assetNamed(assets, input.assetId, sessionNo), words);

  const tracks = idList(input.assetIds, largestSet, setChanged);
  if (tracks.length === 0) throw malformed(setChanged);
  const drafts: unknown[] = [];
  for (const id of new Set([...tracks, ...transcriptsOf(lesson, tracks)])) {
    const asset = assetNamed(assets, id, sessionNo);
    const title = titleOf({ ...asset.item, programId }, sessionNo);
    const asText = !tracks.includes(id) && { kind: 'worksheet' as const, description: '' };
    drafts.push(await draft(turn, lesson, asset, { ...words, title, ...asText }));
  }
  return drafts;
};

export const publishSet: Endpoint = async (turn, input) => {
  const course = courseNamed(turn, input.programId);
  const classId = receivingClass(turn, course, input.classId);
  const lesson = { programId: course.programId, sessionNo: sessionNumber(input.sessionNo), classId };
  const ids = idList(input.ids, largestSet, setChanged);
  const materials = materialsOf(turn, lesson);
  const tracks = materials.filter(({ id }) => ids.includes(id));
  if (ids.length === 0 || tracks.length !== ids.length) throw malformed(setChanged);

  const transcripts = transcriptsOf(
    lesson,
    tracks.map(({ sourceId }) => sourceId),
  );
  const set = materials.filter((row) => tracks.includes(row) || transcripts.includes(text(row.sourceId)));
  for (const { id, status } of set) {
    if (status !== 'published') await perform(turn.core, 'publishMaterial', id, true);
  }
  return set.map(({ id }) => id);
};
