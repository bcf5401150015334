/*
 * Checks the enrolment rules through their public index: reading a capacity, resolving a learner,
 * enrolling, withdrawing, transferring, and recognising a repeated write. The decisions are plain
 * functions, so the cases pass in rows and compare the whole answer or the fields that matter. An
 * account learner, a people record learner and a class with two seats are shared by several tests.
 */
import { describe, expect, it, test } from 'vitest';
import * as rules from './index';

const learner = { ok: true, kind: 'auth', uid: 'u1', personId: '', name: 'An' } as const;
const person = { ok: true, kind: 'person', uid: '', personId: 'x1', name: 'Bình' } as const;
/**
 * With two seats, the two active rows in `full` below are enough to fill the class.
 */
const classData = { status: 'studying', capacity: 2, programId: 'P04' };
const refused = (reason: string) => ({ ok: false, reason });
const now = '2026-12-26T08:00:00Z';

// Missing and empty values get their own reason, while blanks count as invalid. " 07 " is trimmed
// and read as 7, but "7.0" is refused although it equals a whole number, and `true` although
// JavaScript converts it to 1. Four hundred nines are too large for a finite number.
test.each([
  [undefined, refused(rules.CAP_MISS)],
  ['', refused(rules.CAP_MISS)],
  ['  ', refused('Sức chứa không hợp lệ. Phải là số nguyên dương — không dùng số mặc định.')],
  [' 07 ', { ok: true, value: 7 }],
  ['7.0', { ok: false }],
  [7.5, { ok: false }],
  [0, { ok: false }],
  [true, { ok: false }],
  ['9'.repeat(400), { ok: false }],
])('reads the capacity %j', (raw, expected) => {
  expect(rules.parseCapacity(raw)).toMatchObject(expected);
});

// The values are the request, the account, the people record and part of the reason. A blank
// `studentUid` is trimmed to nothing and so names nobody.
test.each([
  ['both identities', { studentUid: 'u1', pickerId: 'person:x1' }, {}, {}, 'Chọn một định danh'],
  ['a parent', { personId: 'x1' }, null, { kind: 'ph' }, 'Hồ sơ học viên không hợp lệ.'],
  ['an archived record', { personId: 'x1' }, null, { kind: 'hv', archived: true }, 'Hồ sơ đã lưu trữ'],
  ['a linked record', { personId: 'x1' }, null, { kind: 'hv', authUid: 'u1' }, 'Hồ sơ đã gắn tài khoản'],
  ['nobody', { studentUid: ' ' }, null, null, 'Thiếu học viên.'],
  ['a locked account', { pickerId: 'u1' }, { role: 'hv', active: false }, null, 'Học viên không hợp lệ'],
])('refuses as learner %s', (_, payload, account, record, reason) => {
  expect(rules.resolveSubject(payload, account, record)).toEqual(refused(expect.stringContaining(reason)));
});

test('takes a picked person for a people record, and any other id for an account', () => {
  expect(rules.resolveSubject({ pickerId: ' person:x1 ' }, null, { kind: 'hv', name: 'Bình' })).toEqual(
    person,
  );
  // The id stays whole, prefix included, and is taken for an account, since only "person:" marks a
  // people record.
  expect(rules.parsePickerId('p:x1')).toEqual({ personId: '', studentUid: 'p:x1' });
});

