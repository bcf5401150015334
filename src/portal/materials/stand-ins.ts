import type { ListedMaterial } from '../../provider/contract';

/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  loadAdminMatPage(_direction: 'reset' | 'next' | 'prev' | 'same'): void {},
  loadAdminMatCounts(_force: boolean): void {},
  /** The curriculum cache was emptied or is tried again. */
  dropCoverageRequest(): void {},
  /** Opens the form with this material and its internal note. */
  editMaterial(_row: ListedMaterial, _openerId: string): void {},
  newMaterialNow(): void {},
  addClassMaterial(_classId: string, _programId: string, _openerId: string, _sessionNo?: number): void {},
  /** Goes to the store, filtered by this class. */
  showClassMaterials(_classId: string): void {},
};
