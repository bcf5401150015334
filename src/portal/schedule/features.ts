import * as dialogs from './dialogs';
import * as sessions from './sessions';
import * as staffNames from './staff-names';
import * as standIns from './stand-ins';

/** The timetable and its sessions. */
export const schedule = {
  'schedule/sessions': sessions,
  'schedule/staff-names': staffNames,
  'schedule/dialogs': dialogs,
  'schedule/stand-ins': standIns,
};
