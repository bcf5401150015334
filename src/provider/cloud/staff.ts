/** The changes of who teaches what have no operations of their own: pages call the server for them by name. */
import type { Cloud } from './core/cloud';
import type { Room } from './core/operations';

export function staff(cloud: Cloud) {
  return {
    staffDirectory: (filters) => cloud.data.callReadOp('staffDirectory', { ...filters }),
    getStaffProfile: async (uid) => cloud.needDb().staffProfiles.doc(uid).fields(),
    staffProfileSave: (input, opId) =>
      cloud.data.callTrustedOp('staffProfileSave', { ...input, ...(opId && { opId }) }),
  } satisfies Room;
}
