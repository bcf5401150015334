import type { Pages, Portal } from '../../../portal';

export const pages: Pages = ['eco'];

/** The pillars in their order: their picture, and the box of facts below their text. */
const places = ['rvk', 'stem', 'ai', 'school'] as const;

export function bindings(page: Portal) {
  const { ECO } = page.siteView();
  const facts: Readonly<Record<string, string>> = ECO.facts ?? {};
  return {
    isEco: true,
    eco: ECO,
    ecoAction: ECO.ctaLabel || 'Đăng ký học thử',
    ecoPicture: page.sitePicture('eco-hero'),
    ecoPillars: ECO.pillars.map((pillar, place) => {
      const key = places[place] ?? '';
      const lines = globalThis.OESiteContent?.pipes(facts[key], 2).slice(0, 2) ?? [];
      return {
        ...pillar,
        key,
        pictureId: `v3-eco-${key}`,
        picture: page.sitePicture(`eco-${key}`),
        facts: lines.map(([label, text]) => ({ label, text })),
        hasFacts: lines.length > 0,
        isSchool: key === 'school',
      };
    }),
  };
}
