/*
 * Drives the curriculum cache with a plain object as the page, which holds the loaded tables and,
 * where a test needs it, the clock. A fake server hands out prepared answers one by one; the tests
 * then look at the number of requests, the reported status and the OE_ tables on the page. They
 * follow a table from its first request through sharing, expiry and failure to its removal when
 * the user changes. Staff tables are also loaded in two steps, to see how one programme's share is
 * merged into the whole.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import * as cache from './catalog-client';

/**
 * The client doesn't export its page type, so it is taken from the first parameter of bind.
 */
type Page = Parameters<typeof cache.bind>[0];

const learner = { uid: 'u1', role: 'hv' };
const admin = { uid: 'a1', role: 'admin' };
const scopeText = 'Phản hồi giáo trình không đúng phạm vi. Bấm Tải lại.';
const open = { sessions: [{ id: 's1', hwReleased: true }] };
/**
 * One session with unreleased homework is enough to make the loaded programme expire; with all of
 * them released it stays.
 */
const closed = {
  sessions: [
    { id: 's1', hwReleased: true },
    { id: 's2', hwReleased: false },
  ],
};

let page: Page;
beforeEach(() => {
  // The cache reads its time from this field, so a test moves the clock by assigning to it.
  page = { __oeCatalogNow: 0 };
});

/** A server that answers each request with the next answer; an error rejects. */
function server(...answers: unknown[]) {
  return vi.fn(async (_name: string, _payload: object) => {
    // Answers are used up in order. Once none is left the server answers undefined, so a request
    // too many doesn't pass for a good one.
    const answer = answers.shift();
    if (answer instanceof Error) throw answer;
    return answer;
  });
}
/**
 * The programme's code comes with spaces and in lower case on purpose: the cache has to store '
 * p04 ' as 'P04'.
 */
const classAnswer = (program: unknown) => ({ scope: 'learner', classId: 'K1', programId: ' p04 ', program });
const failure = (code: string, message = '') => Object.assign(new Error(message), { code });

test('two callers share one request, later ones need none', async () => {
  const call = server(classAnswer(open));
  const ask = () => cache.ensureLearner(page, { call, user: learner, classId: 'K1' });
  // Both calls start before the server has answered, so the second must join the first one's
  // request. Each of them is told of the change; the later call finds the table in place.
  expect(await Promise.all([ask(), ask()])).toEqual([
    { changed: true, status: 'ok' },
    { changed: true, status: 'ok' },
  ]);
  expect(await ask()).toEqual({ changed: false, status: 'ok' });
  expect(call.mock.calls).toEqual([['learnerCatalog', { classId: 'K1' }]]);
  expect(cache.programFor(page, 'K1')).toEqual(open);
  expect(cache.status(page, { classId: 'K1' })).toMatchObject({ programId: 'P04', closedHw: false });
});

// The last column counts all requests, the first load included. The limit is exact: at 59,999 ms
// the table still holds, at 60,000 ms it is asked for again. Another lesson asks again after 1 ms,
// whereas an empty lesson key doesn't count as another lesson.
test.each([
  ['the same lesson within the minute', 59_999, 'K1|2', 1],
  ['no lesson within the minute', 59_999, '', 1],
  ['another lesson', 1, 'K1|3', 2],
  ['the same lesson after a minute', 60_000, 'K1|2', 2],
])('closed homework, asked again for %s', async (_, at, lessonKey, requests) => {
  // The second answer is a failure, so a repeated request shows in the table as well as in the
  // count.
  const call = server(classAnswer(closed), failure('unavailable'));
  const ask = (key: string) =>
    cache.ensureLearner(page, { call, user: learner, classId: 'K1', lessonKey: key });
  await ask('K1|2');
  page.__oeCatalogNow = at;
  const again = ask(lessonKey);
  // Read before the new answer is in: the old programme stays readable while the request runs, and
  // goes only when that fails.
  expect(cache.programFor(page, 'K1')).toEqual(closed);
  await again;
  expect(call).toHaveBeenCalledTimes(requests);
  expect(cache.programFor(page, 'K1')).toEqual(requests === 1 ? closed : null);
});

