/*
 * Checks the joining of clips down to single bytes and samples, then the inputs that must be
 * refused. The clips are made up from plain numbers, by default at 8000 Hz, so a mark of 1 / 8000
 * s is exactly one frame. Results are read back from behind the 44-byte header, and each refusal
 * is recognised by a part of its message.
 */
import { expect, test } from 'vitest';
import { type Clip, chapterAt, compilePracticeAudio, compileShortAudio, encodeShortAudio } from './wav';

function clip(channels: readonly (readonly number[] | Float32Array)[], sampleRate = 8000): Clip {
  const data = channels.map((samples) => Float32Array.from(samples));
  const length = data[0]?.length ?? 0;
  const getChannelData = (channel: number) => data[channel] ?? new Float32Array();
  return { sampleRate, numberOfChannels: data.length, length, duration: length / sampleRate, getChannelData };
}

const silence = (seconds: number, rate = 8000) => clip([new Float32Array(seconds * rate)], rate);
/**
 * The slice copies, so its buffer begins at the first sample; a subarray would still share the
 * buffer that holds the header.
 */
const samplesOf = (bytes: Uint8Array) => [...new Int16Array(bytes.slice(44).buffer)];

test('two words with their pauses make one file with a chapter for each', () => {
  // Each word takes 1 s of sound and 2 s of pause. Six seconds of mono at 44 100 frames of 2 bytes
  // make 529 200 bytes.
  const { bytes, chapters, duration } = compileShortAudio([silence(1, 44_100), silence(1, 44_100)], 2);
  expect([bytes.length, duration]).toEqual([44 + 529_200, 6]);
  expect(chapters).toEqual([
    { start: 0, speechEnd: 1, end: 3 },
    { start: 3, speechEnd: 4, end: 6 },
  ]);
  expect(Buffer.from(bytes.subarray(0, 44)).toString('hex')).toBe(
    '52494646 54130800 57415645 666d7420 10000000 0100 0100 44ac0000 88580100 0200 1000 64617461 30130800'.replaceAll(
      ' ',
      '',
    ),
  );
  // 2.9999 lies within a millisecond of the first chapter's end and counts as the second; 6 is
  // past every end and stays with the last.
  expect([0, 2.9, 2.9999, 6].map((seconds) => chapterAt(chapters, seconds))).toEqual([0, 0, 1, 1]);
});

test('samples use the whole range, and a mono clip sounds on both sides', () => {
  // 7 is cut down to 1 before scaling. The second clip is stereo, so the whole file is, and each
  // mono sample appears twice. 0.5 gives 16 383.5, which rounds up to 16 384.
  const { bytes } = compileShortAudio([clip([[-1, 7]]), clip([[0.5], [-0.5]])]);
  expect(samplesOf(bytes)).toEqual([-32_768, -32_768, 32_767, 32_767, 16_384, -16_384]);
});

test('turns are cut at the reviewed marks', () => {
  const turns = [
    { start: 1 / 8000, end: 2 / 8000 },
    { start: 3 / 8000, end: 4 / 8000 },
  ];
  // The marks pick frames 1 and 3, leaving out the zeros between them.
  expect(samplesOf(compilePracticeAudio(clip([[0, 1, 0, -1]]), turns, 0).bytes)).toEqual([32_767, -32_768]);
});

const words = (count: number) => Array.from({ length: count }, () => silence(1));
/**
 * Returns a function, so that the error is thrown inside the expectation and not while the table
 * is built.
 */
const secondTurn = (start: number, end: number) => () =>
  compilePracticeAudio(silence(3), [
    { start: 0, end: 1 },
    { start, end },
  ]);

// 25 words of 1 s with pauses of 4 s come to 125 s, over the limit of 120. The turn from 2 to
// 2.00001 s rounds to frame 16 000 at both ends and so holds nothing.
test.each([
  ['a pause of 3 s', () => encodeShortAudio(words(2), 3), 'Khoảng nghỉ không hợp lệ.'],
  ['one word', () => compileShortAudio(words(1)), 'Bộ nghe ngắn không hợp lệ.'],
  ['33 words', () => compileShortAudio(words(33)), 'Bộ nghe ngắn không hợp lệ.'],
  ['a word of 6 s', () => compileShortAudio([silence(1), silence(6)]), 'đoạn dài hoặc định dạng'],
  ['two rates', () => compileShortAudio([silence(1), silence(1, 9000)]), 'đoạn dài hoặc định dạng'],
  ['125 s in all', () => compileShortAudio(words(25), 4), 'Bộ nghe quá dài'],
  ['a single turn', () => compilePracticeAudio(silence(3), [{ start: 0, end: 1 }]), 'chưa có nguồn phù hợp'],
  ['turns that overlap', secondTurn(0.9, 2), 'Mốc lượt luyện chưa được đối chiếu.'],
  ['a turn past the end', secondTurn(2, 3.1), 'Mốc lượt luyện chưa được đối chiếu.'],
  ['a turn without a frame', secondTurn(2, 2.000_01), 'Lượt luyện quá ngắn.'],
])('%s is refused', (_, compile, message) => {
  expect(compile).toThrow(message);
});
