import { twoDigits } from '../../../../common/words';
import type { Pages, Portal } from '../../../portal';

export const pages: Pages = ['about'];

export function bindings(page: Portal) {
  const { ABOUT } = page.siteView();
  return {
    isAbout: true,
    about: ABOUT,
    aboutValues: ABOUT.values.map((value, place) => ({ ...value, no: twoDigits(place + 1) })),
  };
}
