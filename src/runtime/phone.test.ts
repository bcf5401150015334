/*
 * Runs the phone runtime against an in-memory provider and checks navigation, drafts, writes and
 * the shaping of sessions. Most tests create a runtime, drive it through its public methods and
 * compare snapshots. Where a place must be found as it was left, they compare route objects by
 * identity, since equal contents alone do not prove it. A change of user goes through the fake
 * provider, which swaps its state and then calls its subscribers.
 */
import { expect, test } from 'vitest';
import type { DataOperations, ProviderState } from '../provider/contract';
import { create, type PhoneRuntime, type Snapshot, sessionView } from './phone';

/** A provider with the given operations, whose signed user the test changes. */
function newProvider(operations: Partial<DataOperations> = {}) {
  const listeners: ((state: ProviderState) => void)[] = [];
  // The role is the same for every user, so a different uid is what makes the runtime see another
  // actor.
  const state = (uid: string, name = uid): ProviderState => ({
    status: uid ? 'signed' : 'anon',
    mode: 'emulator',
    error: '',
    user: uid ? { uid, name, email: '', role: 'gv' } : null,
  });
  const provider = {
    state: state('an'),
    data: operations,
    signIn: async () => {},
    signOut: async () => {},
    subscribe(listener: (state: ProviderState) => void) {
      listeners.push(listener);
      return () => {};
    },
  };
  return {
    auth: provider,
    become(uid: string, name?: string) {
      // The state is replaced before the listeners run, because the runtime ignores the argument
      // and reads the provider's own `state`.
      provider.state = state(uid, name);
      for (const listener of listeners) listener(provider.state);
    },
  };
}

const placeOf = ({ route, canBack }: Snapshot) =>
  `${route.screen}${JSON.stringify(route.params)}${canBack ? ' <' : ''}`;

test('the way back follows what was opened', () => {
  const runtime = create(newProvider().auth);
  // Opening the same session twice adds one step back. `attendance` replaces `journal`, so Back
  // leads to the session. Returning from `classEdit` to `classes` drops the doubled entry, so the
  // next Back reaches home. A tab empties the history, and Back then stays put.
  const steps: readonly (readonly [does: () => void, place: string])[] = [
    [() => runtime.go('session', { id: 'a' }), 'session{"id":"a"} <'],
    [() => runtime.go('session', { id: 'a' }), 'session{"id":"a"} <'],
    [() => runtime.go('journal', { id: 'a' }), 'journal{"id":"a"} <'],
    [() => runtime.go('attendance', { id: 'a' }, true), 'attendance{"id":"a"} <'],
    [() => runtime.back(), 'session{"id":"a"} <'],
    [() => runtime.back(), 'home{}'],
    [() => runtime.go('classes'), 'classes{} <'],
    [() => runtime.go('classEdit', { id: 'a' }), 'classEdit{"id":"a"} <'],
    [() => runtime.go('classes', {}, true), 'classes{} <'],
    [() => runtime.back(), 'home{}'],
    [() => runtime.openTab('schedule'), 'schedule{}'],
    [() => runtime.back(), 'schedule{}'],
  ];
  for (const [does, place] of steps) {
    does();
    expect(placeOf(runtime.snapshot())).toBe(place);
  }
});

test.each<[found: string, as: string, ...moves: ((runtime: PhoneRuntime) => void)[]]>([
  ['a list from another tab', 'left', (phone) => phone.openTab('home'), (phone) => phone.openTab('reports')],
  ['a list from a button', 'left', (phone) => phone.openTab('home'), (phone) => phone.go('reports')],
  [
    'a list after an edit',
    'left',
    (phone) => phone.go('reportEdit', { id: 'a' }),
    (phone) => phone.go('reports', {}, true),
  ],
  [
    'a list after something new was saved, which its filters might hide',
    'new',
    (phone) => phone.go('reportEdit', { classId: 'A' }),
    (phone) => phone.go('reports', {}, true),
  ],
])('%s is found as %s', (_, as, ...moves) => {
  const runtime = create(newProvider().auth);
  runtime.go('reports');
  const { route } = runtime.snapshot();
  for (const move of moves) move(runtime);
  const found = runtime.snapshot().route;
  // Contents match in every case; identity separates the kept list from a fresh one. Only
  // `reportEdit` without an `id` counts as new and makes the runtime forget the stored list.
  expect([found, found === route]).toEqual([route, as === 'left']);
});

