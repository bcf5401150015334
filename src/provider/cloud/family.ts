/*
 * Reads and changes the links between parents and learners. Listing goes straight to the
 * familyLinks collection, where an administrator sees every link and others only those that name
 * them as parent. Creating a link or changing its status writes an audit entry in the same batch,
 * so neither is stored without the other. Revoking and restoring go through the status change,
 * while the familyLink operations at the end hand the work to the server through callTrustedOp.
 */
import { text, trimmed } from '../../common/text';
import type { Cloud } from './core/cloud';
import { distinctIds, inChunks, joined, pageSize } from './core/lists';
import type { Room } from './core/operations';

/** Either side of a link is an account or a people record. */
const sides = ['parentUid', 'studentUid', 'parentPersonId', 'studentPersonId'] as const;

/**
 * The parent comes first, so ("a", "b") gives "a_b" and the reverse is a different link. Creating,
 * revoking and restoring all build the id here and so reach the same document.
 */
const linkId = (parentUid: string, studentUid: string) => `${parentUid}_${studentUid}`;

export function family(cloud: Cloud) {
  return {
    async myFamilyLinks() {
      const { familyLinks, uid } = cloud.needDb();
      return (cloud.isAdmin ? familyLinks : familyLinks.equal({ parentUid: uid })).rows();
    },

    async linksFor(ids, contactsOf) {
      const { familyLinks } = cloud.needDb();
      if (!cloud.isAdmin) return [];
      const wanted = distinctIds(ids);
      // Each of the four sides needs its own query, split into chunks because an `in` filter takes
      // a limited number of values. For "ph" the link ids are searched by their beginning as well:
      // uid "x" looks for "pl_ux__p".
      return joined(
        ...sides.map((side) => inChunks(wanted, (chunk) => familyLinks.where(side, 'in', chunk).rows())),
        ...(contactsOf === 'ph'
          ? wanted.map((uid) => familyLinks.startsWith('id', `pl_u${uid}__p`).rows())
          : []),
        // A learner's uid ends the id, and no query looks for an ending.
        contactsOf === 'hv' ? familyLinks.equal({ kind: 'contact', studentPersonId: '' }).rows() : [],
      );
    },

    async listFamilyLinksPage({ status, cursor, limit } = {}) {
      const { familyLinks } = cloud.needAdmin('Chỉ quản trị xem toàn bộ liên kết.');
      // The cursor continues from the last id, so the order by id must stay.
      return familyLinks.filter({ status }).orderBy('id').after(cursor).page(pageSize(limit));
    },

    async countFamilyLinks({ status } = {}) {
      const { familyLinks } = cloud.needDb();
      // Null tells a caller who may not count from a true count of zero.
      return cloud.isAdmin ? familyLinks.filter({ status }).count() : null;
    },

    async selectChild(selectedStudentUid) {
      const db = cloud.needDb();
      // Stored first, so the user in memory changes only if the write succeeded.
      await db.write((batch) => batch.update(db.users.doc(db.uid), { selectedStudentUid }));
      if (cloud.user) Object.assign(cloud.user, { selectedStudentUid });
    },

    async createFamilyLink(parentUid, studentUid) {
      const db = cloud.needDb();
      const pair = { parentUid, studentUid };
      await db.write((batch) => {
        batch.set(db.familyLinks.doc(linkId(parentUid, studentUid)), {
          ...pair,
          status: 'active',
          byUid: db.uid,
        });
        batch.set(db.auditLog.newDoc(), db.auditEntry('familyLink', pair));
      });
    },

    async updateFamilyLinkStatus(id, wanted) {
      const db = cloud.needDb();
      const link = db.familyLinks.doc(trimmed(id));
      // Without the OEPeopleOps library the wanted status is stored as given.
      const { status } = globalThis.OEPeopleOps?.linkStatusPatch(wanted) ?? { status: wanted };
      await db.write((batch) => {
        batch.update(link, { status, byUid: db.uid });
        batch.set(db.auditLog.newDoc(), db.auditEntry('familyLinkStatus', { linkId: link.id, status }));
      });
    },

    // Nothing is deleted: the link is marked "ended", and restoreFamilyLink can set it back to
    // "active".
    revokeFamilyLink: (parent, student) =>
      cloud.data.updateFamilyLinkStatus(linkId(parent, student), 'ended'),
    restoreFamilyLink: (parent, student) =>
      cloud.data.updateFamilyLinkStatus(linkId(parent, student), 'active'),

    familyLinkCreate: (parentKey, studentKey) =>
      cloud.data.callTrustedOp('familyLinkCreate', {
        parentKey: text(parentKey),
        studentKey: text(studentKey),
      }),
    familyLinkPropose: (parentKey, studentKey, opId) =>
      cloud.data.callTrustedOp('familyLinkPropose', { parentKey, studentKey, opId }),
    familyLinkApprove: (parentKey, studentKey, opId) =>
      cloud.data.callTrustedOp('familyLinkApprove', { parentKey, studentKey, verified: true, opId }),
    familyLinkRevoke: (id, opId) => cloud.data.callTrustedOp('familyLinkRevoke', { linkId: text(id), opId }),
  } satisfies Room;
}
