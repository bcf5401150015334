import * as children from './children';

/** A parent's page. */
export const parent = {
  'parent/children': children,
};
