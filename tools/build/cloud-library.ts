import { build } from 'esbuild';

/** The cloud's client, cut down to what the provider uses: one module for each service, and what they share. */
export async function writeCloudLibrary(): Promise<void> {
  await build({
    entryPoints: ['src/provider/cloud/platform/library/*.ts'],
    outdir: 'dist/vendor/firebase',
    chunkNames: 'shared-[hash]',
    bundle: true,
    splitting: true,
    minify: true,
    format: 'esm',
    target: 'es2020',
    logLevel: 'warning',
  });
}
