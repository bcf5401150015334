/** Materials for those who may not read their records: learners get neither ids nor paths, teachers no other class's. */
import { createHash } from 'node:crypto';
import { fields } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { vietnamTime } from '../../../src/common/vietnam-time';
import type { ServedFile, ServedMaterial } from '../../../src/provider/contract';
import type { StoredRow } from '../../../src/provider/local/core/collections';
import { sessionsOf } from '../../../src/rules/coverage';
import { ENROLLED_LIST_KINDS } from '../../../src/rules/materials/learner-rows';
import { materialReleased } from '../../../src/rules/schedule';
import { malformed } from '../refusal';
import { publishedAssignment } from './coursework';
import { byId, type Callables, everybody, pageAfter, refused, staff } from './ground/callable';
import { denied, type Work } from './ground/work';

type Material = StoredRow<'materials'>;

/**
 * Shared by the teacher's and the learner's list.
 */
const PAGE = 50;

/**
 * The keys are the reasons that `locks` returns. They also go out in the refusal's details, so a
 * client can act on them without reading the text.
 */
const notYet = {
  'no-session': 'Tài liệu chưa gắn buổi học.',
  'not-scheduled': 'Buổi chưa có lịch hợp lệ.',
  'not-ended': 'Tài liệu mở sau khi buổi kết thúc.',
} as const;

export const materials: Callables<'gvProgramMaterials' | 'learnerMaterialList' | 'learnerMaterialLink'> = {
  gvProgramMaterials: {
    roles: staff,
    answer(input, work) {
      const { id: classId, programId = '' } = work.heldClass(input.classId);
      // Sheets that carry a class id are left out, even those of the teacher's own class; only the
      // programme's common ones remain.
      const own = work.rows('materials', (row) => row.programId === programId && !row.classId);
      // Only `after` is taken from the cursor. Class and programme come from `heldClass` again, so
      // an altered cursor cannot lead to another programme.
      const { rows, next } = pageAfter(own, byId, fields(input.cursor).after, PAGE);
      return { rows, truncated: next !== null, cursor: next ? { classId, programId, after: next } : null };
    },
  },

  learnerMaterialList: {
    roles: everybody,
    answer(input, work) {
      const { id: classId } = work.heldClass(input.classId);
      // Paging goes by `refOf`, so the cursor a learner gets back is a reference too and shows no
      // record id.
      const { rows, next } = pageAfter(sharedWith(work, classId), refOf, input.cursor, PAGE);
      // Made once for the page: the sessions are read a single time and then serve all its rows.
      const lockOf = locks(work, classId);
      return { ok: true, classId, rows: rows.map((row) => served(row, lockOf(row))), cursor: next };
    },
  },

  learnerMaterialLink: {
    roles: everybody,
    answer({ classId: asked, ref, assignmentId }, work) {
      const { id: classId } = work.heldClass(asked);
      const shared = sharedWith(work, classId);
      // An assignment id takes precedence over `ref` and skips `locks`.
      if (assignmentId) {
        const assignment = publishedAssignment(work, classId, assignmentId);
        if (!assignment) throw denied('Bài chưa phát hành hoặc không còn.');
        // Publishing the assignment releases its sheet: the work may be due before that sheet's session.
        return opened(
          work,
          shared.find(({ id }) => id === assignment.materialId),
        );
      }
      // A reference cannot be turned back into an id, so it is computed anew for each shared
      // material and compared.
      const material = shared.find((row) => refOf(row) === ref);
      if (!material) throw malformed('Mã học liệu không còn hợp lệ. Tải lại danh sách.');
      const reason = locks(work, classId)(material);
      if (reason) throw refused(notYet[reason], { reason });
      return opened(work, material);
    },
  },
};

/**
 * The list and both ways of opening start from this selection, so a material that is unpublished,
 * archived or of another kind can be neither seen nor opened.
 */
function sharedWith(work: Work, classId: string): Material[] {
  return work
    .rows('materials', (row) => row.classId === classId && row.status === 'published')
    .filter(({ visibility, archived }) => visibility === 'enrolled' && !archived)
    .filter(({ kind }) => kind && ENROLLED_LIST_KINDS.includes(kind));
}

/**
 * Depends only on class and material id, so it stays the same between requests without being
 * stored. Changing the recipe invalidates the references and cursors that clients hold.
 */
function refOf({ id, classId }: Material): string {
  return `m_${createHash('sha256').update(`${classId}/${id}`).digest('hex').slice(0, 32)}`;
}

/** Tells why a material of the class does not open yet; nothing when it does. */
function locks(work: Work, classId: string): (material: Material) => keyof typeof notYet | '' {
  const sessions = work.rows('sessions', (row) => row.classId === classId);
  const { date, minute } = vietnamTime(work.nowMs);
  // The rule is asked a second time with a date far in the future. If the material opens then,
  // only time is lacking and the reason is `not-ended`; if not even then, its sessions have no
  // usable schedule.
  return (material) => {
    if (materialReleased(material, sessions, date, minute)) return '';
    if (!sessionsOf(material).length) return 'no-session';
    return materialReleased(material, sessions, '9999-12-31', 0) ? 'not-ended' : 'not-scheduled';
  };
}

/**
 * Fields are picked one by one, so a new field of the record, such as a path, does not reach
 * learners by itself.
 */
function served(material: Material, reason: string): ServedMaterial {
  const { title, kind, contentType, fileSize, sourceType } = material;
  const mode = sourceType === 'url' ? 'url' : 'file';
  const sessionNos = sessionsOf(material);
  return {
    ref: refOf(material),
    title,
    kind,
    sessionNos,
    released: !reason,
    reason,
    mode,
    contentType,
    fileSize,
  };
}

/**
 * A material that was not found, a path outside the class folder and a file absent from storage
 * all give the same refusal. The closing slash matters: for `WAY-01`, `enrolled/WAY-01/a.pdf`
 * passes and `enrolled/WAY-010/a.pdf` does not.
 */
function opened(work: Work, material: Material | undefined): ServedFile {
  const { title = '', sourceType, url, storagePath, classId } = material ?? {};
  if (sourceType === 'url' && url) return { mode: 'url', url, title };
  // A teacher wrote this path. Only the class's own folder is for its learners.
  const file = text(storagePath).startsWith(`enrolled/${classId}/`) && work.call.files.get(text(storagePath));
  if (!file) throw refused('Học liệu chưa có tệp.', { reason: 'no-content' });
  return {
    mode: 'file',
    dataBase64: Buffer.from(file.bytes).toString('base64'),
    contentType: file.contentType,
    title,
  };
}
