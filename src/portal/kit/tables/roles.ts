/** The roles as people are told of them. Nothing here grants a right: the provider checks those. */
import type { Role } from '../../../records';
import type { Toned } from './learner';

/**
 * Typing `key` as `Role` makes a row for an unknown role fail to compile, but a role that is
 * missing here goes unnoticed. Admin and parent share the tone `info`, so the tone can't tell
 * roles apart.
 */
export const ROLES: readonly (Toned<'short' | 'name' | 'desc' | 'n'> & { readonly key: Role })[] = [
  {
    key: 'admin',
    short: 'Admin',
    name: 'Quản trị',
    desc: 'Tạo người dùng, liên kết phụ huynh – con, ghi danh và quản lý toàn bộ dữ liệu.',
    n: '',
    tone: 'info',
  },
  {
    key: 'gv',
    short: 'GV',
    name: 'Giáo viên',
    desc: 'Ghi nhật ký, điểm danh và tiến độ cho lớp được phân công.',
    n: '',
    tone: 'ok',
  },
  {
    key: 'hv',
    short: 'HV',
    name: 'Học viên',
    desc: 'Xem lớp đã ghi danh, tài liệu đã phát hành và tiến độ của mình.',
    n: '',
    tone: 'warn',
  },
  {
    key: 'ph',
    short: 'PH',
    name: 'Phụ huynh',
    desc: 'Theo dõi việc học của con đã liên kết.',
    n: '',
    tone: 'info',
  },
];

interface Permissions {
  readonly name: string;
  /**
   * Cells are matched by place, in the same order as the rows of `ROLES`. All four are plain
   * strings, so two swapped cells still compile and would show one role's words under another.
   */
  readonly p: readonly [admin: string, teacher: string, learner: string, parent: string];
}

/**
 * Read 'Giáo án & đáp án' as admin 'Quản lý', teacher 'Xem', learner and parent 'Không'. A new
 * role needs a new place in the tuple and a cell in each row.
 */
export const PERM_MODULES: readonly Permissions[] = [
  { name: 'Lộ trình công khai (tên chặng, tuổi, buổi)', p: ['Quản lý', 'Xem', 'Xem', 'Xem'] },
  { name: 'Giáo án & đáp án', p: ['Quản lý', 'Xem', 'Không', 'Không'] },
  { name: 'Học liệu phát hành theo lớp', p: ['Quản lý', 'Lớp mình', 'Lớp mình', 'Con trong lớp'] },
  { name: 'Lớp & sĩ số', p: ['Quản lý', 'Lớp mình', 'Lớp mình', 'Con trong lớp'] },
  { name: 'Điểm danh / nhật ký', p: ['Quản lý', 'Lớp mình', 'Xem (mình)', 'Xem (con)'] },
  { name: 'Tiến độ', p: ['Quản lý', 'Lớp mình', 'Của mình', 'Của con'] },
  { name: 'Liên kết phụ huynh – con', p: ['Quản lý', 'Không', 'Không', 'Xem liên kết của mình'] },
  { name: 'Người dùng & vai trò', p: ['Quản lý', 'Không', 'Không', 'Không'] },
];
