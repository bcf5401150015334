/*
 * Turns a class's planned and recorded session counts into a percentage and Vietnamese labels. The
 * percentage and both labels pass the plan through `finiteSessions`, so they agree on when it is
 * unknown.
 */
import { isNumber } from '../../common/number';
import { trimmed } from '../../common/text';

const UPDATING = 'Đang cập nhật';

/** The planned number of sessions, or null when a programme doesn't say. */
export function finiteSessions(sessions: unknown): number | null {
  return isNumber(sessions) && sessions > 0 ? sessions : null;
}

/**
 * Text is read as a number, so "3" gives 3; null, negative or unreadable values give 0, which
 * keeps NaN out of the labels.
 */
function doneCount(done: unknown): number {
  const count = Number(done);
  return Number.isFinite(count) && count > 0 ? count : 0;
}

/** May pass 100: extra sessions count as done. */
export function progressPct(done: unknown, sessions: unknown): number | null {
  const planned = finiteSessions(sessions);
  return planned === null ? null : Math.round((doneCount(done) * 100) / planned);
}

export function sessionMetaLabel(sessions: unknown, hours: unknown): string {
  const planned = finiteSessions(sessions);
  const first = planned === null ? UPDATING : `${planned} buổi`;
  return trimmed(hours) ? `${first} · ${trimmed(hours)}` : first;
}

export function progressCountLabel(done: unknown, sessions: unknown): string {
  const planned = finiteSessions(sessions);
  const count = doneCount(done);
  if (planned !== null) return `${count}/${planned} buổi`;
  // Without a plan there is no total to show: 4 gives "4 buổi đã ghi · đang cập nhật".
  return count > 0 ? `${count} buổi đã ghi · đang cập nhật` : UPDATING;
}
