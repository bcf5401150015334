/*
 * Checks that a class with nothing left to do still admits when only part of its assignments was
 * looked at, and drops that remark once all of them were. It drives `updated` and `bindings` by
 * hand against stubbed reads.
 */
import { expect, test, vi } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import * as scheduleRules from '../../../rules/schedule';
import * as overview from './overview';

test('the all-clear of a class says how many of its assignments it speaks of', async () => {
  vi.stubGlobal('OEScheduleOps', scheduleRules);
  const published = (no: number) => ({ id: `a${no}`, status: 'published' as const });
  // Twenty-one published assignments are one more than are counted. The answer has no `hasMore`,
  // so the remark can come only from the cut at 20.
  const listAssignmentsPage = vi
    .fn()
    .mockResolvedValue({ rows: Array.from({ length: 21 }, (_, no) => published(no)) });
  const page = await office(
    {
      listAssignmentsPage,
      listSessionsRange: async (from) => (from === scheduleRules.todayVn() ? [{ id: 's1' }] : []),
      classRosterPage: vi.fn().mockResolvedValue({ rows: [], active: 3 }),
      recordsForSessions: vi.fn().mockResolvedValue({ logs: [] }),
      classWorkStats: vi.fn().mockResolvedValue({ stats: {} }),
    },
    { cw: { classId: 'A1', tab: 'overview', schedFrom: '', recTo: '' } },
  );
  const scope = async () => {
    // The class stays the same, so the raised counter is what makes the second call read again.
    page._cwReq += 1;
    overview.updated(page);
    await settled(page);
    const { isClear, scope } = overview.bindings(page).classOverview;
    return isClear && scope;
  };
  expect(await scope()).toBe(' (tính trong 20 bài đã công bố đầu — còn bài khác)');
  listAssignmentsPage.mockResolvedValue({ rows: [published(1)] });
  expect(await scope()).toBe('');
});
