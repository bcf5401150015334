import { text } from '../text';

/** How many sessions a programme's name promises ("A1 - 48 buổi"), or null when it says nothing of it. */
export function namedSessionCount(programName: unknown): number | null {
  const [, count] = /(\d+)\s*buổi/i.exec(text(programName).normalize('NFC')) ?? [];
  return count ? Number(count) : null;
}
