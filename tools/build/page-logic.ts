import { basename } from 'node:path';
import { type BuildOptions, build, transform } from 'esbuild';
import * as startSteps from '../../src/portal/early-start';
import { DCLogic } from '../../src/runtime/logic';
import { plainFeatures } from './plain-exports';

const home = 'src/portal';
const options = {
  write: false,
  bundle: true,
  minify: true,
  target: 'es2020',
  charset: 'utf8',
  logLevel: 'warning',
} as const satisfies BuildOptions;

interface Module {
  readonly name: string;
  readonly text: string;
}

interface Logic {
  /** The script that defines the class `Component`. */
  readonly main: string;
  readonly areas: Module;
  /** What both import, such as the kit: once, so that both see the same values in it. */
  readonly shared: readonly Module[];
}

/** The view model in pieces that the document runtime evaluates one by one. */
export async function pageLogic(): Promise<Logic> {
  const { outputFiles } = await build({
    ...options,
    entryPoints: [`${home}/component.ts`, `${home}/areas.ts`],
    outdir: 'dist',
    plugins: [plainFeatures],
    // Only modules can be split, and only scripts can be evaluated from text without waiting.
    format: 'esm',
    splitting: true,
  });
  const modules = await Promise.all(
    outputFiles.map(async ({ path, text }) => {
      const { code } = await transform(text, {
        format: 'cjs',
        minify: true,
        charset: 'utf8',
        target: 'es2020',
      });
      return { name: `./${basename(path)}`, text: `'use strict';${code}` };
    }),
  );
  const [component, areas] = ['./component.js', './areas.js'].map((entry) =>
    modules.find(({ name }) => name === entry),
  );
  if (!component || !areas) throw new Error('The page logic has lost an entry.');
  return {
    main: `var loadAreas=()=>require('${areas.name}'),Page={};(module=>{${component.text}})(Page);Page=Page.exports;var Component=Page.Component;`,
    areas,
    shared: modules.filter((module) => module !== component && module !== areas),
  };
}

/** A script of its own for each step of the early start. */
export function earlyStart(edition: string): Promise<Module[]> {
  return Promise.all(
    Object.keys(startSteps).map(async (name) => {
      const contents = `import { ${name} } from './early-start'; ${name}();`;
      const { outputFiles } = await build({
        ...options,
        stdin: { contents, resolveDir: home },
        format: 'iife',
        define: { EDITION: JSON.stringify(edition) },
      });
      return { name, text: outputFiles[0]?.text ?? '' };
    }),
  );
}

interface Listed {
  readonly name: string;
  readonly isArea: boolean;
}

/** Starts the whole page without a browser and answers its features in their order. Fails where two claim one name. */
export async function listFeatures(): Promise<Listed[]> {
  const contents = `
    import { areas } from './areas';
    import { Component, featuresWith } from './component';
    import { refuseDoubleClaims } from './join';
    loadAreas = () => ({ areas });
    const page = new Component();
    page.bringAreas();
    refuseDoubleClaims(featuresWith(areas), page);
    export const listed = Object.keys(featuresWith(areas)).map((name) => ({ name, isArea: name in areas }));`;
  const { outputFiles } = await build({
    ...options,
    minify: false,
    stdin: { contents, resolveDir: home },
    format: 'iife',
    globalName: 'Page',
  });
  return new Function('DCLogic', 'loadAreas', `${outputFiles[0]?.text};return Page.listed;`)(DCLogic);
}
