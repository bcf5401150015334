import { text } from '../../common/text';
import type { Material } from '../../records';
import type { Loaded } from '../frame/records';
import { keptRows, spansClasses } from '../frame/rights/class-rows';
import type { Dropped, Patch, Portal } from '../portal';

/** The materials on the page. One list at a time, for every role. */
interface State {
  /** The class whose materials are loaded, or a key that spans classes. */
  readonly fbMaterialsClass: string;
  readonly fbMaterials: Loaded<Material>;
  readonly matListErr: string;
}

export const state: State = { fbMaterialsClass: '', fbMaterials: null, matListErr: '' };

interface Fields {
  /** The classes that this user has lost; `OEMatCtx` keeps the list and opens no file of them. */
  _matLostClasses: Record<string, 1>;
}

export const fields: Fields = { _matLostClasses: {} };

export const methods = {
  /** Closes the opened materials of classes that are no longer allowed. */
  gopMoMatQuyen(this: Portal, allowed: readonly string[], removed: readonly string[]): object {
    const isKnownEmpty = allowed.length === 0;
    const scrubbed = globalThis.OEMatCtx?.scrubLostOpens(this, allowed, isKnownEmpty, removed);
    for (const href of scrubbed?.hrefs ?? []) globalThis.OEAuth?.revokeOpenBlob(href);
    return scrubbed?.patch ?? {};
  },
};

export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbMaterialsClass: key, fbMaterials } = page.state;
  if (!key || allowed.includes(key)) return undefined;
  if (!spansClasses(key)) return { lost: key, patch: { ...state, ...page.gopMoMatQuyen(allowed, [key]) } };
  const kept = fbMaterials && keptRows(fbMaterials, allowed);
  if (!kept || kept.length === fbMaterials.length) return undefined;
  const removed = fbMaterials.flatMap((row) => (kept.includes(row) ? [] : [text(row.classId)]));
  return { patch: { fbMaterials: kept, ...page.gopMoMatQuyen(allowed, removed) } };
}

export function loadsOutdated(page: Portal): undefined {
  globalThis.OEMatCtx?.invalidate(page);
}

export function mounted(page: Portal): () => void {
  return () => loadsOutdated(page);
}

export function actorChanged(page: Portal): Patch {
  loadsOutdated(page);
  return childChanged();
}

export const childChanged = (): Patch => ({ ...state, ...globalThis.OEMatCtx?.droppedOpenPatch() });
export const accountClosed = (): Patch => ({ fbMaterials: null });
