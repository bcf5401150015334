import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { DemoSync, Provider } from '../contract';
import { isEditing } from './open-form';
import type { Conflict, SharedState } from './protocol';
import { showOnPage, statuses } from './status';
import { Unsettled } from './unsettled';

const tokenKey = 'quilo-shared-demo-token-v1';
const jsonLimitMs = 25_000;
export const transferLimitMs = 120_000;
/** A screen reads many things at once; one look at the server serves them all. */
const freshForMs = 2000;

export const accountChanged = 'Tài khoản đã thay đổi.';

export class SharedFailure extends Error {
  constructor(
    readonly code: 'shared-auth' | 'shared-conflict' | 'shared-network' | 'cloud-material',
    message: string,
    readonly status?: number,
    /** The records for which the server has refused a write. */
    readonly conflicts?: Conflict['conflicts'],
  ) {
    super(message);
  }
}

const unreachable = 'Không kết nối được demo chung.';

/** The connection broke off, took too long or brought something unreadable. The server may have done its work. */
export class LostAnswer extends Error {}

/** Screens show a failure's message, and the platform words a lost answer in English. */
export function inOurWords(error: unknown, callers?: AbortSignal): unknown {
  const isOfPlatform = ['TypeError', 'SyntaxError', 'AbortError'].includes(text(fields(error).name));
  return isOfPlatform && !callers?.aborted ? new LostAnswer(unreachable, { cause: error }) : error;
}

/** Old web views have no `AbortSignal.timeout` or `AbortSignal.any`. The limit also covers reading the answer. */
export async function withinLimit<T>(
  limitMs: number,
  work: (signal: AbortSignal) => Promise<T>,
  callers?: AbortSignal,
): Promise<T> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  const timer = setTimeout(abort, limitMs);
  callers?.addEventListener('abort', abort);
  if (callers?.aborted) abort();
  try {
    return await work(controller.signal);
  } catch (error) {
    throw inOurWords(error, callers);
  } finally {
    clearTimeout(timer);
    callers?.removeEventListener('abort', abort);
  }
}

/** This page's session with the server, and the revision of the records that it holds. */
export class Connection {
  token = '';
  revision = -1;
  /** Rises at every sign-in, sign-out and expiry: an answer from before belongs to nobody. */
  sessionEpoch = 0;
  /** The restore or sign-in that every request waits for. */
  readiness: Promise<void> = Promise.resolve();
  expired = false;
  status: string = statuses.connecting;
  /** A write is with the server. */
  writing = false;
  /** A lost write that comes again is only asked about. */
  recalls = false;
  readonly unsettled = new Unsettled();
  /** What the page was painted from. Newer records may have come in since, under a form that somebody fills in. */
  shownRevision: number | undefined;
  private lastPull = 0;
  private pulling: Promise<void> | undefined;

  constructor(
    private readonly endpoint: string,
    readonly provider: Provider,
    readonly sync: DemoSync,
  ) {}

  show(status: string): void {
    this.status = status;
    showOnPage(status, this.expired);
  }

  savedToken(): string {
    try {
      return localStorage.getItem(tokenKey) ?? '';
    } catch {
      return '';
    }
  }

  /** An empty token is forgotten. */
  keepToken(token: string): void {
    this.token = token;
    try {
      if (token) localStorage.setItem(tokenKey, token);
      else localStorage.removeItem(tokenKey);
    } catch {
      // The session then lasts until the page closes.
    }
  }

  /** Leaves the session and whatever it has under way. */
  reset(): void {
    this.sessionEpoch += 1;
    this.token = '';
    this.revision = -1;
    this.shownRevision = undefined;
    this.unsettled.forget();
    this.lastPull = 0;
    this.pulling = undefined;
  }

  /** The provider stays signed in, so that open editors keep what was typed. */
  expire(): SharedFailure {
    globalThis.QuiloAndroidPush?.disable();
    globalThis.QuiloAndroidPush?.bind('', '');
    this.expired = true;
    this.sessionEpoch += 1;
    this.keepToken('');
    this.show(statuses.expired);
    return new SharedFailure(
      'shared-auth',
      'Phiên demo đã hết hạn. Nội dung đang nhập vẫn được giữ; chọn Đăng nhập lại sau khi sao chép phần cần giữ.',
      401,
    );
  }

