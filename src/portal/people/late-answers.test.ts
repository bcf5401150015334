/*
 * Drives the people pages against stubbed server operations and checks what remains true when an
 * answer comes late, is refused or is lost. Each test signs in with its stubs before it makes the
 * page, then acts through page methods or freshly built bindings. Where timing matters,
 * `heldAnswers` keeps each question open, and the test settles it by its place in the order of
 * asking, counted from 0. The other stubs answer by themselves, and `vi.waitFor` waits for their
 * effect on the state.
 */
import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import type {
  DirectoryPage,
  Page,
  PersonAnswer,
  PersonUpsertInput,
  Row,
  StaffChangePreview,
  UserRow,
} from '../../provider/contract';
import type { FamilyLink } from '../../records';
import * as OEPeople from '../../rules/people/directory';
import type { Portal } from '../portal';
import * as links from './families/direct';
import { linkPages } from './families/lists';
import * as learners from './learners/page';
import * as users from './roles/users';
import { askPreview, isStopBlocked } from './staff/hand-over';
import * as staff from './staff/page';

Object.assign(globalThis, { OEPeople, document: { getElementById: () => null } });

const admin = { uid: 'admin', role: 'admin' } as const;
/**
 * Echoes the searched text as the id of the only row, so a search for `a` finds a record `a`.
 */
const searchPeoplePage = async ({ q = '' } = {}) => ({ rows: [{ id: q }], done: true, cursor: null });

// Each row gives a way to reload one list and a way to read it from the bindings. The bindings are
// built again at each reading, so the test sees the state of that moment.
test.each([
  ['staff', (page: Portal) => page.reloadStaff(), (page: Portal) => staff.bindings(page).staffDirectory.list],
  [
    'people',
    (page: Portal) => page.reloadPeople(),
    (page: Portal) => learners.bindings(page).peopleDirectory.list,
  ],
  ['users', (page: Portal) => page.taiVaiTro(), (page: Portal) => users.bindings(page).roleUsers.list],
])('a new list of %s frees the button whose further page it has overtaken', async (_, reload, listOf) => {
  const server = heldAnswers<unknown, DirectoryPage<never>>();
  const count = async () => null;
  signIn(admin, {
    listUsersPage: server.ask,
    listPeoplePage: server.ask,
    countUsers: count,
    countPeople: count,
  });
  const page = await portalPage();
  reload(page);
  await server.answer(0, { rows: [], done: false, cursor: 'old' });
  listOf(page).more();
  reload(page);
  // Question 0 was the first page, 1 the further page asked for by `more()`, and 2 is the reload.
  // Question 1 stays open to the end, so the button is freed by the newer answer alone.
  await server.answer(2, { rows: [], done: false, cursor: 'new' });
  expect(listOf(page).busy).toBe(false);
  listOf(page).more();
  // The further page must continue from the new list. With the cursor `old` it would go on from a
  // list that is no longer shown.
  expect(server.asked.at(-1)).toMatchObject({ cursor: 'new' });
});

test('after the news of an account the next press counts, though the list is still being read again', async () => {
  const server = heldAnswers<unknown, DirectoryPage<UserRow>>();
  const account: UserRow = { uid: 'hv1', name: 'Hà Anh', role: 'hv' };
  const setRole = vi.fn();
  // The stored name differs from the listed one, which makes the first press end in news instead
  // of a write.
  const userOf = async () => ({ ...account, name: 'Hà My' });
  signIn(admin, { listUsersPage: server.ask, countUsers: async () => null, userOf, setRole });
  const page = await portalPage();
  page.taiVaiTro();
  await server.answer(0, { rows: [account], done: true, cursor: null });
  // Takes the row from new bindings at each press, as a click on the current screen would. A row
  // kept from before the news would still carry the old name.
  const press = () => {
    const [row] = users.bindings(page).roleUsers.list.rows;
    if (row) page.changeRole(row, 'ph');
  };
  press();
  await vi.waitFor(() => expect(page.state.roleNotice?.text).toContain('Họ tên: “Hà My”'));
  // Only question 0 of the list was ever answered, so this press has to work from what the news
  // itself brought.
  press();
  await vi.waitFor(() => expect(setRole).toHaveBeenCalledOnce());
});

