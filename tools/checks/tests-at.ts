import { readdirSync, statSync } from 'node:fs';
import { posix, relative } from 'node:path';

const isTest = (file: string) => file.endsWith('.test.ts');
export const isJourney = (file: string): boolean => file.startsWith('test/journeys/');

/** The tests that belong to a path: all below a folder, a test itself, and those that stand beside any other file. */
export function testsAt(path: string): string[] {
  const place = withSlashes(relative('.', path));
  if (isTest(place)) return [place];
  const isFolder = statSync(path).isDirectory();
  return ['src', 'demo', 'host', 'tools', 'test']
    .flatMap((root) =>
      readdirSync(root, { recursive: true, encoding: 'utf8' }).map((file) => `${root}/${file}`),
    )
    .map(withSlashes)
    .filter(isTest)
    .filter((file) =>
      isFolder ? file.startsWith(place && `${place}/`) : posix.dirname(file) === posix.dirname(place),
    );
}

const withSlashes = (path: string) => path.replaceAll('\\', '/');
