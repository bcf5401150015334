/** The page of the store. Its two cards are `programs.ts` and `list.ts`. */
import { type Notice, notice } from '../../kit/notice';
import type { Pages, Portal } from '../../portal';

interface State {
  /** How the last save or row action went. Lists and opened files write into the same line, without a tone. */
  readonly matOutcome: Notice | null;
}

export const state: State = { matOutcome: null };

export const pages: Pages = ['adminMaterials'];

export const methods = {
  /** An empty text clears the line. */
  tellStore(this: Portal, matNotice: string, tone: Notice['tone'] = 'ok'): void {
    this.setState({ matNotice, matOutcome: matNotice ? notice(matNotice, tone) : null });
  },

  storeNotice(this: Portal): Notice | null {
    const { matNotice, matOutcome, matListErr, matOpenHref, modal } = this.state;
    if (!matNotice || matNotice === matListErr) return null;
    if (matOutcome?.text === matNotice) return matOutcome;
    // Of an opened file it says where a form has it. On the list the file stands under its own row.
    return matOpenHref && !modal ? null : notice(matNotice, 'info');
  },
};

/** The line of an earlier visit, or of a form that was saved on another page, is no news. */
export function entered(page: Portal): void {
  page.tellStore('');
}

export function updated(page: Portal): void {
  if (!page.isAdminNow()) page.wantMaterials('');
}

export function bindings(page: Portal) {
  const isAdmin = page.myRole() === 'admin';
  return {
    store: {
      home: isAdmin ? 'Quản trị' : 'Cổng giáo viên',
      goHome: page.goPage(isAdmin ? 'adminHome' : 'gvHome'),
      catalog: page.catalogBanner(),
      counts: page.storeCountLine(),
      notice: page.state.modal === 'material' ? null : page.storeNotice(),
      programs: page.storePrograms(),
      list: page.storeList(),
    },
  };
}
