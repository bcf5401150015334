/*
 * Tests the writes and reads of the timetable on a fixture centre: creating, moving and cancelling
 * sessions, making up for cancelled ones, and keeping the records of both apart. Most tests change
 * a few records first and then call the operations directly. Refusals are checked by their message
 * or code, often together with a comparison of the store before and after, since a refused write
 * must leave no trace.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import {
  fixtureCore,
  fixtureNow,
  memoryEnvironment,
  signInFixture,
} from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import type { Unread } from '../../../common/record';
import { scheduleOperations } from './schedule';

beforeAll(() => loadScripts('schedule-ops', 'cert-ops'));

/**
 * A form that is accepted as it stands, so a test names only the fields that it changes.
 */
const form = {
  classId: 'WAY-01',
  date: '2026-10-01',
  start: '18:00',
  end: '19:30',
  staffUid: 'demo-gv',
  roomId: 'room-101',
};

/**
 * Also hands out the environment, so that a test can move the clock or make the storage refuse
 * writes.
 */
function centre(uid = 'demo-admin') {
  const environment = memoryEnvironment();
  const core = fixtureCore(uid, environment);
  const data = scheduleOperations(core);
  Object.assign(core.operations, data);
  return { core, environment, data };
}

test('creates a session, once for each operation id', async () => {
  const { core, data } = centre();
  // The content number is given as text here and must be stored as the number 6.
  const payload = { ...form, contentSessionNo: '6', seriesId: 'series-1', opId: 'op-1' };
  const answer = await data.sessionCreate(payload);
  expect(answer).toEqual({ ok: true, id: expect.stringMatching(/^session-\w+-\w+$/), slot: '18:00–19:30' });
  // The names of room and campus come from the catalogue, as the form has only the room's id. The
  // comparison is of the whole record, so the operation id must not turn up in it.
  expect(core.doc('sessions', answer.id)).toEqual({
    id: answer.id,
    classId: 'WAY-01',
    date: '2026-10-01',
    startMin: 1080,
    endMin: 1170,
    slot: '18:00–19:30',
    staffUid: 'demo-gv',
    roomId: 'room-101',
    room: 'Phòng 101',
    campusId: 'campus-1',
    campusLabel: 'Cơ sở Một',
    status: 'scheduled',
    contentSessionNo: 6,
    seriesId: 'series-1',
    createdAtMs: fixtureNow,
    updatedAtMs: fixtureNow,
  });
  // Who did what is kept in a record apart from the session, which is why the session above shows
  // no author.
  expect(await data.sessionPrivateMeta(answer.id)).toMatchObject({
    byUid: 'demo-admin',
    history: [{ byUid: 'demo-admin', at: new Date(fixtureNow).toISOString(), action: 'create' }],
  });

  // A new session for this class would now be refused. The repeated call still gets the first
  // answer, so the operation id has to be looked up before the class is checked.
  core.write('classes', 'WAY-01', { status: 'closed' });
  const before = core.store.text();
  expect(await data.sessionCreate(payload)).toEqual(answer);
  // The same id with other contents is not a repeat, and answering with the first session would
  // hide that.
  await expect(data.sessionCreate({ ...payload, date: '2026-10-02' })).rejects.toMatchObject({
    code: 'already-exists',
  });
  expect(core.store.text()).toBe(before);
});

