import { plainBytes } from '../../../common/file-types';
import { failureWords, isUnsure } from '../../../common/outcome';
import type { Loose } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { UNREADABLE_FILE } from '../../../common/upload';
import type { Material } from '../../../records';
import type { MaterialInput, Row } from '../../contract';
import type { Cloud } from '../core/cloud';
import { refuseWith } from '../core/errors';
import type { Room } from '../core/operations';
import { materialRules } from '../core/rules';
import type { Database, Writer } from '../platform/database';
import { copyFile, halfDone, needClassOfProgram, needMaterial, withCause } from './shared-steps';

const notUploaded = 'Đã tạo mục lục nháp nhưng chưa tải được tệp lên kho. Thử Lưu lại.';
const pathNotNoted = 'Tệp đã lên kho nhưng chưa ghi được đường dẫn vào mục lục. Bấm Lưu lại.';
const noteNotKept = 'Đã lưu mục lục nhưng chưa ghi xong ghi chú nguồn hoặc nhật ký. Bấm Lưu lại để hoàn tất.';

function lessonFault({ sessionNo, programId }: MaterialInput): string | null {
  const typed = trimmed(sessionNo);
  if (!typed) return null;
  const number = Number(typed);
  if (!/^\d+$/.test(typed) || number < 1 || number > 500) {
    return 'Buổi là số buổi theo lộ trình (1, 2, 3…), không phải mã lịch.';
  }
  const catalog = globalThis.OESessions;
  const last = catalog?.catalogSessionMax(catalog.rowsForProgram(programId));
  return last && number > last
    ? `Khóa ${programId} có ${last} buổi theo lộ trình — buổi ${number} không có.`
    : null;
}

/** What an edit leaves as it is, though the form doesn't send it. */
function keptOf(stored: Row<Material>, input: MaterialInput): Loose<Material> {
  const { storagePath, fileName, fileSize, contentType } = stored;
  return {
    status: stored.status || 'draft',
    ...(!trimmed(input.sourceId) && stored.sourceId && { sourceId: stored.sourceId }),
    ...(storagePath && { storagePath, fileName, fileSize, contentType }),
  };
}

/** Without a source id the rules take one from the note. A code or a file name may become one, a sentence never. */
function withoutPrivateWords(input: MaterialInput): MaterialInput {
  const namesSource = /^[\w.-]+$/.test(materialRules().sourceIdOf({ sourceNote: input.sourceNote }));
  return namesSource ? input : { ...input, sourceNote: '' };
}

/** The staff's note lies apart from the material, which learners may read. */
async function keepNote(db: Database, record: Loose<Material>, input: MaterialInput): Promise<void> {
  const id = text(record.id);
  const sourceNote = materialRules().staffNoteOf(input);
  // An edit may have emptied the note.
  if (!input.keepStaffMeta && (sourceNote || record.sourceId || input.id)) {
    const note = { sourceNote, sourceId: text(record.sourceId), originalFileName: text(record.fileName) };
    await db.write((batch) => {
      batch.set(db.staffNote(id), { ...note, ...db.signature() });
      batch.update(db.materials.doc(id), { sourceNote: db.removed(), ...db.signature() });
    });
  }
  await db.audit('materialSave', { materialId: id, kind: record.kind });
}

