/** One page of a list that the screen holds as a whole. A place past the end shows the last page. */
export function pageOf<Row>(
  all: readonly Row[],
  size: number,
  wanted: number,
  turn: (place: number) => void,
) {
  const last = Math.max(0, Math.ceil(all.length / size) - 1);
  const place = Math.min(wanted, last);
  return {
    rows: all.slice(place * size, (place + 1) * size),
    label: `Trang ${place + 1} / ${last + 1}`,
    hasPrevious: place > 0,
    hasNext: place < last,
    previous: () => turn(Math.max(place - 1, 0)),
    next: () => turn(Math.min(place + 1, last)),
  };
}
