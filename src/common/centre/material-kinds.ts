import type { Material, MaterialKind } from '../../records';
import { entryOf } from '../record';
import { text } from '../text';

/** Under which heading a lesson lists its materials. */
export type MaterialGroup = 'L1' | 'L2' | 'L3' | 'L4';

interface Kind {
  readonly label: string;
  /** The usual one: a learner's own progress report is `personal`. */
  readonly visibility: Extract<Material['visibility'], 'enrolled' | 'teacher'>;
  readonly group: MaterialGroup;
}

/** Every kind of course material, in the order of every picker. */
export const materialKinds: Readonly<Record<MaterialKind, Kind>> = {
  syllabus: { label: 'Đề cương', visibility: 'enrolled', group: 'L2' },
  lessonPlan: { label: 'Giáo án', visibility: 'teacher', group: 'L2' },
  slide: { label: 'Slide', visibility: 'enrolled', group: 'L1' },
  worksheet: { label: 'Phiếu bài tập', visibility: 'enrolled', group: 'L3' },
  test: { label: 'Bài kiểm tra', visibility: 'enrolled', group: 'L3' },
  answerKey: { label: 'Đáp án', visibility: 'teacher', group: 'L4' },
  progressReport: { label: 'Báo cáo tiến độ', visibility: 'enrolled', group: 'L4' },
};

export function isMaterialKind(kind: unknown): kind is MaterialKind {
  return Object.hasOwn(materialKinds, text(kind));
}

export const materialKindIds: readonly MaterialKind[] = Object.keys(materialKinds).filter(isMaterialKind);

/** Lesson plans and answer keys never reach learners or parents. */
export function isStaffKind(kind: unknown): boolean {
  return entryOf(materialKinds, kind)?.visibility === 'teacher';
}

/** What a whole class may get: a progress report is about one learner. */
export function isClassKind(kind: unknown): boolean {
  return !isStaffKind(kind) && kind !== 'progressReport';
}
