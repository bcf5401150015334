/*
 * Holds the cast of the demo as fixed tables: those who sign in, the teachers, the learners
 * grouped by class id, and bare names of people without an account. Nothing is computed here; the
 * first three tables share one basic shape, and other demo code points at their people by uid.
 * Those uids are written out again as plain strings, such as demo-gv and gv-4 in the staff
 * profiles and demo-hv-a in the progress reports. Renaming one here therefore means renaming it
 * there too.
 */
import type { ProgramId, Role, User } from '../src/records';

/**
 * The tables below are annotated with types that use this, so the compiler refuses any other value
 * in them.
 */
export type Gender = 'male' | 'female';

export interface Someone {
  /**
   * The prefix keeps the tables apart: demo- for accounts, gv- for teachers, hv- for learners.
   * Learner numbers run on from one class to the next, hv-01 to hv-10 in WAY-01, then hv-11
   * onwards in A1-07, up to hv-62 in B5-02. A new learner in an early class thus takes hv-63
   * rather than shifting the others.
   */
  readonly uid: User['uid'];
  /**
   * Some names are repeated by hand in the texts of demo/sheets.ts, such as the remarks on the two
   * demo learners and the notes for a substitute teacher. A change here leaves those texts as they
   * were.
   */
  readonly name: string;
  readonly gender: Gender;
  /**
   * A written number, not worked out from a birth date, so it stays the same however the demo's
   * calendar moves. Learners of one class are close in age, 4 to 5 in KA-03, 6 to 7 in A1-07 and
   * 18 to 21 in THRE-02, which a new entry should respect.
   */
  readonly age: number;
}

/**
 * The role does not identify an account: two of them have hv. A search by role that stops at the
 * first hit finds demo-hv-a and never demo-hv-b, so use the uid where the person matters.
 */
export interface Account extends Someone {
  readonly role: Role;
  /**
   * Differs for each account; the two learners are told apart by -a and -b, as in their uids. The
   * .example ending is reserved for examples, so mail to these addresses reaches nobody.
   */
  readonly email: string;
}

/** The five who can sign in, in the order of the role picker. */
export const accounts: readonly Account[] = [
  {
    uid: 'demo-admin',
    role: 'admin',
    name: 'Phan Thanh Hương',
    gender: 'female',
    age: 41,
    email: 'quan-tri@quilo.example',
  },
  {
    uid: 'demo-gv',
    role: 'gv',
    name: 'Lê Thu Giang',
    gender: 'female',
    age: 32,
    email: 'giao-vien@quilo.example',
  },
  {
    uid: 'demo-hv-a',
    role: 'hv',
    name: 'Trần Hà Anh',
    gender: 'female',
    age: 16,
    email: 'hoc-vien-a@quilo.example',
  },
  {
    uid: 'demo-hv-b',
    role: 'hv',
    name: 'Trần Minh Khôi',
    gender: 'male',
    age: 15,
    email: 'hoc-vien-b@quilo.example',
  },
  {
    uid: 'demo-ph',
    role: 'ph',
    name: 'Nguyễn Thu Hà',
    gender: 'female',
    age: 44,
    email: 'phu-huynh@quilo.example',
  },
];

/**
 * The teacher who signs in, demo-gv, is not in this table. That entry stands among the accounts,
 * without programIds, and its programmes are given in staffProfiles in demo/places.ts. A list of
 * all teachers has to join the two tables.
 */
interface Teacher extends Someone {
  /**
   * The staff profiles of gv-1 and gv-4 write the same programmes out again: P01, P02, P03 for the
   * one and P14, P15, P17 for the other. They are separate literals, so a change to one list must
   * be carried over to the other by hand.
   */
  readonly programIds: readonly ProgramId[];
  /** Whom to call; only where the family lives abroad. */
  readonly contact?: string;
}

/**
 * A programme can have more than one teacher: P01 is with gv-1 and gv-2, P06 with gv-2 and gv-3.
 * For a search that takes the first match, the order of this table decides who is found.
 */
export const teachers: readonly Teacher[] = [
  { uid: 'gv-1', name: 'Nguyễn Mai Hoa', gender: 'female', age: 29, programIds: ['P01', 'P02', 'P03'] },
  {
    uid: 'gv-2',
    name: 'Daniel Hughes',
    gender: 'male',
    age: 35,
    programIds: ['P01', 'P04', 'P06'],
    contact: 'Chị gái: Rachel Hughes – rachel.hughes@example.com',
  },
  { uid: 'gv-3', name: 'Trần Quốc Việt', gender: 'male', age: 31, programIds: ['P05', 'P06', 'P07'] },
  { uid: 'gv-4', name: 'Vũ Hải Yến', gender: 'female', age: 38, programIds: ['P14', 'P15', 'P17'] },
  { uid: 'gv-5', name: 'Hoàng Tuấn Anh', gender: 'male', age: 27, programIds: ['P09', 'P10'] },
  { uid: 'gv-6', name: 'Đặng Thùy Linh', gender: 'female', age: 30, programIds: ['P11', 'P12', 'P13'] },
];

