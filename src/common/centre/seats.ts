import { isRecord } from '../record';

/** One text each for the enrolment form and the server, so that both refuse in the same words. */
export const CAP_MISS =
  'Lớp chưa cấu hình sức chứa. Quản trị cần đặt sĩ số nguyên dương trước khi ghi danh hoặc chuyển lớp.';
const CAP_BAD = 'Sức chứa không hợp lệ. Phải là số nguyên dương — không dùng số mặc định.';

type Capacity =
  { readonly ok: true; readonly value: number } | { readonly ok: false; readonly reason: string };

/** A stored or typed capacity. Takes "07" as 7, unlike the class form, which wants the number as one writes it. */
export function parseCapacity(raw: unknown): Capacity {
  if (raw === undefined || raw === null || raw === '') return { ok: false, reason: CAP_MISS };
  const digits = typeof raw === 'string' && /^[0-9]+$/.test(raw.trim());
  const value = digits ? Number(raw) : raw;
  if (typeof value === 'number' && Number.isInteger(value) && value >= 1) return { ok: true, value };
  return { ok: false, reason: CAP_BAD };
}

/** Why a class takes no learners now, or null. `closed` is what older records say for a paused class. */
export function enrollmentBlockReason(classRecord: unknown): string | null {
  if (!isRecord(classRecord)) return 'Lớp không tồn tại.';
  switch (classRecord.status) {
    case 'closed':
    case 'paused':
      return 'Lớp đã tạm dừng, không ghi danh.';
    case 'draft':
      return 'Lớp đang ở trạng thái dự thảo, chưa ghi danh.';
    case 'completed':
      return 'Lớp đã kết thúc, không ghi danh.';
    default:
      return null;
  }
}

/** Whether the account may learn: `active` is missing on accounts from before it existed. */
export function isLearnerAccount(account: unknown): boolean {
  return isRecord(account) && account.role === 'hv' && account.active !== false;
}

export const LEARNER_INVALID = 'Học viên không hợp lệ hoặc đã khóa.';
