import type { Pages, Portal } from '../../../portal';
import { newsCard, publicArticle, publicNews } from '../../public-items';

export const state = { article: 'rvk' };

export const pages: Pages = ['article'];

/** The built-in items that every article leads on to. */
const further: readonly string[] = ['n1', 'n2'];

export function bindings(page: Portal) {
  return {
    article: publicArticle(page, page.state.article),
    articleFurther: publicNews(page)
      .filter(({ id }) => further.includes(id))
      .map((item) => newsCard(page, item)),
  };
}
