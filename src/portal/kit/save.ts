import { type Change, changedMeanwhile } from '../../common/edits';
import { newId } from '../../common/id';
import { isUnsure, unconfirmed } from '../../common/outcome';
import { fields, type Unread } from '../../common/record';
import type { DataOperations } from '../../provider/contract';
import type { Portal } from '../portal';
import { actorOf } from './actor';
import { type Still, tellsAll, untilRead } from './load';
import { type Attempted, type BusyMark, type Lost, type Run, savesOf } from './saving';

export interface Attempt {
  /**
   * The same for every try of what the person wants, until its outcome is known, its dialog has closed or the page was
   * read again: so a write whose answer was lost is not made twice, and not taken for a later one.
   */
  readonly opId: string;
  /** For a save of several steps: whether the next may still be taken. */
  readonly still: Still;
}

interface Write<Content, Answer> {
  readonly busy: BusyMark;
  /** What the operation ids begin with. */
  readonly prefix?: string;
  /** The dialog may be closed meanwhile, and the writing goes on. */
  readonly inBackground?: boolean;
  readonly ask: (data: DataOperations, content: Content, attempt: Attempt) => Promise<Answer>;
  /**
   * What the records that the write depends on say by now otherwise than the screen, such as `Editing` tells. Nothing is
   * written then: the person reads it, and the next press counts. After a lost answer it is asked once more when the
   * write `isWritten`: the server may have remembered the first try, and somebody else may have undone it since.
   */
  readonly changes?: (
    data: DataOperations,
    content: Content,
    isWritten: boolean,
  ) => Promise<readonly Change[]>;
  /**
   * For a write that makes a record. After a lost answer the first try turns out to be `stored`: the content that changes
   * that record and makes no second one. Without this, the first try is left as it is: what nobody wants any more is not
   * sent again.
   */
  readonly corrects?: (content: Content, stored: Unread) => Content;
  /** The record is called after the operation, and the database would write it a second time over what stands there. */
  readonly isPlain?: boolean;
}

/** Not a plain `void`, which would take a patch of the state as well and drop it. */
type Told = void | Promise<void>;

export interface Save<Content, Answer> extends Write<Content, Answer> {
  /** All that the write says, as plain data. */
  readonly content: Content;
  readonly done: (answer: Answer) => Told;
  readonly failed: (error: unknown) => Told;
  /** Reads again what the page shows of it: once it is stored, when nobody knows whether it is, and when a colleague has changed it. */
  readonly reread?: () => void;
}

/**
 * Writes once. A second call under the same mark does nothing while the first runs, and an answer that comes after a
 * change of user is dropped. Answers whether `done` was told.
 *
 * ```ts
 * save(this, {
 *   busy: 'catBusy',
 *   content: roomForm.read(),
 *   ask: (data, room, { opId }) => data.catalogSave({ kind: 'room', ...room }, opId),
 *   done: () => this.closeModal('done'),
 *   failed: (error) => this.setState({ catErr: reasonOf(error, 'Chưa lưu được.') }),
 * });
 * ```
 */
export async function save<Content, Answer>(page: Portal, write: Save<Content, Answer>): Promise<boolean> {
  const lock = take(page, write.busy, !write.inBackground);
  if (!lock) return false;
  const outcome = await send(page, write, write.busy, write.content, lock.still);
  if (!lock.release()) return false;
  await (outcome.ok ? write.done(outcome.answer) : write.failed(outcome.error));
  if (outcome.ok || tellsAll(outcome.error)) write.reread?.();
  return outcome.ok;
}

interface Loop<Row, Answer> extends Write<Row, Answer> {
  /** All that each write says, as plain data. */
  readonly rows: readonly Row[];
  /** Tells a row from the others in every run, so that its retry finds its operation id. */
  readonly keyOf: (row: Row) => string;
  readonly started?: (row: Row) => Told;
  readonly done?: (row: Row, answer: Answer) => Told;
  readonly failed?: (row: Row, error: unknown) => Told;
}

interface Tally<Row> {
  readonly saved: Row[];
  readonly failed: Row[];
  /** Not tried, because the run was stopped. */
  readonly skipped: Row[];
}

/**
 * Writes row after row; one that fails does not stop the rest. Answers null, and has nothing more to tell or write, when
 * another run holds the mark, the user has changed or the run was dropped.
 */
export async function saveEach<Row, Answer>(
  page: Portal,
  loop: Loop<Row, Answer>,
): Promise<Tally<Row> | null> {
  const lock = take(page, loop.busy, !loop.inBackground);
  if (!lock) return null;
  const tally: Tally<Row> = { saved: [], failed: [], skipped: [] };
  try {
    for (const row of loop.rows) {
      if (lock.run.stopAsked) {
        tally.skipped.push(row);
        continue;
      }
      await loop.started?.(row);
      if (!lock.still()) return null;
      const outcome = await send(page, loop, `${loop.busy}:${loop.keyOf(row)}`, row, lock.still);
      if (!lock.still()) return null;
      (outcome.ok ? tally.saved : tally.failed).push(row);
      await (outcome.ok ? loop.done?.(row, outcome.answer) : loop.failed?.(row, outcome.error));
      if (!lock.still()) return null;
    }
    return tally;
  } finally {
    lock.release();
  }
}

