import { isRecord, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { Core } from './core';
import { type Change, copy } from './store';

/**
 * A write that may be sent again after a lost answer. Its answer is kept with the write itself, by administrator and
 * operation id, so that the retry gets that answer and changes nothing.
 */
export class Replay {
  private readonly collection: 'certDemoOps' | 'scheduleDemoOps';
  private readonly key: string;
  private readonly fingerprint: string;
  /** What the first run answered. */
  readonly answer: Unread | undefined;

  /** Throws `reused` when the id already stands for another write. */
  constructor(
    core: Core,
    collection: 'certDemoOps' | 'scheduleDemoOps',
    opId: string,
    fingerprint: string,
    reused: Error,
  ) {
    this.collection = collection;
    this.key = `${text(core.state.user?.uid)}_${opId}`;
    this.fingerprint = fingerprint;
    const stored = core.store.get(collection, this.key);
    if (stored && stored.fingerprint !== fingerprint) throw reused;
    this.answer = isRecord(stored?.result) ? copy(stored.result) : undefined;
  }

  change(result: Unread): Change {
    return {
      collection: this.collection,
      key: this.key,
      record: { fingerprint: this.fingerprint, result },
    };
  }
}

export const wellFormedOpId = /^[A-Za-z0-9_-]{1,160}$/;
