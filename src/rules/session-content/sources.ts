/** The staff materials that a session's content points to. */
import { fields, type Loose, list } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, Material, ProgramId } from '../../records';
import { type LegacyContent, legacyFor } from './choice';

interface StaffLink {
  readonly src: 'class' | 'standard' | 'legacy';
  readonly materialId?: unknown;
  /** The library source; old records know some materials only by it. */
  readonly sourceId?: unknown;
  readonly title?: unknown;
  readonly kind?: unknown;
}

/** The links of all layers, each material once: the class's own go first. */
export function mergeLinks(
  classLinks: unknown,
  standardLinks: unknown,
  legacy: LegacyContent | null | undefined,
  classId: ClassRecord['code'] | null | undefined,
): StaffLink[] {
  const layers = [
    ['class', classLinks],
    ['standard', standardLinks],
    ['legacy', legacyFor(legacy, classId) ? legacy?.rows : null],
  ] as const;
  const merged = new Map<string, StaffLink>();
  for (const [src, links] of layers) {
    for (const link of list(links).map(fields)) {
      const key = text(link.materialId) || (link.sourceId ? `src:${link.sourceId}` : '');
      if (key && !merged.has(key)) merged.set(key, { ...link, src });
    }
  }
  return [...merged.values()];
}

type RejectReason = '' | 'missing' | 'class-bound' | 'other-program' | 'not-internal' | 'archived';

/** Why the material can't serve a whole programme's teachers, or empty text. */
export function stdRejectReason(
  material: Loose<Material> | null | undefined,
  programId: ProgramId | null | undefined,
): RejectReason {
  if (!material) return 'missing';
  if (material.classId) return 'class-bound';
  if (material.programId !== programId) return 'other-program';
  if (material.visibility !== 'teacher') return 'not-internal';
  return material.archived === true ? 'archived' : '';
}

export function stdPickable(
  material: Loose<Material> | null | undefined,
  programId: ProgramId | null | undefined,
): boolean {
  return Boolean(programId) && stdRejectReason(material, programId) === '';
}
