import * as classPage from './class-page';
import * as lessonMaterials from './content/materials';
import * as staffRecord from './content/staff-record';
import * as contentTab from './content/tab';
import * as dialogs from './dialogs';
import * as home from './home';
import * as catalog from './loads/catalog';
import * as classRecords from './loads/class-records';
import * as coursework from './loads/coursework';
import * as sessionStates from './loads/session-states';
import * as openClass from './open-class';
import * as contentChoice from './session/content-choice';
import * as learners from './session/learners';
import * as log from './session/log';
import * as sessionPage from './session/page';
import * as rollCall from './session/roll-call';
import * as standIns from './stand-ins';

/** What a teacher works with: the class, the roll call, the log, assignments and marks. */
export const teaching = {
  'teaching/loads/catalog': catalog,
  'teaching/loads/coursework': coursework,
  'teaching/loads/class-records': classRecords,
  'teaching/loads/session-states': sessionStates,
  'teaching/open-class': openClass,
  'teaching/home': home,
  'teaching/class-page': classPage,
  'teaching/session/page': sessionPage,
  'teaching/session/log': log,
  'teaching/session/roll-call': rollCall,
  'teaching/session/learners': learners,
  'teaching/session/content-choice': contentChoice,
  'teaching/content/staff-record': staffRecord,
  'teaching/content/tab': contentTab,
  'teaching/content/materials': lessonMaterials,
  'teaching/dialogs': dialogs,
  'teaching/stand-ins': standIns,
};
