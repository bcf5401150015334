/*
 * Checks playbackAudioBlob against small MP3 files assembled from headers, zeros and tags. A
 * trimmed result is recognised by its size and type, an untouched one by being the very same Blob.
 */
import { expect, test } from 'vitest';
import { playbackAudioBlob } from './mp3-trim';

/**
 * The defaults mean 128 kbit/s at 44,100 Hz without padding: floor(144,000 × 128 / 44,100) = 417
 * bytes.
 */
const frame = (length = 417, rates = 0x90, kind = 0xfb) => [
  0xff,
  kind,
  rates,
  0,
  ...Array(length - 4).fill(0),
];
const whole = (count: number): number[] => Array.from({ length: count }, () => frame()).flat();
const broken = frame().slice(0, 100);
/**
 * The last four bytes are base-128 digits: a size of 2 gives 1 × 128 + 2 = 130 bytes after the
 * header. Flag 0x10 adds a ten-byte footer, hence the 140 zeros below.
 */
const tag = (flags: number, size: number) => [0x49, 0x44, 0x33, 4, 0, flags, 0, 0, 1, size];
const zeros = (count: number): number[] => Array(count).fill(0);
const blob = (bytes: number[], type = 'audio/mpeg') => new Blob([Uint8Array.from(bytes)], { type });

test.each([
  ['three frames', whole(3)],
  ['a padded frame and another bitrate', [...whole(1), ...frame(418, 0x92), ...frame(104, 0x10)]],
  ['a tag', [...tag(0, 2), ...zeros(130), ...whole(3)]],
  ['a tag with a footer', [...tag(0x10, 2), ...zeros(140), ...whole(3)]],
  ['more than one window of frames', whole(1400)],
])('drops a broken frame after %s', async (_, sound) => {
  const played = await playbackAudioBlob(blob([...sound, ...broken]));
  expect([played.size, played.type]).toEqual([sound.length, 'audio/mpeg']);
});

test.each([
  ['ends with a frame', whole(4)],
  ['has only two whole frames', [...whole(2), ...broken]],
  ['ends with three stray bytes', [...whole(3), 0xff, 0xfb, 0x90]],
  ['ends with a tag', [...whole(3), 0x54, 0x41, 0x47, ...zeros(125)]],
  ['changes its sample rate', [...whole(3), ...frame(384, 0x94), ...broken]],
  ['is MPEG-2', [...frame(417, 0x90, 0xf3), ...whole(3), ...broken]],
  ['has a free bitrate', [...frame(417, 0x00), ...whole(3), ...broken]],
  ['has a tag of unreadable size', [...tag(0, 0x80), ...zeros(256), ...whole(3), ...broken]],
  ['has eleven bytes', broken.slice(0, 11)],
])('leaves a file that %s', async (_, bytes) => {
  const file = blob(bytes);
  expect(await playbackAudioBlob(file)).toBe(file);
});

// The file ends in a broken frame, so a different Blob comes back exactly when the type or the
// name passes as MP3.
test.each([
  ['audio/mpeg; codecs=mp3', '', true],
  ['', 'SONG.MP3', true],
  ['audio/mpeg3', 'song.wav', false],
])('type "%s" with the name "%s" is MP3: %s', async (type, name, isMp3) => {
  const file = blob([...whole(3), ...broken], type);
  expect((await playbackAudioBlob(file, name)) !== file).toBe(isMp3);
});
