import * as linkCache from './families/cache';
import * as decisions from './families/decisions';
import * as directLinks from './families/direct';
import * as proposal from './families/proposal';
import * as learners from './learners/page';
import * as record from './learners/record';
import * as records from './learners/records';
import * as panel from './panel';
import * as placeForm from './places/form';
import * as places from './places/page';
import * as placeStatus from './places/status';
import * as grant from './roles/grant';
import * as roles from './roles/page';
import * as users from './roles/users';
import * as addStaff from './staff/add';
import * as availability from './staff/availability';
import * as operations from './staff/operations';
import * as staff from './staff/page';
import * as profile from './staff/profile';
import * as profiles from './staff/profiles';
import * as staffWrite from './staff/write';

/** Staff, learners, parents and their links; roles, campuses and rooms. */
export const people = {
  'people/panel': panel,

  'people/staff/page': staff,
  'people/staff/operations': operations,
  'people/staff/write': staffWrite,
  'people/staff/add': addStaff,
  'people/staff/profiles': profiles,
  'people/staff/profile': profile,
  'people/staff/availability': availability,

  'people/learners/records': records,
  'people/learners/page': learners,
  'people/learners/record': record,

  'people/families/cache': linkCache,
  'people/families/proposal': proposal,
  'people/families/decisions': decisions,
  'people/families/direct': directLinks,

  'people/roles/page': roles,
  'people/roles/users': users,
  'people/roles/grant': grant,

  'people/places/page': places,
  'people/places/form': placeForm,
  'people/places/status': placeStatus,
};
