/*
 * Checks what follows a change of sign-in: the page shown next, the identity of whoever uses the
 * page, the choice between two copies of the state, and the patch that clears the screens.
 */
import { expect, test } from 'vitest';
import * as rules from './sign-in';

const signed = (role: string, uid: unknown = 'u1') => ({ status: 'signed', user: { uid, role } });
const pageRoles = { gvHome: ['gv', 'admin'], adminRoles: ['admin'] };
const homes = { gv: 'gvHome', admin: 'adminHome' };

// The `login` page never stays for a signed user, who goes to the home of the role or else to
// `lms`. The name `constructor` guards the lookups against properties that plain objects inherit.
test.each([
  ['a teacher on a page for administrators', 'adminRoles', signed('gv'), 'gvHome'],
  ['a teacher who has just signed in', 'login', signed('gv'), 'gvHome'],
  ['a learner without a home page', 'login', signed('hv'), 'lms'],
  ['a signed user on the website', 'contact', signed('gv'), 'contact'],
  ['a visitor on a closed page', 'adminRoles', null, 'home'],
  ['a visitor about to sign in', 'login', { status: 'anon' }, 'login'],
  ['a signed state without its user', 'adminRoles', { status: 'signed', user: null }, 'home'],
  ['a page that is named like a part of every object', 'constructor', signed('gv'), 'constructor'],
])('after a change of sign-in: %s', (_, page, snapshot, next) => {
  expect(rules.pageAfterAuth(page, snapshot, pageRoles, homes)).toBe(next);
});

// A user object alone is not enough: the blocked state carries a uid, yet it counts as unsigned
// and matches no actor.
test('tells who uses the page', () => {
  const blocked = { status: 'blocked', user: { uid: 'u1' } };
  expect(
    [null, signed('gv'), { status: 'loading' }, { status: 'signed' }, blocked].map(rules.authIdent),
  ).toEqual(['', 'signed:u1:gv', 'loading', 'unsigned', 'unsigned']);
  expect(rules.sameActor(signed('gv', 7), '7')).toBe(true);
  expect(rules.sameActor(blocked, 'u1')).toBe(false);
});

test('the provider wins over the page, and neither means loading', () => {
  expect(rules.pickAuth({ status: 'anon' }, { status: 'signed' })).toEqual({ status: 'anon' });
  expect(rules.pickAuth(null, { status: 'signed' })).toEqual({ status: 'signed' });
  expect(rules.pickAuth(null, null)).toEqual({ status: 'loading', mode: null, user: null, error: '' });
});

test('every user gets lists and maps of their own', () => {
  const [first, second] = [rules.privilegedUiPatch(), rules.privilegedUiPatch()];
  expect(Object.keys(first)).toHaveLength(86);
  expect(first).toEqual(second);
  // Equal content is not enough for lists and maps: one shared between two patches would carry
  // changes from one user to the next. Null and plain values cannot be shared this way and are
  // skipped.
  for (const [key, value] of Object.entries(first))
    if (typeof value === 'object' && value) expect(value, key).not.toBe(Reflect.get(second, key));
});
