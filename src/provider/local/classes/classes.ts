/*
 * Answers which classes a user sees and who learns in them. Classes are picked either by ids that
 * the rights supply or through `core.scope`, while rosters join enrolments with the names of
 * accounts and people. Operations that need one another go through `core.call`, so a replacement
 * in the operations table is used here too. Where access is lacking, the answer is mostly an empty
 * list or object; `classesOfStudent` throws instead.
 */
import { runningFirst } from '../../../common/centre/class-status';
import { fields, list } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { DataOperations, RosterPageRow } from '../../contract';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';

/** Classes and who learns in them. */
export function classReads(core: Core) {
  const { rights } = core;

  // The rows come in the order of the store, not of `ids`. Unknown ids vanish and repeated ones
  // yield one row.
  const classesAmong = (ids: readonly string[]) => {
    const wanted = new Set(ids);
    return core.rows('classes', (_, id) => wanted.has(id));
  };

  const classesOfLearner = (uid: unknown) => runningFirst(classesAmong(rights.classIdsFor(uid)));

  // Classes hold their teachers as a list, so `staffUid` is a membership test on the rows that
  // `scope` has already let through.
  const filtered = (filters: unknown) => {
    const { staffUid } = fields(filters);
    const found = core.scope('classes', fields(filters));
    return staffUid ? found.filter((row) => list(row.staffUids).includes(staffUid)) : found;
  };

  // `all` keeps learners who have left or paused, and `current` holds the active ones. An empty
  // class id gives two empty lists without asking `scope`.
  const roster = (classId: string) => {
    const enrolled = classId ? core.scope('enrollments', { classId }) : [];
    const all = enrolled.map((row) => rosterRow(core, row));
    return { current: all.filter((row) => row.status === 'active'), all };
  };

  return {
    async myClasses() {
      const { user } = core.state;
      if (user?.role === 'hv') return classesOfLearner(user.uid);
      if (user?.role !== 'ph') return classesAmong(rights.myClassIds());
      // The selected child is checked against the parent's children at each call, so a selection
      // that no longer belongs to them yields no classes.
      const child = user.selectedStudentUid;
      return rights.childIds().includes(text(child)) ? classesOfLearner(child) : [];
    },
    async gvMyClassesAll() {
      return { rows: await core.call('myClasses'), waitMs: null };
    },
    async classesOfStudent(uid) {
      if (!rights.allowedStudent(uid)) throw refusal('Không có quyền.');
      return classesOfLearner(uid);
    },
    // Ids that the user may not open are left out silently instead of failing the whole request.
    classesByIds: async (ids) =>
      classesAmong(
        list(ids)
          .map(text)
          .filter((id) => rights.canClass(id)),
      ),
    listClassesPage: async (filters) => page(filtered(filters), filters),
    countClasses: async (filters) => filtered(filters).length,
    async classesOfStaff(uids) {
      if (!rights.identityAdmin()) return [];
      const wanted = rights.identityIds(uids);
      return core.rows('classes', ({ staffUids, formerStaffUids }) =>
        [...list(staffUids), ...list(formerStaffUids)].some((uid) => wanted.includes(text(uid))),
      );
    },
    async classSeatsFor(classIds) {
      if (!rights.identityAdmin()) return {};
      const ids = rights.identityIds(classIds).filter((id) => core.store.get('classes', id));
      // Each existing class starts at 0, so an empty class answers 0 and an unknown one is absent.
      // The test against `undefined` below lets that 0 count while skipping enrolments of other
      // classes: two active and one withdrawn learner give 2.
      const seats = new Map(ids.map((id) => [id, 0]));
      for (const [, { classId, status }] of core.store.entries('enrollments')) {
        const taken = seats.get(text(classId));
        if (status === 'active' && taken !== undefined) seats.set(text(classId), taken + 1);
      }
      return Object.fromEntries(seats);
    },

    roster: async (classId) => roster(classId),
    async classRosterPage(classId, part, q, after) {
      const { current, all } = roster(classId);
      const parts = new Map([
        ['current', current],
        ['history', all.filter((row) => row.status !== 'active')],
      ]);
      const wanted = fold(q);
      // An unknown `part` falls back to the whole roster. The search narrows the rows but not
      // `active`: with five active learners and two matches, `active` is still 5.
      const found = (parts.get(part) ?? all).filter((row) => fold(row.name).includes(wanted));
      return { ...page(found, { q, after }), active: current.length };
    },
    async classAudience(classId) {
      return { hv: (await core.call('roster', classId)).current.length };
    },

    listEnrollments: async () => core.scope('enrollments'),
    async listEnrollmentsFor(ids) {
      const wanted = new Set<unknown>(list(ids));
      // Both fields are compared because some enrolments name their learner only in `personId`.
      return core.scope('enrollments').filter((row) => wanted.has(row.uid) || wanted.has(row.personId));
    },
  } satisfies Partial<DataOperations>;
}

function rosterRow(core: Core, row: StoredRow<'enrollments'>): RosterPageRow {
  const { store } = core;
  const uid = text(row.uid || row.personId);
  // `enrollStudent` writes the learner's id into both fields, so `personId` may name an account.
  const personId = store.get('users', text(row.personId)) ? '' : text(row.personId);
  const name = store.get('users', uid)?.name || store.get('people', personId)?.name;
  // The key has the form that the enrolment writes accept. For a person without an account,
  // `personId` 'pe-dung' gives `person:pe-dung`; a learner whose `personId` is an account gets the
  // plain uid.
  const key = personId ? `person:${personId}` : uid;
  return { ...row, uid, personId, key, name: text(name) || 'Học viên demo', enrollId: row.id };
}
