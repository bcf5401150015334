import { readFileSync, writeFileSync } from 'node:fs';
import { transform } from 'esbuild';
import { writeFonts } from './fonts';

const home = 'src/portal/course-materials';
const target = 'dist/lms';

/** The sheets in the order in which they are printed. */
const sheets = ['cover', 'syllabus', 'report', 'homework', 'certificate'];

/** Baloo 2 is the rounded hand of the kids' line; everything else is set in the centre's own font. */
const families = { 'be-vietnam-pro': [400, 500, 600, 700], 'baloo-2': [500, 600, 700] };

/** Writes the printable sample of the centre's course materials, with the fonts that it is set in. */
export async function writeCourseMaterials(): Promise<void> {
  const partsOf = (ending: string) => sheets.map((name) => readFileSync(`${home}/${name}${ending}`, 'utf8'));
  const styles = [
    writeFonts(families, `${target}/fonts`).replaceAll('url(./', 'url(./fonts/'),
    readFileSync('src/portal/styles/tokens.css', 'utf8'),
    readFileSync(`${home}/course-materials.css`, 'utf8'),
    ...partsOf('.css'),
  ];
  const { code } = await transform(styles.join('\n'), { loader: 'css', minify: true, charset: 'utf8' });
  writeFileSync(`${target}/course-materials.css`, code);
  const page = readFileSync(`${home}/index.html`, 'utf8').replace('<!-- sheets -->', () =>
    partsOf('.html').join(''),
  );
  writeFileSync(`${target}/course-materials.html`, page);
}
