import { entryOf, fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Fact } from '../../../rules/website/content/facts';
import { onTick, onValue } from '../../kit/form';
import type { Feature, Pages, Portal } from '../../portal';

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
  isUnsaved: ({ state: now }) =>
    now.page === 'adminContent' && Object.keys({ ...now.siteFacts, ...now.siteContact }).length > 0,
  isSaving: ({ state: now }) => now.siteAdminBusy,
  discarded: () => state,
};

const unconfirmed: Fact = { verified: false, evidence: '' };

export const methods = {
  async saveSiteFacts(this: Portal): Promise<void> {
    const { siteStored, siteFacts } = this.state;
    if (!siteStored) return;
    const isStored = await this.writeSite(
      record('public', { ...siteStored.facts, ...siteFacts }),
      'Đã lưu cờ công bố. Website áp dụng ngay cho người xem mới tải trang.',
    );
    if (isStored) this.setState((now) => ({ siteFacts: unsaved(now.siteFacts, siteFacts) }));
  },

  async saveSiteContact(this: Portal): Promise<void> {
    const { siteStored, siteContact } = this.state;
    if (!siteStored) return;
    const values = { ...siteStored.contact, ...siteContact };
    const refusal = globalThis.OESiteContent?.checkContact(values);
    if (refusal) {
      this.siteSays(refusal, 'danger');
      return;
    }
    const isStored = await this.writeSite(
      record('contact', values),
      'Đã lưu thông tin liên hệ. Mục nào đang bật cờ công bố sẽ hiện giá trị mới; ô để trống giữ giá trị cũ.',
    );
    if (isStored) this.setState((now) => ({ siteContact: unsaved(now.siteContact, siteContact) }));
  },
};

const record = (key: string, data: object) => ({
  type: 'facts',
  key,
  status: 'published' as const,
  order: 0,
  data: fieldsOf(data),
});

/** What was typed while the save ran. */
function unsaved<Value>(
  now: Readonly<Record<string, Value>>,
  saved: Readonly<Record<string, Value>>,
): Readonly<Record<string, Value>> {
  return Object.fromEntries(Object.entries(now).filter(([key, value]) => value !== saved[key]));
}

function factCard(page: Portal, key: string, label: string) {
  const { siteStored, siteFacts } = page.state;
  const fact = entryOf(siteFacts, key) ?? entryOf(siteStored?.facts, key) ?? unconfirmed;
  const change = (changed: Partial<Fact>) =>
    page.setState(({ siteFacts }) => ({ siteFacts: { ...siteFacts, [key]: { ...fact, ...changed } } }));
  const hasEvidence = fact.evidence.trim() !== '';
  const confirmed = hasEvidence
    ? { tone: 'ok', statusLabel: 'Đang công bố' }
    : { tone: 'warn', statusLabel: 'Thiếu căn cứ — chưa công bố' };
  return {
    key,
    label,
    ...fact,
    ...(fact.verified ? confirmed : { tone: 'info', statusLabel: 'Chưa công bố' }),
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
