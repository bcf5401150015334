import type { Pages, Portal } from '../../portal';
import { HOMEBLOCKS_BASE } from '../content/home';

export const pages: Pages = ['home'];

const pillars = [
  { tag: 'RVK', bar: 86 },
  { tag: 'STEM', bar: 72 },
  { tag: 'AI', bar: 94 },
  { tag: 'SCH', bar: 64 },
];

export function bindings(page: Portal) {
  const { HOMEBLOCKS } = page.siteView();
  const rules = globalThis.OESiteContent;
  const [texts, builtinTexts] = [HOMEBLOCKS, HOMEBLOCKS_BASE].map((blocks) =>
    rules?.pipes(blocks.ecoPillars, 2),
  );
  const [points, builtinPoints] = [HOMEBLOCKS, HOMEBLOCKS_BASE].map((blocks) =>
    rules?.lines(blocks.rvkBullets),
  );
  return {
    ecosystem: HOMEBLOCKS,
    pillarCards: pillars.map((pillar, place) => ({
      ...pillar,
      title: texts?.[place]?.[0] || builtinTexts?.[place]?.[0],
      body: texts?.[place]?.[1] || builtinTexts?.[place]?.[1],
    })),
    sampleReport: barsOf(HOMEBLOCKS.rvkDemo) ?? barsOf(HOMEBLOCKS_BASE.rvkDemo),
    reportPoints: [
      page.siteInfo().sizeChip,
      ...[0, 1].map((place) => points?.[place] || builtinPoints?.[place]),
    ],
    band: page.sitePicture('band'),
  };
}

function barsOf(chart: string) {
  const read = globalThis.OESiteContent?.rvkDemo(chart);
  return read && 'rows' in read ? read.rows : undefined;
}