test('a role far down is changed without reading the list again; after a lost answer only that account is', async () => {
  const accounts = new Map(['hv1', 'hv2'].map((uid) => [uid, { uid, name: uid, role: 'hv' }]));
  const [first, second] = [...accounts.values()];
  // Two pages are all this stub can give. The count at the end proves that neither role change
  // read the list again.
  const listUsersPage = vi
    .fn()
    .mockResolvedValueOnce({ rows: [first], done: false, cursor: 1 })
    .mockResolvedValueOnce({ rows: [second], done: true });
  const userOf = vi.fn().mockImplementation(async (uid) => accounts.get(uid));
  const setRole = vi.fn().mockImplementation(async (uid, role) => {
    // The change is stored before the error is thrown, so for `hv1` the write succeeds and only
    // its answer is lost. Reading the account again then shows the role `ph`.
    accounts.set(uid, { uid, name: uid, role });
    if (uid === 'hv1') throw new TypeError('Failed to fetch');
  });
  signIn(admin, { listUsersPage, countUsers: async () => null, userOf, setRole });
  const page = Object.assign(await portalPage(), { loadPortalData: vi.fn() });
  const { list } = users.bindings(page).roleUsers;
  await list.reload();
  await list.more();
  for (const [uid, said] of [
    ['hv1', 'chưa rõ đã lưu hay chưa'],
    ['hv2', 'Đã đổi vai trò của hv2 thành Phụ huynh.'],
  ]) {
    // Looked up at each use, because the row for this uid may be replaced once the account is read
    // again.
    const row = () => list.rows.find((account) => account.uid === uid);
    page.changeRole(row() ?? expect.unreachable(), 'ph');
    await vi.waitFor(() => expect(page.state.roleNotice?.text).toContain(said));
    await vi.waitFor(() => expect(row()?.role).toBe('ph'));
  }
  expect(listUsersPage).toHaveBeenCalledTimes(2);
});

test('two mothers of one name are told apart, and a refused change of a link keeps its reason to itself', async () => {
  const rows = ['a', 'b'].map((end) => ({
    id: end,
    parentUid: `ph-${end}`,
    studentUid: `hv-${end}`,
    status: 'active',
  }));
  // The server's own text is deliberately unlike the page's refusal. The exact match at the end
  // fails if any of it reaches the notice.
  const message = 'Mục này chưa mô phỏng trong bản demo.';
  signIn(admin, {
    listFamilyLinksPage: vi.fn().mockResolvedValue({ rows, hasMore: false, cursor: null }),
    countFamilyLinks: async () => 2,
    usersByIds: vi
      .fn()
      .mockImplementation(async (uids: string[]) =>
        uids.map((uid) => ({ uid, name: uid.startsWith('ph') ? 'Thu Hà' : uid })),
      ),
    linksFor: vi.fn().mockResolvedValue(rows),
    revokeFamilyLink: vi.fn().mockRejectedValue(Object.assign(new Error(message), { code: 'demo-only' })),
  });
  const page = await portalPage();
  await linkPages(page).reload();
  const shown = () => links.bindings(page).familyLinks.rows;
  // Both mothers are called Thu Hà, so each gets the end of her uid as a mark. The learners' names
  // differ and stay as they are.
  const pairs = ['Thu Hà · mã …ph-a → hv-a', 'Thu Hà · mã …ph-b → hv-b'];
  // The names come from a separate question, `usersByIds`, so the rows may first appear without
  // them.
  await vi.waitFor(() => expect(shown().map(({ pair }) => pair)).toEqual(pairs));
  shown()[0]?.change();
  const refusal = 'Không đổi được liên kết. Kiểm tra quyền admin.';
  await vi.waitFor(() => expect(page.state.famLinksNotice?.text).toBe(refusal));
});

test('neither is a link refused twice for the same news', async () => {
  const server = heldAnswers<unknown, Page<Row<FamilyLink>>>();
  const link: Row<FamilyLink> = { id: 'l', parentUid: 'ph1', studentUid: 'hv1', status: 'pending' };
  const restoreFamilyLink = vi.fn();
  // The server holds the link as ended while the list shows it as pending, so the first press can
  // only report the difference.
  const linksFor = async () => [{ ...link, status: 'ended' } as const];
  const count = async () => null;
  signIn(admin, { listFamilyLinksPage: server.ask, countFamilyLinks: count, linksFor, restoreFamilyLink });
  const page = await portalPage();
  linkPages(page).reload();
  await server.answer(0, { rows: [link], hasMore: false, cursor: null });
  const press = () => links.bindings(page).familyLinks.rows[0]?.change();
  press();
  await vi.waitFor(() => expect(page.state.famLinksNotice?.text).toContain('Liên kết: “'));
  press();
  // The second press acts on the status just reported: an ended link is restored. Exactly one call
  // shows that the first press wrote nothing.
  await vi.waitFor(() => expect(restoreFamilyLink).toHaveBeenCalledOnce());
});

