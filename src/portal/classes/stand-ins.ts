import type { Row, UserRow } from '../../provider/contract';
import type { ClassRecord, User } from '../../records';

/** The pickers that offer classes; each has its own search on the server. */
export type ClassPicker = 'enroll' | 'enrollTo';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  classOf(_code: ClassRecord['code']): Row<ClassRecord> | null {
    return null;
  },
  focusClass(_code: ClassRecord['code']): void {},
  openClassWorkspace(_classId: ClassRecord['code'], _tab: string): void {},

  // The name book: the accounts that the page knows, and a request for more.
  nguoiDung(_uid: User['uid']): { readonly name?: string; readonly email?: string } | null {
    return null;
  },
  canTenNguoiDung(_uids: readonly User['uid'][]): void {},

  // What the pickers offer, and the server searches behind them.
  nhanSuChonDuoc(): readonly UserRow[] {
    return [];
  },
  schedulePickStaffSearch(_query: string): void {},
  hocVienChonDuoc(): readonly UserRow[] {
    return [];
  },
  hoanLichTimHocVien(_query: string): void {},
  classPickSource(_picker: ClassPicker): readonly Row<ClassRecord>[] {
    return [];
  },
  hasMoreClasses(_picker: ClassPicker): boolean {
    return false;
  },
  onClassPickQ(_picker: ClassPicker, _query: string): void {},
};
