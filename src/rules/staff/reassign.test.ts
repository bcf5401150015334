/*
 * Checks the decision that changes the teachers of one class from a given day, in its three modes:
 * replace, coteach and remove. As in the hand-over tests, one valid set of options is shared and
 * each case overrides a few fields. The answers hold the new terms, the list of teachers, the
 * sessions that move and an entry for the log. Days become Vietnam midnights, since terms begin
 * and end at such instants.
 */
import { expect, test } from 'vitest';
import { vietnamMidnight } from '../../common/vietnam-time';
import { decideReassignStaff, type ReassignOptions } from './reassign';

const now = Date.UTC(2026, 2, 2, 3); // 10:00 on 2 March in Vietnam
const day = (date: string) => vietnamMidnight(`2026-${date}`);
/**
 * An hour from 10:00 unless told otherwise, which is the very minute of `now`; on 2 March such a
 * session has just started.
 */
const session = (id: string, date: string, startMin = 600, staffUid = 'lan') => ({
  id,
  classId: 'B1',
  date: `2026-${date}`,
  startMin,
  endMin: startMin + 60,
  staffUid,
  room: '',
});
/**
 * No `mode` and no `fromUid`: the change is then a replacement, and the main teacher `lan` is the
 * one replaced.
 */
const options: ReassignOptions = {
  classId: 'B1',
  toUid: 'minh',
  toUser: { uid: 'minh', role: 'gv', active: true },
  effectiveFrom: '2026-03-10',
  nowMs: now,
  classRow: {
    code: 'B1',
    staffUids: ['lan', 'hoa'],
    staffTerms: { lan: { from: day('01-01'), role: 'main' }, hoa: { from: day('02-01'), role: 'co' } },
  },
};
/**
 * A given `classRow` replaces the whole row, including its code and its list of teachers, and not
 * just the terms named.
 */
const changed = (change: ReassignOptions) => decideReassignStaff({ ...options, ...change });
/**
 * The stored terms as the answer must show them, with null for the missing end.
 */
const lan = { fromMs: day('01-01'), untilMs: null, role: 'main' };
const hoa = { fromMs: day('02-01'), untilMs: null, role: 'co' };

test('a new main teacher from a coming day; recorded sessions keep theirs', () => {
  const noted = session('noted', '03-12');
  // The change starts on 10 March. The session on the 11th moves, the one on the 12th is linked to
  // a record and stays, and the one on the 9th appears in neither list. `lan` remains among the
  // teachers, because on 2 March the change isn't due and their term still runs.
  expect(
    changed({
      classSessions: [session('next', '03-11'), noted, session('before', '03-09')],
      records: [{ path: 'sessionLogs/x', sessionId: 'noted', sessionNo: 1, v: 1 }],
    }),
  ).toEqual({
    ok: true,
    mode: 'replace',
    classId: 'B1',
    toUid: 'minh',
    effectiveFrom: '2026-03-10',
    today: '2026-03-02',
    nowMin: 600,
    due: false,
    effectiveMs: day('03-10'),
    moving: [session('next', '03-11')],
    excluded: [{ session: noted, reason: 'Buổi đã có điểm danh / nhật ký nối buổi — giữ giáo viên đã ghi' }],
    conflicts: [],
    writeCount: 8,
    writeLimit: 450,
    fromUid: 'lan',
    fromUntilMs: day('03-10'),
    terms: {
      lan: { ...lan, untilMs: day('03-10') },
      hoa,
      minh: { fromMs: day('03-10'), untilMs: null, role: 'main' },
    },
    staffUids: ['lan', 'minh', 'hoa'],
    termLog: { mode: 'replace', toUid: 'minh', fromUid: 'lan', effectiveFrom: '2026-03-10' },
  });
});

test('a co-teacher who takes over keeps the start of their term', () => {
  const toUser = { uid: 'hoa', role: 'gv', active: true };
  // The term still starts on 1 February, not on 10 March; only the role rises from `co` to `main`.
  expect(changed({ toUid: 'hoa', toUser })).toMatchObject({ terms: { hoa: { ...hoa, role: 'main' } } });
});

test('a co-teacher comes and goes', () => {
  const came = changed({ mode: 'coteach' });
  // Nobody leaves, so `fromUid` is empty and the terms of `lan` and `hoa` stay as they were.
  expect(came).toMatchObject({
    writeCount: 4,
    fromUid: '',
    terms: { lan, hoa, minh: { fromMs: day('03-10'), untilMs: null, role: 'co' } },
    termLog: { mode: 'coteach', toUid: 'minh', fromUid: '' },
  });
  // In this mode `toUid` names the person who goes, and no receiver's record is needed. The answer
  // reports that person as `fromUid` and leaves `toUid` empty in the log.
  const remove: ReassignOptions = { mode: 'remove', toUid: 'hoa', toUser: null };
  expect(changed(remove)).toMatchObject({
    fromUid: 'hoa',
    staffUids: ['lan', 'hoa'],
    terms: { lan, hoa: { ...hoa, untilMs: day('03-10') } },
    termLog: { mode: 'remove', toUid: '', fromUid: 'hoa' },
  });
  // A past day takes effect at once, so `hoa` is gone from the list; with 10 March they stay
  // listed until then.
  expect(changed({ ...remove, effectiveFrom: '2026-02-01' })).toMatchObject({
    due: true,
    staffUids: ['lan'],
  });
  const ending = { staffTerms: { lan: { role: 'main' }, hoa: { until: day('03-05'), role: 'co' } } };
  expect(changed({ ...remove, classRow: ending })).toMatchObject({
    terms: { hoa: { untilMs: day('03-10') } },
  });
});

