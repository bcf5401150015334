import * as dialogs from './dialogs';
import * as hourHeight from './hour-height';
import * as sessions from './sessions';
import * as standIns from './stand-ins';

/** The timetable and its sessions. */
export const schedule = {
  'schedule/sessions': sessions,
  'schedule/hour-height': hourHeight,
  'schedule/dialogs': dialogs,
  'schedule/stand-ins': standIns,
};
