/** The policy over a made-up cloud, which can answer what a sound backend never would. The journeys use the real one. */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { unchecked } from '../../../test/fixtures/unchecked';
import { fields } from '../../common/record';
import type { Role } from '../../records';
import { SignInState } from '../cloud/core/state';
import type { Provider } from '../contract';
import readOnly from './index';

/**
 * The teacher 'me' takes this session, but its class 'SUB' is not among `classes` below. That gap
 * is what makes 'me' a substitute.
 */
const substituted = { id: 's1', classId: 'SUB', staffUid: 'me' };
/**
 * `done` is a string here and the summary is expected to give the number 3. Only 'A' names staff,
 * so 'B' can show a class without teachers.
 */
const classes = [
  { id: 'A', programId: 'P1', done: '3', staffUids: ['me', 'other'] },
  { id: 'B', programId: 'P1' },
];
const linkTo = (studentUid: string, status: string) => ({ parentUid: 'me', studentUid, status });

/**
 * Signs 'me' in with the given role, lays the read-only policy over a fake cloud and hands back
 * both sides: `cloud` as it was made and `data` as a page sees it. The given `operations` are
 * spread last, so a test replaces just the answers it cares about.
 */
function installed(role: Role, operations: object = {}, materialReferenceKeyReady = true) {
  const events: string[] = [];
  vi.stubGlobal('dispatchEvent', ({ type }: Event) => events.push(type));
  onTestFinished(() => void vi.unstubAllGlobals());
  const state = new SignInState();
  state.set({
    status: 'signed',
    user: { uid: 'me', name: 'Tôi', email: '', role, selectedStudentUid: 'an' },
  });
  const cloud = {
    myClasses: async () => classes,
    // Two sessions of the same class, while the tests expect a single 'SUB' row: a class taken
    // over for several sessions is listed once.
    listSessionsRange: async () => [substituted, { ...substituted, id: 's2' }],
    sessionById: async () => substituted,
    myFamilyLinks: async () => [linkTo('an', 'active'), linkTo('binh', 'active'), linkTo('chi', 'pending')],
    callReadOp: async (name: string) => name,
    listGrades: async () => [],
    sessionLog: async () => 'log',
    saveAttendance: vi.fn(),
    ...operations,
  };
  // The getter sits on the prototype because `Object.assign` would read it once and copy the
  // value. Here each read of `auth.state` follows the latest `state.set`.
  const auth: Provider = Object.create({
    get state() {
      return state.current;
    },
  });
  Object.assign(auth, {
    data: cloud,
    subscribe: state.subscribe.bind(state),
    dropOpenFiles: vi.fn(),
    resetPassword: vi.fn(),
  });
  const installation = readOnly.install(auth, { capabilities: { materialReferenceKeyReady } });
  // Drops whatever was announced during the installation. The array is emptied and not replaced,
  // since the stubbed `dispatchEvent` keeps pushing to this same one.
  events.length = 0;
  // `auth.data` is read after the install, so `data` is the guarded object and no longer `cloud`.
  return { auth, state, cloud, events, installation, data: auth.data };
}

/**
 * Brings any result down to one comparable word: 'answered', or the code of the error. An error
 * without a code gives `undefined`, so a stray failure cannot pass for a refusal.
 */
const outcomeOf = (answer: unknown) =>
  Promise.resolve(answer).then(
    () => 'answered',
    (error) => fields(error).code,
  );

