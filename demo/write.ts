import './edition';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { demoCentre } from './centre';

/** Writes the demo's records and files below the folder. The dates lie around `today`, `YYYY-MM-DD`. */
export function writeDemo(folder: string, today?: string): void {
  const { data, seed, assets } = demoCentre(today);
  write(join(folder, 'demo-data.json'), JSON.stringify(data));
  write(join(folder, 'demo-seed.json'), JSON.stringify(seed));
  for (const [path, bytes] of assets) write(join(folder, path), bytes);
}

function write(file: string, content: string | Buffer): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
}
