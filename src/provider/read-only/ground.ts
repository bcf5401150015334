import type { DataOperations, Provider } from '../contract';
import { Reading, signatureOf } from './actor';
import { policyError, READ_METHODS, refusalOf } from './policy';

/** What this provider's own operations stand on. */
export interface Ground {
  /** The cloud's operations as they were before the installation. */
  readonly cloud: DataOperations;
  /** The operations as they are now, this provider's among them. */
  readonly patched: DataOperations;
  cloudHas(name: keyof DataOperations): boolean;
  begin(method: string): Reading;
  readonly answers: Answers;
}

/** Nearly every operation asks for them, to learn what the actor may read. */
const repeated = ['myClasses', 'listSessionsRange', 'getCurriculum', 'userOf'];

/** The answers that are shared by the reads of one piece of work, such as the paint of a screen. */
export class Answers {
  private held: Map<string, unknown> | null = null;

  get areShared(): boolean {
    return this.held !== null;
  }

  readonly sharedDuring = async <Result>(work: () => Promise<Result>): Promise<Result> => {
    const held = new Map<string, unknown>();
    this.held = held;
    try {
      return await work();
    } finally {
      // Work that began later shares its own.
      if (this.held === held) this.held = null;
    }
  };

  /** `question` names the actor too: an answer is nobody else's. */
  to(question: readonly unknown[], ask: () => unknown): unknown {
    const { held } = this;
    if (!held) return ask();
    const key = JSON.stringify(question);
    if (!held.has(key)) held.set(key, ask());
    return held.get(key);
  }
}

/** To be called before the provider's operations are replaced. */
export function groundOf(auth: Provider): Ground {
  const saved = { ...auth.data };
  const answers = new Answers();
  return {
    answers,
    cloud: nestedCalls('cloud', saved, auth, answers),
    patched: nestedCalls('patched', auth.data, auth, answers),
    cloudHas: (name) => typeof saved[name] === 'function',
    begin: (method) => new Reading(auth, method),
  };
}

/** Each call has the guarded object as its receiver, and fails as a promise, also where the operation is missing. */
function nestedCalls(
  layer: string,
  operations: DataOperations,
  auth: Provider,
  answers: Answers,
): DataOperations {
  return new Proxy(operations, {
    get:
      (_, name: string) =>
      async (...given: unknown[]) => {
        const operation = Reflect.get(operations, name);
        if (typeof operation !== 'function')
          throw policyError(name, 'quilo/provider-contract', `Thiếu thao tác đọc: ${name}.`);
        const ask = () => Reflect.apply(operation, auth.data, given);
        return repeated.includes(name) ? answers.to([layer, name, given, signatureOf(auth)], ask) : ask();
      },
  });
}

/**
 * The data object that the page gets: every member by its name, but only the reads behind them. It is a frozen copy and
 * no proxy, whose property descriptions would hand out the writes themselves.
 */
export function guardedData(data: DataOperations): DataOperations {
  const guarded: DataOperations = Object.create(null);
  for (const name of Object.keys(data)) {
    const member = () => Reflect.get(data, name);
    const operation = READ_METHODS.includes(name)
      ? (...given: unknown[]) => Reflect.apply(member(), guarded, given)
      : refusalOf(name);
    const get = () => (typeof member() === 'function' ? operation : member());
    Object.defineProperty(guarded, name, { enumerable: true, get });
  }
  return Object.freeze(guarded);
}
