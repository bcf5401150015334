import { beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import { begin } from '../../kit/load';

beforeAll(() =>
  loadScripts(
    ...['family-watch-ops', 'rights-watch-ops', 'ph-view', 'auth-session-ops', 'materials-context'],
    'schedule-ops',
  ),
);

const link = (studentUid: string, status: 'active' | 'ended' = 'active') => ({
  id: `ph1_${studentUid}`,
  studentUid,
  status,
});
const names: Readonly<Record<string, string>> = { an: 'Trần An', binh: 'Trần Bình' };

/** A provider that answers about a child when it is told to. */
function family(selectedStudentUid = '') {
  const waiting: Record<string, () => void> = {};
  const selectChild = vi.fn(async (_uid: string) => {});
  const myClasses = vi.fn(async (): Promise<{ id: string }[]> => []);
  const watchMyMembership = vi.fn(() => () => {});
  signIn(
    { uid: 'ph1', role: 'ph', selectedStudentUid },
    {
      selectChild,
      watchMyMembership,
      progressOf: (uid) => new Promise((answer) => (waiting[uid] = () => answer({ uid: uid }))),
      userOf: async (uid) => ({ id: uid, uid, name: names[uid] }),
      myClasses,
      listSessionsRange: async () => [],
      myFamilyLinks: async () => [link('an'), link('binh')],
      watchMyFamilyLinks: () => () => {},
      watchMyUser: () => () => {},
    },
  );
  const asked = (uid: string) => vi.waitFor(() => expect(waiting[uid]).toBeDefined());
  const answer = async (uid: string) => {
    await asked(uid);
    waiting[uid]?.();
    await new Promise((done) => setTimeout(done));
  };
  return { selectChild, myClasses, watchMyMembership, asked, answer };
}

test('only the child chosen last reaches the page', async () => {
  const { asked, answer } = family();
  const page = await portalPage({ fbLinks: [link('an'), link('binh')] });
  page.loadChildProgress('an');
  await asked('an');
  page.loadChildProgress('binh');
  await answer('binh');
  await answer('an');
  await rendered(page);
  expect(page.state).toMatchObject({
    phChild: 'binh',
    fbProgress: { uid: 'binh' },
    phChildUser: { name: 'Trần Bình' },
    fbLinks: [{ studentUid: 'an' }, { studentUid: 'binh', childName: 'Trần Bình' }],
  });
});

test('a child whose link ends gives way to the next one; its return takes the notice away', async () => {
  const { answer } = family();
  const page = await portalPage({ phChild: 'an', fbLinks: [link('an'), link('binh')] });
  page.startFamilyWatch();
  page.onFamilyLinksChanged([link('an', 'ended'), link('binh')]);
  await rendered(page);
  expect(page.state).toMatchObject({
    phChild: 'binh',
    phLostChildUid: 'an',
    familyNotice:
      'Trung tâm vừa thay đổi liên kết gia đình. Bạn không còn xem được dữ liệu của học viên vừa mở.',
  });
  await answer('binh');
  await rendered(page);
  expect(page.state.fbProgress).toEqual({ uid: 'binh' });
  page.onFamilyLinksChanged([link('an'), link('binh')]);
  await rendered(page);
  expect(page.state).toMatchObject({ phChild: 'binh', phLostChildUid: '', familyNotice: '' });
});

test('of children changed quickly the last one stays, and no class of another shows under its name', async () => {
  const { selectChild, myClasses, answer } = family('an');
  const choices = heldAnswers<string, void>();
  const classes = heldAnswers<void, { id: string }[]>();
  selectChild.mockImplementation(choices.ask);
  myClasses.mockImplementationOnce(classes.ask);
  const page = await portalPage({ phChild: 'an', fbLinks: [link('an'), link('binh')] });
  page.startUserWatch();
  page.lamMoiQuyenLop();
  page.loadChildProgress('binh');
  await classes.answer(0, [{ id: 'A1' }]);
  // Back at the window, and at the timetable, while the provider still answers for the child before.
  page.lamMoiQuyenLop();
  page.loadSessions();
  await rendered(page);
  expect([page.state.fbClasses, myClasses.mock.calls.length]).toEqual([null, 1]);

  for (const uid of ['an', 'binh', 'an']) page.loadChildProgress(uid);
  page.onMyUserChanged({ selectedStudentUid: 'binh' });
  await choices.answer(0, undefined);
  await choices.answer(1, undefined);
  await answer('an');
  await rendered(page);
  expect(choices.asked).toEqual(['binh', 'an']);
  expect(page.state).toMatchObject({ phChild: 'an', fbProgress: { uid: 'an' }, familyNotice: '' });
});

test('a family that ends while a choice is being stored has an empty timetable, not one that loads for ever', async () => {
  const { selectChild } = family('an');
  selectChild.mockReturnValue(new Promise(() => {}));
  const page = await portalPage({ phChild: 'an', fbLinks: [link('an'), link('binh')] });
  page.startFamilyWatch();
  page.onFamilyLinksChanged([link('an', 'ended'), link('binh')]);
  await vi.waitFor(() => expect(selectChild).toHaveBeenCalledWith('binh'));
  page.onFamilyLinksChanged([link('an', 'ended'), link('binh', 'ended')]);
  await vi.waitFor(() => expect(page.state).toMatchObject({ phChild: '', fbClasses: [], fbSessions: [] }));
});

test('a child chosen in another window is followed, with its classes, and not recorded again', async () => {
  const { selectChild, watchMyMembership, answer } = family('an');
  const page = await portalPage({ phChild: 'an', fbLinks: [link('an'), link('binh')] });
  page.startUserWatch();
  page.onMyUserChanged({ selectedStudentUid: 'binh' });
  await answer('binh');
  await rendered(page);
  expect(page.state).toMatchObject({
    phChild: 'binh',
    familyNotice: 'Bạn đã chuyển hồ sơ của con ở cửa sổ khác.',
  });
  expect(selectChild).not.toHaveBeenCalled();
  const any = expect.anything();
  expect(watchMyMembership).toHaveBeenLastCalledWith(any, any, { studentUid: 'binh' });
});

test('while the provider refuses every child, each is tried once', async () => {
  const { selectChild } = family();
  selectChild.mockRejectedValue(new Error('unavailable'));
  const page = await portalPage({ fbLinks: [link('an'), link('binh')] });
  await page.loadChildProgress('an');
  await vi.waitFor(() => expect(page.state).toMatchObject({ phChild: '', fbClasses: [] }));
  await new Promise((done) => setTimeout(done, 20));
  expect(selectChild.mock.calls).toEqual([['an'], ['binh']]);
});

test('a choice whose answer was lost still shows that child, and blames no link', async () => {
  const { selectChild, answer } = family('an');
  selectChild.mockRejectedValue(new TypeError('Failed to fetch'));
  const page = await portalPage({ phChild: 'an', fbLinks: [link('an'), link('binh')] });
  page.loadChildProgress('binh');
  await answer('binh');
  await rendered(page);
  expect(page.state).toMatchObject({ phChild: 'binh', fbProgress: { uid: 'binh' }, familyNotice: '' });
});

test("the parent's own choice of a child takes the last one off the page and makes its loads late", async () => {
  family('an');
  const page = await portalPage({
    phChild: 'an',
    lmsClassId: 'A1',
    fbGrades: [{ id: 'g1' }],
    fbOpsKey: 'ph:an',
  });
  const loads = [begin(page, '_certLearnReq'), begin(page, '_rosterReq'), begin(page, '_workReq')];
  page.loadChildProgress('binh');
  await rendered(page);
  expect(loads.map((still) => still())).toEqual([false, false, false]);
  expect(page.state).toMatchObject({ phChild: 'binh', lmsClassId: '', fbGrades: null, fbOpsKey: '' });
});
