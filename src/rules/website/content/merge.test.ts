/*
 * Runs the merge and the editor's row list on small tables and compares whole results. The
 * fixtures are typed as part of the content set, so tables that a test does not need are missing.
 * Each test builds records through one helper, passes them in with the hidden ids and looks at a
 * single table of the view. Nothing is reset between tests, so they also depend on the merge
 * leaving the shared fixtures unchanged.
 */
import { describe, expect, test } from 'vitest';
import type { SiteContent } from '../../../records';
import { builtins } from './builtins';
import { apply } from './merge';
import { adminRows } from './rows';
import type { ContentSet } from './set';

/**
 * Both news items below point to this one object, which lets a test prove that changing one item
 * leaves the article of the other alone.
 */
const article = {
  cat: 'Cẩm nang',
  date: '01.06.2026',
  image: './assets/rvk.jpg',
  imageCredit: 'An',
  imageHref: 'https://an.example',
  title: 'RVK là gì?',
  lead: 'Dẫn',
  body: ['một', 'hai'],
  facts: ['ý'],
};
const news = { art: 'rvk', cat: 'Cẩm nang', catKey: 'guide', date: '01.06.2026', accent: 'var(--ql-navy)' };
const level = { no: 'A1', name: 'Adventure 1', cefr: 'Pre-A1', focus: 'Nghe', hours: '72 buổi' };
const photo = { image: './assets/t1.jpg', credit: 'An', href: 'https://an.example', illustrative: true };

/**
 * The promos carry no key of their own; records reach them by position, `p1` for the first and
 * `p2` for the second. The second has no `soft`, and the documents have no number, so defaults can
 * be seen.
 */
const tables = {
  NEWS_LIST: [
    { ...news, id: 'n1', slot: 'news-1', title: 'RVK là gì?' },
    { ...news, id: 'n5', slot: 'news-5', title: 'Đọc báo cáo RVK' },
  ],
  ARTICLES: { rvk: article },
  PLANS: [],
  PROMOS: [
    { value: '−10%', title: 'Đăng ký sớm', body: '', until: '', accent: 'var(--ql-navy)' },
    { value: '−5%', title: 'Anh chị em', body: '', until: '' },
  ],
  JOBS: [],
  FAQS: [],
  CAMPUSES: [],
  TEACHERS: [{ key: 't1', role: 'Giáo viên', name: '', bio: '', ...photo }],
  COURSES: {
    adventure: {
      tag: 'Tiểu học',
      name: 'Adventure',
      nameEn: '',
      intro: 'Học qua chuyện',
      age: '6–11',
      length: '',
      outcomes: [{ title: 'Nghe', body: 'hiểu chuyện ngắn' }],
      levels: [level],
    },
  },
  ECO: {
    eyebrow: '',
    title: 'Hệ sinh thái',
    lead: '',
    pillars: [
      { tag: 'RVK', title: 'Báo cáo', body: 'Mỗi tháng' },
      { tag: 'STEM', title: 'STEM', body: 'Bằng tiếng Anh' },
    ],
    ctaTitle: '',
    ctaBody: '',
    ctaLabel: '',
    facts: { rvk: 'Đều | mỗi tháng', stem: 'Nhỏ | 12 bạn', ai: '' },
  },
  DOCSETS: {
    kinder: { name: 'Kindergarten', tag: '', desc: '', count: '' },
    adventure: { name: 'Adventure', tag: '', desc: '', count: '', ink: 'var(--ql-navy)' },
  },
} satisfies Partial<ContentSet>;

/**
 * Type and key come from the id: `promo__p1` gives type `promo` and key `p1`. `more` is spread
 * last, so a test can override the status, the order or any other default.
 */
function record(id: string, data: Record<string, string>, more: Partial<SiteContent> = {}): SiteContent {
  const [type = '', key = ''] = id.split('__');
  return { id, type, key, status: 'published', data, order: 0, byUid: 'a', ...more };
}

const draft = { status: 'draft' } as const;

