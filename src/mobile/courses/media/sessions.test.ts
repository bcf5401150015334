/*
 * Pins how sessions are searched and how their topics and contents are read from curriculum rows.
 */
import { expect, test } from 'vitest';
import { filterSessions, sessionOverview } from './sessions';

const sessions = [
  { no: 1, summary: { topic: 'Động vật', content: 'Unit12' } },
  { no: 12, summary: { topic: 'Toys' } },
  { no: 112 },
];

// A bare number must equal the session number, so 12 does not find 112. "unit 12" is no bare
// number and is looked up in the text.
test.each([
  ['Buổi 12', [12]],
  ['buoi12', [12]],
  [' 12 ', [12]],
  ['dong  vat', [1]],
  ['unit 12', [1]],
  ['12 toys', [12]],
  ['', [1, 12, 112]],
])('the search "%s"', (query, found) => {
  expect(filterSessions(sessions, query).map(({ no }) => no)).toEqual(found);
});

// Once the bracketed note is removed, both C cells read "Toys" and merge; the blank E cell is
// dropped.
test("a session's topics come from its programme's columns, each once", () => {
  const content = { C: 'Toys [nguồn đã đối chiếu trong kho]', D: 'ball', E: 'kite' };
  const session = {
    no: 1,
    sourceRows: [
      { row: 8, content },
      { row: 9, content: { ...content, C: 'Toys', E: ' ' } },
    ],
  };
  expect(sessionOverview('P13', session)).toEqual({ topics: ['Toys'], contents: ['ball'] });
  expect(sessionOverview('P14', session)).toEqual({ topics: ['ball'], contents: ['kite'] });
});
