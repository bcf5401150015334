import { entryOf, fields } from '../../../../common/record';
import type { Pages, Portal } from '../../../portal';

/** Which form was sent: `lead`, `visit` or `apply`. */
export const state = { thanks: 'lead' };

export const pages: Pages = ['thanks'];

export function bindings(page: Portal) {
  const { intakeOk } = page.siteInfo();
  return {
    isThanks: true,
    thanks: thanksFor(page),
    thanksMark: intakeOk ? '✓' : '—',
  };
}

/** Until somebody receives the forms, only an administrator's preview shows the real words of thanks. */
function thanksFor(page: Portal) {
  const info = page.siteInfo();
  const { THANKS } = page.siteView();
  const texts = entryOf(THANKS, page.state.thanks) ?? THANKS.lead;
  if (texts && (info.intakeOk || fields(page.state.sitePreview).type === 'thanks')) {
    const steps = globalThis.OESiteContent?.pipes(texts.steps, 2) ?? [];
    return { ...texts, steps: steps.map(([title, body], place) => ({ no: place + 1, title, body })) };
  }
  return {
    title: info.thanksPendingTitle ?? 'Đăng ký chưa mở',
    body: info.thanksPendingBody,
    steps: [
      { no: 1, title: 'Chưa gửi', body: info.formHint },
      { no: 2, title: 'Kênh liên hệ', body: info.pendingContact },
      { no: 3, title: 'Học phí & cơ sở', body: info.pendingPrice },
    ],
  };
}
