import * as dialogs from './dialogs';
import * as inView from './in-view';
import * as standIns from './stand-ins';
import * as store from './store';

/** The store of materials, and those that a class or a lesson shows. */
export const materials = {
  'materials/in-view': inView,
  'materials/store': store,
  'materials/dialogs': dialogs,
  'materials/stand-ins': standIns,
};
