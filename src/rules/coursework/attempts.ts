import { numeric } from '../../common/number';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import type { Submission } from '../../records';
import { checkAttemptId, newAttemptId } from './submissions';

/**
 * A learner presses send twice, or loses the connection after the work was stored. Each press until the confirmed
 * one is the same attempt, and one attempt makes one version.
 */

/** The tab's session storage, or a table that behaves like it. */
export interface AttemptStore {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
}

type Stored = Loose<Submission> | null | undefined;

type SubmitPlan =
  | { readonly action: 'reject'; readonly version: 0; readonly reused: false; readonly reason: string }
  | {
      readonly action: 'reuse';
      readonly version: number;
      readonly reused: true;
      readonly storagePath: string;
    }
  | { readonly action: 'create' | 'increment'; readonly version: number; readonly reused: false };

interface RaceOutcome {
  readonly attemptId: string;
  readonly staleAction: SubmitPlan['action'];
  readonly staleVersion: number;
  readonly action: SubmitPlan['action'];
  readonly version: number;
}

export function attemptStorageKey(assignmentId: unknown, studentUid: unknown): string {
  return `oe-sub-attempt:${text(assignmentId)}:${text(studentUid)}`;
}

/** The attempt under way, or a new one. A store that fails only makes every press an attempt of its own. */
export function peekOrCreateAttempt(
  store: AttemptStore | null | undefined,
  assignmentId: unknown,
  studentUid: unknown,
): string {
  const key = attemptStorageKey(assignmentId, studentUid);
  const remembered = text(quietly(() => store?.getItem(key)));
  if (checkAttemptId(remembered) === null) return remembered;
  const fresh = newAttemptId();
  quietly(() => store?.setItem(key, fresh));
  return fresh;
}

export function clearAttempt(
  store: AttemptStore | null | undefined,
  assignmentId: unknown,
  studentUid: unknown,
): void {
  quietly(() => store?.removeItem(attemptStorageKey(assignmentId, studentUid)));
}

/** Browsers throw from session storage when it is full or switched off. */
function quietly<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}

export function nextVersion(current: Stored): number {
  const version = numeric(current?.version);
  return version >= 1 ? version + 1 : 1;
}

/**
 * What a hand-in becomes. Right only for a record that was read in the transaction that writes it. Only the latest
 * attempt is recognised when it is repeated.
 */
export function planSubmit(current: Stored, attemptId: unknown): SubmitPlan {
  const reason = checkAttemptId(attemptId);
  if (reason) return { action: 'reject', version: 0, reused: false, reason };
  if (current && text(current.attemptId) === text(attemptId)) {
    const version = numeric(current.version);
    return { action: 'reuse', version, reused: true, storagePath: text(current.storagePath) };
  }
  return { action: current ? 'increment' : 'create', version: nextVersion(current), reused: false };
}

export function planStorageWrite(current: Stored, attemptId: unknown): { upload: boolean; plan: SubmitPlan } {
  const plan = planSubmit(current, attemptId);
  return { upload: plan.action === 'create' || plan.action === 'increment', plan };
}

/** What one attempt makes of the stored hand-in. For a new version it gives only `version` and `attemptId`. */
export function applySubmitTransaction(
  current: Stored,
  attemptId: unknown,
): { doc: Stored; plan: SubmitPlan } {
  const { upload: writes, plan } = planStorageWrite(current, attemptId);
  return { doc: writes ? { version: plan.version, attemptId: text(attemptId) } : current, plan };
}

/** Plays racing attempts in turn: for each, what it does in a transaction and what it would do from a stale read. */
export function simulateSubmitRace(
  initial: Stored,
  attemptIds: readonly string[],
): { doc: Stored; outcomes: RaceOutcome[] } {
  let doc = initial;
  const outcomes = attemptIds.map((attemptId) => {
    const stale = planSubmit(initial, attemptId);
    const live = applySubmitTransaction(doc, attemptId);
    doc = live.doc;
    const { action, version } = live.plan;
    return { attemptId, staleAction: stale.action, staleVersion: stale.version, action, version };
  });
  return { doc, outcomes };
}
