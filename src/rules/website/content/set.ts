/*
 * Describes the built-in tables and the view made from them, as types only. Entries come in three
 * shapes: lists, tables keyed by name and single pages. Pages whose fields are all plain texts
 * take their type from the field definitions, while those with lists inside are spelled out here.
 * All is read-only, because the merge reuses unchanged entries in its result instead of copying
 * them.
 */
import type { Texts } from './types';

/** Set on an item that a published record changed or added. */
type Managed = { readonly cms?: true };

/** Colours are values such as `var(--ql-navy)`. */
interface Coloured {
  readonly accent?: string;
  readonly soft?: string;
}

/**
 * The entry in the news list; the full text is in the article that `art` names, so the two must be
 * changed together.
 */
export interface NewsItem extends Managed {
  readonly id: string;
  /** Key of its article. */
  readonly art: string;
  readonly cat: string;
  /**
   * The category's key, such as `guide`, where `cat` is the label shown for it, such as `Cẩm
   * nang`.
   */
  readonly catKey: string;
  /** `dd.mm.yyyy` */
  readonly date: string;
  readonly accent: string;
  /** Id of the item's picture frame. */
  readonly slot: string;
  readonly title: string;
}

export interface Article extends Coloured {
  readonly cat: string;
  readonly date: string;
  readonly image: string;
  /**
   * Credit and link belong to the built-in `image`; the merge empties both when a record brings
   * another picture.
   */
  readonly imageCredit: string;
  readonly imageHref: string;
  readonly title: string;
  readonly lead: string;
  /**
   * One entry for each paragraph.
   */
  readonly body: readonly string[];
  readonly facts: readonly string[];
}

export interface Plan extends Managed, Coloured {
  readonly key: string;
  readonly name: string;
  readonly age: string;
  /** Fee in đồng. */
  readonly base?: number;
  readonly sessions: string;
  readonly feats: readonly string[];
}

export interface Promo extends Managed, Coloured {
  /**
   * Missing on built-in promos, whose records find them by position, as `p1` for the first; the
   * merge sets it on added ones. Code that reads it must allow for `undefined`.
   */
  readonly key?: string;
  readonly value: string;
  readonly title: string;
  readonly body: string;
  readonly until: string;
}

export interface Job extends Managed, Coloured {
  readonly key?: string;
  readonly title: string;
  readonly loc: string;
  readonly type: string;
  readonly pay: string;
  readonly tags: readonly string[];
}

export interface Faq extends Managed {
  readonly key?: string;
  readonly q: string;
  readonly a: string;
}

export interface WebsiteCampus extends Managed, Coloured {
  readonly key: string;
  readonly name: string;
  readonly city: string;
  readonly addr: string;
  readonly phone: string;
  readonly rooms: string;
  readonly open: string;
}

export interface TeacherCard extends Managed, Coloured {
  readonly key: string;
  readonly role: string;
  readonly name: string;
  readonly bio: string;
  readonly image: string;
  readonly credit: string;
  readonly href: string;
  /**
   * True when the photo is only an illustration. It goes with the built-in photo, so another image
   * resets it to `false`.
   */
  readonly illustrative: boolean;
}

export interface CourseLevel {
  /**
   * The code by which the lines of a course record find their level, so it must be unique within a
   * course; with duplicates only the first would be found.
   */
  readonly no: string;
  readonly name: string;
  readonly cefr: string;
  readonly focus: string;
  readonly hours: string;
}

export interface TitledText {
  readonly title: string;
  readonly body: string;
}

export interface Course extends Managed {
  /**
   * No field of a record sets it; the merge passes the built-in value on.
   */
  readonly soon?: boolean;
  readonly tag: string;
  readonly name: string;
  readonly nameEn: string;
  readonly intro: string;
  readonly age: string;
  readonly length: string;
  readonly price?: string;
  readonly outcomes?: readonly TitledText[];
  readonly levels?: readonly CourseLevel[];
}

export interface Policy extends Managed {
  readonly title: string;
  readonly lead: string;
  /**
   * Keeps the built-in value when a record leaves it empty.
   */
  readonly updated: string;
  readonly sections: readonly { readonly h: string; readonly p: string }[];
}

