import type { Pages, Portal } from '../../../portal';
import { newsCard, publicArticle, publicNews } from '../../public-items';

export const state = { article: 'rvk' };

export const pages: Pages = ['article'];

export function bindings(page: Portal) {
  const { article } = page.state;
  // Several news items may tell of one article.
  const others = publicNews(page).filter(
    ({ art }, place, all) => art !== article && place === all.findIndex((item) => item.art === art),
  );
  return {
    article: publicArticle(page, article),
    articleMore: others.slice(0, 2).map((item) => newsCard(page, item)),
  };
}
