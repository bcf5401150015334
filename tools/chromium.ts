import { execFileSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

// The headless shell comes first: it opens a page in half the time.
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
];

/** The browser named by QUILO_CHROMIUM or found on PATH; installed from the system's packages where that is possible. */
export function chromium(): string {
  const found = process.env.QUILO_CHROMIUM || onPath(names);
  if (found) return found;
  if (onPath(['apt-get']) && process.getuid?.() === 0) {
    console.log('Installing Chromium …');
    // A new machine is often still at its own updates. apt waits for those that are being installed, but not for others.
    const install =
      'apt-get update -qq && apt-get install -y -qq -o DPkg::Lock::Timeout=300 chromium-headless-shell';
    execFileSync('sh', ['-c', `for pause in 0 30 60; do sleep $pause; ${install} && exit; done; exit 1`], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
    const installed = onPath(names);
    if (installed) return installed;
  }
  throw new Error('No Chromium found: install it, or name its program in QUILO_CHROMIUM.');
}

function onPath(programs: readonly string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return programs.flatMap((name) => folders.map((folder) => join(folder, name))).find(runs);
}

function runs(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
