import { cpSync } from 'node:fs';
import { pdfFolder } from '../../src/runtime/pdf';

const home = 'node_modules/pdfjs-dist';

/**
 * Puts the PDF library where its adapter looks for it. The legacy build runs in a web view some years old; the ending
 * `.js` is one that every host serves as a script.
 */
export function writePdfLibrary(): void {
  const target = `dist${pdfFolder}`;
  cpSync(`${home}/legacy/build/pdf.min.mjs`, `${target}pdf.js`);
  cpSync(`${home}/legacy/build/pdf.worker.min.mjs`, `${target}pdf.worker.js`);
  cpSync(`${home}/standard_fonts`, `${target}fonts`, { recursive: true });
}
