/** The actor's classes. A substitute is granted single sessions, never the class that they belong to. */

import { isStaffRole } from '../../common/centre/staff-role';
import { finite } from '../../common/number';
import { fields, isRecord, list } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRow, DataOperations, SignedUser } from '../contract';
import type { Reading } from './actor';
import type { Ground } from './ground';
import { CLASS_SCOPE_MESSAGE, SUBSTITUTE_CLASS_READ_MESSAGE } from './policy';

/**
 * Blanks and repeats go, and the order of first appearance stays: `['B2', 'A1', '', 'B2']` gives
 * B2, A1.
 */
function cleanIds(values: unknown): string[] {
  return [...new Set(list(values).map(trimmed).filter(Boolean))];
}

/**
 * Asks the cloud layer, since the patched `myClasses` calls this function and would call itself
 * without end. The answer therefore holds no substitute classes.
 */
export function baseClasses({ cloud }: Ground, reading: Reading): Promise<ClassRow[]> {
  return reading.list(cloud.myClasses());
}

/** Asked for no class, the cloud gives a teacher the sessions that name them. */
export async function assignedSessions({ cloud }: Ground, reading: Reading) {
  // The filter keeps only sessions whose `staffUid` is the actor, whatever else the cloud sends
  // along.
  const sessions = await reading.list(cloud.listSessionsRange('', '', []));
  return sessions.filter(({ staffUid }) => staffUid === reading.actor?.uid);
}

/** The classes that a read of a whole class may go over: the requested one, else all. */
export async function readableClasses(
  { patched }: Ground,
  reading: Reading,
  requested: string,
): Promise<readonly ClassRow[]> {
  // The patched list marks substitute classes, which lets the code below tell them from classes
  // that the actor doesn't have.
  const classes = await reading.guardActor(patched.myClasses());
  if (!Array.isArray(classes))
    reading.refuse('quilo/provider-contract', 'OEAuth.myClasses không trả về danh sách lớp hợp lệ.');
  // The first row of an id wins. As `myClasses` puts regular classes before substitute ones, a
  // full class is not hidden by a later entry. One row without an id refuses the whole read.
  const scope = new Map<string, ClassRow>();
  for (const row of classes) {
    const id =
      trimmed(row?.id) ||
      reading.refuse('quilo/provider-contract', 'OEAuth.myClasses trả về lớp thiếu mã định danh.');
    if (!scope.has(id)) scope.set(id, { ...row, id });
  }
  // Without a request, substitute classes are left out silently; a request for one is refused with
  // its own code, and an unknown class as not permitted.
  if (!requested) return [...scope.values()].filter(({ sessionOnly }) => !sessionOnly);
  const found = scope.get(requested) ?? reading.refuse('permission-denied', CLASS_SCOPE_MESSAGE);
  if (found.sessionOnly) reading.refuse('quilo/substitute-data-unavailable', SUBSTITUTE_CLASS_READ_MESSAGE);
  return [found];
}

export function classReads(ground: Ground) {
  const { cloud, patched, begin, answers } = ground;

  /** Learners and parents may not read a teacher's record, so nobody asks for them. */
  async function teacherOf(uid: string, actor: SignedUser) {
    const unnamed = actor.role === 'gv' ? 'Giáo viên đã phân công' : 'Giáo viên';
    if (uid === actor.uid) return { uid, name: actor.name || unnamed };
    const isStaff = isStaffRole(actor.role);
    // A record that can't be read costs only the name: the fallback stands in, and the summary
    // still arrives.
    const record = isStaff ? await patched.userOf(uid).catch(() => null) : null;
    return { uid, name: record?.name || unnamed };
  }

  return {
    async myClasses() {
      const reading = begin('myClasses');
      const { role } = reading.needActor();
      const classes = await baseClasses(ground, reading);
      if (role !== 'gv') return classes;
      const sessions = await assignedSessions(ground, reading);
      // With regular class A1 and sessions in A1, B2 and B2, only B2 is added, once, and marked
      // `sessionOnly`.
      const substituted = cleanIds(sessions.map(({ classId }) => classId)).filter(
        (id) => !classes.some((row) => text(row?.id) === id),
      );
      return [
        ...classes,
        ...substituted.map((id) => ({ id, code: id, programName: 'Buổi dạy thay', sessionOnly: true })),
      ];
    },

    async listSessionsRange(from, to, classIds) {
      const reading = begin('listSessionsRange');
      const { role } = reading.needActor();
      const given = cleanIds(classIds);
      // Only an administrator's empty list goes on as given. For others it is filled with their
      // regular classes, without those they merely substitute in. If they have none, the cloud is
      // still asked with an empty list.
      const ids =
        given.length > 0 || role === 'admin'
          ? given
          : cleanIds((await baseClasses(ground, reading)).map((row) => row?.id));
      return reading.list(cloud.listSessionsRange(from, to, ids));
    },

    async mobileClassSummary(given) {
      const reading = begin('mobileClassSummary');
      const actor = reading.needActor('Đăng nhập bằng tài khoản đang hoạt động trước khi đọc dữ liệu.');
      const classId = text(given) || reading.refuse('quilo/bad-argument', 'Thiếu mã lớp.');
      const found =
        (await reading.guardActor(patched.myClasses())).find((row) => text(row?.id) === classId) ??
        reading.refuse('permission-denied', CLASS_SCOPE_MESSAGE);
      // A substitute may not read the whole class, so progress stays null and the actor is the
      // only teacher named. This returns before the curriculum and sessions are asked for.
      if (found.sessionOnly) {
        return {
          classId,
          done: null,
          total: null,
          teachers: [{ uid: actor.uid, name: actor.name || 'Giáo viên' }],
        };
      }
      // Shared answers are keyed by their arguments. With the empty list, summaries of ten classes
      // ask the same question and cost one session read; with `[classId]` they would cost ten.
      const [curriculum, sessions] = await reading.guardActor(
        Promise.all([
          found.programId ? patched.getCurriculum(found.programId) : null,
          // One answer for all classes, where the others are asked for too.
          patched.listSessionsRange('', '', answers.areShared ? [] : [classId]),
        ]),
      );
      const { staffUids, staffUid, teacherUid, done = null } = fields(found);
      // With a teacher's own sessions of other classes, which the cloud adds to every answer, they would teach this one too.
      const ofClass = sessions.filter((session) => session.classId === classId);
      // The order of the sources is the order of the teachers shown: the class's own staff first,
      // then whoever appears only in its sessions. A uid found in several places counts once.
      const uids = cleanIds([
        ...list(staffUids),
        staffUid,
        teacherUid,
        ...ofClass.map((session) => session.staffUid),
      ]);
      // `teacherOf` makes no actor check of its own, so this guard covers all the names together.
      const teachers = await reading.guardActor(Promise.all(uids.map((uid) => teacherOf(uid, actor))));
      return { classId, done: finite(done), total: sessionCountOf(curriculum), teachers };
    },
  } satisfies Partial<DataOperations>;
}

function sessionCountOf(curriculum: unknown): number | null {
  // A list of sessions counts by length and a keyed record by its keys, so `{ s1, s2 }` gives 2.
  // `sessionCount` is used only when neither is there; an empty list gives 0 and doesn't fall back
  // to it.
  const { sessions, sessionCount = null } = fields(curriculum);
  if (Array.isArray(sessions)) return sessions.length;
  return isRecord(sessions) ? Object.keys(sessions).length : finite(sessionCount);
}
