/**
 * Joins short clips into one WAV file with exact pauses. A phone that plays the clips one by one stumbles between them,
 * and stops when its screen goes dark.
 */

import type { PracticeRound as Turn } from '../../courses/tables';

/**
 * The part of an AudioBuffer that joining needs. A plain object will do, which lets
 * practiceBuffers return cut views in the same shape.
 */
export type Clip = Pick<AudioBuffer, 'sampleRate' | 'numberOfChannels' | 'length' | 'duration'> & {
  getChannelData(channel: number): Float32Array;
};

/** In seconds: where a clip begins, where its sound ends, and where the pause after it ends. */
export interface Chapter {
  readonly start: number;
  readonly speechEnd: number;
  readonly end: number;
}

export interface Compiled {
  readonly bytes: Uint8Array<ArrayBuffer>;
  readonly chapters: readonly Chapter[];
  readonly duration: number;
}

/**
 * The limits are in seconds. The one for a file counts the pauses as well as the sound.
 */
const longestWord = 5;
export const longestTurn = 30;
const longestFile = 120;
const headerBytes = 44;
const invalidSet = 'Bộ nghe ngắn không hợp lệ.';

export function compileShortAudio(clips: readonly Clip[], gapSeconds = 0): Compiled {
  // Only the lower bound is checked here; encodeShortAudio refuses more than 32 clips, and by
  // itself accepts a single one.
  if (!Array.isArray(clips) || clips.length < 2) throw new Error(invalidSet);
  return encodeShortAudio(clips, gapSeconds, longestWord);
}

export function compilePracticeAudio(recording: Clip, turns: readonly Turn[], gapSeconds = 2): Compiled {
  return encodeShortAudio(practiceBuffers(recording, turns), gapSeconds, longestTurn);
}

/** A pause follows every clip, the last one too: its word wants repeating like the others. */
export function encodeShortAudio(
  clips: readonly Clip[],
  gapSeconds = 0,
  maxSegmentSeconds = longestWord,
): Compiled {
  // NaN is refused here too, so a caller may pass the result of Number() on a text.
  if (![0, 2, 4].includes(gapSeconds)) throw new Error('Khoảng nghỉ không hợp lệ.');
  const [first] = clips;
  if (!first || clips.length > 32) throw new Error(invalidSet);
  const rate = first.sampleRate;
  // Nothing is resampled: the header states one rate for the whole file, and a clip of another
  // rate would play at the wrong speed and pitch.
  if (!clips.every((clip) => clip.sampleRate === rate && isPlayable(clip, maxSegmentSeconds))) {
    throw new Error('Bộ nghe có đoạn dài hoặc định dạng chưa phù hợp.');
  }
  // One stereo clip makes the whole file stereo.
  const channels = Math.max(...clips.map((clip) => clip.numberOfChannels));
  const pause = Math.round(rate * gapSeconds);
  const frames = clips.reduce((sum, clip) => sum + clip.length + pause, 0);
  if (frames / rate > longestFile) throw new Error('Bộ nghe quá dài để chuẩn bị liền mạch.');

  // Two bytes per sample. The array starts as zeros, which is silence in this format, so the
  // pauses need no writing.
  const bytes = new Uint8Array(headerBytes + frames * channels * 2);
  const file = new DataView(bytes.buffer);
  writeHeader(file, rate, channels);
  let next = 0;
  const chapters = clips.map((clip) => {
    // Positions are counted in whole frames and divided by the rate only for the chapter, so
    // rounding errors don't add up. At 8000 Hz, with 1 s clips and 2 s pauses, the second clip
    // starts at frame 24 000, which is 3 s.
    const start = next;
    writeClip(file, start, clip, channels);
    next += clip.length + pause;
    return { start: start / rate, speechEnd: (start + clip.length) / rate, end: next / rate };
  });
  return { bytes, chapters, duration: frames / rate };
}

/**
 * Whole-number rates and lengths matter because the encoder uses them as array sizes and byte
 * offsets. A NaN duration fails both comparisons.
 */
function isPlayable({ sampleRate, numberOfChannels, length, duration }: Clip, longest: number): boolean {
  const isUsualRate = Number.isInteger(sampleRate) && sampleRate >= 8000 && sampleRate <= 96_000;
  const hasFrames = Number.isInteger(length) && length > 0;
  return isUsualRate && [1, 2].includes(numberOfChannels) && hasFrames && duration > 0 && duration <= longest;
}

