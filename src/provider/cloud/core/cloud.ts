import type { Role } from '../../../records';
import type { SignedUser } from '../../contract';
import type { Backend } from '../platform/backend';
import { type Bucket, openBucket } from '../platform/bucket';
import { type Database, openDatabase } from '../platform/database';
import { isLocalHost } from '../platform/emulators';
import { Visit } from '../platform/visit';
import { failure, unavailable, writeActorStale } from './errors';
import { OpenFiles } from './open-files';
import type { CloudOperations } from './operations';
import { isStopped, SignInState } from './state';

/** Throws `stale` unless whoever began a write is still signed in, with the same rights and the same open files. */
export type ActorCheck = () => void;

/**
 * What every operation stands on. Rights are the backend's to enforce: the checks here only give a clear message, and
 * keep a write from landing under another name.
 */
export class Cloud {
  readonly state = new SignInState();
  readonly files = new OpenFiles();
  readonly isLocal = isLocalHost(location.hostname);
  /** On a phone's line the client comes seconds after the page: whoever presses before it is there waits for it. */
  started = Promise.resolve();
  backend: Backend | null = null;
  visit = new Visit('');

  constructor(private readonly published: () => CloudOperations) {}

  /** An operation calls another through this, so that a page which wraps the provider sees that call too. */
  get data(): CloudOperations {
    return this.published();
  }

  get user(): SignedUser | null {
    return this.state.current.user;
  }

  get isLive(): boolean {
    return this.backend !== null && this.state.isBound && this.state.current.status === 'signed';
  }

  get isAdmin(): boolean {
    return this.user?.role === 'admin';
  }

  get isStaff(): boolean {
    return this.isAdmin || this.user?.role === 'gv';
  }

  /** Whose records a learner or parent reads. Empty for staff, and for a parent who has chosen no child. */
  get learnerUid(): string {
    const { user } = this;
    if (user?.role === 'ph') return user.selectedStudentUid ?? '';
    return user?.role === 'hv' ? user.uid : '';
  }

  /** Ends whatever the account before was still waiting for. */
  beginVisit(uid: string): void {
    if (uid === this.visit.uid) return;
    this.visit.end();
    this.visit = new Visit(uid);
  }

  /** The database whether or not the account is usable. A read that is for everybody belongs to nobody's visit. */
  database(visit = this.visit): Database {
    if (!this.backend) throw unavailable();
    return openDatabase({ client: this.backend.library.firestore, store: this.backend.store, visit });
  }

  needDb(): Database {
    if (!this.isLive) throw unavailable();
    return this.database();
  }

  needAdmin(refusal: string): Database {
    const db = this.needDb();
    if (!this.isAdmin) throw new Error(refusal);
    return db;
  }

  needBackend(): Backend {
    if (!this.backend || !this.isLive) throw unavailable();
    return this.backend;
  }

  needBucket(): Bucket {
    const backend = this.needBackend();
    if (backend.storageBlocked) throw new Error('Chưa nối kho tệp thử nghiệm.');
    return openBucket(backend, this.visit);
  }

  /** Called before a guarded write first waits; its answer, after every wait. */
  captureWriteActor(roles: readonly Role[], wrongRole: string, stale = writeActorStale): ActorCheck {
    const { status, user } = this.state.current;
    if (isStopped(this.state.current)) throw failure('inactive', 'Tài khoản không còn được ghi.');
    if (user && !roles.includes(user.role)) throw failure('permission-denied', wrongRole);
    if (!user || status !== 'signed') throw stale();
    const { uid, role } = user;
    const { authEpoch } = this.state;
    const blobEpoch = this.files.openBlobEpoch;
    return () => {
      const sameUser = this.user?.uid === uid && this.user.role === role && !isStopped(this.state.current);
      if (!sameUser || this.state.authEpoch !== authEpoch || this.files.openBlobEpoch !== blobEpoch)
        throw stale();
    };
  }

  /** True for as long as the same person looks at the same learner's records. */
  sameReader(): () => boolean {
    const reader = () => JSON.stringify([this.user?.uid, this.user?.role, this.learnerUid]);
    const first = reader();
    return () => reader() === first;
  }
}
