import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage } from '../../../../test/fixtures/portal-page';
import { websitePages } from '../../pages';
import { previewOf, publicPageOf } from './public-pages';

beforeAll(() => loadScripts('site-info', 'site-content'));

test('every item of every type has a public page to be looked at on', async () => {
  const page = await portalPage();
  const { ORDER = [], builtins } = globalThis.OESiteContent ?? {};
  const shown = ORDER.flatMap((type) => [
    publicPageOf(type).page,
    ...(builtins?.(type, page.siteBase()) ?? []).map(({ key }) => previewOf(page, type, key).page),
  ]);
  expect(shown.length).toBeGreaterThan(100);
  expect(websitePages).toEqual(expect.arrayContaining(shown));
});

test('the preview opens where the item stands', async () => {
  const page = await portalPage({ course: 'ielts' });
  const previews = [
    ['news', 'xabc'],
    ['coursecommon', 'page'],
    ['quiz', 'goal'],
    ['quizlevel', 'cert'],
    ['quizres', 'corp'],
    ['pageimg', 'course-adventure'],
    ['pageimg', 'docset-kinder'],
    ['pageimg', 'eco-ai'],
    ['pageimg', 'band'],
    ['promo', 'p1'],
  ] as const;
  expect(previews.map(([type, key]) => previewOf(page, type, key))).toEqual([
    { page: 'article', article: 'cms:xabc' },
    { page: 'course', course: 'ielts', open: {} },
    { page: 'quiz', quiz: {}, quizStep: 2 },
    { page: 'quiz', quiz: { age: '12-17', level: 'cert', goal: 'ielts', city: 'cg' }, quizStep: 4 },
    { page: 'quiz', quiz: { age: '18+', level: 'good', goal: 'work', city: 'cg' }, quizStep: 4 },
    { page: 'course', course: 'adventure', open: {} },
    { page: 'docSet', docSet: 'kinder' },
    { page: 'eco' },
    { page: 'home' },
    { page: 'pricing', newsCat: 'all', newsMore: true },
  ]);
});