/** Whether a save runs under this mark, by whichever screen. */
export function isRunning(page: Portal, busy: BusyMark): boolean {
  return savesOf(page).running.has(busy);
}

/** Ends a loop after the row that is being written. */
export function stopRun(page: Portal, busy: BusyMark): void {
  const run = savesOf(page).running.get(busy);
  if (run) run.stopAsked = true;
}

/** Its dialog begins anew: what runs under the mark writes no further row and tells nobody. */
export function dropRun(page: Portal, busy: BusyMark): void {
  if (savesOf(page).running.delete(busy)) page.setState({ [busy]: false });
}

/** The next save is another operation even with the same content, as in a dialog that is opened again. */
export function forgetAttempt(page: Portal, busy: BusyMark): void {
  savesOf(page).attempts.delete(busy);
}

/** A quick write is over before the second half of a double click comes, so the lock alone would let that through. */
export const isSecondClick = (): boolean => Number(fields(globalThis.event).detail) > 1;

function take(page: Portal, busy: BusyMark, holds: boolean) {
  const { running } = savesOf(page);
  if (running.has(busy) || isSecondClick()) return null;
  const run: Run = { holds, stopAsked: false };
  running.set(busy, run);
  page.setState({ [busy]: true });
  const actor = actorOf(page);
  const isMine = () => savesOf(page).running.get(busy) === run;
  const still = () => isMine() && actorOf(page) === actor;
  /** Answers whether anybody still waited for the run. */
  const release = () => {
    const isAwaited = still();
    if (isMine()) dropRun(page, busy);
    return isAwaited;
  };
  return { run, still, release };
}

/** A button of the page may undo what it has done, such as publishing, as soon as the record is read again. */
const LOOK_AGAIN =
  'Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng, xem lại trên trang rồi mới bấm tiếp.';

type Outcome<Answer> = { ok: true; answer: Answer } | { ok: false; error: unknown };

async function send<Content, Answer>(
  page: Portal,
  { ask, changes, corrects, isPlain, prefix = 'op' }: Write<Content, Answer>,
  subject: string,
  typed: Content,
  still: Still,
): Promise<Outcome<Answer>> {
  const { attempts } = savesOf(page);
  const said = JSON.stringify(typed ?? null);
  const before = attempts.get(subject);
  const last = before?.lost?.isSettled() ? undefined : before;
  const isRetry = last?.said === said;
  const attempt: Attempted = { said, opId: isRetry ? last.opId : newId(prefix, 4), made: last?.made };
  try {
    const data = globalThis.OEAuth?.data;
    if (!data) throw new Error('Chưa nối được cổng.');
    const isRepeated = isRetry && last.lost && !isPlain;
    if (last?.lost && corrects && !isRepeated) {
      const stored = isPlain ? (last.made ?? { id: last.opId }) : await outcomeOf(last.lost, still);
      attempt.made = (last.lost.inDialog && stored) || last.made;
      attempts.set(subject, attempt);
    }
    const overMade = () => (attempt.made && corrects ? corrects(typed, attempt.made) : typed);
    const look = async (isWritten = false) => {
      const told = (await changes?.(data, overMade(), isWritten)) ?? [];
      if (told.length === 0) return;
      // The next press is another write, whatever it says.
      attempts.set(subject, { ...attempt, said: '', lost: undefined });
      throw changedMeanwhile(told);
    };
    if (changes) await look();
    attempts.set(subject, attempt);
    const content = overMade();
    const repeat = (mayGoOn: Still) => ask(data, content, { opId: attempt.opId, still: mayGoOn });
    try {
      const answer = await repeat(still);
      if (isRepeated) {
        if (corrects) attempt.made ??= fields(answer);
        await look(true);
      }
      if (attempts.get(subject) === attempt) attempts.delete(subject);
      return { ok: true, answer };
    } catch (error) {
      if (!isUnsure(error)) throw error;
      const inDialog = page.state.modal !== '';
      const isSettled = inDialog ? () => false : untilRead();
      attempt.lost = { repeat, inDialog, isSettled };
      throw inDialog ? unconfirmed(error) : unconfirmed(error, LOOK_AGAIN);
    }
  } catch (error) {
    return { ok: false, error };
  }
}

/** What an earlier write has stored, learned by making it again, word for word. Undefined when the server refuses it. */
async function outcomeOf({ repeat }: Lost, still: Still): Promise<Unread | undefined> {
  try {
    return fields(await repeat(still));
  } catch (error) {
    if (isUnsure(error)) throw unconfirmed(error);
    return undefined;
  }
}
