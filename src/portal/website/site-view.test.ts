import { beforeAll, beforeEach, expect, test } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../test/fixtures/portal-page';
import type { Row } from '../../provider/contract';
import type { SiteContent } from '../../records';

beforeAll(() => loadScripts('site-info', 'site-content'));
beforeEach(() => void globalThis.OESiteInfo?.setLive());

const record = (type: string, key: string, data: SiteContent['data'], status = 'published' as const) => ({
  id: `${type}__${key}`,
  type,
  key,
  status,
  data,
  order: 0,
});
const promo = record('promo', 'p1', { value: '−20%', title: 'Tuần lễ mở cửa', body: '', until: '' });

/** Loads what the provider answers, as the page does after its start. */
async function loaded(rows: readonly Row<SiteContent>[]) {
  const page = await portalPage();
  signIn(null, { publicSiteContent: async () => [...rows] });
  await page.loadSiteContent();
  await rendered(page);
  return page;
}

test('published records and facts change the website, and only then is its view another object', async () => {
  const page = await loaded([]);
  const before = page.siteView();
  expect(page.siteView()).toBe(before);
  expect([before.PROMOS[0]?.cms, page.siteInfo().hotlineShort]).toEqual([undefined, 'Liên hệ']);

  signIn(null, {
    publicSiteContent: async () => [
      promo,
      record('facts', 'public', {
        hotline: { verified: true, evidence: 'Giám đốc duyệt' },
        email: { verified: true, evidence: ' ' },
      }),
      record('facts', 'contact', { hotlineDisplay: '1900 0000', hotlineTel: '19000000' }),
      record('facts', 'hidden', { ids: ['promo__p2'] }),
    ],
  });
  await page.loadSiteContent();
  await rendered(page);
  const after = page.siteView();
  expect(after.PROMOS.map(({ title, cms }) => [title, cms])).toEqual([
    ['Tuần lễ mở cửa', true],
    ...before.PROMOS.slice(2).map(({ title }) => [title, undefined]),
  ]);
  const { callHref, emailLabel, pendingContact } = page.siteInfo();
  expect([callHref, emailLabel]).toEqual(['tel:19000000', pendingContact]);
  expect(page.siteView()).toBe(after);
});

test('a failed or late answer leaves the website as it was', async () => {
  const page = await loaded([promo]);
  const view = page.siteView();
  signIn(null, { publicSiteContent: () => Promise.reject(new Error('offline')) });
  await page.loadSiteContent();
  await rendered(page);
  expect(page.siteView()).toBe(view);

  let answer = (_rows: Row<SiteContent>[]): void => {};
  signIn(null, {
    publicSiteContent: () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  });
  const late = page.loadSiteContent();
  signIn(null, { publicSiteContent: async () => [promo] });
  await page.loadSiteContent();
  await rendered(page);
  answer([]);
  await late;
  expect(page.siteView().PROMOS[0]?.title).toBe('Tuần lễ mở cửa');
});

test('an administrator sees a draft in its place, with the picture that only administrators may open', async () => {
  const page = await loaded([]);
  const image = 'https://store.example/v0/b/quilo/o/site%2Fteacher%2Ft1%2Fa.png?alt=media';
  const draft = { ...record('teacher', 't1', { role: 'Chủ nhiệm', image }), status: 'draft' as const };
  const opened: string[] = [];
  signIn(null, {
    siteImageBlob: async (address) => {
      opened.push(address);
      return 'blob:picture';
    },
  });
  page._siteHidden = ['teacher__t1'];
  expect(page.siteView().TEACHERS.map(({ key }) => key)).toEqual(['t2', 't3', 't4']);

  page.setState({
    siteAdminDocs: [draft],
    sitePreview: { type: 'teacher', key: 't1', back: 'adminContent' },
  });
  await rendered(page);
  expect(page.siteView().TEACHERS[0]).toMatchObject({ role: 'Chủ nhiệm', image: '' });
  await rendered(page);
  expect(page.siteView().TEACHERS[0]).toMatchObject({ role: 'Chủ nhiệm', image: 'blob:picture' });
  expect(opened).toEqual([image]);

  page.forgetActor();
  page.siteView();
  expect(opened).toEqual([image, image]);
});
