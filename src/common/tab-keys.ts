/** Where a key leads in a row of tabs, of which only the chosen one can be reached with Tab; -1 is the last. */
export function tabAt(key: string, chosen: number, count: number): number | undefined {
  const places = new Map([
    ['ArrowLeft', chosen - 1],
    ['ArrowRight', (chosen + 1) % count],
    ['Home', 0],
    ['End', -1],
  ]);
  return places.get(key);
}
