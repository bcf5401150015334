/** What a person on a cheap phone waits for, beside the figures recorded last. `npm run bench -- phone` picks rows by a word. */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { type Figure, openLab } from './bench/lab';
import { measures } from './bench/measures';
import { buildFreshSite } from './build';

const recorded = 'tools/bench.json';
const last: Record<string, number> = existsSync(recorded) ? JSON.parse(readFileSync(recorded, 'utf8')) : {};
const words = process.argv.slice(2).filter((word) => !word.startsWith('--'));
const chosen = Object.entries(measures).filter(([name]) => words.every((word) => name.includes(word)));

await buildFreshSite();
const lab = await openLab();
const figures: Record<string, number> = {};
try {
  console.log(line('processor slowed four times', ['now', 'in all', 'static', 'target', 'recorded']));
  for (const [name, { take, target }] of chosen) {
    const figure = await take(lab);
    figures[name] = rounded(figure.value);
    console.log(row(name, figure, target));
  }
} finally {
  await lab.close();
}
console.log('in all: a key’s two frames together, its letter’s and its redraw’s; now is the longer one.');
console.log(
  'static: the same screen, or the same changes in it, without our scripts. A busy machine slows both.',
);

if (process.argv.includes('--record')) {
  const kept = Object.keys(measures).map((name) => [name, figures[name] ?? last[name]]);
  writeFileSync(recorded, `${JSON.stringify(Object.fromEntries(kept), null, 2)}\n`);
} else console.log('Keep these figures: npm run bench -- --record');

function row(name: string, { value, sum, floor }: Figure, target: number | undefined): string {
  const cells = [value, sum, floor, target, last[name]].map((cell) =>
    cell === undefined ? '' : rounded(cell),
  );
  return line(name, cells) + (target !== undefined && value > target ? '  missed' : '');
}

function line(name: string, cells: readonly (string | number)[]): string {
  return name.padEnd(58) + cells.map((cell) => String(cell).padStart(10)).join('');
}

function rounded(value: number): number {
  return value < 100 ? Math.round(value * 10) / 10 : Math.round(value);
}
