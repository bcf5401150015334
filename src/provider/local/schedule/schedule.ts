/*
 * Creates, moves, cancels and makes up sessions of the timetable, next to the reads of their
 * records that it spreads in. Each write hands `scheduleRun` a function that checks the payload
 * against the store and returns an answer with a list of changes, so a check that throws leaves
 * nothing written. A new time or place passes `scheduleWant` and then `scheduleConflict` before a
 * change is built from it. Each change to a session goes out beside a `historyEvent` for the same
 * id.
 */
import { minute } from '../../../common/clock';
import { finite } from '../../../common/number';
import { fields, type Loose, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { Session } from '../../../records';
import type { DataOperations } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import type { Change } from '../core/store';
import { recordNos, sessionRecordReads } from './records';
import { scheduleConflict, scheduleContent, scheduleWant } from './wanted';
import { historyEvent, scheduleRules, scheduleRun, storedSession } from './write';

export function scheduleOperations(core: Core) {
  // The record may be partial: a cancel passes nothing but `status`.
  const changed = (key: string, record: Stored<'sessions'>): Change => ({
    collection: 'sessions',
    key,
    record,
  });

  return {
    ...sessionRecordReads(core),

    async sessionCreate(given) {
      return scheduleRun(core, 'sessionCreate', given, (payload) => {
        const wanted = scheduleWant(core, payload);
        scheduleConflict(core, wanted);
        // Both fields are optional: where the text of one is empty, the new session gets no such
        // key at all. A content number that is given must exist in the programme of the class.
        const { contentSessionNo: no, seriesId } = payload;
        const id = core.id('session');
        const session = {
          ...wanted,
          status: 'scheduled',
          createdAtMs: core.environment.now(),
          ...(text(no) && { contentSessionNo: scheduleContent(core, wanted.classId, no) }),
          ...(text(seriesId) && { seriesId: text(seriesId) }),
        };
        return {
          answer: { ok: true, id, slot: wanted.slot },
          changes: [changed(id, session), historyEvent(core, id, { action: 'create' })],
        };
      });
    },

    async sessionMove(given) {
      return scheduleRun(core, 'sessionMove', given, (payload) => {
        const old = storedSession(core, payload.sessionId);
        if (old.status === 'cancelled') throw new Error('Buổi đã hủy, không dời được.');
        if (recordNos(core, old.id).length) {
          throw new Error('Buổi đã có điểm danh hoặc nhật ký — hủy rồi tạo mới để giữ lịch sử.');
        }
        // `expect` is optional; without it the move applies to whatever is stored now, even if
        // that changed since the form was opened.
        if (payload.expect && !isAsSeen(old, fields(payload.expect))) {
          throw new Error('Buổi đã đổi sau khi xem trước — xem lại.');
        }
        // The stored session fills in what the payload leaves out, so a move that gives only a new
        // date keeps its hours.
        const wanted = scheduleWant(core, payload, old);
        // One reading of the clock serves all the checks below, so the old and the new time are
        // judged at the same minute.
        const begun = begunBy(core.environment.now());
        if (payload.notPast && (begun(old) || begun(wanted))) {
          throw new Error('Buổi đã hoặc đang diễn ra — không dời trong lô.');
        }
        // Without `notPast`, a session that has begun may still move, but not to another teacher.
        if (wanted.staffUid !== text(old.staffUid) && begun(old)) {
          throw new Error('Buổi đã bắt đầu — giữ giáo viên đã dạy.');
        }
        // The session is still stored at its old time here, so a move within one day finds it
        // among the rows compared; its id goes along to tell it apart.
        scheduleConflict(core, wanted, old.id);
        const { date, slot, staffUid, room } = old;
        const from = { date, slot, staffUid: text(staffUid), room: text(room) };
        return {
          answer: { ok: true, id: old.id, slot: wanted.slot },
          changes: [
            changed(old.id, { ...wanted, status: 'scheduled' }),
            historyEvent(core, old.id, { action: 'move', from, ...reasonOf(payload) }),
          ],
        };
      });
    },

    async sessionCancel(given) {
      return scheduleRun(core, 'sessionCancel', given, ({ sessionId, reason }) => {
        const { id, status, makeupOf } = storedSession(core, sessionId);
        // A second cancel succeeds without a change, so the history gets no second entry and the
        // first reason stays.
        if (status === 'cancelled') return { answer: { ok: true, already: true, id }, changes: [] };
        const cancelled = [
          changed(id, { status: 'cancelled' }),
          historyEvent(core, id, { action: 'cancel' }, { cancelReason: text(reason) }),
        ];
        // The session that it made up for may be made up again.
        const source = text(makeupOf);
        // The source is freed only while its `makeupBy` still names this session; a link to
        // another make-up stays as it is.
        const freed =
          source && core.store.get('sessions', source)?.makeupBy === id
            ? [
                changed(source, { makeupBy: '' }),
                historyEvent(core, source, { action: 'makeupCancelled', makeupId: id }),
              ]
            : [];
        return { answer: { ok: true, id }, changes: [...cancelled, ...freed] };
      });
    },

    async sessionMakeup(given) {
      return scheduleRun(core, 'sessionMakeup', given, (payload) => {
        const source = storedSession(core, payload.fromSessionId);
        // A make-up cannot itself be made up. When one is cancelled, the next is made from the
        // original session again.
        if (source.status !== 'cancelled' || source.makeupOf) {
          throw new Error('Chỉ tạo buổi bù từ buổi gốc đã nghỉ.');
        }
        // A make-up that was itself cancelled does not stand in the way of a new one.
        const other = core.store.get('sessions', text(source.makeupBy));
        if (other && other.status !== 'cancelled') throw new Error('Buổi nghỉ đã có buổi bù hiệu lực.');

        const contentSessionNo = makeupContent(core, source, payload.contentSessionNo);
        // `classId` comes after the payload, so the form cannot put the make-up in another class.
        // The source is not passed as the old session, so its hours, teacher and room are not
        // filled in.
        const wanted = scheduleWant(core, { ...payload, classId: source.classId });
        scheduleConflict(core, wanted);
        // Attendance keys carry this id between `_m` and `_`, and are read back by letters and digits alone.
        const id = core.id('makeup').replace(/[^A-Za-z0-9]/g, '');
        const { date, slot } = wanted;
        const makeup = {
          ...wanted,
          status: 'scheduled',
          kind: 'makeup',
          makeupOf: source.id,
          contentSessionNo,
          createdAtMs: core.environment.now(),
        };
        // The two sessions point at each other through `makeupOf` and `makeupBy`. The source also
        // keeps the content number, so a later make-up can fall back on it when no record gives
        // one.
        return {
          answer: { ok: true, id, contentSessionNo, slot },
          changes: [
            changed(id, makeup),
            changed(source.id, { makeupBy: id, contentSessionNo }),
            historyEvent(core, id, { action: 'makeupCreate', makeupOf: source.id, ...reasonOf(payload) }),
            historyEvent(core, source.id, { action: 'makeupLinked', makeupId: id, date, slot }),
          ],
        };
      });
    },
  } satisfies Partial<DataOperations>;
}

/**
 * A blank reason adds no key, so the history entry has no empty `reason`.
 */
function reasonOf({ reason }: Unread): Unread {
  return trimmed(reason) ? { reason: trimmed(reason) } : {};
}

/** Whether the session is still what the administrator saw when planning the move. */
function isAsSeen(session: StoredRow<'sessions'>, seen: Unread): boolean {
  const { date, startMin, endMin, staffUid, roomId, room } = session;
  // A catalogue room is compared by id and a typed one by its text, so room `R1` gives `id:R1`
  // whatever its label says. When the form sends no `roomKey`, the room is not compared.
  const roomKey = roomId ? `id:${roomId}` : `txt:${trimmed(room)}`;
  return (
    seen.date === date &&
    Number(seen.startMin) === Number(startMin) &&
    Number(seen.endMin) === Number(endMin) &&
    text(seen.staffUid) === text(staffUid) &&
    (!text(seen.roomKey) || seen.roomKey === roomKey)
  );
}

/** Tells of a session whether it has begun, or begins this very minute. */
function begunBy(ms: number): (session: Loose<Session>) => boolean {
  const now = vietnamTime(ms);
  // Days compare as text, which puts them in order because they are written like 2026-09-22. On
  // the day itself, a start at minute 510 counts as begun once the clock reaches 510.
  return ({ date, startMin }) =>
    text(date) < now.date || (date === now.date && minute(startMin) <= now.minute);
}

/** A make-up teaches what the cancelled session was to teach; its records know best, then the session itself. */
function makeupContent(core: Core, source: StoredRow<'sessions'>, asked: unknown): number {
  const recorded = scheduleRules(core).contentNoFromRecords(recordNos(core, source.id));
  if (recorded.ambiguous) throw new Error('Bản ghi ở nhiều số buổi — đối chiếu trước khi tạo bù.');
  const number = recorded.no ?? finite(source.contentSessionNo) ?? asked;
  // The number asked for can confirm but not override: with 4 on record, asking for 5 throws and
  // asking for nothing gives 4. It decides only when neither the records nor the session have a
  // number.
  if (text(asked) && finite(asked) !== finite(number)) {
    throw new Error('Buổi bù phải giữ nội dung buổi nghỉ.');
  }
  return scheduleContent(core, source.classId, number);
}