test('refuses what the centre cannot hold', async () => {
  const { core, data } = centre();
  core.write('rooms', 'room-old', { name: 'Cũ', campusId: 'campus-1', active: false });
  core.write('users', 'gv-hai', { active: false });
  core.write('classes', 'OLD', { status: 'completed' });
  const closedRoom = 'Phòng danh mục chưa có hoặc ngừng hoạt động trong demo.';
  const noTeacher = 'Giáo viên không tồn tại hoặc ngừng hoạt động.';
  const noContent = 'Số buổi nội dung không có trong khóa demo.';
  // Each case spoils one field of the good form. The class 'constructor' is there because every
  // plain object inherits that name, and it must not pass for a stored class. The content number
  // 37 lies beyond the fixture's course, and 1.5 is not a whole number.
  const cases: [Unread, string][] = [
    [{ start: '' }, 'Chọn giờ bắt đầu và giờ kết thúc, ví dụ 18:00.'],
    [{ classId: 'OLD' }, 'Lớp không tồn tại hoặc không còn xếp lịch được.'],
    [{ classId: 'constructor' }, 'Lớp không tồn tại hoặc không còn xếp lịch được.'],
    [{ date: '2026-02-30' }, 'Ngày lịch không hợp lệ.'],
    [{ staffUid: 'gv-hai' }, noTeacher],
    [{ staffUid: 'demo-hv-a' }, noTeacher],
    [{ roomId: 'room-closed' }, closedRoom],
    [{ roomId: 'room-old' }, closedRoom],
    [{ campusId: 'campus-2' }, 'Phòng không thuộc cơ sở đã chọn.'],
    [{ contentSessionNo: 37 }, noContent],
    [{ contentSessionNo: 1.5 }, noContent],
    [{ opId: 'a b' }, 'Mã thao tác lịch không hợp lệ.'],
  ];
  const before = core.store.text();
  // The changed fields are given as the label, so a failure shows which case it was.
  for (const [more, message] of cases) {
    await expect(data.sessionCreate({ ...form, ...more }), JSON.stringify(more)).rejects.toThrow(message);
  }
  // 19:00 to 20:00 runs into the session that lasts until 19:30. The classes differ, so only the
  // teacher and the room are named as the clash.
  await expect(
    data.sessionCreate({ ...form, classId: 'KID-01', date: '2026-09-29', start: '19:00', end: '20:00' }),
  ).rejects.toMatchObject({
    code: 'failed-precondition',
    conflicts: ['s-next'],
    message: 'Trùng giáo viên và phòng với buổi WAY-01 ngày 2026-09-29 18:00–19:30 tại Phòng 101.',
  });
  // Covers all the refusals above at once.
  expect(core.store.text()).toBe(before);

  // Neither a session that ends as this one begins nor a cancelled one is in the way.
  await data.sessionCreate({ ...form, date: '2026-09-29', start: '19:30', end: '21:00' });
  await data.sessionCreate({ ...form, date: '2026-09-25' });
  // A programme whose name promises no number of sessions has up to 500.
  core.write('programs', 'P16', { name: 'Way to English' });
  await data.sessionCreate({ ...form, contentSessionNo: 500 });
});

test('moves a session and remembers where it was', async () => {
  const { core, data } = centre();
  // What the caller saw before the move. The move goes through only while the session still looks
  // like this.
  const seen = {
    date: '2026-09-29',
    startMin: 1080,
    endMin: 1170,
    staffUid: 'demo-gv',
    roomKey: 'id:room-101',
  };
  const move = { sessionId: 's-next', date: '2026-09-30', expect: seen, notPast: true, reason: ' Mưa ' };
  expect(await data.sessionMove(move)).toEqual({ ok: true, id: 's-next', slot: '18:00–19:30' });
  // The first move has put the session on the 30th, while the expectation still says the 29th, so
  // sending it again cannot move anything twice.
  await expect(data.sessionMove(move)).rejects.toThrow('Buổi đã đổi sau khi xem trước — xem lại.');
  // A place outside the catalogue has a name but no id, and the campus of the former room must go
  // with that room.
  await data.sessionMove({ sessionId: 's-next', roomId: '', room: 'Sân trường' });
  expect(core.store.get('sessions', 's-next')).toMatchObject({
    date: '2026-09-30',
    contentSessionNo: 5,
    room: 'Sân trường',
    roomId: '',
    campusId: '',
    campusLabel: '',
  });
  // Each entry holds the place that the session left, so the second starts from the 30th, where
  // the first had put it. The reason is stored without its outer spaces.
  expect(core.store.get('sessionPrivate', 's-next')?.history).toMatchObject([
    {
      action: 'move',
      reason: 'Mưa',
      from: { date: '2026-09-29', slot: '18:00', staffUid: 'demo-gv', room: 'Phòng 101' },
    },
    { action: 'move', from: { date: '2026-09-30', room: 'Phòng 101' } },
  ]);
});

test('a session keeps its room when that has closed, and no other session gets it', async () => {
  const { core, data } = centre();
  // Closes the room in which the session already stands.
  core.write('rooms', 'room-101', { status: 'inactive' });
  // The first move does not mention the room. The second names the same id with an empty room
  // name, and the stored name must survive that.
  for (const move of [{ start: '17:00' }, { staffUid: 'gv-hai', roomId: 'room-101', room: '' }]) {
    await data.sessionMove({ sessionId: 's-next', ...move });
  }
  expect(core.store.get('sessions', 's-next')).toMatchObject({
    startMin: 1020,
    staffUid: 'gv-hai',
    roomId: 'room-101',
    room: 'Phòng 101',
  });
  // Without its room id the session no longer holds the room, so asking for it counts as a new
  // booking and is refused.
  core.write('sessions', 's-today', { roomId: '' });
  await expect(data.sessionMove({ sessionId: 's-today', roomId: 'room-101' })).rejects.toThrow(
    'ngừng hoạt động',
  );
});

