import type { Portal } from '../../portal';

interface State {
  /** Set while an administrator looks at website content that is not published. */
  readonly sitePreview: object | null;
  /** The class workspace that an administrator left through one of its links. */
  readonly cwReturn: { readonly classId: string; readonly tab: string } | null;
  /** Set while an administrator looks after one of the centre's work lists. */
  readonly workBack: boolean;
}

export const state: State = { sitePreview: null, cwReturn: null, workBack: false };

/** The ways back are the last user's own. */
export const actorChanged = (): Partial<State> => ({ cwReturn: null, workBack: false });

export function bindings(page: Portal) {
  const { page: now, quyenNotice, sitePreview, cwReturn, workBack } = page.state;
  return {
    quyenNoticeOn: quyenNotice !== '',
    quyenNotice,
    onQuyenNoticeClose: () => page.setState({ quyenNotice: '' }),

    demoStripOn:
      globalThis.OE_ENROLL_EMU?.projectId === 'demo-oe-content-admin' && page.signedUser() !== null,

    sitePreviewOn: sitePreview !== null,
    onSitePreviewExit: () => page.setState({ sitePreview: null, page: 'adminContent' }),

    cwReturnOn: cwReturn !== null && now !== 'adminClass' && page.isAdminNow(),
    cwReturnClass: cwReturn?.classId ?? '',
    onCwReturn: () => cwReturn && page.openClassWorkspace(cwReturn.classId, cwReturn.tab),

    workBackOn: workBack && now !== 'adminHome' && page.isAdminNow(),
    onWorkBack: () =>
      page.setState({ page: 'adminHome', workBack: false, ...page.droppedDialog() }, () =>
        page.loadAllWork(),
      ),
  };
}

declare module '../../portal' {
  interface PortalState extends State {}
}
