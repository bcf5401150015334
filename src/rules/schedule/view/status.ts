import type { Session } from '../../../records';

/** What sessions are written with. Records from older writes may also hold `moved`. */
export const STATUS: readonly Session['status'][] = ['scheduled', 'cancelled'];

export function statusLabel(status: unknown): string {
  if (status === 'cancelled') return 'Đã hủy';
  return status === 'moved' ? 'Đã dời' : 'Theo lịch';
}

export function statusColor(status: unknown): { bg: string; fg: string } {
  if (status === 'cancelled') return { bg: '#FDECEC', fg: '#B4302E' };
  return status === 'moved' ? { bg: '#FFF4D8', fg: '#8A5A10' } : { bg: '#EAFAF1', fg: '#127A74' };
}
