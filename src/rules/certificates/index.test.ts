/*
 * Follows a certificate from its form through file, publication and revocation, and fixes the
 * exact refusals, paths and fingerprints on the way. Most tests are tables of one input and its
 * full answer, so a changed word in a message fails here too. The rules are pure functions:
 * records go in as plain objects and nothing is stored between tests.
 */
import { expect, test } from 'vitest';
import {
  canAttach,
  canEdit,
  canPublish,
  canRevoke,
  checkFile,
  dateToMs,
  filePath,
  historyLine,
  learnerVisible,
  msToDate,
  normalize,
  opFingerprint,
  publicView,
  safeName,
  statusOf,
} from './index';

const drafts = 'Chỉ công bố được bản nháp.';
const shown = 'Chỉ thu hồi được chứng nhận đang hiển thị.';

// The expected list holds, in order, the state, whether learners see it, whether it may be edited,
// whether a file may be attached, and the refusals to publish and to revoke. A missing status
// means legacy and visible, while a null one is unknown and hidden.
test.each([
  ['a draft', { status: 'draft', fileVersion: 1 }, ['draft', false, true, true, null, shown]],
  ['a published one', { status: 'published' }, ['published', true, true, true, drafts, null]],
  ['a revoked one', { status: 'revoked' }, ['revoked', false, false, false, drafts, shown]],
  ['one from before the lifecycle', { title: 'Cũ' }, ['legacy', true, false, false, drafts, null]],
  ['an empty status', { status: null }, ['unknown', false, false, false, drafts, shown]],
  ['another status', { status: 'archived' }, ['unknown', false, false, false, drafts, shown]],
  ['none', null, ['unknown', false, false, false, drafts, shown]],
])('what may happen to a certificate: %s', (_, record, expected) => {
  // Null stands for an allowed step, so one column can hold either the permission or its reason.
  const refusal = (check: { ok: boolean; reason?: string }) => (check.ok ? null : check.reason);
  expect([
    statusOf(record),
    learnerVisible(record),
    canEdit(record),
    canAttach(record),
    refusal(canPublish(record)),
    refusal(canRevoke(record, 'Nhầm lớp')),
  ]).toEqual(expected);
});

test('publishing needs a file, revoking a reason', () => {
  expect(canPublish({ status: 'draft', fileVersion: 0 })).toEqual({
    ok: false,
    reason: 'Chưa có tệp chứng nhận — tải tệp lên trước khi công bố.',
  });
  // The empty record has no status and so counts as legacy and visible, which lets the check reach
  // the reason. Blanks are trimmed to nothing, and 300 characters is the last accepted length.
  const reasons = ['  ', 'x'.repeat(300), 'x'.repeat(301)].map((reason) => canRevoke({}, reason));
  expect(reasons).toEqual([
    { ok: false, reason: 'Nhập lý do thu hồi (chỉ quản trị thấy).' },
    { ok: true },
    { ok: false, reason: 'Lý do tối đa 300 ký tự.' },
  ]);
});

// The first value is 2024-12-31 17:00 UTC. A date must read back as the same text: 2025-02-29
// would come back as 1 March and is refused.
test.each([
  [' 2025-01-01 ', 1_735_664_400_000],
  ['2024-02-29', 1_709_139_600_000],
  ['2025-02-29', null],
  ['2025-13-01', null],
  ['2025-04-31', null],
  ['2025-1-1', null],
])('the issue date %s', (date, ms) => {
  expect(dateToMs(date)).toBe(ms);
});

test('issue dates are days of Vietnam', () => {
  // One millisecond before Vietnam's midnight still belongs to the day before.
  expect([1_735_664_400_000, 1_735_664_399_999, null, Number.NaN].map(msToDate)).toEqual([
    '2025-01-01',
    '2024-12-31',
    '',
    '',
  ]);
});

/**
 * A complete, valid form; the cases below override single fields of it.
 */
const form = { certId: 'c1', studentUid: 'hv1', classId: 'k12a', title: 'Khóa A', issuedAt: '2025-01-01' };

test('a certificate form becomes a record', () => {
  // Only a real `true` marks a demo, so 1 becomes false. `certId` and `opId` may be sent but are
  // not part of the value, and the missing kind falls back to the first.
  expect(normalize({ ...form, demo: 1, opId: 'o1' })).toEqual({
    ok: true,
    value: {
      studentUid: 'hv1',
      classId: 'K12A',
      title: 'Khóa A',
      kind: 'Hoàn thành khóa',
      note: '',
      demo: false,
      issuedAtMs: 1_735_664_400_000,
    },
  });
});

