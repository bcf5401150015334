/** The home page's sun panel. */

import { dayFirst } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { classIdOf } from '../../frame/rights/class-rows';
import { sessionsAhead } from '../../kit/next-session';
import { LMS_STUDENT } from '../../kit/tables/learner';
import { homeCourse, type Learner, type LearnerClass } from '../context';
import { builtInLessons } from '../course/course';
import { nextPlace } from '../course/lessons';
import { sampleProgress } from '../sample';

interface NextLesson {
  readonly headline: string;
  readonly when: string;
  readonly note: string;
  /** Whose lesson it is: a learner may have several classes. */
  readonly class?: LearnerClass | undefined;
  /** Absent when there is no next lesson. */
  readonly open?: (event?: Event) => void;
}

export function nextLesson(learner: Learner): NextLesson {
  if (learner.mode === 'waiting') return { headline: '—', when: '', note: '' };
  return learner.mode === 'live' ? nextScheduled(learner) : nextOfSample(learner);
}

function nextScheduled({ page, classes, rules: { schedule } }: Learner): NextLesson {
  const { answer, error } = sessionsAhead(page);
  if (!answer) return { headline: error ? '—' : 'Đang xem lịch…', when: '', note: '' };
  // A class that was just lost goes at once, before the sessions are read again.
  const classOf = ({ classId }: Row<Session>) => classes.find((row) => classIdOf(row) === classId);
  const session = schedule.nextUpcoming(answer.filter(classOf), schedule.todayVn(), schedule.nowMinVn());
  if (!session) {
    const note = 'Khi có buổi đã xếp, nội dung buổi sẽ hiện ở đây.';
    return { headline: 'Chưa có lịch học tiếp theo', when: '', note };
  }
  const room = page.roomLabel(session);
  return {
    headline: `${session.classId} · ${dayFirst(session.date)}`,
    when: schedule.slotLabel(session.startMin, session.endMin) + (room && ` · ${room}`),
    note: 'Buổi này lấy từ lịch đã xếp, không lấy từ danh sách bài trong khóa.',
    class: classOf(session),
    open: () => page.moChiTietBuoi(session, 'oe-next-open'),
  };
}

function nextOfSample(learner: Learner): NextLesson {
  const { page } = learner;
  const { level } = LMS_STUDENT;
  const lessons = builtInLessons(level);
  const place = nextPlace(lessons, sampleProgress(learner, level).done);
  const { no, unit = '', sb = '' } = lessons[place] ?? {};
  if (!no) return { headline: 'Buổi tiếp theo', when: '', note: '' };
  return {
    headline: `${page.sessionItemLabel(no)} · ${homeCourse(learner).name}`,
    when: unit,
    note: page.tidyText(sb),
    open: page.openSession(level, place),
  };
}
