import type { Pages, Portal } from '../../../portal';
import { NEWS_CATS } from '../../content/news';
import { newsCard, publicNews } from '../../public-items';

export const state = { newsCat: 'all', newsMore: false };

export const pages: Pages = ['news'];

export function bindings(page: Portal) {
  const { newsCat, newsMore } = page.state;
  const items = publicNews(page).filter(({ catKey }) => newsCat === 'all' || catKey === newsCat);
  const [featured, ...others] = items.map((item) => newsCard(page, item));
  return {
    isNews: true,
    newsCats: NEWS_CATS.map(({ key, label }) => ({
      key,
      label,
      isChosen: key === newsCat,
      pick: () => page.setState({ newsCat: key, newsMore: false }),
    })),
    newsFeatured: featured,
    newsOthers: others.slice(0, newsMore ? 99 : 3),
    newsMoreOn: !newsMore && others.length > 3,
    showMoreNews: () => page.setState({ newsMore: true }),
  };
}
