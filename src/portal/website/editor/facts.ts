import { type Change, isSame, newsIn } from '../../../common/edits';
import { entryOf, fields as fieldsOf, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { Fact } from '../../../rules/website/content/facts';
import { onTick, onValue } from '../../kit/form';
import type { Feature, Pages, Portal } from '../../portal';
import { type SiteInput, storedIn, unconfirmed } from './records';

interface State {
  /**
   * What has been changed and not saved yet, over the stored facts and contact values. Apart from them, so that saving
   * the one leaves the other's changes alone.
   */
  readonly siteFacts: Readonly<Record<string, Fact>>;
  readonly siteContact: Readonly<Record<string, string>>;
}

export const state: State = { siteFacts: {}, siteContact: {} };

export const pages: Pages = ['adminContent'];
export const shows = ({ state }: Portal): boolean => state.siteTab === 'facts';

export const pageInput: Feature['pageInput'] = {
  isUnsaved: ({ state: { siteFacts, siteContact, siteStored } }) =>
    differs(siteFacts, siteStored?.facts) || differs(siteContact, siteStored?.contact),
  isSaving: ({ state: now }) => now.siteAdminBusy,
  discarded: () => state,
};

/** A change that was taken back is nothing to lose. */
const differs = (typed: Unread, stored: Unread | undefined): boolean =>
  Object.entries(typed).some(([key, value]) => !isSame(value, entryOf(stored, key)));

type Table = readonly (readonly [key: string, label: string, ...unknown[]])[];

/** The page shows all of them, and a save replaces them all. */
const changesIn = <Value>(
  table: Table = [],
  describe: (value: Value) => string,
  stored: Readonly<Record<string, Value>>,
  ...known: readonly Readonly<Record<string, Value>>[]
): Change[] =>
  newsIn(stored, ...known).map((key) => {
    const value = stored[key];
    const label = table.find(([name]) => name === key)?.[1] ?? text(key);
    return { label, stored: value === undefined ? '' : describe(value) };
  });

export const methods = {
  async saveSiteFacts(this: Portal): Promise<void> {
    const { siteFacts, siteStored } = this.state;
    const data = { ...siteStored?.facts, ...siteFacts };
    const describe = (fact: Fact) => dotted(standingOf(fact).statusLabel, fact.evidence);
    await this.writeSite({
      input: record('public', data),
      changes: (rows) =>
        changesIn(
          globalThis.OESiteContent?.FACTS,
          describe,
          storedIn(rows).facts,
          { ...siteStored?.facts },
          data,
        ),
      done: (stored) => {
        const { facts } = storedIn([stored]);
        this.setState((now) => ({
          siteFacts: unsaved(now.siteFacts, siteFacts),
          siteStored: now.siteStored && { ...now.siteStored, facts },
        }));
        return 'Đã lưu cờ công bố. Website áp dụng ngay cho người xem mới tải trang.';
      },
    });
  },

  async saveSiteContact(this: Portal): Promise<void> {
    const { siteContact, siteStored } = this.state;
    const data = { ...siteStored?.contact, ...siteContact };
    const refusal = globalThis.OESiteContent?.checkContact(siteContact);
    if (refusal) {
      this.siteSays(refusal, 'danger');
      return;
    }
    await this.writeSite({
      input: record('contact', data),
      changes: (rows) =>
        changesIn(
          globalThis.OESiteContent?.CONTACT,
          text,
          storedIn(rows).contact,
          { ...siteStored?.contact },
          data,
        ),
      done: (stored) => {
        const { contact } = storedIn([stored]);
        this.setState((now) => ({
          siteContact: unsaved(now.siteContact, siteContact),
          siteStored: now.siteStored && { ...now.siteStored, contact },
        }));
        return 'Đã lưu thông tin liên hệ. Mục nào đang bật cờ công bố sẽ hiện giá trị mới; ô để trống giữ giá trị cũ.';
      },
    });
  },
};

const record = (key: string, data: SiteInput['data']) => ({
  type: 'facts',
  key,
  status: 'published' as const,
  order: 0,
  data,
});

/** What was typed while the save ran. */
function unsaved<Value>(
  now: Readonly<Record<string, Value>>,
  saved: Readonly<Record<string, Value>>,
): Readonly<Record<string, Value>> {
  return Object.fromEntries(Object.entries(now).filter(([key, value]) => value !== saved[key]));
}

function standingOf({ verified, evidence }: Fact) {
  if (!verified) return { tone: 'info', statusLabel: 'Chưa công bố' };
  return evidence.trim()
    ? { tone: 'ok', statusLabel: 'Đang công bố' }
    : { tone: 'warn', statusLabel: 'Thiếu căn cứ — chưa công bố' };
}

function factCard(page: Portal, key: string, label: string) {
  const { siteStored, siteFacts } = page.state;
  const fact = entryOf(siteFacts, key) ?? entryOf(siteStored?.facts, key) ?? unconfirmed;
  const change = (changed: Partial<Fact>) =>
    page.setState(({ siteFacts }) => ({ siteFacts: { ...siteFacts, [key]: { ...fact, ...changed } } }));
  return {
    key,
    label,
    ...fact,
    ...standingOf(fact),
    onVerified: onTick((verified) => change({ verified })),
    onEvidence: onValue((evidence) => change({ evidence: evidence.slice(0, 300) })),
  };
}

function contactField(page: Portal, key: string, label: string) {
  const { siteStored, siteContact } = page.state;
  return {
    key,
    label,
    value: entryOf(siteContact, key) ?? entryOf(siteStored?.contact, key) ?? '',
    placeholder: `Mặc định: ${provisional(key) || '—'}`,
    change: onValue((value) =>
      page.setState(({ siteContact }) => ({ siteContact: { ...siteContact, [key]: value.slice(0, 200) } })),
    ),
  };
}

/** The value that the website uses as long as the field is empty. */
function provisional(key: string): string {
  const centre = fieldsOf(globalThis.OESiteInfo?.withContact(null));
  const { display, tel, hours } = fieldsOf(centre.hotline);
  return text({ hotlineDisplay: display, hotlineTel: tel, hotlineHours: hours }[key] ?? centre[key]);
}

export function bindings(page: Portal) {
  const { FACTS = [], CONTACT = [] } = globalThis.OESiteContent ?? {};
  const { siteStored, siteAdminDocs } = page.state;
  return {
    siteFactsOn: true,
    siteFactsLoading: !siteAdminDocs,
    siteFactsReady: siteStored !== null,
    siteFactCards: FACTS.map(([key, label]) => factCard(page, key, label)),
    siteContactFields: CONTACT.map(([key, label]) => contactField(page, key, label)),
    onSiteFactsSave: () => page.saveSiteFacts(),
    onSiteContactSave: () => page.saveSiteContact(),
  };
}
