/*
 * Checks how attendance rows and session logs are matched to dated sessions, on one fixed clock
 * and a small shared set of sessions and records. The first test reads stored confirmations; the
 * table then sends review items through the decision, from each refusal to an accepted round. The
 * shared fixtures are only read, so the cases do not depend on their order.
 */
import { expect, test } from 'vitest';
import { decideRecordReview, recordCheck } from './record-review';

const now = Date.UTC(2026, 2, 2, 3); // 10:00 on 2 March in Vietnam
/**
 * At 10:00 the second session is just beginning, which already counts as in progress; the third
 * begins at 18:00.
 */
const sessions = [
  { id: 'past', date: '2026-03-01', startMin: 540, endMin: 600, status: 'scheduled' },
  { id: 'running', date: '2026-03-02', startMin: 600, endMin: 660, status: 'scheduled' },
  { id: 'later', date: '2026-03-02', startMin: 1080, endMin: 1140, status: 'scheduled' },
  { id: 'off', date: '2026-03-01', startMin: 540, endMin: 600, status: 'cancelled' },
];
/**
 * The first two records lack a session and need a confirmation, while the third carries its own
 * link.
 */
const records = [
  { path: 'attendance/a', sessionNo: 3, v: 7 },
  { path: 'sessionLogs/b', sessionNo: 4, sessionId: '', v: 8 },
  { path: 'sessionLogs/c', sessionNo: 5, sessionId: 'past', v: 9 },
];

test('a confirmation counts until its record is written again', () => {
  // The first confirmation matches version 7. The second was made for version 6 while the record
  // is now at 8, so it is stale. The third is ignored, because that record's own link to 'past'
  // comes first.
  const docs = {
    'attendance/a': { v: 7, sessionId: 'running', sessionNo: 3 },
    'sessionLogs/b': { v: 6, sessionId: 'running', sessionNo: 4 },
    'sessionLogs/c': { v: 9, sessionId: 'off', sessionNo: 5 },
  };
  // The null entry is skipped. The record without a number or version is counted, but its NaN does
  // not reach the list of numbers, hence two records and only [4].
  expect(recordCheck([...records, { path: 'attendance/d' }, null], { docs })).toEqual({
    unmappedCount: 2,
    unmappedNos: [4],
    unmappedDocs: [
      { path: 'sessionLogs/b', sessionNo: 4, v: 8, stale: true },
      { path: 'attendance/d', sessionNo: Number.NaN, v: null, stale: false },
    ],
    linked: { running: true, past: true },
  });
});

/**
 * By default an item names the first record at its current version, so each case spells out only
 * what differs.
 */
const item = (sessionId: string, path = 'attendance/a', v = 7) => ({ path, v, sessionId });
const stale = (reason: string) => ({ ok: false, reason, stale: true });
const refused = (reason: string) => ({ ok: false, reason });

// Some rows also fix the order of the checks: the 301 items are all the same record, yet the limit
// answers before the check for repeats. In the clash, record 3 is put on a session that a linked
// record already holds as number 5. In the last row an empty session id is accepted as belonging
// to none.
test.each([
  ['nothing', [], refused('Chưa chọn bản ghi nào để đối chiếu.')],
  [
    '301 records',
    Array.from({ length: 301 }, () => item('')),
    refused('Quá nhiều bản ghi một lượt (tối đa 300).'),
  ],
  ['one twice', [item(''), item('')], refused('Bản ghi lặp trong lượt đối chiếu.')],
  [
    'a vanished one',
    [item('', 'attendance/x')],
    stale('Bản ghi attendance/x không còn hoặc không thuộc lớp — xem lại.'),
  ],
  [
    'a linked one',
    [item('', 'sessionLogs/c', 9)],
    stale('Bản ghi sessionLogs/c đã nối buổi lịch — không cần đối chiếu.'),
  ],
  [
    'one written since',
    [item('', 'attendance/a', 6)],
    stale('Bản ghi attendance/a đã đổi sau lúc xem — xem lại trước khi xác nhận.'),
  ],
  ['a strange session', [item('x')], refused('Buổi được chọn không thuộc lớp.')],
  ['a cancelled session', [item('off')], refused('Không ánh xạ vào buổi đã hủy.')],
  [
    'a session to come',
    [item('later')],
    refused('Buổi 2026-03-02 chưa diễn ra — bản ghi không thể thuộc buổi đó.'),
  ],
  [
    'a session with another number',
    [item('past')],
    refused('Buổi 2026-03-01 bị ánh xạ vào nhiều số buổi (3, 5) — một buổi lịch chỉ ứng với một số buổi.'),
  ],
  [
    'a running session',
    [item('running'), item('', 'sessionLogs/b', 8)],
    {
      ok: true,
      count: 2,
      docs: {
        'attendance/old': { v: 1, sessionId: 'past', sessionNo: 1 },
        'attendance/a': { v: 7, sessionId: 'running', sessionNo: 3 },
        'sessionLogs/b': { v: 8, sessionId: '', sessionNo: 4 },
      },
    },
  ],
])('reviewing %s', (_, items, answer) => {
  // This earlier confirmation has no current record; it must still survive into the accepted
  // answer.
  const review = { docs: { 'attendance/old': { v: 1, sessionId: 'past', sessionNo: 1 } } };
  expect(decideRecordReview(items, records, sessions, review, now)).toEqual(answer);
  // The decision works on a copy, so the review passed in keeps its single entry.
  expect(Object.keys(review.docs)).toEqual(['attendance/old']);
});
