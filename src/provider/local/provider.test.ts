/*
 * Runs the shared provider contract against the offline provider, then tests what is particular to
 * it: names it lacks, accounts, listeners and reads for administrators. Each test makes its own
 * core from the fixtures. Those that need the clock, the storage or the blob addresses keep hold
 * of the memory environment beneath the core.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { describeProvider, describeWrites } from '../../../test/contract/suite';
import { loadScripts } from '../../../test/fixtures/globals';
import { fixtureCore, memoryEnvironment } from '../../../test/fixtures/local-provider';
import { unchecked } from '../../../test/fixtures/unchecked';
import { rememberedAccount } from './accounts/accounts';
import { offlineProvider } from './provider';

beforeAll(() =>
  loadScripts(
    'cert-ops',
    'schedule-ops',
    'materials',
    'assign-ops',
    'progress-ops',
    'admin-work-ops',
    'programs',
  ),
);

/**
 * Makes a new core at each call, so that a contract test need not start from what another has
 * written.
 */
const create = () => offlineProvider(fixtureCore());
describeProvider('offline', create);
describeWrites('offline', create);

describe('names that the offline table lacks', () => {
  test('fail when called and write nothing', async () => {
    // Keeps the notice out of the test output and records it for the check at the end.
    const info = vi.spyOn(console, 'info').mockImplementation(() => {});
    const core = fixtureCore('demo-admin');
    const { data } = offlineProvider(core);
    const before = core.store.text();
    await expect(data.transferStudent('WAY-01', 'KID-01', 'demo-hv-a')).rejects.toMatchObject({
      code: 'demo-only',
      message: 'Mục này chưa mô phỏng trong bản demo: transferStudent. Hệ thống tài khoản sẽ nối sau.',
    });
    // Every plain object inherits a constructor, so a bare lookup would find one. The table
    // answers only with its own properties and treats this name as missing.
    await expect(Reflect.get(data, 'constructor')()).rejects.toHaveProperty('code', 'demo-only');
    expect(core.store.text()).toBe(before);
    expect(info).toHaveBeenCalledWith('[Quilo DEMO] Chưa mô phỏng:', 'transferStudent');
    info.mockRestore();
  });

  test('watchers never call back; `then` and symbols are nothing', () => {
    const { data } = create();
    const heard = vi.fn();
    // The first call subscribes and the second ends the subscription, so a missing watcher must
    // still return a function.
    Reflect.get(data, 'watchSomething')(heard)();
    expect(heard).not.toHaveBeenCalled();
    expect([Reflect.get(data, 'then'), Reflect.get(data, Symbol.iterator)]).toEqual([undefined, undefined]);
  });
});

