import type { Loose } from '../../common/record';
import type { ClassRecord, User } from '../../records';

export type StaffUser = Loose<User>;
export type StaffClass = Loose<ClassRecord> & { readonly id?: unknown };

export interface SessionSummary {
  readonly id: unknown;
  readonly classId: string;
  readonly date: string;
  readonly startMin: number;
  readonly endMin: number;
  readonly staffUid: string;
  readonly room: string;
}

/** A session that keeps its teacher, and why. */
export interface Excluded {
  readonly session: SessionSummary;
  readonly reason: string;
}

/** `receiver`: with a session that the receiver teaches already. `inSet`: between two moving sessions. */
export interface Conflict {
  readonly kind: 'receiver' | 'inSet';
  readonly session: SessionSummary;
  readonly other: SessionSummary;
}

export interface UnmappedRecord {
  readonly path: string;
  readonly sessionNo: number;
  readonly v: number | null;
  /** It was confirmed once, and written since. */
  readonly stale: boolean;
}

/** A refusal: a sentence to show, and what the preview needs to explain it. */
export interface Refusal extends RefusalDetails {
  readonly ok: false;
  readonly reason: string;
}

export interface RefusalDetails {
  readonly classId?: string;
  readonly classIds?: readonly string[];
  readonly classCount?: number;
  readonly sessionCount?: number;
  readonly moving?: readonly SessionSummary[];
  readonly excluded?: readonly Excluded[];
  readonly conflicts?: readonly Conflict[];
  readonly writeCount?: number;
  readonly writeLimit?: number;
  /** The receiver teaches at the same time. */
  readonly conflict?: true;
  /** One operation can't write so many sessions. */
  readonly tooLarge?: true;
  /** The receiver's own term starts only after the span handed over. */
  readonly gap?: true;
  readonly startedToday?: true;
  /** Records of the class are not linked to a session. */
  readonly ambiguous?: true;
  readonly unmappedNos?: readonly number[];
  readonly unmappedCount?: number;
  readonly unmappedDocs?: readonly UnmappedRecord[];
  /** A record changed after the administrator looked at it. */
  readonly stale?: true;
}

export function refuse(reason: string, details: RefusalDetails = {}): Refusal {
  return { ok: false, reason, ...details };
}

/** A set of ids, kept as a map to true so that it travels as JSON. */
export type IdSet = Readonly<Record<string, unknown>>;

export function inSet(ids: IdSet | null | undefined, id: string): boolean {
  return !!ids && Object.hasOwn(ids, id) && Boolean(ids[id]);
}
