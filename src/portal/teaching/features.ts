import * as classPage from './class-page';
import * as lessonMaterials from './content/materials';
import * as staffRecord from './content/staff-record';
import * as contentTab from './content/tab';
import * as assignments from './coursework/assignments';
import * as grading from './coursework/grading';
import * as handIn from './coursework/hand-in';
import * as reports from './coursework/reports';
import * as workFile from './coursework/work-file';
import * as home from './home';
import * as catalog from './loads/catalog';
import * as classRecords from './loads/class-records';
import * as coursework from './loads/coursework';
import * as sessionStates from './loads/session-states';
import * as openClass from './open-class';
import * as classPlan from './plans/class-plan';
import * as standardEditor from './plans/standard-editor';
import * as standardPicker from './plans/standard-picker';
import * as contentChoice from './session/content-choice';
import * as learners from './session/learners';
import * as log from './session/log';
import * as sessionPage from './session/page';
import * as rollCall from './session/roll-call';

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
  'teaching/coursework/assignments': assignments,
  'teaching/coursework/grading': grading,
  'teaching/coursework/reports': reports,
  'teaching/coursework/hand-in': handIn,
  'teaching/coursework/work-file': workFile,
  'teaching/plans/class-plan': classPlan,
  'teaching/plans/standard-picker': standardPicker,
  'teaching/plans/standard-editor': standardEditor,
};
