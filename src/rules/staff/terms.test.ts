/*
 * Pins down how terms are read from a class and how they behave at their edges. The first table
 * feeds `classTerms` old and new forms of a class; the other tests use plain numbers as times, so
 * that each boundary can be checked exactly.
 */
import { expect, test } from 'vitest';
import { activeUids, classTerms, mergeReceiver, nextChangeMs, staffUidsOf, type Term } from './terms';

const term = (fromMs: number | null, untilMs: number | null, role: Term['role'] = 'co'): Term => ({
  fromMs,
  untilMs,
  role,
});

test.each([
  [
    'an older class',
    { staffUids: ['lan', 'minh'] },
    { lan: term(null, null, 'main'), minh: term(null, null) },
  ],
  ['terms without a teacher', { staffUids: ['lan'], staffTerms: {} }, {}],
  [
    'timestamps of every kind',
    {
      staffTerms: {
        a: { from: { toMillis: () => 5 }, until: 9, role: 'main' },
        b: { from: { _seconds: 2, _nanoseconds: 3_999_999 }, until: { seconds: 4 }, role: 'trợ giảng' },
        c: { from: '2026-01-01', until: Number.NaN },
      },
    },
    { a: term(5, 9, 'main'), b: term(2003, 4000), c: term(null, null) },
  ],
  ['no class', null, {}],
])('terms of %s', (_, cls, terms) => {
  expect(classTerms(cls)).toEqual(terms);
});

test('a term covers its start and not its end', () => {
  const cls = {
    staffTerms: { a: { from: 10, until: 20 }, b: { from: 20, until: null }, c: { from: 5, until: 30 } },
  };
  // At 20, `a` has just ended, `b` has just begun and `c` is in the middle.
  expect(activeUids(cls, 20)).toEqual(['b', 'c']);
  // The start at 10 is not after 10, so 15 and 20 remain and the smaller one wins.
  expect(nextChangeMs([cls, { staffTerms: { a: { from: 15 } } }], 'a', 10)).toBe(15);
  expect(nextChangeMs([cls], 'a', 20)).toBeNull();
  // `d` is not in the old order and has not begun, yet leads as main; `a` has ended and drops out.
  const terms = { ...classTerms(cls), d: term(99, null, 'main') };
  expect(staffUidsOf(terms, ['c', 'a', 'b'], 20)).toEqual(['d', 'c', 'b']);
});

test.each([
  ['no own term', null, 100, 200, { term: term(100, 200, 'main') }],
  ['an own term that ended before', term(0, 99), 100, 200, { term: term(100, 200, 'main') }],
  ['one that ends at the start', term(0, 100), 100, 200, { term: term(0, 200, 'main') }],
  ['one that begins at the end', term(200, null), 100, 200, { term: term(100, null, 'main') }],
  ['one that begins after a gap', term(201, null), 100, 200, { gap: true }],
  ['an open one', term(null, 150), 100, null, { term: term(null, null, 'main') }],
])('taking over a span with %s', (_, own, start, end, merged) => {
  expect(mergeReceiver(own, start, end, 'main')).toEqual(merged);
});
