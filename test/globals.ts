/// <reference types="vite/client" />
import { phoneScripts, portalScripts } from '../src/site';

const modules = import.meta.glob<Record<string, unknown>>(
  '../src/{rules,portal,provider,runtime,mobile}/**/*.ts',
);

/**
 * Sets the globals of the named scripts as a page does that loads them, for code that calls other scripts:
 * `await loadScripts('schedule-ops', 'assign-ops')`
 */
export async function loadScripts(...names: string[]): Promise<void> {
  for (const name of names) {
    const script = [...portalScripts, ...phoneScripts].find((row) => row.name === name);
    if (!script?.global) throw new Error(`No script ${name} with a global`);
    const parts: Record<string, unknown>[] = [];
    for (const source of [script.source].flat()) {
      const load = modules[`../src/${source}.ts`];
      if (load) parts.push(await load());
    }
    if (script.form === 'value') Reflect.set(globalThis, script.global, parts[0]?.default);
    else if (script.form === 'adds') Object.assign(Reflect.get(globalThis, script.global), ...parts);
    else Reflect.set(globalThis, script.global, Object.assign({}, ...parts));
  }
}
