/*
 * Checks signing in, signing out and resuming on the phone, together with the two places that
 * remember the account: the host's memory and the browser's storage. A second centre built on the
 * same environment plays a restart of the app. Setting `environment.full` makes writes to the
 * browser's storage fail, which shows where such a failure counts and where it is ignored.
 */
import { expect, test } from 'vitest';
import { memoryEnvironment } from '../../../../test/fixtures/local-provider';
import { phoneCentre, phoneOf } from '../../../../test/fixtures/phone-provider';

const stopped = 'Tài khoản đã ngừng hoạt động.';
const wrong = 'Tài khoản demo hoặc mật khẩu chưa đúng. Chọn vai trong thanh DEMO.';

/**
 * Stands in for the host's memory. With `keeps` false it answers false and holds on to the old
 * uid, as a device that could not save would.
 */
function accountMemory(uid: string | null = null) {
  const memory = {
    uid,
    keeps: true,
    read: () => memory.uid,
    save(next: string) {
      if (memory.keeps) memory.uid = next;
      return memory.keeps;
    },
  };
  return memory;
}

test('the centre’s record names the user and the role', async () => {
  const { core, provider, signIn } = phoneCentre();
  const withPassword = { name: 'Tên mới', role: 'gv', password: 'cũ' };
  // The stored record overrides the built-in account, including its role, but its password must
  // not reach the state.
  core.write('users', 'demo-hv-a', withPassword);
  core.write('users', 'demo-gv', { active: false });
  await signIn('demo-hv-a');
  expect(provider.state).toMatchObject({
    status: 'signed',
    mode: 'emulator',
    backendHint: 'android-demo',
    user: { uid: 'demo-hv-a', name: 'Tên mới', role: 'gv', roleLabel: 'Giáo viên' },
  });
  expect(provider.state.user).not.toHaveProperty('password');
  // A stopped account is still offered, marked inactive, though signing in to it is refused.
  expect(provider.demoAccountProfiles?.slice(1, 3)).toEqual([
    { uid: 'demo-gv', name: 'Lê Thu Giang', role: 'gv', active: false },
    { uid: 'demo-hv-a', name: 'Tên mới', role: 'gv', active: true },
  ]);
});

test('a refused sign-in changes and tells nothing', async () => {
  const { core, provider, environment, signIn } = await phoneOf('demo-admin');
  core.write('users', 'demo-gv', { active: false });
  core.write('users', 'demo-hv-a', { authDisabled: true });
  core.write('users', 'demo-hv-b', { role: 'boss' });
  // Holds the state by reference and as a copy: the reference shows that it was not replaced, the
  // copy that it was not altered in place. The texts are copied as well, since the map itself is
  // live.
  const { state } = provider;
  const before = {
    state: { ...state },
    texts: new Map(environment.texts),
    told: environment.announced.length,
  };
  const refusals: [() => Promise<void>, string][] = [
    [() => provider.signIn('demo-gv@quilo.example', 'sai'), wrong],
    [() => signIn('nobody'), wrong],
    [() => signIn('demo-gv'), stopped],
    [() => signIn('demo-hv-a'), stopped],
    [() => signIn('demo-hv-b'), 'Vai trò tài khoản chưa hợp lệ.'],
  ];
  for (const [refused, message] of refusals) {
    await expect(refused()).rejects.toMatchObject({ code: 'demo-only', message });
  }
  expect(provider.state).toBe(state);
  expect({ state, texts: environment.texts, told: environment.announced.length }).toEqual(before);
});

test('the host’s memory goes before the browser’s, and must keep what it is given', async () => {
  const environment = memoryEnvironment();
  // The two memories disagree on purpose; the host's has to win.
  environment.texts.set('account', 'demo-gv');
  const memory = accountMemory('demo-admin');
  const { provider, accounts, signIn } = phoneCentre(environment, memory);
  await accounts.resume();
  expect(provider.state.user?.uid).toBe('demo-admin');

  // Remembering comes before the state changes, so a refusal leaves the administrator signed in,
  // both on a switch of account and on signing out.
  memory.keeps = false;
  const message = 'Không ghi nhớ được tài khoản trên thiết bị. Vui lòng thử lại.';
  await expect(signIn('demo-hv-a')).rejects.toThrow(message);
  await expect(provider.signOut()).rejects.toThrow(message);
  expect(provider.state.user?.uid).toBe('demo-admin');

  // The browser's storage only mirrors the host's.
  memory.keeps = true;
  environment.full = true;
  // With a host memory that kept the change, the failing browser write is swallowed.
  await provider.signOut();
  expect([provider.state.status, memory.uid]).toEqual(['anon', '']);
});

test('without the host the browser’s storage remembers', async () => {
  const { environment, provider } = await phoneOf('demo-gv');
  const again = phoneCentre(environment);
  await again.accounts.resume();
  expect(again.provider.state.user?.uid).toBe('demo-gv');

  environment.full = true;
  // With no host the browser's storage is the sole memory, so its failure reaches the caller and
  // the user stays signed in.
  await expect(provider.signOut()).rejects.toThrow('Quota');
  expect(provider.state.user?.uid).toBe('demo-gv');
  environment.full = false;

  // Resuming a stopped account fails quietly and also clears the memory, so the next start does
  // not try it again.
  again.core.write('users', 'demo-gv', { active: false });
  const later = phoneCentre(environment);
  await later.accounts.resume();
  expect([later.provider.state.status, environment.texts.has('account')]).toEqual(['anon', false]);
});

test('a parent goes on with the child looked at last on this phone', async () => {
  const { core, data, provider, signIn } = await phoneOf('demo-ph');
  const inView = () => provider.state.user?.selectedStudentUid;
  expect(inView()).toBe('demo-hv-a');
  await data.selectChild('demo-hv-b');
  await provider.signOut();
  // The record now names the other child, yet the choice remembered on this phone goes first.
  core.write('users', 'demo-ph', { selectedStudentUid: 'demo-hv-a' });
  await signIn('demo-ph');
  expect(inView()).toBe('demo-hv-b');

  // Without an active link the remembered child is passed over for the one in the record.
  core.write('familyLinks', 'demo-ph_demo-hv-b', { status: 'revoked' });
  await signIn('demo-ph');
  expect(inView()).toBe('demo-hv-a');
  // An active link alone does not bring the earlier choice back.
  core.write('familyLinks', 'demo-ph_demo-hv-b', { status: 'active' });
  await signIn('demo-ph');
  expect(inView()).toBe('demo-hv-a');

  // The link to demo-hv-b is active here, but it is not picked in place of the lost child: the
  // field is absent.
  core.write('familyLinks', 'demo-ph_demo-hv-a', { status: 'revoked' });
  await signIn('demo-ph');
  expect(provider.state.user).not.toHaveProperty('selectedStudentUid');
});