/** Learners with an account, by the class that they came for. The two demo learners sit in WAY-01 as well. */
export const learners: Readonly<Record<string, readonly Someone[]>> = {
  'WAY-01': [
    { uid: 'hv-01', name: 'Nguyễn Đức Huy', gender: 'male', age: 16 },
    { uid: 'hv-02', name: 'Phạm Ngọc Linh', gender: 'female', age: 16 },
    { uid: 'hv-03', name: 'Lê Quang Dũng', gender: 'male', age: 17 },
    { uid: 'hv-04', name: 'Hoàng Thảo Vy', gender: 'female', age: 16 },
    { uid: 'hv-05', name: 'Vũ Tuấn Kiệt', gender: 'male', age: 15 },
    { uid: 'hv-06', name: 'Đặng Khánh Ngân', gender: 'female', age: 17 },
    { uid: 'hv-07', name: 'Bùi Gia Bách', gender: 'male', age: 16 },
    { uid: 'hv-08', name: 'Đỗ Phương Mai', gender: 'female', age: 15 },
    { uid: 'hv-09', name: 'Ngô Thành Long', gender: 'male', age: 17 },
    { uid: 'hv-10', name: 'Dương Bảo Trâm', gender: 'female', age: 16 },
  ],
  'A1-07': [
    { uid: 'hv-11', name: 'Nguyễn Minh Châu', gender: 'female', age: 7 },
    { uid: 'hv-12', name: 'Trịnh Gia Hưng', gender: 'male', age: 6 },
    { uid: 'hv-13', name: 'Lý Bảo Ngọc', gender: 'female', age: 7 },
    { uid: 'hv-14', name: 'Phan Anh Quân', gender: 'male', age: 7 },
    { uid: 'hv-15', name: 'Cao Tuệ Nhi', gender: 'female', age: 6 },
    { uid: 'hv-16', name: 'Hồ Đăng Khoa', gender: 'male', age: 7 },
    { uid: 'hv-17', name: 'Nguyễn Hà My', gender: 'female', age: 7 },
    { uid: 'hv-18', name: 'Tạ Nhật Minh', gender: 'male', age: 6 },
    { uid: 'hv-19', name: 'Đinh Quỳnh Chi', gender: 'female', age: 7 },
    { uid: 'hv-20', name: 'Lương Việt Anh', gender: 'male', age: 7 },
    { uid: 'hv-21', name: 'Mai An Nhiên', gender: 'female', age: 6 },
  ],
  'KA-03': [
    { uid: 'hv-22', name: 'Phạm Gia Hân', gender: 'female', age: 4 },
    { uid: 'hv-23', name: 'Nguyễn Bảo Nam', gender: 'male', age: 5 },
    { uid: 'hv-24', name: 'Vũ Minh Thư', gender: 'female', age: 4 },
    { uid: 'hv-25', name: 'Trần Khải Phong', gender: 'male', age: 4 },
    { uid: 'hv-26', name: 'Lê Diệp Chi', gender: 'female', age: 5 },
    { uid: 'hv-27', name: 'Hoàng Đức Nguyên', gender: 'male', age: 5 },
    { uid: 'hv-28', name: 'Đoàn Ngọc Hân', gender: 'female', age: 4 },
  ],
  'A3-02': [
    { uid: 'hv-29', name: 'Đỗ Quang Minh', gender: 'male', age: 9 },
    { uid: 'hv-30', name: 'Nguyễn Thùy Dương', gender: 'female', age: 8 },
    { uid: 'hv-31', name: 'Phùng Hải Đăng', gender: 'male', age: 9 },
    { uid: 'hv-32', name: 'Trần Ngọc Diệp', gender: 'female', age: 9 },
    { uid: 'hv-33', name: 'Lê Nguyên Khang', gender: 'male', age: 8 },
    { uid: 'hv-34', name: 'Vương Khánh Linh', gender: 'female', age: 9 },
    { uid: 'hv-35', name: 'Hà Minh Đức', gender: 'male', age: 8 },
    { uid: 'hv-36', name: 'Chu Thanh Trúc', gender: 'female', age: 9 },
  ],
  'PREA-04': [
    { uid: 'hv-37', name: 'Nguyễn Tiến Đạt', gender: 'male', age: 14 },
    { uid: 'hv-38', name: 'Phạm Yến Nhi', gender: 'female', age: 13 },
    { uid: 'hv-39', name: 'Lưu Trung Hiếu', gender: 'male', age: 14 },
    { uid: 'hv-40', name: 'Bạch Ngọc Ánh', gender: 'female', age: 14 },
    { uid: 'hv-41', name: 'Tô Minh Quang', gender: 'male', age: 13 },
    { uid: 'hv-42', name: 'Đào Hồng Nhung', gender: 'female', age: 14 },
  ],
  'A2-05': [
    { uid: 'hv-43', name: 'Nguyễn Lâm Anh', gender: 'female', age: 8 },
    { uid: 'hv-44', name: 'Trương Phúc An', gender: 'male', age: 7 },
    { uid: 'hv-45', name: 'Vũ Thiên Kim', gender: 'female', age: 8 },
    { uid: 'hv-46', name: 'Lại Bảo Khánh', gender: 'male', age: 7 },
    { uid: 'hv-47', name: 'Đặng Tường Vi', gender: 'female', age: 8 },
  ],
  'B2-01': [
    { uid: 'hv-48', name: 'Nguyễn Phương Thảo', gender: 'female', age: 11 },
    { uid: 'hv-49', name: 'Trần Đình Phúc', gender: 'male', age: 11 },
    { uid: 'hv-50', name: 'Lê Hoài An', gender: 'female', age: 10 },
    { uid: 'hv-51', name: 'Phí Đức Thắng', gender: 'male', age: 11 },
    { uid: 'hv-52', name: 'Hoàng Minh Hằng', gender: 'female', age: 11 },
  ],
  'THRE-02': [
    { uid: 'hv-53', name: 'Nguyễn Hữu Phước', gender: 'male', age: 19 },
    { uid: 'hv-54', name: 'Phạm Thu Uyên', gender: 'female', age: 18 },
    { uid: 'hv-55', name: 'Cấn Văn Hòa', gender: 'male', age: 21 },
    { uid: 'hv-56', name: 'Đinh Kim Oanh', gender: 'female', age: 20 },
  ],
  'B5-02': [
    { uid: 'hv-57', name: 'Vũ Hoàng Sơn', gender: 'male', age: 12 },
    { uid: 'hv-58', name: 'Nguyễn Cẩm Tú', gender: 'female', age: 12 },
    { uid: 'hv-59', name: 'Quách Gia Huy', gender: 'male', age: 13 },
    { uid: 'hv-60', name: 'Trần Bích Ngọc', gender: 'female', age: 12 },
    { uid: 'hv-61', name: 'Lê Trí Dũng', gender: 'male', age: 13 },
    { uid: 'hv-62', name: 'Đỗ Ánh Dương', gender: 'female', age: 12 },
  ],
};

