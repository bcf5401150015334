/*
 * Fixes the exact text of `opFingerprint` for each kind of action, down to key order and null
 * against empty text. Stored texts are compared with new ones, so an expectation that has to be
 * edited here means old fingerprints would stop matching.
 */
import { expect, test } from 'vitest';
import { opFingerprint } from './fingerprint';

const form = { classId: 'K1', date: '2026-09-21', start: '18:00', end: '19:30', staffUid: 'u1', room: 'P1' };
/**
 * `rest` is the form without its times, so that a row can give minutes instead and still expect
 * the same text.
 */
const { start, end, ...rest } = form;
/**
 * Shared by the create rows and the full move, which puts the same six keys in the same order
 * after `sessionId`.
 */
const created =
  '"classId":"K1","date":"2026-09-21","startMin":"1080","endMin":"1170","staffUid":"u1","room":"P1"';
const makeup = { fromSessionId: 's1', date: '2026-09-21', start: '18:00', end: '19:30' };
const expectation = {
  date: '2026-09-21',
  startMin: 1080,
  endMin: 1170,
  staffUid: 'u1',
  roomKey: 'id:R1',
};

test.each([
  ['sessionCreate', form, `{${created}}`],
  ['sessionCreate', { ...rest, startMin: 1080, endMin: 1170 }, `{${created}}`],
  ['sessionCreate', { ...form, opId: 'x', ackClash: 'y', campusId: 'c', roomId: '' }, `{${created}}`],
  [
    'sessionCreate',
    { roomId: ' R1 ', seriesId: 'k', contentSessionNo: 3, ...form },
    `{${created},"contentSessionNo":"3","seriesId":"k","roomId":"R1"}`,
  ],
  [
    'sessionCreate',
    { classId: 'K1', start: ' 25:00' },
    '{"classId":"K1","date":"","startMin":"25:00","endMin":null,"staffUid":"","room":""}',
  ],
  [
    'sessionMove',
    { sessionId: 's1', start: '18:00', staffUid: undefined, room: null },
    '{"sessionId":"s1","classId":null,"date":null,"startMin":"1080","endMin":null,"staffUid":null,"room":""}',
  ],
  [
    'sessionMove',
    { ...form, sessionId: 's1', roomId: '', expect: expectation, notPast: true },
    `{"sessionId":"s1",${created},"roomId":"","expect":"2026-09-21|1080|1170|u1|id:R1","notPast":"1"}`,
  ],
  [
    'sessionCancel',
    { reason: ' Mưa "lớn"\n', sessionId: 's1' },
    '{"sessionId":"s1","reason":"Mưa \\"lớn\\""}',
  ],
  [
    'sessionMakeup',
    makeup,
    '{"fromSessionId":"s1","date":"2026-09-21","startMin":"1080","endMin":"1170","staffUid":"","room":"","contentSessionNo":""}',
  ],
  [' other ', { sessionId: 's1' }, '{"_unknown":"other"}'],
  ['', undefined, '{"_unknown":""}'],
])('%s %j', (action, payload, body) => {
  // The action stands before the colon as it came, blanks included, while `_unknown` holds it
  // trimmed.
  expect(opFingerprint(action, payload)).toBe(`${action}:${body}`);
});