test('an operation id is repeated only for the same change of the same record', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const server = heldAnswers<PersonUpsertInput, PersonAnswer>();
  signIn(admin, { peopleUpsert: server.ask, searchPeoplePage });
  const page = await portalPage();
  // The second try repeats the first, the third changes the record, and the fourth changes only
  // the value for that same record.
  const tries = [
    ['a', true],
    ['a', true],
    ['b', true],
    ['b', false],
  ] as const;
  for (const [place, [id, archived]] of tries.entries()) {
    page.setState({ peoplePick: `p:${id}` });
    await rendered(page);
    page.patchSelectedPerson({ archived });
    // Each write is refused before the next begins, so an id that comes back was kept across a
    // failed attempt.
    await server.refuse(place, 'permission-denied');
  }
  const opIds = server.asked.map(({ opId }) => opId);
  // Each id is replaced by the place where it first occurs. Ids X, X, Y, Z become 0, 0, 2, 3, so
  // only the repeated change shares its id.
  expect(opIds.map((opId) => opIds.indexOf(opId))).toEqual([0, 0, 2, 3]);
  await rendered(page);
  expect(page.state.peopleOpNotice).toMatchObject({
    tone: 'danger',
    text: expect.stringMatching(/^Tài khoản này không được phép sửa hồ sơ\./),
  });
});

test('no record is archived while an account is selected', async () => {
  const peopleUpsert = vi.fn();
  signIn(admin, { peopleUpsert });
  const page = await portalPage({ peoplePick: 'u:a' });
  page.patchSelectedPerson({ archived: true });
  await rendered(page);
  expect(peopleUpsert).not.toHaveBeenCalled();
  expect(page.state.peopleOpNotice?.text).toBe('Chưa có hồ sơ nghiệp vụ để lưu trữ hoặc sửa.');
});

test('a stop waits for the classes, and for a preview of this very receiver', async () => {
  const server = heldAnswers<string, StaffChangePreview>();
  signIn(admin, { callReadOp: vi.fn().mockImplementation(server.ask) });
  const page = await portalPage();
  const [teacher] = OEPeople.staffRows([{ uid: 'gv1', role: 'gv' }], []);
  if (!teacher) throw new Error('No row.');
  // Sets the patch and waits for the render before it asks, so each expectation sees a settled
  // page. Patches add up: `staffClsDone` from the second call still holds in the later ones.
  const isBlockedAfter = async (patch: Partial<Portal['state']>) => {
    page.setState(patch);
    await rendered(page);
    return isStopBlocked(page, teacher);
  };
  expect(await isBlockedAfter({})).toBe(true);
  expect(await isBlockedAfter({ staffClsDone: { gv1: true } })).toBe(false);
  expect(await isBlockedAfter({ classStaffUid: 'gv2' })).toBe(true);
  // The preview is asked for while `gv2` is the receiver, and the receiver changes to `gv3` before
  // the answer arrives.
  askPreview(page, teacher);
  await isBlockedAfter({ classStaffUid: 'gv3' });
  await server.answer(0, { ok: true });
  expect(await isBlockedAfter({})).toBe(true);
  // The answer that did not free `gv3` was still kept for `gv2`, so choosing `gv2` again lifts the
  // block without another question.
  expect(await isBlockedAfter({ classStaffUid: 'gv2' })).toBe(false);
});

test('the next user inherits no running write, draft or confirmation', async () => {
  const server = heldAnswers<PersonUpsertInput, PersonAnswer>();
  signIn(admin, { peopleUpsert: server.ask, searchPeoplePage });
  const page = await portalPage({
    staffConfirmLeave: 'hv1',
    staffAddEmail: 'an@quilo.example',
    peopleDupOk: 'an',
    peoplePick: 'p:a',
  });
  page.patchSelectedPerson({ archived: true });
  // The actor changes while the write of the first one is still open. Its answer comes only after
  // the state was cleared and must not bring back a notice or a busy mark.
  signIn({ uid: 'other', role: 'admin' });
  page.setState(page.forgetActor());
  await server.answer(0, { peopleId: 'a' });
  await rendered(page);
  expect(page.state).toMatchObject({
    peopleOpBusy: false,
    peopleOpNotice: null,
    staffConfirmLeave: '',
    staffAddEmail: '',
    peopleDupOk: '',
  });
});
