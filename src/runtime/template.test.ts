/*
 * Runs the template reader on short sources and compares the whole result. One table pairs a
 * source with the tree it gives, which `short` first turns into plain nested arrays; the other
 * pairs a refused source with the message thrown, line number included. `short` walks down to the
 * last child, so the inside of `sc-if` and `sc-for` is read too.
 */
import { expect, test } from 'vitest';
import { isElement, parseTemplate, type TemplateNode } from './template';

/** The tree written short: `[tag, { attribute: value }, ...children]`. */
function short(node: TemplateNode): unknown {
  if (!isElement(node)) {
    // A binding is compared by its expression alone; its offset in the source is dropped. A sole
    // part stands without its list, so `x {{ a }}` gives an array of two and `{{ a }}` just the
    // path.
    const parts = node.map((part) => (typeof part === 'string' ? part : part.expression));
    return parts.length === 1 ? parts[0] : parts;
  }
  const attributes = Object.fromEntries([...node.attributes].map(([name, value]) => [name, short(value)]));
  return [node.tag, attributes, ...node.children.map(short)];
}

const path = (...names: string[]) => ({ kind: 'path', path: names });

test.each([
  ['text that looks like markup', '<p>a < b &amp; c &lt;i&gt;</p>', [['p', {}, 'a < b & c <i>']]],
  [
    'attributes in every spelling',
    `<input disabled id=a title='"' alt="">`,
    [['input', { disabled: '', id: 'a', title: '"', alt: '' }]],
  ],
  [
    'a mixed text and a sole binding',
    '<b class="x {{ a }}">{{ row.b }}</b>',
    [['b', { class: ['x ', path('a')] }, path('row', 'b')]],
  ],
  [
    'blocks in a list of options',
    '<select>\n <sc-for list="{{ l }}" as="o">\n  <option>{{ o }}</option>\n </sc-for>\n</select>',
    [['select', {}, ['sc-for', { list: path('l'), as: 'o' }, ['option', {}, path('o')]]]],
  ],
  [
    'blocks in blocks',
    '<sc-if value="{{ a }}"><sc-if value="{{ b }}">1</sc-if>2</sc-if>3',
    [['sc-if', { value: path('a') }, ['sc-if', { value: path('b') }, '1'], '2'], '3'],
  ],
  [
    'space that shows and space that does not',
    '<div>\n <b>1</b>\n <b>2</b>\n <p>3</p>\n</div>',
    [['div', {}, ['b', {}, '1'], '\n ', ['b', {}, '2'], ['p', {}, '3']]],
  ],
  [
    'code and comments',
    '<!-- <p> --><style>a<b{}</style><br/>',
    [
      ['style', {}, 'a<b{}'],
      ['br', {}],
    ],
  ],
  [
    'an operator and literals',
    `{{ !a['b c'].d }}{{ x !== 'y' }}{{ true }}`,
    [
      [
        { kind: 'not', of: path('a', 'b c', 'd') },
        { kind: 'not', of: { kind: 'equal', left: path('x'), right: { kind: 'literal', value: 'y' } } },
        { kind: 'literal', value: true },
      ],
    ],
  ],
])('reads %s', (_, source, tree) => {
  expect(parseTemplate(source).map(short)).toEqual(tree);
});

test.each([
  ['<div>\n<b>\n</div>', 'Line 3 of the template: </div> closes nothing here'],
  ['<div>\n<sc-if value="{{ a }}"></div>', 'Line 2 of the template: <sc-if> is not closed'],
  ['<div>', 'Line 1 of the template: <div> is not closed'],
  ['\n{{ a + b }}', 'Line 2 of the template: "+ b" is not understood in {{ a + b }}'],
  ['a &hellip; b', 'Line 1 of the template: write the character itself in place of &hellip;'],
  ['<b id="a" id="b"></b>', 'Line 1 of the template: <b> has "id" twice'],
])('refuses %j', (source, message) => {
  expect(() => parseTemplate(source)).toThrow(message);
});
