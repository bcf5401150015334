import * as dialogs from './dialogs';
import * as list from './in-view/list';
import * as opened from './in-view/opened';
import * as rows from './in-view/rows';
import * as standIns from './stand-ins';
import * as store from './store';

/** The store of materials, and those that a class or a lesson shows. */
export const materials = {
  'materials/in-view/list': list,
  'materials/in-view/opened': opened,
  'materials/in-view/rows': rows,
  'materials/store': store,
  'materials/dialogs': dialogs,
  'materials/stand-ins': standIns,
};
