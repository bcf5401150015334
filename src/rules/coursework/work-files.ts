import { numeric } from '../../common/number';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import type { Grade, Submission } from '../../records';

type Bytes = ArrayBufferLike | ArrayLike<number>;

/** What is known of a file's content. */
interface WorkContent {
  readonly bytes?: Bytes | null;
  readonly digest?: string | null;
}

/** A digest of fewer characters is too weak to call two files the same. */
const SAFE_DIGEST_LENGTH = 22;

/**
 * `reuse`: the attempt's path already holds this file. `rotate`: it holds something else, or something that can't
 * be compared, so the hand-in needs a new attempt and with it a new path.
 */
export function decideWorkUpload(
  existing: WorkContent | null | undefined,
  file: WorkContent,
): 'upload' | 'reuse' | 'rotate' {
  if (!existing) return 'upload';
  if (existing.bytes && file.bytes) return bytesEqual(existing.bytes, file.bytes) ? 'reuse' : 'rotate';
  const digest = text(existing.digest);
  return digest.length >= SAFE_DIGEST_LENGTH && digest === text(file.digest) ? 'reuse' : 'rotate';
}

export function bytesEqual(a: Bytes | null | undefined, b: Bytes | null | undefined): boolean {
  if (!a || !b) return false;
  const left = sequence(a);
  const right = sequence(b);
  if (left.length !== right.length) return false;
  for (let at = 0; at < left.length; at++) if (left[at] !== right[at]) return false;
  return true;
}

function sequence(bytes: Bytes): ArrayLike<number> {
  return 'length' in bytes ? bytes : new Uint8Array(bytes);
}

/** Whether a new file at this path would replace the file of the version that was graded. */
export function storagePathConflictsWithGraded(
  current: Loose<Submission> | null | undefined,
  nextPath: string | null | undefined,
  grade: Loose<Grade> | null | undefined,
): boolean {
  if (!current || !nextPath || !grade) return false;
  return numeric(grade.version) === numeric(current.version) && text(current.storagePath) === nextPath;
}
