import type { DataOperations, Provider } from '../contract';
import { Reading } from './actor';
import { policyError, READ_METHODS, refusalOf } from './policy';

/** What this provider's own operations stand on. */
export interface Ground {
  /** The cloud's operations as they were before the installation. */
  readonly cloud: DataOperations;
  /** The operations as they are now, this provider's among them. */
  readonly patched: DataOperations;
  cloudHas(name: keyof DataOperations): boolean;
  begin(method: string): Reading;
}

/** To be called before the provider's operations are replaced. */
export function groundOf(auth: Provider): Ground {
  const saved = { ...auth.data };
  return {
    cloud: nestedCalls(saved, auth),
    patched: nestedCalls(auth.data, auth),
    cloudHas: (name) => typeof saved[name] === 'function',
    begin: (method) => new Reading(auth, method),
  };
}

/** Each call has the guarded object as its receiver, and fails as a promise, also where the operation is missing. */
function nestedCalls(operations: DataOperations, auth: Provider): DataOperations {
  return new Proxy(operations, {
    get:
      (_, name: string) =>
      async (...given: unknown[]) => {
        const operation = Reflect.get(operations, name);
        if (typeof operation !== 'function')
          throw policyError(name, 'quilo/provider-contract', `Thiếu thao tác đọc: ${name}.`);
        return Reflect.apply(operation, auth.data, given);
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
