import * as adminView from './admin-view';
import * as certificateCards from './certificates/cards';
import * as stampWatch from './certificates/stamp-watch';
import * as certificateViewer from './certificates/viewer';
import * as lesson from './course/lesson';
import * as level from './course/level';
import * as home from './home/home';
import * as path from './home/path';
import * as loads from './loads';
import * as menu from './menu';
import * as myCourses from './my-courses';
import * as openClass from './open-class';
import * as progress from './progress/progress';

/** A learner's own pages: home, courses, lessons, progress and certificates. */
export const learner = {
  'learner/open-class': openClass,
  'learner/admin-view': adminView,
  'learner/loads': loads,
  'learner/menu': menu,
  'learner/home/home': home,
  'learner/home/path': path,
  'learner/my-courses': myCourses,
  'learner/course/level': level,
  'learner/course/lesson': lesson,
  'learner/progress/progress': progress,
  'learner/certificates/cards': certificateCards,
  'learner/certificates/viewer': certificateViewer,
  'learner/certificates/stamp-watch': stampWatch,
};
