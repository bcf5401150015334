/** Fetches a playlist's tracks as they are needed, and one ahead so that short clips follow each other closely. */

import { sha256Of } from '../../../common/sha256';
import { type Attempt, attemptWithin, type Scope, wanted } from '../parts/attempt';
import {
  bytesOf,
  type Demand,
  isAudio,
  type Read,
  revalidateAll,
  type Taken,
  takeFile,
} from '../viewer/file';
import type { Track } from './track';

const sound: Demand = {
  accepts: isAudio,
  unfit: 'Đoạn này chưa có tệp âm thanh phù hợp.',
  unreadable: 'Chưa đọc được bài nghe.',
};

const largestAhead = 8 * 1024 * 1024;

interface Playable {
  readonly blob: Blob;
  /** Of the file as it was read, before any trim. */
  readonly digest: string;
}

interface Ahead {
  readonly track: Track;
  readonly attempt: Attempt;
  readonly file: Promise<Taken | undefined>;
}

export class TrackSource {
  private ahead: Ahead | undefined;
  /** A file read early is played only after its rights were checked again, which not every reader can do. */
  private canPrepare = false;

  constructor(
    private readonly read: Read,
    private readonly player: Scope,
  ) {}

  readAhead(track: Track | undefined): void {
    const size = track?.fileSize ?? 0;
    if (!track || this.ahead || !this.canPrepare || !(size >= 1 && size <= largestAhead)) return;
    const attempt = attemptWithin(this.player);
    // A failure shows when the track's turn comes and it is read again.
    const file = takeFile(this.read, track.id, attempt, sound).catch(() => undefined);
    this.ahead = { track, attempt, file };
  }

  /** Fails for other bytes than the reviewed ones. */
  async playable(track: Track, scope: Scope): Promise<Playable> {
    const file = (await this.takeAhead(track, scope)) ?? (await takeFile(this.read, track.id, scope, sound));
    const digest = await wanted(scope, bytesOf(file.blob).then(sha256Of));
    if (track.expectedSHA && digest !== track.expectedSHA) {
      throw new Error('Tệp nghe đã thay đổi; cần đối chiếu lại Test trước khi phát.');
    }
    const trimming = globalThis.QuiloCourseMedia?.playbackAudioBlob(
      file.blob,
      file.fileName || track.fileName,
    );
    const blob = (await wanted(scope, trimming)) ?? file.blob;
    this.canPrepare = file.revalidate !== undefined;
    return { blob, digest };
  }

  private async takeAhead(track: Track, scope: Scope): Promise<Taken | undefined> {
    const { ahead } = this;
    this.ahead = undefined;
    if (ahead?.track !== track) {
      ahead?.attempt.cancel();
      return undefined;
    }
    scope.signal.addEventListener('abort', ahead.attempt.cancel);
    const file = await wanted(scope, ahead.file);
    if (!file?.revalidate) return undefined;
    await revalidateAll([file], scope);
    return file;
  }
}
