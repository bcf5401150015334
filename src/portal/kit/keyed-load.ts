import type { DataOperations } from '../../provider/contract';
import type { Portal } from '../portal';
import { perActor } from './actor';
import { type Counter, load, type Still } from './load';
import { readNow, unread } from './outdated';

interface Source<Key, Answer> {
  readonly ask: (data: DataOperations, key: Key, page: Portal) => Promise<Answer>;
  /** The sentence that tells of a failure. */
  readonly failure: (error: unknown, page: Portal) => string;
  /** For what other features read from the state, and for loads that follow this one. */
  readonly done?: (page: Portal, answer: Answer, key: Key, still: Still) => void;
  readonly failed?: (page: Portal, error: string, key: Key) => void;
  /** When one of these moves, the same key is read again: `_req` does after an administrator's writes. */
  readonly watch?: readonly Counter[];
}

/**
 * What a screen shows of one subject at a time. `want` belongs into `updated`: it asks only when the key differs or the
 * answer is outdated, so a page at rest makes no call, also after a failure.
 *
 * ```ts
 * const roster = keyedLoad({
 *   ask: (data, classId: string) => data.classRoster(classId),
 *   failure: (error) => reasonOf(error, 'Chưa tải được sĩ số.'),
 * });
 * export const updated = (page: Portal) => roster(page).want(page.state.gvClass || null);
 * ```
 */
export function keyedLoad<Key, Answer>(
  source: Source<Key, Answer>,
): (page: Portal) => KeyedLoad<Key, Answer> {
  return perActor((page, isTheirs) => new KeyedLoad(page, isTheirs, source));
}

class KeyedLoad<Key, Answer> {
  /** Stays while the same key is read again, and never shows under another key. */
  answer: Answer | null = null;
  error = '';
  busy = false;

  private key: Key | null = null;
  private askedAt = '';
  private isOutdated = unread;
  private request = 0;

  constructor(
    private readonly page: Portal,
    private readonly isTheirs: Still,
    private readonly source: Source<Key, Answer>,
  ) {}

  /** There is nothing to show yet. */
  get loading(): boolean {
    return this.busy && this.answer === null;
  }

  /** A key is plain data; null wants nothing. */
  want(key: Key | null): void {
    const isAsked = JSON.stringify(key) === JSON.stringify(this.key) && this.askedAt === this.watched();
    if (!isAsked) this.renew(key);
    else if (!this.busy && this.isOutdated()) this.read('quietly');
  }

  /** For a button: reads this key now, whether or not it is held. */
  renew(key: Key | null): Promise<void> {
    if (JSON.stringify(key) !== JSON.stringify(this.key)) this.forget();
    this.key = key;
    return this.reload();
  }

  /** After a write, or a failure. A read that still runs may have missed the write, so this one takes its place. */
  readonly reload = (): Promise<void> => this.read();

  /** Nobody has asked for what is read quietly, so only its answer shows. */
  private async read(how?: 'quietly'): Promise<void> {
    const { page, key, source } = this;
    if (key === null) return;
    const request = ++this.request;
    const askedAt = this.watched();
    const still = () => this.isTheirs() && request === this.request && askedAt === this.watched();
    this.askedAt = askedAt;
    this.isOutdated = readNow(page);
    if (!how) this.show(this.answer, '', true);
    await load(still, (data) => source.ask(data, key, page), {
      done: (answer) => {
        this.show(answer, '', false);
        source.done?.(page, answer, key, still);
      },
      failed: (error) => {
        this.show(this.answer, source.failure(error, page), false);
        source.failed?.(page, this.error, key);
      },
    });
  }

  /** What was read may not be shown any more; the next `want` reads again. */
  forget(): void {
    this.request += 1;
    this.key = null;
    this.show(null, '', false);
  }

  private watched(): string {
    return this.source.watch?.map((counter) => this.page[counter]).join() ?? '';
  }

  private show(answer: Answer | null, error: string, busy: boolean): void {
    this.answer = answer;
    this.error = error;
    this.busy = busy;
    this.page.forceUpdate();
  }
}
