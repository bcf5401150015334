/** `npm run record`: records the scripts whose words have changed, and removes the recordings that have none. */

import { existsSync, rmSync, writeFileSync } from 'node:fs';
import { readTakes, recordingsFolder, scriptMark, type Take, takesFile } from '../recordings';
import { scripts, type Utterance } from '../source/scripts';
import { mp3Of, sampleRate, say } from './voice';

const fileOf = (name: string) => `${recordingsFolder}/${name}.mp3`;

/**
 * Runs the utterances strictly in order, because each end counts the samples of all the sounds
 * before it.
 */
async function record(name: string, script: readonly Utterance[]): Promise<Take> {
  console.log(`Recording ${name}`);
  const sounds: Float32Array[] = [];
  const ends: number[] = [];
  let samples = 0;
  for (const utterance of script) {
    const sound = await say(utterance);
    sounds.push(sound);
    samples += sound.length;
    // Ends are seconds from the start of the recording, cut down to whole milliseconds so that
    // none lies past its sound: 20,005 samples at 16,000 a second are 1250.3 ms, stored as 1.25.
    ends.push(Math.floor((samples * 1000) / sampleRate) / 1000);
  }
  writeFileSync(fileOf(name), await mp3Of(sounds));
  return { script: scriptMark(script), ends };
}

const earlier = existsSync(takesFile) ? readTakes() : {};
const rows: string[] = [];
for (const [name, script] of scripts) {
  // A take is kept while its script's mark is unchanged and its MP3 still exists; losing either
  // records it again.
  const isCurrent = earlier[name]?.script === scriptMark(script) && existsSync(fileOf(name));
  rows.push(`  "${name}": ${JSON.stringify(isCurrent ? earlier[name] : await record(name, script))}`);
}
for (const name of Object.keys(earlier)) if (!scripts.has(name)) rmSync(fileOf(name), { force: true });
writeFileSync(takesFile, `{\n${rows.join(',\n')}\n}\n`);
