/** What the centre remembers of its writes: what the recent ones answered, and who changed a record last. */
import { entryOf, list, type Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import type { ChangedRecord } from '../../src/provider/shared-demo/changes';
import type { SharedState } from '../../src/provider/shared-demo/protocol';
import { malformed, Refusal } from '../backend/refusal';

/** A write as its request describes it. The ids are empty where an older phone sends none. */
export interface Write {
  readonly uid: string;
  readonly opId: string;
  readonly instead: readonly string[];
  /** The revision that it was made from; none for a request that is not about the phones' records. */
  readonly base?: number;
}

export type RecordName = Pick<ChangedRecord, 'collection' | 'key'>;

interface Answer extends Pick<Write, 'uid' | 'opId'> {
  readonly result?: unknown;
  /** The state that the write left, and what it changed there. */
  readonly revision: number;
  readonly changed: readonly ChangedRecord[];
  /** Another wording has taken its place: a copy that was still on its way must not be written over that. */
  readonly isOver?: boolean;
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
  const [opId = '', ...instead] = [input.opId, ...list(input.instead)].map(text);
  if (instead.length > 20 || ![opId, ...instead].every((id) => /^[\w.-]{0,80}$/.test(id))) {
    throw malformed('Mã thao tác không hợp lệ.');
  }
  return { uid, opId, instead, base };
}

const pageOf = ({ opId }: Write): string => opId.replace(/\..*/, '');
const nameOf = ({ collection, key }: RecordName): string => `${collection}/${key}`;
const isOf = (write: Write, ids: readonly string[]) => (answer: Answer) =>
  answer.uid === write.uid && ids.includes(answer.opId);

/** What the same write answered when it came first. */
export function formerAnswer({ answers }: History, write: Write): Answer | undefined {
  const former = write.opId ? answers.find(isOf(write, [write.opId])) : undefined;
  if (former?.isOver) throw new Refusal('aborted', 'Nội dung này đã được thay bằng bản mới hơn.');
  return former;
}

/** The earlier wording that this write corrects, where that was stored after all. */
export function correctedBy({ answers }: History, write: Write): Answer | undefined {
  return answers.find((answer) => isOf(write, write.instead)(answer) && !answer.isOver);
}

/**
 * The records as they were before that wording, so that a correction makes no second record. What others have built on
 * stays, and so does a hand-in: the correction is its next version.
 */
export function withoutCorrected(
  { changes }: History,
  { changed, revision }: Answer,
  state: SharedState,
): SharedState {
  const isUntouched = changed.every(
    (record) =>
      record.collection !== 'submissions' && (entryOf(changes, nameOf(record))?.[0] ?? revision) === revision,
  );
  if (changed.length === 0 || !isUntouched) return state;
  const collections: Record<string, Record<string, Unread>> = { ...state.collections };
  for (const { collection, key, before } of changed) {
    const records = { ...collections[collection] };
    if (before) records[key] = before;
    else delete records[key];
    collections[collection] = records;
  }
  return { ...state, collections };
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
  readonly changed?: readonly ChangedRecord[];
  /** What only a corrected wording had changed. */
  readonly undone?: readonly RecordName[];
}

export function remembered(
  { answers, changes }: History,
  write: Write | undefined,
  { result, revision = 0, changed = [], undone = [] }: Outcome,
): History {
  // Nobody edits the log, which grows with every write.
  const stamped = [...changed, ...undone].filter(({ collection }) => collection !== 'audit');
  const stamp = [revision, write ? pageOf(write) : ''] as const;
  return {
    answers: write?.opId ? withAnswer(answers, write, { result, revision, changed }) : answers,
    changes: { ...changes, ...Object.fromEntries(stamped.map((record) => [nameOf(record), stamp])) },
  };
}

function withAnswer(
  answers: History['answers'],
  write: Write,
  answer: Pick<Answer, 'result' | 'revision' | 'changed'>,
): History['answers'] {
  const { uid, opId, instead } = write;
  const corrected = instead.map((id) => ({ uid, opId: id, revision: 0, changed: [], isOver: true }));
  const others = answers.filter((row) => !isOf(write, instead)(row));
  const all = [{ uid, opId, ...answer }, ...corrected, ...others];
  const surplus = new Set(all.filter((row) => row.uid === uid).slice(answersPerAccount));
  return all.filter((row) => !surplus.has(row));
}
