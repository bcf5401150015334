import { readFileSync } from 'node:fs';

interface IconSet {
  readonly icons: Readonly<Record<string, { readonly body: string }>>;
  readonly aliases: Readonly<Record<string, { readonly parent: string }>>;
}

let set: IconSet | undefined;

/**
 * The shapes of a Material Symbol such as `calendar_month`: the phone's icons, drawn in place because the portal loads no
 * font. A bound name, `{{ row.icon }}`, chooses `among` names parted by blanks.
 */
export function iconMarkup(name: string, among = ''): string {
  const bound = /^\{\{(.+)\}\}$/.exec(name)?.[1]?.trim();
  if (!bound) return shapesOf(name);
  return among
    .split(' ')
    .map((choice) => `<sc-if value="{{ ${bound} === '${choice}' }}">${shapesOf(choice)}</sc-if>`)
    .join('');
}

function shapesOf(name: string): string {
  const { icons, aliases }: IconSet =
    set ?? JSON.parse(readFileSync('node_modules/@iconify-json/material-symbols/icons.json', 'utf8'));
  set = { icons, aliases };
  const find = (key: string) => icons[aliases[key]?.parent ?? key];
  const key = name.replaceAll('_', '-');
  // A symbol without an area to fill has no outlined form of its own.
  const icon = find(`${key}-outline`) ?? find(key);
  if (!icon) throw new Error(`There is no icon "${name}".`);
  return icon.body;
}
