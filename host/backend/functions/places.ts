/** The catalogue of campuses and rooms. A change here touches no class and no session. */
import type { Loose, Unread } from '../../../src/common/record';
import { text, trimmed } from '../../../src/common/text';
import type { Session } from '../../../src/records';
import { opFingerprint, STATUS, validateCampus, validateRoom } from '../../../src/rules/places';
import { malformed } from '../refusal';
import {
  admins,
  allowed,
  byId,
  byTime,
  type Callables,
  missing,
  pageAfter,
  refused,
} from './ground/callable';
import type { Work } from './ground/work';

/**
 * Applies to each list of `catalogRefs` separately, so one answer can hold 20 classes and 20
 * sessions.
 */
const PAGE = 20;

export const places: Callables<'catalogSave' | 'catalogSetStatus' | 'catalogRefs'> = {
  catalogSave: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const collection = collectionOf(input);
      // An id that is given must belong to a stored place; a blank one means a new place.
      const stored = trimmed(input.id) ? storedPlace(work, input) : null;
      // The id is settled before the checks because they use it to leave the place's own row out
      // of the search for duplicates.
      const id = stored?.id ?? work.newId();
      const value = collection === 'rooms' ? checkedRoom(work, id, input) : checkedCampus(work, id, input);
      // Saving keeps the stored status, so editing a place that is out of use does not bring it
      // back. Only `catalogSetStatus` changes the status of an existing place.
      work.draft.patch(collection, id, { ...value, status: stored?.status ?? 'active' });
      work.audit = { kind: input.kind, placeId: id, result: value.name };
      return { id, created: !stored, renamed: stored !== null && stored.name !== value.name };
    },
  },

  catalogSetStatus: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const { id, name } = storedPlace(work, input);
      // Takes the value from the known list, so an unlisted status is never written.
      const status = STATUS.find((known) => known === input.status);
      if (!status) throw malformed('Trạng thái không hợp lệ.');
      work.draft.patch(collectionOf(input), id, { status });
      work.audit = { kind: input.kind, placeId: id, result: name, status };
      return { ok: true };
    },
  },

  catalogRefs: {
    roles: admins,
    answer(input, work) {
      const { id } = storedPlace(work, input);
      // `storedPlace` has already refused kinds other than room and campus, so the second branch
      // can only mean a campus.
      const isHere = (row: Loose<Session>) => (input.kind === 'room' ? row.roomId : row.campusId) === id;
      // Each list has its own cursor. Naming one `part` leaves the other list empty and its rows
      // unread, so a client can page through one alone.
      const classes = pageAfter(
        input.part === 'sessions' ? [] : work.rows('classes', isHere),
        byId,
        input.classAfter,
        PAGE,
      );
      // Dates are compared as text, which follows the calendar for the year-month-day form:
      // `2026-09-20` comes after `2026-09-05`. Today's sessions are included, cancelled ones are
      // not.
      const isComing = (row: Loose<Session>) =>
        isHere(row) && row.status !== 'cancelled' && text(row.date) >= work.today;
      const sessions = pageAfter(
        input.part === 'classes' ? [] : work.rows('sessions', isComing),
        byTime,
        input.sessAfter,
        PAGE,
      );
      return {
        classes: classes.rows.map(({ id, programName, status }) => ({ id, programName, status })),
        classNext: classes.next,
        sessions: sessions.rows.map(({ id, date = '', slot = '', classId = '' }) => ({
          id,
          date,
          slot,
          classId,
        })),
        sessNext: sessions.next,
      };
    },
  },
};

/**
 * Refuses an unknown kind before any table is touched; the callers rely on this and do not check
 * it again.
 */
function collectionOf({ kind }: Unread): 'campuses' | 'rooms' {
  if (kind !== 'campus' && kind !== 'room') throw malformed('Loại danh mục không hợp lệ.');
  return kind === 'room' ? 'rooms' : 'campuses';
}

function storedPlace(work: Work, input: Unread) {
  const place = work.row(collectionOf(input), input.id);
  if (!place) throw missing(input.kind === 'room' ? 'Phòng không còn tồn tại.' : 'Cơ sở không còn tồn tại.');
  return place;
}

function checkedCampus(work: Work, id: string, form: Unread) {
  const { value } = allowed(validateCampus(form));
  // Compares `codeKey`, not the code as typed. Leaving out the own id lets a campus be saved again
  // with its code unchanged.
  const [other] = work.rows('campuses', (row, key) => key !== id && row.codeKey === value.codeKey);
  if (other) throw refused(`Mã cơ sở ${value.code} đã dùng cho ${other.name}.`);
  return value;
}

function checkedRoom(work: Work, id: string, form: Unread) {
  const { value } = allowed(validateRoom(form));
  const { campusId, codeKey } = value;
  if (!work.row('campuses', campusId)) throw missing('Cơ sở không còn tồn tại.');
  // A room code must be unique only within its campus, so two campuses may each have a room with
  // the same code.
  const [other] = work.rows(
    'rooms',
    (row, key) => key !== id && row.campusId === campusId && row.codeKey === codeKey,
  );
  if (other) throw refused(`Mã phòng ${value.code} đã dùng cho ${other.name} trong cơ sở này.`);
  // Classes and sessions carry the campus beside the room, and would go on naming the old one.
  const isElsewhere = (row: Loose<Session>) => row.roomId === id && row.campusId !== campusId;
  // Past and cancelled sessions block the move as well. A new room passes, since no row carries
  // its fresh id yet, and so does a save that keeps the campus its rows name.
  if (work.rows('classes', isElsewhere).length || work.rows('sessions', isElsewhere).length) {
    throw refused('Phòng đã có lớp hoặc buổi học nên không đổi cơ sở được. Tạo phòng mới ở cơ sở kia.');
  }
  return value;
}
