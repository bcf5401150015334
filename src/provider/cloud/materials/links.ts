/** Tying materials to lessons and classes. A copy's or a draft's id follows from its origin, so a retry finds it again. */
import { isClassKind } from '../../../common/centre/material-kinds';
import { finite } from '../../../common/number';
import { text, trimmed } from '../../../common/text';
import type { Material } from '../../../records';
import type { Row } from '../../contract';
import type { Cloud } from '../core/cloud';
import { loaded } from '../core/errors';
import type { Room } from '../core/operations';
import { materialRules } from '../core/rules';
import type { Database } from '../platform/database';
import { isProgramId } from './lists';
import { copyFile, halfDone, needClassOfProgram, needMaterial, withCause } from './shared-steps';

/**
 * Longest id built here for a copy or a draft; anything beyond it is cut off.
 */
const longestId = 120;
const wrongLesson = 'Số buổi không hợp lệ.';

/**
 * Unlike the lesson number of a plan, this one is required: what is not a number becomes 0 and
 * fails the range from 1 to 500.
 */
function lessonNumber(given: unknown): number {
  const number = finite(given) ?? 0;
  if (!Number.isInteger(number) || number < 1 || number > 500) throw new Error(wrongLesson);
  return number;
}

/**
 * The tail keeps the id readable but drops punctuation and early characters; the hash of the whole
 * source id tells such cases apart. For P01, "ab" gives map_P01_ab_2e9 and "a-b" gives
 * map_P01_ab_212u.
 */
function draftId(programId: string, sourceId: string): string {
  // The remainder keeps the sum below 2 to the 32nd, so multiplying by 31 stays exact in a number.
  // A changed formula would give new ids, and earlier drafts would no longer be found.
  const hash = sourceId.split('').reduce((sum, unit) => (sum * 31 + unit.charCodeAt(0)) % 2 ** 32, 0);
  const tail = sourceId.replace(/[^A-Za-z0-9]/g, '').slice(-24);
  return `map_${programId}_${tail}_${hash.toString(36)}`.slice(0, longestId);
}

/** An id tells whom a material was made for. Its form may have given it to others since. */
const ownerOf = ({ classId, programId }: Partial<Material>) =>
  classId ? `lớp ${classId}` : `khóa ${programId}`;

/** A draft without its file yet, and without the source's staff note. */
function classCopy(source: Row<Material>, classId: string, sessionNo: number | null) {
  // Only a link has its address copied. For an upload storagePath starts empty, and giveFile fills
  // it once the file itself has been copied.
  const isLink = source.sourceType === 'url';
  return {
    kind: source.kind,
    title: text(source.title),
    description: text(source.description),
    programId: source.programId,
    classId,
    sessionNo,
    alsoSessionNos: [],
    sessionsExplicit: sessionNo !== null,
    status: 'draft',
    visibility: materialRules().visibilityOf(source.kind, source.isTemplate),
    sourceType: isLink ? 'url' : 'upload',
    storagePath: '',
    url: isLink ? text(source.url) : '',
    fileName: text(source.fileName),
    fileSize: source.fileSize ?? 0,
    contentType: text(source.contentType),
    sourceId: text(source.sourceId),
    studentUid: '',
    isTemplate: source.isTemplate === true,
    templateLabel: text(source.templateLabel),
    linkedFrom: source.id,
  } satisfies Partial<Material>;
}

