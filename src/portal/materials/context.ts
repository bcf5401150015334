/** Guards the page's material lists and opened files against answers that come too late. */
export { bytesFromBase64, linkErrorText, openFromLink, sealBytes } from './context/files';
export { invalidate } from './context/host';
export {
  applyList,
  applyListError,
  beginList,
  foldPhMaterials,
  listErrorText,
  listLive,
  notePhClassError,
} from './context/lists';
export { droppedOpenPatch, scrubLostOpens } from './context/lost-access';
export {
  applyOpen,
  applyOpenError,
  beginOpen,
  openLive,
  pendingOpenPatch,
  rowOpenChrome,
} from './context/opening';
export { applyStaff, applyStaffError, beginStaff } from './context/session-content';
