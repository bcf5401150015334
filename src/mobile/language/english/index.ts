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
import { saving } from './saving';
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
  saving,
  screens,
  server,
  sharedDemo,
  shell,
  teachingEditors,
};

/** Words that mean something else inside certain elements. The first place that has the word decides. */
export const meaningsByPlace: readonly (readonly [
  selector: string,
  words: Readonly<Record<string, string>>,
])[] = [
  ['[role=tab]', { 'Nhân sự': 'Staff', 'Học viên': 'Students', 'Phụ huynh': 'Parents', Điểm: 'Grades' }],
  [
    '.seats, .desktop-summary',
    { 'Học viên': 'Students', 'Giáo viên': 'Teachers', 'Phòng học': 'Classrooms' },
  ],
  ['.certificate-event', { 'Tải tệp': 'File uploaded', 'Công bố': 'Published', 'Thu hồi': 'Revoked' }],
  ['.editor-help', { 'Hướng dẫn': 'Help' }],
  ['.course-builder', { 'Đường dẫn': 'Breadcrumb' }],
  ['[data-clear-lesson-query]', { Xóa: 'Clear' }],
  ['dialog', { 'Hoạt động': 'Activity' }],
  // A state or a kind, even where it stands inside a button or a label.
  ['option, .badge', { 'Tạm dừng': 'Paused', Đóng: 'Closed', 'Cá nhân': 'Personal', 'Thông báo': 'Notice' }],
  ['button', { 'Tạm dừng': 'Pause', Đóng: 'Close', 'Cá nhân': 'Profile' }],
  ['label', { 'Kết thúc': 'End', 'Lớp học': 'Class', 'Hoạt động': 'Account status' }],
];
