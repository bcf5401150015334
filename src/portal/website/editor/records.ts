import type { Change } from '../../../common/edits';
import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import type { Fact } from '../../../rules/website/content/facts';
import type { AdminRow } from '../../../rules/website/content/rows';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf, tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Pages, Patch, Portal } from '../../portal';

export interface Stored {
  readonly facts: Readonly<Record<string, Fact>>;
  readonly contact: Readonly<Record<string, string>>;
}

interface State {
  /** Null until the records have loaded. */
  readonly siteStored: Stored | null;
  /** A save or an upload runs. */
  readonly siteAdminBusy: boolean;
  /** One line for the page and for its dialog. */
  readonly siteNotice: Notice | null;
}

export const state: State = { siteStored: null, siteAdminBusy: false, siteNotice: null };

export const pages: Pages = ['adminContent'];

/** What a save sends. The provider names the record after type and key. */
export interface SiteInput extends Pick<SiteContent, 'type' | 'key' | 'status' | 'data' | 'order'> {
  /** The key is one of the built-in website's. */
  readonly builtin?: boolean;
}

export type ContentRow = AdminRow<Row<SiteContent>>;

interface SiteWrite {
  readonly input: SiteInput;
  /** What the records say by now otherwise than the page or its dialog. */
  readonly changes: (rows: readonly Row<SiteContent>[], isWritten: boolean) => readonly Change[];
  /** What to say of the record as it was stored. */
  readonly done: (stored: SiteInput) => string;
  /** Closes the dialog once all is stored. */
  readonly inDialog?: boolean;
}

/** The website's records of any status. */
const records = keyedLoad({
  ask: (data) => data.adminSiteContent(),
  failure: (error) =>
    `Chưa đọc được nội dung website: ${reasonOf(error, 'lỗi không rõ').replace(/\.$/, '')}. Bấm “Tải lại”.`,
  done: show,
  // An empty list and not the built-in texts: saved, those would replace records that nobody has read.
  failed: (page) =>
    page.setState(({ siteAdminDocs }) => (siteAdminDocs ? {} : { siteAdminDocs: [], siteStored: null })),
});

function show(page: Portal, rows: readonly Row<SiteContent>[]): void {
  page.setState({ siteAdminDocs: rows.filter((row) => row.type !== 'facts') });
  page.showSiteFacts(storedIn(rows));
}

export const methods = {
  loadSiteAdmin(this: Portal): Promise<void> {
    return records(this).reload();
  },

  siteSays(this: Portal, text: string, tone: Notice['tone']): void {
    this.setState({ siteNotice: notice(text, tone) });
  },

  async writeSite(this: Portal, { input, changes, done, inDialog = false }: SiteWrite): Promise<void> {
    await save(this, {
      busy: 'siteAdminBusy',
      content: input,
      changes: async (data, _, isWritten) => {
        const rows = await data.adminSiteContent();
        const told = changes(rows, isWritten);
        if (told.length > 0) show(this, rows);
        return told;
      },
      ask: async (data, record, { opId }) => {
        this.siteSays('Đang lưu…', 'info');
        // Also for a visitor who has the page by now, and when the answer is lost.
        await data.saveSiteContent({ ...record, opId }).finally(() => this.loadSiteContent());
        return record;
      },
      done: (stored) => {
        // The notice comes after the closing, which takes away that of an earlier refusal.
        if (inDialog) this.closeModal('done');
        // Its row shows it at once, for the next press is compared with that.
        const id = `${stored.type}__${stored.key}`;
        this.setState(({ siteAdminDocs }) => {
          const docs = new Map(siteAdminDocs?.map((row) => [row.id, row]));
          return { siteAdminDocs: [...docs.set(id, { ...stored, id }).values()] };
        });
        this.siteSays(done(stored), 'ok');
      },
      failed: (error) => {
        const reason = reasonOf(error, 'lỗi không rõ');
        const refusal = `Chưa lưu được: ${reason} Nội dung trên website chưa đổi.`;
        this.siteSays(tellsAll(error) ? reason : refusal, 'danger');
      },
      reread: () => this.loadSiteAdmin(),
    });
  },
};

/** The item as the records have it now. */
export function storedItem(
  page: Portal,
  { type, key }: Pick<SiteInput, 'type' | 'key'>,
  rows: readonly Row<SiteContent>[],
): ContentRow | undefined {
  const items = globalThis.OESiteContent?.adminRows(type, page.siteBase(), rows) ?? [];
  return items.find((row) => row.key === key);
}

export const unconfirmed: Fact = { verified: false, evidence: '' };

/** All facts and contact values, as the records have them. */
export function storedIn(rows: readonly Partial<SiteContent>[]): Stored {
  const dataOf = (key: string) => rows.find((row) => row.type === 'facts' && row.key === key)?.data;
  const { FACTS = [], CONTACT = [], factsFor, contactFor } = globalThis.OESiteContent ?? {};
  return {
    facts: {
      ...Object.fromEntries(FACTS.map(([key]) => [key, unconfirmed])),
      ...factsFor?.(dataOf('public')),
    },
    contact: {
      ...Object.fromEntries(CONTACT.map(([key]) => [key, ''])),
      ...contactFor?.(dataOf('contact')),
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
