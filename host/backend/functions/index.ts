import { Refusal } from '../refusal';
import type { Functions } from '../services';
import { derive } from './derive';

function unknownFunction(name: string): never {
  throw new Refusal('not-found', `No function is named ${name}.`);
}

export const functions: Functions = { call: unknownFunction, file: unknownFunction, derive };
