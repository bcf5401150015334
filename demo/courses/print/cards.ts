/*
 * Lays cards out in a grid and draws them with the PDF pen. boxesOf chooses the number of columns
 * and the height, and cut divides the space; drawCard then paints a frame and passes the padded
 * inside to drawTracing or drawPictures. Boxes come back in the order of the cards, so callers
 * pair them by index. Layout and drawing both ask isWide, which keeps the shape of a card and the
 * place of its caption in step.
 */
import { type Box, ink, letter, type Pen, picture, squares } from './pen';

export interface Card {
  readonly caption: string;
  readonly pictures: readonly string[];
  /** What the child does with a pencil: colour the picture, trace the caption, tick one picture, write a word. */
  readonly task?: 'colour' | 'trace' | 'tick' | 'write';
}

const gap = 14;
const padding = 14;

/**
 * Tracing cards and cards with no picture or several need a full row. One such card puts the whole
 * page in a single column.
 */
const isWide = ({ pictures, task }: Card): boolean => pictures.length !== 1 || task === 'trace';

/**
 * Fills the area row by row, with the gap between cells but not around them. A width of 328 in
 * three columns with a gap of 14 gives cells of 100 at 0, 114 and 228. A count of zero gives no
 * boxes.
 */
function cut(area: Box, count: number, columns: number, between: number): Box[] {
  const rows = Math.ceil(count / columns);
  const width = (area.width - between * (columns - 1)) / columns;
  const height = (area.height - between * (rows - 1)) / rows;
  return Array.from({ length: count }, (_, index) => ({
    x: area.x + (index % columns) * (width + between),
    y: area.y + Math.floor(index / columns) * (height + between),
    width,
    height,
  }));
}

/** Where each card lies. No card is higher than a slide has room for, also on a tall sheet. */
export function boxesOf(cards: readonly Card[], area: Box): Box[] {
  // Five cards stand in three columns on a slide but in two on a sheet; from seven on it is three
  // on both, and up to four it is two at most.
  const most = cards.length > 4 && area.width > area.height ? 3 : cards.length > 6 ? 3 : 2;
  const columns = cards.some(isWide) ? 1 : Math.min(cards.length, most);
  // A row gets at most 0.6 of the area's width as its height. On a sheet, with an area 507 wide
  // and about 692 high, a single card is 304 high.
  const height = Math.min(area.height, Math.ceil(cards.length / columns) * area.width * 0.6);
  return cut({ ...area, height }, cards.length, columns, gap);
}

export function drawCard(pen: Pen, card: Card, box: Box): void {
  pen.roundedRect(box.x, box.y, box.width, box.height, 16).lineWidth(1).fillAndStroke(ink.white, ink.line);
  const inside = {
    x: box.x + padding,
    y: box.y + padding,
    width: box.width - 2 * padding,
    height: box.height - 2 * padding,
  };
  if (card.task === 'trace') drawTracing(pen, card, inside);
  else drawPictures(pen, card, inside);
}

function drawPictures(pen: Pen, card: Card, inside: Box): void {
  const { caption, pictures, task } = card;
  // The caption shrinks with the card. With one picture and 160 points inside, the size is 160 / 8
  // = 20: the picture area ends at 126 and the caption starts at 132, so they do not meet.
  const size = Math.min(task === 'tick' ? 20 : 40, inside.height / (isWide(card) ? 6 : 8));
  const captionHeight = size * 1.7;
  const tickHeight = task === 'tick' ? 32 : 0;
  // A question stands above its pictures, a name below.
  const isQuestion = isWide(card);
  const captionTop = isQuestion ? inside.y : inside.y + inside.height - size * 1.4;
  const area = {
    ...inside,
    y: inside.y + (isQuestion ? captionHeight : 0),
    height: inside.height - captionHeight - tickHeight,
  };
  const font = task === 'write' ? 'text' : 'bold';
  letter(pen, caption, { ...inside, y: captionTop }, { size, font, align: 'center' });
  cut(area, pictures.length, pictures.length, gap).forEach((place, index) => {
    picture(pen, pictures[index] ?? '', place, task === 'colour');
    if (task !== 'tick') return;
    // The letter stands left of the middle and the box to tick right of it. Ten points of space
    // and a box of 22 use up the 32 of tickHeight.
    const [middle, top] = [place.x + place.width / 2, place.y + place.height + 10];
    letter(pen, 'ABC'.charAt(index), { x: middle - 22, y: top + 1, width: 18 }, { size: 15, font: 'bold' });
    pen.roundedRect(middle, top, 22, 22, 4).lineWidth(1.5).stroke(ink.lineStrong);
  });
}

function drawTracing(pen: Pen, { caption, pictures: [name] }: Card, inside: Box): void {
  const side = name ? Math.min(inside.height, inside.width / 4) : 0;
  if (name) picture(pen, name, { ...inside, width: side });
  const field = { ...inside, x: inside.x + side + gap, width: inside.width - side - gap };
  squares(pen, field, 12);
  // Measured at size 1, the width grows in proportion to the size. A caption of 5 units in a field
  // 324 wide could be set at (324 - 24) / 5 = 60, unless the height allows less.
  const unit = pen.font('text').fontSize(1).widthOfString(caption);
  const size = Math.min(field.height * 0.62, (field.width - 24) / unit);
  const baseline = field.y + field.height / 2 + size * 0.3;
  pen
    .moveTo(field.x, baseline)
    .lineTo(field.x + field.width, baseline)
    .lineWidth(1)
    .stroke(ink.lineStrong);
  // The dashes and colours are set after save, so that restore keeps them from the next drawing.
  pen.save().fontSize(size).lineWidth(1).dash(2, { space: 2 }).strokeColor(ink.navy).fillColor(ink.tealTint);
  pen.text(caption, field.x + 12, baseline, {
    lineBreak: false,
    baseline: 'alphabetic',
    stroke: true,
    fill: true,
  });
  pen.restore();
}
