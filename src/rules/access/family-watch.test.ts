/*
 * Follows one watch of a parent's links from its ticket through name lookups to the finished list,
 * and checks that a newer generation makes the answers void.
 */
import { expect, test } from 'vitest';
import * as rules from './family-watch';

test('names of children are completed for the watch that asked, and for no later one', () => {
  // Only the first link still needs a lookup: the second has its name, the third has ended and the
  // last has no child's uid.
  const links = [
    { status: 'active', studentUid: 'c1' },
    { status: 'active', studentUid: 'c2', childName: 'Bình' },
    { status: 'ended', studentUid: 'c3' },
    { status: 'active', studentUid: '' },
  ];
  const names = {};
  const ticket = rules.snapshotTicket('u1', 4);
  expect(rules.missingActive(links)).toEqual([links[0]]);
  expect(rules.rememberName(ticket, 'u1', 4, names, 'c1', 'An')).toBe(true);
  // Generation 5 no longer matches the ticket's 4, so this name is refused and `c3` stays nameless
  // below.
  expect(rules.rememberName(ticket, 'u1', 5, names, 'c3', 'Chi')).toBe(false);
  expect(names).toEqual({ c1: 'An' });
  const childNames = rules.finishNames(ticket, 'u1', 4, links, names)?.map(({ childName }) => childName);
  expect(childNames).toEqual(['An', 'Bình', '', '']);
  expect(rules.finishNames(ticket, 'u1', rules.bump(4), links, names)).toBeNull();
  expect(links[0]).not.toHaveProperty('childName');
});

test('only a parent commits', () => {
  const ticket = rules.snapshotTicket('u1', 1);
  expect(rules.shouldCommit(ticket, 'u1', 1, 'ph')).toBe(true);
  expect(rules.shouldCommit(ticket, 'u1', 1, 'hv')).toBe(false);
});
