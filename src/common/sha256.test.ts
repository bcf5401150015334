import { createHash } from 'node:crypto';
import { afterEach, expect, test, vi } from 'vitest';
import { sha256Of } from './sha256';

afterEach(() => vi.unstubAllGlobals());

test('a page without `crypto.subtle` computes the same digests', async () => {
  const contents = ['', 'Chào buổi sáng', new Uint8Array(100_000).fill(7)];
  const digests = contents.map((content) => createHash('sha256').update(content).digest('hex'));
  expect(await Promise.all(contents.map(sha256Of))).toEqual(digests);
  vi.stubGlobal('crypto', {});
  expect(await Promise.all(contents.map(sha256Of))).toEqual(digests);
});
