import * as dialogs from './dialogs';
import * as overview from './overview';
import * as standIns from './stand-ins';
import * as wayBack from './way-back';

/** The centre at a glance: the administrator's home, reports, the audit log, certificates. */
export const centre = {
  'centre/overview': overview,
  'centre/dialogs': dialogs,
  'centre/way-back': wayBack,
  'centre/stand-ins': standIns,
};
