import type { Portal } from '../../portal';
import { publicArticle } from '../public-items';

export const state = { article: 'rvk' };

export const pages = ['article'];

export function bindings(page: Portal) {
  const article = publicArticle(page, page.state.article);
  return { isArticle: true, article };
}

type State = typeof state;
declare module '../../portal' {
  interface PortalState extends State {}
}
