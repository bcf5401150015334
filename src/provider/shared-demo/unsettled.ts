import { randomUuid } from '../../common/uuid';
import { whenDraftEnds } from './open-form';
import type { Operation } from './protocol';

export interface Content {
  /** The operation and what it is about, as far as that is told apart from the words. */
  readonly name: string;
  /** All that is sent with it, as one text. */
  readonly content: string;
}

export interface Attempt extends Content {
  readonly opId: NonNullable<Operation['opId']>;
  /** An answer was lost: the server may have stored it. */
  isLost: boolean;
  /** The file is with the server, whole. Only the commit may be missing. */
  uploadId?: string;
}

/** The writes of this page whose outcome is unknown. Each keeps its id, so that pressing again never stores it twice. */
export class Unsettled {
  private readonly page = randomUuid();
  private count = 0;
  private attempts: readonly Attempt[] = [];
  private followsDrafts = false;

  begin({ name, content }: Content): Attempt {
    this.followsDrafts ||= whenDraftEnds(() => this.forget());
    const same = this.attempts.find((attempt) => attempt.name === name && attempt.content === content);
    if (same) return same;
    this.count += 1;
    const attempt: Attempt = { name, content, opId: `${this.page}.${this.count}`, isLost: false };
    this.attempts = [...this.attempts, attempt];
    return attempt;
  }

  /** What was sent before it in other words is over too: sent again, it is meant anew. */
  stored({ name }: Attempt): void {
    this.attempts = this.attempts.filter((attempt) => attempt.name !== name);
  }

  refused(refused: Attempt): void {
    this.attempts = this.attempts.filter((attempt) => attempt !== refused);
  }

  /** Whoever sees the newest records knows what is stored: what they write from now on is meant anew. */
  forget(): void {
    this.attempts = [];
  }
}
