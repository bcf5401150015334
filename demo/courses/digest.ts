import { createHash } from 'node:crypto';

export const digest = (content: Buffer | string): string =>
  createHash('sha256').update(content).digest('hex');
