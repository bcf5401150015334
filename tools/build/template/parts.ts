import { readdirSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

/** Reads the portal's shared parts. A template names a part without its room, so no two may have one name. */
export function partReader(home: string): (name: string) => string {
  const files = readdirSync(`${home}/parts`, { recursive: true, encoding: 'utf8' });
  return (name) => {
    const found = files.filter((file) => basename(file) === `${name}.html`);
    if (found.length !== 1) throw new Error(`${found.length} parts are called "${name}" in ${home}/parts`);
    return readFileSync(`${home}/parts/${found[0]}`, 'utf8');
  };
}
