import type { Portal } from '../../portal';

interface State {
  /** The class workspace that an administrator left through one of its links. */
  readonly cwReturn: { readonly classId: string; readonly tab: string } | null;
}

export const state: State = { cwReturn: null };

export function bindings(page: Portal) {
  const { page: now, cwReturn } = page.state;
  return {
    cwReturnOn: cwReturn !== null && now !== 'adminClass' && page.isAdminNow(),
    cwReturnClass: cwReturn?.classId ?? '',
    onCwReturn: () => cwReturn && page.openClassWorkspace(cwReturn.classId, cwReturn.tab),
  };
}
