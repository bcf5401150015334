import { openingType, plainBytes, typeOfName } from '../../../common/file-types';
import { entryOf, fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { type ChosenFile, UPLOAD_MAX, UPLOAD_MAX_BYTES, uploadRefusal } from '../../../common/upload';
import type { DataOperations, FileFacts, OpenedFile } from '../../contract';
import type { Core } from '../core/core';
import { Failure, refusal } from '../core/failure';
import { openableCertificate, openableMaterial, pathOf, storageTextRecord, submissionFile } from './openable';

/** Why the file can't be taken, as coursework or as a material, or null. */
export function demoFileError(
  core: Core,
  file: ChosenFile | null | undefined,
  assignment: boolean,
): string | null {
  const { OEAssignOps, OEMaterials } = core.environment.rules;
  const rules = assignment ? OEAssignOps : OEMaterials;
  return rules ? rules.checkFile(file) : uploadRefusal(file, UPLOAD_MAX_BYTES, `Tệp vượt ${UPLOAD_MAX}.`);
}

/** The content type to keep with a stored file. */
export function demoFileMime(name: unknown, type: unknown): string {
  return text(type) || typeOfName(name) || plainBytes;
}

/** The bytes that the device keeps under the path. */
export async function readLocalFile(core: Core, path: string, signal?: AbortSignal): Promise<Blob> {
  const bytes = await core.readFile(path, signal);
  if (!bytes) throw new Error('Tệp demo này chưa được lưu trên thiết bị.');
  return bytes;
}

/** What is known of the file under a path: packaged files first, then those that were saved on the device. */
export function describedFile(core: Core, path: string): Unread | undefined {
  const packaged = entryOf(fields(core.shipped.files), path);
  return packaged ? fields(packaged) : core.store.get('demoFiles', path);
}

export async function readFileBytes(core: Core, path: string, signal?: AbortSignal): Promise<Blob> {
  const file = describedFile(core, path);
  if (!file) throw refusal('Tệp minh họa này chưa có trong gói demo.');
  if (file.local === true) return readLocalFile(core, path, signal);
  const address = text(file.assetPath);
  try {
    return await core.environment.fetchFile(
      file.dataUrl ? address : `/${address.replace(/^\/+/, '')}`,
      signal,
    );
  } catch (cause) {
    throw new Error('Không đọc được tệp demo.', { cause });
  }
}

/**
 * Finds the record that a file is opened for; the returned check gives it again, and fails once the user, the open
 * files or the record have changed.
 */
export function fileGuard(core: Core, resolve: () => Unread | undefined): () => Unread {
  const message = 'Quyền hoặc nội dung đã thay đổi — mở lại tệp.';
  const unchanged = core.guard(message);
  const first = core.state.user ? resolve() : undefined;
  if (!first) throw new Error('Không có quyền tệp demo hoặc nội dung đã thu hồi.');
  const fingerprint = JSON.stringify(first);
  return () => {
    unchanged();
    const record = resolve();
    if (!record || JSON.stringify(record) !== fingerprint) throw new Failure('stale', message);
    return record;
  };
}

/** The guard of a file that opens, which also fails once the caller no longer wants the file. */
export function openingGuard(
  core: Core,
  resolve: () => Unread | undefined,
  still?: () => boolean,
): () => Unread {
  const sameRecord = fileGuard(core, resolve);
  return () => {
    const record = sameRecord();
    refuseChangedContext(still);
    return record;
  };
}

export function refuseChangedContext(still: (() => boolean) | undefined): void {
  if (still && !still()) throw new Failure('stale', 'Ngữ cảnh mở tệp đã thay đổi.');
}

/** Opens the file of the record that the guard gives, as long as the guard lets it. */
export async function fileBlob(
  core: Core,
  check: () => Unread,
  signal?: AbortSignal,
): Promise<OpenedFile & FileFacts> {
  const record = check();
  const path = pathOf(record);
  const bytes = await readFileBytes(core, path, signal);
  check();

  const file = describedFile(core, path);
  const title = text(record.title || record.fileName);
  const name = text(file?.name) || title;
  const type = openingType(demoFileMime(name, record.contentType || file?.mime || bytes.type));
  const { urls } = core.environment;
  const href = urls.create(new Blob([bytes], { type }));
  try {
    check();
  } catch (error) {
    urls.revoke(href);
    throw error;
  }
  core.openFiles.set(href, path);
  return {
    mode: 'file',
    ephemeral: true,
    href,
    type,
    title: title || name,
    fileName: name || 'tai-lieu.pdf',
    fileSize: bytes.size,
  };
}

export function fileOperations(core: Core) {
  const guardedOpen = async (resolve: () => Unread | undefined, still?: () => boolean) =>
    fileBlob(core, openingGuard(core, resolve, still));

  return {
    async openMaterial(request, still?) {
      return guardedOpen(() => openableMaterial(core, request.id), still);
    },

    async openAssignmentMaterial(classId, assignmentId, still?) {
      const assignment = core.store.get('assignments', assignmentId);
      if (!assignment || assignment.classId !== classId || !core.rights.canClass(classId)) {
        throw refusal('Không có quyền bài giao demo.');
      }
      return core.call('openMaterial', { id: text(assignment.materialId) }, still);
    },

    async openCertificate(request) {
      return guardedOpen(() => openableCertificate(core, request.id));
    },

    async openSubmissionFile(request) {
      return guardedOpen(() => submissionFile(core, request));
    },

    async readStorageText(path) {
      const check = fileGuard(core, () => storageTextRecord(core, path));
      const bytes = await readFileBytes(core, path);
      check();
      const content = await bytes.text();
      check();
      return content;
    },
  } satisfies Partial<DataOperations>;
}
