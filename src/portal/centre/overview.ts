/** The centre's counts. The home page shows them; the pages of classes, staff and people read theirs from here too. */

import type { SignedUser } from '../../provider/contract';
import type { OpsAggregate, Scope } from '../../rules/centre/overview';
import { begin, load } from '../kit/load';
import { readNow, unread } from '../kit/outdated';
import type { Portal } from '../portal';

interface State {
  readonly fbAdminOps: OpsAggregate | null;
  readonly adminOpsState: 'idle' | 'loading' | 'ok' | 'error';
  readonly adminOpsErr: string;
  /** When the last load succeeded. */
  readonly adminOpsAt: number;
}

export const state: State = { fbAdminOps: null, adminOpsState: 'idle', adminOpsErr: '', adminOpsAt: 0 };

export const fields = {
  _adminOpsReq: 0,
  _adminOpsInflight: '',
  _adminOpsErrScope: '',
  _isAdminOpsOutdated: unread,
};

const scopeOfPage = (page: Portal) => globalThis.OEAdminOpsView?.scopeOf(page.state.page) ?? '';

export const methods = {
  /**
   * Without `force`, only what is missing; a scope that has failed waits for the retry button. What is read quietly shows
   * only its answer.
   */
  async loadAdminOps(
    this: Portal,
    wanted: Scope | '' = '',
    force: boolean | 'quietly' = false,
  ): Promise<void> {
    const rules = globalThis.OEAdminOpsView;
    if (!rules || !globalThis.OEAuth?.data.adminOps || !this.isAdminNow()) return;
    const scope = wanted || scopeOfPage(this) || 'classes';
    const { _adminOpsInflight: inFlight, _adminOpsErrScope: inError } = this;
    const status = inFlight ? 'loading' : this.state.adminOpsState;
    if (!force && !rules.shouldAutoLoad(this.state.fbAdminOps, scope, status, inFlight, inError)) return;
    this._adminOpsInflight = scope;
    this._isAdminOpsOutdated = readNow(this);
    if (force !== 'quietly') this.setState({ adminOpsState: 'loading' });
    await load(begin(this, '_adminOpsReq'), (data) => data.adminOpsByScreen?.(scope) ?? data.adminOps(), {
      done: (counts) => {
        this._adminOpsInflight = this._adminOpsErrScope = '';
        this.setState(({ fbAdminOps }) => ({
          fbAdminOps: rules.merge(fbAdminOps, counts),
          adminOpsState: 'ok',
          adminOpsErr: '',
          adminOpsAt: Date.now(),
        }));
      },
      failed: (error) => {
        console.warn('Counts of the centre:', error);
        this._adminOpsInflight = '';
        this._adminOpsErrScope = scope;
        this.setState({ adminOpsState: 'error', adminOpsErr: rules.readErrorText(error) });
      },
    });
  },

  /** After a write: reads the counts in view again; the others are read when their page next shows. */
  async lamMoiTongHop(this: Portal): Promise<void> {
    const rules = globalThis.OEAdminOpsView;
    if (!rules) return;
    const scope = rules.refreshScope(this.state.fbAdminOps, scopeOfPage(this));
    this.setState(({ fbAdminOps }) => ({
      fbAdminOps: rules.invalidate(fbAdminOps, scope === 'home' ? 'classes' : 'home') ?? null,
    }));
    await this.loadAdminOps(scope, true);
  },
};

export function started(page: Portal, { role }: SignedUser): void {
  // At sign-in there is nothing to renew, and the first page asks for its own counts.
  const hasAsked = page.state.fbAdminOps !== null || page.state.adminOpsState === 'error';
  if (role === 'admin' && hasAsked) page.forceUpdate(() => page.lamMoiTongHop());
}

export const shows = (page: Portal): boolean => scopeOfPage(page) !== '';

export function updated(page: Portal): void {
  const isOutdated = !page._adminOpsInflight && page._isAdminOpsOutdated();
  page.loadAdminOps('', isOutdated && 'quietly');
}
