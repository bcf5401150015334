/** What belongs to one session. A substitute learns who is in the room, and nothing of the class's records. */
import { fields, list } from '../../common/record';
import { text } from '../../common/text';
import type { DataOperations, RecordContext, SessionLearner } from '../contract';
import type { Reading } from './actor';
import { assignedSessions, baseClasses } from './classes';
import type { Ground } from './ground';
import { SUBSTITUTE_READ_MESSAGE } from './policy';

/**
 * `patched` holds the operations with the policy already applied, `cloud` the backend's own. The
 * roster is put together from `patched` reads, so each part of it has passed its own scope check.
 */
export function sessionRecords(ground: Ground) {
  const { cloud, patched, cloudHas, begin } = ground;

  /** Whatever passes here is the backend's to decide. */
  async function refuseSubstitute(reading: Reading, classId: string, context?: RecordContext): Promise<void> {
    const sessionId = text(context?.sessionId || context?.makeupSid);
    // Only a teacher who names both a session and a class can be reading as a substitute; every
    // other read goes on unrefused.
    if (reading.actor?.role !== 'gv' || !sessionId || !classId) return;
    // A teacher's own class settles it before the assigned sessions are needed: 'A' passes
    // whatever session is named with it.
    if ((await baseClasses(ground, reading)).some((row) => text(row?.id) === classId)) return;
    const sessions = await assignedSessions(ground, reading);
    // Both ids must belong to the same session. With 's1' held in 'SUB', reading 'SUB' for 's1' is
    // refused here.
    if (sessions.some((session) => session.id === sessionId && session.classId === classId)) {
      reading.refuse('quilo/read-scope-unavailable', SUBSTITUTE_READ_MESSAGE);
    }
  }

  function recordRead(name: 'sessionLog' | 'attendanceOf') {
    return async (...given: Parameters<DataOperations['sessionLog']>) => {
      // A backend without this operation gives null, which a page can show as no record, and not
      // an error.
      if (!cloudHas(name)) return null;
      const reading = begin(name);
      const [classId, , context] = given;
      await refuseSubstitute(reading, text(classId), context);
      return reading.guardActor<unknown>(cloud[name](...given));
    };
  }

  async function substituteRoster(reading: Reading, sessionId: string, classId: string) {
    const context = fields(await reading.guardActor(patched.callReadOp('subSessionContext', { sessionId })));
    const session = fields(context.session);
    // The server's answer must repeat both ids. A missing one fails the comparison too, so no
    // learners are returned for a session that cannot be confirmed.
    if (text(session.id) !== sessionId || text(session.classId) !== classId) {
      reading.refuse(
        'quilo/scope-mismatch',
        'Máy chủ trả về phạm vi buổi học không khớp hoặc thiếu mã buổi/lớp.',
      );
    }
    const current = list(context.students)
      .map(fields)
      .filter(({ uid }) => uid)
      .map(
        ({ uid, name }): SessionLearner => ({
          uid: text(uid),
          name: text(name) || 'Học viên',
          enrollId: text(uid),
          status: 'active',
        }),
      );
    // `all` is a copy, so sorting or changing one list leaves the other alone.
    return { current, all: [...current] };
  }

  return {
    sessionLog: recordRead('sessionLog'),
    attendanceOf: recordRead('attendanceOf'),

    async rosterForSession(given: unknown) {
      const reading = begin('rosterForSession');
      const role = reading.actor?.role;
      if (role !== 'gv' && role !== 'admin')
        reading.refuse('permission-denied', 'Chỉ giáo viên hoặc quản trị được đọc danh sách buổi học.');
      // `refuse` throws, so after the `||` the id is known to be a non-empty string.
      const sessionId = text(given) || reading.refuse('quilo/bad-argument', 'Thiếu mã buổi học.');
      const session = await reading.guardActor(patched.sessionById(sessionId));
      const classId =
        (session?.id === sessionId && text(session.classId)) ||
        reading.refuse('permission-denied', 'Buổi học không còn trong phạm vi tài khoản.');
      const classes = await reading.guardActor(patched.myClasses());
      // `myClasses` also lists the classes of substitute sessions, marked `sessionOnly`. Without
      // that test a substitute would be sent to the full class roster.
      if (classes.some((row) => text(row?.id) === classId && !row.sessionOnly))
        return reading.guardActor(patched.roster(classId));
      // An admin has no substitute's way in: a class outside the admin's list ends here.
      if (role === 'admin')
        reading.refuse('permission-denied', 'Lớp không nằm trong phạm vi quản trị hiện tại.');
      return substituteRoster(reading, sessionId, classId);
    },
  };
}
