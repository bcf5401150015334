/** What the page calls of this area before a screen brings it. Each does no harm, and goes when the real one comes. */
export const methods = {
  clearAsgNow(): void {},
  openSessPlan(): void {},
  openSessLinks(): void {},
};
