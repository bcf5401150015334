/*
 * Exercises the waiting queue through its public index, from raw table entries to the decorated
 * item and the paging. The code under test reads its curriculum tables from globals, so the tests
 * set those instead of passing data in. The queue table is filled before each test and all three
 * tables are cleared after it, which keeps a session map set by one test from reaching the next.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  allowedProgramIds,
  certainSessionNo,
  countFor,
  decorate,
  globalUniqueCount,
  itemsFor,
  pageOf,
  REASON_OPTS,
  sumProgramCounts,
} from './index';

const clear = () => {
  globalThis.OE_WAIT_QUEUE = undefined;
  globalThis.OE_SESSION_MAP = undefined;
  globalThis.OE_SESSIONS_CATALOG = undefined;
};
afterEach(clear);

// The entries cover the awkward cases: both spellings of a field at once, a source listed twice in
// P04, an entry without a reason, and one without a source, which must vanish.
beforeEach(() => {
  globalThis.OE_WAIT_QUEUE = {
    rebuiltFrom: '',
    items: [
      { p: 'P04', programId: 'P05', s: 'a', r: 'wait_kind', n: 'Unit 1', b: 5 },
      { programId: 'P04', sourceId: 'a', reason: 'wait_missing' },
      { p: 'P05', s: 'a' },
      { p: 'P05', s: 'b', r: 'wait_missing' },
      { p: 'P05' },
    ],
  };
});

test('the queue holds each source once per programme', () => {
  expect(itemsFor()).toEqual([
    { programId: 'P04', sourceId: 'a', reason: 'wait_kind', name: 'Unit 1', href: '', bytes: 5 },
    { programId: 'P05', sourceId: 'a', reason: 'wait_other', name: '', href: '', bytes: 0 },
    { programId: 'P05', sourceId: 'b', reason: 'wait_missing', name: '', href: '', bytes: 0 },
  ]);
  // The filter runs before duplicates are dropped. The first P04 entry fails on its reason, so the
  // second one, with the same source, gets through.
  const missing = itemsFor({ programId: 'P04', reason: 'wait_missing' });
  expect(missing.map(({ sourceId, reason }) => [sourceId, reason])).toEqual([['a', 'wait_missing']]);
  // Source "a" waits in both programmes: it counts once among the 2 unique sources and twice in
  // the sum of 3.
  expect([globalUniqueCount(), sumProgramCounts()]).toEqual([2, { byProgram: { P04: 1, P05: 2 }, sum: 3 }]);
  // A null list admits every programme, while an empty list admits none.
  expect([countFor('P05', ['P04']), countFor('P05', null), itemsFor({ allowedProgramIds: [] })]).toEqual([
    0,
    2,
    [],
  ]);
});

test('without its tables the queue is empty', () => {
  clear();
  expect([itemsFor(), globalUniqueCount(), sumProgramCounts()]).toEqual([[], 0, { byProgram: {}, sum: 0 }]);
});

test.each([
  ['admin', null],
  ['gv', ['P04', 'P05']],
  ['ph', []],
])('the programmes of %s', (role, programs) => {
  // An empty programId falls back to the level, as a missing one does. Five classes come down to
  // two ids because repeats and blanks are dropped.
  const classes = [{ programId: 'P04' }, { level: 'A1' }, { level: 'A2', programId: '' }, { level: 'Z' }, {}];
  expect(allowedProgramIds(role, classes)).toEqual(programs);
});

// In the third case "71-72" parses to 71, "x" is no number and 0 is below 1, so a single session
// remains.
test.each([
  [[5, '5'], 5],
  [[5, 6], 0],
  [['71-72', 'x', 0], 71],
  [[], 0],
])('places numbered %j are session %i', (numbers, session) => {
  expect(certainSessionNo(numbers.map((no) => ({ no })))).toBe(session);
});

/**
 * The name is a local path, so the title must be the placeholder; the href holds no address, so
 * the search has to go on to the catalogue.
 */
const item = {
  programId: 'P04',
  sourceId: 'a',
  reason: 'wait_webapp',
  name: '/Users/an/a.pdf',
  href: 'none',
  bytes: 0,
};

test('an administrator can go on from an item to its material, its source and the form', () => {
  // The session's key is "x", which shows that the number comes from the row's own no.
  globalThis.OE_SESSION_MAP = {
    rebuiltFrom: '',
    pilots: {},
    programs: { P04: { sessions: { x: Object.assign({ items: [{ sourceId: 'a' }] }, { no: '71-72' }) } } },
  };
  // The first session has no materials and must be passed over. The address stands inside a
  // sentence, so its closing bracket and full stop must be stripped.
  globalThis.OE_SESSIONS_CATALOG = {
    programs: {
      P04: { sessions: [{}, { materials: [{ sourceId: 'a', href: '(xem https://web.example/a).' }] }] },
    },
  };
  const material = { id: 'm1', sourceId: 'a' };
  const shown = decorate(item, { role: 'admin', materials: [{ id: 'm0' }, material] });
  expect(shown).toEqual({
    programId: 'P04',
    sourceId: 'a',
    reason: 'wait_webapp',
    reasonLabel: 'Bài trên web',
    title: 'Mục nguồn chưa đặt tên',
    sessionNo: 71,
    sourceHref: 'https://web.example/a',
    materialId: 'm1',
    material,
    canOpenMaterial: true,
    canOpenSource: true,
    canOpenForm: true,
    actions: [
      { id: 'openMaterial', label: 'Mở chi tiết tài liệu' },
      { id: 'openSource', label: 'Mở bài trên web' },
      { id: 'openForm', label: 'Mở form khóa · buổi 71' },
    ],
    nextStep: 'Đây là bài trên web hoặc cần đăng nhập — không coi là liên kết chết.',
  });
  // Without materials and without the admin role, just the source link remains.
  expect(decorate(item, { role: 'gv' }).actions.map(({ id }) => id)).toEqual(['openSource']);
});

// Neither the session map nor the catalogue is set here, so no session and no address can be
// found.
test('a web exercise without an address says so', () => {
  expect(decorate(item)).toMatchObject({
    sessionNo: null,
    actions: [],
    nextStep: 'Bài trên web / cần đăng nhập. Chưa có đường dẫn nguồn để mở; không crawl thêm.',
  });
});

// A wish for 36 is capped at the 30 items, and 0 falls back to the step of 12.
test.each([
  [undefined, 12, 18],
  [24, 24, 6],
  [36, 30, 0],
  [0, 12, 18],
])('of 30 items, %s wanted: %i shown, %i left', (wanted, shown, remain) => {
  const items = Array.from({ length: 30 }, (_, index) => index);
  const rows = items.slice(0, shown);
  expect(pageOf(items, wanted, 12)).toEqual({ rows, shown, total: 30, hasMore: remain > 0, remain });
});

test('the filter offers every known reason', () => {
  expect(REASON_OPTS.map(({ label }) => label)).toEqual([
    'Mọi lý do',
    'Thiếu tệp',
    'Tệp quá 15 MB',
    'Chưa rõ nhóm',
    'Chưa rõ buổi',
    'Bài trên web',
  ]);
});
