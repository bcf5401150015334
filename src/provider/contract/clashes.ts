/**
 * A learner in two classes at once. The server refuses such a write once, with a warning and its key; sent again with
 * that key in `ackClash`, the write passes as long as the clashes are still the same.
 */
import type { ClassRecord } from '../../records';
import type { Clash } from '../../rules/enrolment/clashes';
import type { LearnerKey } from './shapes';

export type Confirmable = Readonly<{ ackClash?: string }>;

/** How far the timetable was checked for one learner who joins a class. */
export type ClashCheck = Readonly<{
  /** Perhaps only the first ones of `total`. */
  conflicts: readonly Clash[];
  total: number;
  range: Readonly<{ from: string; to: string; allFuture?: boolean }>;
  /** How many sessions of the class were read. */
  scanned: number;
  /** When false, the check stopped at the date `checkedTo`; `through` goes back to `enrollPreview` to go on. */
  complete: boolean;
  checkedTo: string;
  through: string;
}>;

export type LearnerClashes = Readonly<{ name: string; personKey: LearnerKey; conflicts: readonly Clash[] }>;

/** Whom one planned session would put into two classes, and the rooms that somebody must check by hand. */
export type SessionClashes = Readonly<{ rows: readonly LearnerClashes[]; roomReview: readonly string[] }>;

export type EnrollWarning = ClashCheck &
  Readonly<{
    kind: 'enroll';
    name: string;
    personKey: LearnerKey;
    classId: ClassRecord['code'];
    /** The class that a transfer leaves. */
    fromClassId: ClassRecord['code'] | '';
  }>;

export type SessionWarning = SessionClashes & Readonly<{ kind: 'session' }>;

/** The `details` of the refusal. The key to confirm with is `ack`, else `key`. */
export type ClashWarning = Readonly<{ clash: true; ack?: string; key?: string }> &
  (EnrollWarning | SessionWarning);
