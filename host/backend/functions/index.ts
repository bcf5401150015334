import { Refusal } from '../refusal';
import type { Functions } from '../services';

function unknownFunction(name: string): never {
  throw new Refusal('not-found', `No function is named ${name}.`);
}

export const functions: Functions = { call: unknownFunction, file: unknownFunction, derive: () => [] };
