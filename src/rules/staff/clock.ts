import { minute } from '../../common/clock';
import { isNumber } from '../../common/number';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import { DAY_MS, vietnamMidnight, vietnamTime } from '../../common/vietnam-time';
import type { Session } from '../../records';

/** The Vietnam date and minute at which a decision is taken. */
export interface Now {
  readonly today: string;
  readonly nowMin: number;
}

/** Without an instant the day counts as not yet begun, so that none of its sessions has started. */
export function vnNow(nowMs?: unknown, fallbackDate?: unknown): Now {
  if (!isNumber(nowMs)) return { today: text(fallbackDate), nowMin: -1 };
  const now = vietnamTime(nowMs);
  return { today: now.date, nowMin: now.minute };
}

export function dayStartMs(date: unknown): number {
  return vietnamMidnight(date);
}

/** A day that exists, from 2000 to 2100. */
export function validYmd(value: unknown): boolean {
  const date = text(value);
  const year = Number(date.slice(0, 4));
  return year >= 2000 && year <= 2100 && vietnamTime(vietnamMidnight(date)).date === date;
}

/** A substitute records the session from 15 minutes before its start until the end of its day. */
export function subWindow(
  session: Loose<Session> | null | undefined,
  nowMs: number,
): { readonly ok: boolean; readonly fromMs: number; readonly untilMs: number } {
  const midnight = vietnamMidnight(session?.date);
  const fromMs = midnight + (minute(session?.startMin) - 15) * 60_000;
  const untilMs = midnight + DAY_MS;
  return { ok: fromMs <= nowMs && nowMs < untilMs, fromMs, untilMs };
}
