/*
 * Checks the gate on emulator sets, the reading of those sets from environment variables, and the
 * calls that pass through both the gate and the list of names. The gate cases compare the complete
 * list of reasons in order, so a new or reordered reason changes the expected values here.
 */
import { expect, test, vi } from 'vitest';
import * as rules from './trusted-calls';

/**
 * Without a host the endpoint is read as this machine.
 */
const suite = (functions: number, firestore: number, auth: number, host?: string) => ({
  projectId: 'quilo-test',
  functions: { host, port: functions },
  firestore: { host, port: firestore },
  auth: { host, port: auth },
});
const isolated = suite(15001, 28080, 29099);

// Three ports that are each known but come from different sets still fail; the reasons then
// measure them against `FN_PORTS`, where only firestore differs.
test.each([
  ['the isolated emulators', isolated, []],
  ['the demonstration, by name', suite(15491, 18491, 19491, 'localhost'), []],
  ['the bracketed address', suite(15101, 18380, 19399, '[::1]'), []],
  [
    'nothing',
    null,
    ['missing-project', 'missing-endpoint:functions', 'missing-endpoint:firestore', 'missing-endpoint:auth'],
  ],
  [
    'the default project',
    { ...isolated, projectId: 'kinf-pplbqp-bpzevit-rtnfo' },
    ['dev-project:kinf-pplbqp-bpzevit-rtnfo'],
  ],
  [
    "a development port on every host's address",
    { ...isolated, functions: { host: '0.0.0.0', port: 8080 } },
    ['non-local-host:functions:0.0.0.0', 'dev-port:functions:8080', 'not-fn-port:functions:8080!=15001'],
  ],
  ['ports of two sets', suite(15001, 18380, 29099), ['not-fn-port:firestore:18380!=28080']],
])('gate for %s', (_, emulators, reasons) => {
  expect(rules.resolve(emulators)).toMatchObject({ ok: reasons.length === 0, reasons });
});

// The auth variable has no port and therefore gives null, while the bracketed address keeps its
// inner colons.
test('reads the emulators from an environment', () => {
  const env = {
    GCLOUD_PROJECT_ID: 'quilo-test',
    FUNCTIONS_EMULATOR_HOST: '[::1]:15001',
    FIRESTORE_EMULATOR_HOST: '127.0.0.1:28080',
    FIREBASE_AUTH_EMULATOR_HOST: '127.0.0.1',
  };
  expect(rules.fromEnv(env)).toEqual({
    projectId: 'quilo-test',
    functions: { host: '[::1]', port: 15001 },
    firestore: { host: '127.0.0.1', port: 28080 },
    auth: null,
  });
});

// `dropAll` is off the list in both of its calls, but without emulators the gate's message comes
// first. Neither refusal may reach `invoke`.
test('calls only trusted operations, and only behind the gate', async () => {
  const invoke = vi.fn(async (name: string, payload: unknown) => ({ name, payload }));
  await expect(rules.callOrReject({ name: 'dropAll', emu: null, invoke })).rejects.toThrow(
    'Cần backend tin cậy (Functions 15001 / Firestore 28080 / Auth 29099). «dropAll» không gọi cloud, không gắn emulator dev 8080. missing-project, ',
  );
  await expect(rules.callOrReject({ name: 'dropAll', emu: isolated, invoke })).rejects.toThrow(
    'Callable không nằm trong danh sách tin cậy: dropAll',
  );
  expect(invoke).not.toHaveBeenCalled();
  await expect(rules.callOrReject({ name: 'certList', emu: isolated })).rejects.toThrow('Thiếu hàm gọi');
  await expect(rules.callOrReject({ name: 'certList', emu: isolated, invoke })).resolves.toEqual({
    name: 'certList',
    payload: {},
  });
  // A name entered twice lowers this count, and an added or removed one changes it.
  expect(new Set(rules.ALLOWED).size).toBe(57);
});