function writeHeader(file: DataView, rate: number, channels: number): void {
  const dataBytes = file.byteLength - headerBytes;
  const writeTag = (offset: number, tag: string) => {
    for (const [index, letter] of [...tag].entries()) file.setUint8(offset + index, letter.charCodeAt(0));
  };
  writeTag(0, 'RIFF');
  // This size leaves out the first 8 bytes of the file: 44 − 8 = 36, plus the samples. The numbers
  // of a WAV header are little-endian, hence the true in each call.
  file.setUint32(4, 36 + dataBytes, true);
  writeTag(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  // Format 1 is plain PCM. The fields after it must agree with one another: stereo at 44 100 Hz
  // has 4 bytes per frame and 176 400 per second.
  file.setUint16(20, 1, true);
  file.setUint16(22, channels, true);
  file.setUint32(24, rate, true);
  file.setUint32(28, rate * channels * 2, true);
  file.setUint16(32, channels * 2, true);
  file.setUint16(34, 16, true);
  writeTag(36, 'data');
  file.setUint32(40, dataBytes, true);
}

/** A mono clip fills both channels of a stereo file. */
function writeClip(file: DataView, firstFrame: number, clip: Clip, channels: number): void {
  for (let channel = 0; channel < channels; channel += 1) {
    const samples = clip.getChannelData(Math.min(channel, clip.numberOfChannels - 1));
    for (let frame = 0; frame < clip.length; frame += 1) {
      // setInt16 wraps instead of clipping: 1.5 would become 49 151 and be stored as −16 385, a
      // loud click. A missing sample counts as silence.
      const sample = Math.max(-1, Math.min(1, samples[frame] ?? 0));
      // The channels alternate within a frame. In a stereo file, frame 3 of the second channel
      // lies at 44 + (3 × 2 + 1) × 2 = 58.
      const offset = headerBytes + ((firstFrame + frame) * channels + channel) * 2;
      // The 16-bit range reaches one further below zero than above it, so each side has its own
      // factor.
      file.setInt16(offset, Math.round(sample * (sample < 0 ? 32_768 : 32_767)), true);
    }
  }
}

/** The turns of one recording, as views onto its samples. */
export function practiceBuffers(recording: Clip, turns: readonly Turn[]): Clip[] {
  const { sampleRate, numberOfChannels, length, duration } = recording;
  // Marks are checked against the duration but cut by the length, so the two may differ by one
  // frame at most.
  const isConsistent = Math.abs(duration - length / sampleRate) <= 1 / sampleRate;
  if (!isPlayable(recording, longestTurn) || !isConsistent || !hasTurns(turns)) {
    throw new Error('Các lượt luyện chưa có nguồn phù hợp.');
  }
  return turns.map(({ start, end }, index) => {
    // Turns may touch or leave a gap, but not overlap or run backwards. A mark that is NaN fails
    // these comparisons.
    const isInOrder = start >= (turns[index - 1]?.end ?? 0) && end > start && end <= duration;
    if (!isInOrder) throw new Error('Mốc lượt luyện chưa được đối chiếu.');
    // Two turns that touch round their shared mark to the same frame, so none is lost or played
    // twice. The minimum covers a duration slightly longer than the samples.
    const [from, to] = [Math.round(start * sampleRate), Math.min(length, Math.round(end * sampleRate))];
    if (to - from < 1) throw new Error('Lượt luyện quá ngắn.');
    for (let channel = 0; channel < numberOfChannels; channel += 1) {
      const samples = recording.getChannelData(channel);
      // On a shorter array subarray would quietly return fewer samples, so the lengths are
      // compared before any view is made.
      const isWhole = samples instanceof Float32Array && samples.length === length;
      if (!isWhole) throw new Error('Dữ liệu âm thanh chưa đầy đủ.');
    }
    return {
      sampleRate,
      numberOfChannels,
      length: to - from,
      duration: (to - from) / sampleRate,
      // The view shares the recording's memory, so the recording must stay unchanged until the
      // turns are encoded.
      getChannelData: (channel) => recording.getChannelData(channel).subarray(from, to),
    };
  });
}

export function hasTurns(turns: readonly Turn[] | undefined): boolean {
  return Array.isArray(turns) && turns.length >= 2 && turns.length <= 16;
}

/** After a jump to a chapter's start the player reports a hair less, which would mark the clip before. */
export function chapterAt(chapters: readonly Chapter[], seconds: number): number {
  // With an end at 3, 2.9995 already counts as the next chapter. Past the last end the last
  // chapter stays; an empty list gives −1.
  const index = chapters.findIndex(({ end }) => seconds + 0.001 < end);
  return index < 0 ? chapters.length - 1 : index;
}

export function canDecode(): boolean {
  return typeof OfflineAudioContext === 'function';
}

/** Every clip comes out at 44 100 Hz, whatever it was recorded at. */
export async function decode(sound: Blob): Promise<Clip> {
  // The context is never rendered, so one frame is enough. decodeAudioData resamples to the
  // context's rate, which gives all clips the common rate that encodeShortAudio demands.
  return new OfflineAudioContext(2, 1, 44_100).decodeAudioData(await sound.arrayBuffer());
}