  /** The returned check fails with the message once the session of now has ended. */
  guard(message = accountChanged): () => void {
    const epoch = this.sessionEpoch;
    return () => {
      if (this.sessionEpoch !== epoch) throw new Error(message);
    };
  }

  async signedIn(otherwise: string): Promise<void> {
    await this.readiness;
    if (!this.token || this.expired) throw new Error(otherwise);
  }

  fetch(path: string, { headers, ...request }: Omit<RequestInit, 'headers'> & { headers?: object }) {
    return fetch(this.endpoint + path, {
      ...request,
      cache: 'no-store',
      redirect: 'error',
      headers: { ...(this.token && { Authorization: `Bearer ${this.token}` }), ...headers },
    });
  }

  /** A POST where there is a body. The answer's shape is taken on trust, as the server's records are. */
  async json<Reply>(path: string, body?: object): Promise<Reply> {
    const epoch = this.sessionEpoch;
    try {
      return await withinLimit(jsonLimitMs, async (signal) => {
        const response = await this.fetch(path, {
          method: body ? 'POST' : 'GET',
          headers: { 'Content-Type': 'application/json' },
          body: body && JSON.stringify(body),
          signal,
        });
        const reply: Reply = await response.json();
        if (response.ok) return reply;
        const { status } = response;
        const code = status === 409 ? 'shared-conflict' : status === 401 ? 'shared-auth' : 'shared-network';
        throw refusalOf(code, status, reply, unreachable);
      });
    } catch (error) {
      if (epoch !== this.sessionEpoch) throw error;
      const { code } = fields(error);
      if (code === 'shared-auth' && path !== '/login') throw this.expire();
      if (code === 'shared-auth') this.show(statuses.wrongSignIn);
      else this.showFailure(error);
      throw error;
    }
  }

  /** Of a request of this session. A server that says no is within reach. */
  showFailure(error: unknown): void {
    const { code, status } = fields(error);
    if (code === 'shared-conflict') this.show(statuses.conflict);
    else this.show(Number(status) < 500 ? statuses.connected : statuses.unreachable);
  }

  /** A late read never replaces a newer write. */
  apply(state: Partial<SharedState> | undefined, { notify }: { notify: boolean }): void {
    const revision = state?.revision;
    if (revision === undefined || !Number.isFinite(revision) || revision < this.revision) return;
    const isNew = revision !== this.revision;
    if (isNew) this.sync.applyState(state);
    this.revision = revision;
    this.markFresh();
    if (isNew && notify) this.sync.notify();
  }

  private markFresh(): void {
    this.lastPull = Date.now();
    this.show(statuses.connected);
  }

  async pull({ notify = false, force = false }): Promise<void> {
    if (isEditing() || !this.token || this.writing) return;
    if (!force && Date.now() - this.lastPull < freshForMs) return;
    if (this.pulling) return this.pulling;
    const pulling = this.askForState(notify).finally(() => {
      if (this.pulling === pulling) this.pulling = undefined;
    });
    this.pulling = pulling;
    return pulling;
  }

  private async askForState(notify: boolean): Promise<void> {
    const epoch = this.sessionEpoch;
    const state = await this.newerState();
    if (epoch !== this.sessionEpoch || this.writing || isEditing()) return;
    const isShown = this.shownRevision === undefined || this.shownRevision === this.revision;
    if (state) this.apply(state, { notify });
    else this.markFresh();
    // A read may have brought newer records without a word.
    if (!state && notify && !isShown) this.sync.notify();
    if (state && notify) this.unsettled.forget();
  }

  /** Nothing when the phone's records are the newest. */
  async newerState(): Promise<Partial<SharedState> | undefined> {
    const reply = await this.json<Partial<SharedState> & { unchanged?: boolean; state?: SharedState }>(
      `/state?revision=${this.revision}`,
    );
    return reply.unchanged === true ? undefined : (reply.state ?? reply);
  }

  /** The newest records come in under a form that stays as it was typed, and what is saved next is saved over them. */
  async catchUp(): Promise<void> {
    const sameSession = this.guard();
    const state = await this.newerState();
    sameSession();
    this.apply(state, { notify: false });
    this.shownRevision = this.revision;
  }
}

export function refusalOf(
  code: SharedFailure['code'],
  status: number,
  reply: unknown,
  otherwise: string,
): SharedFailure {
  const { error, conflicts } = fields(reply);
  const named = Array.isArray(conflicts) ? conflicts.map(text) : undefined;
  return new SharedFailure(code, text(error) || otherwise, status, named);
}
