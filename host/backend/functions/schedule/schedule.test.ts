/*
 * Runs the schedule callables against an in-memory centre and checks answers, refusals and the
 * documents left behind. The first group follows one session through creation, cancellation,
 * make-up and lesson number; the second lists and previews many sessions, then makes the previewed
 * moves. Each test builds a centre of its own, and `patch` prepares the state that it needs. Keys
 * and orders returned by a preview are fed into the real calls, so the two sides are held to
 * agree.
 */
import { describe, expect, it } from 'vitest';
import { hhmm } from '../../../../src/common/clock';
import { calendar, cloudCentre, refusalOf } from '../../../../test/fixtures/cloud-centre';

describe('one session', () => {
  // At this hour A1-07 meets in room 201, which was once typed as "P.201".
  const time = { date: calendar.day(4), start: '17:30', end: '18:30' };

  // Each row changes one thing in an otherwise equal request, so its reason can come from that
  // change alone.
  it.each([
    ['a room under its old name', { room: 'p.201' }, /^Trùng phòng với buổi A1-07/],
    ['a busy teacher', { staffUid: 'demo-gv' }, /^Trùng giáo viên/],
    ['a closed room', { roomId: 'hbt-102' }, /^Phòng danh mục chưa có hoặc ngừng hoạt động\.$/],
    ['a lesson beyond the course', { contentSessionNo: 49 }, /^Số buổi nội dung không có trong khóa\.$/],
  ])('refuses %s', async (_, input, reason) => {
    const refusal = await refusalOf(
      cloudCentre().admin('sessionCreate', { classId: 'A3-02', ...time, ...input }),
    );
    // No details are expected: these refusals offer nothing that could be confirmed.
    expect(refusal).toEqual({ code: 'failed-precondition', message: expect.stringMatching(reason) });
  });

  it('tells in its history why it was cancelled, the first time', async () => {
    const { admin, documents } = cloudCentre();
    // The second call passes without error but must leave the first reason in both places.
    for (const reason of ['Bão', 'Mưa']) await admin('sessionCancel', { sessionId: 'way01s18', reason });
    expect(documents.get('sessions/way01s18/private/meta')).toMatchObject({
      cancelReason: 'Bão',
      history: [{ action: 'cancel', reason: 'Bão' }],
    });
  });

  it("passes with the key of its preview, which covers learners' clashes and rooms to check", async () => {
    const { admin, patch, documents, changes } = cloudCentre();
    // Puts this learner into A1-07 as well, which meets at the same hour, so that a session of
    // A3-02 clashes for them.
    patch('enrollments/A1-07_hv-33', { status: 'active' });
    const session = { classId: 'A3-02', room: 'Phòng lớn', ...time };
    const paths = changes();
    // Sent without `ackClash`, the call is refused, and its details name both the learner and the
    // room to check.
    const { details } = await refusalOf(admin('sessionCreate', session));
    expect(details).toMatchObject({
      kind: 'session',
      rows: [{ personKey: 'hv-33' }],
      roomReview: [expect.any(String)],
    });
    // The offline core had already produced the session when the refusal came, yet nothing may
    // have been stored.
    expect(paths).toEqual([]);

    // The preview knows no session id while the creation has one. Its key is accepted all the same
    // because `sessionClashes` leaves the id out.
    const { items } = await admin('sessionStudentPreview', { ...session, items: [time] });
    const { id } = await admin('sessionCreate', { ...session, ackClash: items[0]?.key });
    expect(documents.get(`sessions/${id}/private/meta`)?.history).toMatchObject([{ action: 'create' }]);
  });

  it('links a make-up to its session and keeps its lesson', async () => {
    const { admin, documents } = cloudCentre();
    // `date` comes after the spread and replaces the one in `time`.
    const { id } = await admin('sessionMakeup', { fromSessionId: 'a107s12', ...time, date: calendar.day(2) });
    expect(documents.get('sessions/a107s12')?.makeupBy).toBe(id);
    // The number is sent as text, as a form would, and must come back as a number.
    const setContent = (sessionId: string) =>
      admin('sessionSetContent', { sessionId, contentSessionNo: '5' });
    await expect(setContent(id)).rejects.toThrow('Buổi bù phải giữ nội dung');
    await expect(setContent('way01s01')).rejects.toThrow('nội dung buổi 1');
    await expect(setContent('prea04thu')).rejects.toThrow('đã gắn cho buổi khác');
    // Cancelling the session that holds lesson 5 frees the number, so the call refused just before
    // now passes.
    await admin('sessionCancel', { sessionId: 'prea04s05' });
    expect(await setContent('prea04thu')).toMatchObject({ contentSessionNo: 5 });
  });
});

