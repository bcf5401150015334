/** The records that decide what the user may see. Each watch listens to the user's own, never to a whole collection. */
import { watchTeacherClasses } from './classes/teacher-watch';
import type { Cloud } from './core/cloud';
import type { Room } from './core/operations';

/**
 * Returned when there is nothing to watch, so callers can call the result to stop without testing
 * it first.
 */
const nothingToStop = () => {};

export function watchers(cloud: Cloud) {
  /** A stopped account is watched too: its page opens again when it is restored. */
  const database = () => (cloud.backend && cloud.user ? cloud.database() : null);

  return {
    watchMyUser(onData, onError) {
      const db = database();
      if (!db) return nothingToStop;
      return db.users.doc(db.uid).watch((row) => {
        // A missing record is passed over, so the page keeps the last user it was given instead of
        // being handed null.
        if (!row) return;
        const { id, ...stored } = row;
        onData({ ...stored, uid: id });
      }, onError);
    },

    watchMyFamilyLinks(onRows, onError) {
      const db = database();
      if (!db || cloud.user?.role !== 'ph') return nothingToStop;
      return db.familyLinks.equal({ parentUid: db.uid }).watch(onRows, onError);
    },

    watchMyMembership(onSnap, onError, options) {
      const db = database();
      const role = cloud.user?.role;
      if (db && role === 'gv') {
        // This watch first asks for the classes and then listens to them one by one, so the whole
        // of it is tied to the sign-out.
        return db.untilSignOut(
          watchTeacherClasses({
            ask: () => cloud.data.gvMyClassesAll(),
            listen: (classId, onAnswer, onRefusal) => db.classes.doc(classId).watch(onAnswer, onRefusal),
            onRows: (rows) => onSnap({ kind: 'classes', rows }),
            onError,
          }),
        );
      }
      // A parent may name the child to follow; without one, or in another role, the learner uid of
      // the cloud is used.
      const uid = (role === 'ph' && options?.studentUid) || cloud.learnerUid;
      if (!db || !uid) return nothingToStop;
      // Tells a parent's page which child the rows belong to. In other roles it is false, and
      // spreading that adds nothing.
      const child = role === 'ph' && { studentUid: uid };
      return db.enrollments
        .equal({ uid })
        .watch((rows) => onSnap({ kind: 'enrollments', rows, ...child }), onError);
    },

    watchCertStamp(studentUid, onChange, onError) {
      const db = database();
      if (!db || !studentUid) return nothingToStop;
      // A missing stamp or one that is not a number counts as 0.
      return db.certStamps.doc(studentUid).watch((stamp) => onChange(Number(stamp?.n) || 0), onError);
    },
  } satisfies Room;
}