/**
 * Several rows sit right on a boundary. A change on 1 January is refused because the term starts
 * that same day, and one on 10 March because the term ends at that midnight. A session on the
 * effective day itself still blocks a removal. In the row with the only teacher, the term of `lan`
 * ends exactly at `now` and so no longer counts, which leaves `hoa` alone.
 */
const refusals: [string, ReassignOptions, string][] = [
  ['an unknown kind', { mode: 'swap' }, 'Kiểu thay đổi không hợp lệ.'],
  ['no receiver', { toUid: '' }, 'Thiếu lớp hoặc giáo viên nhận.'],
  [
    'no real day',
    { effectiveFrom: '2026-02-30' },
    'Cần ngày hiệu lực có thật, dạng YYYY-MM-DD (theo lịch Việt Nam).',
  ],
  ['no class', { classRow: null }, 'Lớp không tồn tại.'],
  [
    'a class without teachers',
    { classRow: { staffTerms: {} } },
    'Lớp chưa có giáo viên để thay — dùng “Thêm đồng giảng”.',
  ],
  ['the same teacher', { fromUid: 'minh' }, 'Giáo viên nhận trùng giáo viên đang dạy.'],
  ['a teacher of another class', { fromUid: 'an' }, 'Giáo viên được thay không còn phân công ở lớp này.'],
  [
    'a day before the term',
    { effectiveFrom: '2026-01-01' },
    'Ngày hiệu lực phải sau ngày bắt đầu phân công của giáo viên được thay.',
  ],
  [
    'a day after the term',
    { classRow: { staffTerms: { lan: { until: day('03-10'), role: 'main' } } } },
    'Giáo viên được thay đã kết thúc phân công trước ngày này.',
  ],
  [
    'a receiver who comes later',
    { classRow: { staffTerms: { lan: { role: 'main' }, minh: { from: day('03-11') } } } },
    'Giáo viên nhận đã có phân công khác ở lớp này (khoảng không khớp) — xử lý khoảng đó trước.',
  ],
  [
    'a session taught today',
    { effectiveFrom: '2026-03-02', classSessions: [session('a', '03-02', 600)] },
    'Giáo viên được thay đã / đang dạy lớp này hôm nay — đổi ngay sẽ cắt quyền ghi nhật ký / điểm danh. Chọn ngày hiệu lực từ ngày mai.',
  ],
  [
    'a busy receiver',
    { classSessions: [session('a', '03-11')], receiverSessions: [session('b', '03-11', 630, 'minh')] },
    'Giáo viên nhận trùng giờ 1 chỗ — chưa đổi buổi nào.',
  ],
  [
    'a co-teacher twice',
    { mode: 'coteach', toUid: 'hoa', toUser: { uid: 'hoa', role: 'gv', active: true } },
    'Người này đã có phân công ở lớp (hiện tại hoặc sắp tới).',
  ],
  [
    'the main teacher as co-teacher',
    { mode: 'remove', toUid: 'lan' },
    'Đây là giáo viên chính — dùng “Thay giáo viên”.',
  ],
  [
    'the only teacher',
    { mode: 'remove', toUid: 'hoa', classRow: { staffTerms: { hoa: {}, lan: { until: now } } } },
    'Không gỡ giáo viên cuối của lớp.',
  ],
  [
    'a co-teacher with sessions',
    { mode: 'remove', toUid: 'hoa', classSessions: [session('a', '03-10', 600, 'hoa')] },
    'Còn 1 buổi từ 2026-03-10 được gán cho giáo viên này — đổi giáo viên các buổi đó trước.',
  ],
];
test.each(refusals)('%s is refused', (_, change, reason) => {
  // Only the sentence is compared, so each row also shows which check answers first when its
  // change could fail several.
  expect(changed(change)).toMatchObject({ ok: false, reason });
});

test('records of no session stop a change only when sessions would move', () => {
  // There is no `sessionId`, so the record can't be tied to a session. That matters only once a
  // session would change hands: the refusal then names the sessions that would have moved.
  const records = [{ path: 'attendance/x', sessionNo: 2, v: 1 }];
  expect(changed({ records })).toMatchObject({ ok: true });
  expect(changed({ records, classSessions: [session('a', '03-11')] })).toMatchObject({
    ok: false,
    ambiguous: true,
    moving: [{ id: 'a' }],
    excluded: [],
  });
});
