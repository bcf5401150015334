/**
 * What the frame calls of other parts of the page. Until a feature brings a method of that name, the one here stands in
 * for it and does no harm; the feature's own one then replaces it, with its own type.
 */
import type { Row } from '../../provider/contract';
import type { Person, User } from '../../records';

export const neighbours = {
  // Dialogs, drawers and breakpoints. `lifecycle` calls the three `sync…`/`apply…` after a render and on resize.
  modalBusy(): boolean {
    return false;
  },
  closeModal(_force?: boolean | 'done'): void {},
  dongHopNop(): object {
    return {};
  },
  syncModal(): void {},
  syncOverlay(): void {},
  applyLayout(): void {},

  // The website.
  wire(): void {},
  async loadSiteContent(): Promise<void> {},

  // Teaching.
  gvAttendanceDirty(): boolean {
    return false;
  },
  syncCatalog(): void {},
  syncAttSessions(): void {},
  async loadOpsData(_key: string): Promise<void> {},

  // The timetable, the centre's overview and certificates.
  async loadSessions(): Promise<void> {},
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
};

export type Neighbours = typeof neighbours;
