import { expect, onTestFinished, test, vi } from 'vitest';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { portalPage, signIn } from '../../../test/fixtures/portal-page';
import { begin, reasonOf } from './load';
import { type Paged, pagedList } from './paged-list';

class Field {
  constructor(readonly value: string) {}
}
Object.assign(globalThis, { HTMLInputElement: Field });
const typing = (text: string): Event =>
  Object.create(Event.prototype, { target: { value: new Field(text) } });

async function listPage({ onDemand = false } = {}) {
  const page = await portalPage();
  signIn({ uid: 'admin1', role: 'admin' });
  const server = heldAnswers<unknown[], Paged>();
  const slot = pagedList({
    filters: { q: '', status: '' },
    ask: (_, { q, status }, cursor) => server.ask([q + status, cursor]),
    failure: (error) => reasonOf(error, ''),
    keyOf: String,
    watch: ['_req'],
    onDemand,
  });
  const list = slot(page);
  list.want();
  return { page, server, slot, list };
}

const opaque = { document: 'b' };

test.each([
  [{ cursor: 2, hasMore: true }, 2],
  [{ after: opaque, done: false }, opaque],
  [{ next: 'b' }, 'b'],
  [{ cursor: opaque, hasMore: false }, null],
  [{ cursor: opaque, done: true }, null],
  [{ next: null }, null],
])('after a page that ends with %j more is read from %j', async (end, cursor) => {
  const { server, list } = await listPage();
  await server.answer(0, { rows: ['a', 'b'], ...end });
  list.want();
  list.more();
  list.more();
  expect(server.asked.slice(1)).toEqual(cursor ? [['', cursor]] : []);
});

test('a failed load-more keeps the rows and is retried from its place; a row shows once', async () => {
  const { server, list } = await listPage();
  await server.answer(0, { rows: ['a', 'b'], next: 2 });
  list.more();
  await server.refuse(1, 'Mất mạng');
  list.want();
  expect([list.rows, list.error, list.busy]).toEqual([['a', 'b'], 'Mất mạng', false]);
  list.retry();
  await server.answer(2, { rows: ['b', 'c'] });
  expect([server.asked[2], list.rows, list.error, list.hasMore]).toEqual([
    ['', 2],
    ['a', 'b', 'c'],
    '',
    false,
  ]);
});

test('a new list drops a running load-more with its busy mark, and never uses the old cursor', async () => {
  const { server, list } = await listPage();
  await server.answer(0, { rows: ['a'], next: 1 });
  list.more();
  list.filter({ status: 'active' });
  await server.refuse(2, 'Mất mạng');
  await server.answer(1, { rows: ['late'], next: 2 });
  expect([list.rows, list.busy, list.hasMore, list.empty]).toEqual([['a'], false, false, false]);
  list.retry();
  await server.answer(3, { rows: [] });
  expect([server.asked[3], list.empty, list.filtered]).toEqual([['active', null], true, true]);
});

test('pages lead back by the cursors that led there, and a write starts at the first again', async () => {
  const { page, server, list } = await listPage();
  await server.answer(0, { rows: ['a'], next: 'second' });
  list.previous();
  list.next();
  await server.answer(1, { rows: ['b'], next: 'third' });
  list.next();
  await server.answer(2, { rows: ['c'] });
  list.previous();
  await server.answer(3, { rows: ['b'], next: 'third' });
  expect([list.rows, list.pageNo]).toEqual([['b'], 2]);
  begin(page, '_req');
  list.want();
  expect(server.asked.map(([, cursor]) => cursor)).toEqual([null, 'second', 'third', 'second', null]);
});

test('what was added to the list is still there when its user comes back to it, as it is by then', async () => {
  const { page, server, list } = await listPage();
  await server.answer(0, { rows: ['a'], next: 'second' });
  list.more();
  await server.answer(1, { rows: ['b'], next: 'third' });
  page._staleReq += 1;
  list.want();
  await server.answer(2, { rows: ['new', 'a'], next: 'by now second' });
  expect([list.rows, list.busy]).toEqual([['a', 'b'], false]);
  await server.answer(3, { rows: ['b'], next: 'by now third' });
  expect(list.rows).toEqual(['new', 'a', 'b']);
  list.more();
  expect(server.asked.map(([, cursor]) => cursor)).toEqual([
    ...[null, 'second'],
    ...[null, 'by now second', 'by now third'],
  ]);
});

test('a row that is written while its list is read again does not go back to what it was', async () => {
  const { page, server, list } = await listPage();
  await server.answer(0, { rows: ['draft'] });
  page._staleReq += 1;
  list.want();
  list.patchRows(() => 'published');
  list.want();
  await server.answer(1, { rows: ['draft'] });
  expect(list.rows).toEqual(['published']);
  await server.answer(2, { rows: ['published', 'new'] });
  list.patchRows((row) => row);
  list.want();
  expect([list.rows, server.asked.length]).toEqual([['published', 'new'], 3]);
});

test('typing asks once, after a pause, and not for the next user', async () => {
  const { page, server, slot, list } = await listPage();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  for (const text of ['w', 'wa', 'way ']) {
    list.fields.q.change(typing(text));
    vi.advanceTimersByTime(249);
  }
  await server.answer(0, { rows: ['unsearched'] });
  vi.advanceTimersByTime(1);
  expect([server.asked.slice(1), list.rows, list.fields.q.value]).toEqual([[['way', null]], [], 'way ']);

  list.fields.q.change(typing('private'));
  signIn({ uid: 'admin2', role: 'admin' });
  vi.runAllTimers();
  expect([server.asked.length, slot(page).filters.q, slot(page).busy]).toEqual([2, '', false]);
});

test('on demand, edited conditions read nothing; more, and a return, belong to those that were asked for', async () => {
  const { page, server, list } = await listPage({ onDemand: true });
  await server.answer(0, { rows: ['a'], next: 1 });
  list.filter({ q: 'typed' });
  list.more();
  await server.answer(1, { rows: ['b'] });
  page._staleReq += 1;
  list.want();
  await server.answer(2, { rows: ['a'], next: 1 });
  list.reload();
  const asked = server.asked.map(([filters, cursor]) => `${filters} from ${cursor}`);
  expect(asked).toEqual([' from null', ' from 1', ' from null', ' from 1', 'typed from null']);
});
