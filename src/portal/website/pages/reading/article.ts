import type { Pages, Portal } from '../../../portal';
import { publicArticle, publicNews } from '../../public-items';

export const state = { article: 'rvk' };

export const pages: Pages = ['article'];

export function bindings(page: Portal) {
  // Every article leads on to two built-in items, as the editor has them. One that is not public is not offered.
  const [rvk, campus12] = ['n1', 'n2'].map((id) => publicNews(page).find((item) => item.id === id));
  const to = (article = 'rvk') => page.showPage({ page: 'article', article });
  return {
    article: publicArticle(page, page.state.article),
    articleTitles: { rvk: rvk?.title, campus12: campus12?.title },
    openRvk: to(rvk?.art),
    openCampus12: to(campus12?.art),
  };
}
