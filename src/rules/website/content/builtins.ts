/*
 * Turns the site's built-in content tables into the items that the editor shows. `builtins` checks
 * the type, picks its builder from `builtinsOf` and hands it the tables. Each builder flattens
 * nested entries into text fields and keeps the source entry in `src`. Types with a single page,
 * keyed pages or pictures share the helpers above the map. A table that is absent gives an empty
 * list, so callers can pass just the tables they have.
 */
import type { SiteContent } from '../../../records';
import type { ContentSet } from './set';
import { piped, titled } from './text-forms';
import { type ContentType, isContentType, type Texts } from './types';

/** A built-in item in the form in which the editor shows it, beside the table entry that it comes from. */
export interface Builtin<Type extends ContentType = ContentType, Entry = unknown> {
  readonly key: string;
  readonly label?: string;
  readonly data: Texts<Type>;
  readonly src: Entry;
}

type Tables = Partial<ContentSet>;

/** The one item of a page type. */
function onePage<Entry extends Texts<Type>, Type extends ContentType>(
  key: string,
  label: string,
  entry: Entry | undefined,
): Builtin<Type, Entry>[] {
  // The copy is shallow: replacing a field of `data` leaves `src` as it was, but nested values
  // would be shared.
  return entry ? [{ key, label, data: { ...entry }, src: entry }] : [];
}

/** The pages of a type, each under its key. */
function pages<Entry extends { readonly label?: string }>(
  table: Readonly<Record<string, Entry>> | undefined,
): { key: string; label: string; data: Entry; src: Entry }[] {
  // An empty label falls back to the key as well, not only a missing one.
  return Object.entries(table ?? {}).map(([key, entry]) => ({
    key,
    label: entry.label || key,
    data: { ...entry },
    src: entry,
  }));
}

function pictures<Entry extends Texts<'pageimg'> & { readonly key: string; readonly label: string }>(
  table: readonly Entry[] = [],
): Builtin<'pageimg', Entry>[] {
  return table.map((src) => {
    // Absent picture fields become empty strings, so `data` has all four of them whatever the
    // entry carries.
    const { key, label, image = '', alt = '', credit = '', creditHref = '' } = src;
    return { key, label, data: { image, alt, credit, creditHref }, src };
  });
}

/**
 * `satisfies` makes the compiler demand a builder for each content type, while each builder keeps
 * its own precise entry type in `src`.
 */
