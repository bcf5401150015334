import * as dialogs from './dialogs';
import * as home from './home';
import * as catalog from './loads/catalog';
import * as classRecords from './loads/class-records';
import * as coursework from './loads/coursework';
import * as sessionStates from './loads/session-states';
import * as openClass from './open-class';
import * as rollCall from './roll-call';
import * as standIns from './stand-ins';

/** What a teacher works with: the class, the roll call, the log, assignments and marks. */
export const teaching = {
  'teaching/loads/catalog': catalog,
  'teaching/loads/coursework': coursework,
  'teaching/loads/class-records': classRecords,
  'teaching/loads/session-states': sessionStates,
  'teaching/open-class': openClass,
  'teaching/roll-call': rollCall,
  'teaching/home': home,
  'teaching/dialogs': dialogs,
  'teaching/stand-ins': standIns,
};
