/*
 * Checks which badge a session gets, with the clock set and one log for lesson 8 of class `A`.
 * Each case overrides fields of a session on the 8th.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { sessionView } from '../../runtime/phone';
import { sessionBadge } from './sessions';

test.each([
  ['Đã xếp lịch', { date: '2030-01-09' }],
  ['Đã kết thúc', { sessionNo: 7 }],
  ['Có nhật ký', { sessionNo: 8 }],
  ['Học bù', { sessionNo: 8, makeupOf: 's1' }],
  ['Đã nghỉ', { sessionNo: 8, status: 'cancelled' }],
])('in the middle of a lesson on the 9th, the badge %s stands for %j', (badge, more) => {
  // 08:30 is minute 510, between the session's 480 and 540.
  vi.setSystemTime('2030-01-09T08:30:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  const logs = [{ id: 'a', classId: 'A', sessionNo: 8 }];
  const session = sessionView({
    id: 's',
    classId: 'A',
    date: '2030-01-08',
    startMin: 480,
    endMin: 540,
    ...more,
  });
  expect(session && sessionBadge({ logs }, session).toString()).toContain(`>${badge}<`);
});