describe('the installation', () => {
  test('leaves no way to a write, and can be undone', async () => {
    const { auth, data, cloud, installation } = installed('admin');
    const refused = { code: 'quilo/read-only', method: 'saveAttendance', message: readOnly.readOnlyMessage };
    await expect(unchecked(data).saveAttendance()).rejects.toMatchObject(refused);
    await expect(auth.resetPassword('a@b.c')).rejects.toMatchObject({ method: 'resetPassword' });
    // A property descriptor would be another way to the raw function, so its value must be empty
    // as well.
    expect(Object.getOwnPropertyDescriptor(data, 'saveAttendance')?.value).toBeUndefined();
    // `Reflect` reports a blocked change as `false`, where a plain assignment in a module would
    // throw and hide the other two results.
    expect([
      Reflect.set(data, 'extra', 1),
      Reflect.set(data, 'roster', 1),
      Reflect.deleteProperty(data, 'myClasses'),
    ]).toEqual([false, false, false]);
    expect(cloud.saveAttendance).not.toHaveBeenCalled();
    // These counts pin the two lists of the policy: opening or closing a read means changing the
    // number here too.
    expect([readOnly.readMethods.length, readOnly.readCallableNames.length]).toEqual([60, 22]);

    // A second install on the same provider gives back the first installation, so the policy is
    // not laid over itself.
    expect(readOnly.install(auth)).toBe(installation);
    installation.dispose();
    expect([Object.is(auth.data, cloud), 'rosterForSession' in cloud, 'operationalPolicy' in auth]).toEqual([
      true,
      false,
      false,
    ]);
    // Without options the capability is off, and nothing of the first installation's `true` is
    // carried over.
    expect(readOnly.install(auth).capabilities).toEqual({ materialReferenceKeyReady: false });
    // The epoch stands at 1 and not at 0, so something that remembers the number from before the
    // undoing does not take it for the current one.
    expect(auth.fileContextEpoch?.()).toBe(1);
  });

  test.each([
    ['adminReport', false, 'answered'],
    ['sessionCreate', true, 'quilo/read-only-callable'],
    ['staffCatalog', true, 'quilo/read-only-callable'],
    ['learnerMaterialList', false, 'quilo/capability-required'],
    ['learnerMaterialList', true, 'answered'],
  ])('the callable %s with the capability %s: %s', async (name, capability, outcome) => {
    expect(await outcomeOf(unchecked(installed('admin', {}, capability).data).callReadOp(name, {}))).toBe(
      outcome,
    );
  });

  test.each([
    ['answer', async () => []],
    ['failure', () => Promise.reject(new Error('theirs'))],
  ])('the %s of a read never reaches the next person', async (_, answer) => {
    // The person signs out while the read is under way. Both the rows and the backend's own error
    // must then give way to 'quilo/stale-actor'; the second call starts with nobody signed in and
    // is refused as such.
    const { data, state } = installed('hv', {
      listGrades: () => {
        state.set({ status: 'anon', user: null });
        return answer();
      },
    });
    expect(await outcomeOf(data.listGrades({}))).toBe('quilo/stale-actor');
    expect(await outcomeOf(data.listGrades({}))).toBe('quilo/signed-out');
  });

  test('the epoch moves with the identity alone, before any listener hears of it', () => {
    const { auth, state, events } = installed('gv');
    const heard: unknown[] = [];
    auth.subscribe(() => heard.push(auth.fileContextEpoch?.()));
    state.set({ error: 'Mất kết nối.' });
    state.set({ status: 'blocked' });
    // The first 0 is heard on subscribing and the second after the error message, which leaves the
    // person the same. The blocked status moves the epoch, and the listener already reads 1 when
    // it is told.
    expect([heard, events]).toEqual([
      [0, 0, 1],
      ['oe-auth', 'oe-auth', 'quilo-file-scope', 'oe-auth'],
    ]);
  });
});

describe('a parent’s choice of child', () => {
  // 'chi' is refused because the link is only pending, and the id of 129 characters as a bad
  // argument. 'an' is already the chosen child, so the answer is good but nothing is announced.
  test.each<[Role, string, string]>([
    ['gv', 'binh', 'permission-denied'],
    ['ph', 'x'.repeat(129), 'quilo/bad-argument'],
    ['ph', 'chi', 'permission-denied'],
    ['ph', 'an', 'answered'],
  ])('%s choosing %.5s changes nothing', async (role, child, outcome) => {
    const { auth, data, events } = installed(role);
    expect([await outcomeOf(data.selectChild(child)), auth.state.user?.selectedStudentUid, events]).toEqual([
      outcome,
      'an',
      [],
    ]);
  });

  test('is announced, closes the open files and ends the reads for the other child', async () => {
    let answer = (_: never[]) => {};
    const { auth, data, events } = installed('ph', {
      listGrades: () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
    });
    const heard: unknown[] = [];
    auth.subscribe(({ user }) => heard.push(user?.selectedStudentUid));
    const earlier = outcomeOf(data.listGrades({}));
    await new Promise(setImmediate);
    // The spaces are there to be trimmed: the answer and the announced child are both 'binh'.
    expect(await data.selectChild(' binh ')).toBe('binh');
    answer([]);
    expect([await earlier, heard, events]).toEqual([
      'quilo/stale-actor',
      ['an', 'binh'],
      ['oe-auth', 'quilo-file-scope'],
    ]);
    expect(auth.dropOpenFiles).toHaveBeenCalledOnce();
  });

  test('reaches the certificates, which the server would list for the child of the record', async () => {
    const listCertificatesPage = vi.fn(async () => ({ rows: [], next: null }));
    const { data } = installed('ph', { listCertificatesPage });
    await data.selectChild('binh');
    // The page names no child; the policy has to add the chosen one to the query.
    await data.listCertificatesPage({ limit: 50 });
    expect(listCertificatesPage).toHaveBeenCalledWith({ studentUid: 'binh', limit: 50 });
  });
});

