import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import PDFDocument from 'pdfkit';

export type Pen = PDFKit.PDFDocument;

/** In points, from the top left corner. */
export interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export const ink = {
  navy: '#1F2E74',
  teal: '#095F58',
  tealTint: '#D9F0EC',
  sun: '#FFC63F',
  paper: '#FBF6EC',
  white: '#FFFFFF',
  muted: '#5B6284',
  line: '#E4DCCB',
  lineStrong: '#8589A3',
  kids: '#F4845F',
};

const require = createRequire(import.meta.url);

/** The whole font: the pieces that the site loads each lack some of the Vietnamese letters. */
const face = (weight: string) =>
  require.resolve(`@expo-google-fonts/be-vietnam-pro/${weight}/BeVietnamPro_${weight}.ttf`);

/** The same drawing always gives the same bytes, for the tables name files by their digest. */
export function drawn(title: string, draw: (pen: Pen) => void): Buffer {
  const pen = new PDFDocument({
    autoFirstPage: false,
    font: face('400Regular'),
    info: { Title: title, Author: 'Quilo', CreationDate: new Date('2026-01-01T00:00:00Z') },
  });
  pen.registerFont('text', face('400Regular')).registerFont('bold', face('700Bold'));
  draw(pen);
  pen.end();
  const chunks: Buffer[] = [];
  for (let chunk = pen.read(); chunk !== null; chunk = pen.read()) chunks.push(Buffer.from(chunk));
  return Buffer.concat(chunks);
}

interface Lettering {
  readonly size: number;
  readonly font?: 'text' | 'bold';
  readonly colour?: string;
  readonly align?: 'left' | 'center' | 'right';
}

/** One line, set smaller where it would not fit. */
export function letter(pen: Pen, text: string, { x, y, width }: Omit<Box, 'height'>, style: Lettering): void {
  const { size, font = 'text', colour = ink.navy, align = 'left' } = style;
  const natural = pen.font(font).fontSize(size).widthOfString(text);
  const spare = Math.max(0, width - natural);
  const indent = { left: 0, center: spare / 2, right: spare }[align];
  pen.fontSize(size * Math.min(1, width / natural)).fillColor(colour);
  pen.text(text, x + indent, y, { lineBreak: false });
}

/** The squares of a Vietnamese exercise book. */
export function squares(pen: Pen, { x, y, width, height }: Box, step: number): void {
  for (let across = step; across < width; across += step)
    pen.moveTo(x + across, y).lineTo(x + across, y + height);
  for (let down = step; down < height; down += step) pen.moveTo(x, y + down).lineTo(x + width, y + down);
  pen.save().lineWidth(0.5).strokeOpacity(0.08).stroke(ink.navy).restore();
}

export function mark(pen: Pen, x: number, y: number, height: number): void {
  pen
    .save()
    .translate(x, y)
    .scale(height / 114)
    .lineJoin('round');
  pen.circle(49, 57, 35.5).lineWidth(27).stroke(ink.navy);
  pen.path('M88 72l14 35-37-8Z').lineWidth(9).fillAndStroke(ink.navy, ink.navy);
  pen.path('M108 34l-4 17 17-4Z').lineWidth(5).fillAndStroke(ink.sun, ink.sun);
  pen.circle(126, 25, 25).fill(ink.sun).restore();
}

let pictures: Readonly<Record<string, { body: string }>> | undefined;

/** Megabytes of drawings: read only when a page has a picture. */
function shapesOf(name: string): { path: string; fill: string; hasHoles: boolean }[] {
  pictures ??= JSON.parse(
    readFileSync(require.resolve('@iconify-json/fluent-emoji-flat/icons.json'), 'utf8'),
  ).icons;
  const body = pictures?.[name]?.body;
  if (!body || /<(?!\/|g |g>|path )| transform=/.test(body))
    throw new Error(`No picture of plain paths: ${name}`);
  const shared = /<g fill="(#\w+)"/.exec(body)?.[1];
  return [...body.matchAll(/<path [^>]*>/g)].flatMap(([tag]) => {
    const [path, fill = shared] = ['d', 'fill'].map((key) => new RegExp(` ${key}="([^"]+)"`).exec(tag)?.[1]);
    return path && fill?.startsWith('#')
      ? [{ path, fill, hasHoles: tag.includes('fill-rule="evenodd"') }]
      : [];
  });
}

/** In the middle of the box, as large as fits. An outline is left for the child to colour. */
export function picture(pen: Pen, name: string, box: Box, isOutline = false): void {
  const size = Math.min(box.width, box.height);
  pen.save().translate(box.x + (box.width - size) / 2, box.y + (box.height - size) / 2);
  pen
    .scale(size / 32)
    .lineWidth(48 / size)
    .lineJoin('round');
  for (const { path, fill, hasHoles } of shapesOf(name)) {
    const rule = hasHoles ? 'even-odd' : 'non-zero';
    if (isOutline) pen.path(path).fillAndStroke(ink.white, ink.navy, rule);
    else pen.path(path).fill(fill, rule);
  }
  pen.restore();
}
