import type { DeviceCore } from '../core/device-core';
import type { Change } from '../core/store';
import { classroom, deedOf, office } from './deeds';

/** There is no server to say who did what, so each change brings its own entries; the device keeps both or neither. */
export function keepChangeLog(core: DeviceCore): void {
  const { store } = core;
  const tellers = { ...office, ...classroom };

  function entryOf({ collection, key: id, record: after }: Change): Change[] {
    const byUid = core.state.user?.uid;
    const others = () => store.entries(collection).map(([, other]) => other);
    const deed =
      after && deedOf(tellers, { collection, id, before: store.get(collection, id), after, others });
    if (!deed || !byUid) return [];
    const record = { ...deed, byUid, atMs: core.environment.now() };
    return [{ collection: 'audit', key: core.id('log'), record }];
  }

  const commit = store.commit.bind(store);
  store.commit = (changes) => commit([...changes, ...changes.flatMap(entryOf)]);
}
