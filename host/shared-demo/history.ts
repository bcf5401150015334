/** What the centre remembers of its writes: what the recent ones answered, and who changed a record last. */
import { entryOf, type Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import type { RecordName } from '../../src/provider/shared-demo/changes';
import { malformed, Refusal } from '../backend/refusal';

/** A write as its request describes it. The id is empty where an older phone sends none. */
export interface Write {
  readonly uid: string;
  readonly opId: string;
  /** The revision that it was made from; none for a request that is not about the phones' records. */
  readonly base?: number;
  /** The phone wants to know how it went, and no longer wants it done. */
  readonly recalled?: boolean;
}

interface Answer extends Omit<Write, 'base'> {
  readonly result?: unknown;
}

export interface History {
  /** Newest first. */
  readonly answers: readonly Answer[];
  /** By record: the revision that changed it last, and the page that did it. */
  readonly changes: Readonly<Record<string, readonly [revision: number, page: string]>>;
}

export const noHistory: History = { answers: [], changes: {} };

/** More than a phone can send before it has seen how its first one went. */
const answersPerAccount = 200;

export function writeOf(uid: string, input: Unread, base?: number): Write {
  const opId = text(input.opId);
  if (!/^[\w.-]{0,80}$/.test(opId)) throw malformed('Mã thao tác không hợp lệ.');
  return { uid, opId, base, recalled: input.recalled === true || undefined };
}

const pageOf = ({ opId }: Write): string => opId.replace(/\..*/, '');
const nameOf = ({ collection, key }: RecordName): string => `${collection}/${key}`;

/** What the same write answered when it came first. */
export function formerAnswer({ answers }: History, { uid, opId }: Write): Answer | undefined {
  return opId ? answers.find((answer) => answer.uid === uid && answer.opId === opId) : undefined;
}

/** Refuses what would write over something that its person has not seen. The newest records have decided all else. */
export function refuseConflict({ changes }: History, write: Write, records: readonly RecordName[]): void {
  const { base = Number.POSITIVE_INFINITY } = write;
  const conflicts = records.map(nameOf).filter((name) => {
    const [revision = 0, page = ''] = entryOf(changes, name) ?? [];
    return revision > base && (page === '' || page !== pageOf(write));
  });
  if (conflicts.length === 0) return;
  const message = 'Mục này vừa được thay đổi trên thiết bị khác; chưa ghi thao tác này.';
  throw new Refusal('aborted', message, { conflicts });
}

interface Outcome {
  readonly result?: unknown;
  readonly revision?: number;
  readonly changed?: readonly RecordName[];
}

export function remembered(
  { answers, changes }: History,
  write: Write | undefined,
  { result, revision = 0, changed = [] }: Outcome,
): History {
  // Nobody edits the log, which grows with every write.
  const stamped = changed.filter(({ collection }) => collection !== 'audit');
  const stamp = [revision, write ? pageOf(write) : ''] as const;
  const { uid = '', opId, recalled } = write ?? {};
  return {
    answers: opId ? withAnswer(answers, { uid, opId, recalled, result }) : answers,
    changes: { ...changes, ...Object.fromEntries(stamped.map((record) => [nameOf(record), stamp])) },
  };
}

function withAnswer(answers: History['answers'], answer: Answer): History['answers'] {
  const all = [answer, ...answers];
  const surplus = new Set(all.filter(({ uid }) => uid === answer.uid).slice(answersPerAccount));
  return all.filter((row) => !surplus.has(row));
}
