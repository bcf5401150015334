/** What the dialogs that plan sessions have in common. */
import { filled, mapped } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRow, Row, SessionPlace } from '../../provider/contract';
import type { ClassRecord, Session, User } from '../../records';
import type { SessionForm } from '../../rules/schedule/booking/form';
import { type Bound, onValue } from '../kit/form';
import type { Portal } from '../portal';

type PlanningDialog = 'sess' | 'ser' | 'mk';

/** The fields show capitals by their style: changing the text while it is typed would move the caret. */
export const classCode = (typed: string): ClassRecord['code'] => typed.trim().toUpperCase();

export function boundFields<Name extends string>(
  values: Readonly<Record<Name, string>>,
  change: (name: Name, value: string) => void,
): Readonly<Record<Name, Bound>> {
  return mapped(values, (value, name) => ({ value, change: onValue((typed) => change(name, typed)) }));
}

/** The room that a write sends: the catalogue's, else the one typed by hand. */
export function chosenPlace(page: Portal, dialog: PlanningDialog, typed: string): SessionPlace {
  const chosen = page.pkRoomFields(dialog);
  return chosen?.roomId ? { room: '', ...chosen } : { room: typed };
}

/** The last lesson of the class's course; null when that is not known. */
export function catalogMaxOf(page: Portal, classId: ClassRecord['code']): number | null {
  const rules = globalThis.OESessions;
  return rules?.catalogSessionMax(rules.rowsForProgram(page.classOf(classId)?.programId)) ?? null;
}

/** For the list under a class field. */
export function classSuggestions(page: Portal) {
  return globalThis.OEPicker?.fromClasses(page.classPickSource('sess')) ?? [];
}

const knownClasses = ({ state }: Portal): ClassRow[] => [
  ...Object.values(state.classById),
  ...filled(state.fbClasses),
];

/** For the part `session-teacher`. The teachers of `classes` are offered even where no list has named them yet. */
export function teacherField(
  page: Portal,
  chosen: User['uid'],
  choose: (uid: User['uid']) => void,
  classes: readonly (ClassRow | null)[] = knownClasses(page),
) {
  const extraIds = classes.flatMap((cls) => cls?.staffUids ?? []);
  const select = page.teacherSelect(chosen, choose, extraIds);
  const query = select.search.value.trim();
  const atRest = query
    ? `Kết quả cho “${query}” đã vào danh sách bên dưới (tối đa 25). Giáo viên đang chọn luôn giữ trong danh sách.`
    : 'Gõ tên hoặc email để tìm cả giáo viên chưa có trong danh sách (mới cấp vai trò, chưa gán lớp).';
  return { ...select, note: select.isSearching ? 'Đang tìm trên máy chủ…' : select.status || atRest };
}

/** For the part `session-room`. */
export function roomFields(page: Portal, dialog: PlanningDialog, classId: ClassRecord['code'], typed: Bound) {
  return { picker: page.pkVals(classId), typed, isCatalogued: page.pkChosen(dialog) !== null };
}

/** The timetable has words of its own for a lost answer. */
export const writeError = (error: unknown): string => text(globalThis.OEScheduleOps?.errorText(error));

/** Such as "Thứ hai 5/1 18:00–19:30". */
export function sessionTime({ date, startMin, endMin }: Partial<Session>): string {
  const rules = globalThis.OEScheduleOps;
  return rules ? `${rules.dayLabel(text(date))} ${rules.slotLabel(startMin, endMin)}` : '';
}

export function draftOf({
  classId,
  date,
  startMin,
  endMin,
  room,
  roomId,
  staffUid,
}: Row<Session>): SessionForm {
  return {
    classId: text(classId),
    date: text(date),
    start: text(globalThis.OEScheduleOps?.toHhmm(startMin)),
    end: text(globalThis.OEScheduleOps?.toHhmm(endMin)),
    room: roomId ? '' : text(room),
    staffUid: text(staffUid),
  };
}
