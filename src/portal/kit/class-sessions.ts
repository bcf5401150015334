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
