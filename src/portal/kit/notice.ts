import type { Tone } from '../portal';

/** What the part `notice` shows. A screen keeps one, or null, in its state. */
export interface Notice {
  readonly text: string;
  readonly tone: Tone | 'ok';
  /** A screen reader breaks off for a failure; other news waits its turn. */
  readonly role: 'alert' | 'status';
}

export function notice(text: string, tone: Notice['tone'] = 'ok'): Notice {
  return { text, tone, role: tone === 'danger' ? 'alert' : 'status' };
}
