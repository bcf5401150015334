/** Shows a certificate's file in place, for every role. Its address lives only as long as the dialog. */
import { fields as fieldsOf } from '../../../common/record';
import type { CertificateRow } from '../../../provider/contract';
import { begin, load, reasonOf } from '../../kit/load';
import { canFramePdf, PDF_ELSEWHERE } from '../../kit/pdf-frame';
import type { Dialogs, Patch, Portal } from '../../portal';

/**
 * `id` and `fileVersion` stay with the view so that a later list can be compared with what is
 * open; see `noticeOfChange` in the stamp watch.
 */
interface CertificateView extends Pick<CertificateRow, 'id' | 'fileVersion' | 'title'> {
  readonly loading: boolean;
  readonly href?: string;
  readonly type?: string;
  readonly fileName?: string;
  readonly err?: string;
}

export const state: { readonly certView: CertificateView | null } = { certView: null };

/**
 * `_certHref` is the address the page must still revoke. It is kept outside the state so that
 * `released` can find it whatever the state holds.
 */
export const fields = { _certViewReq: 0, _certHref: '' };

export const dialogs: Dialogs<'certView'> = {
  certView: {
    title: 'Xem chứng nhận',
    lead: 'Tệp mở tại chỗ theo quyền; Tải về để lưu.',
    size: 'l',
    kicker: 'Chứng nhận',
    tone: 'info',
    closed: released,
  },
};

export const methods = {
  async certOpen(this: Portal, row: CertificateRow): Promise<void> {
    // Releasing first frees the file of the certificate opened before, which the new view is about
    // to replace.
    released(this);
    const still = begin(this, '_certViewReq');
    // The default 0 matches the one used when a fresh list is compared, so a row without a version
    // doesn't look replaced.
    const { id, fileVersion = 0, title = '' } = row;
    const show = (file: Omit<CertificateView, 'id' | 'fileVersion' | 'title'>) =>
      this.setState({ certView: { id, fileVersion, title, ...file } });
    show({ loading: true });
    this.openModal('certView');
    await load(
      still,
      async (data) => {
        const file = await data.openCertificate(row);
        // After the wait, the address either becomes the page's to revoke later or, if another
        // request has overtaken this one, is revoked here. Without this, a late file would stay in
        // memory with no one holding its address.
        if (still()) this._certHref = file.href;
        else globalThis.OEAuth?.revokeOpenBlob(file.href);
        return file;
      },
      {
        done: ({ href, type, fileName }) => show({ loading: false, href, type, fileName }),
        failed: (error) => {
          // An error with the code 'stale' leaves the view as it is.
          if (fieldsOf(error).code !== 'stale')
            show({ loading: false, err: reasonOf(error, 'Không mở được tệp chứng nhận.') });
        },
      },
    );
  },

  /** The notice tells why a viewer that was open has gone. */
  certCloseView(this: Portal, notice = ''): void {
    const { certView, modal } = this.state;
    // This runs even when no view is open, so a request still under way is outdated too.
    const patch = released(this);
    if (!certView) return;
    this.setState(notice ? { ...patch, quyenNotice: notice } : patch);
    // `modal` was read before the state changed. If another dialog has taken the place, it stays
    // open.
    if (modal === 'certView') this.closeModal('done');
  },
};

function released(page: Portal): Patch {
  page._certViewReq += 1;
  if (page._certHref) globalThis.OEAuth?.revokeOpenBlob(page._certHref);
  page._certHref = '';
  // The initial state serves as the patch that empties the view; a caller that ignores it has
  // released the file but not cleared `certView`.
  return state;
}

export const shows = (page: Portal): boolean => page.state.certView !== null;

export function bindings({ state: { certView, modal } }: Portal) {
  // The defaults let the dialog render before a file or its type is known: an empty `type` gives
  // neither a frame nor an image.
  const { loading = false, href = '', type = '', fileName, title = '', err = '' } = certView ?? {};
  const isPdf = type === 'application/pdf';
  return {
    certificateViewer:
      modal === 'certView'
        ? {
            title,
            loading,
            href,
            err,
            isFrame: isPdf && canFramePdf(),
            elsewhere: isPdf && !canFramePdf() ? `${PDF_ELSEWHERE} Bấm Tải về để xem.` : '',
            isImage: type.startsWith('image/'),
            fileName: fileName || 'chung-nhan',
          }
        : null,
  };
}

/** Another dialog has opened in its place. */
export function updated(page: Portal): void {
  // Once `certView` is null, `certCloseView` returns before setting state, so repeated updates
  // don't set off further renders.
  if (page.state.modal !== 'certView') page.certCloseView();
}

export const actorChanged = released;

export function loadsOutdated(page: Portal): void {
  page.certCloseView();
}
