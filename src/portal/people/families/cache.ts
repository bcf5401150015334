/** The links of the people on screen, and the one way in which their dialogs write. */
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import type {
  DataOperations,
  FamilyKey,
  FamilyLinkAnswer,
  Row,
  SignedUser,
} from '../../../provider/contract';
import type { FamilyLink } from '../../../records';
import { type Asked, claim, untilNextLoad } from '../../kit/asking';
import { keyedLoad } from '../../kit/keyed-load';
import { load, reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { linkPages } from './lists';
import { linkNews, type Pair, sidesOf, uidsOf } from './rows';

type Write = 'create' | 'approve' | 'revoke';
type Target = Pick<Pair, 'parentKey' | 'studentKey'> & Partial<Pick<Pair, 'link'>>;

interface State {
  /** The uids and record ids whose links stand in `fbLinks`. */
  readonly linkDone: Readonly<Record<string, boolean>>;
  readonly linkErr: string;
  readonly famBusy: boolean;
  readonly famError: string;
}

export const state: State = { linkDone: {}, linkErr: '', famBusy: false, famError: '' };
export const fields: { _linkAsk: Asked } = { _linkAsk: new Map() };

/** The chosen person's links with people who have no account. Only the record shows them, so no list pays for them. */
const contacts = keyedLoad({
  ask: (data, { ids, kind }: { ids: readonly string[]; kind: 'hv' | 'ph' }) => data.linksFor(ids, kind),
  failure: (error) => notRead(error),
  done: (page, rows) => keep(page, rows),
  failed: (page, linkErr) => page.setState({ linkErr }),
  watch: ['_req'],
});

export const methods = {
  /** For `updated`, with the key of the chosen person. */
  wantContactLinks(this: Portal, key: FamilyKey, kind: 'hv' | 'ph'): void {
    const hasAccount = this.isAdminNow() && key.startsWith('u:');
    // Those of all learners come at once, and serve the next one too.
    const ids = kind === 'ph' ? [key.slice(2)] : [];
    contacts(this).want(hasAccount ? { ids, kind } : null);
  },

  /** Whether the chosen person's links are all here. */
  knowsLinksOf(this: Portal, key: FamilyKey): boolean {
    const { linkDone } = this.state;
    return linkDone[key.slice(2)] === true && (!key.startsWith('u:') || contacts(this).answer !== null);
  },

  /** For `updated`. After a failure these people are not asked for again until the portal's next load. */
  ensureLinksFor(this: Portal, ids: readonly string[]): void {
    const missing = this.isAdminNow() ? claim(this, ids, this.state.linkDone, this._linkAsk) : [];
    if (missing.length > 0) readLinks(this, missing);
  },

  /** A link is never deleted, so after a write only those of its two people need reading again. */
  reloadFamily(this: Portal, { parentKey, studentKey }: Target): Promise<void> {
    linkPages(this).forget();
    return readLinks(this, [parentKey.slice(2), studentKey.slice(2)]);
  },

  familyWrite(this: Portal, kind: Write, target: Target, okText: string): void {
    save(this, {
      busy: 'famBusy',
      content: { kind, target },
      changes: async (data, _, isWritten) => {
        const [news] = target.link ? await linkNews(data, target.link, outcomes[kind], isWritten) : [];
        if (!news) return [];
        this.setState(({ famPair }) => ({ famPair: famPair && { ...famPair, link: news.link } }));
        return [news];
      },
      ask: (data, _, { opId }) => {
        this.setState({ famError: '', peopleOpNotice: null });
        return send(data, kind, target, opId);
      },
      done: (answer) => {
        this.setState({ peopleOpNotice: notice(answer.already ? unchanged(kind, answer) : okText) });
        this.closeModal('done');
        this.focusRecordPanel();
      },
      failed: (error) => this.setState({ famError: reasonOf(error, 'Chưa lưu được liên kết.') }),
      reread: () => this.reloadFamily(target),
    });
  },
};

const outcomes = { create: 'pending', approve: 'active', revoke: 'ended' } as const;

function send(data: DataOperations, kind: Write, { parentKey, studentKey, link }: Target, opId: string) {
  if (!data.familyLinkPropose || !data.familyLinkApprove || !data.familyLinkRevoke)
    throw new Error('Chưa thực hiện được thao tác này: phần xử lý phía máy chủ chưa sẵn sàng.');
  if (kind === 'revoke') return data.familyLinkRevoke(text(link?.id), opId);
  return kind === 'approve'
    ? data.familyLinkApprove(parentKey, studentKey, opId)
    : data.familyLinkPropose(parentKey, studentKey, opId);
}

function unchanged(kind: Write, { status }: FamilyLinkAnswer): string {
  if (kind === 'revoke') return 'Liên kết này đã được thu hồi từ trước.';
  return status === 'pending'
    ? 'Liên kết này đang chờ xác minh, chưa cấp quyền xem.'
    : 'Hai hồ sơ này đã được duyệt từ trước.';
}

function readLinks(page: Portal, ids: readonly string[]): Promise<void> {
  return load(untilNextLoad(page), (data) => data.linksFor(ids), {
    done(rows) {
      keep(page, rows, ids);
      page.canTenNguoiDung(uidsOf(sidesOf(rows)));
    },
    failed: (error) => page.setState({ linkErr: notRead(error) }),
  });
}

function keep(page: Portal, rows: readonly Row<FamilyLink>[], done: readonly string[] = []): void {
  page.setState(({ fbLinks, linkDone }) => ({
    fbLinks: [...new Map([...filled(fbLinks), ...rows].map((link) => [link.id, link])).values()],
    linkDone: { ...linkDone, ...Object.fromEntries(done.map((id) => [id, true])) },
  }));
}

const notRead = (error: unknown) => reasonOf(error, 'Chưa tải được liên kết gia đình.');

export function started(page: Portal, { role }: SignedUser): void {
  if (role !== 'admin') return;
  page._linkAsk = new Map();
  page.setState({ linkDone: {}, linkErr: '' });
}
