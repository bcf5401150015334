/*
 * Checks the figures on the administrator's home page by rendering it for a handful of sessions
 * and reading the numbers back out of the text. Sessions are placed relative to the current time,
 * since the page reads the clock itself.
 */
import { expect, test } from 'vitest';
import type { SessionView } from '../../../runtime/phone';
import { sessionView } from '../../../runtime/phone';
import { emptyModel } from '../../model';
import { adminHome } from './admin';

const minute = 60_000;

/** A session that starts in so many minutes and lasts an hour. */
function session(id: string, wait: number, more: object = {}): SessionView {
  // Shifts the instant by seven hours, so that the UTC text reads as Vietnam's wall clock: 20:00
  // UTC gives 03:00 of the next day, date included.
  const at = (ms: number) => new Date(ms + 7 * 60 * minute).toISOString();
  const start = at(Date.now() + wait * minute);
  const raw = {
    id,
    classId: 'A1-07',
    date: start.slice(0, 10),
    room: 'Phòng 201',
    staffUid: 'gv-1',
    ...more,
  };
  const view = sessionView(raw);
  if (!view) throw new Error('no session');
  // Ending at midnight keeps the session upcoming whatever the hour of the run. The start loses
  // its seconds, which can bring it up to a minute nearer; 62 minutes therefore still fall outside
  // the hour.
  return { ...view, start: start.slice(11, 16), end: '24:00' };
}

const off = { status: 'cancelled' };

test.each<
  [string, readonly SessionView[], { soon: number; makeups: number; roomless: number; tasks: number }]
>([
  ['nothing', [], { soon: 0, makeups: 0, roomless: 0, tasks: 0 }],
  [
    'under way, soon, later',
    [session('a', -1), session('b', 30), session('c', 62)],
    { soon: 1, makeups: 0, roomless: 0, tasks: 0 },
  ],
  ['without a room', [session('a', 1, { room: '' })], { soon: 1, makeups: 0, roomless: 1, tasks: 0 }],
  [
    'with a room by its id alone',
    [session('a', 1, { room: '', roomId: 'r' })],
    { soon: 1, makeups: 0, roomless: 0, tasks: 0 },
  ],
  [
    'cancelled and made up',
    [session('a', 1, { ...off, makeupBy: 'b' }), session('b', 2, { makeupOf: 'a' })],
    { soon: 1, makeups: 1, roomless: 0, tasks: 0 },
  ],
  [
    'cancelled like its make-up: one task, not two',
    [session('a', 1, { ...off, makeupBy: 'b' }), session('b', 2, { ...off, makeupOf: 'a' })],
    { soon: 0, makeups: 0, roomless: 0, tasks: 1 },
  ],
])('the centre at a glance: %s', (_, sessions, expected) => {
  const text = adminHome({ ...emptyModel, sessions })
    .toString()
    .replace(/<[^>]*>/g, ' ');
  // Tags have become spaces, so the figure is the first number behind its label. A missing label
  // gives NaN and fails the comparison.
  const after = (label: string) => Number(new RegExp(`${label}\\s+(\\d+)`).exec(text)?.[1]);
  expect({
    soon: after('Lớp sắp bắt đầu'),
    makeups: after('Ca bù đã xếp'),
    roomless: after('Buổi thiếu phòng'),
    tasks: Number(/(\d+) tác vụ/.exec(text)?.[1]),
  }).toEqual(expected);
});
