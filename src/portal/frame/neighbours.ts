/**
 * What the frame calls of other parts of the page. Until a feature brings a method of that name, the one here stands in
 * for it and does no harm; the feature's own one then replaces it, with its own type.
 */
import type { Row } from '../../provider/contract';
import type { ClassRecord, Person, User } from '../../records';

export const neighbours = {
  // The website.
  wire(): void {},
  async loadSiteContent(): Promise<void> {},

  // Teaching.
  gvAttendanceDirty(): boolean {
    return false;
  },
  syncCatalog(): void {},
  dropSessionContent(): void {},
  syncAttSessions(): void {},
  async loadOpsData(_key: string): Promise<void> {},

  // The timetable, the centre's overview and certificates.
  async loadSessions(): Promise<void> {},
  /** Opening the timetable leads to the present hour again, wherever it was scrolled to. */
  resetSchedScroll(): void {},
  async lamMoiTongHop(): Promise<void> {},
  startCertWatch(): void {},
  certCloseView(): void {},

  // People and materials.
  async reloadStaff(): Promise<void> {},
  nhoHoSo(_people: readonly Row<Person>[]): void {},
  async loadPeopleTotals(): Promise<void> {},
  nguoiDung(_uid: User['uid']): { readonly name?: string; readonly email?: string } | null {
    return null;
  },
  canTenNguoiDung(_uids: readonly User['uid'][]): void {},
  placeShort(place: { readonly room?: string } | null | undefined): string {
    return place?.room ?? '';
  },
  async loadMaterials(_classId: string): Promise<void> {},

  // What the pickers offer, and the server searches behind them.
  nhanSuChonDuoc(): readonly Row<User>[] {
    return [];
  },
  hocVienChonDuoc(): readonly Row<User>[] {
    return [];
  },
  classPickSource(_picker: string): readonly Row<ClassRecord>[] {
    return [];
  },
  hasMoreClasses(_picker: string): boolean {
    return false;
  },
  classOf(_code: ClassRecord['code']): Row<ClassRecord> | null {
    return null;
  },
  focusClass(_code: ClassRecord['code']): void {},
  schedulePickStaffSearch(_query: string): void {},
  hoanLichTimHocVien(_query: string): void {},
  onClassPickQ(_picker: string, _query: string): void {},

  // Where an administrator returns to, and what Escape closes on narrow screens.
  openClassWorkspace(_classId: ClassRecord['code'], _tab: string): void {},
  async loadAllWork(): Promise<void> {},
  closeRecordPanel(): boolean {
    return false;
  },

  // Forms that the dialog empties for a new record once the user has agreed.
  newMaterialNow(): void {},
  clearAsgNow(): void {},
};

export type Neighbours = typeof neighbours;
