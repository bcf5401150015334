/*
 * Feeds the strips for a permission notice, the demo project and the website preview from the
 * page's state, and closes the first and last by patching it.
 */
import type { Portal } from '../../portal';

interface State {
  /** Set while an administrator looks at website content that is not published. */
  readonly sitePreview: object | null;
}

export const state: State = { sitePreview: null };

export const actorChanged = (): State => state;

export function bindings(page: Portal) {
  const { quyenNotice, sitePreview } = page.state;
  return {
    quyenNoticeOn: quyenNotice !== '',
    quyenNotice,
    onQuyenNoticeClose: () => page.setState({ quyenNotice: '' }),

    demoStripOn:
      globalThis.OE_ENROLL_EMU?.projectId === 'demo-oe-content-admin' && page.signedUser() !== null,

    sitePreviewOn: sitePreview !== null,
    // One patch for both, so the preview ends together with the move to the content page.
    onSitePreviewExit: () => page.setState({ sitePreview: null, page: 'adminContent' }),
  };
}
