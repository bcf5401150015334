/** How far the invented learner has come. */
import { levelOf } from '../kit/tables/curriculum';
import { LMS_ENROLL, type SampleEnrolment } from '../kit/tables/learner';
import type { Learner } from './context';

export const enrolmentLabels: Readonly<Record<SampleEnrolment['status'], string>> = {
  active: 'Đang học',
  done: 'Đã hoàn thành',
  next: 'Khóa tiếp theo',
};

export function sampleProgress({ rules }: Learner, code: string) {
  const enrolment = LMS_ENROLL.find((row) => row.code === code);
  const sessions = levelOf(code)?.sessions;
  const done = (enrolment?.status === 'done' ? sessions : null) ?? enrolment?.done ?? 0;
  return {
    enrolment,
    done,
    /** Null for a course that declares no number of sessions. */
    percent: rules.classes.progressPct(done, sessions),
    label: rules.classes.progressCountLabel(done, sessions),
  };
}
