/*
 * Covers the locks that keep a room for one slot: when a lock stands in the way, what a create
 * returns, and how sessions are picked by date. Locks match on their text alone, so an overlapping
 * slot or a room in another case counts as free.
 */
import { expect, test } from 'vitest';
import { buildCreateBatch, checkSlotFree, sessionsInRange } from './room-slots';

const slot = { date: '2026-09-21', slot: '18:00–19:30', room: 'P1' };
/**
 * Has no room, date or slot of its own, so it can match by its id alone.
 */
const held = { id: 'P1_2026-09-21_18:00–19:30', sessionId: 's1' };
const refusal = 'Chỗ phòng/giờ đã khóa cho buổi khác';

test.each([
  ['held, by its id', held, slot, refusal],
  ['held, by its fields', { ...slot, sessionId: 's1' }, { ...slot, room: ' P1 ' }, refusal],
  ['held by the session itself', held, { ...slot, sessionId: 's1' }, null],
  ['another slot that overlaps', held, { ...slot, slot: '18:30–20:00' }, null],
  ['a room written otherwise', held, { ...slot, room: 'p1' }, null],
])('a slot that is %s', (_, lock, wanted, answer) => {
  expect(checkSlotFree([null, lock], wanted)).toBe(answer);
});

test('a session is created with its lock', () => {
  const id = 'K1_2026-09-21_18:00–19:30';
  // The class keeps its blank in the session, but the id is built from trimmed parts.
  expect(buildCreateBatch({ ...slot, classId: ' K1' })).toEqual({
    ok: true,
    session: { ...slot, id, classId: ' K1', staffUid: '', status: 'scheduled' },
    lock: { ...slot, id: held.id, sessionId: id },
  });
  expect(buildCreateBatch({ ...slot, classId: 'K2', locks: [held] })).toEqual({ ok: false, reason: refusal });
});

test('a range may be open at either end', () => {
  const sessions = [{ date: '2026-09-20' }, { date: '2026-09-21' }, {}, { date: '2026-09-22' }];
  const days = (from?: string, to?: string) => sessionsInRange(sessions, from, to).map(({ date }) => date);
  expect(days('2026-09-21')).toEqual(['2026-09-21', '2026-09-22']);
  // A missing date reads as empty text, which sorts before any day: it passes an upper bound but
  // not a lower one.
  expect(days('', '2026-09-21')).toEqual(['2026-09-20', '2026-09-21', undefined]);
});