describe('enrolling', () => {
  // These ids differ from the form that `enrollDocId` builds, so a result of "old_u1" proves that
  // the stored row was reused.
  const row = (uid: string, status: string, more = {}) => ({
    id: `old_${uid}`,
    classId: 'KA',
    uid,
    status,
    ...more,
  });
  const full = [row('u2', 'active'), row('u3', 'active')];
  const data = { classId: 'KA', status: 'active', programId: 'P04', effectiveFrom: now, endedAt: '' };

  // In the third case the old row has `done: 9` and the expected data has no `done`, so a reset to
  // 0 would fail the test. The people record passed along matters only in the last case, where its
  // id finds the active row that has no account.
  test.each([
    ['a learner of a full class', [...full, row('u1', 'active')], { ok: true, already: true, id: 'old_u1' }],
    ['someone who comes back to a full class', [...full, row('u1', 'withdrawn')], refused('Lớp đã đủ chỗ.')],
    [
      'someone who comes back',
      [row('u1', 'moved', { done: 9 })],
      {
        ok: true,
        already: false,
        id: 'old_u1',
        merge: true,
        data: { ...data, uid: 'u1', personId: '' },
        addStudentUid: 'u1',
      },
    ],
    [
      'someone enrolled under the people record',
      [row('', 'active', { personId: 'x1' })],
      refused('Học viên đã ghi danh lớp này qua định danh khác. Không tạo đôi.'),
    ],
  ])('answers %s', (_, enrollments, expected) => {
    const request = { classData, classId: 'KA', enrollments, subject: learner, personDoc: { id: 'x1' }, now };
    expect(rules.decideEnroll(request)).toEqual(expected);
  });

  it('writes a people record beside other ones without an account', () => {
    // Both this row and the learner's people record have an empty account id. If two empty ids
    // counted as a match, the learner would be refused as already enrolled under another identity.
    const enrollments = [row('', 'active', { personId: 'x9' })];
    const request = {
      classData,
      classId: 'KA',
      enrollments,
      subject: person,
      personDoc: { id: 'x1', authUid: '' },
    };
    expect(rules.decideEnroll(request)).toEqual({
      ok: true,
      already: false,
      id: 'p_x1_KA',
      merge: false,
      data: { ...data, uid: '', personId: 'x1', effectiveFrom: '', done: 0 },
      addStudentUid: '',
    });
  });
});

// The second value is the stored status, where null stands for no enrolment at all; the third is
// the status asked for.
test.each([
  ['a moved learner', 'moved', 'withdrawn', refused('Ghi danh không còn hiệu lực để rút/bảo lưu.')],
  ['nobody', null, 'withdrawn', refused('Không có ghi danh để rút.')],
  [
    'a reserved learner again',
    'reserved',
    'reserved',
    { ok: true, status: 'reserved', patch: { status: 'reserved', endedAt: now }, removeStudentUid: 'u1' },
  ],
])('withdrawing %s', (_, current, status, expected) => {
  const existing = current ? { uid: 'u1', status: current } : null;
  expect(rules.decideUnenroll({ status, existing, now })).toEqual(expected);
});

describe('moving to another class', () => {
  const from = { id: 'u1_KA', classId: 'KA', uid: 'u1', status: 'active' };
  // The source class is completed in every case, which shows that only the target class must be
  // open.
  const move = (enrollments: unknown, toClassId = 'KB', toClass = classData) =>
    rules.decideTransfer({
      fromClass: { status: 'completed' },
      toClass,
      fromClassId: 'KA',
      toClassId,
      enrollments,
      subject: learner,
      now,
    });

  it('ends one enrolment and starts the other', () => {
    expect(move([from])).toMatchObject({
      ok: true,
      fromId: 'u1_KA',
      fromPatch: { status: 'moved', endedAt: now },
      to: { id: 'u1_KB', merge: false },
      removeFromUid: 'u1',
      addToUid: 'u1',
    });
  });

  test.each([
    ['the same class', [from], 'KA', 'Lớp nguồn và lớp đích trùng nhau.'],
    ['a reserved learner', [{ ...from, status: 'reserved' }], 'KB', 'Học viên không đang học lớp nguồn.'],
    [
      'a class already joined',
      [from, { ...from, classId: 'KB' }],
      'KB',
      'Đã có ghi danh hiện hành ở lớp đích.',
    ],
  ])('refuses %s', (_, enrollments, toClassId, reason) => {
    expect(move(enrollments, toClassId)).toEqual(refused(reason));
  });
});