describe('the classes', () => {
  test('a substitute gets the sessions and their learners, never the class', async () => {
    // The second learner has no uid and is missing from the expected roster. The session is a
    // copy, so changing it further down leaves `substituted` as it was.
    const context = { session: { ...substituted }, students: [{ uid: 'an' }, { name: 'Không mã' }] };
    const listGrades = async ({ classId }: { classId: string }) => [{ id: 'both' }, { id: classId, classId }];
    const { data } = installed('gv', { listGrades, callReadOp: async () => context });
    expect(await data.myClasses()).toEqual([
      ...classes,
      { id: 'SUB', code: 'SUB', programName: 'Buổi dạy thay', sessionOnly: true },
    ]);
    // Both classes return the row 'both', yet it comes out once. There is no 'SUB' row, as the
    // substitute's class is not asked for its grades.
    expect((await data.listGrades({})).map(({ id }) => id)).toEqual(['both', 'A', 'B']);
    expect((await data.rosterForSession('s1')).current).toEqual([
      { uid: 'an', name: 'Học viên', enrollId: 'an', status: 'active' },
    ]);
    // From here the server's answer names another class than the session 's1' does, which is why
    // the roster at the end of the list is refused.
    context.session.classId = 'A';
    const reads = [
      data.listGrades({ classId: 'SUB' }),
      data.listGrades({ classId: 'C' }),
      data.sessionLog('SUB', 1, { sessionId: 's1' }),
      data.sessionLog('A', 1, { sessionId: 'own' }),
      data.rosterForSession('s1'),
    ];
    expect(await Promise.all(reads.map(outcomeOf))).toEqual([
      'quilo/substitute-data-unavailable',
      'permission-denied',
      'quilo/read-scope-unavailable',
      'answered',
      'quilo/scope-mismatch',
    ]);
  });

  test('are asked for once by all the reads of one paint, and again by the next, or for somebody else', async () => {
    const myClasses = vi.fn(async () => classes);
    const listSessionsRange = vi.fn(async () => [substituted]);
    const { data, installation, state } = installed('gv', {
      myClasses,
      listSessionsRange,
      getCurriculum: async () => null,
    });
    // One screen's worth of reads: the classes, the grades of all of them and a summary for each.
    // It returns running totals, not the calls of this paint alone.
    const paint = async () => {
      const listed = await data.myClasses();
      await Promise.all([data.listGrades({}), ...listed.map(({ id }) => data.mobileClassSummary(id))]);
      return [myClasses, listSessionsRange].map(({ mock }) => mock.calls.length);
    };
    // The sessions of the teacher's classes, and those of others that name the teacher.
    expect(await installation.askOnce(paint)).toEqual([1, 2]);
    // The totals double from 1 and 2 to 2 and 4, so nothing is kept from one `askOnce` to the
    // next.
    expect(await installation.askOnce(paint)).toEqual([2, 4]);
    // Two more calls, the third and fourth, because the person changes in between. The two reads
    // after it stand outside `askOnce` and share nothing, which makes six.
    await installation.askOnce(async () => {
      await data.myClasses();
      state.set({ user: { uid: 'you', name: 'Bạn', email: '', role: 'gv' } });
      await data.myClasses();
    });
    await data.myClasses();
    await data.myClasses();
    expect(myClasses).toHaveBeenCalledTimes(6);
  });

  test.each([
    [[{ id: 'm', classId: 'C' }], 'quilo/scope-mismatch'],
    [[{ id: 'm', programId: 'P2' }], 'quilo/scope-mismatch'],
    [{ rows: [] }, 'quilo/provider-contract'],
  ])('a class’s list answered with %j fails whole', async (rows, code) => {
    // One foreign row, or an answer that is no array, refuses the whole list; the row is not
    // quietly left out.
    expect(await outcomeOf(installed('gv', { listMaterials: async () => rows }).data.listMaterials({}))).toBe(
      code,
    );
  });

  // A learner gets the role's label in place of the other teacher's name, though `userOf` would
  // give it; an admin gets the name itself.
  test.each<[Role, string]>([
    ['hv', 'Giáo viên'],
    ['admin', 'Cô Lan'],
  ])('a summary for %s names the other teacher %s', async (role, name) => {
    const { data } = installed(role, {
      getCurriculum: async () => ({ sessions: { 1: {}, 2: {} } }),
      userOf: async () => ({ name: 'Cô Lan' }),
    });
    expect(await data.mobileClassSummary('A')).toEqual({
      classId: 'A',
      done: 3,
      total: 2,
      teachers: [
        { uid: 'me', name: 'Tôi' },
        { uid: 'other', name },
      ],
    });
  });

  test('nobody counts as a class’s teacher for standing in elsewhere', async () => {
    // The default sessions still name 'me' as a substitute in 'SUB', and that must not put 'me'
    // among the teachers of 'B'. With no `done` and no curriculum both numbers are null, not 0.
    const { data } = installed('gv', { getCurriculum: async () => null });
    expect(await data.mobileClassSummary('B')).toEqual({
      classId: 'B',
      done: null,
      total: null,
      teachers: [],
    });
  });
});

