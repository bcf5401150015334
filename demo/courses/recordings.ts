import { readFileSync } from 'node:fs';
import { digest } from './digest';
import { scripts, type Utterance } from './source/scripts';

export const recordingsFolder = 'demo/courses/recordings';
export const takesFile = `${recordingsFolder}/takes.json`;

/** What the studio notes of a recording. */
export interface Take {
  /** Tells a recording of other words. */
  readonly script: string;
  /** The second at which each utterance ends, with the silence after it. */
  readonly ends: readonly number[];
}

export const scriptMark = (script: readonly Utterance[]): string =>
  digest(JSON.stringify(script)).slice(0, 12);

export const readTakes = (): Record<string, Take> => JSON.parse(readFileSync(takesFile, 'utf8'));

/** A recording of the script as it reads now: a transcript must never promise other words than are heard. */
export function recording(name: string): { bytes: Buffer; ends: Take['ends'] } {
  const take = readTakes()[name];
  if (!take || take.script !== scriptMark(scripts.get(name) ?? [])) {
    throw new Error(`The words of "${name}" are not recorded yet. Run: npm run record`);
  }
  return { bytes: readFileSync(`${recordingsFolder}/${name}.mp3`), ends: take.ends };
}
