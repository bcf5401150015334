import { list } from '../../src/common/record';

/** Each way of saying no: its status over HTTP and its number on a stream. */
const codes = {
  'invalid-argument': [400, 3],
  'not-found': [404, 5],
  'already-exists': [409, 6],
  'permission-denied': [403, 7],
  'resource-exhausted': [429, 8],
  'failed-precondition': [400, 9],
  aborted: [409, 10],
  'out-of-range': [400, 11],
  unimplemented: [501, 12],
  internal: [500, 13],
  unavailable: [503, 14],
  unauthenticated: [401, 16],
} as const;

export type RefusalCode = keyof typeof codes;

/** Thrown anywhere in the backend, it reaches the client with its code, message and details. Anything else is `internal`. */
export class Refusal extends Error {
  constructor(
    readonly code: RefusalCode,
    message: string,
    readonly details?: unknown,
  ) {
    super(message);
  }

  get httpStatus(): number {
    return codes[this.code][0];
  }

  get streamCode(): number {
    return codes[this.code][1];
  }

  /** As the client reads it from an answer's body. */
  get body() {
    const status = this.code.toUpperCase().replaceAll('-', '_');
    return { error: { code: this.httpStatus, status, message: this.message, details: this.details } };
  }
}

/** A fault of our own is logged, and the client learns nothing of it. */
export function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  console.error('The backend failed:', error);
  return new Refusal('internal', 'INTERNAL');
}

export const denied = () => new Refusal('permission-denied', 'Missing or insufficient permissions.');
export const malformed = (what: string) => new Refusal('invalid-argument', what);

/** A short request can name a long answer many thousand times, which would take all the memory. */
export function atMost(most: number, wire: unknown, what: string): readonly unknown[] {
  if (list(wire).length > most) throw malformed(`More than ${most} ${what}.`);
  return list(wire);
}
