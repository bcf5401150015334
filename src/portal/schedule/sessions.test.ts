import { expect, test, vi } from 'vitest';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import { rendered } from '../../../test/fixtures/portal-page';
import { monday, session, timetablePage } from '../../../test/fixtures/timetable';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import * as screen from './week/screen';

const myClasses = async () => [{ id: 'A1', code: 'A1' }];

test.each([
  ['admin', ['own', 'substitute', 'foreign'], 2],
  ['gv', ['own', 'substitute'], 2],
  ['hv', ['own'], 0],
  ['ph', [], 0],
] as const)('whatever the provider sends, %s keeps %j and looks up %i names', async (role, kept, lookups) => {
  const week = [
    session('own', { staffUid: 'gv2' }),
    session('substitute', { classId: 'B1' }),
    session('foreign', { classId: 'B1', staffUid: 'gv2' }),
  ];
  const userOf = vi.fn(async () => null);
  const page = await timetablePage(role, { myClasses, listSessionsRange: async () => week, userOf });
  await page.loadSessions();
  await rendered(page);
  expect([page.state.fbSessions?.map(({ id }) => id), userOf.mock.calls.length]).toEqual([kept, lookups]);
});

test('a week is loading until its sessions come, stays while it is read again, and a late one is dropped', async () => {
  const server = heldAnswers<string, Row<Session>[]>();
  const page = await timetablePage('hv', { myClasses, listSessionsRange: server.ask });
  const readAgain = async (calls: number) => {
    await vi.waitUntil(() => server.asked.length === calls);
    await rendered(page);
    return page.state.fbSessions;
  };
  page.loadSessions();
  expect(await readAgain(1)).toBeNull();
  await server.answer(0, [session('s1')]);
  page.loadSessions();
  expect(await readAgain(2)).toEqual([session('s1')]);
  page.showWeekOf('2026-10-18');
  await readAgain(3);
  await server.answer(1, [session('late')]);
  expect([await readAgain(3), server.asked]).toEqual([null, [monday, monday, '2026-10-12']]);
});

test.each([
  ['admin', 'permission-denied', { fbSessions: [], schedError: 'Bạn không xem được lịch này.' }],
  ['gv', 'Máy chủ bận.', { fbSessions: [], schedError: 'Máy chủ bận.' }],
  ['gv', 'permission-denied', { fbSessions: null, quyenNotice: expect.stringContaining('vừa bị khóa') }],
] as const)('%s hears of "%s"', async (role, reason, shown) => {
  const page = await timetablePage(role, { listSessionsRange: () => Promise.reject(new Error(reason)) });
  await page.loadSessions();
  await rendered(page);
  expect(page.state).toMatchObject(shown);
});

test('a week that is looked at again in vain stays, below the reason; after a write it would offer what has gone', async () => {
  const listSessionsRange = vi.fn().mockRejectedValue(new Error('Máy chủ bận.'));
  listSessionsRange.mockResolvedValueOnce([session('s1')]);
  const page = await timetablePage('admin', { listSessionsRange });
  await page.loadSessions();
  const afterFailure = async (after?: 'a write') => {
    await page.loadSessions(after);
    await rendered(page);
    return [page.state.fbSessions, screen.bindings(page).timetableWeek?.error];
  };
  expect(await afterFailure()).toEqual([[session('s1')], 'Máy chủ bận.']);
  expect(await afterFailure('a write')).toEqual([[], 'Máy chủ bận.']);
  listSessionsRange.mockReturnValueOnce(new Promise(() => {}));
  page.loadSessions();
  await rendered(page);
  expect(screen.bindings(page).timetableWeek?.isLoading).toBe(true);
});
