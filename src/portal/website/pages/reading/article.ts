import type { Pages, Portal } from '../../../portal';
import { publicArticle } from '../../public-items';

export const state = { article: 'rvk' };

export const pages: Pages = ['article'];

export function bindings(page: Portal) {
  return {
    article: publicArticle(page, page.state.article),
    // The link names a campus, which may still be unconfirmed.
    articleTellsOfCampuses: page.siteInfo().newsOk,
  };
}
