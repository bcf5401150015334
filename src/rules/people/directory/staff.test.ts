import { expect, test } from 'vitest';
import { staffClassMismatch, staffRows, staffStopImpact, staffTermState } from './staff';

const now = 1000;
const cls = (code: string, staffTerms: unknown, studentUids = ['x', 'y']) => ({
  code,
  programId: 'P01',
  staffUids: ['gv1'],
  staffTerms,
  studentUids,
});

test.each([
  ['no terms', undefined, 'live'],
  ['terms without this teacher', { gv2: {} }, null],
  ['an open term', { gv1: {} }, 'live'],
  ['the first moment', { gv1: { from: 1000 } }, 'live'],
  ['tomorrow', { gv1: { from: { seconds: 2 } } }, 'future'],
  ['the last moment', { gv1: { until: { toMillis: () => 1001 } } }, 'live'],
  ['the end', { gv1: { from: 1, until: 1000 } }, 'ended'],
  ['a date text is no bound', { gv1: { until: '1970-01-01' } }, 'live'],
])('a teacher on a class: %s', (_, terms, state) => {
  expect(staffTermState(cls('A', terms), 'gv1', now)).toBe(state);
});

const facts = { sched: '', room: '', size: null, done: null, logged: null, status: '', programName: 'P01' };
const row = (code: string, seats = 2) => ({ ...facts, code, seats });

test('stopping a teacher', () => {
  const classes = [
    cls('C', { gv1: {}, gv2: {} }, ['x']),
    cls('B', { gv1: { from: 2000 } }),
    cls('A', { gv1: {}, gv2: { until: 500 } }),
    cls('D', { gv1: { until: 500 } }),
  ];
  expect(staffStopImpact({ uid: 'gv1' }, classes, now)).toEqual({
    classCount: 2,
    classes: [row('A'), row('C', 1)],
    upcomingCount: 1,
    upcoming: [{ ...row('B'), fromMs: 2000 }],
    aloneCount: 1,
    alone: [row('A')],
    seatCount: 3,
    blocked: true,
  });
  expect(staffStopImpact({ uid: 'gv3' }, classes, now)).toMatchObject({ classCount: 0, blocked: false });
});

test('classes listed on the account but not taught, and the other way round', () => {
  const classes = [cls('A', undefined), cls('B', undefined)];
  expect(staffClassMismatch({ uid: 'gv1', classes: ['B', 'Z'] }, classes)).toEqual({
    onlyListed: ['Z'],
    onlyReal: ['A'],
    differs: true,
  });
  expect(staffClassMismatch({ uid: 'gv1', classes: ['B', 'A'] }, classes).differs).toBe(false);
});

test('staff rows', () => {
  const accounts = [
    { uid: 'gv2', role: 'gv', name: 'Đặng Bình', active: false },
    { uid: 'hv1', role: 'hv', name: 'An' },
    { uid: 'gv1', role: 'admin', email: 'chi@example.com' },
  ];
  const none = { classes: [], classCount: 0, upcoming: [], upcomingCount: 0, ended: [], endedCount: 0 };
  const rest = { phone: '', updatedAt: null };
  expect(staffRows(accounts, [cls('A', undefined)], now)).toEqual([
    {
      ...none,
      ...rest,
      uid: 'gv1',
      name: 'chi@example.com',
      email: 'chi@example.com',
      role: 'admin',
      activeState: 'unknown',
      activeLabel: 'Chưa rõ trạng thái',
      classes: [row('A')],
      classCount: 1,
      seatCount: 2,
    },
    {
      ...none,
      ...rest,
      uid: 'gv2',
      name: 'Đặng Bình',
      email: '',
      role: 'gv',
      activeState: 'inactive',
      activeLabel: 'Ngừng hoạt động',
      seatCount: 0,
    },
  ]);
});
