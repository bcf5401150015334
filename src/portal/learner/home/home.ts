import { dotted } from '../../../common/words';
import { classIdOf } from '../../frame/rights/class-rows';
import { sessionsAhead } from '../../kit/next-session';
import { groupOf } from '../../kit/tables/curriculum';
import { LMS_SCHEDULE, LMS_STUDENT } from '../../kit/tables/learner';
import type { Pages, Portal } from '../../portal';
import { homeCourse, type Learner, learnerOf } from '../context';
import { builtInLessons } from '../course/course';
import { isMilestone, type Lesson } from '../course/lessons';
import { attendanceOf, FAILED, gradeText, LOADING, workOf, workPending } from '../figures';
import { topOf } from '../menu';
import { personOf } from '../people';
import { sampleProgress } from '../sample';
import { nextLesson } from './next-lesson';

export const pages: Pages = ['lms'];

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return { learnerHome: learner && homeOf(learner) };
}

export function updated(page: Portal): void {
  const learner = learnerOf(page);
  if (learner) sessionsAhead(page).want(learner.mode === 'live' ? learner.classes.map(classIdOf) : null);
}

function homeOf(learner: Learner) {
  const { page, mode, name } = learner;
  const { homeClass, level, label } = homeCourse(learner);
  const stage = groupOf(level)?.stage;
  const next = nextLesson(learner);
  const milestones = milestonesOf(learner);
  const toClass = homeClass ? page.openLiveClass(homeClass) : page.goPage('lmsCourses');
  const goMyLevel = { live: toClass, sample: page.openLevel(LMS_STUDENT.level), waiting: page.goPage('lms') };
  return {
    name,
    label,
    stage,
    person: personOf(stage),
    greeting: page.state.narrow ? '' : greetingOf(learner),
    banner: page.catalogBanner(),
    top: topOf(page),
    next: {
      ...next,
      hasLesson: next.open !== undefined,
      button: next.open ? 'Mở buổi học' : 'Xem nội dung khóa học',
      go: next.open ?? toClass,
      goCourse: next.class ? page.openLiveClass(next.class) : goMyLevel[mode],
      error: sessionsAhead(page).error,
      retry: sessionsAhead(page).reload,
    },
    // It would lead nowhere until the classes are known.
    goMyLevel: mode === 'waiting' ? null : goMyLevel[mode],
    goSchedule: page.goPage('adminSchedule'),
    sampleSchedule: mode === 'sample' ? LMS_SCHEDULE : [],
    figures: figuresOf(learner),
    work: mode === 'live' ? page.workStatus() : null,
    milestones,
    hasNoMilestone: milestones.length === 0 && homeLessons(learner).length > 0,
  };
}

function greetingOf(learner: Learner): string {
  const { page, mode, role, classes } = learner;
  const { homeClass, programName, name } = homeCourse(learner);
  const { lmsViewErr, lmsViewUid } = page.state;
  if (role === 'admin' && mode !== 'live') {
    const toChoose = 'Chọn một học viên để xem lớp, bài tập và tiến độ.';
    return lmsViewErr || (lmsViewUid ? 'Đang tải hồ sơ học viên…' : toChoose);
  }
  if (mode !== 'live') {
    const count = mode === 'sample' ? sampleProgress(learner, LMS_STUDENT.level).label : 'Đang cập nhật';
    return `Bạn đang học ${name} — ${count}.`;
  }
  if (!homeClass) return `${role === 'admin' ? 'Học viên này' : 'Bạn'} chưa ghi danh lớp nào.`;
  const opening = role === 'admin' ? 'Đang xem hồ sơ chỉ đọc ·' : 'Bạn đang ghi danh';
  const shown = dotted(programName, classIdOf(homeClass));
  return `${opening} ${classes.length} lớp. Đang xem: ${shown}.`;
}

function figure(icon: string, value: string, caption: string) {
  // A sentence, or a row of marks, would burst the card in the size of a figure.
  return { icon, value, caption, isLong: value.length > 8 };
}

function figuresOf(learner: Learner) {
  const shown = (sessions: string, caption: string, work: string, grades: string) => [
    figure('event_available', sessions, caption),
    figure('edit_note', work, 'Bài tập đã nộp'),
    figure('star', grades, 'Điểm kiểm tra 15 phút'),
  ];
  if (learner.mode === 'waiting') return shown('—', '', '—', '—');
  if (learner.mode === 'sample') {
    const { level, hwDone, hwTotal, quizAvg, streak } = LMS_STUDENT;
    const done = sampleProgress(learner, level).label;
    return [
      ...shown(done, 'Buổi đã hoàn thành', `${hwDone}/${hwTotal}`, `${quizAvg}/10`),
      figure('local_fire_department', `${streak} ngày`, 'Chuỗi học liên tiếp'),
    ];
  }
  const attendance = attendanceOf(learner);
  const { value, caption } = attendance
    ? learner.rules.progress.learnerDoneCard(attendance)
    : { value: learner.page.state.fbOpsErr ? FAILED : LOADING, caption: '' };
  const work = workOf(learner)?.label.replace(/ bài đã nộp$/, '') ?? workPending(learner);
  return shown(value, caption, work, gradeText(learner));
}

function homeLessons(learner: Learner): readonly Lesson[] {
  const { homeClass, level } = homeCourse(learner);
  const { sessions } = learner.rules;
  if (learner.mode === 'sample') return builtInLessons(LMS_STUDENT.level);
  if (!homeClass) return [];
  return learner.isFamily
    ? sessions.pickRowsForClass(classIdOf(homeClass))
    : sessions.pickRows('', level?.code);
}

const coverStages = ['kindergarten', 'adventure', 'discovery', 'ielts'];

function milestonesOf(learner: Learner) {
  const { page, mode } = learner;
  const { homeClass, level } = homeCourse(learner);
  const done = mode === 'sample' ? sampleProgress(learner, LMS_STUDENT.level).done : 0;
  return homeLessons(learner)
    .map((lesson, place) => ({ lesson, place }))
    .filter(({ lesson, place }) => place >= done && isMilestone(lesson))
    .slice(0, coverStages.length)
    .map(({ lesson, place }, turn) => ({
      stage: coverStages[turn],
      label: page.sessionItemLabel(lesson.no),
      unit: lesson.unit || 'Kiểm tra',
      line: page.learnerLine(lesson),
      open: (event: Event) => {
        // The place counts in the home class, whichever was open last.
        if (homeClass) page.openLiveClass(homeClass)();
        page.openSession(level?.code ?? LMS_STUDENT.level, place)(event);
      },
    }));
}
