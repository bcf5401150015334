import { writeActorStale } from '../core/errors';

/**
 * One account's time on this page. The client has a single connection, which it hands on to whoever signs in next: it
 * would repeat a waiting read or write with the next account's rights. So whatever an account has begun ends with its
 * visit.
 */
export class Visit {
  private readonly endings = new Set<() => void>();
  private over = false;

  constructor(readonly uid: string) {}

  end(): void {
    this.over = true;
    for (const ending of [...this.endings]) ending();
    this.endings.clear();
  }

  /** Stops something with the visit. The answer stops it earlier. */
  until(stop: () => void): () => void {
    this.endings.add(stop);
    return () => {
      if (this.endings.delete(stop)) stop();
    };
  }

  /** The work's answer, or `stale` as soon as the visit is over. */
  async during<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    if (this.over) throw writeActorStale();
    let ending = () => {};
    const ended = new Promise<never>((_, reject) => {
      ending = () => reject(writeActorStale());
    });
    this.endings.add(ending);
    try {
      return await Promise.race([work(), ended]);
    } finally {
      this.endings.delete(ending);
    }
  }
}
