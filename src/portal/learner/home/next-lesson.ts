/** The home page's sun panel. */

import { dayFirst } from '../../../common/words';
import { classIdOf } from '../../frame/rights/class-rows';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import { LMS_STUDENT } from '../../kit/tables/learner';
import type { Portal } from '../../portal';
import { homeCourse, type Learner } from '../context';
import { builtInLessons } from '../course/course';
import { nextPlace } from '../course/lessons';
import { sampleProgress } from '../sample';

interface NextLesson {
  readonly headline: string;
  readonly when: string;
  readonly note: string;
  readonly isToday?: boolean;
  readonly error?: string;
  /** Absent when there is no next lesson. */
  readonly open?: (event?: Event) => void;
}

export function nextLesson(learner: Learner): NextLesson {
  if (learner.mode === 'waiting') return { headline: '—', when: '', note: '' };
  return learner.mode === 'live' ? nextScheduled(learner) : nextOfSample(learner);
}

const DAYS_AHEAD = 28;

/** Not the timetable's week: on a Sunday that holds nothing more, and the learner may have leafed to another. */
const sessionsAhead = keyedLoad({
  ask: async (data, { from, to, ids }: { from: string; to: string; ids: readonly string[] }) =>
    // Without a class, an administrator would be answered the whole centre's.
    ids.length > 0 ? data.listSessionsRange(from, to, ids) : [],
  failure: (error) => reasonOf(error, 'Không tải được lịch.'),
});

export function wantSessionsAhead({ page, mode, classes, rules: { schedule } }: Learner): void {
  const from = schedule.todayVn();
  const days = { from, to: schedule.addDays(from, DAYS_AHEAD), ids: classes.map(classIdOf) };
  sessionsAhead(page).want(mode === 'live' ? days : null);
}

/** What was read stays until the answer has come. */
export const rereadSessionsAhead = (page: Portal): void => void sessionsAhead(page).reload();

function nextScheduled({ page, classes, rules: { schedule } }: Learner): NextLesson {
  const { answer, error } = sessionsAhead(page);
  if (!answer) return { headline: error ? '—' : 'Đang xem lịch…', when: '', note: '', error };
  // A class that was just lost goes at once, before the sessions are read again.
  const ids = classes.map(classIdOf);
  const own = answer.filter(({ classId = '' }) => ids.includes(classId));
  const today = schedule.todayVn();
  const session = schedule.nextUpcoming(own, today, schedule.nowMinVn());
  if (!session) {
    const note = 'Khi có buổi đã xếp, nội dung buổi sẽ hiện ở đây.';
    return { headline: 'Chưa có lịch học tiếp theo', when: '', note };
  }
  const room = page.roomLabel(session);
  return {
    headline: `${session.classId} · ${dayFirst(session.date)}`,
    when: schedule.slotLabel(session.startMin, session.endMin) + (room && ` · ${room}`),
    note: session.contentSessionNo ? `Nội dung buổi ${session.contentSessionNo} theo lộ trình.` : '',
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
