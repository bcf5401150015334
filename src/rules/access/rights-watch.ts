/** Which classes a person may still see while the rights are watched, and when to ask again. */
import { generation, isCurrent, nextGeneration } from '../../common/generation';
import { isNumber } from '../../common/number';
import { fields, isRecord, list } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord } from '../../records';

/** Names one watch of the classes that a person may see; a parent's changes with the child. */
export function watchKey(role: unknown, uid: unknown, childUid?: unknown): string {
  return role === 'ph' ? `ph:${text(uid)}:${text(childUid)}` : `${text(role)}:${text(uid)}`;
}

export function bump(gen: unknown): number {
  return nextGeneration(gen);
}

export interface RightsTicket {
  readonly key: string;
  readonly gen: number;
}

export function snapshotTicket(key: unknown, gen: unknown): RightsTicket {
  return { key: text(key), gen: generation(gen) };
}

export function isLive(ticket: RightsTicket | null | undefined, key: unknown, gen: unknown): boolean {
  return isCurrent(ticket?.key, ticket?.gen, key, gen);
}

/** The classes that a snapshot of enrolments, or of class records, leaves open. */
export function classIdsFromSnap(kind: unknown, rows: unknown): ClassRecord['code'][] {
  const ids = list(rows)
    .filter(isRecord)
    .map((row) => {
      if (kind !== 'enrollments') return text(row.code) || text(row.id);
      return row.status === 'active' ? text(row.classId) : '';
    });
  return [...new Set(ids)].filter(Boolean).sort();
}

export function idsKey(ids: unknown): string {
  return list(ids).map(text).sort().join('\n');
}

/** A parent's loads are kept under such keys beside class ids. */
export function parentCacheKey(id: unknown): boolean {
  return /^phw?:/.test(text(id));
}

/** Whether a row that a parent has loaded may stay. One without a class is the child's own. */
export function keepClassRow(row: unknown, allowedIds: unknown, knownEmpty: unknown): boolean {
  const classId = text(fields(row).classId);
  return classId ? list(allowedIds).map(text).includes(classId) : !knownEmpty;
}

/**
 * When to ask again for a teacher's classes: after a minute, or just after the next start or end of a term,
 * which the server's answer put `waitMs` away and which the request itself has brought `spentMs` nearer.
 */
export function nextPollMs(
  waitMs?: unknown,
  spentMs?: unknown,
  pollMs?: unknown,
  marginMs?: unknown,
  minMs?: unknown,
): number {
  const poll = Number(pollMs) || 60_000;
  if (!isNumber(waitMs)) return poll;
  const spent = Math.max(0, Number(spentMs) || 0);
  return Math.min(poll, Math.max(millis(minMs), waitMs - spent + millis(marginMs)));
}

/** 1.5 seconds when the value is missing or no number; a given 0 stays 0. */
function millis(value: unknown): number {
  const given = Number(value ?? 1500);
  return Number.isNaN(given) ? 1500 : given;
}
