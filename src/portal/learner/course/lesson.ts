import { text } from '../../../common/text';
import { groupOf } from '../../kit/tables/curriculum';
import type { Pages, Portal } from '../../portal';
import { type Learner, learnerOf } from '../context';
import { menuOf, trailOf } from '../menu';
import { clipped } from './clipped';
import { type Course, courseOf, openCourse } from './course';
import { lessonMaterials } from './lesson-materials';
import { type Lesson, nextPlace, within } from './lessons';

export const pages: Pages = ['lmsLesson'];

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return { lessonPage: learner && lessonPage(learner) };
}

export function updated(page: Portal): void {
  const learner = learnerOf(page);
  if (learner?.isStaff) page.loadStaffSession(openLesson(learner).lesson.id);
}

function openLesson(learner: Learner): { course: Course; place: number; lesson: Lesson } {
  const course = courseOf(learner);
  const { lessons, done } = course;
  const place = within(lessons, learner.page.state.lmsSession ?? nextPlace(lessons, done));
  return { course, place, lesson: lessons[place] ?? {} };
}

function lessonPage(learner: Learner) {
  const { page } = learner;
  const { course, place, lesson } = openLesson(learner);
  const { name } = course.record;
  const label = page.sessionItemLabel(lesson.no);
  const toList = openCourse(learner, course);
  return {
    trail: trailOf(page, label, { label: name, go: toList }),
    menu: menuOf(page),
    banner: page.catalogBanner(),
    stage: groupOf(course.record)?.stage,
    chip: `${name} · ${label}`,
    label,
    title: lesson.unit || 'Chưa có nội dung',
    teacher: lesson.gv,
    previous:
      place > 0
        ? { label: '← Buổi trước', go: page.openSession(course.code, place - 1) }
        : { label: '← Danh sách buổi', go: toList },
    next:
      place < course.lessons.length - 1
        ? { label: 'Buổi tiếp theo →', go: page.openSession(course.code, place + 1) }
        : { label: 'Xem tiến độ →', go: page.goPage('lmsProgress') },
    blocks: blocksOf(learner, lesson),
    materials: lessonMaterials(learner, course, lesson),
  };
}

function blocksOf(learner: Learner, lesson: Lesson) {
  const { page, isFamily, isStaff } = learner;
  const forStaff = isStaff ? page.staffSessionOf(lesson.id) : null;
  const blocks = [
    { key: 's-sb', label: 'Nội dung trên lớp', whole: page.tidyText(text(lesson.sb)) },
    { key: 's-note', label: 'Ghi chú của Phòng Đào Tạo', whole: lesson.note },
    { key: 's-hw', label: 'Bài tập về nhà', whole: isFamily ? page.learnerHwBlock(lesson) : lesson.hw },
    { key: 's-esl', label: 'Hoạt động ESL gợi ý', whole: forStaff?.esl },
    { key: 's-qa', label: 'Hoạt động kiểm định chất lượng', whole: forStaff?.qa },
  ];
  return blocks
    .filter(({ whole }) => whole)
    .map(({ key, label, whole }) => ({
      // Homework is the one thing to do, and gets the highlighter.
      mark: key === 's-hw' ? 'hv-mark' : '',
      label,
      ...clipped(learner, text(whole), { key, limit: 420, more: 'Xem đủ nội dung', less: 'Thu gọn' }),
    }));
}
