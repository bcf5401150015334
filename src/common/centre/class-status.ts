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
