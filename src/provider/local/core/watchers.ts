/*
 * Answers the app's subscriptions from the state and the store at hand: the callback runs before
 * the call returns, and the function handed back has nothing to cancel.
 */
import type { DataOperations } from '../../contract';
import { type Core, withKey } from './core';
import { refusal } from './failure';

const unsubscribe = () => {};

/** No server sends changes to this device, so a watcher answers once, when it is called. */
export function watchers(core: Core) {
  const { rights } = core;
  return {
    ready: () => core.state.user !== null,
    async whenReady() {
      if (!core.state.user) throw refusal('Chọn tài khoản demo trước.');
    },
    watchMyUser(onData) {
      const { user } = core.state;
      if (user) onData(withKey('users', user.uid, user));
      return unsubscribe;
    },
    watchMyFamilyLinks(onRows) {
      onRows(rights.links());
      return unsubscribe;
    },
    watchMyMembership(onSnap) {
      const uid = core.state.user?.uid;
      // Other roles get no snapshot at all; a learner without enrolments gets one with empty rows.
      if (rights.roleNeed(['hv'])) {
        // `scope` goes by class here, so classmates' rows have to be filtered out.
        const rows = core.scope('enrollments').filter((row) => row.uid === uid);
        onSnap({ kind: 'enrollments', rows });
      }
      return unsubscribe;
    },
    watchCertStamp: () => unsubscribe,
  } satisfies Partial<DataOperations>;
}
