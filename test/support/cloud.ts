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
import { functions } from '../../host/backend/functions';
import { type Exchange, LostAnswer, type Probe } from '../../host/backend/http';
import { freshServices } from '../../host/backend/open';
import { Refusal, type RefusalCode } from '../../host/backend/refusal';
import { seed } from '../../host/backend/seed';
import { backendServer } from '../../host/backend/server';
import type { Seed } from '../../host/backend/services';
import { hostedOrigin, hostedPage, hostedSite } from '../../host/backend/site';
import { answer, type Mount } from '../../host/mount';
import { listen, siteServer } from '../../host/server';
import type { PageKey } from '../../src/portal/portal';
import { type Device, newPage, type Visit } from './browser';

type Kind = Exchange['kind'];
type Screen = Pick<Device, 'width' | 'height' | 'motion'>;

interface Aim {
  readonly times?: number;
  readonly uid?: string;
}

export interface Trouble {
  /** Settles when the first request has met it. */
  readonly reached: Promise<void>;
  /** Spares further requests and lets delayed answers go. */
  stop(): void;
}

interface Trap {
  readonly catches: (exchange: Exchange) => boolean;
  readonly spring: <T>(work: () => T | Promise<T>) => Promise<T>;
}

const isNamed = ({ kind, names }: Exchange, wanted: Kind, name?: string) =>
  kind === wanted && (!name || names.includes(name));

function signal(): [promise: Promise<void>, settle: () => void] {
  let settle = () => {};
  const promise = new Promise<void>((resolve) => {
    settle = resolve;
  });
  return [promise, settle];
}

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
  const services = await freshServices(from);
  const { documents, accounts } = services;
  const asked: Exchange[] = [];
  const sent: [collection: string, count: number][] = [];
  const traps: Trap[] = [];
  let isConnected = true;

  const probe: Probe = {
    async around(exchange, work) {
      asked.push(exchange);
      const trap = traps.find(({ catches }) => catches(exchange));
      return trap ? trap.spring(work) : work();
    },
    recordsSent: (collection, count) => void sent.push([collection, count]),
  };
  const backend = backendServer(services, functions, probe);
  const site = hostedSite({
    handle: async (request, response) =>
      isConnected ? backend.handle(request, response) : void response.destroy(),
  });
  const server = siteServer({ mounts: [withHandle, site] });
  const origin = hostedOrigin(await listen(server, 0));
  onTestFinished(() => {
    backend.closeStreams();
    server.close().closeAllConnections();
  });

  /** `before` runs in place of the work and may throw; `after` stands between the work and its answer. */
  function trouble(
    kind: Kind,
    name: string | undefined,
    { times = 1, uid }: Aim,
    steps: { before?: () => void; after?: (stopped: Promise<void>) => unknown },
  ): Trouble {
    const [reached, reach] = signal();
    const [stopped, stop] = signal();
    let left = times;
    traps.push({
      catches: (exchange) => left > 0 && isNamed(exchange, kind, name) && (!uid || uid === exchange.uid),
      async spring(work) {
        left -= 1;
        try {
          steps.before?.();
          return await work();
        } finally {
          reach();
          await steps.after?.(stopped);
        }
      },
    });
    return {
      reached,
      stop() {
        left = 0;
        stop();
      },
    };
  }

  async function visit(screen: Screen = {}): Promise<Visit> {
    return newPage({ ...screen, origin, expected: /^Failed to load resource.*\/__\/backend\// });
  }

  return {
    origin,
    services,
    asked,
    visit,

    /** Signs in at the form, by uid or e-mail, and answers when the page knows who it is; `at` then names a page. */
    async signIn(who: string, { at, ...screen }: Screen & { at?: PageKey } = {}): Promise<Visit> {
      const visited = await visit(screen);
      const { page } = visited;
      await page.goto('/lms/');
      await open(page, 'login');
      await page.locator('#oe-login-email').fill(accounts.get(who)?.email ?? who);
      await page.locator('#oe-login-pass').fill(from.accounts[0]?.password ?? '');
      await page.locator('#oe-login-submit').click();
      await page.locator('#oe-login-submit').waitFor({ state: 'detached' });
      await page.waitForFunction(() => !!globalThis.OEAuth?.state.user);
      if (at) await open(page, at);
      return visited;
    },

    get: (path: string) => documents.get(path),
    list: (collection: string) => documents.list(collection).map(([id, data]): Row => ({ ...data, id })),
    /** null removes the document. */
    set: (path: string, data: object | null) => void documents.commit([{ path, data }]),
    update: (path: string, patch: object) =>
      void documents.commit([{ path, data: { ...documents.get(path), ...patch } }]),

    count: (kind: Kind, name?: string) => asked.filter((exchange) => isNamed(exchange, kind, name)).length,
    /** Documents that went to a browser; what a function reads on the server does not count. */
    recordsRead: (collection?: string) =>
      sent.reduce((sum, [name, count]) => (!collection || name === collection ? sum + count : sum), 0),
    resetCounts() {
      asked.length = 0;
      sent.length = 0;
    },

    refuse: (
      kind: Kind,
      name?: string,
      { code = 'permission-denied', message = 'Máy chủ từ chối.', details, ...aim }: Aim & Reason = {},
    ) => trouble(kind, name, aim, { before: () => raise(new Refusal(code, message, details)) }),
    lose: (kind: Kind, name?: string, aim: Aim = {}) =>
      trouble(kind, name, aim, { after: () => raise(new LostAnswer()) }),
    delay: (kind: Kind, name?: string, aim: Aim = {}) =>
      trouble(kind, name, aim, { after: (stopped) => stopped }),
    disconnect() {
      isConnected = false;
      backend.closeStreams();
    },
    reconnect() {
      isConnected = true;
    },
  };
}

type Row = Readonly<Record<string, unknown> & { id: string }>;

interface Reason {
  readonly code?: RefusalCode;
  readonly message?: string;
  readonly details?: unknown;
}

function raise(error: Error): never {
  throw error;
}
