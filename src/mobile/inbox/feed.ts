import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { InboxPage } from '../../provider/shared-demo/protocol';
import { messageOf } from '../ui/notice';
import { identityKey, isOwnInbox, lacksChild } from './identity';
import { askInbox, notConnected, tell } from './requests';

export const pageSize = 20;
export const freshForMs = 60_000;

type Filter = 'unread' | 'all';
type Page = Omit<InboxPage, 'uid' | 'scope'>;

/** One identity's inbox. Another user, or another child in view, gets a new one, and this one's late answers go unseen. */
export class Feed {
  readonly identity = identityKey();
  page: Page | null = null;
  filter: Filter = 'unread';
  offset = 0;
  loading = false;
  error = '';
  /** The shell paints its frame anew with every change; the dialog then opens again. */
  wanted = false;
  private loadedAt = 0;
  private outdatedMeanwhile = false;
  private request = 0;

  constructor(private readonly paint: () => void) {}

  get isCurrent(): boolean {
    return this.identity === identityKey();
  }

  /** The centre's records have changed, and with them perhaps the news. */
  outdate(): void {
    this.loadedAt = 0;
    this.outdatedMeanwhile = this.loading;
  }

  /** The returned check says whether the request is still the one that counts. */
  private begin(): () => boolean {
    this.request += 1;
    const { request } = this;
    this.loading = true;
    this.outdatedMeanwhile = false;
    this.error = '';
    this.paint();
    return () => this.isCurrent && request === this.request;
  }

  async load({ force = true } = {}): Promise<void> {
    if (!this.identity || !this.isCurrent || this.loading) return;
    if (!force && Date.now() - this.loadedAt < freshForMs) return;
    if (!globalThis.QuiloSharedDemo) {
      this.error = notConnected;
      return this.paint();
    }
    if (lacksChild()) return this.settle({ unread: 0, total: 0, rows: [], nextOffset: null });

    const counts = this.begin();
    try {
      const unread = String(this.filter === 'unread');
      const page = await askInbox({ offset: String(this.offset), limit: String(pageSize), unread });
      if (!counts()) return;
      if (!isOwnInbox(page)) throw new Error('The page is of another inbox.');
      this.settle(page);
    } catch (failure) {
      if (!counts()) return;
      const { code, status, message } = fields(failure);
      const explainsItself = code === 'shared-auth' || status === 403;
      this.error = explainsItself ? text(message) : 'Không tải được thông báo. Kiểm tra kết nối và thử lại.';
      this.settle(null);
    }
    if (this.outdatedMeanwhile) await this.load();
  }

  private settle(page: Page | null): void {
    this.page = page;
    this.loadedAt = Date.now();
    this.loading = false;
    this.paint();
  }

  turnTo(offset: number, filter = this.filter): Promise<void> {
    this.offset = Math.max(0, offset);
    this.filter = filter;
    return this.load();
  }

  /** True when they are marked and the inbox is still this one. */
  async markRead(ids: readonly string[]): Promise<boolean> {
    const counts = this.begin();
    try {
      await tell('/notification-read', { ids });
    } catch (failure) {
      if (!this.isCurrent) return false;
      this.loading = false;
      this.error = messageOf(failure, 'Chưa lưu trạng thái đã đọc.');
      this.loadedAt = 0;
      this.paint();
      return false;
    }
    if (!counts()) return false;
    this.loading = false;
    // The unread rows have moved up.
    await this.turnTo(this.filter === 'unread' ? 0 : this.offset);
    return this.isCurrent;
  }
}
