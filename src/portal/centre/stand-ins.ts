/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  /** Reads the overview's figures again. */
  async lamMoiTongHop(): Promise<void> {},
  async loadAllWork(): Promise<void> {},
  openWorkGrade(_classId: string, _assignmentId: string): void {},
  openWorkClassPortal(_classId: string): void {},
  /** Goes to the reports, with this class chosen. */
  showClassReport(_classId: string): void {},
};
