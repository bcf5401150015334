import type { Pages, Portal } from '../../../portal';
import { publicAddress } from '../../public-address';

export const pages: Pages = ['docs'];

/** Five printed pages that show what a level is taught with. */
const courseMaterials = './course-materials.html';

export function bindings(page: Portal) {
  const { DOCPAGE, DOCSETS, DOCSETLIST } = page.siteView();
  const sets = DOCSETLIST ?? Object.entries(DOCSETS).map(([key, set]) => ({ ...set, key, builtin: true }));
  return {
    isDocs: true,
    docPage: DOCPAGE,
    docSets: sets.map((set) => {
      const { key, builtin } = set;
      const address = 'file' in set ? publicAddress(set.file) || publicAddress(set.link) : '';
      return {
        ...set,
        frameId: `v3-doc-${key}`,
        programme: builtin ? key : '',
        href: builtin ? '#' : address || '#',
        target: builtin ? '_self' : '_blank',
        open: builtin ? page.showPage({ page: 'docSet', docSet: key }) : undefined,
      };
    }),
    proofOn: DOCPAGE.proofShow !== 'hide',
    proofHref: publicAddress(DOCPAGE.file) || publicAddress(DOCPAGE.proofLink) || courseMaterials,
    docNotes: globalThis.OESiteContent?.pipes(DOCPAGE.notes, 2).map(([title, body]) => ({ title, body })),
  };
}
