/** The real client against the local backend, without the provider: what anybody with an account could ask directly. */
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { Timestamp } from '../../../host/backend/store/values';
import { seedPassword as password } from '../../../src/provider/cloud/seed-accounts';
import { type Cloud, newCloud } from '../../support/cloud';

const { outputFiles } = await build({
  entryPoints: ['test/fixtures/bare-client.ts'],
  bundle: true,
  write: false,
});

async function load(page: Page, cloud: Cloud, uid?: string): Promise<Page> {
  await page.goto('/lms/assets/none');
  await page.addScriptTag({ url: '/__/page-script.js' });
  await page.addScriptTag({ content: outputFiles[0]?.text });
  const email = uid && cloud.services.accounts.get(uid)?.email;
  if (email) await page.evaluate(([name = '', word = '']) => bare.signIn(name, word), [email, password]);
  return page;
}

const clientOf = async (cloud: Cloud, uid?: string) => load((await cloud.visit()).page, cloud, uid);

/** Has the page note the ids of the class's logs whenever the server confirms them, or why it no longer may. */
async function listenToLogs(page: Page): Promise<() => Promise<unknown>> {
  await page.evaluate(() => {
    const { store, query, heard } = bare;
    store.onSnapshot(
      query('sessionLogs', store.where('classId', '==', 'WAY-01'), store.where('sessionNo', '>', 90)),
      { includeMetadataChanges: true },
      ({ docs, metadata }) => metadata.fromCache || heard.push(docs.map((row) => row.get('taught'))),
      ({ code }) => heard.push(code),
    );
  });
  const last = () => page.evaluate(() => bare.heard.at(-1));
  await expect.poll(last).toEqual([]);
  return last;
}

const log = (sessionNo: number, taught: string) => ({
  classId: 'WAY-01',
  sessionNo,
  taught,
  byUid: 'demo-gv',
});

test("a learner who asks directly gets their own grades and is refused another's", async () => {
  const cloud = await newCloud();
  const page = await clientOf(cloud, 'demo-hv-a');
  const outcomes = await page.evaluate(async () => {
    const { store, query, doc, outcome } = bare;
    const gradesOf = (uid: string) =>
      query('grades', store.where('studentUid', '==', uid), store.where('status', '==', 'published'));
    const other = doc('grades/way-thu-moi_demo-hv-b');
    return {
      own: (await store.getDocsFromServer(gradesOf('demo-hv-a'))).docs.map(({ id }) => id),
      others: await Promise.all(
        [
          store.getDocsFromServer(gradesOf('demo-hv-b')),
          store.getDocsFromServer(query('grades', store.where('classId', '==', 'WAY-01'))),
          store.getCountFromServer(gradesOf('demo-hv-b')),
          store.getDocFromServer(other),
          store.runTransaction(bare.db, (transaction) => transaction.get(other)),
          store.updateDoc(doc('grades/way-thu-moi_demo-hv-a'), { score: 10, byUid: 'demo-hv-a' }),
          store.updateDoc(doc('users/demo-hv-a'), { role: 'admin' }),
        ].map(outcome),
      ),
    };
  });
  expect(outcomes.own).toContain('way-thu-moi_demo-hv-a');
  expect(outcomes.others).toEqual(Array(7).fill('permission-denied'));
  expect(cloud.recordsRead('grades')).toBe(outcomes.own.length);
});

test('signing in tells a wrong password from a locked account', async () => {
  const cloud = await newCloud();
  cloud.services.documents.commit([cloud.services.accounts.disabling('demo-gv', true)]);
  const page = await clientOf(cloud);
  const outcomes = await page.evaluate((right) => {
    const tries = [
      ['giao-vien', 'wrong'],
      ['nobody', right],
      ['giao-vien', right],
      ['Quan-Tri', right],
    ];
    return Promise.all(
      tries.map(([name, word = '']) => bare.outcome(bare.signIn(`${name}@quilo.example`, word))),
    );
  }, password);
  expect(outcomes).toEqual([
    'auth/invalid-credential',
    'auth/invalid-credential',
    'auth/user-disabled',
    'done',
  ]);
});

