/*
 * Checks what the signed user may see in the fixture data: own classes, learners, account records
 * and the rows `scope` lets through. Each case signs one user in through `fixtureCore` and
 * compares lists of ids, so both the choice and the order count. Tests that end a right write to
 * the store first and ask afterwards, since rights are read at the moment of the call.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureCore, memoryEnvironment } from '../../../../test/fixtures/local-provider';
import type { Unread } from '../../../common/record';
import type { CollectionName } from './collections';

// `scope('certificates')` throws while the environment's rules lack `OECertOps`, so this has to
// run before the tests.
beforeAll(() => loadScripts('cert-ops'));

// The parent gets WAY-01 twice because both linked children are enrolled there and `myClassIds`
// joins the lists without removing duplicates.
test.each([
  ['demo-admin', ['WAY-01', 'KID-01'], ['demo-hv-a', 'hv-chi', 'pe-dung', 'gv-hai']],
  ['demo-gv', ['WAY-01'], ['demo-hv-a', 'pe-dung']],
  ['demo-hv-a', ['WAY-01'], ['demo-hv-a']],
  ['demo-ph', ['WAY-01', 'WAY-01', 'KID-01'], ['demo-hv-a']],
  ['', [], []],
])('%s: own classes, and learners to be seen', (uid, classes, learners) => {
  const { rights } = fixtureCore(uid);
  expect(rights.myClassIds()).toEqual(classes);
  const all = ['demo-hv-a', 'hv-chi', 'pe-dung', 'gv-hai'];
  expect(all.filter((learner) => rights.allowedStudent(learner))).toEqual(learners);
});

test('a right ends with the link, the enrolment or the post that gave it', () => {
  const core = fixtureCore('demo-ph');
  core.write('familyLinks', 'demo-ph_demo-hv-a', { status: 'revoked' });
  core.write('enrollments', 'KID-01_demo-hv-b', { status: 'withdrawn' });
  expect(core.rights.myClassIds()).toEqual(['WAY-01']);
  expect([core.rights.allowedStudent('demo-hv-a'), core.rights.identityAllowed('demo-hv-a')]).toEqual([
    false,
    false,
  ]);
});

// The role check looks at the role alone, while the account checks also need an active session
// user and stored record. The own account is allowed before that question is asked.
test('an account that was stopped keeps its role but not the accounts of others', () => {
  const core = fixtureCore('demo-admin');
  core.write('users', 'demo-admin', { active: false });
  const { rights } = core;
  expect([rights.roleNeed(['admin']), rights.identityAdmin(), rights.identityAllowed('demo-gv')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(rights.identityAllowed('demo-admin')).toBe(true);
  // Trimming makes ' a ' and 'a' one id; ids with a slash or backslash are dropped.
  expect(rights.identityIds([' a ', 'a', 'b/c', '', 'd\\e', null])).toEqual(['a']);
  expect(rights.identityIds('a')).toEqual([]);
});

describe('the filter of a collection', () => {
  const found = (uid: string, collection: CollectionName, filters = {}) =>
    fixtureCore(uid)
      .scope(collection, filters)
      .map((row) => row.id);

  // Filters with an empty value are skipped, so `kind: ''` excludes nothing while `status:
  // 'draft'` still selects.
  test.each<[string, string, CollectionName, Unread, string[]]>([
    [
      'private certificate records stay private',
      'demo-admin',
      'certificates',
      {},
      ['cert-a', 'cert-old', 'cert-draft', 'cert-revoked'],
    ],
    ['families see visible certificates', 'demo-ph', 'certificates', {}, ['cert-a', 'cert-old']],
    ['classes are found without marks', 'demo-admin', 'classes', { q: 'kid' }, ['KID-01']],
    ['the first name that there is decides', 'demo-admin', 'materials', { q: 'dap AN' }, ['m-answers']],
    ['a class of somebody else gives nothing', 'demo-gv', 'sessions', { classId: 'KID-01' }, []],
    ['empty filters keep everything', 'demo-gv', 'materials', { kind: '', status: 'draft' }, ['m-draft']],
    ['without a user there is nothing', '', 'materials', {}, []],
  ])('%s', (_, uid, collection, filters, expected) => {
    expect(found(uid, collection, filters)).toEqual(expected);
  });

  test('certificates need their rules', () => {
    const core = fixtureCore('demo-hv-a', {
      ...memoryEnvironment(),
      rules: { ...globalThis, OECertOps: undefined },
    });
    expect(() => core.scope('certificates')).toThrow('Chưa nạp quy tắc chứng nhận.');
  });
});
