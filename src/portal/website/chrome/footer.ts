import type { Portal } from '../../portal';

export function bindings(page: Portal) {
  const info = page.siteInfo();
  const social = [
    { key: 'FB', name: 'Facebook', href: info.facebookNav },
    { key: 'IG', name: 'Instagram', href: info.instagramNav },
    { key: 'YT', name: 'YouTube', href: info.youtubeNav },
    { key: 'TT', name: 'TikTok', href: info.tiktokNav },
  ];
  return {
    socialLinks: social.map((link) => ({ ...link, href: link.href ?? '#' })),
    siteFooterOn: !page.chrome().showPortalFooter && page.state.isPainted,
    hqLabel: info.hqLabel,
    /** The portal's own short footer names the hotline only when there is one to dial. */
    footerCallOn: info.contactOk === true,
  };
}
