import { describe, expect, test, vi } from 'vitest';
import { signIn } from '../../../../test/contract/people';
import { eventually, type PageOptions, smallCloud } from '../../../../test/fixtures/cloud-page';

const isolated = { projectId: 'demo-quilo', firestore: { port: 18280 }, auth: { port: 19299 } };

describe('start-up', () => {
  test('the provider is whole at once, and plain', async () => {
    const { provider } = (await smallCloud()).open();
    expect(provider.state).toEqual({ status: 'loading', mode: null, user: null, error: '', backendHint: '' });
    expect(Object.values(provider.data).filter((member) => typeof member === 'function')).toHaveLength(156);
    expect([Object.isFrozen(provider), 'fileContextEpoch' in provider]).toEqual([false, false]);
    await expect(provider.data.publicSiteContent()).rejects.toMatchObject({ code: 'unavailable' });
    await expect(provider.data.whenReady(0)).rejects.toMatchObject({ code: 'unavailable' });
    await expect(provider.data.whenReady()).rejects.toMatchObject({ code: 'unauthenticated' });
    await expect(provider.data.myClasses()).rejects.toMatchObject({ code: 'unavailable' });
  });

  test.each<readonly [string, PageOptions, readonly string[]]>([
    ['hosted', {}, ['anon', 'firebase', '']],
    ['the hosting answers with a page', { hosting: '<html>' }, ['error', 'offline', 'missing-config']],
    [
      'the page brings its own configuration',
      { hosting: '<html>', globals: { OE_FIREBASE_CONFIG: { apiKey: 'key', projectId: 'demo-quilo' } } },
      ['anon', 'firebase', ''],
    ],
    ['a configuration that the client refuses', { hosting: '{}' }, ['error', 'offline', 'offline']],
    ['on this machine', { hostname: 'localhost' }, ['anon', 'emulator', 'emulator']],
    [
      'a refused set never falls back on the everyday emulators',
      { hostname: 'localhost', globals: { OE_ENROLL_EMU: isolated } },
      ['error', 'offline', 'offline'],
    ],
  ])('%s', async (_, options, expected) => {
    const { status, mode, backendHint } = (await (await smallCloud()).started(options)).provider.state;
    expect([status, mode, backendHint]).toEqual(expected);
  });

  test('whoever signs in while the client is still loading waits for it', async () => {
    const { provider } = (await smallCloud()).open();
    await signIn(provider, 'demo-gv');
    expect(provider.state).toMatchObject({ status: 'signed', error: '' });
  });

  test('on a line that hangs signing in ends with a sentence, and one new start follows the presses', async () => {
    const failing: (() => void)[] = [];
    const { provider } = (await smallCloud()).open({
      globals: {
        fetch: () => new Promise((_, reject) => failing.push(reject)),
        setTimeout: (work: () => void, ms: number) => setTimeout(work, ms / 100),
      },
    });
    for (const press of ['first', 'second'])
      await expect(provider.signIn('a@quilo.example', 'x'), press).rejects.toThrow('Chưa nối Firebase.');
    failing[0]?.();
    await eventually(() => failing.length > 1);
    expect(failing).toHaveLength(2);
  });

  test('without a backend, signing in repeats why', async () => {
    const { provider } = (await smallCloud()).open({ hosting: '' });
    const reason = 'Chưa cấu hình Firebase cho tên miền này';
    for (const when of ['while it starts', 'afterwards']) {
      await expect(provider.signIn('a@quilo.example', 'x'), when).rejects.toThrow(reason);
      expect(provider.state.error).toContain(reason);
    }
  });

  test('a set without storage or functions reaches neither', async () => {
    const cloud = await smallCloud();
    const { data } = await cloud.signedIn('demo-admin', {
      hostname: 'localhost',
      globals: { OE_PEOPLE_EMU: isolated },
    });
    await expect(data.readStorageText('draft/a')).rejects.toThrow('Chưa nối kho tệp thử nghiệm.');
    await expect(data.certHistory('cert-a')).rejects.toThrow('Cần backend tin cậy');
    expect(cloud.count('call') + cloud.count('file')).toBe(0);
  });
});

