import type { Pages, Portal } from '../../portal';
import { newsCard, publicNews } from '../public-items';

export const pages: Pages = ['home'];

export function bindings(page: Portal) {
  const latest = publicNews(page).slice(0, 3);
  return { latestNews: latest.map((item) => newsCard(page, item)) };
}
