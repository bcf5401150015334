/*
 * Checks how the phone takes over a whole state sent by the server through `demoSync`. Each case
 * signs a user in, applies a state made by `shared`, and looks at what followed: the signed user,
 * the revision, the open files, the remembered child and the number of times listeners were told.
 * The environment stands for the device, so a second centre built on it shows what was really
 * kept.
 */
import { expect, test } from 'vitest';
import { demoData } from '../../../../test/fixtures/local-provider';
import { phoneCentre, phoneOf } from '../../../../test/fixtures/phone-provider';
import { fields } from '../../../common/record';

type Change = (records: Record<string, Record<string, object>>) => void;

/** What the server sends: the small centre with these changes. */
function shared(change: Change = () => {}) {
  // The round trip through JSON makes a deep copy, so a change can't reach the fixture's own
  // objects.
  const collections = JSON.parse(JSON.stringify(fields(demoData().collections)));
  change(collections);
  return { schemaVersion: 2, revision: '12', collections };
}

test('takes over the server’s records without rows, counts or a word to listeners', async () => {
  const { core, provider, environment, fileScopes } = await phoneOf('demo-gv');
  // Signing in may have announced something already, so the test compares with this count instead
  // of zero.
  const told = environment.announced.length;
  provider.demoSync?.applyState(
    shared(({ users }) => Object.assign(users?.['demo-gv'] ?? {}, { name: 'Tên trên máy chủ' })),
  );
  expect(provider.state.user).toMatchObject({ name: 'Tên trên máy chủ', roleLabel: 'Giáo viên' });
  // The text revision '12' is read as the number 12. The file scope is announced once, while
  // general listeners hear nothing until `notify` is called.
  expect([provider.fileDataRevision?.(), fileScopes.told, environment.announced.length]).toEqual([
    12,
    1,
    told,
  ]);
  expect(core.rows('audit')).toHaveLength(2);
  provider.demoSync?.notify();
  expect(environment.announced).toHaveLength(told + 1);

  const exported = provider.demoSync?.exportState();
  expect(exported).toEqual(JSON.parse(environment.texts.get('store') ?? ''));
  expect(exported).toMatchObject({ schemaVersion: 2, fileRevision: 12 });
  // A new centre on the same environment reads the name back, so the state was stored and not just
  // held in memory.
  expect(phoneCentre(environment).core.doc('users', 'demo-gv')?.name).toBe('Tên trên máy chủ');

  // A state without a revision sets the count back to 0, not on from 12.
  provider.demoSync?.applyState({ ...shared(), revision: undefined });
  expect(provider.fileDataRevision?.()).toBe(0);
});

test('an open file stays until it is withdrawn or its class is taken away', async () => {
  const material = { status: 'draft', published: false };
  // Two ways to lose the file: the material is no longer released, or the learner is no longer
  // enrolled in its class.
  const ends: readonly Change[] = [
    ({ materials }) => Object.assign(materials?.['m-greetings'] ?? {}, material),
    ({ enrollments = {} }) => {
      for (const row of Object.values(enrollments)) Object.assign(row, { status: 'withdrawn' });
    },
  ];
  for (const end of ends) {
    const { data, provider, environment } = await phoneOf('demo-hv-a');
    const opened = await data.openMaterial({ id: 'm-greetings' });
    const revalidate = opened.mode === 'file' ? opened.revalidate : undefined;
    // A change that doesn't touch the material must leave its blob URL in place and `revalidate`
    // true.
    provider.demoSync?.applyState(shared(({ classes }) => Object.assign(classes ?? {}, { NEW: {} })));
    expect([environment.blobUrls.size, await revalidate?.()]).toEqual([1, true]);
    provider.demoSync?.applyState(shared(end));
    expect(environment.blobUrls.size).toBe(0);
    await expect(revalidate?.()).rejects.toMatchObject({ code: 'stale' });
  }
});

test('refuses what it can not read and changes nothing', async () => {
  const { core, provider, environment, data } = await phoneOf('demo-gv');
  await data.openMaterial({ id: 'm-greetings' });
  const before = core.store.text();
  // Null, a schema version other than 2, and a state with no `collections`.
  for (const state of [null, { ...shared(), schemaVersion: 3 }, { schemaVersion: 2, revision: 1 }]) {
    expect(() => provider.demoSync?.applyState(state)).toThrow('Dữ liệu demo chung không tương thích.');
  }
  // The file opened beforehand must survive too: a refused state may not close anything.
  expect([core.store.text(), provider.fileDataRevision?.(), environment.blobUrls.size]).toEqual([
    before,
    0,
    1,
  ]);
});

test('a user whom the server has stopped is signed out', async () => {
  // `undefined` stands for a user whose record the server has deleted.
  for (const record of [undefined, { role: 'gv', active: false }, { role: 'gv', authDisabled: true }]) {
    const { provider, environment, fileScopes } = await phoneOf('demo-gv');
    provider.demoSync?.applyState(
      shared(({ users = {} }) => {
        if (record) users['demo-gv'] = record;
        else delete users['demo-gv'];
      }),
    );
    // The remembered account goes as well, so the next start does not sign the user in again.
    expect([provider.state.status, environment.texts.has('account'), fileScopes.told]).toEqual([
      'anon',
      false,
      0,
    ]);
  }
});

test('a parent keeps the child in view while the link lasts', async () => {
  const { provider, environment, fileScopes } = await phoneOf('demo-ph');
  const remembered = () => environment.texts.get('account-child:demo-ph');
  provider.demoSync?.applyState(
    shared(({ users }) => Object.assign(users?.['demo-ph'] ?? {}, { selectedStudentUid: 'demo-hv-b' })),
  );
  // The server's choice of child is passed over in favour of the one remembered on this phone.
  expect([provider.state.user?.selectedStudentUid, remembered()]).toEqual(['demo-hv-a', 'demo-hv-a']);
  // With the link gone the selection ends and is forgotten, and no other child is chosen instead.
  // The file scope has then been announced once for each state applied.
  provider.demoSync?.applyState(shared(({ familyLinks }) => delete familyLinks?.['demo-ph_demo-hv-a']));
  expect(provider.state.user).not.toHaveProperty('selectedStudentUid');
  expect([remembered(), fileScopes.told]).toEqual([undefined, 2]);
});
