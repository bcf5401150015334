/*
 * Takes the shared centre's state over into the phone's core and hands the phone's own state back.
 * applyState checks the state, replaces the store and the revision count, then renews the signed
 * user from the new records. Only after that does it close open files and announce the file scope,
 * since both should go by the renewed user. A user whose record is gone or stopped is signed out
 * instead.
 */
import { fields, isRecord } from '../../../common/record';
import type { DemoSync, SignedUser } from '../../contract';
import type { DeviceCore } from '../core/device-core';
import { copy } from '../core/store';
import { storageTextRecord } from '../files/openable';
import { isStopped, type PhoneAccounts } from './accounts';
import { type ChildView, leaveChild } from './child-view';
import type { Commits } from './commits';

interface Parts {
  readonly accounts: PhoneAccounts;
  readonly childView: ChildView;
  readonly commits: Commits;
  announceFileScope(): void;
}

/** Through this the client of a shared centre keeps the phone's records equal to the server's. */
export function demoSync(
  core: DeviceCore,
  { accounts, childView, commits, announceFileScope }: Parts,
): DemoSync {
  /** The signed user as the new records have it. */
  const renewUser = (user: SignedUser, record: object) => {
    // Read from the old user, because the spread of the record below may bring a
    // selectedStudentUid of its own.
    const child = user.selectedStudentUid;
    // The uid comes last, so no field of the record can change who is signed in.
    const renewed: SignedUser = { ...user, ...record, uid: user.uid };
    // The state receives this very object, and the branches below go on changing it.
    core.state = { ...core.state, user: renewed };
    const isParent = renewed.role === 'ph';
    if (isParent && child && core.rights.childIds().includes(child)) {
      Object.assign(renewed, { selectedStudentUid: child });
      childView.rememberChildView(user.uid, child);
    } else if (child || !isParent) {
      leaveChild(renewed);
      childView.rememberChildView(user.uid, '');
    } else {
      childView.restoreChildView(renewed);
    }
  };

  return {
    exportState: () => fields(JSON.parse(core.store.text({ fileRevision: commits.count }))),

    applyState(shared) {
      const { schemaVersion, collections, revision } = fields(shared);
      // Checked before the store is touched, so a state that does not fit leaves the phone's
      // records as they were.
      if ((schemaVersion !== 1 && schemaVersion !== 2) || !isRecord(collections)) {
        throw new Error('Dữ liệu demo chung không tương thích.');
      }
      core.store.replace(copy(collections));
      // A revision that is missing or not a number counts as 0.
      commits.count = Number(revision) || 0;
      core.store.write({ fileRevision: commits.count });

      const { user } = core.state;
      if (user) {
        const record = core.doc('users', user.uid);
        if (!record || isStopped(record)) {
          accounts.signOut().catch(() => {});
          return;
        }
        renewUser(user, record);
        // Here user is still the object from before the renewal, so this compares the old child
        // with the new one.
        if (core.state.user?.selectedStudentUid !== user.selectedStudentUid) core.dropOpenFiles();
      }
      // Somebody else's write is no reason to take away what the user reads or hears.
      core.closeOpenFiles((path) => storageTextRecord(core, path) !== undefined);
      announceFileScope();
    },

    notify: () => core.emit(),

    remoteFile(reader) {
      core.readFile = reader;
    },
  };
}
