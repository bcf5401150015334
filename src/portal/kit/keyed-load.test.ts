/*
 * Drives one keyed load through repeated `want` and `reload` calls while the test decides when,
 * and in which order, the answers arrive. The list of questions asked shows whether a call was
 * made, `landed` shows which answers were accepted, and the load's own fields show what a screen
 * would see. Moving `_req` or `_staleReq`, or signing in another user, stands for what happens
 * around it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import { keyedLoad } from './keyed-load';
import { begin, reasonOf } from './load';

// Keeps the stubbed `navigator` from reaching later tests when the offline test fails halfway.
afterEach(() => vi.unstubAllGlobals());

async function classPage() {
  const page = await portalPage();
  signIn({ uid: 'gv1', role: 'gv' });
  // Questions are settled by their place in the order of asking, counted from 0, so a later one
  // can overtake an earlier one.
  const server = heldAnswers<string, string>();
  const landed: string[] = [];
  const slot = keyedLoad({
    ask: (_, classId: string) => server.ask(classId),
    failure: (error) => reasonOf(error, ''),
    done: (_, answer) => landed.push(answer),
    watch: ['_req'],
  });
  return { page, server, landed, slot, work: slot(page) };
}

test('a page at rest makes no call, while it loads, once it has, and after a failure', async () => {
  const { server, work } = await classPage();
  // Null reads nothing, the first A1 asks, and the second finds that request still running.
  for (const key of [null, 'A1', 'A1']) work.want(key);
  await server.refuse(0, 'FirebaseError: Mất mạng');
  work.want('A1');
  expect([server.asked, work.error, work.loading]).toEqual([['A1'], 'Mất mạng', false]);
  work.reload();
  await server.answer(1, 'rows');
  work.want('A1');
  expect([server.asked, work.error, work.answer]).toEqual([['A1', 'A1'], '', 'rows']);
});

test('what was read for one key never shows under another, and stays while its own is read again', async () => {
  const { server, work, landed } = await classPage();
  work.want('A1');
  await server.answer(0, 'of A1');
  work.reload();
  expect([work.answer, work.loading]).toEqual(['of A1', false]);
  work.want('B1');
  await server.answer(1, 'of A1, late');
  expect([work.answer, work.loading]).toEqual([null, true]);
  work.reload();
  // Question 3 took the place of question 2 for the same key, so the older answer is dropped
  // although it arrives last.
  await server.answer(3, 'after the write');
  await server.answer(2, 'before the write');
  expect(landed).toEqual(['of A1', 'after the write']);
});

test('whoever comes back has all read again once, and sees only the answer', async () => {
  const { page, server, work } = await classPage();
  const comesBack = () => {
    page._staleReq += 1;
    // The first call starts the quiet read and renews its age, so the second finds nothing
    // outdated. `busy` stays false, and an earlier error stands until an answer comes.
    for (const key of ['A1', 'A1']) work.want(key);
    return [server.asked.length, work.answer, work.busy, work.error];
  };
  work.want('A1');
  await server.answer(0, 'of the morning');
  expect(comesBack()).toEqual([2, 'of the morning', false, '']);
  await server.refuse(1, 'Mất mạng');
  expect(comesBack()).toEqual([3, 'of the morning', false, 'Mất mạng']);
  await server.answer(2, 'of the afternoon');
  expect([work.answer, work.error]).toEqual(['of the afternoon', '']);
  // With a dirty dialog open the outdated answer is left alone, so the count stays at 3.
  page.setState({ modal: 'class', modalDirty: true });
  await rendered(page);
  expect(comesBack()).toEqual([3, 'of the afternoon', false, '']);
});

test('without a line the first read runs, and what stands is left alone until there is one', async () => {
  const { page, server, work } = await classPage();
  vi.stubGlobal('navigator', { onLine: false });
  work.want('A1');
  await server.answer(0, "the device's own");
  page._staleReq += 1;
  work.want('A1');
  expect(server.asked).toHaveLength(1);
  vi.unstubAllGlobals();
  work.want('A1');
  expect(server.asked).toHaveLength(2);
});

test('a dropped answer blocks nothing, and the next user starts with nothing', async () => {
  const { page, server, slot, work, landed } = await classPage();
  work.want('A1');
  // Moves the watched counter, which makes answer 0 late. `busy` is still true then, so the next
  // `want` must ask because the counter differs, without waiting for the old read.
  begin(page, '_req');
  await server.answer(0, 'dropped');
  work.want('A1');
  await server.answer(1, 'shown');
  work.reload();
  signIn({ uid: 'gv2', role: 'gv' });
  await server.answer(2, 'of the last user');
  expect([landed, slot(page).answer, slot(page).busy]).toEqual([['shown'], null, false]);
});
