import * as classCache from './class-cache';
import * as dialogs from './dialogs';
import * as names from './names';
import * as pickers from './pickers';
import * as standIns from './stand-ins';
import * as wayBack from './way-back';

/** Classes, their teachers and who is enrolled in them. */
export const classes = {
  'classes/class-cache': classCache,
  'classes/names': names,
  'classes/pickers': pickers,
  'classes/dialogs': dialogs,
  'classes/way-back': wayBack,
  'classes/stand-ins': standIns,
};