test('a capacity may fall to the number of learners, not below', () => {
  // "07" is read as 7, which equals the number of active learners and is still allowed.
  expect(rules.decideSetCapacity({}, '07', 7)).toEqual({ ok: true, capacity: 7, active: 7 });
  expect(rules.decideSetCapacity({}, 6, 7)).toEqual(
    refused('Không giảm sức chứa dưới số đang học (7). Rút hoặc chuyển học viên trước — không tự rút.'),
  );
});

// The expected text fixes which fields count and in what order: the transfer names its target
// first, yet `fromClassId` leads. `ackClash` is left out, so confirming a clash does not change
// the fingerprint. Values are normalised first, so "07" and 7 agree, while an unreadable capacity
// stays as trimmed text. In a people record, a phone sent as null is recorded as such, but fields
// that were not sent are absent. An action without a field list yields only a `raw` body.
test.each([
  [
    'enrollStudent',
    { pickerId: 'person:x1', classId: ' KA ', ackClash: 'k' },
    '{"classId":"KA","studentUid":"","personId":"x1"}',
  ],
  [
    'unenrollStudent',
    { studentUid: 'u1', classId: 'KA', status: 'gone' },
    '{"classId":"KA","studentUid":"u1","personId":"","status":"withdrawn"}',
  ],
  [
    'transferStudent',
    { toClassId: 'KB', fromClassId: 'KA', studentUid: 'u1' },
    '{"fromClassId":"KA","toClassId":"KB","studentUid":"u1","personId":""}',
  ],
  [
    'peopleUpsert',
    { archived: false, name: ' An ', phone: null },
    '{"peopleId":null,"kind":null,"name":{"t":"string","v":"An"},"phone":{"n":true},"archived":{"t":"boolean","v":"false"}}',
  ],
  [
    'sessionSetContent',
    { contentSessionNo: 4, sessionId: 's1' },
    '{"sessionId":"s1","contentSessionNo":"4"}',
  ],
  [
    'adminAssignRole',
    { email: ' An@Quilo.example ', role: 'gv', name: 'An ' },
    '{"email":"an@quilo.example","role":"gv","name":"An"}',
  ],
  ['setClassCapacity', { classId: 'KA', capacity: '07' }, '{"classId":"KA","capacity":"7"}'],
  ['setClassCapacity', { classId: 'KA', capacity: ' nhiều ' }, '{"classId":"KA","capacity":"nhiều"}'],
  ['familyLinkCreate', { parentUid: 'u9' }, '{"raw":"familyLinkCreate"}'],
])('fingerprint of %s %j', (action, payload, body) => {
  expect(rules.opFingerprint(action, payload)).toBe(`${action}:${body}`);
});

test('a repeated write is replayed only for the same person and content, and never blindly', () => {
  const fingerprint = rules.opFingerprint('setClassCapacity', { classId: 'KA', capacity: 7 });
  const stored = { byUid: 'a1', action: 'setClassCapacity', fingerprint, result: { capacity: 7 } };
  // By default the same person repeats the same request, so each check below varies only the
  // stored operation or the caller.
  const again = (op: unknown, byUid = 'a1') =>
    rules.matchStoredOp(op, byUid, 'setClassCapacity', fingerprint);
  expect(again(undefined)).toEqual({ miss: true });
  expect(again(stored)).toEqual({ replay: true, result: { capacity: 7 } });
  expect(again(stored, 'a2')).toMatchObject({
    conflict: true,
    reason: expect.stringContaining('người khác'),
  });
  // None of these stored fingerprints tells what the first write contained: they have no body,
  // broken JSON, something other than an object, or only a `raw` name. Each must end in a
  // conflict, because replaying could return the result of a different request.
  for (const opaque of ['setClassCapacity', 'x:{', 'x:[1]', 'x:null', 'x:{"raw":"x"}'])
    expect(again({ ...stored, fingerprint: opaque })).toMatchObject({
      conflict: true,
      reason: expect.stringContaining('không đủ dấu vết'),
    });
});
