import * as course from './coverage/course';
import * as coverageDialog from './coverage/dialog';
import * as mapping from './coverage/mapping';
import * as publishing from './coverage/publishing';
import * as record from './coverage/record';
import * as session from './coverage/session';
import * as form from './form/form';
import * as openers from './form/openers';
import * as list from './in-view/list';
import * as opened from './in-view/opened';
import * as rows from './in-view/rows';
import * as counts from './store/counts';
import * as storeList from './store/list';
import * as programs from './store/programs';
import * as storeRows from './store/rows';
import * as store from './store/store';
import * as stored from './stored';

/** The store of materials, and those that a class or a lesson shows. */
export const materials = {
  'materials/stored': stored,
  'materials/in-view/list': list,
  'materials/in-view/opened': opened,
  'materials/in-view/rows': rows,
  'materials/store/store': store,
  'materials/store/counts': counts,
  'materials/store/programs': programs,
  'materials/store/list': storeList,
  'materials/store/rows': storeRows,
  'materials/form/form': form,
  'materials/form/openers': openers,
  'materials/coverage/dialog': coverageDialog,
  'materials/coverage/course': course,
  'materials/coverage/session': session,
  'materials/coverage/record': record,
  'materials/coverage/publishing': publishing,
  'materials/coverage/mapping': mapping,
};