/** People whom the centre knows without an account: inquiries, grandparents who pay, the youngest. */
export const directory = {
  hv: [
    'Bùi Tuệ Lâm',
    'Ngô Gia Khánh',
    'Kiều Bảo An',
    'Nguyễn Trọng Nghĩa',
    'Phạm Hải Nam',
    'Đỗ Mỹ Duyên',
    'Trần Nhật Hạ',
    'Lê Vĩnh Khang',
    'Hoàng Bảo Châu',
    'Vũ Đức Long',
    'Đặng Ngọc Quyên',
    'Nguyễn Khôi Nguyên',
    'Thái Minh Tâm',
    'Phạm Quỳnh Anh',
    'Lê Tấn Phát',
    'Trương Diễm My',
  ],
  ph: [
    'Bùi Văn Hậu',
    'Đào Thị Phượng',
    'Kiều Công Thành',
    'Nguyễn Thị Lệ Thủy',
    'Phạm Đình Cường',
    'Lương Thị Thanh Xuân',
    'Trần Hữu Nghị',
    'Vũ Thị Kim Liên',
    'Hoàng Văn Sáng',
    'Tống Thị Hòa',
    'Đặng Xuân Trường',
    'Nguyễn Thị Hồng Gấm',
    'Thái Bá Lợi',
    'Lê Thị Ngọc Bích',
    'Phùng Quang Hải',
    'Trương Thị Mỹ Lệ',
    'Lã Văn Đoàn',
    'Mạc Thị Hoài Thu',
    'Nguyễn Sỹ Hoàng',
    'Dương Thị Lan Phương',
  ],
} as const;
