import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';
import { writeCourseTables } from '../demo/courses/write';
import { vietnamTime } from '../src/common/vietnam-time';
import { writeGlobalTypes } from './build/globals';
import { importFaults } from './checks/arrows';
import { typedProject, withTemplatePlaces, writeTemplateTypes } from './checks/template-types';
import { isJourney, testsAt } from './checks/tests-at';
import { chromium } from './chromium';

interface Step {
  readonly name: string;
  readonly commands: readonly (readonly string[])[];
}

const vitest = (project: string, files: readonly string[]): Step['commands'] => [
  ['vitest/vitest.mjs', 'run', '--project', project, '--reporter=json', ...files],
];
const checks: readonly Step[] = [
  { name: 'Types', commands: [['typescript/bin/tsc', '-p', typedProject]] },
  { name: 'Purity', commands: [['typescript/bin/tsc', '-p', 'src/rules']] },
  {
    name: 'Lint',
    commands: [
      ['@biomejs/biome/bin/biome', 'ci', '--colors=off', '--error-on-warnings', '.'],
      // Biome has this rule too, but sees only one forgotten `await` in three. The portal's loads and saves tell their
      // outcome themselves, so there only the provider's operations are watched: see checks/awaited.grit.
      [
        'oxlint/bin/oxlint',
        '--type-aware',
        '--allow=all',
        '--deny=typescript/no-floating-promises',
        '--ignore-pattern=src/portal',
      ],
    ],
  },
];
/** What they take on a busy machine. */
const JOURNEY_MINUTES = 10;

/** `npm test -- --static` runs only what takes seconds: the checks that read the code without running it. */
const onlyStatic = process.argv.includes('--static');
/** `npm test -- <path>` runs these checks and, of the tests, only those that belong to the path. */
const paths = process.argv.slice(2).filter((word) => !word.startsWith('--'));
const misspelt = paths.filter((path) => !existsSync(path));
if (misspelt.length > 0) {
  console.log(`There is no ${misspelt.join(', ')}.`);
  process.exit(1);
}
const chosen = paths.flatMap(testsAt);
if (paths.length > 0 && chosen.length === 0) console.log(`No tests belong to ${paths.join(', ')}.`);
const journeyFiles = chosen.filter(isJourney);
const unitFiles = chosen.filter((file) => !isJourney(file));
const isWanted = (files: readonly string[]) => !onlyStatic && (paths.length === 0 || files.length > 0);

writeGlobalTypes();
writeCourseTables();
const templateFaults = writeTemplateTypes();
const unit: Step = { name: 'Unit', commands: vitest('unit', unitFiles) };
const running = (isWanted(unitFiles) ? [...checks, unit] : checks).map(run);
const results = [
  tell('Template markup', templateFaults),
  tell('Imports', importFaults()),
  ...(await Promise.all(running)),
];
try {
  if (isWanted(journeyFiles) && chromium()) {
    await keepClearOfMidnight();
    results.push(await run({ name: 'Journeys', commands: vitest('journeys', journeyFiles) }));
  }
} catch (error) {
  console.log(`Journeys: not run. ${error instanceof Error ? error.message : error}`);
  results.push(false);
}
process.exit(results.every(Boolean) ? 0 : 1);

/** The journeys share one demo centre, written around the day on which they begin, so they must end on that day. */
async function keepClearOfMidnight(): Promise<void> {
  const minutesLeft = 24 * 60 - vietnamTime(Date.now()).minute;
  if (minutesLeft > JOURNEY_MINUTES) return;
  console.log(`Journeys: waiting ${minutesLeft} min for the new day in Vietnam.`);
  await setTimeout(minutesLeft * 60_000);
}

function tell(name: string, faults: readonly string[]): boolean {
  console.log([...faults, `${name}: ${faults.length === 0 ? 'ok' : 'failed'}`].join('\n'));
  return faults.length === 0;
}

/** Runs a step and prints its closing line, after the whole output of what failed. */
async function run({ name, commands }: Step): Promise<boolean> {
  const outcomes = await Promise.all(commands.map(outcomeOf));
  const isOk = outcomes.every((outcome) => outcome.isOk);
  for (const outcome of outcomes) if (!outcome.isOk) console.log(outcome.faults);
  console.log(`${name}: ${outcomes[0]?.counts ?? (isOk ? 'ok' : 'failed')}`);
  return isOk;
}

async function outcomeOf([program = '', ...args]: readonly string[]) {
  const child = spawn(process.execPath, [`node_modules/${program}`, ...args], {
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  const output: string[] = [];
  const errors: string[] = [];
  child.stdout.on('data', (chunk) => output.push(String(chunk)));
  child.stderr.on('data', (chunk) => errors.push(String(chunk)));
  const code = await new Promise((resolve) => child.on('close', resolve));
  const report = program.startsWith('vitest') ? readReport(output.join('')) : undefined;
  return {
    isOk: code === 0,
    counts: report?.counts,
    faults: report?.failures || withTemplatePlaces(output.join('')) + errors.join(''),
  };
}

interface Report {
  readonly numPassedTests: number;
  readonly numFailedTests: number;
  readonly testResults: readonly {
    readonly name: string;
    readonly message: string;
    readonly assertionResults: readonly {
      readonly status: string;
      readonly fullName: string;
      readonly failureMessages: readonly string[];
    }[];
  }[];
}

function readReport(output: string): { counts: string; failures: string } | undefined {
  const start = output.indexOf('{"num');
  if (start < 0) return undefined;
  const report: Report = JSON.parse(output.slice(start));
  const failures = report.testResults.flatMap(({ name, message, assertionResults }) => [
    ...(message ? [`${name}\n${message}`] : []),
    ...assertionResults
      .filter(({ status }) => status === 'failed')
      .map(({ fullName, failureMessages }) => `${name}\n  ${fullName}\n${failureMessages.join('\n')}`),
  ]);
  return {
    counts: `${report.numPassedTests} passed, ${report.numFailedTests} failed`,
    failures: failures.join('\n\n'),
  };
}
