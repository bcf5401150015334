/** The course that the level page and the lesson page show: a real class, or a level of the learning path. */

import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import { classIdOf } from '../../frame/rights/class-rows';
import { type Level, levelOf } from '../../kit/tables/curriculum';
import { LMS_STUDENT, type SampleEnrolment } from '../../kit/tables/learner';
import { LMS_SESSIONS } from '../../kit/tables/lessons';
import { type Learner, type LearnerClass, levelOfClass, programOf } from '../context';
import { sampleProgress } from '../sample';
import type { Lesson } from './lessons';

export interface Course {
  /** The level's code; empty when the course is none of the nineteen. */
  readonly code: string;
  readonly record: Level;
  readonly lessons: readonly Lesson[];
  readonly done: number;
  readonly enrolment?: SampleEnrolment | undefined;
  /** The class that was opened. */
  readonly openClass?: LearnerClass;
}

const noLevel: Level = {
  code: '',
  prog: 'ielts',
  name: 'Chưa chọn lớp',
  series: '',
  hours: '',
  sessions: null,
  goal: '',
  books: '',
};

export const builtInLessons = (code: string): readonly Lesson[] => entryOf(LMS_SESSIONS, code) ?? [];

export function courseOf(learner: Learner): Course {
  const { lmsClassId, lmsLevel } = learner.page.state;
  const openClass = learner.classes.find((row) => classIdOf(row) === lmsClassId);
  if (openClass) return classCourse(learner, openClass);
  const level = levelOf(lmsLevel);
  return learner.mode === 'sample'
    ? sampleCourse(learner, level ?? levelOf(LMS_STUDENT.level) ?? noLevel)
    : levelCourse(learner, level ?? noLevel);
}

function sampleCourse(learner: Learner, record: Level): Course {
  const { code } = record;
  const { done, enrolment } = sampleProgress(learner, code);
  return { code, record, lessons: builtInLessons(code), done, enrolment };
}

function levelCourse(learner: Learner, record: Level): Course {
  const { code } = record;
  const { sessions } = learner.rules;
  const ownClass = learner.classes.find((row) => levelOfClass(learner, row)?.code === code);
  const lessons =
    ownClass && learner.isFamily
      ? sessions.pickRowsForClass(classIdOf(ownClass))
      : sessions.pickRows('', code);
  return { code, record, lessons, done: 0 };
}

function classCourse(learner: Learner, row: LearnerClass): Course {
  const { page, rules, isFamily } = learner;
  const id = classIdOf(row);
  const level = levelOfClass(learner, row);
  const code = level?.code ?? '';
  const program = programOf(row);
  const listed = isFamily
    ? rules.sessions.pickRowsForClass(id)
    : rules.sessions.pickRows(row.programId, code);
  const guide = isFamily ? rules.sessions.courseGuideForClass(id) : rules.sessions.courseGuide(row.programId);
  const lessons = listed.length > 0 ? listed : builtInLessons(code);
  const withoutLessons = guide
    ? 'Khóa có course guide. Danh sách buổi chưa có trên cổng.'
    : 'Lớp này chưa có danh sách buổi trên cổng.';
  const withLessons =
    listed.length > 0 ? 'Các buổi theo lộ trình khóa. Phần soạn cho giáo viên không hiện ở đây.' : '';
  const record: Level = {
    ...(level ?? { ...noLevel, code: row.programId || id, prog: 'adventure' }),
    name: row.programName || program?.name || level?.name || id,
    series: dotted(id, row.sched, level && page.placeShort(row)),
    sessions: rules.classes.finiteSessions(program?.sessions) ?? level?.sessions ?? null,
    goal: rules.sessions.courseGoalText(guide) || goalWithoutGuide(learner, row),
    books: lessons.length > 0 ? withLessons : withoutLessons,
  };
  return { code, record, lessons, done: 0, openClass: row };
}

function goalWithoutGuide({ page }: Learner, { programId }: LearnerClass): string {
  const { loading, error } = page.catalogBanner();
  if (loading) return 'Đang tải giáo trình…';
  return error || publicGoal(programId) || 'Mục tiêu khóa chưa có trong course guide.';
}

export function publicGoal(programId: string | undefined): string {
  return text(globalThis.OECatalog?.publicGoal?.(globalThis, programId));
}

/** The way from a lesson back to the list. */
export function openCourse({ page }: Learner, { openClass, code }: Course) {
  return openClass ? page.openLiveClass(openClass) : page.openLevel(code);
}
