import * as dialogs from './dialogs';
import * as clash from './enrolment/clash';
import * as classCache from './known/class-cache';
import * as enrolmentCache from './known/enrolment-cache';
import * as names from './known/names';
import * as roster from './known/roster';
import * as wording from './known/wording';
import * as classPickers from './pickers/classes';
import * as learnerPickers from './pickers/learners';
import * as roomPicker from './pickers/rooms';
import * as teacherPickers from './pickers/teachers';
import * as standIns from './stand-ins';
import * as substitute from './teachers/substitute';
import * as wayBack from './way-back';

/** Classes, their teachers and who is enrolled in them. What is `known` and the `pickers` serve every area. */
export const classes = {
  'classes/known/class-cache': classCache,
  'classes/known/enrolment-cache': enrolmentCache,
  'classes/known/names': names,
  'classes/known/roster': roster,
  'classes/known/wording': wording,
  'classes/pickers/classes': classPickers,
  'classes/pickers/learners': learnerPickers,
  'classes/pickers/rooms': roomPicker,
  'classes/pickers/teachers': teacherPickers,
  'classes/enrolment/clash': clash,
  'classes/teachers/substitute': substitute,
  'classes/dialogs': dialogs,
  'classes/way-back': wayBack,
  'classes/stand-ins': standIns,
};
