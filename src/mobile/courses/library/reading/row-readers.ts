/** How the material viewer reads the library's files. Each must be the reviewed one, and still be so when it plays. */

import { sha256Of } from '../../../../common/sha256';
import type { AssetInfo, LibraryItem } from '../../../../provider/shared-demo/protocol';
import type { Scope } from '../../../lessons/parts/attempt';
import type { Read } from '../../../lessons/viewer/file';
import { shared } from '../../connection';
import type { Ipa } from '../../tables';
import { pictureOf } from '../listening/tracks';

/**
 * The `sha256` here is the digest that the readers hold the file to; the name and size come from
 * `item`.
 */
interface Source {
  readonly item: LibraryItem;
  readonly sha256: string;
}

/**
 * With a null `image` the sound is read by itself and the picture checks pass.
 */
export interface Word extends Source {
  readonly image: LibraryItem | null;
  readonly label: string;
  readonly ipa: Ipa;
}

/** In base64 characters. */
const longestPacked = 400_000;

/**
 * Throws on any falsy value. The `asserts` signature also narrows the type, so `source` and `word`
 * need no further test once they have passed through here.
 */
function demand(holds: unknown, otherwise: string): asserts holds {
  if (!holds) throw new Error(otherwise);
}

/** Waits only while both the library and the viewer want the file. */
function waiter(view: Scope, signal: AbortSignal, still: () => boolean, otherwise: string) {
  // Checks on both sides of the work: before, so that a cancelled read starts no request, and
  // after, because the view or signal may have changed during the wait. A late result is then
  // dropped with an error. An error from the work itself passes through unchanged.
  return async <T>(work: () => Promise<T>): Promise<T> => {
    const check = () => demand(view.still() && !signal.aborted && still(), otherwise);
    check();
    const result = await work();
    check();
    return result;
  };
}

/**
 * An object URL holds its blob until it is revoked, so both readers make one only after their
 * checks have passed.
 */
const addressOf = (blob: Blob) => ({ ephemeral: true, href: URL.createObjectURL(blob) });

/**
 * Id, size and digest must agree in one row; an id that is absent from the answer gives false.
 */
function isListed(
  files: readonly AssetInfo[],
  { id, size, sha256 }: Pick<AssetInfo, 'id' | 'size' | 'sha256'>,
): boolean {
  return files.some((file) => file.id === id && file.size === size && file.sha256 === sha256);
}

export function phraseReader(programId: string, view: Scope, sources: readonly Source[]): Read {
  const changed = 'Nguồn câu luyện đã thay đổi.';
  return async (id, signal, still) => {
    const source = sources.find(({ item }) => item.id === id);
    demand(source, 'Nguồn câu luyện chưa khớp buổi.');
    const { item, sha256 } = source;
    const wait = waiter(view, signal, still, 'Ngữ cảnh câu luyện đã thay đổi.');
    const file = await wait(() => shared().courseFile(programId, id, undefined, signal));
    demand(file.sha256 === sha256 && file.name === item.name && file.blob.size === item.bytes, changed);
    // Takes a signal and `still` of its own, since it runs after the read has ended. It asks for
    // the file's details without downloading it again, and throws on a change instead of returning
    // false.
    const revalidate = async (signal: AbortSignal, still: () => boolean) => {
      const wait = waiter(view, signal, still, 'Đã hủy câu luyện.');
      const { items } = await wait(() => shared().courseFileInfoSet(programId, [id], signal));
      demand(isListed(items, { id, size: item.bytes, sha256 }), changed);
      return true;
    };
    return { ...addressOf(file.blob), type: file.blob.type, revalidate };
  };
}

/** A dozen words and their pictures come in one request, and are looked at again in one. */
export function wordReader(programId: string, view: Scope, words: readonly Word[]): Read {
  // The set drops repeats: two words that share one picture ask for three ids, not four.
  const ids = [...new Set(words.flatMap(({ item, image }) => (image ? [item.id, image.id] : [item.id])))];
  const oncePerRead = (withContent: boolean) => {
    // Keyed by signal, so words read under the same signal share one promise. A failed promise is
    // kept as well: trying again takes a new signal.
    const asked = new WeakMap<AbortSignal, Promise<{ readonly items: readonly AssetInfo[] }>>();
    return (signal: AbortSignal) => {
      const answer = asked.get(signal) ?? shared().courseFileInfoSet(programId, ids, signal, withContent);
      asked.set(signal, answer);
      return answer;
    };
  };
  // Two separate maps, or a second look under the same signal would get the downloaded answer
  // back.
  const [download, lookAgain] = [oncePerRead(true), oncePerRead(false)];
  const moved = 'Ngữ cảnh bộ nghe đã thay đổi.';

  return async (id, readSignal, still) => {
    const word = words.find(({ item }) => item.id === id);
    demand(word, moved);
    const wait = waiter(view, readSignal, still, moved);
    const { items } = await wait(() => download(readSignal));
    const sound = unpacked(items, word.item);
    const picture = word.image && unpacked(items, word.image);
    demand(
      sound.sha256 === word.sha256 && sound.name === word.item.name && sound.mime.startsWith('audio/'),
      'Nguồn nghe đã thay đổi; cần đối chiếu lại bộ từ.',
    );
    demand(
      !picture ||
        (picture.name === word.image?.name &&
          pictureOf(picture.blob, picture.name).type.startsWith('image/')),
      'Hình minh họa đã thay đổi.',
    );
    const files = picture ? [sound, picture] : [sound];
    // Hashes the bytes that arrived against the digest stated beside them. The sound's stated
    // digest was matched to the reviewed one above, which ties its bytes to the review.
    for (const { bytes, sha256 } of files) {
      demand((await wait(() => sha256Of(bytes))) === sha256, 'Tệp Cloud không khớp nguồn đã kiểm.');
    }
    const revalidate = async (signal: AbortSignal, still: () => boolean) => {
      // Passes the signal of the read, so that words read together share one look; the inner
      // `signal` governs just the waiting.
      const now = await waiter(view, signal, still, 'Đã hủy bộ nghe.')(() => lookAgain(readSignal));
      demand(
        files.every((file) => isListed(now.items, file)),
        'Nguồn bộ nghe đã thay đổi.',
      );
      return true;
    };
    const image = picture ? addressOf(pictureOf(picture.blob, picture.name)) : undefined;
    return { ...addressOf(sound.blob), type: sound.mime, image, revalidate };
  };
}

/**
 * The length is tested before decoding, which bounds the work: 400,000 base64 characters make at
 * most 300,000 bytes. The decoded length is then compared with the stated size, so a truncated
 * file is refused.
 */
function unpacked(files: readonly AssetInfo[], item: LibraryItem) {
  const file = files.find(({ id }) => id === item.id);
  const content = file?.content;
  demand(
    file?.size === item.bytes && typeof content === 'string' && content.length <= longestPacked,
    'Bộ nghe chưa tải đủ.',
  );
  // `atob` gives one character for each byte, with codes from 0 to 255, so the codes are the
  // bytes.
  const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
  demand(bytes.length === file.size, 'Tệp bộ nghe chưa tải đủ.');
  return { ...file, bytes, blob: new Blob([bytes], { type: file.mime }) };
}
