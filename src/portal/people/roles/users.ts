/** Every account with its role. */
import { isUnsure } from '../../../common/outcome';
import type { UserRow } from '../../../provider/contract';
import type { Role } from '../../../records';
import { whileSignedIn } from '../../kit/asking';
import { openBeforeChoosing } from '../../kit/form';
import { load, reasonOf, tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { pagedList } from '../../kit/paged-list';
import { save } from '../../kit/save';
import { ROLES } from '../../kit/tables/roles';
import { ADMIN_USERS } from '../../kit/tables/staff-samples';
import type { Pages, Portal } from '../../portal';
import { accountNews } from '../account-news';
import { countOrNone, field, joined, LOADING, pagerOf, readFailure } from '../directory/table';

interface State {
  readonly rolePage: number;
  readonly rolePer: string;
  readonly roleBusy: boolean;
  /** Shown in its select only while it is being saved, so a refused choice goes back by itself. */
  readonly roleAsked: Readonly<{ uid: string; role: Role }> | null;
  readonly roleNotice: Notice | null;
}

export const state: State = {
  rolePage: 1,
  rolePer: '25',
  roleBusy: false,
  roleAsked: null,
  roleNotice: null,
};
export const pages: Pages = ['adminRoles'];

const REFUSED = 'Máy chủ từ chối đổi vai trò. Chỉ admin có quyền này.';

const list = pagedList({
  filters: { q: '' },
  async ask(data, { q }, cursor) {
    const [found, total] = await Promise.all([
      q ? data.searchUsersPage({ q, limit: 25, cursor }) : data.listUsersPage({ limit: 25, cursor }),
      countOrNone(data.countUsers({})),
    ]);
    return { ...found, total };
  },
  failure: readFailure,
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  keyOf: ({ uid }) => uid,
  delayMs: 280,
});

export const methods = {
  taiVaiTro(this: Portal): Promise<void> {
    return list(this).reload();
  },

  changeRole(this: Portal, account: UserRow, role: Role): void {
    const refuse = (said: string) => this.setState({ roleNotice: notice(said, 'danger') });
    const { uid, name, email } = account;
    const reason = objection(this, account, role);
    if (reason) {
      refuse(reason);
      return;
    }
    save(this, {
      busy: 'roleBusy',
      content: { uid, role },
      changes: (data, roleAsked) => {
        this.setState({ roleAsked, roleNotice: null });
        return accountNews(this, data, account, { role }, list(this));
      },
      ask: (data) => data.setRole(uid, role),
      done: () => {
        list(this).patchRows((row) => (row.uid === uid ? { ...row, role } : row));
        const roleNotice = notice(`Đã đổi vai trò của ${name || email} thành ${this.roleLabelOf(role)}.`);
        this.ghiNhoNguoiDung([{ ...account, role }], { roleNotice });
        this.loadPortalData(this.liveAuth());
      },
      failed: (error) => {
        refuse(tellsAll(error) ? reasonOf(error, '') : REFUSED);
        if (isUnsure(error)) showStored(this, uid);
      },
    });
  },
};

/** How one account stands by now. The others are not read again, and the list keeps its place. */
function showStored(page: Portal, uid: UserRow['uid']): void {
  load(whileSignedIn(page), (data) => data.userOf(uid), {
    done: (stored) => list(page).patchRows((row) => (row.uid === stored?.uid ? { ...row, ...stored } : row)),
  });
}

/** What the cloud refuses is not tried on the demo either, and the administrator learns why. */
function objection(page: Portal, account: UserRow, role: Role): string {
  if (!page.isAdminNow()) return 'Chỉ quản trị đã đăng nhập mới đổi được vai trò.';
  const asked = { uid: account.uid, patch: { role }, users: [account], actorUid: page.signedUser()?.uid };
  const [reason] = globalThis.OEStaffOps?.inspect(asked).reasons ?? [];
  return reason ? REFUSED : '';
}

export function updated(page: Portal): void {
  if (page.isAdminNow()) list(page).want();
}

function rowView(page: Portal, account: UserRow) {
  const { roleBusy, roleAsked } = page.state;
  const name = account.name || account.email || '';
  const scope = account.role === 'admin' ? 'Toàn hệ thống' : account.classes?.join(', ') || 'Chưa gán lớp';
  const shown = roleBusy && roleAsked?.uid === account.uid ? roleAsked.role : account.role;
  return {
    name,
    initials: page.initialsOf(name),
    line: joined(page.roleLabelOf(account.role), scope),
    state: account.active === false ? 'Tạm khóa' : 'Đang hoạt động',
    aside: account.email ?? '',
    role: field(shown || 'hv', (chosen) => {
      const role = ROLES.find(({ key }) => key === chosen)?.key;
      if (role) page.changeRole(account, role);
    }),
  };
}

/** For the local preview that opens the page without an account. */
function sampleRows() {
  return ADMIN_USERS.map(({ name, initials, role, scope, state: said, last }) => ({
    name,
    initials,
    line: joined(role, scope),
    state: said,
    aside: last,
    role: field(ROLES.find((known) => known.name === role)?.key ?? 'hv', () => {}),
  }));
}

function countLine(page: Portal): string {
  const { answer, rows, filtered, error } = list(page);
  if (!answer) return error ? '' : LOADING;
  const total = answer.total !== null && `tổng ${answer.total} tài khoản`;
  return joined(`Đang hiện ${rows.length}`, total) + (filtered ? ' khớp tìm kiếm' : '');
}

export function bindings(page: Portal) {
  const { rolePage, rolePer, roleNotice } = page.state;
  const shown = list(page);
  const pager = pagerOf(shown.rows, rolePage, rolePer, (no, per) =>
    page.setState({ rolePage: no, rolePer: per }),
  );
  const isSample = !page.isAdminNow();
  const rows = isSample ? sampleRows() : pager.items.map((account) => rowView(page, account));
  const kept = shown.rows.length > 0 ? ' Danh sách đang hiện là lần tải trước.' : '';
  return {
    roleUsers: {
      list: shown,
      pager,
      isSample,
      roles: ROLES,
      onRoleKey: openBeforeChoosing,
      rows: rows.map((row) => ({ ...row, tone: row.state === 'Đang hoạt động' ? 'plain' : 'warn' })),
      q: field(shown.filters.q, (q) => {
        page.setState({ rolePage: 1 });
        shown.type({ q });
      }),
      count: isSample ? '' : countLine(page),
      error: shown.error && `Chưa tải được danh sách người dùng: ${shown.error}${kept}`,
      none: shown.filtered
        ? 'Không có tài khoản khớp. Tìm theo đầu họ tên (đúng dấu), email đầy đủ hoặc mã tài khoản.'
        : 'Chưa có tài khoản nào.',
      moreLabel: shown.busy ? 'Đang tải…' : 'Tải thêm người dùng từ máy chủ',
      notice: roleNotice,
    },
  };
}
