import type { MaterialKind } from '../../records';

/** The seven kinds of course material, in the order of every picker. */
export const materialKindLabels: Readonly<Record<MaterialKind, string>> = {
  syllabus: 'Đề cương',
  lessonPlan: 'Giáo án',
  slide: 'Slide',
  worksheet: 'Phiếu bài tập',
  test: 'Bài kiểm tra',
  answerKey: 'Đáp án',
  progressReport: 'Báo cáo tiến độ',
};

/** Lesson plans and answer keys never reach learners or parents. */
export function isStaffKind(kind: unknown): boolean {
  return kind === 'lessonPlan' || kind === 'answerKey';
}
