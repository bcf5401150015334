import { type Level, LMS_LEVELS, LMS_PROGRAMS } from '../../kit/tables/curriculum';
import { LMS_ENROLL } from '../../kit/tables/learner';
import type { Pages, Portal } from '../../portal';
import { homeCourse, type Learner, learnerOf, levelOfClass } from '../context';
import { topOf, trailOf } from '../menu';
import { personOf } from '../people';
import { enrolmentLabels } from '../sample';

export const pages: Pages = ['lmsPath'];

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return {
    learningPath: learner && {
      trail: trailOf(page, 'Lộ trình'),
      top: topOf(page),
      groups: LMS_PROGRAMS.map((group) => ({
        ...group,
        person: personOf(group.stage),
        levels: LMS_LEVELS.filter(({ prog }) => prog === group.key).map((level) => rowOf(learner, level)),
      })),
    },
  };
}

function rowOf(learner: Learner, level: Level) {
  const { page, rules, mode } = learner;
  const { code, name, sessions, hours, goal } = level;
  const isHere = homeCourse(learner).level === level;
  const status = mode === 'sample' ? LMS_ENROLL.find((row) => row.code === code)?.status : undefined;
  const tag = status && status !== 'active' ? enrolmentLabels[status] : '';
  // The bare level would tell a learner of that class that they are not enrolled, and hide their work.
  const ownClass = learner.classes.find((row) => levelOfClass(learner, row) === level);
  return {
    code,
    goal,
    title: `${name} — ${rules.classes.sessionMetaLabel(sessions, hours)}`,
    isEnrolled: status !== undefined,
    current: isHere ? 'step' : 'false',
    tag: isHere ? 'Bạn đang ở đây' : tag,
    tone: status === 'done' ? 'ok' : 'info',
    open: ownClass ? page.openLiveClass(ownClass) : page.openLevel(code),
  };
}
