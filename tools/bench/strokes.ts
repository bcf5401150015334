/** What each key has cost, read from the browser's trace: a clock in the page would miss part of the painting. */

/** Times are in microseconds. A task has a duration, a mark has none. */
export interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  readonly ts: number;
  readonly dur?: number;
}

/** The milliseconds for which the page was busy, whatever with; waiting for the screen's next frame is not counted. */
export interface Stroke {
  /** From the key to the end of the first frame after it. */
  readonly letter: number;
  /** From there until the page rests, and the last change before the next key is painted. */
  readonly redraw: number;
  readonly redrew: boolean;
}

export function strokesOf(trace: readonly TraceEvent[]): Stroke[] {
  const page = trace.find(({ name }) => name === 'key');
  const events = trace
    .filter(({ pid, tid }) => pid === page?.pid && tid === page.tid)
    .sort((a, b) => a.ts - b.ts);
  const tasks = events
    .filter(({ name }) => name === 'ThreadControllerImpl::RunTask')
    .map(({ ts, dur = 0 }) => ({ from: ts, to: ts + dur }));
  if (page && tasks.length === 0) throw new Error('The trace names no task of the page.');
  /** To the end of the task that has left the mark. */
  const busy = (begun: number, mark: number) =>
    tasks
      .filter(({ from, to }) => to > begun && from <= mark)
      .reduce((sum, { from, to }) => sum + to - Math.max(from, begun), 0) / 1000;

  const keys = events.filter(({ name }) => name === 'key').map(({ ts }) => ts);
  return keys.map((begun, place) => {
    const next = keys[place + 1] ?? Number.POSITIVE_INFINITY;
    const marks = (wanted: string) =>
      events.filter(({ name, ts }) => name === wanted && ts > begun && ts < next).map(({ ts }) => ts);
    const [frame = next] = marks('frame');
    const [rest = next] = marks('rest');
    const redrawn = marks('redrawn');
    const letter = busy(begun, frame);
    return { letter, redraw: busy(begun, Math.max(rest, ...redrawn)) - letter, redrew: redrawn.length > 0 };
  });
}
