import { entryOf } from '../../../../common/record';
import type { Pages, Portal } from '../../../portal';

export const state = { docSet: 'kinder' };

export const pages: Pages = ['docSet'];

export function bindings(page: Portal) {
  const { DOCSETS, DOCSETLIST, DOCSETPAGE } = page.siteView();
  const key = entryOf(DOCSETS, page.state.docSet) ? page.state.docSet : 'kinder';
  const builtin = DOCSETS[key];
  const edited = DOCSETLIST?.find((set) => set.builtin && set.key === key);
  const texts = DOCSETPAGE[key];
  const name = edited?.name || builtin?.name;
  return {
    docSetKey: key,
    docSet: {
      name,
      tag: edited?.tag || builtin?.tag,
      desc: edited?.desc || builtin?.desc,
      count: edited?.count || builtin?.count,
    },
    docSetChips: globalThis.OESiteContent?.lines(texts?.chips).slice(0, 3),
    docSetPicture: page.siteEntryPicture('docset', key, name),
    docSetTexts: texts,
  };
}
