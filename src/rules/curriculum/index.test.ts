/*
 * Runs the public functions of the module against small tables placed on the global object,
 * because the lookups take their data from there and not from arguments. Each test starts from the
 * same tables and leaves none behind, so a test may clear or replace one freely. The last tests
 * deal with plain texts, paging and labels.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import * as sessions from './index';

// The four map items carry a different match code each, which lets the test of waiting entries
// show that just `mapped_file` drops out.
beforeEach(() => {
  globalThis.OE_SESSIONS_CATALOG = {
    programs: { P09: { sessions: [{ id: 'p9-1', no: '1', hw: 'Trang 3' }], courseGuide: { text: 'x' } } },
  };
  globalThis.OE_LEARNER_BY_CLASS = { K1: { sessions: [{ id: 'k1-1', no: '1', hwReleased: false }] } };
  globalThis.OE_SESSION_MAP = {
    rebuiltFrom: '',
    pilots: { 'drive 1': 'm-imported' },
    programs: {
      P09: {
        sessions: {
          'p9-1': {
            items: [
              { match: 'wait_kind', title: 'a' },
              { match: 'mapped_file', title: 'b' },
              { match: 'index_only', title: 'c' },
              { match: 'local_unimported', title: 'd' },
            ],
          },
        },
        stats: { mapped: 1 },
      },
    },
  };
});

afterEach(() => {
  globalThis.OE_SESSIONS_CATALOG = undefined;
  globalThis.OE_LEARNER_BY_CLASS = undefined;
  globalThis.OE_SESSION_MAP = undefined;
});

/**
 * The full row that a sparse table entry turns into: absent texts become blank and the kind falls
 * to `core`.
 */
const row = {
  ...{ no: '1', gv: '', unit: '', sb: '', note: '', hw: '', kind: 'core', materials: [], source: null },
  hasContent: false,
};

// P01 has no entry in the table, so level B2 leads to P09. Codes are compared with their capitals:
// `p09` and `b2` find nothing. The `pop` proves that a caller may change the array it gets, for
// the next call still returns one row.
test('rows come from the programme, else from the programme of the level', () => {
  const rows = [{ ...row, id: 'p9-1', hw: 'Trang 3' }];
  expect(sessions.pickRows('P09', '')).toEqual(rows);
  expect(sessions.pickRows('P01', 'B2')).toEqual(rows);
  expect(sessions.pickRows('p09', 'b2')).toEqual([]);
  expect(sessions.pickRowsForClass('K1')).toEqual([{ ...row, id: 'k1-1', hwReleased: false }]);
  sessions.rowsForProgram('P09').pop();
  expect(sessions.rowsForProgram('P09')).toHaveLength(1);
});

// The property `window` is removed at the end because `afterEach` clears only the three tables.
test('the tables are read at each call, also from a window beside the global object', () => {
  globalThis.OE_SESSIONS_CATALOG = undefined;
  expect(sessions.courseGuide('P09')).toBeNull();
  Reflect.set(globalThis, 'window', {
    OE_SESSIONS_CATALOG: { programs: { P09: { courseGuide: { text: 'y' } } } },
  });
  expect(sessions.courseGuide('P09')).toEqual({ text: 'y' });
  Reflect.deleteProperty(globalThis, 'window');
});

// In `drive/2é` the slash and the accented letter each become an underscore. The long id keeps
// `src_` and 76 of its 100 letters.
test('the session map tells what still waits and which record stands for a source', () => {
  expect(sessions.staffWaitForSession('P09', 'p9-1').map(({ title }) => title)).toEqual(['a', 'c', 'd']);
  expect(sessions.staffWaitForSession('P09', 'other')).toEqual([]);
  expect(sessions.programMapStats('P09')).toEqual({ mapped: 1 });
  expect(sessions.materialIdOf('drive 1')).toBe('m-imported');
  expect(sessions.materialIdOf('drive/2é')).toBe('src_drive_2_');
  expect(sessions.materialIdOf('x'.repeat(100))).toHaveLength(80);
});

// When nothing follows the marker, the whole text comes back instead of a blank.
test.each([
  ['Chuẩn đầu ra.\n Mục  tiêu:  Nói được 5 câu ', 'Nói được 5 câu'],
  ['Chuẩn đầu ra. MỤC TIÊU: nghe', 'nghe'],
  ['Mục tiêu:', 'Mục tiêu:'],
  ['', ''],
])('the goal of the guide %j', (text, goal) => {
  expect(sessions.courseGoalText({ text })).toBe(goal);
});

// Cutting `ab cd` at 3 leaves a trailing space, which goes before the ellipsis is added.
test('long texts are clipped past the limit, links leave the text', () => {
  expect(sessions.preview('a'.repeat(420))).toEqual({ text: 'a'.repeat(420), clipped: false });
  expect(sessions.preview('ab cd', 3)).toEqual({ text: 'ab…', clipped: true });
  expect(sessions.stripUrls('Xem HTTPS://a.b/c \nrồi làm http://d')).toBe('Xem\nrồi làm');
});

// A wanted count of 0 falls back to the step, here 1. Null stands for 8, which the three rows then
// cap.
test.each([
  [null, undefined, { rows: [1, 2, 3], shown: 3, total: 3, hasMore: false, remain: 0 }],
  [2, 8, { rows: [1, 2], shown: 2, total: 3, hasMore: true, remain: 1 }],
  [0, 1, { rows: [1], shown: 1, total: 3, hasMore: true, remain: 2 }],
])('paging with %j shown in steps of %j', (shown, step, page) => {
  expect(sessions.paginate([1, 2, 3], shown, step)).toEqual(page);
});

// Plain objects inherit a member named `constructor`, so this code shows that only listed entries
// count.
test('codes that nobody knows get a general text', () => {
  expect(sessions.kindLabel('slide')).toBe('Slide');
  expect(sessions.kindLabel(null)).toBe('Chưa rõ loại tài liệu');
  expect(sessions.availabilityLabel('locked')).toBe('Chưa rõ');
  expect(sessions.waitLabel('constructor')).toBe('Cần bổ sung học liệu');
});
