import type { Pages, Portal } from '../../portal';

export const pages: Pages = ['home'];

export function bindings(page: Portal) {
  const { HOME } = page.siteView();
  const { sizeChip, sizeHero, rvkCadenceLabel } = page.siteInfo();
  // Punctuation after the accented words belongs to the sentence, not to the highlight.
  const accent = HOME.accent.replace(/[\s,.;:!?]+$/, '');
  return {
    opening: {
      ...HOME,
      // A few words stay together under their highlight; more would not fit a phone.
      accent: accent.length > 14 ? accent : accent.replaceAll(' ', '\u00a0'),
      accentEnd: HOME.accent.slice(accent.length),
      cta1: HOME.cta1 || 'Kiểm tra trình độ miễn phí',
      cta2: HOME.cta2 || 'Xem các chương trình',
      credit: HOME.cms ? '' : HOME.credit,
    },
    sizeChip,
    sizeHero,
    rvkCadenceLabel,
  };
}
