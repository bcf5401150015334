/*
 * Checks how a save or a reread merges a form with a record that has changed: untouched fields
 * take the record's value, typed ones win, and a clash is refused once. Each test fills its own
 * form, since these calls change what the form remembers.
 */
import { expect, test } from 'vitest';
import { Editing } from './editing';

type Room = Readonly<{ name: string; size: string }>;

const stored: Room = { name: 'P1', size: '12' };

function roomForm() {
  const editing = new Editing<Room>((name, now) => ({ label: name, stored: now[name] }));
  editing.fill(stored);
  return editing;
}

test("a colleague's change of another field stays, also when the form still shows the old text", () => {
  const editing = roomForm();
  const renamed = { ...stored, name: 'P2' };
  // The untouched name keeps P1 as its starting text after the first save, so the second again
  // yields P2.
  for (const size of ['14', '16'])
    expect(editing.over({ ...stored, size }, renamed)).toEqual({ name: 'P2', size });
});

test('a field that both have changed is told once, then the typed text counts', () => {
  const editing = roomForm();
  const typed = { ...stored, name: 'P3' };
  const now = { name: 'P2', size: '14' };
  expect(() => editing.over(typed, now)).toThrow('• name: “P2”');
  // The refusal moved the remembered name from P1 to P2, so P3 is now a plain change.
  expect(editing.over(typed, now)).toEqual({ name: 'P3', size: '14' });
});

test.each([
  ['refused', stored, false],
  ['stored, and its answer lost', { ...stored, name: 'P2' }, false],
  ['confirmed', { ...stored, name: 'P2' }, true],
])(
  'after a save that was %s, a correction and a return to the first text both count',
  (_, now, isConfirmed) => {
    for (const name of ['P4', 'P1']) {
      const editing = roomForm();
      // Despite the trailing space, a stored P2 must count as this form's own text; otherwise the
      // lost answer would end in a clash.
      editing.over({ ...stored, name: 'P2 ' }, stored);
      if (isConfirmed) editing.saved();
      expect(editing.over({ ...stored, name }, now)).toEqual({ ...stored, name });
    }
  },
);

test("what a colleague changes after one's own confirmed save is theirs", () => {
  const editing = roomForm();
  editing.over({ ...stored, name: 'P2' }, stored);
  // Makes P2 the starting text; without this the P2 typed below would clash with P5.
  editing.saved();
  expect(editing.over({ name: 'P2', size: '16' }, { name: 'P5', size: '12' })).toEqual({
    name: 'P5',
    size: '16',
  });
});

test('a form follows its record where nothing was typed, and still tells of the rest', () => {
  const editing = roomForm();
  const typed = { ...stored, name: 'P3' };
  const now = { name: 'P2', size: '14' };
  expect(editing.follow(typed, now)).toEqual({ name: 'P3', size: '14' });
  expect(() => editing.over({ name: 'P3', size: '14' }, now)).toThrow('• name: “P2”');
  const own = { name: 'P3', size: '14' };
  // Once the record matches, P3 is the starting text, so the next call can follow the record back
  // to P1.
  expect(editing.follow(own, own)).toEqual(own);
  expect(editing.follow(own, stored)).toEqual(stored);
});
