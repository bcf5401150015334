/**
 * A shared demo of the test's own, with a fresh centre:
 *
 *   const demo = await newSharedDemo();
 *   const { page, errors } = await demo.phone('admin');           // signed in at /mobile/?shared
 *   await demo.ask('gv', '/course-plan-save', plan);              // another device, without a browser
 *   await demo.write('gv', 'saveGrade', grade, true);             // a data operation, from the newest revision
 *   await demo.restart();
 *
 * Refused requests (4xx) are not counted among a page's errors. The phone's steps work as ever.
 */
import { type Device, newPage, type Visit } from './browser';
import { type PhoneRole, signIn } from './phone';
import { type SharedServer, sharedServer } from './shared-server';

interface SharedDemo extends SharedServer {
  /** 360 px wide unless told otherwise; `host` runs it in the stand-in for the Android host. */
  phone(role: PhoneRole, device?: Device & { readonly host?: boolean }): Promise<Visit>;
}

export async function newSharedDemo(): Promise<SharedDemo> {
  const server = await sharedServer();
  return {
    ...server,
    async phone(role, { host, ...device } = {}) {
      const expected = /(status of 4\d\d|net::ERR_\w+).*\/shared-demo\//;
      const visit = await newPage({ width: 360, height: 740, expected, ...device, origin: server.origin });
      await visit.page.goto(host ? '/mobile/?shared&host' : '/mobile/?shared');
      await signIn(visit.page, role);
      return visit;
    },
  };
}
