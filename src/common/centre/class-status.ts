import type { ClassStatus } from '../../records';

/** `open` and `closed` stand on classes from before the five states. */
const labels = new Map<unknown, string>([
  ['draft', 'Dự thảo'],
  ['recruiting', 'Đang tuyển'],
  ['studying', 'Đang học'],
  ['paused', 'Tạm dừng'],
  ['completed', 'Kết thúc'],
  ['open', 'Đang mở (trạng thái cũ)'],
  ['closed', 'Tạm dừng (trạng thái cũ)'],
]);

export const classStatuses: readonly ClassStatus[] = [...labels.keys()].filter(isClassStatus);

export function isClassStatus(status: unknown): status is ClassStatus {
  return labels.has(status);
}

export function classStatusLabel(status: unknown): string {
  return labels.get(status) ?? 'Chưa xác định';
}

/** No lesson is to come in such a class. `closed` is what older records say for one that rests. */
export const isOver = ({ status }: { readonly status?: unknown }): boolean =>
  status === 'completed' || status === 'closed';

/** A learner's pages speak of the first class: never of one that they have finished while another is running. */
export function runningFirst<Class extends { readonly status?: unknown }>(
  classes: readonly Class[],
): Class[] {
  return [...classes].sort((a, b) => Number(isOver(a)) - Number(isOver(b)));
}
