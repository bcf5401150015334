import { expect, test } from 'vitest';
import { editsOf } from './edits';

const filled = { room: 'P1', size: '12' };

test.each([
  ['nobody changed anything', filled, filled, filled, [], []],
  ['only a colleague did', filled, { room: 'P2', size: '12' }, { room: 'P2', size: '12' }, [], []],
  [
    'each changed another field',
    { room: 'P1', size: '14' },
    { room: 'P2', size: '12' },
    { room: 'P2', size: '14' },
    ['size'],
    [],
  ],
  [
    'both made the same change',
    { room: 'P2', size: '12' },
    { room: 'P2', size: '12' },
    { room: 'P2', size: '12' },
    ['room'],
    [],
  ],
  [
    'both changed one field',
    { room: 'P3', size: '12' },
    { room: 'P2', size: '14' },
    { room: 'P3', size: '14' },
    ['room'],
    ['room'],
  ],
])('when %s', (_, typed, stored, merged, changed, clashes) => {
  expect(editsOf(filled, typed, stored)).toEqual({ merged, changed, clashes });
});
