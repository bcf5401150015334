import type { CatalogSession, CourseGuide } from '../../../../src/curriculum-tables';
import type { Reason } from '../../../../src/rules/coverage/reasons';
import type { Documents } from '../../store/documents';

/** A file or a link of the centre's old library, which a lesson names. */
export interface Source {
  readonly sourceId: string;
  readonly reason: Reason;
  readonly kind: string;
  readonly name: string;
  /** Negative when the file is not on disk. */
  readonly bytes: number;
  readonly href?: string;
}

export type Lesson = Required<
  Pick<CatalogSession, 'id' | 'no' | 'kind' | 'gv' | 'unit' | 'sb' | 'note' | 'hw'>
> & {
  readonly sources: readonly Source[];
};

export interface Curriculum {
  readonly courseGuide: CourseGuide;
  readonly lessons: readonly Lesson[];
}

/** One document for each programme. No client reads it: the catalogue functions hand it out by role. */
export const curriculumCollection = '_curricula';

export function curriculaOf(documents: Documents): ReadonlyMap<string, Curriculum>;
export function curriculaOf(documents: Documents): ReadonlyMap<string, object> {
  return new Map(documents.list(curriculumCollection));
}
