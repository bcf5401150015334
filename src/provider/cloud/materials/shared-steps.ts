import { plainBytes } from '../../../common/file-types';
import { failureWords } from '../../../common/outcome';
import type { Loose } from '../../../common/record';
import { text } from '../../../common/text';
import type { Material } from '../../../records';
import type { ProviderError, Row } from '../../contract';
import type { Cloud } from '../core/cloud';
import { materialRules } from '../core/rules';
import type { Database } from '../platform/database';

export async function needMaterial(db: Database, id: Material['id']): Promise<Row<Material>> {
  const material = await db.materials.doc(id).read();
  if (!material) throw new Error('Không tìm thấy học liệu.');
  return material;
}

export async function needClassOfProgram(db: Database, classId: string, programId: unknown): Promise<void> {
  const found = await db.classes.doc(classId).read();
  if (!found) throw new Error(`Lớp ${classId} không tồn tại.`);
  if (found.programId !== programId) {
    throw new Error(`Lớp ${classId} thuộc khóa ${found.programId}, không phải ${programId}.`);
  }
}

/** Who may read a file follows from its path, so another class needs the bytes under its own. Answers that path. */
export async function copyFile(
  cloud: Cloud,
  source: Partial<Material>,
  target: Loose<Material>,
): Promise<string> {
  const bucket = cloud.needBucket();
  const path = materialRules().storagePath(target, source.fileName || 'tep');
  await bucket.upload(path, await bucket.bytes(text(source.storagePath)), source.contentType || plainBytes);
  return path;
}

/** The record stands and a later step failed. With `materialId`, the next try completes it instead of making another. */
export function halfDone(
  materialId: Material['id'],
  partial: ProviderError['partial'],
  message: string,
  cause: unknown,
): ProviderError {
  return Object.assign(new Error(message), { materialId, partial, cause });
}

export const withCause = (message: string, cause: unknown) =>
  failureWords(cause) ? `${message} (${failureWords(cause)})` : message;
