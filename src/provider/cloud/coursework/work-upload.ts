/** The file of one attempt. What lies under an attempt's path is never replaced: a grade may have been given for it. */
import { plainBytes } from '../../../common/file-types';
import { text } from '../../../common/text';
import { UNREADABLE_FILE } from '../../../common/upload';
import type { Submission } from '../../../records';
import type { ActorCheck, Cloud } from '../core/cloud';
import { codeOf, failure } from '../core/errors';
import { answerOf, askFileFunction } from '../platform/file-functions';
import { assignmentRules } from './assignments';

export type Attempt = Pick<Submission, 'classId' | 'assignmentId' | 'studentUid' | 'attemptId'>;

const notUploaded = 'Chưa tải được tệp.';

/**
 * Holds a file together with its bytes, read once. `of` is the only way to make one, so the bytes
 * are complete by the time `place` or `isStoredAt` uses them.
 */
export class WorkUpload {
  private constructor(
    private readonly cloud: Cloud,
    private readonly checkActor: ActorCheck,
    readonly file: File,
    private readonly bytes: ArrayBuffer,
  ) {}

  static async of(cloud: Cloud, checkActor: ActorCheck, file: File): Promise<WorkUpload> {
    if (typeof file.arrayBuffer !== 'function') throw new Error('Không đọc được tệp để đối chiếu.');
    // A failed read becomes an empty buffer. Together with an empty file and one that came short,
    // it then ends in the same message below.
    const bytes = await file.arrayBuffer().catch(() => new ArrayBuffer());
    checkActor();
    if (bytes.byteLength === 0 || bytes.byteLength !== file.size) {
      throw new Error(UNREADABLE_FILE);
    }
    return new WorkUpload(cloud, checkActor, file, bytes);
  }

  pathOf(attempt: Attempt): string {
    return assignmentRules().storagePath(attempt, this.file.name);
  }

  async isStoredAt(path: string): Promise<boolean> {
    // A stored file that can't be fetched makes this fail instead of counting as different, which
    // would lead to a second version of the same work.
    const stored = await this.cloud.needBucket().bytes(path);
    this.checkActor();
    return assignmentRules().bytesEqual(new Uint8Array(stored), new Uint8Array(this.bytes));
  }

  /** False where the attempt's path already holds another file. */
  async place(attempt: Attempt): Promise<boolean> {
    const path = this.pathOf(attempt);
    const step = await this.decide(path);
    // `reuse` means that these very bytes are already there. Whatever else isn't `upload` means
    // that the path is taken.
    if (step !== 'upload') return step === 'reuse';
    try {
      await this.send(attempt, path);
      this.checkActor();
      return true;
    } catch (error) {
      this.checkActor();
      // A second click may have got there first.
      if (!['work-file-exists', 'storage/unauthorized'].includes(codeOf(error))) throw error;
      // Looks again after a refusal. The same bytes there count as success, other bytes need a new
      // attempt, and a path that is still free shows that the refusal had another cause, so the
      // error stands.
      const next = await this.decide(path);
      if (next === 'upload') throw error;
      return next === 'reuse';
    }
  }

  private async decide(path: string) {
    const bucket = this.cloud.needBucket();
    const isTaken = await bucket.has(path);
    this.checkActor();
    const stored = isTaken ? await bucket.bytes(path).catch(() => null) : null;
    this.checkActor();
    // A file that exists but can't be read is passed on with null bytes, which keeps it apart from
    // a free path, where `existing` itself is null.
    const existing = isTaken ? { bytes: stored && new Uint8Array(stored) } : null;
    return assignmentRules().decideWorkUpload(existing, { bytes: new Uint8Array(this.bytes) });
  }

  private async send(attempt: Attempt, path: string): Promise<void> {
    const { cloud, file, bytes } = this;
    // The local backend takes the file straight into the bucket, without the function and its
    // headers.
    if (cloud.isLocal) return cloud.needBucket().upload(path, bytes, file.type || plainBytes);
    // Headers can't carry letters such as those in `thư.txt`, so the values are percent-encoded:
    // `th%C6%B0.txt`. The body travels as plain bytes and the file's own type in a header.
    const response = await askFileFunction(cloud.needBackend(), {
      name: 'learnerWorkFile',
      headers: {
        'Content-Type': plainBytes,
        'X-Quilo-Class': encodeURIComponent(attempt.classId),
        'X-Quilo-Assignment': encodeURIComponent(attempt.assignmentId),
        'X-Quilo-Attempt': encodeURIComponent(attempt.attemptId),
        'X-Quilo-File-Name': encodeURIComponent(file.name),
        'X-Quilo-File-Type': encodeURIComponent(text(file.type)),
      },
      body: bytes,
      uid: attempt.studentUid,
      check: this.checkActor,
      refusal: () => notUploaded,
    });
    const answer = await answerOf(response);
    if (answer.ok !== true) throw failure(text(answer.code) || 'internal', notUploaded);
    // Size and path are compared because the commit records the ones worked out here, and they
    // must describe what the server has stored.
    if (answer.fileSize !== file.size) throw failure('internal', 'Tệp trên máy chủ chưa đủ byte. Thử lại.');
    if (answer.storagePath !== path) throw failure('internal', 'Đường tệp trả về không đúng lần nộp.');
  }
}
