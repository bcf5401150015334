/**
 * Journeys on the portal in its production form, with the real client and a backend of their own.
 *
 *     const cloud = await newCloud();                          // the seeded centre; gone when the test ends
 *     const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminPeople', width: 360 });
 *     const visitor = await cloud.visit();                     // nobody signed in: `page.goto('/lms/')`
 *     await open(page, 'adminStaff');                          // a page of the portal by its key, without the menus
 *
 * Each visit is a device of its own. `newCloud(centreSeed({ times: 10 }))` gives a larger centre.
 *
 * Behind the pages' back, and past the access rules (open pages hear of it, aggregates follow):
 *
 *     cloud.get('classes/WAY-01');   cloud.list('auditLog');   // rows carry their `id`
 *     cloud.set(path, data);         cloud.update('users/demo-gv', { active: false });
 *     cloud.services.files;          cloud.services.accounts;
 *
 * What the pages have asked for since `cloud.resetCounts()`:
 *
 *     cloud.count('call', 'enrollStudent');   cloud.count('read', 'classes');   cloud.count('write');
 *     cloud.recordsRead('attendance');        cloud.recordsRead();              cloud.asked;
 *
 * Trouble for the next such request. It is named by its kind and then the function ('call'), the collection ('read',
 * 'write') or the file's first folder ('file'); `{ times: Infinity }` keeps it up until `stop()`, `{ uid }` aims it.
 *
 *     cloud.refuse('call', 'catalogSave', { code: 'unavailable' });   // nothing is done
 *     cloud.lose('call', 'enrollStudent');                            // it is done, and the connection breaks
 *     const slow = cloud.delay('read', 'sessions');                   // it is done, and the answer waits
 *     await slow.reached;  …  slow.stop();
 *     cloud.disconnect();  …  cloud.reconnect();                      // for everybody
 *
 * The client itself repeats a lost or `unavailable` write and a lost read: to see one fail, refuse it with the default
 * code, `permission-denied`. Chromium logs every refusal over HTTP, so `errors` leaves the backend's answers out.
 */
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';

import { seed } from '../../host/backend/seed';

import type { Seed } from '../../host/backend/services';
import { hostedOrigin, hostedPage, hostedSite } from '../../host/backend/site';
import { answer, type Mount } from '../../host/mount';
import { listen, siteServer } from '../../host/server';
import type { PageKey } from '../../src/portal/portal';
import { watchedBackend } from './backend';
import { type Device, newPage, type Visit } from './browser';

type Screen = Pick<Device, 'width' | 'height' | 'motion'>;

declare global {
  var openPortalPage: ((key: PageKey) => void) | undefined;
}

/** Only the centre's own addresses open a page by its link, so the tests' copy of the portal is given a handle. */
const withHandle: Mount = {
  async handle(request, response, next) {
    if (request.url !== '/lms/') return next();
    const handle = `Component=class extends Component{
      componentDidMount(){super.componentDidMount();globalThis.openPortalPage=(key)=>this.goPage(key)()}};`;
    const html = (await hostedPage('lms')).replace('var Component=Page.Component;', `$&${handle}`);
    answer(response, 200, html, 'text/html');
  },
};

export async function open(page: Page, key: PageKey): Promise<void> {
  await page.waitForFunction(
    () => !!globalThis.openPortalPage && (globalThis.OEAuth?.state.status ?? 'loading') !== 'loading',
  );
  await page.evaluate((wanted) => globalThis.openPortalPage?.(wanted), key);
}

export type Cloud = Awaited<ReturnType<typeof newCloud>>;

export async function newCloud(from: Seed = seed) {
  const backend = await watchedBackend(from);
  const { accounts } = backend.services;
  const site = hostedSite(backend);
  const server = siteServer({ mounts: [withHandle, site] });
  const origin = hostedOrigin(await listen(server, 0));
  onTestFinished(() => server.close().closeAllConnections());

  async function visit(screen: Screen = {}): Promise<Visit> {
    return newPage({ ...screen, origin, expected: /^Failed to load resource.*\/__\/backend\// });
  }

  async function fillSignIn(page: Page, who: string): Promise<void> {
    await page.locator('#oe-login-email').fill(accounts.get(who)?.email ?? who);
    await page.locator('#oe-login-pass').fill(from.accounts[0]?.password ?? '');
    await page.locator('#oe-login-submit').click();
    await page.locator('#oe-login-submit').waitFor({ state: 'detached' });
    await page.waitForFunction(() => !!globalThis.OEAuth?.state.user);
  }

  return {
    origin,
    ...backend,
    visit,
    fillSignIn,

    /** Signs in at the form, by uid or e-mail, and answers when the page knows who it is; `at` then names a page. */
    async signIn(who: string, { at, ...screen }: Screen & { at?: PageKey } = {}): Promise<Visit> {
      const visited = await visit(screen);
      const { page } = visited;
      await page.goto('/lms/');
      await open(page, 'login');
      await fillSignIn(page, who);
      if (at) await open(page, at);
      return visited;
    },
  };
}
