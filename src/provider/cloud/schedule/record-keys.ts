/** A make-up's log and attendance lie apart from those of the regular session with the same number. */
import type { Session } from '../../../records';
import type { FormNumber, RecordContext } from '../../contract';
import { progressRules, scheduleRules } from '../core/rules';

type Makeup = Pick<Partial<Session>, 'id' | 'makeupOf'> | null;

/** A reader names only the make-up's id, and that is all that the keys are made of. */
export const makeupIn = (context?: RecordContext): Makeup =>
  context?.makeupSid ? { id: context.makeupSid, makeupOf: 'another' } : null;

export function logKey(classId: string, sessionNo: FormNumber, makeup: Makeup): string {
  return makeup
    ? scheduleRules().logIdFor(classId, sessionNo, makeup)
    : progressRules().sessionLogId(classId, sessionNo);
}

export function attendanceKey(classId: string, sessionNo: FormNumber, uid: string, makeup: Makeup): string {
  return makeup
    ? scheduleRules().attIdFor(classId, sessionNo, uid, makeup)
    : progressRules().attendanceId(classId, sessionNo, uid);
}