export interface About extends Managed {
  readonly heroTitle: string;
  readonly heroBody: string;
  readonly image: string;
  readonly milestones: readonly { readonly year: string; readonly text: string }[];
  readonly valuesTitle: string;
  readonly valuesBody: string;
  readonly values: readonly TitledText[];
  readonly ctaTitle: string;
  readonly ctaBody: string;
}

export interface Eco extends Managed {
  readonly eyebrow: string;
  readonly title: string;
  readonly lead: string;
  /**
   * Their number and order are fixed by the built-in page, as a record changes them line by line.
   */
  readonly pillars: readonly (TitledText & { readonly tag: string })[];
  readonly ctaTitle: string;
  readonly ctaBody: string;
  readonly ctaLabel: string;
  /** Each two lines `bold label | text`, empty to hide the box. */
  readonly facts?: { readonly rvk: string; readonly stem: string; readonly ai: string };
}

export interface DocumentSet extends Coloured {
  readonly name: string;
  readonly tag: string;
  readonly ink?: string;
  readonly desc: string;
  readonly count: string;
}

/**
 * The document fields are optional because an added set has no built-in entry to take the colours
 * from. The merge itself fills in name, tag, description and count, with empty texts if need be.
 */
export interface ListedDocumentSet extends Managed, Partial<DocumentSet> {
  readonly key: string;
  readonly link: string;
  readonly file: string;
  /**
   * Position in the sorted list; 0 when the record gives no usable number.
   */
  readonly order: number;
  /**
   * Tells a built-in set from an added one; it stays `true` when a record has changed the set.
   */
  readonly builtin: boolean;
}

/**
 * Typed as if any key had an entry, so a lookup with an unknown key can still give `undefined` at
 * run time.
 */
type Keyed<Item> = Readonly<Record<string, Item>>;
type Labelled = { readonly label: string };

/** Everything that the website says, as built in. */
export interface ContentSet {
  readonly NEWS_LIST: readonly NewsItem[];
  /**
   * Keyed by the `art` of the news items. Several items may share one article; the merge adds keys
   * of the form `cms:n5` for changed and added news.
   */
  readonly ARTICLES: Keyed<Article>;
  readonly PLANS: readonly Plan[];
  readonly PROMOS: readonly Promo[];
  readonly JOBS: readonly Job[];
  readonly FAQS: readonly Faq[];
  readonly CAMPUSES: readonly WebsiteCampus[];
  readonly COURSES: Keyed<Course>;
  readonly POLICIES: Keyed<Policy>;
  readonly TEACHERS: readonly TeacherCard[];
  readonly ABOUT: About;
  /**
   * `credit` and `href` are declared apart from the texts taken from the field definitions.
   */
  readonly HOME: Texts<'home'> & Managed & { readonly credit: string; readonly href: string };
  readonly ECO: Eco;
  readonly HOMEBLOCKS: Texts<'homeblocks'> & Managed;
  readonly DOCPAGE: Texts<'docpage'> & Managed;
  /**
   * Stays as built in even in the merged view; changes by records appear only in `DOCSETLIST`.
   */
  readonly DOCSETS: Keyed<DocumentSet>;
  readonly PROGCARDS: readonly (Texts<'progcard'> & Managed & Labelled & { readonly key: string })[];
  readonly QUIZRES: Keyed<Texts<'quizres'> & Managed & Labelled>;
  readonly PAGEIMGS: readonly (Texts<'pageimg'> & Managed & Labelled & { readonly key: string })[];
  readonly QUIZLEVEL: Keyed<Texts<'quizlevel'> & Managed & { readonly labelAdmin: string }>;
  readonly PRICING: Texts<'pricing'> & Managed;
  readonly DOCSETPAGE: Keyed<Texts<'docsetpage'> & Managed & Labelled>;
  readonly CONTACTPAGE: Texts<'contactpage'> & Managed;
  readonly COURSECOMMON: Texts<'coursecommon'> & Managed;
  readonly HIRE: Texts<'hire'> & Managed;
  readonly THANKS: Keyed<Texts<'thanks'> & Managed & Labelled>;
  readonly QUIZ: Keyed<Texts<'quiz'> & Managed & Labelled>;
}

/** What visitors see: the built-in content with the published records merged in. */
export interface SiteView extends ContentSet {
  /**
   * Built from `DOCSETS` and the records, sorted by `order`, with hidden sets left out and added
   * ones included.
   */
  readonly DOCSETLIST: readonly ListedDocumentSet[];
}
