import { beforeAll, beforeEach, expect, test } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, rendered } from '../../../test/fixtures/portal-page';
import { publicAddress } from './public-address';
import {
  campusToVisit,
  publicArticle,
  publicCampuses,
  publicCounts,
  publicJobs,
  publicNews,
  publicPromos,
} from './public-items';

beforeAll(() => loadScripts('site-info', 'site-content'));
beforeEach(() => void globalThis.OESiteInfo?.setLive());

const confirmed = { verified: true, evidence: 'Biên bản 12/2026' };

test('built-in items wait for the facts they rest on; published ones show at once', async () => {
  const page = await portalPage();
  const shown = () => ({
    news: publicNews(page).map(({ id }) => id),
    jobs: publicJobs(page).length,
    promos: publicPromos(page).length,
    campus: publicCampuses(page)[0]?.name,
    article: publicArticle(page, 'stem')?.cat,
  });
  globalThis.OESiteInfo?.setLive(null, null, { demoFill: false });
  expect(shown()).toEqual({
    news: ['n1', 'n5'],
    jobs: 0,
    promos: 0,
    campus: 'Cơ sở chờ xác nhận',
    article: 'Cẩm nang',
  });

  const data = { title: 'Giáo viên mầm non' };
  page.setState({ siteDocs: [{ id: 'job__x1', type: 'job', key: 'x1', status: 'published', data }] });
  await rendered(page);
  expect(shown().jobs).toBe(1);

  globalThis.OESiteInfo?.setLive({
    newsEvents: confirmed,
    jobs: confirmed,
    promos: confirmed,
    campuses: confirmed,
  });
  expect(shown()).toEqual({
    news: ['n1', 'n2', 'n3', 'n4', 'n5', 'n6'],
    jobs: 7,
    promos: 4,
    campus: 'Quilo Cầu Giấy',
    article: 'Sự kiện',
  });
});

test('once every campus is taken off the website, it names none and counts none', async () => {
  const page = await portalPage();
  const siteDocs = publicCampuses(page).map(({ key }) => ({
    id: `campus__${key}`,
    type: 'campus',
    key,
    status: 'archived' as const,
  }));
  expect(siteDocs).toHaveLength(4);
  page.setState({ siteDocs });
  await rendered(page);
  expect(campusToVisit(page, 'cg').name).toBe('Cơ sở chờ xác nhận');
  expect(publicCounts(page).campusEyebrow).toBe('Danh sách cơ sở chờ xác nhận');
});

test.each([
  ['https://quilo.example/a.pdf', 'https://quilo.example/a.pdf'],
  ['./assets/docs/a.pdf', './assets/docs/a.pdf'],
  ['http://quilo.example/a.pdf', ''],
  ['javascript:alert(1)', ''],
  ['../admin', ''],
  [undefined, ''],
])('the stored address %s becomes the link "%s"', (stored, link) => {
  expect(publicAddress(stored)).toBe(link);
});