describe('materials', () => {
  // `at` counts the pages from 1, so the first catalogue ends at its third page. In 'never ends'
  // each cursor is new, so the loop check has nothing to find and only the limit can stop it.
  test.each<[string, (at: number) => object, string]>([
    ['ends', (at) => ({ hasMore: at < 3, cursor: { id: at } }), 'answered'],
    ['repeats a cursor', () => ({ hasMore: true, cursor: { id: 'same' } }), 'quilo/pagination-loop'],
    ['gives none', () => ({ hasMore: true }), 'quilo/pagination-loop'],
    ['never ends', (at) => ({ hasMore: true, cursor: at }), 'quilo/pagination-limit'],
    ['does not say', () => ({}), 'quilo/provider-contract'],
  ])('a catalogue that %s', async (_, page, outcome) => {
    let asked = 0;
    const { data } = installed('admin', {
      listMaterials: vi.fn(),
      listMaterialsPage: async () => ({ rows: [], ...page(++asked) }),
    });
    expect(await outcomeOf(data.listMaterials({}))).toBe(outcome);
  });

  // The opener gives no title and the mode 'url', so the title comes from the listed row and the
  // mode is turned into 'external'.
  const link = { mode: 'external', id: 'm', url: 'https://example.com/', title: 'Bài', ephemeral: false };
  test.each<[object, unknown]>([
    [{ status: 'PUBLISHED' }, link],
    [{ isPublished: true }, link],
    [{ status: 'published', id: 'other' }, 'quilo/material-not-found'],
    [{ status: 'published', programId: '' }, 'quilo/ambiguous-material'],
    [{ status: 'published', archivedAt: 1 }, 'quilo/material-revoked'],
    [{ status: 'draft', published: true }, 'quilo/material-not-published'],
    [{ status: 'published', opaque: true, released: false }, 'quilo/material-not-released'],
  ])('opening %j, listed by two classes', async (row, outcome) => {
    const { data } = installed('gv', {
      // The teacher's classes 'A' and 'B' both return this row, so each case has two matches to
      // settle. `row` is spread last and can replace even the id, which leaves nothing to find for
      // 'm'.
      listMaterials: async () => [{ id: 'm', title: 'Bài', programId: 'P1', ...row }],
      openMaterial: async () => ({ mode: 'url', href: link.url }),
    });
    expect(await data.openMaterial({ id: 'm' }).catch((error) => error.code)).toEqual(outcome);
  });
});
