import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';

const packages = 'node_modules/@fontsource';

/**
 * The centre writes Vietnamese and English. Of two faces that hold a letter the browser loads the later, so the large
 * `latin-ext` stands first and is fetched only for a foreign name, not for every "đ" and "ư".
 */
const scripts = ['latin-ext', 'vietnamese', 'latin'];

/** Copies the fonts into the folder and answers the style sheet that declares them, for a sheet in that folder. */
export function writeFonts(families: Readonly<Record<string, readonly number[]>>, folder: string): string {
  mkdirSync(folder, { recursive: true });
  return Object.entries(families)
    .flatMap(([family, weights]) =>
      weights.map((weight) => declared(`${packages}/${family}`, weight, folder)),
    )
    .join('\n');
}

function declared(home: string, weight: number, folder: string): string {
  const faces = readFileSync(`${home}/${weight}.css`, 'utf8').split(/(?=\/\*)/);
  return scripts
    .flatMap((script) => faces.filter((face) => face.includes(`-${script}-${weight}-`)))
    .join('')
    .replace(
      /url\(\.\/files\/([\w-]+\.woff2)\) format\('woff2'\), url\([^)]*\) format\('woff'\)/g,
      (_, file: string) => {
        writeFileSync(`${folder}/${file}`, readFileSync(`${home}/files/${file}`));
        return `url(./${file}) format('woff2')`;
      },
    );
}
