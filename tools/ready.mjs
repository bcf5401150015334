// Runs a tool of this project on a machine that may have nothing but Node: brings the packages up to date first.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
process.chdir(root);

if (!installed()) {
  console.log('Installing packages …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  execFileSync(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
}

/** Whether every package stands there as the lock file wants it. Optional ones depend on the machine. */
function installed() {
  const present = 'node_modules/.package-lock.json';
  if (!existsSync(present)) return false;
  const [wanted, found] = ['package-lock.json', present].map(
    (file) => JSON.parse(readFileSync(file, 'utf8')).packages,
  );
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => path === '' || optional || found[path]?.version === version,
  );
}

const [tool, ...rest] = process.argv.slice(2);
process.argv = [process.argv[0], resolve(tool), ...rest];
const { register } = await import('tsx/esm/api');
register();
await import(pathToFileURL(resolve(tool)).href);
