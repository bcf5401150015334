import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import { mounted } from '../frame/routing/navigation';
import type { Portal } from '../portal';
import { load } from './load';
import { type Attempt, dropRun, forgetAttempt, save, saveEach, stopRun } from './save';

const busy = 'authBusy';

async function office() {
  const page = await portalPage();
  signIn({ uid: 'admin1', role: 'admin' });
  const server = heldAnswers<{ content: string; opId: string }, string>();
  const ask = (_: unknown, content: string, { opId }: Attempt) => server.ask({ content, opId });
  const told = { done: vi.fn(), failed: vi.fn() };
  return {
    page,
    server,
    ...told,
    write: (content = 'A') => save(page, { busy, content, ask, ...told }),
    loop: (rows: string[], inBackground = false) =>
      saveEach(page, { busy, rows, keyOf: (row) => row, inBackground, ask, ...told }),
  };
}

function changeUser(page: Portal): void {
  signIn({ uid: 'admin2', role: 'admin' });
  page.setState(page.dropPrivilegedLoads());
}

test('a double click writes once, and the dialog and the app know of it at once', async () => {
  const { page, server, write, done } = await office();
  const undo = mounted(page);
  const [first, second] = [write(), write()];
  expect(server.asked).toHaveLength(1);
  expect([page.modalBusy(), globalThis.QuiloNavigation?.isBusy()]).toEqual([true, true]);
  await rendered(page);
  expect(page.state[busy]).toBe(true);

  await server.answer(0, 'stored');
  expect([await first, await second, done.mock.calls]).toEqual([true, false, [['stored']]]);
  await rendered(page);
  expect([page.state[busy], page.modalBusy(), globalThis.QuiloNavigation?.isBusy()]).toEqual([
    false,
    false,
    false,
  ]);
  undo();
});

test('a failure is told as one and frees the lock', async () => {
  const { page, server, write, done, failed } = await office();
  const saving = write();
  await server.refuse(0, 'Mất mạng');
  expect([await saving, done.mock.calls, failed.mock.calls]).toEqual([false, [], [[new Error('Mất mạng')]]]);
  expect(page.isSaving()).toBe(false);
});

test.each([
  ['a retry of the same content', 'refuse', 'A', () => {}, true],
  ['changed content', 'refuse', 'B', () => {}, false],
  ['the same content after a success', 'answer', 'A', () => {}, false],
  ['another user', 'refuse', 'A', changeUser, false],
  ['a forgotten attempt', 'refuse', 'A', (page: Portal) => forgetAttempt(page, busy), false],
] as const)('the operation id for %s', async (_, end, content, meanwhile, isKept) => {
  const { page, server, write } = await office();
  write('A');
  await server[end](0, '');
  meanwhile(page);
  write(content);
  expect(server.asked).toHaveLength(2);
  expect(server.asked[1]?.opId === server.asked[0]?.opId).toBe(isKept);
});

test.each(['answer', 'refuse'] as const)('after a change of user a late %s touches nothing', async (end) => {
  const { page, server, write, done, failed } = await office();
  const late = write();
  changeUser(page);
  await rendered(page);
  expect([page.state[busy], page.isSaving()]).toEqual([false, false]);
  write('B');
  await server[end](0, '');
  await rendered(page);
  expect([await late, done.mock.calls, failed.mock.calls, page.state[busy]]).toEqual([false, [], [], true]);
});

test('a loop writes one row at a time, goes on after a failure, and retries only that under its old id', async () => {
  const { page, server, loop } = await office();
  const run = loop(['A', 'B', 'C', 'D'], true);
  expect([await loop(['A']), page.isSaving()]).toEqual([null, false]);
  await server.answer(0, '');
  await server.refuse(1, '');
  stopRun(page, busy);
  await server.answer(2, '');
  expect(await run).toEqual({ saved: ['A', 'C'], failed: ['B'], skipped: ['D'] });

  loop(['B', 'A']);
  await server.answer(3, '');
  const [a, b, , bAgain, aAgain] = server.asked.map(({ opId }) => opId);
  expect([bAgain === b, aAgain === a, server.asked.length, page.isSaving()]).toEqual([true, false, 5, true]);
});

test.each([
  ['another user signs in', changeUser],
  ['the provider has another user before the page hears of it', () => signIn({ uid: 'gv1', role: 'gv' })],
  ['its dialog begins anew', (page: Portal) => dropRun(page, busy)],
])('a loop ends without a word when %s', async (_, meanwhile) => {
  const { page, server, loop, done } = await office();
  const run = loop(['A', 'B']);
  await rendered(page);
  meanwhile(page);
  await server.answer(0, '');
  expect([await run, server.asked.length, done.mock.calls, page.isSaving()]).toEqual([null, 1, [], false]);
});

test('what nobody wants any more after a lost answer is not sent again', async () => {
  const { server, write, failed } = await office();
  write('Chọn nhầm An');
  await server.lose(0);
  expect(failed.mock.calls[0]?.[0].message).toContain('xem lại trên trang rồi mới bấm tiếp');
  write('Chọn Anh');
  await server.answer(1, '');
  expect(server.asked.map(({ content }) => content)).toEqual(['Chọn nhầm An', 'Chọn Anh']);
});

