/*
 * Turns the built-in tables and the stored records into the view that the website shows. Records
 * and hidden ids are first indexed as slots, looked up by type and key, and each table is then
 * merged by the rule for its kind. Lists can lose, change and gain items; single pages and keyed
 * tables only have their texts replaced, so an unpublished slot brings the built-in text back.
 * Published changes carry `cms: true`, and entries without a slot pass through as the same
 * objects.
 */
import type { Loose, Rows } from '../../../common/record';
import type { SiteContent } from '../../../records';
import { type Builtin, builtinsOf } from './builtins';
import { mergeNews } from './news';
import type { About, ContentSet, Course, Eco, ListedDocumentSet, Policy, SiteView, TitledText } from './set';
import { type Slot, type Slots, slotsOf } from './slots';
import { blocks, lines, pipes } from './text-forms';
import type { ContentType, FieldKey } from './types';

/**
 * The built-in content with the published records merged in. Builds new objects: the built-in tables serve the next
 * merge, and pages tell a changed view by its identity.
 */
export function apply(set: ContentSet, records: Rows<Loose<SiteContent>>, hiddenIds?: unknown): SiteView;
export function apply(
  set: Partial<ContentSet>,
  records: Rows<Loose<SiteContent>>,
  hiddenIds?: unknown,
): Partial<SiteView>;
export function apply(
  set: Partial<ContentSet>,
  records: Rows<Loose<SiteContent>>,
  hiddenIds?: unknown,
): Partial<SiteView> {
  // Indexed once and shared by all the merges below, so they agree on which records count.
  const slots = slotsOf(records, hiddenIds);
  // The news merge needs both tables, so a partial set without them gets empty ones.
  const { NEWS_LIST = [], ARTICLES = {} } = set;
  const page = <Entry extends object>(type: ContentType, key: string, entry: Entry | undefined) =>
    entry && overlay(entry, slots.of(type, key));
  const pages = <Entry extends object>(type: ContentType, table: Keyed<Entry> | undefined) =>
    table && mapTable(table, (entry, key) => overlay(entry, slots.of(type, key)));
  // Like `pages`, but for lists whose entries hold their own key; the order of the list stays.
  const pictures = <Entry extends { readonly key: string }>(
    type: ContentType,
    table: readonly Entry[] | undefined,
  ) => table?.map((entry) => overlay(entry, slots.of(type, entry.key)));

  // `...set` comes first so that the merged tables replace the built-in ones, while `DOCSETS`,
  // which has no merge of its own, passes through. A table missing from a partial set stays
  // `undefined` in the entries guarded by `&&` or `?.`.
  return {
    ...set,
    ...mergeNews({ NEWS_LIST, ARTICLES }, slots),
    ...mergeLists(set, slots),
    COURSES: set.COURSES && mapTable(set.COURSES, (entry, key) => courseWith(entry, slots.of('course', key))),
    ABOUT: set.ABOUT && aboutWith(set.ABOUT, slots.of('about', 'page')),
    POLICIES:
      set.POLICIES && mapTable(set.POLICIES, (entry, key) => policyWith(entry, slots.of('policy', key))),
    ECO: set.ECO && ecoWith(set.ECO, slots.of('eco', 'page')),
    HOME: page('home', 'hero', set.HOME),
    HOMEBLOCKS: page('homeblocks', 'main', set.HOMEBLOCKS),
    DOCPAGE: page('docpage', 'page', set.DOCPAGE),
    HIRE: page('hire', 'careers', set.HIRE),
    PRICING: page('pricing', 'page', set.PRICING),
    CONTACTPAGE: page('contactpage', 'page', set.CONTACTPAGE),
    COURSECOMMON: page('coursecommon', 'page', set.COURSECOMMON),
    DOCSETPAGE: pages('docsetpage', set.DOCSETPAGE),
    THANKS: pages('thanks', set.THANKS),
    QUIZLEVEL: pages('quizlevel', set.QUIZLEVEL),
    QUIZRES: pages('quizres', set.QUIZRES),
    QUIZ: pages('quiz', set.QUIZ),
    PAGEIMGS: pictures('pageimg', set.PAGEIMGS),
    PROGCARDS: pictures('progcard', set.PROGCARDS),
    DOCSETLIST: set.DOCSETS && documentSets(set, slots),
  };
}

type Keyed<Entry> = Readonly<Record<string, Entry>>;

function mapTable<Entry, Result>(
  table: Keyed<Entry>,
  change: (entry: Entry, key: string) => Result,
): Record<string, Result> {
  return Object.fromEntries(Object.entries(table).map(([key, entry]) => [key, change(entry, key)]));
}

