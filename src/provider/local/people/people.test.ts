/*
 * Runs the people reads on the fixture centre, as the administrator for searches, directories and
 * counts, and as a learner for refusals. Cases build a new core through `centre`, so none of them
 * depends on another. Rows are compared by id in exact order, which also pins the sorting by name.
 */
import { expect, test } from 'vitest';
import { fixtureCore } from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { peopleReads } from './people';

/**
 * `searchPeoplePage` reaches `listPeoplePage` by name through `core.call`, so the reads are put on
 * `core.operations` too, not just returned.
 */
function centre(uid = 'demo-admin') {
  const core = fixtureCore(uid);
  const data = peopleReads(core);
  Object.assign(core.operations, data);
  return { core, data };
}

test.each([
  [
    'everybody by name',
    {},
    ['demo-admin', 'demo-gv', 'hv-chi', 'gv-hai', 'demo-hv-a', 'demo-hv-b', 'demo-ph'],
  ],
  ['one role', { role: 'hv' }, ['hv-chi', 'demo-hv-a', 'demo-hv-b']],
  ['several roles', { roles: ['gv', 'ph'] }, ['demo-gv', 'gv-hai', 'demo-ph']],
  ['the stopped ones', { active: false }, []],
  ['a name without marks', { q: 'TRAN' }, ['demo-hv-a', 'demo-hv-b', 'demo-ph']],
  ['a whole e-mail address', { q: 'gv-hai@quilo.example' }, ['gv-hai']],
  ['a part of one', { q: '@quilo' }, []],
  ['a uid', { q: ' hv-chi ' }, ['hv-chi']],
])('finds %s', async (_, filters, expected) => {
  const { data } = centre();
  const found = await unchecked(data).searchUsersPage(filters);
  expect(found.rows.map((row) => row.id)).toEqual(expected);
  expect(found).toMatchObject({ search: true, total: expected.length });
});

test('the staff directory lists teachers unless another role is asked for', async () => {
  const { data } = centre();
  const uids = async (filters: object) => (await data.staffDirectory(filters)).rows.map((row) => row.uid);
  expect([await uids({}), await uids({ role: 'admin' })]).toEqual([['demo-gv', 'gv-hai'], ['demo-admin']]);
  // `listUsersPage` ignores `q`: the same text finds three accounts in a search, while here all
  // seven come back.
  expect((await unchecked(data).listUsersPage({ q: 'tran' })).rows).toHaveLength(7);
});

test('a staff profile is no way round the right to an account', async () => {
  const { data } = centre();
  expect(await data.getStaffProfile('demo-gv')).toMatchObject({ staffCode: 'GV01' });
  expect(await data.getStaffProfile('gv-hai')).toMatchObject({ name: 'Phạm Hải' });
  const learner = centre('demo-hv-a').data;
  // A refusal here is null, unlike `userOf`, which throws.
  expect(await learner.getStaffProfile('demo-gv')).toBeNull();
  expect(await learner.getStaffProfile('demo-hv-a')).toMatchObject({ name: 'Trần An' });
});

// An empty uid, one with a slash or backslash and another person's uid get the same message, so
// the answer does not tell which check failed.
test.each(['', 'a/b', 'a\\b', 'hv-chi'])('a learner is refused the account %j', async (uid) => {
  await expect(centre('demo-hv-a').data.userOf(uid)).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Không có quyền hồ sơ tài khoản demo.',
  });
});

test('people without an account', async () => {
  const { data } = centre();
  for (const q of ['vu', 'pe-dung'])
    expect((await data.searchPeoplePage({ kind: 'hv', q })).rows.map((row) => row.id)).toEqual(['pe-dung']);
  // The kind still applies when the text is a person's own id.
  expect((await data.searchPeoplePage({ kind: 'ph', q: 'pe-dung' })).rows).toEqual([]);
  // An empty kind switches the filter off, so 2 is the whole collection and 1 the staff in it.
  expect([await data.countPeople('staff'), await data.countPeople('')]).toEqual([1, 2]);
});

// The name matches in part, the staff code as a whole with case folded ("gv01" for "GV01"), and
// the title must be equal once folded.
test.each([
  [{ q: 'hai' }, ['gv-hai']],
  [{ q: 'gv01' }, ['demo-gv']],
  [{ title: 'Không ai có' }, []],
  [{ status: 'inactive' }, []],
])('the staff directory is narrowed by %j', async (filters, uids) => {
  expect((await centre().data.staffDirectory(filters)).rows.map(({ uid }) => uid)).toEqual(uids);
});
