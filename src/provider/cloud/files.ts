/** Opening files. An answer that comes after the user, the child or the caller's wish has changed opens nothing. */
import { openingType, webLink } from '../../common/file-types';
import { failureWords } from '../../common/outcome';
import { text } from '../../common/text';
import { UPLOAD_MAX_BYTES } from '../../common/upload';
import type { MaterialLinkQuery, OpenedMaterial, Still } from '../contract';
import type { Cloud } from './core/cloud';
import { codeOf, failure, friendlyError, loaded } from './core/errors';
import type { Room } from './core/operations';
import { materialRules } from './core/rules';
import { askFileFunction, type FileRequest } from './platform/file-functions';

/**
 * The code "stale" is what `explained` looks for, so that this failure is passed on as it is and
 * not reworded.
 */
const stale = () => failure('stale', 'Phiên đã đổi.');
const openingRules = () => loaded(globalThis.OEMatCtx, 'Chưa nối được cổng học liệu.');

type Sealed = ReturnType<ReturnType<typeof openingRules>['openFromLink']>;

/**
 * Turns the library's answer into a material or a throw. Staleness is tested first, so an error is
 * not shown to someone who has moved on.
 */
function opened(sealed: Sealed): OpenedMaterial {
  if (sealed.stale) throw stale();
  // Compared with undefined, so that an error with an empty message still throws.
  if (sealed.error !== undefined) throw new Error(sealed.error);
  return sealed.mode === 'url'
    ? { ...sealed, mode: 'url', ephemeral: false }
    : { ...sealed, mode: 'file', ephemeral: true };
}

/** The failure in words for the user, unless the file is no longer wanted at all. */
function explained(error: unknown, wanted: Still, words: string): Error {
  // Staleness wins over the real cause: once the file is no longer wanted, even a network failure
  // is reported as stale.
  return !wanted() || codeOf(error) === 'stale' ? stale() : new Error(words);
}

/**
 * The error's own words are preferred, and `usual` stands in when it has none. friendlyError then
 * settles the text by the error's code.
 */
const friendly = (error: unknown, usual: string) =>
  friendlyError(codeOf(error), failureWords(error) || usual);

/** A file that only the server hands out, and the row that says what it must be. */
type GuardedFile = Pick<FileRequest, 'name' | 'headers' | 'refusal'> &
  Readonly<{ path: string; size: unknown; contentType: unknown; mismatch: string }>;

