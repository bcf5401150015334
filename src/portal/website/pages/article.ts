import type { Portal } from '../../portal';
import { publicArticle } from '../public-items';

export const state = { article: 'rvk' };

export const pages = ['article'];

export function bindings(page: Portal) {
  return { article: publicArticle(page, page.state.article) };
}
