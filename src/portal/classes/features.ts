import * as chosen from './chosen';
import * as bulk from './enrolment/bulk';
import * as bulkDialog from './enrolment/bulk-dialog';
import * as clash from './enrolment/clash';
import * as enrol from './enrolment/enrol';
import * as enrolmentWrites from './enrolment/writes';
import * as classForm from './form/class-form';
import * as classCache from './known/class-cache';
import * as enrolmentCache from './known/enrolment-cache';
import * as names from './known/names';
import * as roster from './known/roster';
import * as wording from './known/wording';
import * as classList from './list/class-list';
import * as panel from './list/panel';
import * as classPickers from './pickers/classes';
import * as learnerPickers from './pickers/learners';
import * as roomPicker from './pickers/rooms';
import * as teacherPickers from './pickers/teachers';
import * as teacherChange from './teachers/change';
import * as substitute from './teachers/substitute';
import * as wizardSteps from './wizard/steps';
import * as wizard from './wizard/wizard';
import * as coursework from './workspace/coursework';
import * as link from './workspace/link';
import * as materials from './workspace/materials';
import * as overview from './workspace/overview';
import * as records from './workspace/records';
import * as students from './workspace/students';
import * as teachers from './workspace/teachers';
import * as wayBack from './workspace/way-back';
import * as week from './workspace/week';
import * as workspace from './workspace/workspace';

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
  'classes/chosen': chosen,
  'classes/list/class-list': classList,
  'classes/list/panel': panel,
  'classes/form/class-form': classForm,
  'classes/wizard/wizard': wizard,
  'classes/wizard/steps': wizardSteps,
  'classes/enrolment/writes': enrolmentWrites,
  'classes/enrolment/enrol': enrol,
  'classes/enrolment/bulk': bulk,
  'classes/enrolment/bulk-dialog': bulkDialog,
  'classes/enrolment/clash': clash,
  'classes/teachers/change': teacherChange,
  'classes/teachers/substitute': substitute,
  'classes/workspace/workspace': workspace,
  'classes/workspace/link': link,
  'classes/workspace/overview': overview,
  'classes/workspace/students': students,
  'classes/workspace/week': week,
  'classes/workspace/teachers': teachers,
  'classes/workspace/materials': materials,
  'classes/workspace/records': records,
  'classes/workspace/coursework': coursework,
  'classes/workspace/way-back': wayBack,
};
