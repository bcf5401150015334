import type { Pages, Portal } from '../../../portal';
import { namedCampuses, publicCampuses, publicCounts } from '../../public-items';

export const pages: Pages = ['campus'];

export function bindings(page: Portal) {
  const info = page.siteInfo();
  const campuses = namedCampuses(page).map(({ key, name, city }) => ({ key, t: `${name} · ${city}` }));
  return {
    isCampus: true,
    campusEyebrow: publicCounts(page).campusEyebrow,
    campusMap: page.sitePicture('campus-map'),
    campusRows: publicCampuses(page),
    visitFormLead: info.visitFormLead,
    visitCampusOptions: campuses.length > 0 ? campuses : [{ key: 'pending', t: 'Chưa công bố cơ sở' }],
    partnerLine: info.partnerLine,
  };
}
