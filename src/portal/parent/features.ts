import * as children from './children';
import * as home from './home';
import * as picker from './picker';

/** A parent's page. */
export const parent = {
  'parent/children': children,
  'parent/picker': picker,
  'parent/home': home,
};
