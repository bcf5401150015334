/*
 * Checks by exact output how templates are joined through slots and how shared parts are put in
 * place. `joinTemplates` gets its templates as literals, while `withParts` looks its parts up in
 * small maps in place of files.
 */
import { expect, test } from 'vitest';
import { joinTemplates, withParts } from './join';

test('what features write for a slot stands there in their order', () => {
  const frame = '<div>\n<slot name="body"></slot></div>\n<slot name="unused"></slot>';
  const first = '<template slot="body">\n<b>1</b>\n</template>\n<p>page</p>';
  const second = '<template slot="body">\n<b>2</b>\n</template>\n';
  // The unused slot turns into nothing, and `second`, emptied of its filling, still adds the line
  // break it was joined with: hence the two breaks at the end.
  expect(joinTemplates([first, frame, second])).toBe('<p>page</p>\n<div>\n<b>1</b>\n<b>2</b>\n</div>\n\n');
  expect(() => joinTemplates([first])).toThrow('No template has a <slot name="body"></slot>.');
});

test('a shared part takes its attributes and keeps the lines of the template', () => {
  const parts = new Map([['field', '<label>$label\n  <input value="{{ $of.value }}">\n</label>\n']]);
  const template = '<p>\n<part name="field" of="name" label="Họ tên"/>\n</p>';
  // The breaks and indents inside the part are gone, those of the template stay. `$of.value`
  // becomes `name.value`.
  expect(withParts(template, (name) => parts.get(name) ?? '')).toBe(
    '<p>\n<label>Họ tên<input value="{{ name.value }}"></label>\n</p>',
  );
});

const parts = new Map([
  ['box', '<div id="$id" $rest>$children<part-if has="hint"><i>$hint</i></part-if></div>'],
  ['note', '<part name="box" id="note">$text</part>'],
  ['icon', '<svg>$drawing</svg>'],
]);
const placed = (template: string) => withParts(template, (name) => parts.get(name) ?? '');

// `$1` has to come through as it stands. In the second case the break between the attributes moves
// ahead of the markup, which keeps later lines in place.
test.each([
  ['<part name="box" hint="a > b" role="alert">\n$1</part>', '<div role="alert">\n$1<i>a > b</i></div>'],
  ['<part name="box"\n id="a"><part name="box">x</part></part>', '\n<div id="a" ><div >x</div></div>'],
  ['<part name="note" text="Chào"/>', '<div id="note" >Chào</div>'],
])('%j takes children, other parts and attributes of its own', (template, expected) => {
  expect(placed(template)).toBe(expected);
});

test.each([
  ['<part name="note" txet="Chào"/>', 'The part "note" takes no "txet".'],
  ['<part name="note">Chào</part>', 'The part "note" takes no children.'],
  ['<part name="icon" is="refrsh"/>', 'There is no icon "refrsh".'],
])('%s is refused', (template, reason) => {
  expect(() => placed(template)).toThrow(reason);
});
