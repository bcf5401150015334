/** In kbit/s and in Hz, by the index that a frame's header gives. */
const bitrates = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const sampleRates = [44_100, 48_000, 32_000];

const windowSize = 256 * 1024;
const headerSize = 4;
const tagHeaderSize = 10;

/**
 * The audio to hand to the player. Course files often end in the middle of a frame, on which some players stall or
 * click: such a file is played without that frame. Whatever is not plainly MPEG-1 Layer III stays as it is.
 */
export async function playbackAudioBlob(file: Blob, name = ''): Promise<Blob> {
  if (!file || file.size < 12) return file;
  if (!/^audio\/(mpeg|mp3)(?:;|$)/i.test(file.type) && !/\.mp3$/i.test(name)) return file;
  const end = await startOfBrokenFrame(file);
  return end === null ? file : file.slice(0, end, file.type);
}

async function read(file: Blob, start: number, length: number): Promise<DataView> {
  return new DataView(await file.slice(start, start + length).arrayBuffer());
}

async function startOfBrokenFrame(file: Blob): Promise<number | null> {
  let position = startOfAudio(await read(file, 0, tagHeaderSize));
  let window = { start: 0, bytes: new DataView<ArrayBufferLike>(new ArrayBuffer(0)) };
  let sampleRate: number | undefined;
  for (let frames = 0; position !== null && position + headerSize <= file.size; frames += 1) {
    if (position + headerSize > window.start + window.bytes.byteLength) {
      window = { start: position, bytes: await read(file, position, windowSize) };
    }
    const frame = frameOf(window.bytes.getUint32(position - window.start));
    sampleRate ??= frame?.sampleRate;
    if (!frame || frame.sampleRate !== sampleRate) return null;
    // Fewer than three frames may be chance.
    if (position + frame.length > file.size) return frames >= 3 ? position : null;
    position += frame.length;
  }
  return null;
}

/** Behind the ID3v2 tag where there is one; null when its size cannot be read. */
function startOfAudio(head: DataView): number | null {
  const isTagged = [...'ID3'].every((letter, index) => head.getUint8(index) === letter.charCodeAt(0));
  if (!isTagged) return 0;
  const digits = [6, 7, 8, 9].map((index) => head.getUint8(index));
  if (digits.some((digit) => digit > 0x7f)) return null;
  const footer = head.getUint8(5) & 0x10 ? tagHeaderSize : 0;
  return tagHeaderSize + digits.reduce((size, digit) => size * 128 + digit) + footer;
}

function frameOf(header: number): { length: number; sampleRate: number } | null {
  // Eleven bits of sync, MPEG-1, Layer III.
  if (header >>> 17 !== 0b11111111111_11_01) return null;
  const bitrate = bitrates[(header >>> 12) & 0b1111];
  const sampleRate = sampleRates[(header >>> 10) & 0b11];
  if (!bitrate || !sampleRate) return null;
  const padding = (header >>> 9) & 1;
  return { length: Math.floor((144_000 * bitrate) / sampleRate) + padding, sampleRate };
}
