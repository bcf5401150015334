import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import type { Fact } from '../../../rules/website/content/facts';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Pages, Patch, Portal, PortalState } from '../../portal';

interface State {
  /** The stored facts and contact values; null until the records have loaded. */
  readonly siteStored: {
    readonly facts: Readonly<Record<string, Fact>>;
    readonly contact: Readonly<Record<string, string>>;
  } | null;
  /** A save or an upload runs. */
  readonly siteAdminBusy: boolean;
  /** One line for the page and for its dialog. */
  readonly siteNotice: Notice | null;
}

export const state: State = { siteStored: null, siteAdminBusy: false, siteNotice: null };

export const pages: Pages = ['adminContent'];

/** What a save sends. The provider names the record after type and key, and replaces it. */
export interface SiteInput extends Pick<SiteContent, 'type' | 'key' | 'status' | 'data' | 'order'> {
  /** The key is one of the built-in website's. */
  readonly builtin?: boolean;
}

/** `in dialog` closes the dialog once all is stored. */
type Place = 'in dialog' | 'on page';

/** The website's records of any status. */
const records = keyedLoad({
  ask: (data) => data.adminSiteContent(),
  failure: (error) =>
    `Chưa đọc được nội dung website: ${reasonOf(error, 'lỗi không rõ').replace(/\.$/, '')}. Bấm “Tải lại”.`,
  done: (page, rows) => page.setState(loaded(rows)),
  // An empty list and not the built-in texts: saved, those would replace records that nobody has read.
  failed: (page) => page.setState({ siteAdminDocs: [], siteStored: null }),
});

export const methods = {
  loadSiteAdmin(this: Portal): Promise<void> {
    return records(this).reload();
  },

  siteSays(this: Portal, text: string, tone: Notice['tone']): void {
    this.setState({ siteNotice: notice(text, tone) });
  },

  /** Answers whether the record is stored, once the list shows it. The public pages then show it as well. */
  writeSite(this: Portal, input: SiteInput, done: string, place: Place = 'on page'): Promise<boolean> {
    return save(this, {
      busy: 'siteAdminBusy',
      content: input,
      ask: async (data, record) => {
        this.siteSays('Đang lưu…', 'info');
        await data.saveSiteContent({ ...record });
        // Also for a visitor who has the page by now.
        this.loadSiteContent();
      },
      done: () => {
        // The notice comes after the closing, which takes away that of an earlier refusal.
        if (place === 'in dialog') this.closeModal('done');
        this.siteSays(done, 'ok');
        return this.loadSiteAdmin();
      },
      failed: (error) =>
        this.siteSays(
          `Chưa lưu được: ${reasonOf(error, 'lỗi không rõ')} Nội dung trên website chưa đổi.`,
          'danger',
        ),
    });
  },
};

function loaded(rows: readonly Row<SiteContent>[]): Pick<PortalState, 'siteAdminDocs' | 'siteStored'> {
  const dataOf = (key: string) => rows.find((row) => row.type === 'facts' && row.key === key)?.data;
  const rules = globalThis.OESiteContent;
  return {
    siteAdminDocs: rows.filter((row) => row.type !== 'facts'),
    siteStored: {
      facts: rules?.factsFor(dataOf('public')) ?? {},
      contact: rules?.contactFor(dataOf('contact')) ?? {},
    },
  };
}

export const updated = (page: Portal): void => records(page).want('all');

/** The list stands in the website's state, for the preview, and that outlasts a user. */
export const actorChanged = (): Patch => ({ siteAdminDocs: null });

export const sharesBindings = true;

/** Only one of page and dialog shows the notice, as the dialog lies over the page. */
export function bindings(page: Portal) {
  const { siteNotice, siteAdminBusy, modal } = page.state;
  return {
    siteNoticeOnPage: modal === 'site' ? null : siteNotice,
    siteNoticeInDialog: modal === 'site' ? siteNotice : null,
    siteAdminBusy,
    siteAdminErr: records(page).error,
    onSiteReload: () => page.setState({ siteAdminDocs: null }, records(page).reload),
  };
}
