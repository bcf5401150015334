import { sha256Of } from '../../../common/sha256';
import type { ClassTranscriptGuide } from '../../courses/media';

/** A row of a listening set: a class's material, or a file of the course library. */
export interface Track {
  readonly id: string;
  readonly title?: string;
  readonly fileName?: string;
  readonly fileSize?: number;
  readonly classId?: string;
  readonly sessionNo?: number | null;
  readonly storagePath?: string;
  readonly sourceId?: string;
  /** Other bytes are not played. */
  readonly expectedSHA?: string;
  /** With the row that holds its companion file. */
  readonly transcriptGuide?: ClassTranscriptGuide;
  readonly vocabulary?: boolean;
  readonly ipa?: { readonly uk?: string; readonly us?: string };
}

export interface PlayOptions {
  readonly title?: string;
  /** False: each track stops at its end. */
  readonly continuous?: boolean;
  /** "0", "2" or "4" seconds between two tracks. */
  readonly gap?: string;
}

export const signedOut = 'Đăng nhập để nghe học liệu.';

export function titleOf(track: Track | undefined): string {
  return track?.title || track?.fileName || 'Đoạn nghe';
}

/** Names these very rows in this order. */
export async function setKeyOf(tracks: readonly Track[], ...prefix: readonly string[]): Promise<string> {
  const rows = tracks.map((row) => [
    row.id,
    row.classId,
    row.sessionNo,
    row.storagePath,
    row.fileSize,
    row.sourceId,
  ]);
  return sha256Of(JSON.stringify([...prefix, ...rows]));
}
