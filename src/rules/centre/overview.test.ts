/*
 * Checks how the centre overview loads and reads, with plain objects in place of a server or a
 * page. One set of home counts and one finished load state are shared and spread into variants.
 * The first tests follow the held aggregate while results are merged into it and scopes are
 * dropped from it; the next decide when to load and whether an answer still counts. The last
 * compare the exact notices, cards and error texts.
 */
import { expect, test } from 'vitest';
import {
  covers,
  fmtNumber,
  homeView,
  invalidate,
  isLive,
  merge,
  type OpsAggregate,
  readErrorText,
  refreshScope,
  scopeOf,
  shouldAutoLoad,
  ticket,
} from './overview';

/**
 * There is no scopes field, so coverage has to be derived from the screen. The 0 for assignments
 * shows that a counted zero is not treated as missing.
 */
const home: OpsAggregate = {
  screen: 'home',
  classCount: 12,
  studentCount: 1234,
  sessionLogCount: 80,
  recordedSessionCount: 70,
  publishedAssignmentCount: 0,
  publishedReportCount: 5,
  agg: { enrollReady: true, attReady: true, checkedAtMs: null },
};
/**
 * Built from local date parts, and fmtTime reads the local clock too, so the expected 09:05 holds
 * in any time zone.
 */
const at = new Date(2026, 2, 2, 9, 5).getTime();
const idle = { status: 'ok', error: '', at };

test('a class result keeps the home counts, a home result keeps the lists', () => {
  // The log count 0 and the null agg must not replace the home values 80 and the ready tables.
  const lists = { screen: 'classes', classCount: 13, sessionLogCount: 0, agg: null, classes: [1] } as const;
  const both = merge(merge(null, home), lists);
  expect(both).toEqual({
    ...home,
    screen: 'classes',
    classCount: 13,
    classes: [1],
    scopes: { home: true, classes: true, staff: true },
    loadedAllCollections: false,
  });
  // The empty list in the later home result loses to the held [1], while classCount goes from 13
  // back to 12.
  expect(merge(both, { ...home, classes: [] })).toMatchObject({ classes: [1], classCount: 12 });
});

test('which scopes are held', () => {
  const held = merge(null, home);
  // An empty scope asks only whether anything is held: true for the aggregate, false for null.
  expect([covers(held, 'home'), covers(held, 'staff'), covers(held, ''), covers(null, '')]).toEqual([
    true,
    false,
    true,
    false,
  ]);
  // A class result also serves the staff scope.
  expect(covers({ scopes: { classes: true } }, 'staff')).toBe(true);
  const all = { loadedAllCollections: true };
  expect(covers(all, 'classes') && covers(all, 'home')).toBe(true);
  // The flag for all scopes is first spelled out as three, then both list scopes go and home
  // stays.
  expect(invalidate(all, 'staff')).toEqual({
    loadedAllCollections: false,
    scopes: { home: true, classes: false, staff: false },
  });
  expect([refreshScope(held, 'staff'), refreshScope(held, ''), refreshScope(null, '')]).toEqual([
    'staff',
    'home',
    'classes',
  ]);
  // Every plain object inherits a constructor property, so this name shows that only own entries
  // of the page table count.
  expect([scopeOf('adminPeople'), scopeOf('constructor')]).toEqual(['classes', '']);
});

// The columns after the name are the held aggregate, the load state, the scope in flight, the
// scope that failed and whether a load starts.
test.each([
  ['nothing held yet', null, 'idle', '', '', true],
  ['held already', home, 'ok', '', '', false],
  ['on its way', null, 'loading', 'home', '', false],
  ['another one on its way', null, 'loading', 'staff', '', true],
  ['failed', null, 'error', '', 'home', false],
  ['another one failed', null, 'error', '', 'staff', true],
])('the home counts load by themselves: %s', (_, held, state, inFlight, inError, loads) => {
  expect(shouldAutoLoad(held, 'home', state, inFlight, inError)).toBe(loads);
});

