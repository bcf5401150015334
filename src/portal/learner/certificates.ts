/*
 * Asks for the certificate watch after an update; once loads are outdated, it counts up
 * `_certLearnReq` and closes the viewer.
 */
import type { Dialogs, Portal } from '../portal';

export const fields = { _certLearnReq: 0 };

export const dialogs: Dialogs<'certView'> = {
  certView: {
    title: 'Xem chứng nhận',
    lead: 'Tệp mở tại chỗ theo quyền; Tải về để lưu.',
    size: 'l',
    kicker: 'Chứng nhận',
    tone: 'info',
  },
};

export function updated(page: Portal): void {
  page.startCertWatch();
}

export function loadsOutdated(page: Portal): void {
  page._certLearnReq += 1;
  page.certCloseView();
}
