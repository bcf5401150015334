/** Journeys in the read-only window, on a backend of `cloud.ts`. The phone's steps work here too. */
import { seedPassword } from '../../../src/provider/cloud/seed-accounts';
import type { Visit } from '../browser';
import type { Cloud } from '../cloud';
import { painted, submitSignIn } from './index';

export async function signInToWindow(cloud: Cloud, uid: string, width = 360): Promise<Visit> {
  const visit = await cloud.visit({ width, height: 740 });
  await visit.page.goto('/operational/');
  await submitSignIn(visit.page, cloud.services.accounts.get(uid)?.email ?? uid, seedPassword);
  await painted(visit.page);
  return visit;
}
