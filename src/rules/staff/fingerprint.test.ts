/*
 * Pins the exact fingerprint text of several actions. Each row gives an action, a payload and the
 * JSON that must follow the action and a colon, so a changed key order, default or trimming fails
 * here.
 */
import { expect, test } from 'vitest';
import { opFingerprint } from './fingerprint';

// A null `toUid` becomes empty text, `opId` plays no part, and a missing `mode` counts as
// `replace`.
test.each([
  ['staffHandoverAndStop', { toUid: null, uid: ' lan ' }, '{"uid":"lan","toUid":""}'],
  ['staffRestore', { uid: 'lan', opId: 'x' }, '{"uid":"lan"}'],
  [
    'classReassignStaff',
    { toUid: 'minh', classId: 'B1', effectiveFrom: '2026-03-10' },
    '{"classId":"B1","mode":"replace","toUid":"minh","fromUid":"","effectiveFrom":"2026-03-10"}',
  ],
  [
    'classRecordReview',
    { classId: 'B1', items: [{ path: 'attendance/a', v: 7, sessionId: '' }] },
    String.raw`{"classId":"B1","items":"[[\"attendance/a\",\"7\",\"\"]]"}`,
  ],
  [
    'subSessionRecord',
    { sessionId: 's', sessionNo: 3, taught: 'Unit 1 ', attendance: { b: 'present', a: 'late' } },
    String.raw`{"sessionId":"s","sessionNo":"3","taught":"Unit 1","homework":"","generalNote":"","attendance":"{\"b\":\"present\",\"a\":\"late\"}"}`,
  ],
  ['peopleUpsert', { uid: 'lan' }, '{"raw":"peopleUpsert"}'],
])('%s', (action, data, body) => {
  expect(opFingerprint(action, data)).toBe(`${action}:${body}`);
});
