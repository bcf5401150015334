/*
 * Checks by table which configuration, settings and script paths the start accepts. The small
 * builders return a function instead of a result, so that a throw happens inside `expect`.
 * `config` and `proof` lay one change over input that is otherwise valid, which leaves a refusal a
 * single cause.
 */
import { expect, test } from 'vitest';
import { localOperationalSettings as settings } from '../../../host/backend/operational-settings';
import { cloudProject, cloudWebApp } from '../../settings';
import { productionPath, validateConfig, validateLoadOrder, validateSettings } from './configuration';

const config = (change: object) => () =>
  validateConfig({ ...cloudWebApp, projectId: cloudProject, ...change });
const proof = (change: object) => () =>
  validateSettings({ ...settings, keyReferenceProof: { ...settings.keyReferenceProof, ...change } });
/**
 * Gives no proof at all, so false passes and true is refused.
 */
const flag = (materialReferenceKeyReady: unknown) => () =>
  validateSettings({ policy: 'read-only', capabilities: { materialReferenceKeyReady } });

// Twenty characters are the shortest key that passes, and nineteen are refused in the next table.
// Capitals in the application id pass because the pattern ignores case.
test.each([
  ['the build’s own configuration', config({})],
  ['capitals in the application id', config({ appId: '1:12:WEB:ABCDEF', apiKey: 'k'.repeat(20) })],
  ['no capability and no proof', flag(false)],
  ['the capability with its proof', proof({})],
])('%s passes, frozen', (_, check) => {
  expect(Object.isFrozen(check())).toBe(true);
});

test.each([
  ['a short key', config({ apiKey: 'k'.repeat(19) }), 'không khớp'],
  ['an application id of no web app', config({ appId: '1:12:android:ab' }), 'không khớp'],
  ['another project', config({ projectId: 'other' }), 'không khớp'],
  ['another sign-in domain', config({ authDomain: 'other.example' }), 'không khớp'],
  ['another bucket', config({ storageBucket: 'other' }), 'không khớp'],
  ['no settings', () => validateSettings(null), 'chỉ đọc'],
  ['another policy', () => validateSettings({ ...settings, policy: 'write' }), 'chỉ đọc'],
  ['a flag that is a text', flag('false'), 'chỉ đọc'],
  ['the capability without a proof', flag(true), 'chỉ đọc'],
  ['a look that read a field', proof({ fieldsReturned: ['key'] }), 'chỉ đọc'],
  ['a look that wrote', proof({ businessWrites: 1 }), 'chỉ đọc'],
  ['a look at the key itself', proof({ keyValidity: 'VALID' }), 'chỉ đọc'],
  ['a look without a time', proof({ documentUpdateTime: null }), 'chỉ đọc'],
  [
    'a provider that is not last',
    () => validateLoadOrder(['auth.js', 'programs.js']),
    'thiếu auth.js ở cuối',
  ],
  ...['a/b.js', '..', 'a\\b.js', '%2E%2e', 7].map(
    (entry) => [`the entry ${entry}`, () => productionPath(entry), 'đường dẫn'] as const,
  ),
] as const)('%s is refused', (_, check, words) => {
  // `toThrow` looks for a text anywhere in the message, so a fragment is enough. It tells which
  // check refused, not which field.
  expect(check).toThrow(words);
});