export const builtinsOf = {
  news: ({ NEWS_LIST = [], ARTICLES = {} }: Tables) =>
    NEWS_LIST.map((src) => {
      // The list entry points to its article by `art`. Without such an article the item still
      // appears, with an empty lead, image, body and facts.
      const { lead = '', image = '', body = [], facts = [] } = ARTICLES[src.art] ?? {};
      const { id: key, title, catKey, date } = src;
      // Paragraphs are parted by a blank line and facts by a single line break, so two paragraphs
      // `a` and `b` become `a`, an empty line and `b`.
      const data = { title, catKey, date, lead, image, body: body.join('\n\n'), facts: facts.join('\n') };
      return { key, data, src };
    }),
  plan: ({ PLANS = [] }: Tables) =>
    PLANS.map((src) => {
      const { key, name, age, sessions, feats } = src;
      return { key, data: { name, age, sessions, feats: feats.join('\n') }, src };
    }),
  promo: ({ PROMOS = [] }: Tables) =>
    PROMOS.map((src, index) => {
      const { value, title, body, until } = src;
      // The key comes from the position: the first entry is `p1`. Inserting or reordering entries
      // therefore changes which item a key stands for. Jobs and questions are numbered in the same
      // way.
      return { key: `p${index + 1}`, data: { value, title, body, until }, src };
    }),
  job: ({ JOBS = [] }: Tables) =>
    JOBS.map((src, index) => {
      const { title, loc, type, pay, tags } = src;
      return { key: `j${index + 1}`, data: { title, loc, type, pay, tags: tags.join('\n') }, src };
    }),
  faq: ({ FAQS = [] }: Tables) =>
    FAQS.map((src, index) => ({ key: `f${index + 1}`, data: { q: src.q, a: src.a }, src })),
  course: ({ COURSES = {} }: Tables) =>
    Object.entries(COURSES).map(([key, src]) => {
      const { name, tag, nameEn, intro, age, length, price = '', levels = [] } = src;
      // The order of the cells is the order of the columns in the editor's text, so whatever reads
      // the levels back has to use the same one.
      const levelLines = piped(levels.map(({ no, cefr, focus, hours }) => [no, cefr, focus, hours]));
      const outcomes = titled(src.outcomes);
      const data = { tag, nameEn, intro, age, length, price, outcomes, levels: levelLines };
      return { key, label: name, data, src };
    }),
  about: ({ ABOUT: src }: Tables) => {
    if (!src) return [];
    const { heroTitle, heroBody, image, valuesTitle, valuesBody, ctaTitle, ctaBody } = src;
    const milestones = piped(src.milestones.map(({ year, text }) => [year, text]));
    const texts = { heroTitle, heroBody, image, valuesTitle, valuesBody, ctaTitle, ctaBody };
    const data = { ...texts, milestones, values: titled(src.values) };
    return [{ key: 'page', label: 'Trang Giới thiệu (Về Quilo)', data, src }];
  },
  policy: ({ POLICIES = {} }: Tables) =>
    Object.entries(POLICIES).map(([key, src]) => {
      const { title, lead, updated } = src;
      // Each section becomes a `## ` heading line followed by its text, with a blank line between
      // sections.
      const sections = src.sections.map(({ h, p }) => `## ${h}\n${p}`).join('\n\n');
      return { key, label: title, data: { title, lead, updated, sections }, src };
    }),
  homeblocks: ({ HOMEBLOCKS }: Tables) => onePage('main', 'Các khối trang chủ', HOMEBLOCKS),
  docpage: ({ DOCPAGE }: Tables) => onePage('page', 'Trang Tài liệu', DOCPAGE),
  hire: ({ HIRE }: Tables) => onePage('careers', 'Trang Tuyển dụng', HIRE),
  pricing: ({ PRICING }: Tables) => onePage('page', 'Trang Học phí (phần chữ)', PRICING),
  contactpage: ({ CONTACTPAGE }: Tables) => onePage('page', 'Trang Liên hệ (phần chữ)', CONTACTPAGE),
  coursecommon: ({ COURSECOMMON }: Tables) =>
    onePage('page', 'Trang khóa học — phần chung (mọi khóa)', COURSECOMMON),
  // The label names the item and is taken out of `data`, since it is not one of the page's texts;
  // `src` still has it.
  docsetpage: ({ DOCSETPAGE }: Tables) =>
    pages(DOCSETPAGE).map(({ data: { label: _, ...data }, ...page }) => ({ ...page, data })),
  thanks: ({ THANKS }: Tables) => pages(THANKS),
  pageimg: ({ PAGEIMGS }: Tables) => pictures(PAGEIMGS),
  // Two labels are in play: `labelAdmin`, or else the key, names the item, while the entry's own
  // `label` is the text to be edited.
  quizlevel: ({ QUIZLEVEL = {} }: Tables) =>
    Object.entries(QUIZLEVEL).map(([key, src]) => ({
      key,
      label: src.labelAdmin || key,
      data: { label: src.label },
      src,
    })),
  progcard: ({ PROGCARDS }: Tables) => pictures(PROGCARDS),
  // Only `why` can be edited here; the other fields of the entry are reachable through `src`.
  quizres: ({ QUIZRES }: Tables) => pages(QUIZRES).map((page) => ({ ...page, data: { why: page.src.why } })),
  quiz: ({ QUIZ }: Tables) => pages(QUIZ),
  docset: ({ DOCSETS = {} }: Tables) =>
    Object.entries(DOCSETS).map(([key, src], index) => {
      const { name, tag, desc, count } = src;
      // Built-in sets start without a link or file. Their order is the position in the table as
      // text, `1` for the first, because the fields hold strings.
      const data = { name, tag, desc, count, link: '', file: '', order: String(index + 1) };
      return { key, data, src };
    }),
  home: ({ HOME }: Tables) => onePage('hero', 'Trang chủ — phần đầu', HOME),
  eco: ({ ECO: src }: Tables) => {
    if (!src) return [];
    const { eyebrow, title, lead, ctaTitle, ctaBody, ctaLabel, facts } = src;
    const pillars = piped(src.pillars.map((pillar) => [pillar.tag, pillar.title, pillar.body]));
    // The nested facts are spread over three separate fields, and a pillar without facts gets an
    // empty one.
    const boxes = { rvkFacts: facts?.rvk ?? '', stemFacts: facts?.stem ?? '', aiFacts: facts?.ai ?? '' };
    const data = { eyebrow, title, lead, ctaTitle, ctaBody, ctaLabel, pillars, ...boxes };
    return [{ key: 'page', label: 'Trang Hệ sinh thái', data, src }];
  },
  teacher: ({ TEACHERS = [] }: Tables) =>
    TEACHERS.map((src) => {
      const { key, role, name = '', bio = '', image = '' } = src;
      return { key, data: { role, name, bio, image }, src };
    }),
  campus: ({ CAMPUSES = [] }: Tables) =>
    CAMPUSES.map((src) => {
      const { key, name, city, addr, phone, rooms, open } = src;
      return { key, data: { name, city, addr, phone, rooms, open }, src };
    }),
} satisfies { readonly [Type in ContentType]: (tables: Tables) => readonly Builtin<Type>[] };

interface BuiltinItem {
  readonly key: string;
  readonly label?: string;
  readonly data: SiteContent['data'];
  readonly src: unknown;
}

export function builtins(type: unknown, tables: Tables): readonly BuiltinItem[] {
  // The guard has to come before the lookup: `type` can be anything, and an unknown one gives an
  // empty list instead of a call on undefined.
  return isContentType(type) ? builtinsOf[type](tables) : [];
}
