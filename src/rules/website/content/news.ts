/*
 * Merges published news into the list and the articles together, since each list item names its
 * article by key. Changed and added items go through the same step, which writes an article under
 * a fresh key and returns the list item that points to it. Hidden items leave the list, but their
 * articles stay in the table.
 */
import { builtinsOf } from './builtins';
import type { Article, ContentSet, NewsItem } from './set';
import type { Slot, Slots } from './slots';
import { lines, paras } from './text-forms';

interface Category {
  readonly cat: string;
  readonly accent: string;
  readonly soft: string;
}

const NOTICE: Category = { cat: 'Thông báo', accent: 'var(--ql-teal-ink)', soft: 'var(--ql-mint)' };

const NEWS_CAT: ReadonlyMap<string | undefined, Category> = new Map([
  ['event', { cat: 'Sự kiện', accent: 'var(--ql-teal-ink)', soft: 'var(--ql-mint)' }],
  ['guide', { cat: 'Cẩm nang', accent: 'var(--ql-navy)', soft: 'var(--ql-navy-tint)' }],
  ['notice', NOTICE],
  ['student', { cat: 'Học viên Quilo', accent: 'var(--ql-teal-ink)', soft: 'var(--ql-mint)' }],
]);

type NewsTables = Pick<ContentSet, 'NEWS_LIST' | 'ARTICLES'>;

/** Added news come first, the newest on top. Each changed item gets an article of its own: built-in ones are shared. */
export function mergeNews(tables: NewsTables, slots: Slots): NewsTables {
  // A copy, because `publish` writes into it; the built-in table must stay as it is for the next
  // merge.
  const articles: Record<string, Article> = { ...tables.ARTICLES };
  const publish = (slot: Slot, item?: NewsItem): NewsItem => {
    const art = `cms:${slot.key}`;
    const { data } = slot;
    // The record's category wins if it is known, then that of the built-in item, then the notice.
    const category = NEWS_CAT.get(data.catKey) ?? NEWS_CAT.get(item?.catKey) ?? NOTICE;
    const date = data.date || item?.date || '';
    const title = data.title || item?.title || '';
    articles[art] = {
      ...articleOf(data, item && tables.ARTICLES[item.art]),
      ...category,
      date,
      title,
    };
    // `id` and `slot` stand before `...item`, so a changed item keeps its own: `n5` stays with
    // `news-5`, while an added `x3000` gets `cms-x3000`. `art` stands after it, to replace the
    // shared key.
    return {
      id: slot.key,
      slot: `cms-${slot.key}`,
      ...item,
      art,
      cat: category.cat,
      catKey: data.catKey || item?.catKey || 'notice',
      date,
      accent: category.accent,
      title,
      cms: true,
    };
  };

  const builtin = builtinsOf.news(tables);
  const kept = builtin.flatMap(({ key, src }) => {
    const slot = slots.of('news', key);
    if (!slot) return [src];
    return slot.published ? [publish(slot, src)] : [];
  });
  // Sorted as records, because the list items no longer carry `order`.
  const added = [...slots.added('news', builtin)]
    .sort((one, other) => other.order - one.order)
    .map((slot) => publish(slot));
  return { NEWS_LIST: [...added, ...kept], ARTICLES: articles };
}

function articleOf(
  data: Slot['data'],
  builtin: Article | undefined,
): Omit<Article, 'cat' | 'date' | 'title'> {
  const body = paras(data.body);
  const image = data.image ?? '';
  // The built-in credit names the author of the built-in picture only.
  const ownImage = builtin?.image === image;
  // An empty lead is kept and only a missing one falls back, whereas a body without paragraphs
  // takes the built-in one. `facts` never falls back.
  return {
    ...builtin,
    lead: data.lead ?? builtin?.lead ?? '',
    body: body.length ? body : (builtin?.body ?? []),
    facts: lines(data.facts),
    image,
    imageCredit: ownImage ? builtin.imageCredit : '',
    imageHref: ownImage ? builtin.imageHref : '',
  };
}
