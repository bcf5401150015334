/** People records. Only the server writes them, because it keeps each name's search key beside it. */
import { personFields } from '../../common/centre/person-fields';
import { mapped } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { noDirectoryPage } from './accounts';
import type { Cloud } from './core/cloud';
import { couldBeId, joined, pageSize } from './core/lists';
import type { Room } from './core/operations';
import { searchKey } from './core/rules';

export function people(cloud: Cloud) {
  return {
    listPeople: async () => [...(await cloud.data.listPeoplePage({ limit: 50 })).rows],

    async listPeoplePage({ cursor, limit } = {}) {
      const db = cloud.needDb();
      if (!cloud.isAdmin) return noDirectoryPage;
      const page = await db.people.orderBy('name').after(cursor).take(pageSize(limit));
      return { ...page, size: page.rows.length };
    },

    async searchPeoplePage({ q, cursor, limit } = {}) {
      const typed = trimmed(q);
      const key = searchKey(typed);
      if (!key) return cloud.data.listPeoplePage({ cursor, limit });
      const db = cloud.needDb();
      if (!cloud.isAdmin) return { ...noDirectoryPage, search: true };
      const [byName, byCode, byId] = await Promise.all([
        db.people.startsWith('nameNoMark', key).orderBy('nameNoMark').after(cursor).take(pageSize(limit)),
        db.people.equal({ code: typed }).rows(),
        couldBeId(typed, 80)
          ? db.people
              .doc(typed)
              .read()
              .catch(() => null)
          : null,
      ]);
      const rows = await joined(byName.rows, byCode, [byId]);
      return { ...byName, rows, size: rows.length, search: true };
    },

    async countPeople(kind) {
      if (!cloud.isLive || !cloud.isAdmin) return null;
      const everybody = cloud.needDb().people.filter({ kind });
      return everybody.count().catch(() => null);
    },

    peopleUpsert: (input) => cloud.data.callTrustedOp('peopleUpsert', input),

    async createPerson({ kind, requestId, ...typed }) {
      const request = globalThis.OEPeopleOps?.sanitizeRequestId(requestId);
      const answer = await cloud.data.callTrustedOp('peopleUpsert', {
        opId: request ? `r_${request}` : '',
        kind: kind ?? '',
        ...mapped(personFields, (_, field) => text(typed[field])),
      });
      return { id: text(answer.peopleId), idempotent: answer.idempotent === true };
    },

    async updatePerson(id, { archived, opId, ...typed } = {}) {
      const peopleId = trimmed(id);
      if (!peopleId) throw new Error('Thiếu mã hồ sơ');
      const changes = {
        ...mapped(personFields, (_, field) => (typed[field] === undefined ? undefined : text(typed[field]))),
        ...(archived !== undefined && { archived: archived === true }),
      };
      if (Object.values(changes).every((value) => value === undefined)) throw new Error('Không có gì để lưu');
      return cloud.data.callTrustedOp('peopleUpsert', { peopleId, ...changes, opId });
    },

    async peopleLinkAuth() {
      throw new Error(
        globalThis.OEPeopleOps?.refuseLinkAuth().reason ??
          'Ghép hồ sơ với tài khoản chưa mở. Không gắn authUid từ trình duyệt.',
      );
    },
  } satisfies Room;
}
