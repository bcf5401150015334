/** What a page asks of a centre in the cloud. Unlike a time it is the same on every machine. */
import { setTimeout as pause } from 'node:timers/promises';
import { functions } from '../../host/backend/functions';
import { freshServices } from '../../host/backend/open';
import { centreSeed } from '../../host/backend/seed';
import type { Size } from '../../host/backend/seed/growth';
import { backendServer } from '../../host/backend/server';
import { hostedOrigin, hostedSite } from '../../host/backend/site';
import { listen, siteServer } from '../../host/server';
import type { Take } from './lab';

/** All requests from an empty tab to the portal's home of this account, until nothing more is asked. */
export function requestsToHome(uid: string, size: Size = {}): Take {
  return async (lab) => {
    const from = centreSeed(size);
    const services = await freshServices(from);
    let count = 0;
    const backend = backendServer(services, functions, {
      async around(_, work) {
        count += 1;
        return work();
      },
      recordsSent() {},
    });
    const server = siteServer({ mounts: [hostedSite(backend)] });
    const origin = hostedOrigin(await listen(server, 0));
    try {
      await lab.visit({ width: 1440 }, async (page) => {
        await page.goto(`${origin}/lms/`);
        const known = `globalThis.OEAuth?.state.status === 'anon'`;
        await page.waitForFunction(known);
        const [email, password] = [services.accounts.get(uid)?.email, from.accounts[0]?.password];
        await page.evaluate(`OEAuth.signIn(${JSON.stringify(email)}, ${JSON.stringify(password)})`);
        await page.locator('#oe-go-portal').click();
        await page.locator('.topbar[data-kind=portal] ~ * h1').waitFor();
        for (let seen = -1; seen !== count; await pause(3000)) seen = count;
      });
    } finally {
      backend.closeStreams();
      server.close().closeAllConnections();
    }
    return { value: count };
  };
}
