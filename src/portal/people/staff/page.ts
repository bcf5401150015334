import type { SignedUser } from '../../../provider/contract';
import type { User } from '../../../records';
import type { StaffRow } from '../../../rules/people/directory/staff';
import type { Pages, Portal } from '../../portal';
import { wantSizes } from '../directory/record';
import {
  BY_NAME,
  field,
  filterSummary,
  joined,
  LOADING,
  layoutOf,
  NAME_SORTS,
  pagerOf,
  sorted,
  toneOf,
} from '../directory/table';
import { hasClassesRead, pickedStaff, staffList, staffRoleLabel, staffRows } from './list';
import { memberView } from './member';

export const state = { staffSort: BY_NAME, staffPage: 1, staffPer: '25', staffPick: '' };
export const pages: Pages = ['adminStaff'];

/** What the list was last narrowed to: other rows are shown from the first. */
export const fields = { _staffFilters: '' };

const SORTS = [
  ...NAME_SORTS,
  { value: 'classes:desc', label: 'Nhiều lớp nhất' },
  { value: 'classes:asc', label: 'Ít lớp nhất' },
  { value: 'status:asc', label: 'Trạng thái' },
];

const HEADS = {
  wide: ['Họ tên', 'Vai trò', 'Lớp', 'Trạng thái'],
  middle: ['Họ tên · vai trò', 'Trạng thái'],
  narrow: [],
};

export const methods = {
  reloadStaff(this: Portal): Promise<void> {
    this.setState({ staffPage: 1 });
    return staffList(this).reload();
  },

  /** From another page. */
  openStaffMember(this: Portal, uid: User['uid']): void {
    if (staffList(this).filtered) staffList(this).clearFilters();
    this.goPage('adminStaff')();
    pick(this, uid);
  },
};

/** Every page needs the staff: the teacher pickers offer whom this list has entered in the name book. */
export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.reloadStaff();
}

const loadedUids = (page: Portal) => staffList(page).rows.map(({ uid }) => uid);

export function updated(page: Portal): void {
  const list = staffList(page);
  if (list.answer) list.want();
  const filters = JSON.stringify(list.filters);
  if (filters !== page._staffFilters) page.setState({ staffPage: 1 });
  page._staffFilters = filters;
  page.ensureStaffClasses(loadedUids(page));
  wantSizes(page, pickedStaff(page)?.classes);
}

/** A question or an outcome is about one person, and must not stand under the next one's name. */
function pick(page: Portal, uid: User['uid']): void {
  if (uid !== page.state.staffPick) page.setState({ staffPick: uid, staffConfirm: '', staffOpNotice: null });
  page.focusRecordPanel();
}

function rowView(page: Portal, row: StaffRow) {
  const layout = layoutOf(page);
  const role = staffRoleLabel(row.role);
  const classes = (unit: string, none: string, more = '') => {
    if (!hasClassesRead(page, row.uid)) return 'đang tải lớp…';
    return (row.classCount ? `${row.classCount} ${unit}` : none) + more;
  };
  const lines = {
    wide: row.email || 'chưa có email trong hồ sơ',
    middle: joined(role, classes('lớp', 'chưa phụ trách lớp')),
    narrow: joined(
      role,
      row.email || row.uid.slice(0, 6),
      classes('lớp phụ trách', 'chưa phụ trách lớp nào'),
      row.activeLabel,
    ),
  };
  const upcoming = row.upcomingCount ? ` +${row.upcomingCount} sắp nhận` : '';
  return {
    key: row.uid,
    name: row.name,
    line: lines[layout],
    cells: layout === 'wide' ? [role, classes('lớp', '—', upcoming)] : [],
    state: layout === 'narrow' ? '' : row.activeLabel,
    tone: toneOf(row.activeState),
    isCurrent: row.uid === page.state.staffPick,
    pick: () => pick(page, row.uid),
  };
}

function countLine(page: Portal, shown: number, loaded: number): string {
  const { answer, filters, error } = staffList(page);
  if (!answer) return error || LOADING;
  const byFilter = filters.role || filters.active ? ' theo bộ lọc' : '';
  return joined(
    `Đang hiện ${shown}`,
    `đã tải ${loaded}${filters.q.trim() ? ' khớp tìm kiếm' : ''}`,
    answer.total !== null && `tổng ${answer.total} người có tài khoản${byFilter}`,
  );
}

export function bindings(page: Portal) {
  const { staffSort, staffPage, staffPer, staffPick, staffOpNotice, staffClsErr, modal } = page.state;
  const list = staffList(page);
  const { role, active, q } = list.filters;
  const loaded = staffRows(page);
  const matching = sorted(globalThis.OEPeople?.filterStaff(loaded, { role, active }) ?? [], staffSort);
  const pager = pagerOf(matching, staffPage, staffPer, (no, per) =>
    page.setState({ staffPage: no, staffPer: per }),
  );
  const member = loaded.find(({ uid }) => uid === staffPick);
  return {
    staffDirectory: {
      list,
      pager,
      count: countLine(page, Math.min(matching.length, pager.size), loaded.length),
      summary: filterSummary(role && staffRoleLabel(role).toLowerCase(), active, staffSort),
      isSearching: q.trim() !== '',
      isFiltered: list.filtered,
      clear: list.clearFilters,
      sorts: SORTS,
      sort: field(staffSort, (sort) => page.setState({ staffSort: sort, staffPage: 1 })),
      heads: HEADS[layoutOf(page)],
      rows: pager.items.map((row) => rowView(page, row)),
      isEmpty: list.answer !== null && !list.busy && !list.error && matching.length === 0,
      moreLabel: list.busy ? 'Đang tải…' : 'Tải thêm nhân sự từ máy chủ',
      classError: staffClsErr,
      retryClasses: () => page.refreshStaffScope(loadedUids(page)),
      member: member ? memberView(page, member) : null,
      notice: modal === 'staff' ? null : staffOpNotice,
      add: () => page.openAddStaff(),
      grant: () => page.openRoleGrant('gv'),
    },
  };
}
