import * as audit from './audit';
import * as certificateFile from './certificates/file';
import * as certificateForm from './certificates/form';
import * as certificates from './certificates/list';
import * as certificateSteps from './certificates/steps';
import * as conflicts from './home/conflicts';
import * as home from './home/home';
import * as toDo from './home/to-do';
import * as week from './home/week';
import * as overview from './overview';
import * as reports from './reports';
import * as wayBack from './way-back';

/** The centre at a glance: the administrator's home, reports, the audit log, certificates. */
export const centre = {
  'centre/overview': overview,
  'centre/home/home': home,
  'centre/home/week': week,
  'centre/home/to-do': toDo,
  'centre/home/conflicts': conflicts,
  'centre/way-back': wayBack,
  'centre/reports': reports,
  'centre/audit': audit,
  'centre/certificates/list': certificates,
  'centre/certificates/form': certificateForm,
  'centre/certificates/file': certificateFile,
  'centre/certificates/steps': certificateSteps,
};
