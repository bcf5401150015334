import type { Unread } from '../../../../src/common/record';
import { compareText, text } from '../../../../src/common/text';
import type { CallAnswer, WriteName } from '../../../../src/provider/contract';
import type { Role } from '../../../../src/records';
import type { CallableName } from '../../../../src/rules/access/trusted-calls';
import { Refusal } from '../../refusal';
import type { Work } from './work';

export type Fingerprint = (name: string, input: Unread) => string;

export interface Callable<Answer> {
  readonly roles: readonly Role[];
  /** Equal for a write and its retry. A callable without one is a read: whatever it changes is thrown away. */
  readonly fingerprint?: Fingerprint;
  answer(input: Unread, work: Work): Answer | Promise<Answer>;
}

/** The callables of one subject, each with the answer that the contract promises. */
export type Callables<Names extends CallableName> = {
  readonly [Name in Names]: Callable<CallAnswer<Name>> &
    (Name extends WriteName ? { fingerprint: Fingerprint } : { fingerprint?: never });
};

export const admins: readonly Role[] = ['admin'];
export const staff: readonly Role[] = ['admin', 'gv'];
export { knownRoles as everybody } from '../../../../src/provider/roles';

export const refused = (message: string, details?: unknown) =>
  new Refusal('failed-precondition', message, details);
export const missing = (message: string) => new Refusal('not-found', message);

/** What a rule has allowed. What it refuses, the call refuses in the same words. */
export function allowed<Decision extends { readonly ok: boolean; readonly reason?: string }>(
  decision: Decision,
): Exclude<Decision, { ok: false }>;
export function allowed(decision: { readonly ok: boolean; readonly reason?: string }): object {
  if (!decision.ok) throw refused(text(decision.reason));
  return decision;
}

/** The rows behind the key `after`. Unlike a position, a key loses no row when earlier ones come or go. */
export function pageAfter<Row>(
  rows: readonly Row[],
  keyOf: (row: Row) => string,
  after: unknown,
  size: number,
): { rows: Row[]; next: string | null } {
  const behind = rows
    .filter((row) => keyOf(row) > text(after))
    .sort((a, b) => compareText(keyOf(a), keyOf(b)));
  const last = behind.length > size ? behind[size - 1] : undefined;
  return { rows: behind.slice(0, size), next: last ? keyOf(last) : null };
}

export const byId = (row: { readonly id: string }) => row.id;

/** Sorts sessions as they follow each other. */
export const byTime = (session: {
  readonly id: string;
  readonly date?: string;
  readonly startMin?: number;
}) => `${session.date} ${text(session.startMin).padStart(4, '0')} ${session.id}`;
