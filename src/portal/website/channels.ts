import type { Portal } from '../portal';

export const sharesBindings = true;

/** How to reach the centre, as every page says it. A channel that is not confirmed is never named. */
export function bindings(page: Portal) {
  const info = page.siteInfo();
  const { hotlineLabel = 'Liên hệ', emailLabel = '', callCta = 'Xem cách liên hệ' } = info;
  return {
    hotlineLabel,
    emailLabel,
    // Both pending, they read the same.
    contactLines: [...new Set([hotlineLabel, emailLabel])].filter(Boolean),
    callCta,
    callAria: info.callAria ?? callCta,
    callHref: info.callHref ?? '#',
    zaloNavHref: info.zaloNavHref ?? '#',
    zaloAria: info.zaloAria,
    socialTarget: info.socialTarget,
    pendingContact: info.pendingContact,
  };
}