test('a class without a programme is not asked again', async () => {
  const call = server(classAnswer(null));
  const ask = () => cache.ensureLearner(page, { call, user: learner, classId: 'K1' });
  // An answer without a programme is settled as 'empty', so the second call reports no change.
  expect([await ask(), await ask()]).toEqual([
    { changed: true, status: 'empty' },
    { changed: false, status: 'empty' },
  ]);
});

// A refusal has its own text, another failure shows the server's message if there is one, and an
// answer for class K2 to a question about K1 counts as a failure although the request itself
// succeeded.
test.each([
  [failure('functions/permission-denied'), 'Tài khoản không có quyền xem giáo trình này.'],
  [failure('internal', 'Máy chủ nghỉ'), 'Máy chủ nghỉ'],
  [failure('internal'), 'Không tải được giáo trình. Bấm Tải lại.'],
  [{ ...classAnswer(open), classId: 'K2' }, scopeText],
])('the failure %j stays until it is reopened', async (answer, error) => {
  const call = server(answer, classAnswer(open));
  const ask = () => cache.ensureLearner(page, { call, user: learner, classId: 'K1' });
  expect(await ask()).toEqual({ changed: true, status: 'error', error });
  // The good answer is still waiting in the server here. That the error comes back unchanged shows
  // that no second request was made.
  expect(await ask()).toEqual({ changed: false, status: 'error', error });
  cache.reopen(page);
  expect(await ask()).toEqual({ changed: true, status: 'ok' });
});

test('signing out drops the tables and the answers still under way', async () => {
  const events = new EventTarget();
  // bind does nothing on a page without addEventListener, so this page passes its listeners on to
  // a real event target.
  page = { addEventListener: (type, listener) => events.addEventListener(type, listener) };
  cache.bind(page);
  const signed = (detail: unknown) => events.dispatchEvent(new CustomEvent('oe-auth', { detail }));
  signed({ status: 'signed', user: admin });
  const call = server(
    { scope: 'staff', programId: 'P04', program: open, sourceWorkbook: 'book' },
    { scope: 'staff', programId: 'P05', program: open },
  );
  await cache.ensureStaff(page, { call, user: admin, programId: 'p04' });
  expect(page.OE_SESSIONS_CATALOG).toEqual({ programs: { P04: open }, sourceWorkbook: 'book' });
  // Not awaited, so that the sign-out falls between the request and its answer.
  const late = cache.ensureStaff(page, { call, user: admin, programId: 'P05' });
  // Any status but 'signed' counts as nobody, even though the event still carries the user.
  signed({ status: 'error', user: admin });
  // The late answer is reported as stale and must not bring back a table that the sign-out has
  // removed.
  expect(await late).toEqual({ changed: false, stale: true, status: '' });
  expect(Object.keys(page).filter((key) => key.startsWith('OE_'))).toEqual([]);
  expect(cache.status(page)).toEqual({ status: '' });
});

test('a parent who looks at another child starts anew', () => {
  const parent = (selectedStudentUid: string) => ({ uid: 'p', role: 'ph', selectedStudentUid });
  // The chosen child is part of the key for the role 'ph' only; for 'gv' the same field is ignored
  // and the last part stays empty.
  expect(cache.actorKey(parent('a'))).toBe('p|ph|a');
  expect(cache.actorKey({ ...parent('a'), role: 'gv' })).toBe('p|gv|');
  // Only a different key counts as a change: the second parent('a') gives false, while another
  // child or no user gives true.
  expect([parent('a'), parent('a'), parent('b'), null].map((user) => cache.syncActor(page, user))).toEqual([
    ...[true, false, true, true],
  ]);
});