/** An empty field of the record empties the text. */
function overlay<Entry extends object>(entry: Entry, slot: Slot | undefined): Entry {
  // Fields that the record lacks keep the built-in text, as only keys present in `slot.data`
  // overwrite. A slot that is not published changes nothing here, whereas in `mergeList` it
  // removes the item.
  return slot?.published ? { ...entry, ...slot.data, cms: true } : entry;
}

/**
 * Ties `read` to the fields of one content type, so a misspelt field name in a `write` function
 * does not compile.
 */
type Read<Type extends ContentType> = (field: FieldKey<Type>) => string;

const reader = (data: Keyed<string | undefined>) => (field: string) => data[field] ?? '';

/** Replaces, takes off and appends items. `write` gives the item its texts, over the built-in one when there is one. */
function mergeList<Type extends ContentType, Entry extends object>(
  slots: Slots,
  type: Type,
  items: readonly Builtin<Type, Entry>[],
  write: (read: Read<Type>, entry: Entry | undefined, key: string) => Entry,
): Entry[] {
  // Three outcomes: without a slot the built-in object itself is kept, an unpublished slot takes
  // the item off, and a published one rewrites it in the same place. The built-in data lies under
  // the record's data, so a missing field falls back while an empty one empties the text.
  const kept = items.flatMap(({ key, data, src }) => {
    const slot = slots.of(type, key);
    if (!slot) return [src];
    return slot.published ? [{ ...write(reader({ ...data, ...slot.data }), src, key), cms: true }] : [];
  });
  // Added items have no built-in data beneath, so missing fields read as empty. The key is set
  // after `write`, which gives one to promos, jobs and questions too, whose writers do not set it.
  const added = slots
    .added(type, items)
    .map(({ key, data }) => ({ ...write(reader(data), undefined, key), key, cms: true }));
  return [...kept, ...added];
}

/**
 * Colours for added promos and jobs. A built-in item keeps its own, even if it has only one of the
 * two.
 */
const NEW_ITEM = { accent: 'var(--ql-teal-ink)', soft: 'var(--ql-mint)' };

function mergeLists(
  set: Partial<ContentSet>,
  slots: Slots,
): Pick<ContentSet, 'PLANS' | 'PROMOS' | 'JOBS' | 'FAQS' | 'CAMPUSES' | 'TEACHERS'> {
  // In the writers the built-in item is spread before the texts, so what `read` does not cover
  // survives, such as the `base` fee of a plan or the colours. `key` stands before the spread, so
  // it only fills in when the item brings none.
  return {
    PLANS: mergeList(slots, 'plan', builtinsOf.plan(set), (read, plan, key) => ({
      key,
      ...plan,
      name: read('name'),
      age: read('age'),
      sessions: read('sessions'),
      feats: lines(read('feats')),
    })),
    PROMOS: mergeList(slots, 'promo', builtinsOf.promo(set), (read, promo) => ({
      ...(promo ?? NEW_ITEM),
      value: read('value'),
      title: read('title'),
      body: read('body'),
      until: read('until'),
    })),
    JOBS: mergeList(slots, 'job', builtinsOf.job(set), (read, job) => ({
      ...(job ?? NEW_ITEM),
      title: read('title'),
      loc: read('loc'),
      type: read('type'),
      pay: read('pay'),
      tags: lines(read('tags')),
    })),
    FAQS: mergeList(slots, 'faq', builtinsOf.faq(set), (read, faq) => ({
      ...faq,
      q: read('q'),
      a: read('a'),
    })),
    CAMPUSES: mergeList(slots, 'campus', builtinsOf.campus(set), (read, campus, key) => ({
      key,
      ...campus,
      name: read('name'),
      city: read('city'),
      addr: read('addr'),
      phone: read('phone'),
      rooms: read('rooms'),
      open: read('open'),
    })),
    TEACHERS: mergeList(slots, 'teacher', builtinsOf.teacher(set), (read, teacher, key) => {
      // For an added teacher `teacher?.image` is `undefined`, which never equals the string read
      // here, so the credit starts empty. For a built-in one, `./assets/t1.jpg` unchanged keeps
      // its credit and any other path clears it.
      const image = read('image');
      // Credit and "illustration" belong to the built-in photo only.
      const photo = teacher?.image === image ? teacher : { credit: '', href: '', illustrative: false };
      return {
        key,
        ...teacher,
        role: read('role'),
        name: read('name'),
        bio: read('bio'),
        image,
        credit: photo.credit,
        href: photo.href,
        illustrative: photo.illustrative,
      };
    }),
  };
}

const titledTexts = (value: string): TitledText[] =>
  pipes(value, 2).map(([title = '', body = '']) => ({ title, body }));

