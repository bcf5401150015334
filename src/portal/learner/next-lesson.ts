/** The home page's sun panel. */
import { classIdOf } from '../frame/rights/class-rows';
import { LMS_STUDENT } from '../kit/tables/learner';
import { homeCourse, type Learner } from './context';
import { builtInLessons } from './course/course';
import { nextPlace } from './course/lessons';
import { sampleProgress } from './sample';

export interface NextLesson {
  readonly headline: string;
  readonly when: string;
  readonly note: string;
  readonly isToday?: boolean;
  /** Absent when there is no next lesson. */
  readonly open?: (event?: Event) => void;
}

export function nextLesson(learner: Learner): NextLesson {
  if (learner.mode === 'waiting') return { headline: '—', when: '', note: '' };
  return learner.mode === 'live' ? nextScheduled(learner) : nextOfSample(learner);
}

function nextScheduled({ page, classes, rules: { schedule } }: Learner): NextLesson {
  const { fbSessions, schedError } = page.state;
  if (!fbSessions) return { headline: 'Đang xem lịch…', when: '', note: '' };
  if (schedError) return { headline: schedError, when: '', note: '' };
  // An administrator's week is that of the whole centre.
  const ids = classes.map(classIdOf);
  const own = fbSessions.filter(({ classId = '' }) => ids.includes(classId));
  const today = schedule.todayVn();
  const session = schedule.nextUpcoming(own, today, schedule.nowMinVn());
  if (!session) {
    const note = 'Khi có buổi đã xếp, nội dung buổi sẽ hiện ở đây.';
    return { headline: 'Chưa có lịch học tiếp theo', when: '', note };
  }
  const place = page.placeShort(session);
  return {
    headline: `${session.classId} · ${session.date?.split('-').reverse().join('/')}`,
    when: schedule.slotLabel(session.startMin, session.endMin) + (place && ` · Phòng ${place}`),
    note: 'Buổi này lấy từ lịch đã xếp, không lấy từ danh sách bài trong khóa.',
    isToday: session.date === today,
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