describe('many sessions', () => {
  // Numbers are not padded, so this fits lessons from 10 on; the ids of earlier ones have a
  // leading zero.
  const lessons = (...numbers: number[]) => numbers.map((no) => `way01s${no}`);

  it('lists the coming ones page by page', async () => {
    const { admin } = cloudCentre();
    const first = await admin('bulkMoveList', { classId: 'B5-02', from: '2020-01-01', after: '' });
    // The cursor alone continues the list. Both pages together must give lessons 6 to 48 without
    // gap or repeat, which makes 43.
    const second = await admin('bulkMoveList', { classId: 'B5-02', after: first.after });
    // Five lessons are over; the sixth is made up today.
    expect([...first.rows, ...second.rows].map((row) => row.contentSessionNo)).toEqual(
      Array.from({ length: 43 }, (_, index) => index + 6),
    );
    expect(second.after).toBe('');
  });

  // The last column holds one status per id in the order asked. `blocked` is what the session
  // meets by itself, `conflict` what it meets in other sessions.
  it.each([
    ['the last two, a week later', lessons(23, 24), { shiftDays: 7 }, 'ok ok'],
    [
      'one onto a session that stays, and one that waits for it',
      lessons(19, 21),
      { shiftDays: 7 },
      'conflict conflict',
    ],
    ['a past one, and one into the past', lessons(14, 15), { shiftDays: -1 }, 'blocked blocked'],
    ["another class's", ['a107s20'], { shiftDays: 1 }, 'blocked'],
    ['into a closed room', lessons(24), { shiftDays: 0, roomMode: 'set', roomId: 'hbt-102' }, 'blocked'],
    [
      'to a teacher who is busy then',
      lessons(23),
      { shiftDays: 2, staffMode: 'set', staffUid: 'gv-6' },
      'conflict',
    ],
  ])('judges %s', async (_, ids, options, states) => {
    const { rows } = await cloudCentre().admin('bulkMovePreview', { classId: 'WAY-01', ids, ...options });
    expect(rows.map(({ status }) => status).join(' ')).toBe(states);
  });

  it('gives an order and keys with which every move passes', async () => {
    const { admin, patch, documents } = cloudCentre();
    // Gives one learner a second class, so that each of the three moves has a clash to confirm.
    patch('enrollments/extra', { classId: 'A3-02', uid: 'hv-01', status: 'active' });
    const options = { shiftDays: 7, start: '18:45', end: '20:00' };
    const { rows, totals } = await admin('bulkMovePreview', {
      classId: 'WAY-01',
      ids: lessons(19, 21, 23),
      ...options,
    });
    expect(totals).toEqual({ selected: 3, ok: 0, warn: 3, conflict: 0, blocked: 0 });
    expect(rows.map(({ order }) => order)).toEqual([3, 2, 1]);
    // The order is 3, 2, 1, so walking the rows backwards makes the moves in the order advised.
    // Going forwards, 19 would meet 21 before it has left.
    for (const { id, target, ack, expect } of [...rows].reverse()) {
      // The preview answers in minutes while `sessionMove` takes clock times.
      const [start, end] = [target?.startMin, target?.endMin].map((minute) => hhmm(Number(minute)));
      await admin('sessionMove', {
        ...target,
        sessionId: id,
        start,
        end,
        expect,
        notPast: true,
        ackClash: ack,
      });
    }
    expect(documents.get('sessions/way01s19')).toMatchObject({ date: calendar.day(21), slot: '18:45–20:00' });
  });
});
