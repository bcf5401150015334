import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import type { Fact } from '../../../rules/website/content/facts';
import { begin, load, reasonOf } from '../../kit/load';
import type { Pages, Portal, PortalState } from '../../portal';

interface State {
  /** The stored facts and contact values; null until the records have loaded. */
  readonly siteStored: {
    readonly facts: Readonly<Record<string, Fact>>;
    readonly contact: Readonly<Record<string, string>>;
  } | null;
  readonly siteAdminErr: string;
  /** A save or an upload runs. */
  readonly siteAdminBusy: boolean;
  /** One line for the page and for its dialog. */
  readonly siteNotice: string;
  readonly siteNoticeError: boolean;
}

const unloaded = { siteStored: null, siteAdminErr: '', siteAdminBusy: false };
export const state: State = { ...unloaded, siteNotice: '', siteNoticeError: false };

export const fields = { _siteAdminReq: 0, _siteAdminInflight: false };

export const pages: Pages = ['adminContent'];

/** What a save sends. The provider names the record after type and key, and replaces it. */
export interface SiteInput extends Pick<SiteContent, 'type' | 'key' | 'status' | 'data' | 'order'> {
  /** The key is one of the built-in website's. */
  readonly builtin?: boolean;
}

/** `in dialog` closes the dialog once all is stored. */
type Place = 'in dialog' | 'on page';

export const methods = {
  /** Reads the website's records of any status. A newer load makes the running one late. */
  async loadSiteAdmin(this: Portal): Promise<void> {
    if (!globalThis.OEAuth?.data.adminSiteContent || !this.isAdminNow()) return;
    this._siteAdminInflight = true;
    const end = (patch: Partial<PortalState>) => {
      this._siteAdminInflight = false;
      this.setState(patch);
    };
    await load(begin(this, '_siteAdminReq'), (data) => data.adminSiteContent(), {
      done: (rows) => end({ ...loaded(rows), siteAdminErr: '' }),
      // An empty list and not the built-in texts: saved, those would replace records that nobody has read.
      failed: (error) =>
        end({
          siteAdminDocs: [],
          siteStored: null,
          siteAdminErr: `Chưa đọc được nội dung website: ${reasonOf(error, 'lỗi không rõ').replace(/\.$/, '')}. Bấm “Tải lại”.`,
        }),
    });
  },

  siteSays(this: Portal, siteNotice: string, siteNoticeError = false): void {
    this.setState({ siteNotice, siteNoticeError });
  },

  /** Answers whether the record is stored, once the list shows it. The public pages then show it as well. */
  async writeSite(this: Portal, input: SiteInput, done: string, place: Place = 'on page'): Promise<boolean> {
    const data = globalThis.OEAuth?.data;
    if (!data?.saveSiteContent) return false;
    const actor = this._actorReq;
    this.setState({ siteAdminBusy: true, siteNotice: 'Đang lưu…', siteNoticeError: false });
    try {
      await data.saveSiteContent({ ...input });
    } catch (error) {
      if (actor !== this._actorReq) return false;
      const reason = reasonOf(error, 'lỗi không rõ');
      this.setState({ siteAdminBusy: false });
      this.siteSays(`Chưa lưu được: ${reason} Nội dung trên website chưa đổi.`, true);
      return false;
    }
    this.loadSiteContent();
    if (actor !== this._actorReq) return true;
    // The notice comes after the closing, which takes away that of an earlier refusal.
    if (place === 'in dialog') this.closeModal('done');
    this.setState({ siteAdminBusy: false, siteNotice: done, siteNoticeError: false });
    await this.loadSiteAdmin();
    return true;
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

export function updated(page: Portal): void {
  if (!page.state.siteAdminDocs && !page._siteAdminInflight) page.loadSiteAdmin();
}

export const busy = (page: Portal): boolean => page.state.siteAdminBusy;

export function actorChanged(page: Portal): Partial<PortalState> {
  page._siteAdminInflight = false;
  return { ...unloaded, siteAdminDocs: null, siteNotice: '', siteNoticeError: false };
}

export const sharesBindings = true;

/** Only one of page and dialog shows the notice, as the dialog lies over the page. */
export function bindings(page: Portal) {
  const { siteNotice, siteNoticeError, siteAdminErr, modal } = page.state;
  const tone = siteNotice.endsWith('…') ? 'info' : 'ok';
  return {
    siteNotice,
    siteNoticeOnPage: siteNotice !== '' && modal !== 'site',
    siteNoticeInDialog: siteNotice !== '' && modal === 'site',
    siteNoticeRole: siteNoticeError ? 'alert' : 'status',
    siteNoticeTone: siteNoticeError ? 'danger' : tone,
    siteAdminErr,
    siteAdminErrOn: siteAdminErr !== '',
    onSiteReload: () => page.setState({ siteAdminDocs: null, siteAdminErr: '' }),
  };
}

type Members = typeof fields & typeof methods;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
