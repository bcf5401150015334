import { expect, test } from 'vitest';
import { Editing } from './editing';

type Room = Readonly<{ name: string; size: string }>;

const stored: Room = { name: 'P1', size: '12' };

/** A form, as its person has it on the screen. */
function roomForm() {
  let shown = stored;
  const editing = new Editing<Room>(
    (name, now) => ({ label: name, stored: now[name] }),
    (now) => {
      shown = { ...shown, ...now };
    },
  );
  editing.fill(stored);
  return {
    editing,
    type(typed: Partial<Room>) {
      shown = { ...shown, ...typed };
    },
    /** What a press is told, by field, and what the screen shows by then. */
    press: (now: Room | null) => [editing.changes(shown, now).map(({ label }) => label), shown] as const,
  };
}

test.each<[string, typed: Partial<Room>, now: Room, told: string[], shown: Room]>([
  ['nobody else changed anything', { size: '14' }, stored, [], { name: 'P1', size: '14' }],
  [
    'a colleague changed another field',
    { size: '14' },
    { name: 'P2', size: '12' },
    ['name'],
    { name: 'P2', size: '14' },
  ],
  [
    'both changed one field',
    { name: 'P3' },
    { name: 'P2', size: '12' },
    ['name'],
    { name: 'P3', size: '12' },
  ],
  [
    'a colleague emptied a field',
    { size: '14' },
    { name: '', size: '12' },
    ['name'],
    { name: '', size: '14' },
  ],
  ['both made the same change', { name: 'P2' }, { name: 'P2 ', size: '12' }, [], { name: 'P2', size: '12' }],
])('when %s, the screen shows what the next press stores', (_, typed, now, told, shown) => {
  const { type, press } = roomForm();
  type(typed);
  expect(press(now)).toEqual([told, shown]);
  expect(press(now)).toEqual([[], shown]);
});

test.each([
  ['refused', stored, false],
  ['stored, and its answer lost', { ...stored, name: 'P2' }, false],
  ['confirmed', { ...stored, name: 'P2' }, true],
])(
  'after a save that was %s, a correction and a return to the first text both count',
  (_, now, isConfirmed) => {
    for (const name of ['P4', 'P1']) {
      const { editing, type, press } = roomForm();
      type({ name: 'P2 ' });
      press(stored);
      if (isConfirmed) editing.saved();
      type({ name });
      expect(press(now)).toEqual([[], { ...stored, name }]);
    }
  },
);

test("what a colleague changes after one's own save is theirs, also when they restore the first text", () => {
  for (const name of ['P5', 'P1']) {
    const { editing, type, press } = roomForm();
    type({ name: 'P2' });
    press(stored);
    editing.saved();
    expect(press({ ...stored, name })).toEqual([['name'], { ...stored, name }]);
  }
});

test('a form follows its record where nothing was typed, and still tells of the rest', () => {
  const { editing } = roomForm();
  const now = { name: 'P2', size: '14' };
  const typed = { name: 'P3', size: '14' };
  expect(editing.follow({ ...stored, name: 'P3' }, now)).toEqual(typed);
  expect(editing.changes(typed, now)).toEqual([{ label: 'name', stored: 'P2' }]);
  expect(editing.follow(typed, typed)).toEqual(typed);
  expect(editing.follow(typed, stored)).toEqual(stored);
});