test("a listener hears another's writes, catches up after a break and ends with the right", async () => {
  const cloud = await newCloud();
  const [teacher, admin] = await Promise.all([clientOf(cloud, 'demo-gv'), clientOf(cloud, 'demo-admin')]);
  const heard = await listenToLogs(teacher);

  cloud.lose('write', 'sessionLogs');
  await admin.evaluate(
    (row) =>
      bare.store.setDoc(bare.doc('sessionLogs/WAY-01_91'), {
        ...row,
        updatedAt: bare.store.serverTimestamp(),
      }),
    { ...log(91, 'Chào 👋'), byUid: 'demo-admin' },
  );
  await expect.poll(heard).toEqual(['Chào 👋']);
  expect(cloud.count('write', 'sessionLogs')).toBe(2);
  expect(cloud.get('sessionLogs/WAY-01_91')?.updatedAt).toBeInstanceOf(Timestamp);

  cloud.disconnect();
  cloud.set('sessionLogs/WAY-01_91', null);
  cloud.set('sessionLogs/WAY-01_92', log(92, 'Ôn tập'));
  cloud.reconnect();
  await expect.poll(heard).toEqual(['Ôn tập']);

  cloud.update('users/demo-gv', { active: false });
  cloud.set('sessionLogs/WAY-01_93', log(93, 'Không còn được đọc'));
  await expect.poll(heard).toBe('permission-denied');
});

test('a transaction runs again when what it has read changes', async () => {
  const cloud = await newCloud();
  const page = await clientOf(cloud, 'demo-gv');
  cloud.set('sessionLogs/WAY-01_91', { ...log(91, 'a'), notes: { kept: 1, 'a.b': 2 } });
  const slow = cloud.delay('read', 'sessionLogs');
  const done = page.evaluate(() =>
    bare.store.runTransaction(bare.db, async (transaction) => {
      const row = await transaction.get(bare.doc('sessionLogs/WAY-01_91'));
      const notes = { 'a.b': bare.store.deleteField(), added: 3 };
      transaction.set(row.ref, { taught: `${row.get('taught')}c`, notes }, { merge: true });
    }),
  );
  await slow.reached;
  cloud.update('sessionLogs/WAY-01_91', { taught: 'ab' });
  slow.stop();
  await done;
  expect(cloud.get('sessionLogs/WAY-01_91')).toEqual({ ...log(91, 'abc'), notes: { kept: 1, added: 3 } });
});

test('pages of a query follow each other, also among equal times a microsecond apart', async () => {
  const cloud = await newCloud();
  for (const [id, micros] of Object.entries({ a: 1001, b: 1002, c: 1002, d: 1003, e: 1002 })) {
    cloud.set(`auditLog/${id}`, { action: 'trial', at: new Timestamp(micros) });
  }
  cloud.set('auditLog/undated', { action: 'trial' });
  const page = await clientOf(cloud, 'demo-admin');
  const found = await page.evaluate(async () => {
    const { store } = bare;
    const trials = bare.query('auditLog', store.where('action', 'in', ['trial']));
    const newest = store.query(trials, store.orderBy('at', 'desc'), store.limit(2));
    const pages = [await store.getDocsFromServer(newest)];
    while (pages.length < 3) {
      pages.push(
        await store.getDocsFromServer(store.query(newest, store.startAfter(pages.at(-1)?.docs.at(-1)))),
      );
    }
    return [
      ...pages.map(({ docs }) => docs.map(({ id }) => id).join('')),
      (await store.getCountFromServer(trials)).data().count,
    ];
  });
  expect(found).toEqual(['de', 'cb', 'a', 6]);
});

test('an uploaded picture keeps its bytes, and visitors see it once its item is published', async () => {
  const cloud = await newCloud();
  const [admin, visitor] = await Promise.all([clientOf(cloud, 'demo-admin'), clientOf(cloud)]);
  const picture = await admin.screenshot({ clip: { x: 0, y: 0, width: 40, height: 30 } });
  const address = await admin.evaluate(
    async (bytes) => {
      const file = bare.file('site/news/xle/ảnh 1.png');
      await bare.storage.uploadBytes(file, new Uint8Array(bytes), { contentType: 'image/png' });
      return (await bare.storage.getDownloadURL(file)).replace(/\?.*/, '?alt=media');
    },
    [...picture],
  );
  expect(cloud.services.files.get('site/news/xle/ảnh 1.png')?.bytes).toEqual(picture);

  const shownWidth = () =>
    visitor.evaluate(async (src) => {
      const image = Object.assign(new Image(), { src });
      await image.decode().catch(() => {});
      return image.naturalWidth;
    }, address);
  expect(await shownWidth()).toBe(0);
  cloud.set('siteContent/news__xle', { status: 'published' });
  expect(await shownWidth()).toBe(40);
});

test('more tabs than a browser has connections all keep hearing', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.visit();
  const newTab = async () => load(await page.context().newPage(), cloud, 'demo-gv');
  const tabs = await Promise.all((await Promise.all(Array.from({ length: 7 }, newTab))).map(listenToLogs));
  cloud.set('sessionLogs/WAY-01_91', log(91, 'Ôn tập'));
  for (const heard of tabs) await expect.poll(heard).toEqual(['Ôn tập']);
});