export function materialLinks(cloud: Cloud) {
  /** Whether the copy has something to open afterwards. */
  async function giveFile(db: Database, source: Row<Material>, copy: Row<Material>): Promise<boolean> {
    if (source.sourceType === 'url') return Boolean(source.url);
    // A copy that already has a file keeps it, so a retry does not overwrite one uploaded since.
    // If the source has no file either, the answer is false and nothing is copied.
    if (copy.storagePath || !source.storagePath) return Boolean(copy.storagePath);
    try {
      // The file is copied before the record points to it. If this fails, storagePath is still
      // empty, and the next attempt gets past the test above and tries again.
      const storagePath = await copyFile(cloud, source, copy);
      // The source may have got its file only after the copy was made.
      const { fileName, fileSize, contentType } = source;
      await db.write((batch) =>
        batch.update(db.materials.doc(copy.id), {
          storagePath,
          fileName,
          fileSize,
          contentType,
          ...db.signature(),
        }),
      );
      return true;
    } catch (cause) {
      const message = `Bản nháp của lớp ${copy.classId} đã có nhưng CHƯA có tệp — chép tệp lỗi. Bấm gắn lại để thử chép tiếp, hoặc mở bản đó và tải tệp lên.`;
      // The draft itself stays. The error carries its id, so the caller can open it or repeat the
      // step.
      throw halfDone(copy.id, 'upload', withCause(message, cause), cause);
    }
  }

  return {
    async linkMaterialSession(materialId, given, on) {
      const db = cloud.needAdmin('Chỉ quản trị gắn học liệu vào buổi.');
      const rules = loaded(globalThis.OER4, wrongLesson);
      const sessionNo = lessonNumber(given);
      const stored = await needMaterial(db, materialId);
      if (stored.archived) throw new Error('Tài liệu đang lưu trữ — khôi phục trước khi gắn buổi.');
      // An explicit material holds its own list of lessons. For any other the list comes from the
      // course catalogue, and may be absent if that is not loaded.
      const isExplicit = rules.isExplicit(stored);
      const sessions = isExplicit
        ? rules.sessionsOf(stored)
        : rules.catalogSessionsOf(stored.programId, stored.sourceId);
      // Taken for an empty list, it would unbind every lesson that the catalogue gives this material.
      if (!sessions) {
        throw new Error(
          `Chưa tải dữ liệu mục lục của khóa ${stored.programId} — mở Kho học liệu rồi thử lại.`,
        );
      }
      // With an explicit list [3, 5], switching 5 on or 4 off changes nothing, so neither a write
      // nor an audit entry is made. A list from the catalogue is written even when it agrees,
      // since the material does not hold it yet.
      if (isExplicit && sessions.includes(sessionNo) === Boolean(on)) return { unchanged: true, sessions };
      // The patch starts from `sessions`, so the first change to a catalogue material takes the
      // catalogue's lessons along.
      const patch = (on ? rules.linkPatch : rules.unlinkPatch)(stored, sessionNo, sessions);
      const action = on ? 'materialLinkSession' : 'materialUnlinkSession';
      await db.write((batch) => {
        batch.update(db.materials.doc(materialId), { ...patch, ...db.signature() });
        batch.set(db.auditLog.newDoc(), db.auditEntry(action, { materialId, sessionNo }));
      });
      return { unchanged: false, sessions: rules.sessionsOf(patch) };
    },

    async linkMaterialToClass(fromId, typedClass, given) {
      const db = cloud.needAdmin('Chỉ quản trị gắn học liệu vào lớp.');
      // Class ids are compared and stored in capitals, so " a1 " becomes "A1".
      const classId = trimmed(typedClass).toUpperCase();
      if (!/^[A-Z0-9_-]{2,40}$/.test(classId)) throw new Error('Mã lớp không hợp lệ.');
      const source = await needMaterial(db, fromId);
      if (source.classId === classId) throw new Error(`Học liệu này đã thuộc lớp ${classId}.`);
      if (!isClassKind(source.kind)) {
        throw new Error(
          'Giáo án / đáp án / báo cáo không chép sang lớp từ đây — dùng “Nguồn riêng GV” của buổi.',
        );
      }
      // A typed number is checked; a blank one falls back on the source's own lesson, or null if
      // it has none.
      const sessionNo = trimmed(given) ? lessonNumber(given) : source.sessionNo || null;
      // Characters outside the pattern become underscores: "m.1" for class A1 gives lnk_m_1_A1.
      // Linking the same pair again therefore reaches the same record.
      const record = db.materials.doc(`lnk_${fromId}_${classId}`.replace(/[^\w-]/g, '_').slice(0, longestId));
      const { id } = record;
      const stored = await record.read();
      const fresh = classCopy(source, classId, sessionNo);
      let sessions: readonly number[] = sessionNo ? [sessionNo] : [];

      // The id may lead to a copy that has since been moved to another class. It is refused, so
      // that another class's material is not changed.
      if (stored && stored.classId !== classId) {
        throw new Error(
          `Bản chép cho lớp ${classId} nay thuộc ${ownerOf(stored)}. Thêm tài liệu mới cho lớp ${classId}.`,
        );
      }
      if (stored?.archived) throw new Error(`Bản của lớp ${classId} đang lưu trữ — khôi phục trước.`);
      // A copy that exists is not written over with fresh values, which would undo its edits. At
      // most the lesson is added to it; without a lesson its present list is only reported.
      if (stored) {
        sessions = sessionNo
          ? (await cloud.data.linkMaterialSession(id, sessionNo, true)).sessions
          : (globalThis.OER4?.sessionsOf(stored) ?? []);
      } else {
        // Needed only when creating: an existing copy has already been matched to the class above.
        await needClassOfProgram(db, classId, source.programId);
        const entry = db.auditEntry('materialLinkClass', { materialId: id, fromId, classId, sessionNo });
        await db.write((batch) => {
          batch.set(record, { ...fresh, createdAt: db.now(), ...db.signature() });
          batch.set(db.auditLog.newDoc(), entry);
        });
      }
      // Runs for new and existing copies alike, which is how a repeated call supplies a file that
      // failed to copy before.
      const hasFile = await giveFile(db, source, stored ?? { ...fresh, id });
      return { id, existed: stored !== null, hasFile, pendingFile: !hasFile, sessions };
    },

    async mapSourceToSession(input) {
      const db = cloud.needAdmin('Chỉ quản trị ánh xạ nguồn từ kho.');
      const [sourceId, programId] = [text(input.sourceId), text(input.programId)];
      if (!/^[\w-]{4,90}$/.test(sourceId) || !isProgramId(programId))
        throw new Error('Thiếu khóa hoặc nguồn.');
      const id = draftId(programId, sourceId);
      // The fixed id too: saving over a draft that stands there would undo its edits.
      for (const target of new Set([input.existingId || id, id])) {
        // The caller's existingId is tried first, then the computed id; the Set saves a second
        // read when they are equal. The first record found ends the loop, and a missing one only
        // moves it on.
        const stored = await db.materials.doc(target).read();
        if (!stored) continue;
        // A draft now bound to a class or to another programme is not taken over.
        if (stored.classId || stored.programId !== programId)
          throw new Error(`Bản nháp của nguồn này nay thuộc ${ownerOf(stored)}. Thêm tài liệu mới cho buổi.`);
        // A draft that is found gains only the lesson. Its title and other fields stay, whatever
        // the input says.
        const { sessions } = await cloud.data.linkMaterialSession(target, input.sessionNo, true);
        return { id: target, created: false, sessions };
      }
      // The id stands after the spread, so it wins over one in the input and the next call finds
      // this draft. pendingFile marks that the file is still to come.
      await cloud.data.saveMaterial({ ...input, id, pendingFile: true }, null);
      const sessionNo = Number(input.sessionNo);
      await db.audit('materialMapSource', { materialId: id, sourceId, sessionNo });
      return { id, created: true, sessions: [sessionNo] };
    },
  } satisfies Room;
}