test('an answer counts only for the administrator who asked last', () => {
  const boss = { uid: 'boss', role: 'admin' };
  const asked = ticket(3, boss);
  expect(isLive(asked, 3, boss)).toBe(true);
  expect(isLive(asked, 4, boss)).toBe(false);
  expect(isLive(asked, 3, null)).toBe(false);
  expect(isLive(asked, 3, { uid: 'other', role: 'admin' })).toBe(false);
  expect(isLive(asked, 3, { uid: 'boss', role: 'gv' })).toBe(false);
  // A ticket without a user is dead even when the current uid is just as empty.
  expect(isLive(ticket(3, null), 3, { uid: '', role: 'admin' })).toBe(false);
});

/**
 * A failed load keeps the time of the last success, which the stale notice quotes.
 */
const lost = { status: 'error', error: 'Mất kết nối tới máy chủ.', at };
test.each([
  ['before the first load', null, { ...idle, status: 'idle' }, 'loading', 'Đang tải số liệu tổng hợp…'],
  [
    'without any counts',
    null,
    lost,
    'error',
    'Chưa tải được số liệu tổng hợp: Mất kết nối tới máy chủ. Các ô dưới đây để trống, không phải bằng 0.',
  ],
  [
    'with old counts',
    home,
    lost,
    'stale',
    'Chưa cập nhật được số liệu: Mất kết nối tới máy chủ. Số đang hiện là lần tải lúc 09:05.',
  ],
  [
    'with old counts of unknown age',
    home,
    { status: 'error', error: '', at: 0 },
    'stale',
    'Chưa cập nhật được số liệu. Số đang hiện là lần tải trước.',
  ],
  [
    'with the lists alone',
    { screen: 'staff' } as const,
    idle,
    'partial',
    'Đang tải phần nhật ký, điểm danh, bài tập và báo cáo…',
  ],
  [
    'while loading again',
    home,
    { ...idle, status: 'loading' },
    'ok',
    'Đang cập nhật số liệu… Số đang hiện là lần tải lúc 09:05.',
  ],
  ['with everything', home, idle, 'ok', ''],
  [
    'with tables still filling',
    { ...home, studentCount: null, agg: { enrollReady: false, attReady: false } },
    idle,
    'ok',
    'Chưa có số tổng hợp cho: học viên đang ghi danh, buổi đã điểm danh (dữ liệu cũ chưa chuyển đổi hoặc đang đối soát). Ô để trống, không phải 0.',
  ],
])('the overview %s', (_, held, load, mode, notice) => {
  expect(homeView(held, load)).toMatchObject({ mode, notice });
});

test('a missing count is a dash, a counted 0 is a 0', () => {
  // The missing session count surfaces in the alerts as "no data", while the assignment count 0 is
  // printed as a number.
  const view = homeView({ ...home, recordedSessionCount: null }, idle, { peopleTotalHv: 1_000_000 });
  expect(view.cards.map((card) => card.n)).toEqual(['12', '1.234', '1.000.000', '80', '5']);
  expect(view.alerts.map((alert) => alert.t)).toEqual([
    'Chưa có số liệu: buổi đã điểm danh',
    '0 bài tập đã giao',
    '5 báo cáo tiến độ đã công bố',
  ]);
  // The object still carries 80 and 5, but its screen says that only the lists were answered, so
  // those two cards show a dash.
  const lists = homeView({ ...home, screen: 'classes' }, idle);
  expect(lists.cards.map((card) => [card.n, card.pending])).toEqual([
    ['12', false],
    ['1.234', false],
    ['—', true],
    ['—', true],
  ]);
  expect(lists.aggNote).toBe('');
  expect(fmtNumber(Number.NaN)).toBe('—');
});

test('errors without technical words', () => {
  const denied = 'Tài khoản này không có quyền xem số liệu tổng hợp.';
  // The code decides before the message; "offline" alone would have given the connection text.
  expect(readErrorText({ code: 'permission-denied', message: 'offline' })).toBe(denied);
  expect(readErrorText(new TypeError('Failed to fetch'))).toBe('Mất kết nối tới máy chủ.');
  expect(readErrorText(null)).toBe('Máy chủ chưa trả số liệu.');
});
