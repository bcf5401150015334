/*
 * Paints the management menu, a fixed list of rows that each open another screen by name; `as
 * const` keeps those names literal, so they can be checked against the known screens.
 */
import { row, section } from '../ui/blocks';
import type { Html } from '../ui/html';
import type { Screen } from './screen';

const menu = [
  ['Lớp & ghi danh', 'classes'],
  ['Nhân sự & học viên', 'people'],
  ['Liên kết phụ huynh', 'family'],
  ['Học liệu', 'materials'],
  ['Báo cáo', 'reports'],
  ['Chứng nhận', 'certificates'],
  ['Nội dung website', 'content'],
  ['Nhật ký thay đổi', 'audit'],
] as const;

export const management: Screen = { title: 'Quản lý', paint };

function paint(): Html {
  return section(
    'Quản lý trung tâm',
    menu.map(([title, screen]) => row(title, '', screen)),
  );
}
