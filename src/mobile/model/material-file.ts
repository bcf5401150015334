import type { ListedMaterial } from '../../provider/contract';

/** The cloud tells a learner no path, only that the material is an upload. */
export function hasFile({ storagePath, opaque, sourceType }: ListedMaterial): boolean {
  return Boolean(storagePath) || (opaque === true && sourceType === 'upload');
}
