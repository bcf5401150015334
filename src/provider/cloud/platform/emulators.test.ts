/*
 * Feeds pairs of enrolment and people sets to `localBackend` and compares the Firestore and
 * storage ports it picks, or null for a refusal. The default set is a demo project on the local
 * host, so a row need only state what departs from it. In the row of mixed ports, 18380 and 19691
 * are both known, but no known triple holds them together.
 */
import { expect, test } from 'vitest';
import { type EmulatorSet, localBackend } from './emulators';

const set = (firestore: number, auth: number, functions: number, more: EmulatorSet = {}): EmulatorSet => ({
  projectId: 'demo-quilo',
  firestore: { port: firestore },
  auth: { port: auth },
  functions: { port: functions },
  ...more,
});
const storage = { port: 19481 };

test.each<readonly [string, EmulatorSet | undefined, EmulatorSet | undefined, unknown]>([
  ['no set: the everyday emulators', undefined, undefined, [8080, 9199]],
  ['an isolated set without storage', set(18380, 19399, 15101), undefined, [18380, undefined]],
  ['a set on the everyday ports', set(8080, 9099, 15101), undefined, null],
  ['ports of two sets mixed', set(18380, 19691, 15101), undefined, null],
  [
    'the centre’s own project',
    set(18380, 19399, 15101, { projectId: 'orvane-english-center' }),
    undefined,
    null,
  ],
  ['another machine', set(18380, 19399, 15101, { auth: { host: '0.0.0.0', port: 19399 } }), undefined, null],
  ['a set that needs storage and has none', set(18471, 19471, 15471), undefined, null],
  ['the same with storage', set(18471, 19471, 15471, { storage }), undefined, [18471, 19481]],
  [
    'storage outside a demo project',
    set(18380, 19399, 15101, { storage, projectId: 'mine' }),
    undefined,
    null,
  ],
  ['the people set after a refused one', set(8080, 9099, 0), set(18280, 19299, 0), [18280, undefined]],
])('%s', (_, enrolment, people, ports) => {
  const backend = localBackend(enrolment, people);
  // A refusal stays null, while a backend without storage yields undefined in second place.
  expect(backend && [backend.firestore.port, backend.storage?.port]).toEqual(ports);
});
