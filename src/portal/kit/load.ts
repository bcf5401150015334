import { isChangedMeanwhile } from '../../common/edits';
import { failureWords, isUnsure } from '../../common/outcome';
import { fields } from '../../common/record';
import type { DataOperations } from '../../provider/contract';
import type { Portal, PortalMembers } from '../portal';

/** A request counter among the page's fields, such as `_schedReq`. */
export type Counter = {
  [Name in keyof PortalMembers]: PortalMembers[Name] extends number ? Name : never;
}[keyof PortalMembers];

/** Whether an answer may still be shown. */
export type Still = () => boolean;

/**
 * Begins a load: those under the same counter that run are late from now on, as is this one when a newer begins, when
 * another user signs in, or when one of the `watched` counters moves. What a visitor loads is for everyone.
 */
export function begin(page: Portal, counter: Counter, ...watched: Counter[]): Still {
  page[counter] += 1;
  const uid = page.signedUser()?.uid;
  const counters: Counter[] = uid ? [counter, '_actorReq', ...watched] : [counter, ...watched];
  const numbers = counters.map((name) => page[name]);
  return () =>
    counters.every((name, place) => page[name] === numbers[place]) &&
    (!uid || page.signedUser()?.uid === uid);
}

/** Reads are numbered as they begin. */
const reads = { begun: 0, newestAnswered: 0 };

/** Answers whether anything was read since now: the page then shows what became of a write whose answer was lost. */
export function untilRead(): () => boolean {
  const { begun } = reads;
  return () => reads.newestAnswered > begun;
}

/**
 * Asks the provider and hands on what it answers, or why it failed, unless by then nobody waits for it any more.
 *
 * ```ts
 * load(begin(this, '_schedReq'), (data) => data.listSessionsRange(from, to), {
 *   done: (schedRows) => this.setState({ schedRows }),
 *   failed: (error) => this.setState({ schedError: reasonOf(error, 'Chưa tải được lịch.') }),
 * });
 * ```
 */
export async function load<Answer>(
  still: Still,
  ask: (data: DataOperations) => Promise<Answer>,
  { done, failed }: { done: (answer: Answer) => void; failed?: (error: unknown) => void },
): Promise<void> {
  const data = globalThis.OEAuth?.data;
  if (!data) return;
  reads.begun += 1;
  const { begun } = reads;
  let answer: Answer;
  try {
    answer = await ask(data);
  } catch (error) {
    if (still()) failed?.(error);
    return;
  }
  reads.newestAnswered = Math.max(reads.newestAnswered, begun);
  if (still()) done(answer);
}

/** What the failed operation says itself, where that is for people; else the given sentence. */
export const reasonOf = (error: unknown, otherwise: string): string => failureWords(error) || otherwise;

/** Whether its own words stand alone: after a lost answer nobody knows more, and a colleague's change tells all itself. */
export const tellsAll = (error: unknown): boolean => isUnsure(error) || isChangedMeanwhile(error);

/** A sentence about a write that failed, such as "Chưa lưu được: Lớp đã đủ chỗ." Only a refusal is told like that. */
export function refusalOf(error: unknown, lead: string, otherwise: string): string {
  const reason = reasonOf(error, otherwise);
  return tellsAll(error) ? reason : `${lead}: ${reason}`;
}

/**
 * What follows the colon of a sentence that tells of a failed read. One that ran as a `save`, which holds its dialog, has
 * left nothing unconfirmed.
 */
export function causeOf(error: unknown): string {
  const { code, cause } = fields(error);
  return reasonOf(code === 'unconfirmed' ? cause : error, 'máy chủ chưa trả lời.');
}

/**
 * A load whose answer several features keep in the state, while it runs. `updated` asks after every render, and must
 * not start it again; once nobody waits for its answer any more, it holds up nothing.
 */
export interface Flight {
  readonly key: string;
  readonly still: Still;
}

export function isUnderWay(flight: Flight | null, key: string): boolean {
  return flight?.key === key && flight.still();
}
