/*
 * Checks the rules for people records: which faults are reported, what gets stored, which records
 * count as duplicates and how accounts become proposals. Reasons are compared as whole ordered
 * lists, so reordering the checks breaks these tests even when the same faults are found.
 */
import { expect, test } from 'vitest';
import * as rules from './index';

const badPhone = 'Số điện thoại không hợp lệ (để trống hoặc 10–11 số, bắt đầu bằng 0)';

test.each([
  ['a learner', { kind: 'hv', name: ' Đỗ Ước ', phone: '(090) 123-4567' }, []],
  [
    'every fault at once',
    { kind: 'staff', name: ' ', phone: '+84901234567', authUid: 'u1', email: 'a@quilo.example' },
    [
      'Thiếu họ tên',
      'Chỉ tạo hồ sơ học viên hoặc phụ huynh',
      badPhone,
      'Hồ sơ mới chưa gắn tài khoản — để trống authUid',
      'Không yêu cầu email khi tạo hồ sơ — bỏ trường email',
    ],
  ],
  ['a long name', { kind: 'ph', name: 'a'.repeat(81) }, ['Họ tên dài quá 80 ký tự']],
  ['a phone of 9 digits', { kind: 'ph', name: 'a', phone: '090123456' }, [badPhone]],
  ['a phone of 12 digits', { kind: 'ph', name: 'a', phone: '090123456789' }, [badPhone]],
])('checks a new record: %s', (_, payload, reasons) => {
  expect(rules.validateCreate(payload)).toEqual({ ok: reasons.length === 0, reasons });
});

test('checks a change', () => {
  // A null name counts as given and is reported missing, and the text 'true' is not accepted as a
  // boolean.
  expect(rules.validateUpdate({ kind: 'ph', name: null, archived: 'true' }).reasons).toEqual([
    'Không được sửa trường "kind"',
    'Thiếu họ tên',
    'Lưu trữ phải là true hoặc false',
  ]);
});

test('builds records with their search key, and nothing from bad input', () => {
  const payload = { kind: 'hv', name: ' Đỗ Ước ', phone: '090.123.4567' } as const;
  expect(rules.buildCreateData(payload, 'a1')).toEqual({
    kind: 'hv',
    name: 'Đỗ Ước',
    nameNoMark: 'do uoc',
    phone: '0901234567',
    authUid: '',
    archived: false,
    byUid: 'a1',
  });
  // No name or phone was given, so neither appears in the result.
  expect(rules.buildUpdateData({ archived: true }, 'a1')).toEqual({ byUid: 'a1', archived: true });
  expect(() => rules.buildUpdateData({ name: '' })).toThrow(
    expect.objectContaining({
      message: 'Thiếu họ tên',
      peopleGuard: { ok: false, reasons: ['Thiếu họ tên'] },
    }),
  );
});

test('finds the records that a new one would repeat', () => {
  const people = [
    { id: 1, name: 'Đỗ Ước', phone: '090 123 4567' },
    { id: 2, name: 'do uoc', phone: '' },
    { id: 3, name: 'Đỗ Ước', phone: '0901234567', archived: true },
  ];
  const ids = (payload: unknown) => rules.findDuplicates(people, payload).map(({ id }) => id);
  // Without a phone the folded name decides, so 1 and 2 match; 3 is archived and left out.
  expect(ids({ name: ' ĐỖ ƯỚC ' })).toEqual([1, 2]);
  // The phone narrows this to 1, since record 2 has none to compare.
  expect(ids({ name: 'Đỗ Ước', phone: '090-123-4567' })).toEqual([1]);
  // A blank name matches nobody, even though the phone belongs to record 1.
  expect(ids({ name: ' ', phone: '0901234567' })).toEqual([]);
});

test('proposes records for accounts, and skips those that have one', () => {
  const proposals = rules.proposeFromUsers([
    { uid: 'u1', role: 'gv', name: 'An' },
    { uid: 'u2' },
    { name: 'x' },
  ]);
  expect(proposals).toEqual([
    { id: 'p_u1', kind: 'staff', name: 'An', phone: '', authUid: 'u1', archived: false },
    { id: 'p_u2', kind: 'hv', name: '', phone: '', authUid: 'u2', archived: false },
  ]);
  // An archived record still holds its account, so u1 is skipped.
  expect(rules.sameAuthMap(proposals, [{ authUid: 'u1', archived: true }])).toEqual([
    { id: 'p_u1', authUid: 'u1', action: 'skip' },
    { id: 'p_u2', authUid: 'u2', action: 'create' },
  ]);
});

test('keeps of a request id what an operation id may hold', () => {
  // The blanks, the slash and é go, leaving the 6 characters ab-c_1, and 58 of the 70 x fill up
  // the limit of 64.
  expect(rules.sanitizeRequestId(` a/b-c_1 é${'x'.repeat(70)}`)).toBe(`ab-c_1${'x'.repeat(58)}`);
});
