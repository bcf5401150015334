import { readFileSync, writeFileSync } from 'node:fs';
import { Blob as Bytes, Face, Font, Buffer as Run, shape } from 'harfbuzzjs';
import subsetFont from 'subset-font';
import { iconNames } from '../../src/mobile/ui/icons';
import { writeFonts } from './fonts';

const families = {
  'be-vietnam-pro': [400, 500, 600, 700],
  'space-grotesk': [500, 600, 700],
};

/** Writes the phone app's fonts and answers the style sheet that declares them. */
export async function writePhoneFonts(folder: string): Promise<string> {
  const faces = writeFonts(families, folder);
  writeFileSync(`${folder}/icons.woff2`, await iconFont());
  return `${faces}\n${iconFace}`;
}

/** Blocked, not swapped: until the font is there, an icon would show its name. */
const iconFace = `@font-face {
  font-family: 'Material Symbols Outlined';
  font-display: block;
  font-weight: 400;
  src: url(./icons.woff2) format('woff2');
}`;

let cut: { readonly names: string; readonly font: Buffer } | undefined;

/** The icon font with the app's icons alone: kilobytes instead of hundreds. */
async function iconFont(): Promise<Buffer> {
  const names = iconNames.join(' ');
  if (cut?.names !== names) cut = { names, font: await cutIconFont() };
  return cut.font;
}

async function cutIconFont(): Promise<Buffer> {
  const packed = readFileSync(
    'node_modules/@fontsource/material-symbols-outlined/files/material-symbols-outlined-latin-400-normal.woff2',
  );
  const whole = await subsetFont(packed, everyCharacter, { targetFormat: 'truetype' });
  const font = new Font(new Face(new Bytes(whole)));
  const characters = new Map([...font.face.collectUnicodes()].map((code) => [font.nominalGlyph(code), code]));
  const icons = iconNames.map((name) => {
    const run = new Run();
    run.addText(name);
    run.guessSegmentProperties();
    shape(font, run);
    const [icon, ...rest] = run.getGlyphInfos();
    const character = icon && rest.length === 0 ? characters.get(icon.codepoint) : undefined;
    if (!character) throw new Error(`src/mobile/ui/icons.ts: the icon font has no "${name}"`);
    return String.fromCodePoint(character);
  });
  // Icons are ligatures of their names. With the layout closure, every icon that these letters can spell would be kept.
  return subsetFont(whole, iconNames.join('') + icons.join(''), {
    noLayoutClosure: true,
    targetFormat: 'woff2',
  });
}

const everyCharacter = Array.from({ length: 0xd7ff + 0x1900 }, (_, index) =>
  String.fromCodePoint(index < 0xd7ff ? index + 1 : index - 0xd7ff + 0xe000),
).join('');
