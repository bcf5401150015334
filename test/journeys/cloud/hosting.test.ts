/** What `npm run build` leaves for uploading. */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { expect, test } from 'vitest';
import { accounts } from '../../../demo/people';
import { password } from '../../../demo/settings';
import { hostedFolder } from '../../../host/backend/site';
import { seedPassword } from '../../../src/provider/cloud/seed-accounts';
import * as settings from '../../../src/settings';
import { productionScripts } from '../../../src/site';
import { unescaped } from '../../../tools/build/ascii';
import { newCloud } from '../../support/cloud';

test('the folder for hosting holds no password, no demo data and no mark of the demo', () => {
  const forbidden = [
    ...[password, seedPassword, settings.seedPassword].filter(Boolean),
    ...accounts.flatMap(({ uid, email, name }) => [uid, email, name]),
    ...[
      'demo-data',
      'demo-files',
      'demo-auth',
      'DEMO-OFFLINE',
      'LMS Demo',
      'quiloAndroidDemo',
      'demo-picker',
    ],
    ...['dữ liệu mẫu', 'Vai trải nghiệm', '/__/backend'],
  ];
  const found = readdirSync('dist/hosting', { recursive: true })
    .map((name) => `dist/hosting/${name}`)
    .filter((file) => statSync(file).isFile())
    .flatMap((file) => {
      // One hint of the real portal says that it uses none.
      const content = file + unescaped(readFileSync(file, 'utf8')).replaceAll('không dùng dữ liệu mẫu', '');
      return forbidden.filter((word) => content.includes(word)).map((word) => `${file}: ${word}`);
    });
  expect(found).toEqual([]);
});

test('it has every production script, and its pages find all that they ask for in it', async () => {
  const scripts = productionScripts.map(({ name }) => `${name}.js`);
  expect(readdirSync(`${hostedFolder}/operational/production`).sort()).toEqual(scripts.sort());

  const cloud = await newCloud();
  const { page, errors } = await cloud.visit();
  await page.goto('/lms/course-materials');
  await page.getByRole('heading').first().waitFor();
  await page.goto('/');
  await page.waitForFunction(() => globalThis.OEAuth?.state.status === 'anon');
  expect(errors).toEqual([]);
});