/** Name and level codes stay those of the programme list. */
function courseWith(course: Course, slot: Slot | undefined): Course {
  // A draft or hidden course shows its built-in text; this merge cannot remove a course.
  if (!slot?.published) return course;
  const read = reader(slot.data);
  // Lines are matched by level code, not by position. The name comes from the built-in level, a
  // line with an unknown code is dropped, and a level without a line disappears, unless no valid
  // line is left at all.
  const levels = pipes(read('levels'), 4).flatMap(([no, cefr = '', focus = '', hours = '']) => {
    const level = course.levels?.find((one) => one.no === no);
    return level ? [{ ...level, cefr, focus, hours }] : [];
  });
  // `read` sees only the record here, without the built-in data beneath it, so a field that the
  // record lacks becomes empty instead of falling back. The name is not read and stays.
  return {
    ...course,
    tag: read('tag'),
    nameEn: read('nameEn'),
    intro: read('intro'),
    age: read('age'),
    length: read('length'),
    price: read('price'),
    outcomes: titledTexts(read('outcomes')),
    levels: levels.length ? levels : course.levels,
    cms: true,
  };
}

function aboutWith(about: About, slot: Slot | undefined): About {
  if (!slot?.published) return about;
  const read = reader(slot.data);
  return {
    ...about,
    heroTitle: read('heroTitle'),
    heroBody: read('heroBody'),
    image: read('image'),
    milestones: pipes(read('milestones'), 2).map(([year = '', text = '']) => ({ year, text })),
    valuesTitle: read('valuesTitle'),
    valuesBody: read('valuesBody'),
    values: titledTexts(read('values')),
    ctaTitle: read('ctaTitle'),
    ctaBody: read('ctaBody'),
    cms: true,
  };
}

function policyWith(policy: Policy, slot: Slot | undefined): Policy {
  if (!slot?.published) return policy;
  const read = reader(slot.data);
  // An empty `updated` keeps the built-in date; the other texts become empty when their field is.
  return {
    ...policy,
    title: read('title'),
    lead: read('lead'),
    updated: read('updated') || policy.updated,
    sections: blocks(read('sections')),
    cms: true,
  };
}

function ecoWith(eco: Eco, slot: Slot | undefined): Eco {
  if (!slot?.published) return eco;
  const { data } = slot;
  const read = reader(data);
  // Pillars are matched by position: the first line belongs to the first pillar. Since the
  // built-in list is what gets mapped, surplus lines are ignored and the number of pillars is
  // fixed.
  const given = pipes(read('pillars'), 3);
  return {
    ...eco,
    eyebrow: read('eyebrow'),
    title: read('title'),
    lead: read('lead'),
    pillars: eco.pillars.map((pillar, index) => {
      const [tag, title, body] = given[index] ?? [];
      // `||` makes an empty part fall back as a missing one does: `| Sổ RVK` changes the title and
      // keeps tag and body. The boxes below use `??` instead, because there an empty text has a
      // meaning.
      return { ...pillar, tag: tag || pillar.tag, title: title || pillar.title, body: body || pillar.body };
    }),
    ctaTitle: read('ctaTitle'),
    ctaBody: read('ctaBody'),
    ctaLabel: read('ctaLabel'),
    // Records from before the boxes had fields leave them as they are; an empty field hides its box.
    facts: {
      rvk: data.rvkFacts ?? eco.facts?.rvk ?? '',
      stem: data.stemFacts ?? eco.facts?.stem ?? '',
      ai: data.aiFacts ?? eco.facts?.ai ?? '',
    },
    cms: true,
  };
}

function documentSets(set: Partial<ContentSet>, slots: Slots): ListedDocumentSet[] {
  // Used for built-in and added sets alike. An empty `order`, or one that is no number, becomes 0,
  // since `Number('abc')` is `NaN`; such sets come before those numbered from 1.
  const write = (read: Read<'docset'>, key: string) => ({
    key,
    name: read('name'),
    tag: read('tag'),
    desc: read('desc'),
    count: read('count'),
    link: read('link'),
    file: read('file'),
    order: Number(read('order')) || 0,
  });
  const items = builtinsOf.docset(set);
  // Built-in sets are rewritten even without a slot, because the list needs their key, link, file
  // and order. `src` goes first to keep the colours, and `cms` is set only for a published slot.
  const kept = items.flatMap(({ key, data, src }) => {
    const slot = slots.of('docset', key);
    if (slot && !slot.published) return [];
    const texts = write(reader({ ...data, ...slot?.data }), key);
    return [{ ...src, ...texts, builtin: true, ...(slot && { cms: true as const }) }];
  });
  const added = slots
    .added('docset', items)
    .map(({ key, data }) => ({ ...write(reader(data), key), builtin: false, cms: true as const }));
  // The sort is stable, so with equal numbers built-in sets stay before added ones. It works in
  // place, on an array made here, and leaves the inputs alone.
  return [...kept, ...added].sort((one, other) => one.order - other.order);
}
