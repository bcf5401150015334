/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  async loadMaterials(_classId: string): Promise<void> {},
  newMaterialNow(): void {},
  addClassMaterial(_classId: string, _programId: string, _openerId: string): void {},
  /** Goes to the store, filtered by this class. */
  showClassMaterials(_classId: string): void {},
};
