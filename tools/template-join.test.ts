import { expect, test } from 'vitest';
import { joinTemplates, withParts } from './template-join';

test('what features write for a slot stands there in their order', () => {
  const frame = '<div>\n<slot name="body"></slot></div>\n<slot name="unused"></slot>';
  const first = '<template slot="body">\n<b>1</b>\n</template>\n<p>page</p>';
  const second = '<template slot="body">\n<b>2</b>\n</template>\n';
  expect(joinTemplates([first, frame, second])).toBe('<p>page</p>\n<div>\n<b>1</b>\n<b>2</b>\n</div>\n\n');
  expect(() => joinTemplates([first])).toThrow('No template has a <slot name="body"></slot>.');
});

test('a shared part takes its attributes and keeps the lines of the template', () => {
  const parts = new Map([['field', '<label>$label\n  <input value="{{ $of.value }}">\n</label>\n']]);
  const template = '<p>\n<part name="field" of="name" label="Họ tên"/>\n</p>';
  expect(withParts(template, (name) => parts.get(name) ?? '')).toBe(
    '<p>\n<label>Họ tên<input value="{{ name.value }}"></label>\n</p>',
  );
});
