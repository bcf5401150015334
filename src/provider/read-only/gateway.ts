/*
 * Puts a list of permitted names in front of the cloud's gateway: a name must be on it, and its
 * capability ready if it needs one, before the actor is checked and the payload goes on unchanged.
 */
import type { DataOperations } from '../contract';
import type { Ground } from './ground';
import { READ_CALLABLES, REFERENCE_KEY_CALLABLES, REFERENCE_KEY_MESSAGE } from './policy';

export type Capabilities = Readonly<{ materialReferenceKeyReady: boolean }>;

/** The cloud's gateway sends any name that it knows, a write's too. Its own operations call through this one. */
export function readGateway({ cloud, cloudHas, begin }: Ground, capabilities: Capabilities) {
  return {
    async callReadOp(name, payload) {
      const reading = begin('callReadOp');
      if (!READ_CALLABLES.includes(name))
        reading.refuse(
          'quilo/read-only-callable',
          'Callable không nằm trong danh sách chỉ đọc của ứng dụng.',
        );
      // Being on the read list isn't enough for these names.
      if (REFERENCE_KEY_CALLABLES.includes(name) && !capabilities.materialReferenceKeyReady) {
        reading.refuse('quilo/capability-required', REFERENCE_KEY_MESSAGE);
      }
      reading.needActor();
      if (!cloudHas('callReadOp'))
        reading.refuse('quilo/provider-contract', 'Production OEAuth thiếu callReadOp.');
      // The label makes a stale-actor error name the callable, not just the gateway.
      return reading.guardActor(cloud.callReadOp(name, payload), `callReadOp:${name}`);
    },
  } satisfies Partial<DataOperations>;
}
