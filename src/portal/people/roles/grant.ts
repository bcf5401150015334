/** Gives a role to somebody who can sign in and has none yet. */
import { collapsed } from '../../../common/text';
import type { AssignRoleInput } from '../../../provider/contract';
import { opens } from '../../frame/dialog/kinds';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { field } from '../directory/table';

type Grant = Pick<AssignRoleInput, 'email' | 'name' | 'role'>;

interface State {
  readonly ar: Grant;
  readonly arBusy: boolean;
  readonly arNotice: Notice | null;
}

export const state: State = { ar: { email: '', name: '', role: 'hv' }, arBusy: false, arNotice: null };
export const shows = opens('assign');

export const dialogs: Dialogs<'assign'> = {
  assign: {
    title: 'Cấp vai trò tài khoản mới',
    lead: 'Tài khoản đăng nhập đã có sẵn — chỉ gán vai trò học viên, phụ huynh hoặc giáo viên.',
    size: 's',
    kicker: 'Phân quyền',
    tone: 'warn',
  },
};

const GRANTED = ['hv', 'ph', 'gv'] as const;

export const methods = {
  openRoleGrant(this: Portal, role: 'hv' | 'gv'): void {
    this.setState({ ar: { email: '', name: '', role }, arNotice: null });
    this.openModal('assign', undefined, `oe-open-assign-${role}`);
  },

  grantRole(this: Portal): void {
    const { ar: typed } = this.state;
    const grant = { email: typed.email.trim(), name: collapsed(typed.name), role: typed.role };
    save(this, {
      busy: 'arBusy',
      prefix: 'ar',
      inBackground: true,
      content: grant,
      changes: async (data, { email, role }, isWritten) => {
        if (!isWritten) return [];
        const { rows } = await data.searchUsersPage({ q: email, limit: 1 });
        return rows.flatMap((account) =>
          account.role === role ? [] : [{ label: 'Vai trò', stored: this.roleLabelOf(account.role) }],
        );
      },
      ask: (data, content, { opId }) => {
        this.setState({ arNotice: null });
        return data.adminAssignRole({ ...content, opId });
      },
      done: () => {
        tell(
          this,
          notice(
            `Đã cấp vai trò ${this.roleLabelOf(grant.role)} cho ${grant.email}. Người đó đăng nhập lại là vào đúng cổng.`,
          ),
        );
        // What was typed meanwhile is for the next person.
        if (this.state.modal === 'assign' && this.state.ar === typed) {
          this.setState({ ar: { ...typed, email: '', name: '' } });
          this.markClean();
        }
      },
      failed: (error) => tell(this, notice(reasonOf(error, 'Chưa cấp được vai trò.'), 'danger')),
      reread: () => Promise.all([this.reloadStaff(), this.reloadPeople()]),
    });
  },
};

/** The dialog may have been closed while the server was at work. */
function tell(page: Portal, outcome: Notice): void {
  const { modal, page: now } = page.state;
  if (modal === 'assign') page.setState({ arNotice: outcome });
  else page.setState(now === 'adminStaff' ? { staffOpNotice: outcome } : { peopleOpNotice: outcome });
}

export function bindings(page: Portal) {
  const { ar, arBusy: busy, arNotice } = page.state;
  const change = (patch: Partial<Grant>) =>
    page.setState({ ar: { ...ar, ...patch }, ...(arNotice?.tone === 'danger' && { arNotice: null }) });
  return {
    roleGrant: {
      email: field(ar.email, (email) => change({ email })),
      name: field(ar.name, (name) => change({ name })),
      role: field(ar.role, (chosen) => change({ role: GRANTED.find((role) => role === chosen) ?? 'hv' })),
      notice: arNotice,
      busy,
      label: busy ? 'Đang cấp…' : 'Cấp vai trò',
      save: () => page.grantRole(),
    },
  };
}