test('leaves alone what has been held or is being held', async () => {
  const { environment, data } = centre();
  const begun = 'Buổi đã hoặc đang diễn ra — không dời trong lô.';
  // With notPast both ends of the move are checked: one case starts from a session that has begun,
  // another moves a coming session to a day gone by. Without it a session that has begun may not
  // change its teacher.
  const cases: [Unread, string][] = [
    [{ sessionId: 'gone' }, 'Buổi không còn tồn tại.'],
    [{ sessionId: 's-cancelled' }, 'Buổi đã hủy, không dời được.'],
    [{ sessionId: 's-past' }, 'Buổi đã có điểm danh hoặc nhật ký — hủy rồi tạo mới để giữ lịch sử.'],
    [{ sessionId: 's-unlogged', notPast: true }, begun],
    [{ sessionId: 's-next', date: '2026-09-21', notPast: true }, begun],
    [{ sessionId: 's-unlogged', staffUid: 'gv-hai' }, 'Buổi đã bắt đầu — giữ giáo viên đã dạy.'],
  ];
  for (const [more, message] of cases) {
    // The common date comes first, so the case with a date of its own replaces it.
    await expect(
      unchecked(data).sessionMove({ date: '2026-10-02', ...more }),
      JSON.stringify(more),
    ).rejects.toThrow(message);
  }
  const move = { sessionId: 's-today', date: '2026-10-02', notPast: true };
  // Months count from 0, so this is 22 September, 11:00 UTC, which is 18:00 in Vietnam. At that
  // minute the session already counts as begun.
  environment.clock = Date.UTC(2026, 8, 22, 11);
  await expect(data.sessionMove(move)).rejects.toThrow(begun);
  // One minute earlier, at 17:59, the same move is still allowed.
  environment.clock -= 60_000;
  await data.sessionMove(move);
  // A session with records cannot be moved, but it can be cancelled.
  expect(await data.sessionCancel({ sessionId: 's-past', reason: 'Mưa' })).toEqual({
    ok: true,
    id: 's-past',
  });
});

test('a cancelled session has at most one live make-up', async () => {
  const { core, data } = centre();
  const makeup = { ...form, fromSessionId: 's-cancelled' };
  // The fixture's cancelled session already has makeup1, which is still live.
  await expect(data.sessionMakeup(makeup)).rejects.toThrow('Buổi nghỉ đã có buổi bù hiệu lực.');

  // Cancelling the make-up must also clear the link in the original session, or no other make-up
  // could ever be made for it.
  await data.sessionCancel({ sessionId: 'makeup1', reason: 'Cúp điện' });
  expect(core.store.get('sessions', 's-cancelled')?.makeupBy).toBe('');
  expect(await data.sessionPrivateMeta('makeup1')).toMatchObject({ cancelReason: 'Cúp điện' });
  // Cancelling again is no error. The answer says that it was done already, even under a new
  // operation id.
  expect(await data.sessionCancel({ sessionId: 'makeup1', opId: 'again' })).toEqual({
    ok: true,
    already: true,
    id: 'makeup1',
  });

  // The cancelled session teaches number 4, so 5 is refused. The call below leaves the number out
  // and gets 4.
  await expect(data.sessionMakeup({ ...makeup, contentSessionNo: 5 })).rejects.toThrow(
    'Buổi bù phải giữ nội dung buổi nghỉ.',
  );
  const answer = await data.sessionMakeup({ ...makeup, reason: 'Bù bão' });
  expect(answer).toEqual({
    ok: true,
    id: expect.stringMatching(/^makeup[a-z0-9]+$/),
    contentSessionNo: 4,
    slot: '18:00–19:30',
  });
  expect(core.store.get('sessions', answer.id)).toMatchObject({ kind: 'makeup', makeupOf: 's-cancelled' });
  expect(core.store.get('sessionPrivate', answer.id)?.history).toMatchObject([
    { action: 'makeupCreate', reason: 'Bù bão' },
  ]);
  // The original session's history tells of both make-ups in order, first the one that fell away
  // and then the one that took its place.
  expect(core.store.get('sessionPrivate', 's-cancelled')?.history).toMatchObject([
    { action: 'makeupCancelled', makeupId: 'makeup1' },
    { action: 'makeupLinked', makeupId: answer.id, date: '2026-10-01', slot: '18:00–19:30' },
  ]);
  // Leaves a make-up that is itself cancelled, for the second case of the loop.
  await data.sessionCancel({ sessionId: answer.id });
  // The first is not cancelled. The second is, but it is a make-up, and a make-up cannot have one
  // of its own.
  for (const fromSessionId of ['s-next', answer.id]) {
    await expect(data.sessionMakeup({ ...makeup, fromSessionId })).rejects.toThrow(
      'Chỉ tạo buổi bù từ buổi gốc đã nghỉ.',
    );
  }
});