// Unknown fields are refused before the known ones are read. The lengths 161, 61 and 501 each
// stand one above their limit.
test.each([
  [{ score: 9, band: 7 }, 'Trường không được phép: score, band.'],
  [{ studentUid: ' ' }, 'Chọn học viên.'],
  [{ studentUid: 'a/b' }, 'Mã học viên không hợp lệ.'],
  [{ classId: '' }, 'Chọn lớp.'],
  [{ classId: 'lớp 1' }, 'Mã lớp không hợp lệ.'],
  [{ title: '' }, 'Nhập tên chứng nhận.'],
  [{ title: 'x'.repeat(161) }, 'Tên chứng nhận tối đa 160 ký tự.'],
  [{ kind: 'x'.repeat(61) }, 'Loại chứng nhận tối đa 60 ký tự.'],
  [{ note: 'x'.repeat(501) }, 'Ghi chú tối đa 500 ký tự.'],
  [{ issuedAt: '01/01/2025' }, 'Ngày cấp phải là ngày hợp lệ (YYYY-MM-DD).'],
])('a certificate form is refused: %j', (change, reason) => {
  expect(normalize({ ...form, ...change })).toEqual({ ok: false, reason });
});

// 15 × 1024 × 1024 is 15,728,640 bytes, the largest size that passes. The type `constructor` would
// be found on any plain object, so the lookup must accept own keys only.
test.each([
  ['application/pdf', 15_728_640, { ok: true }],
  ['application/pdf', 15_728_641, { ok: false, reason: 'Tệp tối đa 15 MB.' }],
  ['application/pdf', 0, { ok: false, reason: 'Tệp rỗng.' }],
  ['image/gif', 5, { ok: false, reason: 'Chỉ nhận PDF hoặc ảnh PNG / JPG / WEBP.' }],
  ['constructor', 5, { ok: false, reason: 'Chỉ nhận PDF hoặc ảnh PNG / JPG / WEBP.' }],
])('a certificate file of type %s with %i bytes', (contentType, size, answer) => {
  expect(checkFile({ contentType, size })).toEqual(answer);
});

test('where files are kept', () => {
  expect(safeName('Giấy chứng nhận khóa 1.pdf', 'application/pdf')).toBe('Giay-chung-nhan-khoa-1.pdf');
  // Dots and slashes collapse into one hyphen, which is then trimmed away, leaving the default
  // name.
  expect(safeName('../..', 'image/png')).toBe('chung-nhan.png');
  // The ending comes from the media type, not from the given name; an unaccepted type gets `bin`.
  expect(safeName('Đề.x', 'text/html')).toBe('De.bin');
  expect(filePath('c1', 2, 'a.pdf')).toBe('certificates/c1/v2/a.pdf');
  expect(filePath('c1', 2, 'a.pdf', 't')).toBe('certificates/c1/v2-t/a.pdf');
});

test('the public view leaves out who did what and why', () => {
  // Without a status the view reports legacy, and fields absent from the record are left out
  // rather than sent as undefined.
  const record = { title: 'Khóa A', studentUid: 'hv1', byUid: 'admin1', revokeReason: 'Nhầm' };
  expect(publicView('c1', record)).toEqual({ id: 'c1', studentUid: 'hv1', title: 'Khóa A', state: 'legacy' });
});

// The keys keep the order written in the code, whatever order the caller uses. `opId` is left out,
// version "2" becomes a number, and a missing version is written as null. The kind stays empty
// here, without the default that `normalize` fills in.
test.each([
  [
    'certSave',
    { ...form, demo: true, opId: 'o1' },
    '{"certId":"c1","studentUid":"hv1","classId":"K12A","title":"Khóa A","kind":"","issuedAt":"2025-01-01","note":"","demo":true}',
  ],
  [
    'certAttach',
    { fileName: ' a.pdf ', version: '2', certId: 'c1', uploadPath: 'u' },
    '{"certId":"c1","version":2,"uploadPath":"u","fileName":"a.pdf"}',
  ],
  ['certAttach', {}, '{"certId":"","version":null,"uploadPath":"","fileName":""}'],
  ['certPublish', { certId: 'c1', opId: 'o1' }, '{"certId":"c1"}'],
  ['certRevoke', { reason: 'Nhầm', certId: 'c1' }, '{"certId":"c1","reason":"Nhầm"}'],
  ['other', { certId: 'c1' }, '{"raw":"other"}'],
])('the fingerprint of %s', (action, data, body) => {
  expect(opFingerprint(action, data)).toBe(`${action}:${body}`);
});

// The stored time is only cut to 16 characters, so 05:06 UTC is not moved to Vietnam time. Unknown
// actions show their own name, and empty parts leave no separator.
test.each([
  [
    { action: 'replaceFile', version: 2, at: '2025-03-04T05:06:07.000Z' },
    'Thay tệp · bản tệp v2 · 2025-03-04 05:06',
  ],
  [{ action: 'revoke', reason: 'Nhầm' }, 'Thu hồi · lý do: Nhầm'],
  [{ action: 'imported' }, 'imported'],
  [undefined, ''],
])('a line of the history: %j', (event, line) => {
  expect(historyLine(event)).toBe(line);
});