export function materialWrites(cloud: Cloud) {
  /** The stored file's new path, where the edit gives it other readers. */
  async function movedFile(stored: Row<Material> | null, record: Loose<Material>): Promise<Loose<Material>> {
    const { storagePath } = materialRules();
    if (!stored?.storagePath || storagePath(stored, '') === storagePath(record, '')) return {};
    return { storagePath: await copyFile(cloud, stored, record) };
  }

  async function addFile(
    db: Database,
    record: Loose<Material>,
    input: MaterialInput,
    file: File,
  ): Promise<void> {
    const id = text(record.id);
    const contentType = file.type || plainBytes;
    const storagePath = materialRules().storagePath(record, file.name);
    try {
      await cloud.needBucket().upload(storagePath, file, contentType);
    } catch (cause) {
      throw halfDone(id, 'upload', notUploaded, cause);
    }
    try {
      const facts = { storagePath, fileName: file.name, fileSize: file.size, contentType };
      await db.write((batch) => batch.update(db.materials.doc(id), { ...facts, ...db.signature() }));
      await keepNote(db, { ...record, ...facts }, input);
    } catch (cause) {
      throw halfDone(id, 'meta', `${pathNotNoted} ${failureWords(cause)}`.trim(), cause);
    }
  }

  return {
    async saveMaterial(input, chosen) {
      const db = cloud.needDb();
      const rules = materialRules();
      refuseWith(rules.checkMeta(input, globalThis.OE_PROGRAMS) ?? lessonFault(input));
      const classId = trimmed(input.classId).toUpperCase();
      if (classId) await needClassOfProgram(db, classId, trimmed(input.programId));
      const isUpload = input.sourceType !== 'url';
      const file = isUpload ? chosen : null;
      if (file) {
        refuseWith(rules.checkFile(file));
        // The client would try for half a minute to read one that was saved anew since it was chosen.
        const start = await file
          .slice(0, 1)
          .arrayBuffer()
          .catch(() => null);
        if (!start?.byteLength) refuseWith(UNREADABLE_FILE);
      }

      const material = db.materials.doc(input.id || rules.newId());
      const { id } = material;
      const stored = input.id ? await material.read() : null;
      const fileComesLater = input.pendingFile === true && trimmed(input.sourceId);
      if (isUpload && !file && !stored && !fileComesLater)
        throw new Error('Chọn tệp hoặc chuyển sang gắn URL.');

      const built = {
        ...rules.buildCreateData({ ...withoutPrivateWords(input), classId }, db.uid),
        ...(stored && keptOf(stored, input)),
      };
      const record = { ...built, ...(isUpload && (await movedFile(stored, { ...built, id }))) };
      await db.write((batch) =>
        batch.merge(material, { ...record, updatedAt: db.now(), ...(!stored && { createdAt: db.now() }) }),
      );
      await keepNote(db, { ...record, id }, input).catch((cause: unknown) => {
        throw file
          ? halfDone(id, 'upload', withCause(notUploaded, cause), cause)
          : halfDone(id, 'meta-extra', withCause(noteNotKept, cause), cause);
      });
      if (file) await addFile(db, { ...record, id }, input, file);
      return { id };
    },

    async publishMaterial(materialId, on, options) {
      const db = cloud.needDb();
      const stored = await needMaterial(db, materialId);
      if (on && stored.archived)
        throw new Error('Tài liệu đang lưu trữ — bấm Khôi phục trước khi phát hành.');
      if (on) refuseWith(materialRules().checkPublish(stored));
      const status = on ? 'published' : 'draft';
      if ((stored.status || 'draft') === status) return { unchanged: true };
      const change = (batch: Writer) =>
        batch.update(db.materials.doc(materialId), { status, ...db.signature() });
      const entry = db.auditEntry(on ? 'materialPublish' : 'materialUnpublish', {
        materialId,
        classId: text(stored.classId),
        rightsChecked: options?.rightsChecked === true,
      });
      try {
        await db.write((batch) => {
          change(batch);
          batch.set(db.auditLog.newDoc(), entry);
        });
        return { unchanged: false };
      } catch (error) {
        if (isUnsure(error)) throw error;
        // Perhaps only the log has refused.
        await db.write(change);
        return { unchanged: false, auditFailed: true };
      }
    },

    async archiveMaterial(materialId, on) {
      const db = cloud.needAdmin('Chỉ quản trị lưu trữ tài liệu.');
      await needMaterial(db, materialId);
      // It comes back as a draft, to be checked before it is published again.
      const change = on ? { archived: true, status: 'draft', archivedAt: db.now() } : { archived: false };
      await db.write((batch) => {
        batch.update(db.materials.doc(materialId), { ...change, ...db.signature() });
        batch.set(
          db.auditLog.newDoc(),
          db.auditEntry(on ? 'materialArchive' : 'materialRestore', { materialId }),
        );
      });
      return undefined;
    },
  } satisfies Room;
}
