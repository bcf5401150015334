/**
 * The English of every text of the phone, by the place where it first shows. The two sides of an entry have the same
 * holes in the same order:
 *
 *   {}   a value that stays as it is, such as a name      {*}  a value that is translated too
 *   {#}  a number, or a dash for none                     {,}  a list of values that are translated
 *
 * On the English side `{s}` and `{es}` are endings that the number before them drops when it is 1. A text made of
 * parts with " · " between them, or of several sentences, needs no entry when its parts have theirs.
 */
import { builder } from './builder';
import { contentEditors } from './content-editors';
import { courses } from './courses';
import { home } from './home';
import { inbox } from './inbox';
import { lessons } from './lessons';
import { library } from './library';
import { officeEditors } from './office-editors';
import { players } from './players';
import { provider } from './provider';
import { rules } from './rules';
import { screens } from './screens';
import { server } from './server';
import { sharedDemo } from './shared-demo';
import { shell } from './shell';
import { teachingEditors } from './teaching-editors';

export const rooms = {
  builder,
  contentEditors,
  courses,
  home,
  inbox,
  lessons,
  library,
  officeEditors,
  players,
  provider,
  rules,
  screens,
  server,
  sharedDemo,
  shell,
  teachingEditors,
};

/** Words that mean something else on a button or beside a field. */
export const onControls = { 'Tạm dừng': 'Pause', Đóng: 'Close', 'Kết thúc': 'End', 'Cá nhân': 'Profile' };

/** On a tab these name a group of people. */
export const onTabs = { 'Nhân sự': 'Staff', 'Học viên': 'Students', 'Phụ huynh': 'Parents' };
