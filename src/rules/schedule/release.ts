import { minute } from '../../common/clock';
import { finite } from '../../common/number';
import { filled, type Loose, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Material, Session } from '../../records';
import { byTime } from './order';

/**
 * Learners open the content of a session once that session has ended. The caller passes the sessions of the
 * learner's own classes; classes are not compared here.
 */
export function contentReleased(
  sessions: Rows<Loose<Session>>,
  contentNo: unknown,
  today: string,
  nowMin: number,
): boolean {
  const no = finite(contentNo);
  if (no === null || !Number.isInteger(no) || no < 1 || !today || !Number.isFinite(nowMin)) return false;
  return filled(sessions).some((session) => {
    if (finite(session.contentSessionNo) !== no || !takesPlace(session)) return false;
    const date = text(session.date);
    return date !== '' && (date < today || (date === today && minute(session.endMin) <= nowMin));
  });
}

/** A session with the status `moved` blocks its place in the timetable, but nobody is taught in it. */
function takesPlace({ status }: Loose<Session>): boolean {
  return status !== 'cancelled' && status !== 'moved';
}

type MaterialRow = Loose<Pick<Material, 'sessionNo' | 'alsoSessionNos'>>;

export function materialReleased(
  material: MaterialRow | null | undefined,
  sessions: Rows<Loose<Session>>,
  today: string,
  nowMin: number,
): boolean {
  const nos = [material?.sessionNo, ...list(material?.alsoSessionNos)];
  return nos.some((no) => contentReleased(sessions, no, today, nowMin));
}

export function releasedRows<T extends MaterialRow>(
  materials: Rows<T>,
  sessions: Rows<Loose<Session>>,
  today: string,
  nowMin: number,
): T[] {
  return filled(materials).filter((row) => materialReleased(row, sessions, today, nowMin));
}

/** The next session to begin; one that is running is no longer next. */
export function nextUpcoming<T extends Loose<Session>>(
  sessions: Rows<T>,
  today: unknown,
  nowMin?: number | null,
): T | null {
  const from = { date: text(today), startMin: finite(nowMin) ?? 0 };
  const upcoming = filled(sessions).filter(
    (session) => session.classId && session.date && takesPlace(session) && byTime(session, from) >= 0,
  );
  return upcoming.sort(byTime)[0] ?? null;
}
