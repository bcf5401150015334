/*
 * Runs the curriculum loading on a real portal page, with only the provider's `callReadOp`
 * replaced. Each test signs someone in through `pageOf`, drives the page with `sync` or `updated`,
 * and then looks at the banner and the calls made. The cache is a global that outlives a single
 * test, so the tests depend on who is signed in as well as on the page.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import type { SignedUser } from '../../../provider/contract';
import type { Patch, Portal } from '../../portal';
import { updated } from './catalog';

beforeAll(() => loadScripts('catalog-ops', 'catalog-client', 'session-content'));
// The last test fakes the clock, and faked timers would stay on for whatever runs after it.
afterEach(() => vi.useRealTimers());

/**
 * Homework not yet released is what has the catalogue asked for again after a while.
 */
const closedHomework = { sessions: [{ id: 'row-1', no: '1', hwReleased: false }] };

/**
 * The query is spread in last, so an answer carries the same class or programme that it was asked
 * for.
 */
function answerTo(name: string, query: object): object {
  if (name === 'learnerCatalog')
    return { scope: 'learner', programId: 'P05', program: closedHomework, ...query };
  return name === 'staffCatalog'
    ? { scope: 'staff', program: { sessions: [] }, ...query }
    : { data: {}, ...query };
}

/**
 * The mock is handed back so that a test can queue a single failure or a pending answer ahead of
 * the usual ones.
 */
async function pageOf(user: Partial<SignedUser>, state: Patch) {
  const callReadOp = vi.fn().mockImplementation(async (name, query) => answerTo(name, query));
  signIn(user, { callReadOp });
  const fbClasses = [
    { id: 'A', programId: 'P05' },
    { id: 'W', programId: 'p16' },
  ];
  return { callReadOp, page: await portalPage({ fbClasses, ...state }) };
}

/**
 * The wait for the render matters, as the state set at the end of a sync brings another pass.
 */
async function sync(page: Portal): Promise<void> {
  await page.syncCatalog();
  await rendered(page);
}

test('each programme in view is asked for once, and a pass at rest draws nothing', async () => {
  const { page, callReadOp } = await pageOf({ uid: 'gv1', role: 'gv' }, { page: 'gvClass', gvClass: 'A' });
  await sync(page);
  page.setState({ page: 'gvHome' });
  await rendered(page);
  await sync(page);
  // Two calls for each programme, one for its catalogue and one for its session map. The home page
  // shows both classes, yet P05 is not asked for again, and `p16` goes out in capitals.
  expect(callReadOp.mock.calls.map(([, { programId }]) => programId)).toEqual(['P05', 'P05', 'P16', 'P16']);
  const setState = vi.spyOn(page, 'setState');
  await page.syncCatalog();
  expect([page.state.catStatus, setState.mock.calls]).toEqual(['ok', []]);
});

test('a page that needs no curriculum does not wait for that of the page before', async () => {
  const { page, callReadOp } = await pageOf({ uid: 'gv3', role: 'gv' }, { page: 'gvHome' });
  // An answer that never comes keeps the status at loading, so only the change of page can end it.
  callReadOp.mockReturnValue(new Promise(() => {}));
  page.syncCatalog();
  await rendered(page);
  expect(page.catalogBanner().loading).toBe(true);
  page.setState({ page: 'lmsLesson' });
  await rendered(page);
  await sync(page);
  expect(page.catalogBanner().loading).toBe(false);
});

// The first column names the case and is also the user's id, so the second case doesn't start from
// what the first left in the cache.
test.each<[string, (page: Portal) => void]>([
  ['its retry', (page) => page.catalogBanner().retry()],
  [
    'its person comes back',
    (page) => {
      page._staleReq += 1;
    },
  ],
])('a failure stays in the banner until %s', async (uid, act) => {
  const { page, callReadOp } = await pageOf({ uid, role: 'gv' }, { page: 'gvClass', gvClass: 'A' });
  callReadOp.mockRejectedValueOnce({ code: 'unavailable' });
  await sync(page);
  // This pass must not ask again: the failure is still up to date, and the banner has to keep it.
  updated(page);
  await rendered(page);
  expect(page.catalogBanner().error).toBe('Không tải được giáo trình. Bấm Tải lại.');
  act(page);
  updated(page);
  await rendered(page);
  await sync(page);
  // Two calls at first, of which one fails, then one more: what was answered is not fetched again.
  expect([page.state.catStatus, callReadOp.mock.calls.length]).toEqual(['ok', 3]);
});

test('a learner reads the homework without what it asks of the assistants', async () => {
  const { page } = await pageOf({ uid: 'hv1', role: 'hv' }, { page: 'lmsLesson' });
  // The middle line speaks to the assistants, and only that line may go.
  const hw = 'Làm trang 12.\nTrợ giảng in worksheet trước giờ.\nHọc từ mới.';
  expect(page.learnerHwBlock({ no: '3', hw, hwReleased: true })).toBe('Làm trang 12.\nHọc từ mới.');
});

test('a refusal ends with the classes that it was given for, also one that comes late', async () => {
  const { page, callReadOp } = await pageOf({ uid: 'gv4', role: 'gv' }, { page: 'gvClass', gvClass: 'A' });
  const refusal = { code: 'permission-denied' };
  const changed = () => page.askFeatures(({ classesChanged }) => classesChanged?.(page, ['A']));
  callReadOp.mockRejectedValueOnce(refusal);
  await sync(page);
  expect(page.catalogBanner().error).toBe('Tài khoản không có quyền xem giáo trình này.');
  // Stands in until the promise below hands over its `reject`, which lets the test choose when the
  // refusal arrives.
  let refuse = (_: object) => {};
  callReadOp.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  changed();
  const late = page.syncCatalog();
  await rendered(page);
  // The classes change while the request is still open, so the refusal that follows belongs to the
  // earlier set and must not reach the banner.
  changed();
  refuse(refusal);
  await late;
  await sync(page);
  expect(page.catalogBanner()).toMatchObject({ loading: false, error: '' });
});

test('closed homework is asked for again each minute, only while the learner stays on the lesson', async () => {
  const { page, callReadOp } = await pageOf(
    { uid: 'hv1', role: 'hv' },
    { page: 'lmsLesson', lmsClassId: 'A', lmsSession: 0 },
  );
  // Faked only after the page is set up. `Date` has to be among them, because the wait is worked
  // out from the age of the answer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await sync(page);
  // The wait is a minute plus 40 ms, so this is just long enough for the second call.
  await vi.advanceTimersByTimeAsync(60_040);
  expect(callReadOp).toHaveBeenCalledTimes(2);
  page.setState({ page: 'home' });
  await rendered(page);
  // A timer left over from the lesson may still fire here, but it finds the learner on another
  // page and asks for nothing.
  await vi.advanceTimersByTimeAsync(180_000);
  expect(callReadOp).toHaveBeenCalledTimes(2);
});
