/** Finds an account by its e-mail address and makes it a teacher's. No page creates accounts. */
import { isStaffRole } from '../../../common/centre/staff-role';
import { text } from '../../../common/text';
import type { UserRow } from '../../../provider/contract';
import { opens } from '../../frame/dialog/kinds';
import { causeOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import type { Dialogs, Portal } from '../../portal';
import { field } from '../directory/table';
import { staffRoleLabel } from './list';

export const state = {
  staffAddEmail: '',
  /** The account of which the administrator has been told that it still learns or has family links. */
  staffConfirmLeave: '',
};

export const shows = opens('staff');

export const dialogs: Dialogs<'staff'> = {
  staff: {
    title: 'Thêm nhân sự',
    lead: 'Nhập email để xem người đó đã có tài khoản chưa.',
    size: 's',
    kicker: 'Nhân sự',
    // Good news stays on the page; a refusal was about the account in the dialog.
    closed: ({ state: now }) => (now.staffOpNotice?.tone === 'danger' ? { staffOpNotice: null } : undefined),
  },
};

const address = (typed: unknown) => text(typed).trim().toLowerCase();
const nobody: readonly UserRow[] = [];

/** The name book holds only whom some list has shown, so "no such account" is for the server to say. */
const lookUp = pagedList({
  filters: { q: '' },
  ask: async (data, { q }) => (q.includes('@') ? data.searchUsersPage({ q, limit: 25 }) : { rows: nobody }),
  failure: (error) => `Không tìm được tài khoản: ${causeOf(error)}`,
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  delayMs: 280,
});

export const methods = {
  openAddStaff(this: Portal): void {
    this.setState({ staffOpNotice: null });
    lookUp(this).filter({ q: address(this.state.staffAddEmail) });
    this.openModal('staff', undefined, 'oe-open-staff');
  },
};

function typed(page: Portal, staffAddEmail: string): void {
  page.setState({ staffAddEmail, staffOpNotice: null });
  lookUp(page).type({ q: address(staffAddEmail) });
}

function accountView(page: Portal, { uid, role, name, email }: UserRow) {
  const called = name || email || '';
  const isStaff = isStaffRole(role);
  return {
    name: called,
    isStaff,
    tone: isStaff ? 'ok' : '',
    says: isStaff
      ? `Đã có trong danh bạ nhân sự với vai trò ${staffRoleLabel(role)}.`
      : `Tài khoản này đang là ${page.roleLabelOf(role) || 'chưa có vai trò'}. Chuyển sang Giáo viên sẽ cho phép xem lớp và ghi nhật ký buổi học; các quyền của vai trò cũ mất đi.`,
    label:
      page.state.staffConfirmLeave === uid
        ? 'Xác nhận đổi vai trò, không rút ghi danh'
        : 'Chuyển sang Giáo viên',
    promote: () => page.staffWrite(uid, { role: 'gv' }, `Đã chuyển ${called} sang vai trò Giáo viên.`),
  };
}

export function bindings(page: Portal) {
  const { staffAddEmail, staffOpBusy, staffOpNotice } = page.state;
  const wanted = address(staffAddEmail);
  const account = wanted && page.dsNguoiDung().find(({ email }) => address(email) === wanted);
  const { busy, error, retry } = lookUp(page);
  const isUnknown = wanted !== '' && !account;
  return {
    staffAdd: {
      email: field(staffAddEmail, (value) => typed(page, value)),
      account: account ? accountView(page, account) : null,
      isLooking: isUnknown && busy,
      isNobody: isUnknown && !busy && !error,
      lookUpError: isUnknown ? error : '',
      retry,
      busy: staffOpBusy,
      notice: staffOpNotice,
    },
  };
}