test('without records the website says what is built in', () => {
  // `DOCSETLIST` is taken out first because it is derived and has no counterpart in the tables.
  // `toEqual` ignores keys that are `undefined`, so the pages missing from the fixture do not
  // count as differences.
  const { DOCSETLIST, ...view } = apply(tables, null, null);
  expect(view).toEqual(tables);
  expect(DOCSETLIST?.map(({ key, order, builtin }) => [key, order, builtin])).toEqual([
    ['kinder', 1, true],
    ['adventure', 2, true],
  ]);
});

describe('a built-in item', () => {
  const changed = record('promo__p1', { value: '−20%', title: 'Hè', body: '', until: '' });
  const item = { ...changed.data, accent: 'var(--ql-navy)', cms: true };
  const other = tables.PROMOS[1];
  // The columns are name, records, hidden ids and expected promos. A draft takes the built-in item
  // away just as a hidden id does, but a published record wins over a hidden id and over a later
  // archived copy. Ids with a capital letter or a single underscore, and `null`, hide nothing.
  test.each([
    ['hidden', [], ['promo__p1'], [other]],
    ['a draft that an administrator can read', [{ ...changed, ...draft }], [], [other]],
    ['published while still listed as hidden', [changed], ['promo__p1'], [item, other]],
    ['archived after it was published', [changed, { ...changed, status: 'archived' }], [], [item, other]],
    ['hidden under ids that are none', [], ['Promo__p1', 'promo__p_1', null], tables.PROMOS],
  ] as const)('%s', (_name, records, hidden, promos) => {
    expect(apply(tables, records, hidden).PROMOS).toEqual(promos);
  });
});

test('an added item is made from its data alone', () => {
  const data = { value: '1 buổi', title: 'Học thử', body: '', until: '' };
  const added = record('promo__xk3', data);
  // `slice(2)` skips the two built-in promos. The draft `xk4` must not appear, and the key and
  // both colours come from the merge, not from the data.
  expect(apply(tables, [added, record('promo__xk4', data, draft)], []).PROMOS?.slice(2)).toEqual([
    { ...data, key: 'xk3', accent: 'var(--ql-teal-ink)', soft: 'var(--ql-mint)', cms: true },
  ]);
});

test('news: added ones first, the newest on top; a changed one no longer shares its article', () => {
  // The orders are deliberately unsorted, so the expected 3000, 2000, 1000 can only come from
  // sorting.
  const added = [1000, 3000, 2000].map((order) =>
    record(`news__x${order}`, { title: `${order}` }, { order }),
  );
  // Covers the different fallbacks at once: the missing date and the empty body come from the
  // built-in article, while the empty lead stays empty and the empty image drops the credit and
  // its link.
  const changed = record('news__n5', { title: 'Mới', catKey: 'event', lead: '', body: '', image: '' });
  const { NEWS_LIST, ARTICLES } = apply(tables, [...added, changed], []);
  expect(NEWS_LIST?.map(({ id, art }) => [id, art])).toEqual([
    ['x3000', 'cms:x3000'],
    ['x2000', 'cms:x2000'],
    ['x1000', 'cms:x1000'],
    ['n1', 'rvk'],
    ['n5', 'cms:n5'],
  ]);
  expect(NEWS_LIST?.[0]).toEqual({
    id: 'x3000',
    slot: 'cms-x3000',
    art: 'cms:x3000',
    cat: 'Thông báo',
    catKey: 'notice',
    date: '',
    accent: 'var(--ql-teal-ink)',
    title: '3000',
    cms: true,
  });
  // `toBe` checks identity: the article that `n1` still uses must be the very same object, not an
  // equal copy.
  expect(ARTICLES?.rvk).toBe(article);
  expect(ARTICLES?.['cms:n5']).toEqual({
    cat: 'Sự kiện',
    accent: 'var(--ql-teal-ink)',
    soft: 'var(--ql-mint)',
    date: '01.06.2026',
    title: 'Mới',
    lead: '',
    body: ['một', 'hai'],
    facts: [],
    image: '',
    imageCredit: '',
    imageHref: '',
  });
});

