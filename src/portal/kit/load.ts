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
  let answer: Answer;
  try {
    answer = await ask(data);
  } catch (error) {
    if (still()) failed?.(error);
    return;
  }
  if (still()) done(answer);
}

/** What the failed operation says itself, without the name that the cloud's client puts first; else the given sentence. */
export function reasonOf(error: unknown, otherwise: string): string {
  const said = error instanceof Error ? error.message.replace(/^FirebaseError:\s*/, '') : '';
  // "internal" is all that the client says of a call whose answer never came.
  return said && said !== 'internal' ? said : otherwise;
}

/** What follows the colon of a sentence that tells of a failed read. */
export const causeOf = (error: unknown): string => reasonOf(error, 'máy chủ chưa trả lời.');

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
