import type { ListedMaterial } from '../../../provider/contract';
import { form } from '../../kit/form';

/** A stored material, or with no id what a new one begins with. */
export type MaterialDraft = Partial<ListedMaterial> & { readonly sourceNote?: string };

export const NOTE_FIELD = 'oe-mat-source-note';
export const FILE_FIELD = 'oe-mat-file';

/** Kind, source and the template box decide which other fields show, so the page's state holds those. */
export const materialFields = form({
  title: 'oe-mat-title',
  description: 'oe-mat-desc',
  programId: 'oe-mat-program',
  classId: 'oe-mat-class',
  sessionNo: 'oe-mat-session',
  sourceNote: NOTE_FIELD,
  url: 'oe-mat-url',
});
