import { filled } from '../../../common/record';
import { collation, text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { bound } from '../../kit/form';
import type { Portal } from '../../portal';
import { distinct, groupsOf, isFiltered, NONE, programOf, roomKeyOf } from './view';

/** They narrow the week that is loaded: none of them reads it again. */
export const state = {
  schedClass: '',
  schedStaff: '',
  schedRoom: '',
  schedCampus: '',
  schedProgram: '',
  schedClassQ: '',
  schedStaffQ: '',
};

export const methods = {
  /** Goes to the timetable of this class alone, at the week of that date. */
  showClassSchedule(this: Portal, schedClass: string, schedAnchor: string): void {
    this.setState({ schedClass, schedClassQ: '', schedAnchor }, () => this.goPage('adminSchedule')());
  },
};

const inVietnamese = collation('vi');

interface Option {
  readonly id: string;
  readonly label: string;
}

export function filterBar(page: Portal) {
  const { fbSessions, schedClass, schedStaff, schedRoom, schedCampus, schedProgram } = page.state;
  const loaded = filled(fbSessions);
  const optionsOf = (keyOf: (session: Row<Session>) => string, labelOf: (session: Row<Session>) => string) =>
    groupsOf(loaded, keyOf)
      .map(([first]): Option => ({ id: keyOf(first), label: labelOf(first) }))
      .filter(({ id }) => id !== NONE)
      .sort((a, b) => inVietnamese(a.label, b.label));
  const rooms = optionsOf(roomKeyOf, (session) => page.placeLong(session));
  const campuses = optionsOf(
    ({ campusId }) => text(campusId),
    ({ campusId, campusLabel }) => text(campusLabel || campusId),
  );
  const programmes = distinct([...loaded.map((session) => programOf(page, session)), schedProgram])
    .sort()
    .map((id) => {
      const name = globalThis.OE_PROGRAMS?.find((programme) => programme.id === id)?.name;
      return { id, label: name ? `${id} · ${name}` : id };
    });
  const said = [
    schedClass && `lớp ${schedClass}`,
    schedStaff && `giáo viên ${page.staffNameOf(schedStaff)}`,
    schedRoom && `phòng ${rooms.find(({ id }) => id === schedRoom)?.label ?? 'đã chọn'}`,
  ].filter(Boolean);
  return {
    summary: said.length > 0 ? `Đang lọc: ${said.join(' · ')}` : 'Lọc lớp, giáo viên, phòng',
    room: bound(page, 'schedRoom'),
    rooms: withChoice(rooms, schedRoom, 'Phòng'),
    campus: bound(page, 'schedCampus'),
    campuses: withChoice(campuses, schedCampus, 'Cơ sở'),
    programme: bound(page, 'schedProgram'),
    programmes,
    isSet: isFiltered(page),
    clear: () => page.setState(state, () => document.getElementById('oe-sched-class')?.focus()),
  };
}

/** A filter outlasts its week. Without an option of its own the select would go blank while it still hides sessions. */
function withChoice(options: readonly Option[], chosen: string, kind: string): readonly Option[] {
  const isListed = !chosen || chosen === NONE || options.some(({ id }) => id === chosen);
  return isListed ? options : [...options, { id: chosen, label: `${kind} đã chọn (tuần này không có buổi)` }];
}
