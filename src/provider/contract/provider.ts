/**
 * The provider object `OEAuth`: who is signed in, which pages they may open, and the data operations. Front ends test
 * for a member before they use it.
 */
import type { Role, User } from '../../records';
import type { DataOperations } from './operations';

export interface SignedUser extends Partial<User> {
  readonly uid: User['uid'];
  readonly email: string;
  readonly name: string;
  readonly role: Role;
  readonly roleLabel?: string;
}

export interface ProviderState {
  /** `error` with a user: signed in, but the account's record could not be read. */
  readonly status: 'loading' | 'anon' | 'signed' | 'blocked' | 'norole' | 'error';
  /** `firebase` and `emulator` are live data layers; `offline` has no data at all; null while the cloud is being bound. */
  readonly mode: 'firebase' | 'emulator' | 'offline' | null;
  readonly user: SignedUser | null;
  readonly error: string;
  readonly backendHint?: string;
}

export interface SeedAccount {
  readonly uid: User['uid'];
  readonly email: string;
  readonly role: Role;
  readonly name: string;
  readonly roleLabel?: string;
  readonly area?: string;
}

export interface Provider {
  readonly state: ProviderState;
  subscribe(listener: (state: ProviderState) => void): () => void;
  readonly data: DataOperations;
  readonly roleLabels: Readonly<Record<Role, string>>;
  readonly knownRoles: readonly Role[];
  /** Page key to the roles that may open it; a page that is missing here is public. */
  readonly pageRoles: Readonly<Record<string, readonly Role[]>>;
  can(page: string): boolean;
  isProtected(page: string): boolean;
  /** In the cloud the state follows a moment later, once the account's record is read. */
  signIn(email: string, password: string): Promise<void>;
  signOut(): Promise<void>;
  resetPassword(email: string): Promise<void>;
  readonly seedPassword: string;
  readonly seedAccounts: readonly SeedAccount[];
  storageBlocked(): boolean;
  /** Rises at every change of user, child or open files; a player or a late answer from before is stale. */
  fileContextEpoch?(): number;
  dropOpenFiles(): void;
  revokeOpenBlob(url: string): void;

  /** Only on the phone: how many changes the device has kept. */
  fileDataRevision?(): number;
  readonly demoAccountProfiles?: readonly AccountProfile[];
  readonly demoSync?: DemoSync;
}

export interface AccountProfile {
  readonly uid: User['uid'];
  readonly name: string;
  readonly role: string;
  readonly active: boolean;
}

/** What a client of a shared centre needs, to keep the phone's records equal to the server's. */
export interface DemoSync {
  exportState(): Readonly<Record<string, unknown>>;
  /** Takes over the server's records. Tells nobody but the open files of it: `notify` does. */
  applyState(shared: unknown): void;
  notify(): void;
  /** From now on reads the files that are marked as local through this reader. */
  remoteFile(reader: (path: string, signal?: AbortSignal) => Promise<Blob>): void;
  /** Set by the client: settles once the records are as fresh as it can make them. */
  refreshFileScope?: () => Promise<unknown>;
}
