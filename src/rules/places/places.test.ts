/*
 * Pins down how places are keyed, matched, labelled, checked and fingerprinted. The tables share
 * two fixtures: x, a catalogued room, and room, a form that passes validation until a row
 * overrides one of its fields. Room relations are tried in both directions, and the fingerprints
 * are compared as whole texts, since a changed space or key order would make another text.
 */
import { expect, test } from 'vitest';
import { codeKey, placeLabel, roomKey, roomRelation, textKey } from './keys';
import { opFingerprint } from './operations';
import { cleanStatus, validateCampus, validateRoom } from './places';

test('names and codes are compared by their keys', () => {
  expect([' Phòng  Đặc\n biệt ', null].map(textKey)).toEqual(['phong dac biet', '']);
  expect(codeKey('P 101')).toBe(codeKey('p101'));
});

const x = { roomId: 'X', room: 'P.101' };
const typed = { room: ' p.101' };
/**
 * Room X alone declares an old name, given here in its key form; other ids declare none.
 */
const legacyOf = (id: string) => (id === 'X' ? ['p.101'] : []);
test.each([
  ['a missing room', x, { room: ' ' }, undefined, ''],
  ['one catalogued room under two names', x, { roomId: 'X', room: 'Phòng lớn' }, undefined, 'same'],
  ['two catalogued rooms of one name', x, { ...x, roomId: 'Y' }, undefined, ''],
  ['one typed room, marks and case apart', { room: 'Phòng Đỏ' }, { room: 'phong do' }, undefined, 'same'],
  ['two typed rooms', typed, { room: 'p.102' }, undefined, ''],
  ['a typed name that only this room declares', typed, x, 1, 'same'],
  ['the same without a count', x, typed, undefined, 'same'],
  ['a typed name that two rooms declare', x, typed, 2, 'review'],
  ['a typed name that another room declares', { roomId: 'Y' }, typed, 1, 'review'],
])('rooms: %s', (_, a, b, declaredBy, relation) => {
  // No count at all is a different case from a count of one, so the function itself is left out
  // when the row says undefined.
  const aliasCount = declaredBy === undefined ? undefined : () => declaredBy;
  expect(roomRelation(a, b, legacyOf, aliasCount)).toBe(relation);
  expect(roomRelation(b, a, legacyOf, aliasCount)).toBe(relation);
});

test.each([
  [null, '', ''],
  [{ roomId: 'X' }, 'id:X', 'Phòng'],
  [{ roomId: 'X', room: ' P.101 ', campusLabel: ' Cơ sở 1 ' }, 'id:X', 'Cơ sở 1 · P.101'],
  [{ room: 'Phòng Đỏ' }, 'txt:phong do', 'Phòng Đỏ (ghi tay, chưa gắn danh mục)'],
])('the place %j', (place, key, label) => {
  expect([roomKey(place), placeLabel(place)]).toEqual([key, label]);
});

const room = { campusId: 'c1', code: 'P 101', name: ' Phòng   Đỏ ' };
test('a room is stored with its keys', () => {
  // Splits into four pieces at the semicolons and the line break. The first two share the key
  // p.101 and the last is blank, so two keys remain.
  const legacyNames = 'P.101; p.101\nPhòng 101;';
  expect(validateRoom({ ...room, capacity: ' 1000 ', legacyNames })).toEqual({
    ok: true,
    reason: '',
    value: {
      code: 'P 101',
      codeKey: 'p101',
      name: 'Phòng Đỏ',
      nameKey: 'phong do',
      campusId: 'c1',
      capacity: 1000,
      legacyKeys: ['p.101', 'phong 101'],
    },
  });
  // Blank means not known and is stored as null, while 0 is refused below.
  expect(validateRoom({ ...room, capacity: '  ' }).value?.capacity).toBeNull();
});

/**
 * Distinct names, since repeated ones would merge into one key and 13 of them would stay under the
 * limit of 12.
 */
const names = (count: number) => Array.from({ length: count }, (_, index) => `p${index}`);
const badCapacity = 'Sức chứa là số nguyên dương (để trống nếu chưa biết).';
// The form without data stops at the campus, the first check. The last row has two leading spaces
// before 80 letters and passes, because the name is tidied before it is measured.
test.each([
  ['no form', validateRoom(null), 'Chọn cơ sở của phòng.'],
  ['no room code', validateRoom({ ...room, code: ' ' }), 'Nhập mã phòng.'],
  ['an empty room', validateRoom({ ...room, capacity: 0 }), badCapacity],
  ['a hall', validateRoom({ ...room, capacity: 1001 }), badCapacity],
  ['half a seat', validateRoom({ ...room, capacity: '12.5' }), badCapacity],
  ['12 old names', validateRoom({ ...room, legacyNames: names(12) }), ''],
  [
    '13 old names',
    validateRoom({ ...room, legacyNames: names(13) }),
    'Tối đa 12 tên ghi tay cũ cho một phòng.',
  ],
  ['a long campus code', validateCampus({ code: 'c'.repeat(25) }), 'Mã cơ sở tối đa 24 ký tự.'],
  ['a long campus name', validateCampus({ code: 'c', name: 'c'.repeat(81) }), 'Tên cơ sở tối đa 80 ký tự.'],
  ['a campus', validateCampus({ code: 'c', name: `  ${'c'.repeat(80)}` }), ''],
])('%s: refused or not', (_, result, reason) => {
  expect(result).toMatchObject({ ok: reason === '', reason });
});

test('an unknown status counts as active', () => {
  expect(['inactive', 'closed', undefined].map(cleanStatus)).toEqual(['inactive', 'active', 'active']);
});

test('fingerprints are exact to the byte', () => {
  // There is no address here, yet the expected text has it as an empty string; the number 20
  // likewise comes out as the text "20".
  const save = {
    kind: 'room',
    id: 'R1',
    code: ' P1 ',
    name: 'Đỏ',
    campusId: 'c1',
    legacyNames: [' a ', 'b'],
  };
  expect([
    opFingerprint('catalogSetStatus', { status: 'inactive', id: 'R101', kind: 'room', opId: 'x' }),
    opFingerprint('catalogSave', { ...save, capacity: 20 }),
    opFingerprint('staffProfileSave', {
      uid: 'gv1',
      programs: ['P04', ' P05'],
      availability: [{ days: [1, 3], start: '18:00', end: '20:00' }],
    }),
    opFingerprint('other'),
  ]).toEqual([
    'catalogSetStatus:{"kind":"room","id":"R101","status":"inactive"}',
    'catalogSave:{"kind":"room","id":"R1","code":"P1","name":"Đỏ","address":"","campusId":"c1","capacity":"20","legacyNames":"a\\nb"}',
    'staffProfileSave:{"uid":"gv1","staffCode":"","title":"","note":"","programs":"P04,P05","availability":"[[\\"\\",\\"\\",\\"1,3\\",\\"18:00\\",\\"20:00\\"]]"}',
    'other:{"_unknown":"other"}',
  ]);
});
