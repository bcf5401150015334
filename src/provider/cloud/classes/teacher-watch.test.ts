/*
 * Runs the watcher on fake timers and counts how often it asks for the classes. The helper sets
 * how long a poll takes, when a term changes and whether listeners are refused. `pollsAfter` moves
 * the clock on and gives the number of polls since the start, not just those of that step.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchTeacherClasses } from './teacher-watch';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function watching({ classes = 1, waitMs = null as number | null, takesMs = 0, refuses = false }) {
  const rows = Array.from({ length: classes }, (_, index) => ({ id: `C-${index}` }));
  const listeners = new Map<string, () => void>();
  const [ask, onRows] = [vi.fn(), vi.fn()];
  ask.mockImplementation(() => new Promise((answer) => setTimeout(answer, takesMs, { rows, waitMs })));
  const stop = watchTeacherClasses({
    ask,
    onRows,
    listen(classId, onAnswer, onError) {
      listeners.set(classId, onAnswer);
      // The answer comes later, as from a real listener. The first one only tells how the class
      // stands and must not cause a poll.
      setTimeout(refuses ? onError : onAnswer, 10);
      return () => listeners.delete(classId);
    },
  });
  const pollsAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return ask.mock.calls.length;
  };
  return { listeners, onRows, stop, pollsAfter };
}

// The pause is the wait, less the 2 s spent polling, plus a margin of 1.5 s: 10,000 − 2000 + 1500
// = 9500. It is never below the margin, hence 1500 for 0, and a null wait gives the full minute.
test.each([
  [10_000, 9500],
  [null, 60_000],
  [0, 1500],
])('with a term changing in %s ms and a poll of 2 s, the next follows after %s ms', async (waitMs, pause) => {
  const { pollsAfter } = watching({ waitMs, takesMs: 2000 });
  expect([await pollsAfter(2000 + pause - 1), await pollsAfter(1)]).toEqual([1, 2]);
});

test('changes during a poll ask for one more, and nothing is heard after the stop', async () => {
  const { listeners, onRows, stop, pollsAfter } = watching({ classes: 45, takesMs: 100 });
  // Of 45 classes only the first 30 get a listener.
  expect([await pollsAfter(200), listeners.size]).toEqual([1, 30]);
  for (const classId of ['C-0', 'C-1', 'C-2']) listeners.get(classId)?.();
  // The first change starts the second poll, and the other two arrive while it runs and share the
  // third. The stop then comes during that third poll, so its rows are never handed on and
  // `onRows` stays at 2 calls.
  expect(await pollsAfter(150)).toBe(3);
  stop();
  expect([await pollsAfter(120_000), onRows.mock.calls.length, listeners.size]).toEqual([3, 2, 0]);
});

test('a class that stays closed to its listener gets one poll at once, then the interval', async () => {
  const { pollsAfter } = watching({ refuses: true });
  // The refusal at 10 ms brings the second poll at once. That poll renews the listener, which is
  // refused again without a further poll, so the third comes a minute later.
  expect([await pollsAfter(59_000), await pollsAfter(60_000)]).toEqual([2, 3]);
});
