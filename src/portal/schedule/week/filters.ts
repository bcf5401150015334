import { filled } from '../../../common/record';
import { collation, text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { Item } from '../../../rules/picker/labels';
import { Picker } from '../../frame/dialog/picker';
import { bound } from '../../kit/form';
import type { Portal } from '../../portal';
import { distinct, groupsOf, isFiltered, NONE, programOf, roomKeyOf, UNNAMED } from './view';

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
    searches: page.isAdminNow() ? [classSearch(page), teacherSearch(page)] : [classSearch(page)],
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

const item = (id: string, label: string): Item => ({ id, label, name: '', email: '', code: '' });

/** A search box that shows its choice as its placeholder, and its suggestions while something is typed. */
function searchBox(
  page: Portal,
  { id, label, placeholder }: Readonly<Record<'id' | 'label' | 'placeholder', string>>,
  source: Pick<
    ConstructorParameters<typeof Picker>[1],
    'items' | 'query' | 'chosen' | 'search' | 'choose' | 'more'
  >,
) {
  const choose = (chosen: string) => {
    source.choose(chosen);
    source.search('');
    document.getElementById(id)?.focus();
  };
  const picker = new Picker(page, { ...source, none: '', choose });
  const isOpen = source.query !== '';
  return {
    id,
    label,
    placeholder,
    isOpen,
    isSet: source.chosen !== '',
    field: { value: source.query, change: picker.onQuery },
    onKey: (event: KeyboardEvent) => isOpen && picker.onKey(event),
    rows: isOpen ? picker.rows.map((row) => ({ ...row, pick: () => choose(row.id) })) : [],
    more: isOpen ? picker.more : '',
  };
}

function classSearch(page: Portal) {
  const { schedClass, schedClassQ } = page.state;
  const cls = page.classOf(schedClass);
  const chosen = dotted(schedClass, cls?.programName || page.progName(cls?.programId));
  return searchBox(
    page,
    { id: 'oe-sched-class', label: 'Lọc lớp', placeholder: chosen || 'Mọi lớp' },
    {
      items: () => [
        item('', 'Mọi lớp'),
        ...(globalThis.OEPicker?.fromClasses(
          page
            .classPickSource('schedFilter')
            .map((row) => ({ ...row, programName: row.programName || page.progName(row.programId) })),
        ) ?? []),
      ],
      query: schedClassQ,
      chosen: schedClass,
      search(query) {
        page.setState({ schedClassQ: query });
        if (query) page.onClassPickQ('schedFilter', query);
      },
      choose: (code) => page.setState({ schedClass: code }),
      more: (left) => `Còn ${left} lớp nữa — gõ thêm mã hoặc tên khóa.`,
    },
  );
}

function teacherSearch(page: Portal) {
  const { schedStaff, schedStaffQ } = page.state;
  const account = page.nguoiDung(schedStaff);
  const chosen = schedStaff && (account?.name || account?.email || page.staffNameOf(schedStaff));
  return searchBox(
    page,
    {
      id: 'oe-sched-staff',
      label: 'Lọc giáo viên',
      placeholder: chosen === UNNAMED ? 'Giáo viên đã chọn' : chosen || 'Mọi giáo viên',
    },
    {
      items: () => [item('', 'Mọi giáo viên'), ...teachers(page)],
      query: schedStaffQ,
      chosen: schedStaff,
      search: (query) => page.setState({ schedStaffQ: query }),
      choose: (uid) => page.setState({ schedStaff: uid }),
      more: (left) => `Còn ${left} người nữa — gõ thêm tên hoặc email.`,
    },
  );
}

/** The staff whom the page knows, and then the week's other teachers. */
function teachers(page: Portal): Item[] {
  const staff = globalThis.OEPicker?.staffOptions(page.dsNguoiDung(), {}) ?? [];
  const others = Object.entries(page.state.schedStaffNames).filter(
    ([uid, name]) => name && name !== UNNAMED && !staff.some(({ id }) => id === uid),
  );
  return [...staff, ...others.map(([uid, name]) => item(uid, name))];
}
