/*
 * Checks which tasks the teacher's panel counts and which of them get a card. Each case lays a few
 * records over an empty model, paints the panel at a fixed time, and reads the count and the ids
 * out of the markup.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { emptyModel, type Model } from '../../mobile/model';
import { sessionView } from '../../runtime/phone';
import { teacherTasks } from './teacher-tasks';

/**
 * The minutes 480 to 540 are 08:00 to 09:00. `sessionView` may give nothing, hence the empty
 * array, and the cases flatten the results. The day must be a single digit, because the date puts
 * a 0 before it.
 */
const session = (id: string, day: number, more = {}) =>
  sessionView({
    id,
    classId: 'A',
    date: `2030-01-0${day}`,
    startMin: 480,
    endMin: 540,
    sessionNo: day,
    ...more,
  }) ?? [];
/**
 * Version 2, so that a case can offer a grade for version 1 and see it ignored.
 */
const work = { id: 'w', assignmentId: 'essay', studentUid: 'an', version: 2 };

test.each<[string, Partial<Model>, count: number, cards: string[]]>([
  [
    'all missing logs count, and the earliest three get a card',
    { sessions: [1, 2, 3, 4, 5].flatMap((day) => session(`s${day}`, day)) },
    5,
    ['s1', 's2', 's3'],
  ],
  [
    'a cancelled session and one that ends this instant owe nothing',
    { sessions: [session('off', 1, { status: 'cancelled' }), session('now', 9)].flat() },
    0,
    [],
  ],
  [
    'a log covers the session that it names, or without a name the lesson of its number',
    {
      sessions: [session('s1', 1), session('s2', 2), session('makeup', 3, { contentSessionNo: 1 })].flat(),
      logs: [
        { id: 'a', classId: 'A', sessionNo: 1, sessionId: 's1' },
        { id: 'b', classId: 'A', sessionNo: 2 },
      ],
    },
    1,
    ['makeup'],
  ],
  [
    'a substitute, whose logs the window cannot read, owes none',
    { sessions: [session('s1', 1)].flat(), classes: [{ id: 'A', sessionOnly: true }] },
    0,
    [],
  ],
  [
    'the grade of an older version clears nothing',
    { submissions: [work], grades: [{ ...work, version: 1, status: 'published' }] },
    1,
    ['essay'],
  ],
  ['nor does a draft', { submissions: [work], grades: [{ ...work, status: 'draft' }] }, 1, ['essay']],
  ['a published grade does', { submissions: [work], grades: [{ ...work, status: 'published' }] }, 0, []],
])('%s', (_, records, count, cards) => {
  // This is the exact end of the session on day 9, which tests the boundary: ending now is not yet
  // having ended.
  vi.setSystemTime('2030-01-09T09:00:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const panel = teacherTasks({ ...emptyModel, assignments: [{ id: 'essay' }], ...records }).toString();
  expect(panel).toContain(`>${count} việc<`);
  // The buttons hold their data as escaped JSON in an attribute. The ids are matched in the order
  // of the cards, so the order is tested too.
  expect([...panel.matchAll(/id&quot;:&quot;(\w+)/g)].map(([, id]) => id)).toEqual(cards);
});