test('teachers get the session map of a programme and nothing else', async () => {
  const call = server();
  const ask = (part: string, programId?: string) =>
    cache.ensureAux(page, { call, user: { uid: 'g', role: 'gv' }, part, programId });
  // Two different refusals, both without a request: a part that the role may not have, and a
  // session map asked for without a programme.
  expect(await ask('waitQueue', 'P04')).toEqual({ changed: false, refused: true, status: '' });
  expect(await ask('sessionMap')).toEqual({
    ...{ changed: true, status: 'error', error: 'Chọn lớp để tải giáo trình.' },
  });
  expect(call).not.toHaveBeenCalled();
});

/** Loads the whole table, then one programme's share of it. */
async function load(part: string, whole: object, share: object) {
  const call = server({ part, data: whole }, { part, programId: 'P04', data: share });
  await cache.ensureAux(page, { call, user: admin, part });
  await cache.ensureAux(page, { call, user: admin, part, programId: 'p04' });
  expect(call).toHaveBeenLastCalledWith('staffCatalogAux', { part, programId: 'P04' });
}

test('a programme’s share replaces the earlier one', async () => {
  // The sourceId of an item ties an entry in pilots to the programme whose sessions name it.
  const items = (sourceId: string) => ({ sessions: { s: { items: [{ sourceId }] } } });
  // The entry 'old' goes with P04's earlier items, and 'kept' stays because P05 names it. 'stray'
  // is left out, since no item in the new share names it. The share has no rebuiltFrom, so 'r1'
  // remains.
  await load(
    'sessionMap',
    {
      rebuiltFrom: 'r1',
      pilots: { old: 'm1', kept: 'm2' },
      programs: { P04: items('old'), P05: items('kept') },
    },
    { pilots: { new: 'm3', stray: 'm4' }, programs: { P04: items('new') } },
  );
  expect(page.OE_SESSION_MAP).toEqual({
    rebuiltFrom: 'r1',
    pilots: { kept: 'm2', new: 'm3' },
    programs: { P04: items('new'), P05: items('kept') },
  });
  // Rows belong to a programme by their p: the earlier P04 row is removed, P05 keeps its place and
  // the new P04 row is added at the end.
  await load(
    'waitQueue',
    { items: [{ p: 'P04' }, { p: 'P05' }] },
    { rebuiltFrom: 'r2', items: [{ p: 'P04', n: 1 }] },
  );
  expect(page.OE_WAIT_QUEUE).toEqual({ rebuiltFrom: 'r2', items: [{ p: 'P05' }, { p: 'P04', n: 1 }] });
  await load(
    'r4Coverage',
    { generatedAt: 'g', reasons: { a: 1 }, programs: { P05: {} } },
    { programs: { P04: {} } },
  );
  expect(page.OE_R4_COVERAGE).toEqual({
    generatedAt: 'g',
    reasons: { a: 1 },
    programs: { P04: {}, P05: {} },
  });
  // This table keeps its programmes in a list, so a share that brings an object instead leaves it
  // unchanged.
  await load('coverageUnits', { programs: [{ programId: 'P05' }] }, { programs: {} });
  expect(page.OE_COVERAGE_UNITS).toEqual({ programs: [{ programId: 'P05' }] });
});

// An answer marked as not ok, one for another part and one for another programme: each must be
// refused before anything is written.
test.each([
  { ok: false, part: 'waitQueue', programId: 'P04' },
  { part: 'sessionMap', programId: 'P04' },
  { part: 'waitQueue', programId: 'P05' },
])('the answer %j to another question changes no table', async (answer) => {
  const options = { call: server(answer), user: admin, part: 'waitQueue', programId: 'P04' };
  expect(await cache.ensureAux(page, options)).toEqual({ changed: true, status: 'error', error: scopeText });
  expect(page.OE_WAIT_QUEUE).toBeUndefined();
});

test('the goal of a programme is public', () => {
  page = { OE_CATALOG_PUBLIC: { programs: { P05: { goal: 'A2' } } } };
  // The code is trimmed and put in upper case before the lookup; an unknown programme gives an
  // empty string.
  expect([cache.publicGoal(page, ' p05'), cache.publicGoal(page, 'P20')]).toEqual(['A2', '']);
});
