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
 * The sessions of the class whose number no other may get, since rolls and logs are kept by class and number. One that is
 * cancelled, or never got a number, has that of its records; a make-up's are kept apart.
 */
export async function sessionsWithNumber(
  data: DataOperations,
  classId: ClassRecord['code'],
): Promise<Row<Session>[]> {
  const sessions = await sessionsOfClass(data, classId);
  const loose = sessions.filter(
    ({ status, contentSessionNo, makeupOf }) => !makeupOf && (status === 'cancelled' || !contentSessionNo),
  );
  const { logs, att } = await data.recordsForSessions(
    classId,
    loose.map(({ id }) => id),
  );
  const recorded = [...logs, ...att].flatMap(({ sessionId, sessionNo }) => {
    const session = loose.find(({ id }) => id === sessionId);
    return session ? [{ ...session, contentSessionNo: Number(sessionNo) }] : [];
  });
  return [...sessions.filter(({ status }) => status !== 'cancelled'), ...recorded];
}

export const numberTaken = (no: number): string => `Nội dung buổi ${no} đã gắn cho buổi khác của lớp.`;
