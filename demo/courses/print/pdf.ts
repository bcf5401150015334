/** Every PDF of the demo is printed here, as pages of the centre's exercise book. */

import type { Region } from '../../../src/mobile/courses/tables';
import { boxesOf, type Card, drawCard } from './cards';
import { type Box, drawn, ink, letter, mark, type Pen, picture, squares } from './pen';

export interface Page {
  readonly kicker?: string;
  readonly title: string;
  /** Running text. A line that begins with "# " is a heading. */
  readonly lines?: readonly string[];
  readonly cards?: readonly Card[];
  /** The pictures of a title page. */
  readonly cover?: readonly string[];
}

/** In points. */
const formats = {
  sheet: { width: 595, height: 842, margin: 44, titleSize: 24, textSize: 13 },
  slide: { width: 720, height: 540, margin: 36, titleSize: 30, textSize: 24 },
  certificate: { width: 842, height: 595, margin: 72, titleSize: 40, textSize: 18 },
};

export type Format = keyof typeof formats;

interface Imprint {
  /** Stands at the foot of every page. */
  readonly name?: string;
  /** An excerpt keeps the page numbers of its book. */
  readonly firstPage?: number;
}

/**
 * The space between title and foot, used by drawPage and regionsOf alike so that the regions fit
 * the drawn cards. On a sheet it starts at 44 + 14 + 45.6 = 103.6 and is 692.4 high.
 */
function contentArea(format: Format): Box {
  const { width, height, margin, titleSize } = formats[format];
  const y = margin + 14 + titleSize * 1.9;
  return { x: margin, y, width: width - 2 * margin, height: height - y - 46 };
}

export function pdf(
  format: Format,
  pages: readonly Page[],
  { name = '', firstPage = 1 }: Imprint = {},
): Buffer {
  const { width, height, margin } = formats[format];
  return drawn(name || pages[0]?.title || '', (pen) => {
    // Covers get no foot but still count: with firstPage 1, the page after a cover bears the
    // number 2.
    for (const [index, page] of pages.entries()) {
      // The margin is zero because the positions below already include the format's own margin.
      pen.addPage({ size: [width, height], margin: 0 });
      if (page.cover) {
        drawCover(pen, format, page);
        continue;
      }
      drawPage(pen, format, page);
      // Below 40 points, where the transcript reader looks for no words.
      const foot = { x: margin, y: height - 30, width: width - 2 * margin };
      letter(pen, name ? `Quilo · ${name}` : 'Quilo', foot, { size: 10, colour: ink.muted });
      if (format === 'certificate') continue;
      letter(pen, String(firstPage + index), foot, { size: 10, colour: ink.muted, align: 'right' });
    }
  });
}

/** The cards of a page, as a narrow screen shows them one below the other. */
export function regionsOf(format: Format, { cards = [] }: Page): Region[] {
  const { width, height } = formats[format];
  const share = (points: number, whole: number) => Number((points / whole).toFixed(3));
  // Positions are shares of the page, rounded to three decimals, with 4 points added on each side
  // of the card. A card at the left margin of a slide starts at (36 - 4) / 720 = 0.044.
  return boxesOf(cards, contentArea(format)).map((box, index) => ({
    label: cards[index]?.caption ?? '',
    x: share(box.x - 4, width),
    y: share(box.y - 4, height),
    width: share(box.width + 8, width),
    height: share(box.height + 8, height),
  }));
}

/**
 * The stripe is painted first, so that it lies behind the text. Its width is capped at the place's
 * width because letter shrinks longer text to that width.
 */
function highlighted(pen: Pen, text: string, place: Omit<Box, 'height'>, size: number): void {
  const width = Math.min(place.width, pen.font('bold').fontSize(size).widthOfString(text));
  pen.rect(place.x - 3, place.y + size * 0.78, width + 6, size * 0.34).fill(ink.sun);
  letter(pen, text, place, { size, font: 'bold' });
}

/**
 * Later shapes cover earlier ones, so the background has to come first. Cards and lines both start
 * at the top of the content area and would share the same space.
 */
function drawPage(pen: Pen, format: Format, { kicker, title, lines = [], cards = [] }: Page): void {
  const { width, height, margin, titleSize, textSize } = formats[format];
  const area = contentArea(format);
  // Sheets are printed, so they stay white.
  if (format !== 'sheet') pen.rect(0, 0, width, height).fill(ink.paper);
  if (format === 'certificate')
    pen
      .roundedRect(28, 40, width - 56, height - 80, 24)
      .lineWidth(3)
      .stroke(ink.navy);
  mark(pen, width - margin - 40, margin, 30);
  // The 56 points taken off the width keep the kicker and the title clear of the mark in the right
  // corner.
  const head = { x: margin, y: margin - 6, width: area.width - 56 };
  if (kicker) letter(pen, kicker, head, { size: 13, font: 'bold', colour: ink.teal });
  if (title) highlighted(pen, title, { ...head, y: margin + 14 }, titleSize);

  boxesOf(cards, area).forEach((box, index) => {
    const card = cards[index];
    if (card) drawCard(pen, card, box);
  });
  // The title and the cards have moved the pen's own position. It is set back here, and from then
  // on each line starts where the one before ended.
  pen.y = area.y;
  for (const line of lines) {
    const isHeading = line.startsWith('# ');
    pen
      .font(isHeading ? 'bold' : 'text')
      .fontSize(textSize)
      .fillColor(isHeading ? ink.teal : ink.navy);
    // An empty line is printed as a space so that it still takes up height.
    pen.text(line.replace(/^# /, '') || ' ', area.x, pen.y, { width: area.width, lineGap: textSize / 2 });
  }
}

/** A notebook with its spine and its label. */
function drawCover(pen: Pen, format: Format, { kicker = '', title, cover = [] }: Page): void {
  const { width, height } = formats[format];
  pen.rect(0, 0, width, height).fill(ink.tealTint);
  squares(pen, { x: 0, y: 0, width, height }, 16);
  pen.rect(0, 0, 24, height).fill(ink.kids);
  // The label starts well to the right of the spine, which is 24 wide, and ends 60 points before
  // the right edge.
  const label = { x: 80, y: height * 0.16, width: width - 140 };
  pen.roundedRect(label.x, label.y, label.width, 170, 24).fill(ink.white);
  mark(pen, label.x + label.width - 84, label.y + 22, 44);
  const inside = { x: label.x + 28, y: label.y + 34, width: label.width - 56 };
  letter(pen, kicker, { ...inside, width: inside.width - 70 }, { size: 18, font: 'bold', colour: ink.teal });
  highlighted(pen, title, { ...inside, y: inside.y + 42 }, 44);
  // The pictures share the label's width. On a sheet it is 455, so four pictures get 113.75 each,
  // less 16 for the space between them. Without pictures nothing is drawn.
  const side = label.width / cover.length;
  cover.forEach((name, index) => {
    picture(pen, name, { x: label.x + index * side + 8, y: height * 0.56, width: side - 16, height: 150 });
  });
}
