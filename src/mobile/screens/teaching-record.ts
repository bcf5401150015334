import type { SessionView } from '../../runtime/phone';
import { isLogOf, lessonNo, recordContext } from '../model/session-facts';
import type { View } from './screen';

/** What stands recorded of a session, so that nobody records it twice. */
export interface TeachingRecord {
  /** The learners who have a mark. */
  readonly marked: number;
  readonly isLogged: boolean;
}

export async function teachingRecord(view: View, session: SessionView): Promise<TeachingRecord> {
  const { runtime, model } = view;
  // Where marks can't be read, as a substitute's on the read-only window, the way to them still stands.
  const marks = await runtime
    .read('attendanceOf', session.classId, lessonNo(session) ?? 0, recordContext(session))
    .catch(() => ({}));
  return {
    marked: Object.values(marks).filter(({ status }) => status).length,
    isLogged: model.logs.some((log) => isLogOf(log, session)),
  };
}
