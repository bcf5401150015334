import type { Portal } from '../../portal';

export const pages = ['home'];

export function bindings(page: Portal) {
  const { HOME } = page.siteView();
  const { sizeChip, sizeHero, rvkCadenceLabel } = page.siteInfo();
  // Punctuation after the accented words belongs to the sentence, not to the highlight.
  const accent = HOME.accent.replace(/[\s,.;:!?]+$/, '');
  return {
    opening: {
      ...HOME,
      accent,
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
