import { Editing } from '../../../common/editing';
import { isSame } from '../../../common/edits';
import { entryOf, fields as fieldsOf, mapped, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { Fact } from '../../../rules/website/content/facts';
import { perActor } from '../../kit/actor';
import { onTick, onValue } from '../../kit/form';
import type { Feature, Pages, Portal } from '../../portal';
import { type Stored, storedIn, unconfirmed } from './records';

/** Both cards as their fields hold them. */
interface State {
  readonly siteFacts: Stored['facts'];
  readonly siteContact: Stored['contact'];
}

export const state: State = { siteFacts: {}, siteContact: {} };

export const actorChanged = (): State => state;

export const pages: Pages = ['adminContent'];
export const shows = ({ state }: Portal): boolean => state.siteTab === 'facts';

export const pageInput: Feature['pageInput'] = {
  isUnsaved: ({ state: { siteFacts, siteContact, siteStored } }) =>
    differs(siteFacts, siteStored?.facts) || differs(siteContact, siteStored?.contact),
  isSaving: ({ state: now }) => now.siteAdminBusy,
  discarded: ({ state: { siteStored } }) => ({
    siteFacts: siteStored?.facts ?? {},
    siteContact: siteStored?.contact ?? {},
  }),
};

/** A change that was taken back is nothing to lose. */
const differs = (typed: Unread, stored: Unread | undefined): boolean =>
  Object.entries(typed).some(([key, value]) => !isSame(value, entryOf(stored, key)));

type Table = readonly (readonly [key: string, label: string, ...unknown[]])[];
const labelIn = (table: Table = [], key: string) => table.find(([name]) => name === key)?.[1] ?? key;

const cards = perActor((page) => ({
  facts: new Editing<Stored['facts']>(
    (key, stored) => {
      const fact = stored[key] ?? unconfirmed;
      const label = labelIn(globalThis.OESiteContent?.FACTS, key);
      return { label, stored: dotted(standingOf(fact).statusLabel, fact.evidence) };
    },
    (now) =>
      page.setState(({ siteFacts }) => ({ siteFacts: mapped(siteFacts, (fact, key) => now[key] ?? fact) })),
  ),
  contact: new Editing<Stored['contact']>(
    (key, stored) => ({ label: labelIn(globalThis.OESiteContent?.CONTACT, key), stored: text(stored[key]) }),
    (now) =>
      page.setState(({ siteContact }) => ({
        siteContact: mapped(siteContact, (value, key) => now[key] ?? value),
      })),
  ),
}));

/** A flag puts contact values into use, so whoever saves the one has read the other too. */
function saveCard(page: Portal, card: keyof Stored, said: string): Promise<void> {
  const { facts, contact } = cards(page);
  const typed: Stored = { facts: page.state.siteFacts, contact: page.state.siteContact };
  const key = card === 'facts' ? 'public' : 'contact';
  return page.writeSite({
    input: { type: 'facts', key, status: 'published', order: 0, data: typed[card] },
    changes(rows, isWritten) {
      const stored = storedIn(rows);
      return [
        ...facts.changes(typed.facts, stored.facts, isWritten && card === 'facts'),
        ...contact.changes(typed.contact, stored.contact, isWritten && card === 'contact'),
      ];
    },
    done() {
      cards(page)[card].saved();
      page.setState(({ siteStored }) => ({
        siteStored: siteStored && { ...siteStored, [card]: typed[card] },
      }));
      return said;
    },
  });
}

export const methods = {
  /** The records were read again. What was typed stays. */
  showSiteFacts(this: Portal, siteStored: Stored): void {
    const { facts, contact } = cards(this);
    this.setState({
      siteStored,
      siteFacts: facts.follow(this.state.siteFacts, siteStored.facts),
      siteContact: contact.follow(this.state.siteContact, siteStored.contact),
    });
  },

  async saveSiteFacts(this: Portal): Promise<void> {
    await saveCard(this, 'facts', 'Đã lưu cờ công bố. Website áp dụng ngay cho người xem mới tải trang.');
  },

  async saveSiteContact(this: Portal): Promise<void> {
    completeHotline(this);
    const refusal = globalThis.OESiteContent?.checkContact(this.state.siteContact);
    if (refusal) {
      this.siteSays(refusal, 'danger');
      return;
    }
    await saveCard(
      this,
      'contact',
      'Đã lưu thông tin liên hệ. Mục nào đang bật cờ công bố sẽ hiện giá trị mới; ô để trống giữ giá trị cũ.',
    );
  },
};

/** The number that shows and the one that is dialled are two fields. Whoever fills in or changes the first means both. */
function completeHotline(page: Portal): void {
  const { siteContact, siteStored } = page.state;
  const { hotlineDisplay: shown = '', hotlineTel: dialled = '' } = siteContact;
  const before = text(siteStored?.contact.hotlineDisplay);
  const digitsOf = (number: string) => number.replace(/[^\d+]/g, '');
  const follows = !dialled.trim() || (shown !== before && dialled === digitsOf(before));
  const hotlineTel = follows ? digitsOf(shown) : dialled;
  const hotlineDisplay = shown.trim() ? shown : hotlineTel;
  page.setState({ siteContact: { ...siteContact, hotlineDisplay, hotlineTel } });
}

function standingOf({ verified, evidence }: Fact) {
  if (!verified) return { tone: 'info', statusLabel: 'Chưa công bố' };
  return evidence.trim()
    ? { tone: 'ok', statusLabel: 'Đang công bố' }
    : { tone: 'warn', statusLabel: 'Thiếu căn cứ — chưa công bố' };
}

function factCard(page: Portal, key: string, label: string) {
  const fact = entryOf(page.state.siteFacts, key) ?? unconfirmed;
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
  return {
    key,
    label,
    value: entryOf(page.state.siteContact, key) ?? '',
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
