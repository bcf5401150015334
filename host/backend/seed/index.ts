import type { Seed } from '../services';

export const seed: Seed = { fill() {}, accounts: [] };
