import { dotted } from '../../../common/words';
import { classIdOf } from '../../frame/rights/class-rows';
import { groupOf } from '../../kit/tables/curriculum';
import type { Pages, Portal } from '../../portal';
import { type Learner, learnerOf } from '../context';
import { classProgress } from '../figures';
import { topOf, trailOf } from '../menu';
import { personOf } from '../people';
import { sampleProgress } from '../sample';
import { clipped } from './clipped';
import { type Course, courseOf, publicGoal } from './course';
import { badgeOf, isMilestone, numberOf } from './lessons';

export const pages: Pages = ['lmsLevel'];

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

function guideOf(learner: Learner, { code }: Course) {
  const programId = learner.rules.sessions.programIdOfLevel(code);
  const guide = learner.rules.sessions.courseGuide(programId)?.text || publicGoal(programId);
  if (!guide) return null;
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

function lessonRows({ page, rules, mode }: Learner, { code, lessons, done, enrolment: enroll }: Course) {
  // A supplementary row counts with the numbered one before it.
  let seq = 0;
  return lessons.map((lesson, place) => {
    const num = numberOf(lesson);
    seq = num ?? seq;
    const state = rules.view.distributionRowState(mode === 'live', { enroll, seq, num, done });
    return {
      state,
      mark: marks[state],
      current: state === 'now' ? 'step' : 'false',
      label: page.sessionItemLabel(lesson.no),
      title: [lesson.unit, page.learnerLine(lesson)].filter(Boolean).join(' — '),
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