describe('who is signed in', () => {
  test.each<readonly [string, object | null, string, string]>([
    ['no word of `active`', { role: 'gv' }, 'signed', ''],
    ['stopped', { role: 'gv', active: false }, 'blocked', ''],
    ['locked', { role: 'boss', authDisabled: true }, 'blocked', ''],
    ['an old role', { role: 'boss' }, 'norole', 'Tài khoản mang vai trò cũ (boss)'],
    ['an empty role', { role: '' }, 'norole', 'Tài khoản chưa được cấp vai trò.'],
    ['no record', null, 'norole', ''],
  ])('%s', async (_, record, status, error) => {
    const cloud = await smallCloud();
    cloud.set('users/demo-gv', record);
    const { provider } = await cloud.signedIn('demo-gv');
    expect(provider.state).toMatchObject({ status, error: expect.stringContaining(error) });
    expect(provider.can('gvHome')).toBe(status === 'signed');
  });

  test('an account whose record cannot be read is not said to have no role', async () => {
    const cloud = await smallCloud();
    cloud.refuse('read', 'users', { code: 'unavailable', message: 'Gone', times: Number.POSITIVE_INFINITY });
    const { provider } = await cloud.signedIn('demo-gv');
    expect(provider.state).toMatchObject({ status: 'error', user: { uid: 'demo-gv', role: null } });
    expect([provider.state.error, provider.can('gvHome')]).toEqual([
      'Không kết nối được máy chủ. Kiểm tra mạng rồi thử lại.',
      false,
    ]);
  });

  test.each<readonly [string, object | null, object]>([
    ['a locked account is unlocked', { role: 'gv', active: false }, { active: true }],
    ['a new account gets its role', null, { role: 'gv' }],
  ])('%s: the open page hears of it', async (_, before, change) => {
    const cloud = await smallCloud();
    cloud.set('users/demo-gv', before);
    const { provider } = await cloud.signedIn('demo-gv');
    expect(provider.can('gvHome')).toBe(false);
    cloud.update('users/demo-gv', change);
    await eventually(() => provider.can('gvHome'));
    expect(provider.state).toMatchObject({
      status: 'signed',
      error: '',
      user: { uid: 'demo-gv', role: 'gv' },
    });
  });

  test.each([
    ['got in at once', true],
    ['was locked first', false],
  ])('whoever %s stays as they are while they work', async (_, active) => {
    const cloud = await smallCloud();
    cloud.update('users/demo-gv', { active });
    const { provider, data } = await cloud.signedIn('demo-gv');
    cloud.update('users/demo-gv', { active: true });
    await eventually(() => provider.can('gvHome'));
    const heard = vi.fn();
    data.watchMyUser(heard);
    for (const [field, value] of Object.entries({ role: 'admin', active: false })) {
      cloud.update('users/demo-gv', { [field]: value });
      await eventually(() => heard.mock.lastCall?.[0]?.[field] === value);
    }
    expect(provider.state).toMatchObject({ status: 'signed', user: { role: 'gv' } });
  });

  test('nobody hears of an account that has signed out', async () => {
    const cloud = await smallCloud();
    const people = ['demo-gv', 'demo-hv-a'] as const;
    for (const uid of people) cloud.update(`users/${uid}`, { active: false });
    const { provider } = await cloud.signedIn('demo-gv');
    await signIn(provider, 'demo-hv-a');
    for (const uid of people) cloud.update(`users/${uid}`, { active: true });
    await eventually(() => provider.state.status === 'signed');
    expect(provider.state.user?.uid).toBe('demo-hv-a');
  });

  test('a slow read of the account before never sets the state', async () => {
    const cloud = await smallCloud();
    const { provider, events } = await cloud.started();
    const heard: unknown[] = [];
    provider.subscribe(() => {
      throw new Error('A faulty page');
    });
    events.addEventListener('oe-auth', (event) =>
      heard.push(event instanceof CustomEvent && event.detail.user?.uid),
    );
    const slow = cloud.delay('read', 'users', { uid: 'demo-admin' });
    await provider.signIn(' quan-tri@quilo.example ', provider.seedPassword);
    await slow.reached;
    await signIn(provider, 'demo-hv-a');
    slow.stop();
    await provider.data.myClasses();
    expect(heard.filter(Boolean)).toEqual(['demo-hv-a']);
    expect(provider.state.user).toBe(provider.state.user);
  });

  test('a page that marks the user as stopped ends the write in flight, and refuses the next', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-gv');
    const slow = cloud.delay('read', 'sessionLogs');
    const save = () => data.saveSessionLog('WAY-01', 3, { taught: 'Số đếm' });
    const inFlight = save();
    await slow.reached;
    Object.assign(provider.state.user ?? {}, { active: false });
    slow.stop();
    await expect(inFlight).rejects.toMatchObject({ code: 'stale' });
    await expect(save()).rejects.toMatchObject({ code: 'inactive' });
    expect(cloud.count('write')).toBe(0);
  });

  test('what an account was waiting for ends with its sign-out', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-admin');
    const slow = cloud.delay('read', 'materials');
    const archiving = data.archiveMaterial('m-draft', true).catch((error: unknown) => error);
    await slow.reached;
    await signIn(provider, 'demo-gv');
    slow.stop();
    expect(await archiving).toMatchObject({ code: 'stale' });
    expect(cloud.count('write')).toBe(0);
  });

  test('a write that waited for the network does not land at the account’s next sign-in', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-admin');
    cloud.disconnect();
    const revoking = data.revokeFamilyLink('demo-ph', 'demo-hv-a').catch((error: unknown) => error);
    await provider.signOut();
    expect(await revoking).toMatchObject({ code: 'stale' });
    cloud.reconnect();
    await signIn(provider, 'demo-admin');
    // Writes go out in their order, so the waiting one would have come first.
    await data.revokeFamilyLink('demo-ph', 'demo-hv-b');
    expect(cloud.audited('familyLinkStatus')).toMatchObject([{ linkId: 'demo-ph_demo-hv-b' }]);
  });

  test('the answer to a call is not handed to the next account', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-admin');
    const slow = cloud.delay('call', 'staffDirectory');
    const asking = data.staffDirectory({}).catch((error: unknown) => error);
    await slow.reached;
    await signIn(provider, 'demo-hv-a');
    slow.stop();
    expect(await asking).toMatchObject({ code: 'stale' });
  });
});

