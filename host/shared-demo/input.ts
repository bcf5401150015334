/** What a request brings, looked at. */
import type { IncomingMessage } from 'node:http';
import type { Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { readJson } from '../backend/http';
import { malformed, Refusal } from '../backend/refusal';
import type { Turn } from './centre';

/** Answers a request from its body, or its query. A `Blob` goes out as bytes, all else as JSON. */
export type Endpoint = (turn: Turn, input: Unread) => unknown;

export const forbidden = (message: string) => new Refusal('permission-denied', message);

/** No record of the centre is nested nearly as deep. */
const deepest = 24;

/** A stored member named `toString` would break every phone that shows its record, for good. */
function isPlainData(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return true;
  return (
    depth < deepest &&
    Object.entries(value).every(
      ([name, member]) => !(name in Object.prototype) && isPlainData(member, depth + 1),
    )
  );
}

export async function bodyOf(request: IncomingMessage, limit: number): Promise<Unread> {
  const unfit = malformed('Nội dung cần lưu không hợp lệ hoặc quá lớn.');
  const body = await readJson(request, limit).catch((error) =>
    Promise.reject(error instanceof Refusal ? unfit : error),
  );
  if (!isPlainData(body)) throw unfit;
  return body;
}

export function boundedText(value: unknown, most: number, refusal: string): string {
  if (typeof (value ?? '') !== 'string' || text(value).length > most) throw malformed(refusal);
  return text(value);
}

export function filledText(value: unknown, most: number, refusal: string): string {
  const given = boundedText(value, most, refusal).trim();
  if (!given) throw malformed(refusal);
  return given;
}

export function wholeNumber(value: unknown, least: number, most: number, refusal: string): number {
  const number = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  if (typeof number !== 'number' || !Number.isInteger(number) || number < least || number > most) {
    throw malformed(refusal);
  }
  return number;
}

export const sessionNumber = (value: unknown): number =>
  wholeNumber(value, 1, 9999, 'Buổi học không hợp lệ.');

/** Each id once, in the given order. */
export function idList(value: unknown, most: number, refusal: string): string[] {
  if (!Array.isArray(value) || value.length > most) throw malformed(refusal);
  return [...new Set(value.map((id) => filledText(id, 300, refusal)))];
}

export function oneOf<Word extends string>(value: unknown, words: readonly Word[], refusal: string): Word {
  const word = words.find((known) => known === value);
  if (!word) throw malformed(refusal);
  return word;
}

/** The provider refuses with errors whose words are for the user. Anything of another kind is a fault of ours. */
export async function asProviderSays<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    const isWorded = error instanceof Error && error.name === 'Error' && !('errno' in error);
    throw isWorded && !(error instanceof Refusal) ? malformed(error.message) : error;
  }
}
