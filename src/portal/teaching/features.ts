import * as classRecords from './class-records';
import * as coursework from './coursework';
import * as dialogs from './dialogs';
import * as home from './home';
import * as openClass from './open-class';
import * as rollCall from './roll-call';
import * as standIns from './stand-ins';

/** What a teacher works with: the class, the roll call, the log, assignments and marks. */
export const teaching = {
  'teaching/coursework': coursework,
  'teaching/class-records': classRecords,
  'teaching/open-class': openClass,
  'teaching/roll-call': rollCall,
  'teaching/home': home,
  'teaching/dialogs': dialogs,
  'teaching/stand-ins': standIns,
};
