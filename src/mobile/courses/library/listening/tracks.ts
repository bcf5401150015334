/** Fetches and checks a set's tracks, and keeps the few around the playing one. */

import type { LibraryItem } from '../../../../provider/shared-demo/protocol';
import { type Attempt, attemptWithin, type Scope, wanted } from '../../../lessons/parts/attempt';
import { OwnedUrls } from '../../../lessons/parts/sound';
import { media, shared } from '../../connection';
import type { AudioTrack } from '../lesson';

export interface PreparedTrack {
  readonly sound: string;
  readonly picture: string | undefined;
  readonly instruction: string;
  /** As the server reports it. */
  readonly sha256: string;
}

/** Enough for single words to follow each other closely, without a long recording in an old phone's memory. */
const largestKept = 2 * 1024 * 1024;

export class Tracks {
  private readonly cache = new Map<string, { attempt: Attempt; track: Promise<PreparedTrack> }>();

  constructor(
    private readonly programId: string,
    private readonly tracks: readonly AudioTrack[],
    private readonly player: Scope,
  ) {}

  /** While the set runs on, the next two are fetched as well and the one before is kept. */
  prepare(track: AudioTrack, runsOn: boolean): Promise<PreparedTrack> {
    const index = this.tracks.indexOf(track);
    const small = (from: number, to: number) =>
      runsOn
        ? this.tracks.slice(Math.max(0, from), to).filter(({ asset }) => asset.bytes <= largestKept)
        : [];
    const ahead = small(index + 1, index + 3);
    const kept = [track, ...ahead, ...small(index - 1, index)].map(({ asset }) => asset.id);
    for (const [id, { attempt }] of this.cache) if (!kept.includes(id)) attempt.cancel();
    const prepared = this.start(track);
    for (const next of ahead) void this.start(next);
    return prepared;
  }

  /** The next attempt fetches it afresh. */
  forget({ asset }: AudioTrack): void {
    this.cache.get(asset.id)?.attempt.cancel();
  }

  private start(wantedTrack: AudioTrack): Promise<PreparedTrack> {
    const { id } = wantedTrack.asset;
    const known = this.cache.get(id);
    if (known) return known.track;
    const attempt = attemptWithin(this.player);
    const urls = new OwnedUrls();
    attempt.signal.addEventListener('abort', () => {
      urls.revokeAll();
      this.cache.delete(id);
    });
    const track = this.fetch(wantedTrack, attempt, urls);
    track.catch(attempt.cancel);
    this.cache.set(id, { attempt, track });
    return track;
  }

  private async fetch(track: AudioTrack, scope: Scope, urls: OwnedUrls): Promise<PreparedTrack> {
    const { asset, image, expectedSHA, expectedImageSHA, expectedInstructionSHA } = track;
    const file = ({ id }: LibraryItem) => shared().courseFile(this.programId, id, undefined, scope.signal);
    const [sound, picture, instruction] = await Promise.all([
      file(asset),
      // A word is worth hearing without its picture.
      image && file(image).catch((error) => (expectedImageSHA ? Promise.reject(error) : null)),
      track.instruction && file(track.instruction),
    ]);
    if (differs(expectedSHA, sound)) {
      throw new Error('Bài nghe đã thay đổi; cần đối chiếu lại nguồn trước khi phát.');
    }
    if (differs(expectedImageSHA, picture) || differs(expectedInstructionSHA, instruction)) {
      throw new Error('Nội dung luyện đọc đã thay đổi; cần đối chiếu lại nguồn.');
    }
    const words = instruction ? instructionIn(await instruction.blob.text()) : '';
    const playable = await wanted(scope, media().playbackAudioBlob(sound.blob, sound.name || asset.name));
    return {
      sound: urls.create(playable),
      picture: picture ? urls.create(pictureOf(picture.blob, picture.name)) : undefined,
      instruction: words,
      sha256: sound.sha256,
    };
  }
}

function differs(
  expected: string | undefined,
  file: { readonly sha256: string } | null | undefined,
): boolean {
  return Boolean(expected) && expected !== file?.sha256;
}

/** Without the note on its source that the file begins with. */
function instructionIn(file: string): string {
  const [, words] = /\n\r?\n(Listen to the tongue twister.*)/s.exec(file) ?? [];
  if (!words || file.length > 4096) throw new Error('Chưa đọc được câu luyện phát âm.');
  return words.trim();
}

/** Some stores know no type for AVIF. */
export function pictureOf(blob: Blob, name: string): Blob {
  return /\.avif$/i.test(name) ? blob.slice(0, blob.size, 'image/avif') : blob;
}
