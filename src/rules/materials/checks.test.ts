/*
 * Builds the upload checks once per edition, with EDITION replaced by a literal, and loads each
 * bundle from a data URL. It then pins both sides of the limit: a file of exactly that size
 * passes, and one byte more gets the edition's own refusal.
 */
import { build } from 'esbuild';
import { expect, test } from 'vitest';

const MB = 1024 * 1024;

test.each([
  ['portal', 15 * MB, 'Tệp vượt 15 MB. Nén lại hoặc gắn đường dẫn https.'],
  ['phone', 100 * MB, 'Tệp vượt 100 MB. Chia tệp thành các phần nhỏ hơn.'],
])('the largest file that the %s takes', async (edition, bytes, refusal) => {
  const { outputFiles } = await build({
    entryPoints: ['src/rules/materials/checks.ts'],
    bundle: true,
    write: false,
    format: 'esm',
    define: { EDITION: JSON.stringify(edition) },
  });
  // The build writes nothing to disk, so the code travels inside the import specifier. The
  // editions differ in text, which gives each its own module instance.
  const source = Buffer.from(outputFiles[0]?.contents ?? []).toString('base64');
  const { MAX_BYTES, checkFile } = await import(/* @vite-ignore */ `data:text/javascript;base64,${source}`);
  const answers = [bytes, bytes + 1].map((size) => checkFile({ name: 'sach.pdf', size }));
  expect([MAX_BYTES, answers]).toEqual([bytes, [null, refusal]]);
});
