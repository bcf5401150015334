/*
 * Checks the life of a family link, who may change it, which pairs are refused, and how a parent
 * switches between children. Each test builds its own core, signed in as the administrator unless
 * another uid is given. Results are checked both as the operations hand them out and as the store
 * keeps them, since the two name an ended link differently.
 */
import { expect, test } from 'vitest';
import { fixtureCore, fixtureNow, signInFixture } from '../../../../test/fixtures/local-provider';
import { familyOperations } from './family-links';

function centre(uid = 'demo-admin') {
  const core = fixtureCore(uid);
  return { core, data: familyOperations(core) };
}

const entry = (status: string) => ({ status, atMs: fixtureNow, byUid: 'demo-admin' });

test('a link is proposed, approved, ended and approved again, with every step in its history', async () => {
  const { core, data } = centre();
  // A null record clears this pair's link, so that the approval below meets no proposal.
  core.commit([{ collection: 'familyLinks', key: 'demo-ph_hv-chi', record: null }]);
  const pair = ['u:demo-ph', 'u:hv-chi'] as const;
  await expect(data.familyLinkApprove(...pair)).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Tạo đề xuất chờ xác minh trước khi duyệt.',
  });

  const proposed = await data.familyLinkPropose(...pair);
  expect(proposed).toEqual({
    id: 'demo-ph_hv-chi',
    kind: 'auth',
    parentUid: 'demo-ph',
    studentUid: 'hv-chi',
    parentPersonId: '',
    studentPersonId: '',
    status: 'pending',
    byUid: 'demo-admin',
    history: [entry('pending')],
    updatedAtMs: fixtureNow,
  });
  // Repeating a proposal adds no history entry: the record equals the first one except for
  // `already`.
  expect(await data.familyLinkPropose(...pair)).toEqual({ ...proposed, already: true });
  await data.familyLinkApprove(...pair);
  // Proposing an approved pair leaves it active instead of taking it back to pending.
  expect(await data.familyLinkPropose(...pair)).toMatchObject({ status: 'active', already: true });

  // The caller reads 'ended' while the store keeps 'revoked', and the count further down filters
  // by the caller's word.
  expect(await data.familyLinkRevoke('demo-ph_hv-chi')).toMatchObject({ status: 'ended' });
  expect(core.store.get('familyLinks', 'demo-ph_hv-chi')?.status).toBe('revoked');
  expect(await data.familyLinkRevoke('demo-ph_hv-chi')).toMatchObject({ status: 'ended', already: true });
  expect(await data.countFamilyLinks({ status: 'ended' })).toBe(1);

  // The ended record still exists, so it can be approved without a new proposal, and its history
  // goes on from the earlier three steps.
  expect(await data.familyLinkApprove(...pair)).toMatchObject({
    status: 'active',
    history: ['pending', 'active', 'revoked', 'active'].map(entry),
  });
});

test('a link to somebody without an account gives nobody a child', async () => {
  const { core, data } = centre();
  // One side is a people record, so the link is of kind 'contact' and both uids stay empty, even
  // though the parent has an account.
  expect(await data.familyLinkPropose('u:demo-ph', 'p:pe-dung')).toMatchObject({
    id: 'pl_udemo-ph__ppe-dung',
    kind: 'contact',
    parentUid: '',
    studentUid: '',
    parentPersonId: '',
    studentPersonId: 'pe-dung',
  });
  await data.familyLinkApprove('u:demo-ph', 'p:pe-dung');
  expect(await data.linksFor(['pe-dung'])).toMatchObject([{ id: 'pl_udemo-ph__ppe-dung', status: 'active' }]);
  expect((await data.linksFor(['demo-ph'])).map(({ id }) => id)).toContain('pl_udemo-ph__ppe-dung');
  signInFixture(core, 'demo-ph');
  // The approved contact link adds nothing here: `pe-dung` is not among the children.
  expect(core.rights.childIds()).toEqual(['demo-hv-a', 'demo-hv-b']);
});

// The swapped pair fails on roles, and the bare uid and the path fail on the pattern of the key.
// `u:__proto__` does fit the pattern, so it must fail at the record lookup.
test.each([
  ['the sides swapped', 'u:hv-chi', 'u:demo-ph'],
  ['a bare uid', 'demo-ph', 'u:hv-chi'],
  ['a path', 'u:demo-ph', 'u:a/hv-chi'],
  ['nobody', 'u:demo-ph', 'u:__proto__'],
  ['an account that was stopped', 'u:demo-ph', 'u:hv-stopped'],
  ['an archived person', 'u:demo-ph', 'p:pe-archived'],
])('refuses %s', async (_, parentKey, studentKey) => {
  const { core, data } = centre();
  core.write('users', 'hv-stopped', { role: 'hv', active: false });
  core.write('people', 'pe-archived', { kind: 'hv', archived: true });
  await expect(data.familyLinkPropose(parentKey, studentKey)).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Chọn đúng hồ sơ phụ huynh và học viên đang hoạt động.',
  });
});

test('only administrators change links', async () => {
  const { data } = centre('demo-ph');
  await expect(data.familyLinkApprove('u:demo-ph', 'u:hv-chi')).rejects.toThrow(
    'Chỉ quản trị demo xác minh liên kết gia đình.',
  );
  await expect(data.familyLinkRevoke('demo-ph_hv-chi')).rejects.toThrow(
    'Chỉ quản trị demo thu hồi liên kết.',
  );
  // An administrator passes the role check and so reaches the message about a link that does not
  // exist.
  const { data: admin } = centre();
  await expect(admin.familyLinkRevoke('unknown')).rejects.toThrow('Liên kết không còn tồn tại.');
});

test('a parent looks at another child: it is kept, told, and closes the files of the first', async () => {
  const { core, data } = centre('demo-ph');
  const seen: unknown[] = [];
  // The value is copied out at each call, because `selectChild` changes the same user object and
  // kept references would all show the last child.
  core.subscribe((state) => seen.push(state.user?.selectedStudentUid));
  const epoch = core.fileEpoch;
  await data.selectChild('demo-hv-a');
  // The first child was already selected, so the epoch of open files stays. Listeners are told all
  // the same, which is why `demo-hv-a` appears twice below.
  expect(core.fileEpoch).toBe(epoch);
  await data.selectChild('demo-hv-b');
  expect(core.fileEpoch).toBe(epoch + 1);
  expect(seen).toEqual(['demo-hv-a', 'demo-hv-a', 'demo-hv-b']);
  expect(core.store.get('users', 'demo-ph')?.selectedStudentUid).toBe('demo-hv-b');

  const refused = { code: 'demo-only', message: 'Không có liên kết demo đã được duyệt.' };
  await expect(data.selectChild('hv-chi')).rejects.toMatchObject(refused);
  // Not awaited on purpose: the call passes its first check and pauses, the link is revoked
  // meanwhile, and the second check rejects it as stale.
  const late = data.selectChild('demo-hv-a');
  core.write('familyLinks', 'demo-ph_demo-hv-a', { status: 'revoked' });
  await expect(late).rejects.toMatchObject({ code: 'stale' });

  Object.assign(core.environment, { full: true });
  await expect(data.selectChild('demo-hv-b')).rejects.toMatchObject({ code: 'demo-storage-failed' });
  // The failed write comes before the change of the user and the emit, so listeners hear nothing
  // of it.
  expect(seen).toHaveLength(3);
});
