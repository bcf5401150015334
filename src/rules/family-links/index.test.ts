/*
 * Checks how a parent and a learner are paired: keys such as u:A are read, a link id and body are
 * made from them, and a pair is refused or accepted after its profiles are looked up. Most cases
 * are tables of input and expected result, so a new rule usually means a new row. The last table
 * goes full circle: two keys pass through parseKey, linkId and linkBody, and rowKeys has to return
 * the same two strings.
 */
import { expect, test, vi } from 'vitest';
import { checkLink, linkBody, linkId, linkKind, type Profile, parseKey, rowKeys } from './index';

// Spaces go both around the whole key and around the id. A key with nothing after its colon is no
// key, even if spaces follow.
test.each([
  [' u:abc ', { kind: 'u', id: 'abc' }],
  ['p: P1', { kind: 'p', id: 'P1' }],
  ['u:', null],
  ['u:  ', null],
  ['x:abc', null],
  [undefined, null],
])('the key %j', (key, parsed) => {
  expect(parseKey(key)).toEqual(parsed);
});

const account = (id: string) => ({ kind: 'u', id }) as const;
const record = (id: string) => ({ kind: 'p', id }) as const;

test('a link is kept under a key of both people', () => {
  expect(linkId(account('A'), account('B'))).toBe('A_B');
  // The contact form is pl_, then p and P1, then two underscores, then u and S9.
  expect(linkId(record('P1'), account('S9'))).toBe('pl_pP1__uS9');
  expect(linkId(null, account('B'))).toBe('');
  expect([linkKind(account('A'), account('B')), linkKind(account('A'), record('B'))]).toEqual([
    'auth',
    'contact',
  ]);
});

test('a link with a people record names no account, so it lets nobody read', () => {
  const rest = { status: 'active', byUid: 'admin1' };
  expect(linkBody(account('A'), account('B'), 'admin1')).toEqual({
    ...rest,
    kind: 'auth',
    parentUid: 'A',
    studentUid: 'B',
    parentPersonId: '',
    studentPersonId: '',
  });
  // Parent A does have an account, yet parentUid stays empty because the other side is only a
  // record.
  expect(linkBody(account('A'), record('P2'), 'admin1')).toEqual({
    ...rest,
    kind: 'contact',
    parentUid: '',
    studentUid: '',
    parentPersonId: '',
    studentPersonId: 'P2',
  });
});

const parent: Profile = { found: true, kind: 'ph', active: true };
const learner: Profile = { found: true, kind: 'hv', active: true };
const archived = { archived: true, active: false };
// The archived rows are inactive as well, so they also prove that the archive message wins over
// the one about a stopped account.
test.each([
  ['no parent', {}, {}, 'Không tìm thấy hồ sơ phụ huynh.'],
  ['no learner', parent, null, 'Không tìm thấy hồ sơ học viên.'],
  ['a learner as parent', learner, learner, 'Hồ sơ được chọn ở ô phụ huynh không phải phụ huynh.'],
  ['a parent as learner', parent, parent, 'Hồ sơ được chọn ở ô học viên không phải học viên.'],
  [
    'an archived parent',
    { ...parent, ...archived },
    learner,
    'Hồ sơ phụ huynh đang lưu trữ. Khôi phục trước khi liên kết.',
  ],
  [
    'an archived learner',
    parent,
    { ...learner, ...archived },
    'Hồ sơ học viên đang lưu trữ. Khôi phục trước khi liên kết.',
  ],
  ['a stopped parent', { ...parent, active: false }, learner, 'Tài khoản phụ huynh đang ngừng hoạt động.'],
  ['a stopped learner', parent, { ...learner, active: false }, 'Tài khoản học viên đang ngừng hoạt động.'],
])('a link is refused: %s', (_, parentProfile, learnerProfile, reason) => {
  const lookup = ({ id }: { id: string }) => (id === 'A' ? parentProfile : learnerProfile);
  expect(checkLink('u:A', 'u:B', lookup)).toEqual({ ok: false, reason });
});

test('a link is accepted; only accounts have to be active', () => {
  // The learner's profile has no active flag at all. It passes because its key is p:B, a record.
  const lookup = ({ id }: { id: string }) => (id === 'A' ? parent : { found: true, kind: 'hv' });
  expect(checkLink('u:A', 'p:B', lookup)).toEqual({
    ok: true,
    reason: '',
    parent: account('A'),
    student: record('B'),
    kind: 'contact',
    id: 'pl_uA__pB',
  });
});

test('nobody is looked up for a pair that is none', () => {
  const lookup = vi.fn();
  // The second key is trimmed to the id A, which makes both sides the same person.
  expect(checkLink('u:A', 'u: A', lookup)).toEqual({
    ok: false,
    reason: 'Không thể liên kết một người với chính mình.',
  });
  expect(checkLink('u:A', '', lookup)).toEqual({ ok: false, reason: 'Chọn đủ phụ huynh và học viên.' });
  expect(lookup).not.toHaveBeenCalled();
});

// A row without ids still gives an object with two empty keys; only a missing row gives null.
test.each([
  [
    { parentUid: 'A', studentUid: 'B' },
    { parent: 'u:A', student: 'u:B' },
  ],
  [
    { parentUid: 'A', studentPersonId: 'P2' },
    { parent: 'u:A', student: 'p:P2' },
  ],
  [{ kind: 'contact' }, { parent: '', student: '' }],
  [null, null],
])('the people of the link %j', (row, keys) => {
  expect(rowKeys(row)).toEqual(keys);
});

// The ids hold pieces that look like the separator. The first pair makes pl_ua__pb__pc__ud, where
// a split at the first __p would wrongly give a and b__pc__ud.
test.each([
  ['u:a__pb', 'p:c__ud'],
  ['p:a__ub', 'u:c__pd'],
  ['p:a', 'p:b'],
  ['u:a_b', 'u:c'],
])('the link from %s to %s is read back with both its sides', (parent, student) => {
  const keys = [parseKey(parent), parseKey(student)] as const;
  expect(rowKeys({ id: linkId(...keys), ...linkBody(...keys) })).toEqual({ parent, student });
});
