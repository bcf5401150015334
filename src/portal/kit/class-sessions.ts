import type { DataOperations, Row } from '../../provider/contract';
import type { ClassRecord, Session } from '../../records';

/** For one class only: the cloud adds to every answer what a teacher teaches in other classes. */
export async function sessionsOfClass(
  data: DataOperations,
  classId: ClassRecord['code'],
): Promise<Row<Session>[]> {
  const sessions = await data.listSessionsRange('', '', [classId]);
  return sessions.filter((session) => session.classId === classId);
}

/**
 * The sessions of the class whose number no other may get, since rolls and logs are kept by class and number. A cancelled one
 * lets go of its number only while nothing is recorded; a make-up's records are kept apart.
 */
export async function sessionsWithNumber(
  data: DataOperations,
  classId: ClassRecord['code'],
): Promise<Row<Session>[]> {
  const sessions = await sessionsOfClass(data, classId);
  const missed = sessions.filter(({ status, makeupOf }) => status === 'cancelled' && !makeupOf);
  const { logs, att } = await data.recordsForSessions(
    classId,
    missed.map(({ id }) => id),
  );
  const recorded = [...logs, ...att].flatMap(({ sessionId, sessionNo }) => {
    const session = missed.find(({ id }) => id === sessionId);
    return session ? [{ ...session, contentSessionNo: Number(sessionNo) }] : [];
  });
  return [...sessions.filter(({ status }) => status !== 'cancelled'), ...recorded];
}

export const numberTaken = (no: number): string => `Nội dung buổi ${no} đã gắn cho buổi khác của lớp.`;