test('a class that a link names begins afresh, and is found as it was left by Back and after an edit', () => {
  const runtime = create(newProvider().auth);
  runtime.go('materials', { classId: 'A' });
  const { route } = runtime.snapshot();
  runtime.go('materialEdit', { id: 'a' });
  // The replaced form finds an equal route on top of the history and takes that very object, not
  // the new one built from these parameters.
  runtime.go('materials', { classId: 'A' }, true);
  expect(runtime.snapshot().route).toBe(route);
  runtime.go('profile');
  runtime.go('materials', { classId: 'A' });
  expect(runtime.snapshot().route).not.toBe(route);
  runtime.back();
  runtime.back();
  expect(runtime.snapshot().route).toBe(route);
});

test('a draft stops every move at once, and goes with its owner', () => {
  const { auth, become } = newProvider();
  const runtime = create(auth);
  const discarded: string[] = [];
  runtime.go('journal');
  runtime.markDraft(() => discarded.push('journal'));
  for (const move of [() => runtime.go('home'), () => runtime.openTab('home'), () => runtime.back()]) {
    // The error must come synchronously, before the route changes; the check after the renaming
    // finds `journal` still open.
    expect(move).toThrow(expect.objectContaining({ code: 'unsaved' }));
  }
  // An actor is a uid with a role, so a new name alone leaves the draft and the place untouched.
  become('an', 'An, renamed');
  expect([runtime.hasUnsavedChanges(), runtime.snapshot().route.screen]).toEqual([true, 'journal']);
  become('binh');
  expect([runtime.hasUnsavedChanges(), placeOf(runtime.snapshot()), discarded]).toEqual([
    false,
    'home{}',
    ['journal'],
  ]);
  // Saving clears the draft without its callback, so `discardConfirmed` afterwards has nothing to
  // call and `discarded` gains no entry.
  runtime.markDraft(() => discarded.push('saved'));
  runtime.saved();
  expect([runtime.discardConfirmed(), discarded]).toEqual([true, ['journal']]);
});

test('listeners hear of every change at once, and a write is busy until it has settled', async () => {
  const { auth, become } = newProvider({
    saveReport: async ({ id }) => ({ id: `saved ${id}` }),
    saveGrade: () => {
      throw new Error('refused');
    },
  });
  const runtime = create(auth);
  const heard: string[] = [];
  runtime.subscribe(({ user, busy, dirty }) =>
    heard.push(`${user?.uid}${busy ? ' busy' : ''}${dirty ? ' dirty' : ''}`),
  );
  const failing = runtime.subscribe(() => {
    heard.push('other');
  });
  failing();
  become('an');
  runtime.markDraft();
  const write = runtime.write('saveReport', {
    id: 'r1',
    classId: 'A1',
    studentUid: 'hv1',
    periodKey: '2030-01',
  });
  // The write is counted before `write` returns, so the refusal shows at once, and it tells the
  // listeners nothing.
  expect(runtime.discardConfirmed()).toBe(false);
  expect(await write).toEqual({ id: 'saved r1' });
  runtime.saved();
  runtime.saved();
  // In order: the two subscriptions, the same user again, the draft, the write's start and end,
  // then both saves. The second save changes nothing but is still heard.
  expect(heard).toEqual(['an', 'other', 'an', 'an dirty', 'an busy dirty', 'an dirty', 'an', 'an']);
  const grade = { assignmentId: 'a1', studentUid: 'hv1', version: 1, score: 8 };
  // The operation throws before it returns a promise; the runtime turns that into a rejection, and
  // the count of writes still falls back to zero.
  await expect(runtime.write('saveGrade', grade)).rejects.toThrow('refused');
  expect(runtime.isBusy()).toBe(false);
});

test('a session as the phone shows it', () => {
  const view = {
    id: 's',
    classId: 'A1-07',
    date: '2026-12-27',
    start: '08:30',
    end: '10:00',
    startMin: 510,
    endMin: 600,
    room: 'Phòng 201',
    roomId: '',
    staffUid: 'gv',
    status: 'cancelled',
    sessionNo: 17,
    contentSessionNo: 17,
    makeupOf: '',
    makeupBy: 'm',
    kind: '',
  };
  // These three are left out because they can be derived: 510 minutes give 08:30, 600 give 10:00,
  // and the session number falls back to `contentSessionNo`, 17.
  const { start, end, sessionNo, ...stored } = view;
  expect([stored, null].map(sessionView)).toEqual([view, null]);
  // Without minutes, the times are the two HH:MM matches in `slot`; the text '3' becomes a number,
  // and a missing status reads as `scheduled`.
  const old = sessionView({ id: 'o', slot: '18:00–19:30', sessionNo: '3' });
  expect([old?.start, old?.end, old?.sessionNo, old?.status]).toEqual(['18:00', '19:30', 3, 'scheduled']);
});
