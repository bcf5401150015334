/** The address `#lop/WAY-01/students`, which survives a reload and can be passed on. It is watched on every page. */
import { notice } from '../../kit/notice';
import type { Portal } from '../../portal';

export const fields = { _cwLinkRead: false, _cwLinkWritten: false };

const LINK = /^#lop\/([^/]+)(?:\/([a-z]*))?$/;

function setHash(hash: string): void {
  if (location.hash !== hash)
    history.replaceState(history.state, '', location.pathname + location.search + hash);
}

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return '';
  }
}

export const methods = {
  cwClearHash(this: Portal): void {
    this._cwLinkWritten = false;
    if (location.hash.startsWith('#lop/')) setHash('');
  },

  /** The workspace can't be shown: the class list says why. */
  cwRefuse(this: Portal, reason: string): void {
    this.cwClearHash();
    this.setState({ page: 'adminClasses', classNotice: notice(reason, 'danger') });
  },

  cwFromHash(this: Portal): void {
    const [, segment, tab] = LINK.exec(location.hash) ?? [];
    if (!segment) return;
    const code = globalThis.OEClassOps?.normalizeClassCode(decoded(segment));
    if (code) this.openClassWorkspace(code, tab);
    else this.cwRefuse('Liên kết hồ sơ lớp không hợp lệ.');
  },
};

export function updated(page: Portal): void {
  const { page: now, cw } = page.state;
  if (!page._cwLinkRead && page.state.auth.user?.role === 'admin') {
    page._cwLinkRead = true;
    page.cwFromHash();
  } else if (now === 'adminClass' && cw.classId) {
    page._cwLinkWritten = true;
    setHash(`#lop/${encodeURIComponent(cw.classId)}/${cw.tab}`);
  } else if (page._cwLinkWritten) page.cwClearHash();
}

/** The next user must not find the last one's class in the address. */
export function actorChanged(page: Portal): undefined {
  if (page._cwLinkWritten) page.cwClearHash();
}
