import { iconMarkup } from '../icons';

/** Matches only an innermost `<part>`, so that nested parts are filled in from the inside out. */
const use = /<part name="([\w-]+)"((?:\s+[\w-]+(?:="[^"]*")?)*)\s*(?:\/>|>((?:(?!<part )[\s\S])*?)<\/part>)/g;
const attribute = /([\w-]+)(?:="([^"]*)")?/g;
const condition = /<part-if (has|lacks)="(\w+)">(.*?)<\/part-if>/g;
const placeholder = / ([\w-]+)="\$(\w+)"|\$(\w+)/g;

/**
 * Puts parts that several screens share in the place of `<part name="picker" of="staffPicker"/>` or
 * `<part name="empty">…</part>`. Within a part, `$of` is the attribute of that name, `$children` what stands between the
 * tags and `$rest` all attributes that it doesn't name; `<part-if has="hint">` and `lacks` keep or drop a piece. A part
 * adds no line, so that mistakes are still told with the template's own line numbers.
 */
export function withParts(template: string, partOf: (name: string) => string): string {
  const placed = template.replace(use, (_, name: string, attributes: string, children = '') => {
    const values = new Map(
      Array.from(attributes.matchAll(attribute), ([, key = '', value = '']) => [key, value]),
    );
    const part = partOf(name).replace(/\s*\n\s*/g, '');
    const lines = attributes.replace(/[^\n]/g, '');
    return lines + filled(name, part, values, children);
  });
  return placed === template ? placed : withParts(placed, partOf);
}

function filled(name: string, part: string, given: ReadonlyMap<string, string>, children: string): string {
  const named = new Set(Array.from(part.matchAll(/(?:\$|<part-if \w+=")(\w+)/g), ([, key]) => key));
  const values = new Map(given);
  const rest = [...given].filter(([key]) => !named.has(key));
  if (named.has('drawing')) values.set('drawing', iconMarkup(given.get('is') ?? '', given.get('among')));
  else if (rest[0] && !named.has('rest')) throw new Error(`The part "${name}" takes no "${rest[0][0]}".`);
  if (children.trim() && !named.has('children')) throw new Error(`The part "${name}" takes no children.`);
  values.set('rest', rest.map(([key, value]) => `${key}="${value}"`).join(' '));
  if (children) values.set('children', children);
  return part
    .replace(condition, (_, test: string, key: string, piece: string) =>
      values.has(key) === (test === 'has') ? piece : '',
    )
    .replace(placeholder, (_, attributeName?: string, whole?: string, within?: string) => {
      const value = values.get(whole ?? within ?? '');
      // An attribute that is nothing but a value which was not given is left out.
      return attributeName && value !== undefined ? ` ${attributeName}="${value}"` : (value ?? '');
    });
}

/** From `<template slot="…">` to its end tag, both at the start of a line. */
export const filling = /^<template slot="([\w-]+)">\n([\s\S]*?)^<\/template>\n?/gm;
const place = /<slot name="([\w-]+)"><\/slot>/g;

/**
 * One template of all features. What a feature writes into `<template slot="dialog-body">` stands where another has
 * left `<slot name="dialog-body"></slot>`, so that a shared frame takes in new forms without knowing them.
 */
export function joinTemplates(templates: readonly string[]): string {
  const fillings = new Map<string, string>();
  const rest = templates.map((template) =>
    template.replace(filling, (_, slot: string, content: string) => {
      fillings.set(slot, (fillings.get(slot) ?? '') + content);
      return '';
    }),
  );
  const joined = rest.join('\n').replace(place, (_, slot: string) => {
    const content = fillings.get(slot) ?? '';
    fillings.delete(slot);
    return content;
  });
  const [unplaced] = fillings.keys();
  if (unplaced) throw new Error(`No template has a <slot name="${unplaced}"></slot>.`);
  return joined;
}