test('a make-up teaches what the records of the cancelled session say', async () => {
  const { core, data } = centre();
  await data.sessionCancel({ sessionId: 's-past' });
  // The session now says 9 while its records say 1, so the number of the new make-up shows which
  // of them was believed.
  core.write('sessions', 's-past', { contentSessionNo: 9 });
  expect(await data.sessionRecordNos('s-past')).toEqual([1, 1, 1]);
  // Adds a record under number 2, so the records no longer agree on one number and the make-up is
  // refused.
  core.write('attendance', 'WAY-01_2_demo-hv-a', { classId: 'WAY-01', sessionNo: 2, sessionId: 's-past' });
  const makeup = { ...form, fromSessionId: 's-past' };
  await expect(data.sessionMakeup(makeup)).rejects.toThrow(
    'Bản ghi ở nhiều số buổi — đối chiếu trước khi tạo bù.',
  );
  // Without the session id the row no longer belongs to this session, and only number 1 is left.
  core.write('attendance', 'WAY-01_2_demo-hv-a', { sessionId: '' });
  expect(await data.sessionMakeup(makeup)).toMatchObject({ contentSessionNo: 1 });
});

test('only an administrator who is still there and active writes', async () => {
  // Signed in as a teacher, who may not write; the private record answers null and does not fail.
  const { core, environment, data } = centre('demo-gv');
  const refused = 'Chỉ quản trị đang hoạt động được sửa lịch demo.';
  await expect(data.sessionCreate(form)).rejects.toThrow(refused);
  expect(await data.sessionPrivateMeta('s-next')).toBeNull();

  signInFixture(core, 'demo-admin');
  // All three collections that a creation could touch, so that half a write would show.
  const kept = () =>
    (['sessions', 'sessionPrivate', 'scheduleDemoOps'] as const).map((name) => core.store.entries(name));
  const before = kept();
  // Not awaited, so that the file scope changes while the write is under way.
  const creating = data.sessionCreate(form);
  core.dropOpenFiles();
  await expect(creating).rejects.toMatchObject({ code: 'stale' });

  // Now the device refuses to store. The failed write must be undone in memory too, which the
  // comparison below shows.
  environment.full = true;
  await expect(data.sessionCreate({ ...form, opId: 'op' })).rejects.toMatchObject({
    code: 'demo-storage-failed',
  });
  environment.full = false;
  expect(kept()).toEqual(before);

  // The administrator is still signed in, so the right to write has to be read from the user's
  // record at each call and not just from the sign-in.
  core.write('users', 'demo-admin', { active: false });
  await expect(data.sessionCreate(form)).rejects.toThrow(refused);
});

test('a make-up and the regular session of one content keep their records apart', async () => {
  const { core, data } = centre('demo-gv');
  // All records share class and number 4, so only the session id can tell them apart.
  const record = (sessionId: string, more: Unread) => ({
    classId: 'WAY-01',
    sessionNo: 4,
    sessionId,
    ...more,
  });
  // A log without a session id belongs to the regular session.
  core.write('sessionLogs', 'WAY-01_4', record('', { taught: 'regular' }));
  core.write('sessionLogs', 'WAY-01_4_mmakeup1', record('makeup1', { taught: 'make-up' }));
  // Tied to the cancelled session, which is not a make-up, so this row appears in the regular
  // view.
  core.write(
    'attendance',
    'WAY-01_4_demo-hv-a',
    record('s-cancelled', { studentUid: 'demo-hv-a', status: 'Vắng' }),
  );
  core.write(
    'attendance',
    'WAY-01_4_mmakeup1_demo-hv-b',
    record('makeup1', { studentUid: 'demo-hv-b', status: 'Có mặt' }),
  );
  // The regular view, the view of the make-up, and one that names a regular session as if it were
  // a make-up. The last must show nothing and not fall back to the regular records.
  const views = [undefined, { makeupSid: 'makeup1' }, { makeupSid: 's-next' }].map(async (context) => [
    (await data.sessionLog('WAY-01', '4', context))?.taught,
    Object.keys(await data.attendanceOf('WAY-01', 4, context)),
  ]);
  expect(await Promise.all(views)).toEqual([
    ['regular', ['demo-hv-a']],
    ['make-up', ['demo-hv-b']],
    [undefined, []],
  ]);
  // Only the cancelled session and its make-up are told, each pointing to the other. Neither class
  // adds its ordinary sessions.
  expect(await data.attendanceSessionContext(['WAY-01', 'KID-01'])).toEqual({
    's-cancelled': { status: 'cancelled', makeupOf: '', makeupBy: 'makeup1', contentSessionNo: 4 },
    makeup1: { status: 'scheduled', makeupOf: 's-cancelled', makeupBy: '', contentSessionNo: 4 },
  });
  expect(await data.sessionRecordNos('k-today')).toEqual([]);
});
