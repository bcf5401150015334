import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const folder = new URL('../', import.meta.url);
const sheets = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.css'))
  .map((file) => ({
    file,
    rules: readFileSync(new URL(file, folder), 'utf8').replace(/\/\*[\s\S]*?\*\//g, ''),
  }));

// All screens share one style sheet, so these slow every keystroke that adds a row, on pages where they match nothing too.
test.each([
  ['any element beside another', /[+~]\s*\*/],
  ['the whole document for what it holds', /(?<![\w.-])(?:html|body|:root):has\(/],
])('no selector asks %s', (_, costly) => {
  expect(sheets.filter(({ rules }) => costly.test(rules)).map(({ file }) => file)).toEqual([]);
});
