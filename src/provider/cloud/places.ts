import { fields } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { PlaceKind } from '../contract';
import type { Cloud } from './core/cloud';
import { joined, pageSize, shortPages } from './core/lists';
import type { Room } from './core/operations';

export function places(cloud: Cloud) {
  const catalogOf = (kind: PlaceKind) => cloud.needDb()[kind === 'room' ? 'rooms' : 'campuses'];
  return {
    async listCatalogPage({ kind, q, campusId, status, after, limit }) {
      const matching = catalogOf(kind).filter({
        campusId: kind === 'room' ? campusId : '',
        status: status === 'active' || status === 'inactive' ? status : '',
      });
      const size = pageSize(limit, shortPages);
      const rules = globalThis.OECatalog;
      const key = rules?.textKey(q) ?? trimmed(q).toLowerCase();
      if (key) {
        const rows = await joined(
          matching.startsWith('nameKey', key).orderBy('nameKey').limit(size).rows(),
          rules &&
            matching
              .equal({ codeKey: rules.codeKey(q) })
              .limit(10)
              .rows(),
        );
        return { rows, after: null, done: true };
      }
      const { v, id } = fields(after);
      const { rows, done } = await matching.orderBy('nameKey').orderBy('id').after(text(v), id).take(size);
      const last = done ? undefined : rows.at(-1);
      return { rows, after: last ? { v: text(last.nameKey), id: last.id } : null, done };
    },

    async getCatalogDoc(kind, id) {
      const catalog = catalogOf(kind);
      return id ? catalog.doc(id).read() : null;
    },

    catalogSave: (input, opId) =>
      cloud.data.callTrustedOp('catalogSave', { ...input, ...(opId && { opId }) }),
    catalogSetStatus: (kind, id, status, opId) =>
      cloud.data.callTrustedOp('catalogSetStatus', { kind, id, status, opId }),
    catalogRefs: (kind, id, paging) => cloud.data.callReadOp('catalogRefs', { kind, id, ...paging }),
  } satisfies Room;
}