describe('accounts', () => {
  test('the account entry names the user, and the device remembers it until the sign-out', async () => {
    const environment = memoryEnvironment();
    const core = fixtureCore('', environment);
    // The name and the password here must not reach the state: the name comes from the account
    // entry and the password is left out. The phone number has no such rival and does come
    // through.
    const withPassword = { name: 'Tên khác', password: 'cũ', phone: '0900000001' };
    core.write('users', 'demo-hv-a', withPassword);
    const provider = offlineProvider(core);
    // Spaces around the address and capital letters make no difference to the sign-in.
    await provider.signIn(' DEMO-HV-A@quilo.example ', provider.seedPassword);
    expect(provider.state).toEqual({
      status: 'signed',
      mode: 'emulator',
      backendHint: 'android-demo',
      error: '',
      user: {
        id: 'demo-hv-a',
        uid: 'demo-hv-a',
        email: 'demo-hv-a@quilo.example',
        name: 'Trần An',
        role: 'hv',
        roleLabel: 'Học viên',
        active: true,
        classes: ['WAY-01'],
        phone: '0900000001',
        updatedAtMs: environment.clock,
      },
    });
    // One sign-in makes one announcement, and it carries the finished state.
    expect(environment.announced).toEqual([provider.state]);
    // A second core over the same environment finds the account, so the memory lies with the
    // device and not with the core.
    expect(rememberedAccount(fixtureCore('', environment))?.uid).toBe('demo-hv-a');
    await provider.signOut();
    expect(rememberedAccount(core)).toBeUndefined();
  });

  test('the sign-in page reads from the state why it was refused', async () => {
    const provider = offlineProvider(fixtureCore());
    const error = 'Tài khoản demo hoặc mật khẩu chưa đúng. Chọn vai trong thanh DEMO.';
    // The same text is thrown and kept in the state, so a page may use either.
    await expect(provider.signIn('demo-gv@quilo.example', 'sai')).rejects.toThrow(error);
    expect(provider.state).toMatchObject({ status: 'anon', error });
  });

  test('a device that refuses to remember leaves everything as it was', async () => {
    const environment = memoryEnvironment();
    const provider = offlineProvider(fixtureCore('demo-gv', environment));
    const [admin] = provider.seedAccounts;
    const before = provider.state;
    // From here on the environment refuses to store anything, which makes both the sign-in and the
    // sign-out fail.
    environment.full = true;
    await expect(provider.signIn(admin?.email ?? '', provider.seedPassword)).rejects.toThrow('Quota');
    await expect(provider.signOut()).rejects.toThrow('Quota');
    // The same object, not merely an equal one: a failed change must not even replace the state.
    expect(provider.state).toBe(before);
    expect(environment.announced).toEqual([]);
  });

  test('a new file scope closes what was open and makes a waiting write stale', async () => {
    const environment = memoryEnvironment();
    const core = fixtureCore('demo-admin', environment);
    const provider = offlineProvider(core);
    await provider.data.openMaterial({ id: 'm-greetings' });
    expect(environment.blobUrls.size).toBe(1);
    // The contract leaves this method optional, hence the fallback.
    const epoch = provider.fileContextEpoch?.() ?? 0;
    const before = core.store.text();
    // Not awaited on purpose. The scope has to change while the write is still under way, or the
    // write would simply succeed.
    const waiting = provider.data.updatePerson('pe-dung', { name: 'Vũ Thị Dung' });
    provider.dropOpenFiles();
    await expect(waiting).rejects.toHaveProperty('code', 'stale');
    // Dropping the files raises the epoch by one and revokes the one blob address that was open.
    expect([provider.fileContextEpoch?.(), environment.blobUrls.size]).toEqual([epoch + 1, 0]);
    expect(core.store.text()).toBe(before);
  });
});

// Subscribing calls the listener at once, and a round of announcements goes to those who were
// listening when it began. So late is heard once, during its own subscription, and the stopped
// listener is still told in this round.
test('a listener that comes or goes while others are told', () => {
  const core = fixtureCore();
  const heard: string[] = [];
  const late = () => heard.push('late');
  const twice = () => heard.push('twice');
  let started = false;
  core.subscribe(() => {
    // The first call comes during subscribe, when stop has no value yet and reading it would
    // throw.
    if (!started) return;
    heard.push('first');
    stop();
    core.subscribe(late);
  });
  core.subscribe(twice);
  // The same function is subscribed twice, and stop must end only one of the two subscriptions.
  const stop = core.subscribe(twice);
  // Forgets the calls that came from subscribing, so only the round below is compared.
  heard.length = 0;
  started = true;
  core.emit();
  expect(heard).toEqual(['first', 'late', 'twice', 'twice']);
});

test('what only administrators read is closed to teachers', async () => {
  const { data } = offlineProvider(fixtureCore('demo-gv'));
  const message = 'Chỉ quản trị demo được đọc dữ liệu quản trị.';
  for (const read of [
    data.listPeople(),
    data.listPeoplePage(),
    data.searchPeoplePage(),
    data.countPeople(),
    data.listFamilyLinksPage(),
    data.countFamilyLinks(),
    data.adminOps(),
    data.adminOpsByScreen('home'),
    unchecked(data).callReadOp('adminOpsStats'),
    unchecked(data).adminReport({}),
    data.adminSiteContent(),
    data.listAuditPage(),
    data.auditLog(),
    data.certHistory('cert-a'),
  ]) {
    await expect(read).rejects.toMatchObject({ code: 'demo-only', message });
  }
  // These two carry a check of their own, with a message that names the task.
  await expect(data.adminWork('today')).rejects.toThrow('Chỉ quản trị demo xem việc cần làm.');
  await expect(data.adminScheduleConflicts()).rejects.toThrow('Chỉ quản trị demo đối chiếu lịch.');
  // These reads do not fail for a teacher but answer with nothing, so a page that shows them can
  // still be drawn.
  expect(await data.listUsersPage({ role: 'hv' })).toMatchObject({ rows: [], done: true, cursor: null });
  expect([
    await data.countUsers(),
    await data.linksFor(['demo-hv-a']),
    await data.classSeatsFor(['WAY-01']),
  ]).toEqual([null, [], {}]);
});