describe('nothing comes from the cache', () => {
  test('without a connection a read fails, and a watch says nothing until the server does', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-ph');
    const heard = vi.fn();
    cloud.disconnect();
    data.watchMyFamilyLinks(heard);
    await expect(data.listGrades({ classId: 'WAY-01' })).rejects.toMatchObject({ code: 'unavailable' });
    await expect(data.userOf('demo-ph')).rejects.toMatchObject({ code: 'unavailable' });
    expect(heard).not.toHaveBeenCalled();

    cloud.reconnect();
    await eventually(() => heard.mock.lastCall);
    cloud.update('familyLinks/demo-ph_demo-hv-a', { status: 'ended' });
    await eventually(() => heard.mock.calls.length > 1);
    const states = heard.mock.calls.map(([rows]) => rows.map((row: { status: string }) => row.status));
    expect(states).toEqual([
      ['active', 'active', 'pending'],
      ['ended', 'active', 'pending'],
    ]);
    expect(provider.state.status).toBe('signed');
  });

  test('the next account gets no row of a watch that was left running', async () => {
    const cloud = await smallCloud();
    const { provider, data } = await cloud.signedIn('demo-hv-a');
    const [first, second, refused] = [vi.fn(), vi.fn(), vi.fn()];
    data.watchCertStamp('demo-hv-a', first);
    await eventually(() => first.mock.lastCall);
    await signIn(provider, 'demo-hv-b');
    data.watchCertStamp('demo-hv-a', second, refused);
    await eventually(() => refused.mock.lastCall);
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0]);
  });
});
