import type { Pages, Portal } from '../../../portal';
import { publicCampuses } from '../../public-items';

export const pages: Pages = ['campus'];

export function bindings(page: Portal) {
  const info = page.siteInfo();
  return {
    isCampus: true,
    campusEyebrow: info.campusEyebrow,
    campusMap: page.sitePicture('campus-map'),
    campusRows: publicCampuses(page),
    visitFormLead: info.visitFormLead,
    visitCampusOptions: info.visitCampusOptions ?? [{ key: 'pending', t: 'Chưa công bố cơ sở' }],
    partnerLine: info.partnerLine,
  };
}
