/*
 * Works out which bars, buttons and footer stand around a page from the page key, the role, the
 * gate and the width. `chrome()` stores nothing: `bindings` and `updated` each call it anew, so
 * their answers agree for the same state. The website's parts and the portal's bars exclude each
 * other, since both hang on `hideMktChrome`.
 */
import { isStaffRole } from '../../../common/centre/staff-role';
import type { Portal } from '../../portal';

export const methods = {
  /** What stands around the page: the website's own parts, or the portal's bar for this role. */
  chrome(this: Portal) {
    const { page, narrow } = this.state;
    const role = this.myRole();
    const isOpen = this.gate() === 'ok';
    // The login page drops the website's parts even where it is not protected. With an open gate,
    // staff keep their bar there, while `showPhBar` asks for a protected page.
    const hideMktChrome = this.isProtected(page) || page === 'login';
    return {
      hideMktChrome,
      showPhBar: (role === 'ph' || role === 'hv') && this.isProtected(page) && isOpen,
      showStaffBar: isStaffRole(role) && hideMktChrome && isOpen,
      showMktTicker: !hideMktChrome,
      showMktNav: !hideMktChrome,
      showMktMobileActions: narrow && !hideMktChrome,
      /** The website's buttons: along the lower edge of narrow screens, else floating. */
      showMktCta: narrow && !hideMktChrome,
      showMktFloat: !narrow && !hideMktChrome,
      showPortalFooter: this.signedUser() !== null && hideMktChrome && isOpen,
    };
  },
};

export function updated(page: Portal): void {
  document.documentElement.dataset.mktCta = page.chrome().showMktCta ? '1' : '0';
}

/**
 * On narrow screens the head's log-out needs one of the inner bars; on wide ones being signed in
 * is enough, on website pages too.
 */
export function bindings(page: Portal) {
  const chrome = page.chrome();
  const { narrow } = page.state;
  const phBarLabel = page.myRole() === 'hv' ? 'Cổng học viên' : 'Cổng phụ huynh';
  const isInner = chrome.showPhBar || chrome.showStaffBar;
  return {
    ...chrome,
    headKind: chrome.hideMktChrome ? 'portal' : 'website',
    showIntroLink: isInner && !(narrow && chrome.showStaffBar),
    showAccount: !narrow,
    showHeadLogout: narrow ? isInner : page.signedUser() !== null,
    staffNavPhone: chrome.showStaffBar && narrow,
    staffNavWide: chrome.showStaffBar && !narrow,
    phBarLabel,
    introNavLabel: chrome.showPhBar ? phBarLabel : 'Khu vực nội bộ',
  };
}
