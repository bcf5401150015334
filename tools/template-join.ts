const use = /<part name="([\w-]+)"([^>]*)\/>/g;

/**
 * Puts parts that several screens share in the place of `<part name="picker" of="staffPicker"/>`, with the given
 * attributes for their `$of`. All on one line, so that mistakes are still told with the template's own line numbers.
 */
export function withParts(template: string, partOf: (name: string) => string): string {
  return template.replace(use, (_, name: string, attributes: string) => {
    const values = new Map(
      Array.from(attributes.matchAll(/([\w-]+)="([^"]*)"/g), ([, key = '', value = '']) => [key, value]),
    );
    return partOf(name)
      .replace(/\s*\n\s*/g, '')
      .replace(/\$(\w+)/g, (_, key: string) => values.get(key) ?? '');
  });
}

/** From `<template slot="…">` to its end tag, both at the start of a line. */
const filling = /^<template slot="([\w-]+)">\n([\s\S]*?)^<\/template>\n?/gm;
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
