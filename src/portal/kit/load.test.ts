/*
 * Checks when the answer of a load may still be shown and how its failure is told. The first test
 * starts a load, changes something before the answer is handled, and looks at which callback ran;
 * the others cover a visitor's load, a failing operation and the wording of a refusal.
 */
import { expect, test, vi } from 'vitest';
import { portalPage, signIn } from '../../../test/fixtures/portal-page';
import { changedMeanwhile } from '../../common/edits';
import { unconfirmed } from '../../common/outcome';
import { begin, load, refusalOf } from './load';

const teacher = { uid: 'gv1', role: 'gv' } as const;

test.each([
  ['nothing has changed', () => {}, true],
  ['a newer load runs', (page) => begin(page, '_schedReq'), false],
  ['another kind of load runs', (page) => begin(page, '_opsReq'), true],
  ['a watched counter has moved', (page) => begin(page, '_req'), false],
  ['another user is signed in', () => signIn({ uid: 'gv2', role: 'gv' }), false],
  ['nobody is signed in', () => signIn(null), false],
  [
    'the same user has signed out and in again',
    (page) => {
      // The uid is gv1 again by the time the answer is judged, so only a moved counter can reveal
      // the change.
      signIn(null);
      page.dropPrivilegedLoads();
      signIn(teacher);
    },
    false,
  ],
] satisfies [string, (page: Awaited<ReturnType<typeof portalPage>>) => void, boolean][])(
  'an answer when %s',
  async (_, meanwhile, shown) => {
    const page = await portalPage();
    signIn(teacher, { myClasses: async () => [{ id: 'A1' }] });
    const [done, failed] = [vi.fn(), vi.fn()];
    const loading = load(begin(page, '_schedReq', '_req'), (data) => data.myClasses(), { done, failed });
    // `load` has already called the provider by now and waits for its answer, so this runs before
    // `still` is consulted.
    meanwhile(page);
    await loading;
    expect(done.mock.calls).toEqual(shown ? [[[{ id: 'A1' }]]] : []);
    expect(failed).not.toHaveBeenCalled();
  },
);

test('what a visitor loads may be shown after the sign-in; a failure is told, also of an operation that is missing', async () => {
  const page = await portalPage();
  signIn(null);
  const still = begin(page, '_matMetaReq');
  signIn(teacher);
  // For a visitor neither the uid nor `_actorReq` is compared, only `_matMetaReq`.
  expect(still()).toBe(true);
  const failed = vi.fn();
  await load(begin(page, '_matMetaReq'), (data) => data.listMaterials(), { done() {}, failed });
  expect(failed).toHaveBeenCalledOnce();
});

// The anchored patterns prove that the last two errors speak without the lead, while the first is
// put after it and a colon.
test.each([
  [new Error('Lớp đã đủ chỗ.'), /^Chưa ghi danh được: Lớp đã đủ chỗ\.$/],
  [unconfirmed(null), /^Mất kết nối nên chưa rõ/],
  [changedMeanwhile([]), /^Chưa lưu: từ lúc bạn mở/],
])('only a refusal that needs it gets a lead: %s', (error, sentence) => {
  expect(refusalOf(error, 'Chưa ghi danh được', '')).toMatch(sentence);
});
