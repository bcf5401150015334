import { build } from 'esbuild';

/** The cloud's client, cut down to what the provider uses. */
export async function writeCloudLibrary(): Promise<void> {
  await build({
    entryPoints: ['src/provider/cloud/platform/library/index.ts'],
    outfile: 'dist/vendor/firebase.js',
    bundle: true,
    minify: true,
    format: 'esm',
    target: 'es2020',
    logLevel: 'warning',
  });
}
