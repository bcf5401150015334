/**
 * The shapes that every subject shares. Inputs and answers are type aliases, not interfaces, because only an alias can
 * be handed to a rule that reads any record.
 */
import type { ClassRecord, User } from '../../records';

/** A record with its key. Records come from a store, so a field may be missing. */
export type Row<T> = Partial<T> & {
  readonly id: string;
  readonly createdAtMs?: number | null;
  readonly updatedAtMs?: number | null;
};

/** The record that a write stored. Only the offline provider sends it back: the cloud answers nothing. */
export type OfflineEcho<T> = Row<T> | undefined;

/** A number, or the text of the field that it was typed into. The provider reads and checks it. */
export type FormNumber = number | string;

/** A filter as its select box holds it: one of these values, or the empty text for all. */
export type Choice<Value extends string> = Value | (string & {});

/** Where the next page begins. Only the provider that gave it can read it: hand it back as it came. */
export type Cursor = unknown;

/** The cloud gives at most 50 rows at once, the offline provider 100. */
export type Paging = Readonly<{ limit?: number; cursor?: Cursor }>;

/** The cursor of the cloud's last page still names its last row: only `hasMore` tells the end. */
export type Page<T> = Readonly<{ rows: readonly T[]; hasMore: boolean; cursor: Cursor }>;

/** A page of accounts or people. In the cloud a full last page is followed by an empty one. */
export type DirectoryPage<T> = Readonly<{
  rows: readonly T[];
  done: boolean;
  cursor: Cursor;
  size?: number;
  search?: boolean;
}>;

/** A page whose `next` is empty at the end of the list. */
export type NextPage<T> = Readonly<{ rows: readonly T[]; next: Cursor }>;

/** The offline provider's one page, which is each of the others at once. A screen never counts on it. */
export type RowPage<T> = Page<T> &
  DirectoryPage<T> &
  NextPage<T> &
  Readonly<{ after: Cursor; total: number }>;

/**
 * A write that may be sent again after a lost answer. The same `opId` with the same content writes nothing more; with
 * other content it is refused. 1 to 160 letters, digits, `_` or `-`; the cloud draws one where it is left out.
 */
export type Retryable = Readonly<{ opId?: string }>;

/** What every write of the server may say: `idempotent` marks the kept answer of an earlier try. */
export type Written = Readonly<{ ok?: boolean; idempotent?: boolean }>;

export type OnError = (error: unknown) => void;
export type Unsubscribe = () => void;

/**
 * Whose records a list holds. The cloud needs the class and takes the learner from who is signed in; only the offline
 * provider filters by `studentUid`, and without a class lists all that the user may see.
 */
export type ClassScope = Readonly<{ classId?: ClassRecord['code']; studentUid?: User['uid'] }>;

/** How enrolment names a learner: the uid, or `person:` and the id of a person without an account. */
export type LearnerKey = string;
