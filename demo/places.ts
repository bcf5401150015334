/*
 * Turns hand-written forms for campuses, rooms and staff into the demo's records by passing each
 * through its validator. Campuses and rooms are checked while the module loads, so a refused form
 * stops the import with the rule's reason. Staff profiles are checked only when staffProfiles is
 * called, because one of them needs the calendar. The raw forms remain the source of the typed
 * room ids, with which placeOf joins a room to its campus.
 */
import type { Campus, Room, StaffProfile } from '../src/records';
import { validateCampus, validateRoom, validateStaff } from '../src/rules/places';
import type { Calendar } from './calendar';

/**
 * The keys become the campus ids, and the rooms below refer to them in campusId. The const
 * assertion keeps both as literal types, so placeOf can index this table without a possible miss.
 */
const campusForms = {
  'cs-cg': { code: 'CG', name: 'Cơ sở Cầu Giấy', address: 'Tầng 3, số 96 Trần Thái Tông, phường Cầu Giấy' },
  'cs-hbt': { code: 'HBT', name: 'Cơ sở Hai Bà Trưng', address: 'Số 41 Lò Đúc, phường Hai Bà Trưng' },
} as const;

/**
 * A new entry extends RoomId by itself. The capacity can be null, as for hbt-102, and legacyNames
 * is an empty list where a room has none.
 */
const roomForms = {
  'cg-201': { campusId: 'cs-cg', code: 'P201', name: 'Phòng 201', capacity: 16, legacyNames: ['P.201'] },
  'cg-202': { campusId: 'cs-cg', code: 'P202', name: 'Phòng 202 · Mầm non', capacity: 12, legacyNames: [] },
  'cg-301': { campusId: 'cs-cg', code: 'P301', name: 'Phòng 301', capacity: 18, legacyNames: ['P.301'] },
  'hbt-101': { campusId: 'cs-hbt', code: 'A101', name: 'Phòng A101', capacity: 14, legacyNames: [] },
  'hbt-102': { campusId: 'cs-hbt', code: 'A102', name: 'Phòng A102', capacity: null, legacyNames: [] },
} as const;

/**
 * A misspelt room in a call to placeOf fails to compile, whereas the rooms record below takes any
 * string as a key.
 */
export type RoomId = keyof typeof roomForms;

/** Its ceiling is being repaired. */
const closedRoom: RoomId = 'hbt-102';

type Checked<Value> =
  | { readonly ok: true; readonly value: Value }
  | { readonly ok: false; readonly reason: string; readonly value?: undefined };

/** The normalised value of a form. Throws when the rules refuse it: the demo's own tables are then wrong. */
export function accepted<Value>(check: Checked<Value>): Value {
  if (!check.ok) throw new Error(check.reason);
  return check.value;
}

export const campuses: Readonly<Record<Campus['id'], Campus>> = Object.fromEntries(
  Object.entries(campusForms).map(([id, form]) => [
    id,
    { id, ...accepted(validateCampus(form)), status: 'active' as const },
  ]),
);

export const rooms: Readonly<Record<Room['id'], Room>> = Object.fromEntries(
  Object.entries(roomForms).map(([id, form]) => [
    id,
    {
      id,
      ...accepted(validateRoom(form)),
      status: id === closedRoom ? ('inactive' as const) : ('active' as const),
    },
  ]),
);

/** The room as sessions and classes carry it. */
export function placeOf(roomId: RoomId): {
  readonly roomId: string;
  readonly room: string;
  readonly campusId: string;
  readonly campusLabel: string;
} {
  // Reads the forms and not the status: hbt-102 gives a place like any other room, although its
  // record in rooms is inactive. A caller that must avoid closed rooms has to look there.
  const { campusId } = roomForms[roomId];
  return { roomId, room: roomForms[roomId].name, campusId, campusLabel: campusForms[campusId].name };
}

/**
 * Days are numbered so that 6 and 7 are the weekend. Profiles vary these hours by spreading them,
 * where the later key wins: evenings with end 19:00 runs from 17:00 to 19:00 and leaves this
 * object as it is.
 */
const evenings = { days: [1, 2, 3, 4, 5], start: '17:00', end: '21:30' };
const weekendMornings = { days: [6, 7], start: '08:00', end: '12:15' };

/**
 * Keyed by uid. Only three teachers have a profile, so looking up another, such as gv-2, gives
 * undefined. The evenings of gv-4 hold from calendar.day(-30) to calendar.day(150) and so move
 * with the calendar, while the weekend mornings carry no such limits.
 */
export function staffProfiles(calendar: Calendar): Record<string, StaffProfile> {
  return {
    'demo-gv': accepted(
      validateStaff({
        staffCode: 'GV-014',
        title: 'Giáo viên chính · IELTS và Adventure',
        programs: ['P04', 'P16'],
        availability: [evenings, weekendMornings],
        note: 'Chứng chỉ CELTA. Nhận dạy thay lớp mầm non khi được báo trước một ngày.',
      }),
    ),
    'gv-1': accepted(
      validateStaff({
        staffCode: 'GV-009',
        title: 'Giáo viên mầm non',
        programs: ['P01', 'P02', 'P03'],
        availability: [{ ...evenings, end: '19:00' }, weekendMornings],
        note: 'Không xếp ca sau 19 giờ: con nhỏ.',
      }),
    ),
    'gv-4': accepted(
      validateStaff({
        staffCode: 'GV-021',
        title: 'Giáo viên IELTS',
        programs: ['P14', 'P15', 'P17'],
        availability: [{ ...evenings, from: calendar.day(-30), to: calendar.day(150) }, weekendMornings],
        note: 'Phụ trách kiểm tra đầu vào khối IELTS.',
      }),
    ),
  };
}
