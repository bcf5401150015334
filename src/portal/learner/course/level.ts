import { dotted } from '../../../common/words';
import { classIdOf } from '../../frame/rights/class-rows';
import { currentOrNext } from '../../kit/next-session';
import { groupOf } from '../../kit/tables/curriculum';
import type { Pages, Portal } from '../../portal';
import { type Learner, learnerOf } from '../context';
import { classProgress } from '../figures';
import { topOf, trailOf } from '../menu';
import { personOf } from '../people';
import { sampleProgress } from '../sample';
import { clipped } from './clipped';
import { type Course, courseOf, publicGoal } from './course';
import { badgeOf, isMilestone, numberOf, titleOf } from './lessons';

export const pages: Pages = ['lmsLevel'];

interface Fields {
  /** The heading of the homework that a button has led to, until the list above it is complete. */
  _soughtWork: HTMLElement | null;
}

export const fields: Fields = { _soughtWork: null };

export const methods = {
  /** Shows the homework of the class that was just opened. */
  seekClassWork(this: Portal): void {
    this.forceUpdate(() =>
      requestAnimationFrame(() => {
        const heading = document.querySelector<HTMLElement>('#oe-lms-work h2');
        heading?.focus({ preventScroll: true });
        revealWork(heading);
        this._soughtWork = heading;
        this.forceUpdate();
      }),
    );
  },
};

const revealWork = (heading: Element | null) =>
  heading?.scrollIntoView({ block: 'center', behavior: 'instant' });

/** The class's materials stand above the homework, and push it out of sight when they come. */
export function updated(page: Portal): void {
  const { fbMaterials, fbMaterialsClass, lmsClassId, lmsSchedRows, matListErr } = page.state;
  const heading = page._soughtWork;
  const areMaterialsHere = fbMaterials !== null && fbMaterialsClass === lmsClassId && lmsSchedRows !== null;
  if (!heading || !(areMaterialsHere || matListErr)) return;
  page._soughtWork = null;
  // Who has gone on to something else meanwhile is left there.
  if (document.activeElement === heading) revealWork(heading);
}

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return { coursePage: learner && levelPage(learner) };
}

function levelPage(learner: Learner) {
  const { page, rules } = learner;
  const course = courseOf(learner);
  const { record, lessons } = course;
  const group = groupOf(record);
  const materials = page.classMaterials();
  return {
    trail: trailOf(page, record.name, { label: 'Lộ trình', go: page.goPage('lmsPath') }),
    top: topOf(page),
    stage: group?.stage,
    person: personOf(group?.stage),
    chip: dotted(group?.name, record.code),
    name: record.name,
    line: dotted(record.series, rules.classes.sessionMetaLabel(record.sessions, record.hours)),
    goal: record.goal || 'Đang cập nhật.',
    guide: guideOf(learner, course),
    progress: progressOf(learner, course),
    books: record.books,
    count: rules.sessions.catalogCount(lessons, record.sessions).label,
    lessons: lessonRows(learner, course),
    missing: lessons.length === 0 ? missingLessons(page, course) : null,
    // A list that failed is empty, and its card must still offer the second try.
    materials: {
      ...materials,
      hasCard: materials.hasAny || (materials.hasFailed && Boolean(course.openClass)),
    },
    assignments: page.learnerAssignments(),
  };
}

function guideOf(learner: Learner, { code, record }: Course) {
  const programId = learner.rules.sessions.programIdOfLevel(code);
  const guide = learner.rules.sessions.courseGuide(programId)?.text || publicGoal(programId);
  // A guide may hold nothing but the goal, which stands right above it already.
  if (!guide || guide.replace(/^Mục tiêu:\s*/, '') === record.goal) return null;
  return clipped(learner, guide, {
    key: 'course-guide',
    limit: 360,
    more: 'Xem đủ course guide',
    less: 'Thu gọn course guide',
  });
}

function progressOf(learner: Learner, { code, openClass, enrolment }: Course) {
  if (openClass) return classProgress(learner, openClass);
  if (!enrolment) return { label: 'Chưa ghi danh', percent: 0 };
  const { label, percent } = sampleProgress(learner, code);
  return { label, percent: percent ?? 0 };
}

const marks = { idle: '', lock: '', done: '✓', now: '▸' };

/** The rules leave a real class's lessons unmarked; its timetable tells which were held, and which is next. */
function heldState({ page, rules: { schedule } }: Learner, no: number | null) {
  const { lmsSchedRows: sessions } = page.state;
  if (no === null) return 'idle';
  if (schedule.contentReleased(sessions, no, schedule.todayVn(), schedule.nowMinVn())) return 'done';
  return currentOrNext(sessions)?.contentSessionNo === no ? 'now' : 'idle';
}

function lessonRows(learner: Learner, { code, lessons, done, enrolment: enroll, openClass }: Course) {
  const { page, rules, mode } = learner;
  // A supplementary row counts with the numbered one before it.
  let seq = 0;
  return lessons.map((lesson, place) => {
    const num = numberOf(lesson);
    seq = num ?? seq;
    const state = openClass
      ? heldState(learner, num)
      : rules.view.distributionRowState(mode === 'live', { enroll, seq, num, done });
    return {
      state,
      mark: marks[state],
      current: state === 'now' ? 'step' : 'false',
      label: page.sessionItemLabel(lesson.no),
      title: titleOf(lesson.unit, page.learnerLine(lesson)),
      badge: badgeOf(lesson),
      tone: isMilestone(lesson) ? 'warn' : 'info',
      teacher: lesson.gv,
      open: page.openSession(code, place),
    };
  });
}

function missingLessons(page: Portal, { openClass, record }: Course) {
  const toCome = 'Danh sách buổi sẽ được cập nhật.';
  return openClass
    ? {
        text: `Bạn đang xem lớp ${dotted(classIdOf(openClass), openClass.programName)}. ${toCome}`,
        button: 'Về khóa học của tôi',
        go: page.goPage('lmsCourses'),
      }
    : { text: `Khóa ${record.name} đã mở. ${toCome}`, button: 'Xem lộ trình', go: page.goPage('lmsPath') };
}
