/** A page names a material by its id alone. What is opened is the row that the actor's own lists hold at this moment. */
import { fields } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { DataOperations, ListedMaterial, OpenedMaterial } from '../contract';
import type { Reading } from './actor';
import { allAdminMaterials } from './catalogue';
import { checkRows, classOptions } from './class-lists';
import { readableClasses } from './classes';
import type { Ground } from './ground';
import { materialIdentity } from './identity';
import { MATERIAL_STATE_MESSAGE } from './policy';

/**
 * `length` counts UTF-16 units and the test is strict: an id of 2048 units passes, one of 2049 is
 * refused before any list is asked for.
 */
const longestId = 2048;

/**
 * The steps run in a fixed order: the id is checked, `listed` gathers the actor's rows,
 * `onlyMatch` brings them down to one, and `checkState` must let that row pass before the cloud
 * opens it. The cloud is handed the listed row, not the request, so a page cannot bring a state of
 * its own.
 */
export function materialOpening(ground: Ground) {
  const { cloud, cloudHas, begin } = ground;

  async function listed(reading: Reading, classId: string): Promise<readonly ListedMaterial[]> {
    // Only an admin who names no class takes the whole catalogue. With a class id, an admin goes
    // through `readableClasses` like everybody else.
    if (reading.actor?.role === 'admin' && !classId) return reading.guardActor(allAdminMaterials(ground, {}));
    const answers: ListedMaterial[][] = [];
    for (const ofClass of await readableClasses(ground, reading, classId)) {
      const rows = await reading.list(cloud.listMaterials(classOptions(reading, 'listMaterials', ofClass)));
      checkRows(reading, 'listMaterials', ofClass, rows);
      answers.push(rows);
    }
    // Repeats stay in: an id listed by two classes comes out twice, and `onlyMatch` decides what
    // that means.
    return answers.flat();
  }

  return {
    async openMaterial(request) {
      const reading = begin('openMaterial');
      reading.needActor();
      const id = text(request?.id);
      if (!id.trim() || id.length > longestId)
        reading.refuse('quilo/bad-argument', 'Không xác định được học liệu cần mở.');
      if (!cloudHas('listMaterials') || !cloudHas('openMaterial')) {
        reading.refuse('quilo/provider-contract', 'Production OEAuth thiếu danh sách hoặc cổng mở học liệu.');
      }
      const rows = await listed(reading, trimmed(request.classId));
      reading.assertActor();
      const row = onlyMatch(
        reading,
        rows.filter((one) => materialIdentity(one) === id),
      );
      checkState(reading, row);
      return answerOf(reading, await reading.guardActor(cloud.openMaterial(row, reading.isCurrent)), id, row);
    },
  } satisfies Partial<DataOperations>;
}

/** A programme's material is listed once for each class of the programme, and is the same one. */
function onlyMatch(reading: Reading, matches: readonly ListedMaterial[]): ListedMaterial {
  const [first] = matches;
  if (!first)
    return reading.refuse('quilo/material-not-found', 'Học liệu không còn trong phạm vi tài khoản.');
  // Rows are one material only if none has a class id and all carry the same non-empty
  // `programId`. Two rows with 'P1' give the first; two with an empty one are ambiguous.
  const isOfProgram = ({ classId, programId }: ListedMaterial) =>
    !trimmed(classId) && Boolean(programId) && programId === first.programId;
  if (matches.length === 1 || matches.every(isOfProgram)) return first;
  return reading.refuse(
    'quilo/ambiguous-material',
    'Mã học liệu khớp nhiều lớp. Hãy mở lại danh sách lớp rồi thử lại.',
  );
}

function checkState(reading: Reading, material: ListedMaterial): void {
  const row = fields(material);
  const status = text(row.status).toLowerCase();
  // The flags count only when exactly `true`, the times whenever they are truthy: `archivedAt: 1`
  // withdraws a row even if its status is 'published'.
  const isWithdrawn =
    [row.revoked, row.archived, row.deleted].includes(true) || row.revokedAt || row.archivedAt;
  if (isWithdrawn || status === 'revoked' || status === 'archived')
    reading.refuse('quilo/material-revoked', 'Học liệu đã bị thu hồi hoặc lưu trữ.');
  // A status, where there is one, decides alone: 'draft' with `published: true` is refused. The
  // two flags are read only when the status is empty.
  const isPublished = status ? status === 'published' : row.published === true || row.isPublished === true;
  if (!isPublished) reading.refuse('quilo/material-not-published', MATERIAL_STATE_MESSAGE);
  if (row.opaque === true && row.released === false)
    reading.refuse('quilo/material-not-released', 'Học liệu chưa được mở cho lớp này.');
}

function answerOf(reading: Reading, opened: OpenedMaterial, id: string, row: ListedMaterial): OpenedMaterial {
  if (!opened || fields(opened).stale)
    reading.refuse('quilo/stale-actor', 'Phiên hoặc phạm vi học liệu đã thay đổi.');
  // A file answer passes through untouched, while a url answer is rebuilt as 'external' with the
  // id that was asked for. Either mode without an `href` falls through to the last refusal.
  if (opened.mode === 'file' && opened.href) return opened;
  if (opened.mode === 'url' && opened.href) {
    return {
      mode: 'external',
      id,
      url: opened.href,
      title: opened.title || text(row.title),
      ephemeral: false,
    };
  }
  return reading.refuse('quilo/provider-contract', 'OEAuth trả về dạng học liệu không được hỗ trợ.');
}
