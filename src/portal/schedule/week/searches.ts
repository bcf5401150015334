/** The filters by class and by teacher. A feature of their own: a letter typed here leaves the week as it is. */
import { dotted } from '../../../common/words';
import type { Item } from '../../../rules/picker/labels';
import { Picker } from '../../frame/dialog/picker';
import type { Pages, Portal } from '../../portal';
import { UNNAMED } from './view';

export const pages: Pages = ['adminSchedule'];

export function bindings(page: Portal) {
  return { weekSearches: page.isAdminNow() ? [classSearch(page), teacherSearch(page)] : [classSearch(page)] };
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
