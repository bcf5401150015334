/*
 * Checks the two days of a report and turns them into a half-open range of milliseconds, or lists
 * the months they touch. Both functions read the start through `dayStartMs`, but `monthsOf`
 * applies no limit of days, only its own cap on months.
 */
import { text } from '../../../common/text';
import { DAY_MS } from '../../../common/vietnam-time';
import { dayStartMs } from './time';

const LONGEST_DAYS = 370;
const MOST_MONTHS = 24;

type Period =
  | { readonly ok: true; readonly fromMs: number; readonly toMsExcl: number }
  | { readonly ok: false; readonly reason: string };

/** Both days belong to the period. */
export function periodOk(from: unknown, to: unknown): Period {
  const fromMs = dayStartMs(from);
  const toMs = dayStartMs(to);
  if (fromMs === null || toMs === null) {
    return { ok: false, reason: 'Chọn ngày bắt đầu và kết thúc hợp lệ.' };
  }
  if (toMs < fromMs) return { ok: false, reason: 'Ngày kết thúc trước ngày bắt đầu.' };
  if (toMs - fromMs > LONGEST_DAYS * DAY_MS) {
    return { ok: false, reason: `Khoảng báo cáo tối đa ${LONGEST_DAYS} ngày.` };
  }
  return { ok: true, fromMs, toMsExcl: toMs + DAY_MS };
}

/** The months whose progress reports belong to the period, as `YYYY-MM`. */
export function monthsOf(from: unknown, to: unknown): readonly string[] {
  if (dayStartMs(from) === null) return [];
  const last = text(to).slice(0, 7);
  const [year = 0, month = 1] = text(from).split('-').map(Number);
  // `Date.UTC` carries months past December: from 2025-11, index 2 gives month 12 of 2025, which
  // is 2026-01.
  const months = Array.from({ length: MOST_MONTHS }, (_, index) =>
    new Date(Date.UTC(year, month - 1 + index)).toISOString().slice(0, 7),
  );
  // `YYYY-MM` names sort as text in order of time.
  const end = months.findIndex((name) => name >= last);
  return end < 0 ? months : months.slice(0, end + 1);
}
