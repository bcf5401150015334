import { entryOf } from '../../../common/record';
import type { PageKey, Patch, Portal } from '../../portal';
import { CAMPUSES } from '../content/campuses';
import { QUIZRES_ANSWERS } from '../content/quiz';

type Shown = Patch & { readonly page: PageKey };

const publicPages: Readonly<Record<string, PageKey>> = {
  news: 'news',
  plan: 'pricing',
  promo: 'pricing',
  pricing: 'pricing',
  job: 'careers',
  hire: 'careers',
  faq: 'course',
  course: 'course',
  campus: 'campus',
  about: 'about',
  policy: 'policy',
  eco: 'eco',
  docpage: 'docs',
  docset: 'docs',
  quiz: 'quiz',
  quizres: 'quiz',
  quizlevel: 'quiz',
  contactpage: 'contact',
};

/** Where visitors see the items of a type. */
export function publicPageOf(type: string): Shown {
  return { page: entryOf(publicPages, type) ?? 'home', newsCat: 'all', newsMore: true };
}

const picturePages: Readonly<Record<string, PageKey>> = {
  'eco-hero': 'eco',
  'eco-rvk': 'eco',
  'eco-stem': 'eco',
  'eco-ai': 'eco',
  'eco-school': 'eco',
  'campus-map': 'campus',
  'price-hero': 'pricing',
  'jobs-hero': 'careers',
  'contact-map': 'contact',
};

const quizSteps: Readonly<Record<string, number>> = { level: 1, goal: 2 };
const [firstCampus] = CAMPUSES;
const quizResult = (answers: Readonly<Record<string, string>>): Shown => ({
  page: 'quiz',
  quizStep: 4,
  quiz: { ...answers, city: firstCampus?.key ?? '' },
});

const course = (key: string): Shown => ({ page: 'course', course: key, open: {} });
const documentSet = (key: string): Shown => ({ page: 'docSet', docSet: key });

/** Types whose items stand in one place each. */
const places: Readonly<Record<string, (key: string, page: Portal) => Shown>> = {
  course,
  coursecommon: (_, { state }) => course(state.course || 'kinder'),
  policy: (key) => ({ page: 'policy', policy: key }),
  thanks: (key) => ({ page: 'thanks', thanks: key }),
  docsetpage: documentSet,
  news: (key) => ({ page: 'article', article: `cms:${key}` }),
  quiz: (key) => ({ page: 'quiz', quiz: {}, quizStep: entryOf(quizSteps, key) ?? 0 }),
  quizlevel: (key) => quizResult({ age: '12-17', level: key, goal: 'ielts' }),
  quizres: (key) => quizResult(entryOf(QUIZRES_ANSWERS, key) ?? {}),
  pageimg: (key) => {
    const [, group, entry = ''] = /^(course|docset)-(.+)$/.exec(key) ?? [];
    if (group) return group === 'course' ? course(entry) : documentSet(entry);
    return { page: entryOf(picturePages, key) ?? 'home' };
  },
};

/** Where visitors will see the item. */
export function previewOf(page: Portal, type: string, key: string): Shown {
  return entryOf(places, type)?.(key, page) ?? publicPageOf(type);
}
