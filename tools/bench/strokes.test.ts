import { expect, test } from 'vitest';
import { strokesOf, type TraceEvent } from './strokes';

const mark = (name: string, ms: number): TraceEvent => ({ name, pid: 1, tid: 1, ts: ms * 1000 });
const task = (from: number, to: number, tid = 1): TraceEvent => ({
  ...mark('ThreadControllerImpl::RunTask', from),
  tid,
  dur: (to - from) * 1000,
});

test('a key is charged all that the page does until its last change is painted, and no waiting', () => {
  const redrawing = [
    [task(0, 5), mark('key', 1)],
    [task(2, 40, 2)],
    [task(10, 16), mark('frame', 12)],
    [task(16, 23)],
    [task(23, 24), mark('rest', 23)],
    [task(30, 39), mark('redrawn', 33)],
    [task(60, 62)],
  ];
  const plain = [
    [task(100, 104), mark('key', 100)],
    [task(104, 107), mark('frame', 105)],
    [task(107, 109), mark('rest', 108)],
    [task(150, 155)],
  ];
  expect(strokesOf([...plain, ...redrawing].flat())).toEqual([
    { letter: 4 + 6, redraw: 7 + 1 + 9, redrew: true },
    { letter: 4 + 3, redraw: 2, redrew: false },
  ]);
});

test('a trace without the page’s tasks is refused: it would read as no time at all', () => {
  expect(() => strokesOf([mark('key', 1), mark('frame', 2)])).toThrow('no task');
});