test('a lost write that a colleague has undone is told as undone, and the next press writes anew', async () => {
  const { page, failed, done } = await office();
  page.setState({ modal: 'catalogStatus' });
  await rendered(page);
  const campus = { status: 'active' };
  const known = new Set<string>();
  const line = { breaks: true };
  const stop = () =>
    save(page, {
      busy,
      content: 'inactive',
      changes: async (_, wanted, isWritten) =>
        isWritten && campus.status !== wanted ? [{ label: 'Trạng thái', stored: campus.status }] : [],
      // A server that remembers what it has done.
      async ask(_, status, { opId }) {
        if (!known.has(opId)) campus.status = status;
        known.add(opId);
        if (line.breaks) throw new TypeError('Failed to fetch');
      },
      done,
      failed,
    });
  await stop();
  line.breaks = false;
  campus.status = 'active';
  expect([await stop(), campus.status]).toEqual([false, 'active']);
  expect(failed.mock.lastCall).toMatchObject([{ message: expect.stringContaining('Trạng thái: “active”') }]);
  expect([await stop(), campus.status, known.size]).toEqual([true, 'inactive', 2]);
});

type Person = { readonly id?: string; readonly name: string };

/** A form that makes a person, over a line that breaks. */
async function register() {
  const page = await portalPage();
  signIn({ uid: 'admin1', role: 'admin' });
  const server = heldAnswers<{ person: Person; opId: string }, { id: string }>();
  const told = { done: vi.fn(), failed: vi.fn(), reread: vi.fn() };
  const write = (name: string) =>
    save(page, {
      busy,
      content: { name },
      ask: (_, person: Person, { opId }) => server.ask({ person, opId }),
      corrects: (person, { id }) => ({ ...person, id: String(id) }),
      ...told,
    });
  return { page, server, write, ...told };
}

test('after a lost answer a correction changes the record that was made, and an undo its name', async () => {
  const { page, server, write, failed, reread } = await register();
  page.setState({ modal: 'people' });
  await rendered(page);
  write('An');
  await server.lose(0);
  expect([failed.mock.calls[0]?.[0].message, reread.mock.calls.length]).toEqual([
    expect.stringContaining('chưa rõ đã lưu hay chưa'),
    1,
  ]);

  write('Anh');
  await server.answer(1, { id: 'p1' });
  expect(server.asked[1]).toEqual(server.asked[0]);
  await server.lose(2);
  write('An');
  await server.answer(3, { id: 'p1' });
  await server.answer(4, { id: 'p1' });
  expect(server.asked.map(({ person }) => person)).toEqual([
    { name: 'An' },
    { name: 'An' },
    { name: 'Anh', id: 'p1' },
    { name: 'Anh', id: 'p1' },
    { name: 'An', id: 'p1' },
  ]);
  expect(new Set(server.asked.map(({ opId }) => opId)).size).toBe(3);
});

test('a correction that the server refuses is still one of the record that was made', async () => {
  const { page, server, write } = await register();
  page.setState({ modal: 'people' });
  await rendered(page);
  write('An');
  await server.lose(0);
  write('A');
  await server.answer(1, { id: 'p1' });
  await server.refuse(2, 'Tên này chưa đủ.');
  write('A');
  await server.refuse(3, 'Tên này chưa đủ.');
  write('Anh');
  await server.answer(4, { id: 'p1' });
  expect(server.asked.slice(2).map(({ person }) => person)).toEqual([
    { name: 'A', id: 'p1' },
    { name: 'A', id: 'p1' },
    { name: 'Anh', id: 'p1' },
  ]);
});

test("what a button of the page has written is not the new record of a dialog's form", async () => {
  const { page, server, write } = await register();
  write('An');
  await server.lose(0);
  page.setState({ modal: 'people' });
  await rendered(page);
  write('Anh');
  await server.answer(1, { id: 'p1' });
  await server.answer(2, { id: 'p2' });
  expect(server.asked[2]?.person).toEqual({ name: 'Anh' });
});

test('a write whose earlier try was refused after all makes its record', async () => {
  const { server, write } = await register();
  write('An');
  await server.lose(0);
  write('Anh');
  await server.refuse(1, 'Tên này chưa đủ.');
  await server.answer(2, { id: 'p1' });
  expect(server.asked[2]?.person).toEqual({ name: 'Anh' });
});

test.each([
  ['its dialog has closed', true, (page: Portal) => page.closeModal('done'), false],
  ['the page was read again', false, readAgain, false],
  ['the page was read again under its open dialog', true, readAgain, true],
])('the operation id after a lost answer, once %s', async (_, inDialog, meanwhile, isKept) => {
  const { page, server, write } = await register();
  if (inDialog) page.setState({ modal: 'people' });
  await rendered(page);
  write('An');
  await server.lose(0);
  await meanwhile(page);
  await rendered(page);
  write('An');
  expect(server.asked[1]?.opId === server.asked[0]?.opId).toBe(isKept);
});

function readAgain(): Promise<void> {
  return load(
    () => true,
    async () => [],
    { done() {} },
  );
}