// `B9` is no level of this course, so its line is dropped. Alone, it leaves no valid level and the
// built-in list stays; next to an `A1` line, only `A1` remains, with its built-in name and the new
// texts.
test.each([
  ['B9 | A1 | Nói | 1', [level]],
  ['B9 | A1 | Nói | 1\nA1 | A1 | Nói | 36 buổi', [{ ...level, cefr: 'A1', focus: 'Nói', hours: '36 buổi' }]],
])('a course keeps its level codes: %j', (levels, expected) => {
  const { COURSES } = apply(
    tables,
    [record('course__adventure', { intro: 'Mới', levels, outcomes: '' })],
    [],
  );
  expect(COURSES?.adventure).toMatchObject({
    name: 'Adventure',
    intro: 'Mới',
    outcomes: [],
    levels: expected,
  });
});

test('the credit of a built-in photo goes with the photo', () => {
  const texts = { role: 'Giáo viên', name: 'Bình', bio: '' };
  // Everything but the image is the same in both calls, so a difference in credit, link or
  // `illustrative` can only come from the photo.
  const teacher = (image: string) =>
    apply(tables, [record('teacher__t1', { ...texts, image })], []).TEACHERS?.[0];
  expect(teacher(photo.image)).toEqual({ key: 't1', ...texts, ...photo, cms: true });
  const own = { image: './assets/binh.jpg', credit: '', href: '', illustrative: false };
  expect(teacher(own.image)).toEqual({ key: 't1', ...texts, ...own, cms: true });
});

test('the ecosystem page: an old record leaves the boxes, an empty field hides one, missing lines keep pillars', () => {
  // The record has no `rvkFacts`, so that box stays, while the empty `stemFacts` clears its box.
  // The pillar line starts with an empty tag and has no body, so only the title changes; the
  // second pillar has no line at all.
  const { ECO } = apply(
    tables,
    [record('eco__page', { title: 'Mới', stemFacts: '', pillars: '| Sổ RVK' })],
    [],
  );
  expect(ECO).toMatchObject({
    title: 'Mới',
    pillars: [{ tag: 'RVK', title: 'Sổ RVK', body: 'Mỗi tháng' }, tables.ECO.pillars[1]],
    facts: { rvk: 'Đều | mỗi tháng', stem: '', ai: '' },
  });
});

test('document sets are sorted by their number, one without a number first', () => {
  const records = [
    record('docset__xa', { name: 'Hè', order: '' }),
    record('docset__adventure', { order: '9' }),
    record('docset__xb', { name: 'Tết', order: '1' }),
  ];
  const sets = apply(tables, records, []).DOCSETLIST;
  // The numbers are 0 for `xa`, 1 for `kinder` and `xb`, and 9 for `adventure`. The tie at 1 keeps
  // the built-in set before the added one.
  expect(sets?.map(({ key, name, cms }) => [key, name, cms])).toEqual([
    ['xa', 'Hè', true],
    ['kinder', 'Kindergarten', undefined],
    ['xb', 'Tết', true],
    ['adventure', 'Adventure', true],
  ]);
});

test('the editor lists built-in items with the latest record of each, then the added ones', () => {
  const changed = record('promo__p1', { title: 'Hè' });
  // Has the same key as `changed` and comes later in the list, so it must be the one shown, even
  // though it is archived.
  const latest = { ...changed, status: 'archived', data: { title: 'Thu' } } as const;
  const added = record('promo__xk3', { title: 'Học thử' }, { ...draft, order: 5 });
  const [first, second] = builtins('promo', tables);
  const row = { builtin: true, label: '', order: 0 };
  // Unlike the website, the editor also gets archived and draft records. The `faq` record must not
  // show up among the promos, and `p2` has no record, hence `default`.
  expect(adminRows('promo', tables, [changed, added, latest, record('faq__f1', {})])).toEqual([
    { ...row, key: 'p1', doc: latest, status: 'archived', data: { ...first?.data, title: 'Thu' } },
    { ...row, key: 'p2', doc: null, status: 'default', data: second?.data },
    { ...row, key: 'xk3', builtin: false, doc: added, status: 'draft', data: added.data, order: 5 },
  ]);
});
