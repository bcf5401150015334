/*
 * Answers which classes a person sees, from a source chosen by role: an admin reads the
 * collection, a teacher asks the server page by page, and a learner or parent goes through
 * enrolments. Where a right is lacking, most reads give an empty or null answer, while the paged
 * list throws. Lists of ids are made distinct and queried in chunks, because Firestore limits how
 * many values one `in` or `array-contains-any` filter takes.
 */
import { runningFirst } from '../../../common/centre/class-status';
import { isNumber } from '../../../common/number';
import { filled } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { ClassFilters, ClassRow, TeacherClassesPage } from '../../contract';
import type { Cloud } from '../core/cloud';
import { distinctIds, inChunks, joined, pageSize } from '../core/lists';
import type { Room } from '../core/operations';
import type { Database } from '../platform/database';

/**
 * At 100 classes asked for per page, a teacher's list ends at 1000 even if the server has more.
 */
const mostTeacherPages = 10;

function matching(db: Database, { programId, status, staffUid, q }: ClassFilters) {
  // The search text is trimmed and put in capitals, so " way" looks for codes that start with
  // "WAY".
  return db.classes
    .filter({ programId, status })
    .whereGiven('staffUids', 'array-contains', trimmed(staffUid))
    .startsWith('code', trimmed(q).toUpperCase());
}

/** A learner's classes, each with how far this learner has come in it. */
async function classesFromEnrollments(db: Database, uid: string): Promise<ClassRow[]> {
  // The uid is empty for a parent who has chosen no child. They get no classes, and no query runs.
  if (!uid) return [];
  const active = (await db.enrollments.equal({ uid }).rows()).filter(({ status }) => status === 'active');
  const classes = active.map(async (enrolment) => {
    const found = await db.classes.doc(text(enrolment.classId)).read();
    // An enrolment can outlive its class. The null is dropped below, so one deleted class does not
    // spoil the list.
    if (!found) return null;
    // The learner's own progress wins, even at 0: with 0 in the enrolment and 12 in the class,
    // `done` is 0. For programme and level it is the other way round, and the enrolment only fills
    // what the class leaves empty.
    const done = enrolment.done ?? found.done;
    const programId = found.programId || enrolment.programId;
    const level = found.level || enrolment.level;
    return {
      ...found,
      ...(isNumber(done) && { done }),
      ...(programId && { programId }),
      ...(level && { level }),
    };
  });
  return runningFirst(filled(await Promise.all(classes)));
}

export function classReads(cloud: Cloud) {
  return {
    async myClasses() {
      const db = cloud.needDb();
      // This must come before the staff test, because `isStaff` is true for an admin too.
      if (cloud.isAdmin) return db.classes.orderBy('code').rows();
      if (cloud.isStaff) return [...(await cloud.data.gvMyClassesAll()).rows];
      return classesFromEnrollments(db, cloud.learnerUid);
    },

    /** From the server, because a teacher's right to a class depends on the dates of their term. */
    async gvMyClassesAll() {
      const pages: TeacherClassesPage[] = [];
      let after = '';
      do {
        const page = await cloud.data.callReadOp('gvMyClasses', { after, limit: 100 });
        pages.push(page);
        // The next page starts after the last id of this one. A page that promises more but has no
        // rows gives an empty id, which ends the loop.
        after = page.more ? text(page.rows?.at(-1)?.id) : '';
      } while (after && pages.length < mostTeacherPages);
      const nextChangeAtMs =
        pages
          .map((page) => page.nextChangeAtMs)
          .filter(isNumber)
          .at(-1) ?? null;
      // The server's clock is taken from the first page, so the wait counts from the start of the
      // whole read. `watchTeacherClasses` subtracts the time its ask took, which fits only that
      // starting point.
      const nowMs = pages.map((page) => page.nowMs).find(isNumber) ?? null;
      // Both times are the server's, so a wrong clock on the device does no harm. A change at
      // 50,000 read at 38,000 gives 12,000; one already past gives 0, and an unknown time gives
      // null.
      const waitMs = nextChangeAtMs === null || nowMs === null ? null : Math.max(0, nextChangeAtMs - nowMs);
      return { rows: pages.flatMap((page) => page.rows ?? []), nextChangeAtMs, nowMs, waitMs };
    },

    async listClassesPage(filters = {}) {
      const db = cloud.needAdmin('Chỉ quản trị xem toàn bộ danh mục lớp.');
      // The id settles the order of rows with equal codes, so that a cursor marks one exact place
      // between pages.
      const ordered = matching(db, filters).orderBy('code').orderBy('id');
      const page = await ordered.after(filters.cursor).page(pageSize(filters.limit));
      return { ...page, search: trimmed(filters.q) !== '' };
    },

    async countClasses(filters = {}) {
      const db = cloud.needDb();
      // Null says that the number is not told, which differs from a count of 0.
      return cloud.isAdmin ? matching(db, filters).count() : null;
    },

    async classesByIds(ids) {
      const { classes } = cloud.needDb();
      return inChunks(distinctIds(ids), (chunk) => classes.where('id', 'in', chunk).rows());
    },

    async classesOfStaff(uids) {
      const { classes } = cloud.needDb();
      if (!cloud.isAdmin) return [];
      const naming = (field: 'staffUids' | 'formerStaffUids') =>
        inChunks(distinctIds(uids), (chunk) => classes.where(field, 'array-contains-any', chunk).rows());
      // Former staff are kept in a field of their own, so the answer also has the classes these
      // people have left.
      return joined(naming('staffUids'), naming('formerStaffUids'));
    },

    async classesOfStudent(uid) {
      const db = cloud.needDb();
      // Anyone but an admin gets classes only for the learner whose records they read now; for
      // another uid the list is empty.
      return cloud.isAdmin || uid === cloud.learnerUid ? classesFromEnrollments(db, uid) : [];
    },

    async classSeatsFor(classIds) {
      const { aggClassSeats } = cloud.needDb();
      if (!cloud.isAdmin) return {};
      const seats = await inChunks(distinctIds(classIds), (chunk) =>
        aggClassSeats.where('classId', 'in', chunk).rows(),
      );
      // A class without a seats row is absent here rather than 0. An `active` that is no number
      // counts as 0.
      return Object.fromEntries(seats.map(({ classId, active }) => [text(classId), Number(active) || 0]));
    },

    async classAudience(classId) {
      const learners = (await cloud.needDb().classes.doc(classId).read())?.studentUids;
      // Null means that the class or its list could not be found; an empty list gives 0.
      return { hv: Array.isArray(learners) ? learners.length : null };
    },
  } satisfies Room;
}
