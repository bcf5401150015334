/*
 * Reads who is in a class and sends changes of enrolment to the server. A roster starts from the
 * stored enrolments, gets what names the reader may look up, and for a teacher asks the server for
 * the rest. Changes are never written from here: they go out as trusted operations. The lists
 * across classes are for admins, and others get them empty.
 */
import { text } from '../../../common/text';
import type { Enrollment } from '../../../records';
import type {
  Cursor,
  EnrollOptions,
  LearnerKey,
  RosterPage,
  RosterPart,
  RosterRow,
  Row,
} from '../../contract';
import type { Cloud } from '../core/cloud';
import { distinctIds, inChunks, joined } from '../core/lists';
import type { Room } from '../core/operations';
import type { Database } from '../platform/database';

const personMark = 'person:';
const unnamed = 'Học viên';

/**
 * A key is an account's uid unless it has the mark: "person:pe-dung" becomes `personId` "pe-dung",
 * while "demo-hv-a" becomes `studentUid`.
 */
function named(key: LearnerKey) {
  const given = text(key);
  return given.startsWith(personMark) ? { personId: given.slice(personMark.length) } : { studentUid: given };
}

/**
 * A `personId` in `extra` wins over one from the key, which is why it is spread last. Beside the
 * key of an account, both ids are sent. An empty key adds no field.
 */
function learnerOf(key: LearnerKey, extra?: EnrollOptions) {
  return { ...extra, ...(key && named(key)), ...(extra?.personId && { personId: extra.personId }) };
}

export function enrolment(cloud: Cloud) {
  async function nameOf(db: Database, uid: string, personId: string): Promise<string> {
    // A refused or failed read counts as no account, so that one row cannot make the whole roster
    // fail.
    const account = await db.users
      .doc(uid)
      .read()
      .catch(() => null);
    const name = account?.name || account?.email;
    // The email stands in for a missing name. A teacher stops here with an empty name, which is
    // the sign by which `withNames` finds the rows to ask about.
    if (name || !personId || !cloud.isAdmin) return text(name);
    // For an admin, a person without a name shows as their id. A failed read gives an empty text
    // instead, which the roster turns into the general word for a learner.
    return db.people
      .doc(personId)
      .read()
      .then(
        (person) => person?.name || personId,
        () => '',
      );
  }

  async function rosterRow(db: Database, stored: Row<Enrollment>): Promise<RosterRow> {
    const personId = text(stored.personId);
    // Someone without an account goes by their person id, and by the enrolment's id if that is
    // missing too.
    const uid = stored.uid || personId || stored.id;
    return {
      uid,
      personId,
      enrollId: stored.id,
      status: stored.status,
      effectiveFrom: text(stored.effectiveFrom),
      endedAt: text(stored.endedAt),
      name: await nameOf(db, uid, personId),
    };
  }

  async function pagedNames(classId: string, part: RosterPart): Promise<[enrollId: string, name: string][]> {
    const names: [string, string][] = [];
    let after: Cursor = '';
    // Pages are read until the server sends no further cursor. If one fails, the names gathered so
    // far are lost with it, and the repeat in `withNames` begins at the first page.
    do {
      const { rows, next }: RosterPage = await cloud.data.classRosterPage(classId, part, '', after);
      names.push(...rows.map(({ enrollId, name }): [string, string] => [enrollId, name]));
      after = next;
    } while (after);
    return names;
  }

  /** Only the office may read a person without an account, so the server tells their teacher the name. */
  async function withNames(classId: string, rows: readonly RosterRow[]): Promise<RosterRow[]> {
    // For other roles, or when no name is missing, this is empty and the server is not asked.
    const nameless = cloud.user?.role === 'gv' ? rows.filter(({ name }) => !name) : [];
    // Each part is asked for once, however many rows need it: two nameless active rows and one
    // withdrawn give two asks, "current" and "history". Any status but active counts as history.
    const parts = new Set(nameless.map(({ status }) => (status === 'active' ? 'current' : 'history')));
    const ask = (part: RosterPart) => pagedNames(classId, part);
    // Once more where the line breaks. Without an answer the roster still opens, and has the names when it is next read.
    const answers = [...parts].map((part) => ask(part).catch(() => ask(part).catch(() => [])));
    // Names are matched by enrolment, the one id that the server's rows and the roster's rows
    // share here.
    const names = new Map((await Promise.all(answers)).flat());
    return rows.map((row) => ({ ...row, name: row.name || names.get(row.enrollId) || unnamed }));
  }

  return {
    async roster(classId) {
      const db = cloud.needDb();
      // Without a class there is no query, and the roster is empty.
      const enrolments = classId ? await db.enrollments.equal({ classId }).rows() : [];
      const rows = await Promise.all(enrolments.map((stored) => rosterRow(db, stored)));
      const all = await withNames(classId, rows);
      // `all` holds the current learners as well as the former ones.
      return { current: all.filter(({ status }) => status === 'active'), all };
    },

    classRosterPage: (classId, part, q, after) =>
      cloud.data.callReadOp('classRosterPage', {
        classId,
        part: part || 'current',
        q: text(q),
        after: after || '',
      }),

    async listEnrollments() {
      const { enrollments } = cloud.needDb();
      return cloud.isAdmin ? enrollments.rows() : [];
    },

    async listEnrollmentsFor(ids) {
      const { enrollments } = cloud.needDb();
      if (!cloud.isAdmin) return [];
      const by = (field: 'uid' | 'personId') =>
        inChunks(distinctIds(ids), (chunk) => enrollments.where(field, 'in', chunk).rows());
      // The ids may belong to accounts or to persons, so both fields are searched.
      return joined(by('uid'), by('personId'));
    },

    enrollStudent: (classId, key, extra) =>
      cloud.data.callTrustedOp('enrollStudent', { classId: text(classId), ...learnerOf(key, extra) }),

    unenrollStudent: (classId, key, status, extra) =>
      cloud.data.callTrustedOp('unenrollStudent', {
        classId: text(classId),
        status: status || 'withdrawn',
        ...learnerOf(key, extra),
      }),

    // Here the key is spread last and wins over `extra`, unlike in the two calls above.
    transferStudent: (fromClassId, toClassId, key, extra) =>
      cloud.data.callTrustedOp('transferStudent', { fromClassId, toClassId, ...extra, ...named(key) }),

    enrollPreview: (classId, keys, clashTo, clashThrough, fromClassId) =>
      cloud.data.callReadOp('enrollPreview', {
        classId,
        keys: keys ?? [],
        clashTo: text(clashTo),
        clashThrough: text(clashThrough),
        fromClassId: text(fromClassId),
      }),
  } satisfies Room;
}
