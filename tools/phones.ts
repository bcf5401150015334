/** `npm run phones -- 10`: twelve phones at work on one shared demo, for ten minutes. */
import { spawnSync } from 'node:child_process';

const minutes = Number(process.argv[2]);
if (!(minutes > 0 && minutes <= 60)) {
  console.log('Say for how many minutes, up to 60: npm run phones -- 10');
  process.exit(1);
}
const journey = 'test/journeys/shared-demo/whole-class.test.ts';
const { status } = spawnSync(
  process.execPath,
  ['node_modules/vitest/vitest.mjs', 'run', '--project', 'journeys', journey],
  { stdio: 'inherit', env: { ...process.env, QUILO_PHONES_MINUTES: String(minutes) } },
);
process.exit(status ?? 1);