export function files(cloud: Cloud) {
  const { rememberBlob, revokeBlob } = cloud.files;

  /** The server decides whether the material is released yet. */
  async function openServed(query: MaterialLinkQuery, still?: Still): Promise<OpenedMaterial> {
    // The scope is taken before the request goes out. `wanted` is asked before asking the server
    // and when the request fails, and it is handed to openFromLink for the time after the answer.
    const rules = openingRules();
    const wanted = cloud.files.scope(still);
    if (!wanted()) throw stale();
    const served = await cloud.data.callReadOp('learnerMaterialLink', query).catch((error: unknown) => {
      throw explained(error, wanted, rules.linkErrorText(error));
    });
    return opened(rules.openFromLink(served, wanted, rememberBlob, revokeBlob));
  }

  // Fetches a file, checks it against the row and returns the blob's address. A local run reads
  // the bucket directly; otherwise the file function is asked, and only that path compares sizes.
  async function openGuarded(file: GuardedFile): Promise<string> {
    const bucket = cloud.needBucket();
    const wanted = cloud.files.scope();
    const check = () => {
      if (!wanted()) throw stale();
    };
    const fetched = async () => {
      const response = await askFileFunction(cloud.needBackend(), {
        ...file,
        uid: cloud.files.openBlobUid,
        check,
      });
      const bytes = await response.arrayBuffer();
      // The length must equal the row's size exactly: a row that says 1000 refuses 999 bytes. A
      // row without a size therefore matches nothing.
      if (bytes.byteLength !== file.size || bytes.byteLength > UPLOAD_MAX_BYTES)
        throw new Error(file.mismatch);
      return bytes;
    };
    // The check runs in `finally`, so it follows a failed read too. If the session has changed by
    // then, its stale error replaces the read's own.
    const bytes = await (cloud.isLocal ? bucket.bytes(file.path) : fetched()).finally(check);
    // Asked once more right before rememberBlob, so that no blob is kept for a session that has
    // ended.
    check();
    return rememberBlob(bytes, file.contentType);
  }

  return {
    async openMaterial(row, still) {
      cloud.needDb();
      if (!row) throw new Error('Thiếu học liệu.');
      // An opaque row is never read from storage here: it is asked for by class and reference,
      // with the row's id when it has no reference.
      if (row.opaque) return openServed({ classId: text(row.classId), ref: row.ref || row.id }, still);
      const rules = openingRules();
      const wanted = cloud.files.scope(still);
      const seal = (bytes: BlobPart) => opened(rules.sealBytes(row, bytes, wanted, rememberBlob, revokeBlob));
      // In these three cases storage is not read: the file is no longer wanted, has no path, or is
      // a web link. sealBytes still settles the answer.
      if (!wanted() || !row.storagePath || (row.sourceType === 'url' && webLink(row.url))) return seal('');
      const read = cloud.needBucket().bytes(row.storagePath);
      // The failure handler is the second argument of `then`, not a `catch` after it, so it
      // rewords only errors from reading. What `seal` throws reaches the caller unchanged.
      return read.then(seal, (error: unknown) => {
        throw explained(error, wanted, friendly(error, 'Không mở được học liệu.'));
      });
    },

    async openAssignmentMaterial(classId, assignmentId, still) {
      cloud.needDb();
      const query = materialRules().assignmentLinkBody(classId, assignmentId);
      if (!query) throw new Error('Thiếu bài giao.');
      return openServed(query, still);
    },

    async openSubmissionFile(row) {
      cloud.needDb();
      if (!row?.storagePath) throw new Error('Bài nộp chưa có tệp.');
      // Assignment and learner together name the submission, as in "a1_s2". Version and size come
      // from the row on screen, so a file replaced since does not pass for the one being viewed.
      const href = await openGuarded({
        name: 'learnerWorkFile',
        headers: {
          'X-Quilo-Submission': `${row.assignmentId}_${row.studentUid}`,
          'X-Quilo-Version': text(row.version),
        },
        path: row.storagePath,
        size: row.fileSize,
        contentType: row.contentType,
        refusal: () => 'Không mở được tệp bài nộp.',
        mismatch: 'Tệp không khớp bản đang xem — đóng và mở lại.',
      });
      return { mode: 'file', href, title: row.fileName || 'Bài nộp', ephemeral: true };
    },

    async openCertificate(row) {
      cloud.needDb();
      if (!row?.filePath) throw new Error('Chứng nhận chưa có tệp đính kèm.');
      const notOpened = 'Không mở được tệp chứng nhận.';
      // openGuarded keeps a scope of its own that cannot be reached from here. This one, taken
      // before the call, lets the catch below tell staleness from a real failure.
      const wanted = cloud.files.scope();
      const href = await openGuarded({
        name: 'certificateFile',
        headers: { 'X-Quilo-Certificate': row.id, 'X-Quilo-Version': text(row.fileVersion) },
        path: row.filePath,
        size: row.fileSize,
        contentType: row.contentType,
        // Only a changed certificate gets its own advice, because reopening it helps there. Any
        // other code gets the general words.
        refusal: (code) =>
          code === 'certificate-changed' ? 'Chứng nhận vừa thay đổi — đóng và mở lại.' : notOpened,
        mismatch: 'Tệp chứng nhận không khớp bản đang xem — đóng và mở lại.',
      }).catch((error: unknown) => {
        throw explained(error, wanted, friendly(error, notOpened));
      });
      return {
        href,
        type: openingType(row.contentType),
        title: row.title || 'Chứng nhận',
        fileName: row.fileName || 'chung-nhan',
      };
    },

    // Decodes as UTF-8. Bytes that are not valid become replacement characters and do not throw.
    readStorageText: async (path) => new TextDecoder().decode(await cloud.needBucket().bytes(path)),
  } satisfies Room;
}
