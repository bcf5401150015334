import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { inlineButton } from '../editors/inline-button';
import { btn } from '../ui/blocks';
import { screenOf } from './index';

test('a misspelt screen does not compile', () => {
  // @ts-expect-error: there is no such screen
  btn('Mở', 'sesion');
  // @ts-expect-error: only the content editors open inside a card
  inlineButton('Sửa', 'attendance');

  // A name written straight into markup would slip past the compiler.
  const handwritten = readdirSync('src/mobile', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .filter((file) => /data-(go|inline-editor)="\w/.test(readFileSync(`src/mobile/${file}`, 'utf8')));
  expect(handwritten).toEqual([]);
});

test.each([
  ['schedule', 'Lịch học'],
  ['grading', 'Chấm bài'],
  ['sesion', 'Quilo'],
  ['constructor', 'Quilo'],
])('a link from outside to %s is titled %s', (name, title) => {
  expect(screenOf(name).title).toBe(title);
});
