import type { Article, Job, NewsItem, Promo, WebsiteCampus } from '../../rules/website/content/set';
import { campusCounts } from '../../rules/website/facts/centre';
import type { Portal } from '../portal';

/**
 * Which items visitors may see. What an administrator has published always shows; of the built-in items only those that
 * rest on facts the centre has confirmed.
 */
export function publicCampuses(page: Portal): readonly WebsiteCampus[] {
  const confirmed = page.siteInfo().campuses ?? [];
  return page.siteView().CAMPUSES.flatMap((campus) => {
    if (campus.cms) return [campus];
    const known = confirmed.find(({ key }) => key === campus.key);
    return known ? [known] : [];
  });
}

/** Those that the website names. Until the centre has confirmed its own, they stand there without name and address. */
export function namedCampuses(page: Portal): readonly WebsiteCampus[] {
  const { campusListed } = page.siteInfo();
  return publicCampuses(page).filter(({ cms }) => cms || campusListed);
}

/** How many campuses there are, as the visitor can count them. */
export const publicCounts = (page: Portal) => campusCounts(namedCampuses(page));

/** The campus that the visitor has chosen, or the first. The editor may have taken all of them off. */
export function campusToVisit(page: Portal, chosen: string | undefined) {
  const open = publicCampuses(page);
  return open.find(({ key }) => key === chosen) ?? open[0] ?? noCampus;
}

const noCampus = { key: '', name: 'Cơ sở chờ xác nhận', city: '', addr: '', phone: '', rooms: '', open: '' };

/** What one level costs, in the words of the programme's own page: the editor changes the fee there alone. */
export function publicFee(page: Portal, programme: string): string | undefined {
  const { priceListed, pendingPrice } = page.siteInfo();
  return (priceListed && page.siteView().COURSES[programme]?.price) || pendingPrice;
}

export function publicNews(page: Portal): readonly NewsItem[] {
  const { publicNewsIds = [] } = page.siteInfo();
  return page.siteView().NEWS_LIST.filter(({ id, cms }) => cms || publicNewsIds.includes(id));
}

export function publicJobs(page: Portal): readonly Job[] {
  const { jobsPayOn } = page.siteInfo();
  return page.siteView().JOBS.filter(({ cms }) => cms || jobsPayOn);
}

export function publicPromos(page: Portal): readonly Promo[] {
  const { promoOk } = page.siteInfo();
  return page.siteView().PROMOS.filter(({ cms }) => cms || promoOk);
}

/** The article behind a key. Until news is confirmed, all built-in ones lead to the guide. */
export function publicArticle(page: Portal, key: string): Article | undefined {
  const { ARTICLES } = page.siteView();
  const isOpen = key.startsWith('cms:') || page.siteInfo().newsOk;
  return (isOpen && ARTICLES[key]) || ARTICLES.rvk;
}

/** A news item as its card shows it. */
export function newsCard(page: Portal, { id, art, cat, date, title }: NewsItem) {
  const { image = '', lead = '' } = page.siteView().ARTICLES[art] ?? {};
  return {
    key: id,
    cat,
    date,
    title,
    image,
    lead,
    line: [cat, date].filter(Boolean).join(' · '),
    open: page.showPage({ page: 'article', article: art }),
  };
}
