import type { UserFilters, UserRow } from '../../../provider/contract';
import type { StaffRow } from '../../../rules/people/directory/staff';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { countOrNone } from '../directory/table';

/** Learners and parents live in the same collection and must not take up the rows of a page. */
function staffLocOpts(role: string, state: string): UserFilters {
  return {
    ...(role ? { role } : { roles: ['admin', 'gv'] }),
    // No server can be asked for a missing field: the page picks those accounts out itself.
    ...((state === 'active' || state === 'inactive') && { active: state === 'active' }),
  };
}

export const staffList = pagedList({
  filters: { q: '', role: '', active: '' },
  async ask(data, { q, role, active }, cursor) {
    const filters = staffLocOpts(role, active);
    const asked = { ...filters, limit: 25, cursor };
    const [found, total] = await Promise.all([
      q ? data.searchUsersPage({ ...asked, q }) : data.listUsersPage(asked),
      countOrNone(data.countUsers(filters)),
    ]);
    return { ...found, total };
  },
  failure: (_, isFurther) =>
    isFurther ? 'Không tải thêm được nhân sự.' : 'Không tải được danh sách nhân sự.',
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  keyOf: ({ uid }) => uid,
  delayMs: 280,
});

export const cachedClasses = (page: Portal) => Object.values(page.state.classById);

export function staffRows(page: Portal): StaffRow[] {
  return globalThis.OEPeople?.staffRows(staffList(page).rows, cachedClasses(page)) ?? [];
}

export const listedAccount = (page: Portal, wanted: string): UserRow | undefined =>
  staffList(page).rows.find(({ uid }) => uid === wanted);

/** The person in the panel; nobody while they are not among the loaded rows. */
export function pickedStaff(page: Portal): StaffRow | undefined {
  const account = listedAccount(page, page.state.staffPick);
  return account && globalThis.OEPeople?.staffRows([account], cachedClasses(page))[0];
}

export const hasClassesRead = (page: Portal, uid: string): boolean => page.state.staffClsDone[uid] === true;

export const staffRoleLabel = (role: unknown): string => (role === 'admin' ? 'Quản trị' : 'Giáo viên');
