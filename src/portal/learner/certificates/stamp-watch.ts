/**
 * Keeps a learner's or parent's certificates in step with the centre. The page listens to one small counter of the
 * learner, and reads the certificates again only when that has moved.
 */
import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { CertificateRow } from '../../../provider/contract';
import type { User } from '../../../records';
import { isLocalHost } from '../../frame/identity/gate';
import { unsubscribe } from '../../frame/rights/rights-watch';
import { begin, load } from '../../kit/load';
import type { Portal } from '../../portal';

type Step = 'wait' | 'hold' | 'arm' | 'deny';
type TraceRow = Readonly<{ step: Step; child: string; selected: string; role: string }>;

declare global {
  /** On a developer's machine, to see why a page hears nothing of a certificate. */
  var __quiloCertWatch: readonly TraceRow[] | undefined;
}

interface Watch {
  /** Who watches whom, with which rights. */
  readonly key: string;
  readonly learner: User['uid'];
  stop?: (() => void) | undefined;
}

interface Fields {
  _certWatch: Watch | null;
  _certTrace: readonly TraceRow[];
  _certLearnReq: number;
}

export const fields: Fields = { _certWatch: null, _certTrace: [], _certLearnReq: 0 };

export const methods = {
  /** Runs after every render. A watch that was refused keeps its key, and so is not tried again. */
  startCertWatch(this: Portal): void {
    const user = this.signedUser();
    if (user?.role !== 'hv' && user?.role !== 'ph') {
      stopWatch(this);
      return;
    }
    const shown = user.role === 'hv' ? user.uid : this.state.phChild;
    // The store lets a parent read the stamp only of the child that their own record names.
    const learner = user.role === 'hv' || user.selectedStudentUid === shown ? shown : '';
    const key = [user.uid, shown, learner ? 1 : 0, this._rightsWatchKey].join(':');
    const last = this._certWatch;
    if (key === last?.key) return;
    stopWatch(this);
    if (last && last.learner !== learner) this.certCloseView();
    const watch: Watch = { key, learner };
    this._certWatch = watch;
    if (!learner) this.certWatchTrace('wait');
    else if (globalThis.OEAuth?.data.watchCertStamp) arm(this, watch);
    else this.certWatchTrace('hold');
  },

  async certRefreshLearner(this: Portal, key: string): Promise<void> {
    const isLatest = begin(this, '_certLearnReq');
    const still = () => isLatest() && this._certWatch?.key === key;
    await load(still, (data) => data.listCertificates({}), {
      done: (fbCertificates) => {
        const notice = noticeOfChange(this, fbCertificates);
        if (notice) this.certCloseView(notice);
        this.setState({ fbCertificates });
      },
    });
  },

  certWatchTrace(this: Portal, step: Step): void {
    const user = this.signedUser();
    const row = {
      step,
      child: this.state.phChild,
      selected: text(user?.selectedStudentUid),
      role: text(user?.role),
    };
    this._certTrace = [...this._certTrace, row].slice(-12);
    if (isLocalHost()) globalThis.__quiloCertWatch = this._certTrace;
  },
};

function arm(page: Portal, watch: Watch): void {
  let seen: number | undefined;
  let isDenied = false;
  const isCurrent = () => page._certWatch === watch && !isDenied;
  page.certWatchTrace('arm');
  watch.stop = globalThis.OEAuth?.data.watchCertStamp(
    watch.learner,
    (stamp) => {
      if (isCurrent() && seen !== undefined && stamp !== seen) page.certRefreshLearner(watch.key);
      seen = stamp;
    },
    (error) => {
      if (!isCurrent() || !isRefusal(error)) return;
      isDenied = true;
      silence(watch);
      page.certWatchTrace('deny');
      page.certCloseView('Chứng nhận không còn mở được với quyền hiện tại — đã đóng.');
    },
  );
}

function isRefusal(error: unknown): boolean {
  const { code, message } = fieldsOf(error);
  return /permission-denied|insufficient permissions|unauthenticated/i.test(`${text(code)} ${text(message)}`);
}

/** Why the certificate in the viewer can't stay; empty when it can. */
function noticeOfChange({ state: { certView } }: Portal, rows: readonly CertificateRow[]): string {
  if (!certView) return '';
  const now = rows.find((row) => row.id === certView.id && globalThis.OECertOps?.learnerVisible(row));
  const named = `Chứng nhận “${certView.title}”`;
  if (!now) return `${named} không còn hiển thị (trung tâm đã thu hồi) — đã đóng.`;
  const isReplaced = (now.fileVersion ?? 0) !== certView.fileVersion;
  return isReplaced ? `${named} vừa được thay tệp — mở lại để xem bản mới.` : '';
}

function silence(watch: Watch): void {
  unsubscribe(watch.stop ?? null);
  watch.stop = undefined;
}

function stopWatch(page: Portal): undefined {
  if (page._certWatch) silence(page._certWatch);
  page._certWatch = null;
}

export function updated(page: Portal): void {
  page.startCertWatch();
}

export const actorChanged = stopWatch;
export const mounted = (page: Portal) => () => stopWatch(page);

export function loadsOutdated(page: Portal): void {
  page._certLearnReq += 1;
}
