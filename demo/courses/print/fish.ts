/*
 * Computes a picture of a fish point by point and encodes it as a PNG without an image library.
 * For each pixel, fishPng asks pixel for a colour, which comes from the topmost shapes in layers;
 * the rows are then compressed and wrapped by chunk.
 */
import { crc32, deflateSync } from 'node:zlib';
import { ink } from './pen';

const [width, height] = [480, 300];

type Shape = (x: number, y: number) => boolean;

/**
 * Points on the edge count as inside. Without a second radius the oval is a circle.
 */
const oval =
  (centreX: number, centreY: number, across: number, down = across): Shape =>
  (x, y) =>
    ((x - centreX) / across) ** 2 + ((y - centreY) / down) ** 2 <= 1;

/** A fish on a plate, from the top layer down. */
const layers: readonly (readonly [Shape, string])[] = [
  [oval(160, 138, 7), ink.navy],
  [oval(162, 138, 14), ink.white],
  [(x, y) => oval(232, 156, 34, 18)(x, y) && x < 240, ink.sun],
  [oval(220, 150, 104, 58), ink.kids],
  [(x, y) => x < 372 && Math.abs(y - 150) < (x - 300) * 0.7, ink.sun],
  [oval(236, 100, 44, 26), ink.sun],
  [oval(240, 150, 190, 112), ink.white],
  [oval(240, 150, 210, 130), ink.tealTint],
];

/** Mixed from four points, so that edges are smooth. */
function pixel(x: number, y: number): number[] {
  // The first layer that covers a point wins, so the order of layers matters. Points outside them
  // all get the paper colour.
  const colours = [0.25, 0.75].flatMap((down) =>
    [0.25, 0.75].map((across) => layers.find(([covers]) => covers(x + across, y + down))?.[1] ?? ink.paper),
  );
  // Shifting by 2 divides the sum of four samples by four and rounds down: two of 255 and two of 0
  // give 127.
  return [1, 3, 5].map(
    (at) => colours.reduce((sum, hex) => sum + Number.parseInt(hex.slice(at, at + 2), 16), 0) >> 2,
  );
}

function bigEndian(number: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(number);
  return bytes;
}

/**
 * The checksum covers the type and the data but not the length, as PNG requires.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  return Buffer.concat([bigEndian(data.length), body, bigEndian(crc32(body))]);
}

/** The picture of the pronunciation activity, the only one that is no page of a PDF. */
export function fishPng(): Buffer {
  const unfiltered = 0;
  const rows = Array.from({ length: height }, (_, y) =>
    Buffer.from([unfiltered, ...Array.from({ length: width }, (_, x) => pixel(x, y)).flat()]),
  );
  const eightBitColour = Buffer.from([8, 2, 0, 0, 0]);
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', Buffer.concat([bigEndian(width), bigEndian(height), eightBitColour])),
    chunk('IDAT', deflateSync(Buffer.concat(rows))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
