import type { Pages, Portal } from '../../portal';
import { publicCounts } from '../public-items';

export const pages: Pages = ['home'];

export function bindings(page: Portal) {
  const { HOMEBLOCKS } = page.siteView();
  const { cityRows = [] } = page.siteInfo();
  const { campusHeroTitle = '', campusLinkLabel = '' } = publicCounts(page);
  const edited = HOMEBLOCKS.cms ? (globalThis.OESiteContent?.pipes(HOMEBLOCKS.cities, 3) ?? []) : null;
  return {
    campusPicture: page.sitePicture('campus'),
    campusTitle: campusHeroTitle,
    campusMore: campusLinkLabel,
    cities: edited?.map(([city, detail, n], place) => ({ key: place, city, detail, n })) ?? cityRows,
  };
}
