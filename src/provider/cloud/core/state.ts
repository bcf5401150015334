import type { ProviderState, Unsubscribe } from '../../contract';

type Listener = (state: ProviderState) => void;

/** A page that sees the account stopped or locked marks the user, and the provider heeds that at once. */
export const isStopped = ({ user }: ProviderState) => user?.active === false || user?.authDisabled === true;

const permissionKey = ({ status, user }: ProviderState) =>
  JSON.stringify([
    status,
    user?.uid ?? '',
    user?.role ?? '',
    user?.active === false,
    user?.authDisabled === true,
  ]);

/** Who is signed in to which backend, and those who want to hear of it. */
export class SignInState {
  /** Rises whenever somebody else, or the same person with other rights, is signed in. */
  authEpoch = 0;
  private state: ProviderState = { status: 'loading', mode: null, user: null, error: '', backendHint: '' };
  private listeners: readonly Listener[] = [];

  /** A new object each time. Its `user` is the provider's own, which pages write into. */
  get current(): ProviderState {
    return { ...this.state };
  }

  get isBound(): boolean {
    return this.state.mode === 'firebase' || this.state.mode === 'emulator';
  }

  /** The next announcement tells of it. */
  bind(mode: 'firebase' | 'emulator'): void {
    this.state = { ...this.state, mode };
  }

  set(patch: Partial<ProviderState>): void {
    const before = permissionKey(this.state);
    this.state = { ...this.state, ...patch };
    if (permissionKey(this.state) !== before) this.authEpoch += 1;
    const { user } = this.state;
    const snapshot = { ...this.state, user: user && { ...user } };
    for (const listener of this.listeners) tell(listener, snapshot);
    globalThis.dispatchEvent(new CustomEvent('oe-auth', { detail: snapshot }));
  }

  subscribe(listener: Listener): Unsubscribe {
    this.listeners = [...this.listeners, listener];
    tell(listener, this.current);
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }
}

function tell(listener: Listener, state: ProviderState): void {
  try {
    listener(state);
  } catch {
    // One page's fault must not keep the news from the others.
  }
}
