/** `dist/hosting/` is a real centre's site with its hosting configuration, to be uploaded as it is. */
import { cpSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'esbuild';
import { hostedFolder } from '../../host/backend/site';
import { cloudProject } from '../../src/settings';

/** Copied from `dist/` as they are. They are named one by one, so that nothing of the demo gets in by lying beside them. */
const shared = [
  'lms/assets',
  'lms/fonts',
  'lms/course-materials.html',
  'lms/course-materials.css',
  'lms/support.js',
  'lms/doc-page.js',
  'lms/image-slot.js',
  'operational',
  'vendor/firebase.js',
];

const configuration = {
  hosting: {
    public: 'public',
    cleanUrls: true,
    redirects: [{ source: '/', destination: '/lms/', type: 302 }],
    headers: [
      {
        source: '**',
        headers: [
          // The names of the scripts carry no version: a browser must ask, or it would mix two releases.
          { key: 'Cache-Control', value: 'no-cache' },
          { key: 'X-Content-Type-Options', value: 'nosniff' },
          { key: 'X-Frame-Options', value: 'SAMEORIGIN' },
        ],
      },
    ],
  },
};

/** That build of the provider holds the seed's password. The hosting folder gets a build without it. */
const isUploaded = (file: string) => !file.endsWith(join('production', 'auth.js'));

export function writeHostingFolder(): void {
  for (const path of shared) {
    cpSync(`dist/${path}`, `${hostedFolder}/${path}`, { recursive: true, filter: isUploaded });
  }
  const write = (name: string, content: object) =>
    writeFileSync(`${hostedFolder}/../${name}`, `${JSON.stringify(content, null, 2)}\n`);
  write('firebase.json', configuration);
  write('.firebaserc', { projects: { default: cloudProject } });
}

/** The provider that is uploaded knows neither the accounts of the local seed nor their password. */
export const withoutSeedAccounts: Plugin = {
  name: 'without-seed-accounts',
  setup(plugin) {
    plugin.onLoad({ filter: /cloud[/\\]seed-accounts\.ts$/ }, () => ({
      contents: "export const seedPassword = '', seedAccounts = [];",
    }));
  },
};
