import type { Provider, ProviderState, Unsubscribe } from '../contract';
import { sessionIdentity } from './actor';

type Listener = (state: ProviderState) => void;

/** Outlives an installation, so that a later one never repeats an epoch. */
const authEpochs = new WeakMap<Provider, number>();

/** Moves the epoch and tells the page, whenever somebody else is reading or another child is looked at. */
export class Announcer {
  /** Whether the cloud provider takes listeners at all. */
  readonly isHeard: boolean;
  private readonly subscribeToCloud: Provider['subscribe'];
  private readonly records = new Set<{ readonly listener: Listener }>();
  private unwatch?: Unsubscribe;

  constructor(private readonly auth: Provider) {
    const { subscribe } = auth;
    this.isHeard = typeof subscribe === 'function';
    this.subscribeToCloud = (listener) => subscribe.call(auth, listener);
    authEpochs.set(auth, (authEpochs.get(auth) ?? -1) + 1);
  }

  readonly epoch = (): number => authEpochs.get(this.auth) ?? 0;

  /** Before the page subscribes: its listeners must find the epoch moved already. */
  watchIdentity(): void {
    let identity = sessionIdentity(this.auth.state);
    this.unwatch = this.subscribeToCloud((state) => {
      if (sessionIdentity(state) === identity) return;
      identity = sessionIdentity(state);
      this.moveEpoch();
      this.dispatch(state);
    });
  }

  readonly subscribe: Provider['subscribe'] = (listener) => {
    if (typeof listener !== 'function') return this.subscribeToCloud(listener);
    const record = { listener };
    this.records.add(record);
    let unsubscribe: Unsubscribe | undefined = this.subscribeToCloud(listener);
    return () => {
      this.records.delete(record);
      unsubscribe?.();
      unsubscribe = undefined;
    };
  };

  /** The cloud provider knows nothing of a choice that stays on the device, and tells nobody. */
  childChanged(): void {
    this.moveEpoch();
    const state = copyOf(this.auth.state);
    for (const { listener } of [...this.records]) attempt(() => listener(state));
    this.dispatch(state);
  }

  stop(): void {
    this.unwatch?.();
    this.records.clear();
  }

  private moveEpoch(): void {
    authEpochs.set(this.auth, this.epoch() + 1);
  }

  private dispatch(state: ProviderState): void {
    const send = (name: string, detail: object) =>
      attempt(() => globalThis.dispatchEvent(new CustomEvent(name, { detail })));
    send('oe-auth', copyOf(state));
    send('quilo-file-scope', { ...copyOf(state), fileContextEpoch: this.epoch() });
  }
}

function copyOf({ status, mode, error, backendHint, user }: ProviderState): ProviderState {
  return { status, mode, error, backendHint, user: user ? { ...user } : null };
}

function attempt(tell: () => unknown): void {
  try {
    tell();
  } catch {
    // A listener that fails, or a host without events, must not keep the news from the others.
  }
}
