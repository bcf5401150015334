/** How this area's screens name programmes, dates and places. */
import { text } from '../../common/text';
import type { ClassPlace } from '../../provider/contract';

export const programs = () => globalThis.OE_PROGRAMS ?? [];

export const today = (): string => globalThis.OEScheduleOps?.todayVn() ?? '';
export const addDays = (date: string, days: number): string =>
  globalThis.OEScheduleOps?.addDays(date, days) ?? '';

/** The four fields in which a class keeps its room. */
export function placeOf({ roomId, campusId, room, campusLabel }: ClassPlace) {
  return { roomId: text(roomId), campusId: text(campusId), room: text(room), campusLabel: text(campusLabel) };
}

export const NO_RIGHT = 'Bạn không có quyền thực hiện thao tác này.';

export const unreadRoster = (code: string): string =>
  `Không đọc được sĩ số lớp ${code}. Không coi là lớp trống.`;

export const enrolmentStates = {
  active: 'Đang học',
  reserved: 'Bảo lưu',
  moved: 'Đã chuyển',
  withdrawn: 'Đã rút',
};
