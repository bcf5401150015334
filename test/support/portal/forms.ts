/** The portal's two forms, for journeys that both must carry. */
import { newPage, type Visit } from '../browser';
import { newCloud } from '../cloud';
import { enterAs } from './index';

type Enter = (uid: string, width: number) => Promise<Visit>;

export const onDevice: Enter = async (uid, width) => {
  const visit = await newPage();
  await enterAs(visit.page, uid);
  await visit.page.setViewportSize({ width, height: 740 });
  return visit;
};

const onCloud: Enter = async (uid, width) => (await newCloud()).signIn(uid, { width, height: 740 });

/**
 * ```ts
 * test.each(bothForms)('%s, a learner hands in work', async (_, enter) => {
 *   const { page, errors } = await enter('demo-hv-a', 360);
 * ```
 */
export const bothForms: readonly [form: string, enter: Enter][] = [
  ['on the records of the device', onDevice],
  ['on the cloud', onCloud],
];
