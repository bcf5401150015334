import { fields } from '../../../common/record';

/** The object URLs that a dialog or a player has to give back. */
export class OwnedUrls {
  private readonly urls = new Set<string>();

  create(blob: Blob): string {
    return this.adopt(URL.createObjectURL(blob));
  }

  adopt(url: string): string {
    this.urls.add(url);
    return url;
  }

  revokeAll(except?: string): void {
    for (const url of this.urls) {
      if (url === except) continue;
      URL.revokeObjectURL(url);
      this.urls.delete(url);
    }
  }
}

export function hasSource(media: HTMLMediaElement): boolean {
  return media.hasAttribute('src');
}

/** Pausing is not enough: the web view keeps decoding, and keeps the bytes, until the element is loaded anew. */
export function unload(media: HTMLMediaElement): void {
  media.pause();
  media.removeAttribute('src');
  media.load();
}

/** Calls back when the web view wants a tap before it plays. */
export function startPlaying(media: HTMLMediaElement, refused: () => void): void {
  media.play().catch((error: unknown) => {
    // A start that a pause or the next track overtook is no refusal, and a broken file has its own event.
    if (fields(error).name === 'NotAllowedError') refused();
  });
}

/** Lets the work run at most once in so many milliseconds. */
export function atMostEvery(milliseconds: number, work: () => void): () => void {
  let last = Number.NEGATIVE_INFINITY;
  return () => {
    if (performance.now() - last < milliseconds) return;
    last = performance.now();
    work();
  };
}

/** The silence between two tracks, in which the listener repeats aloud. It can be held like a track. */
export class Gap {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private deadline = 0;
  private remaining = 0;
  state: 'none' | 'running' | 'held' = 'none';

  constructor(private readonly over: () => void) {}

  get secondsLeft(): number {
    return Math.ceil(this.remaining / 1000);
  }

  /** Without any time to wait it is over at once. */
  run(milliseconds = this.remaining): void {
    this.drop();
    if (milliseconds <= 0) {
      this.over();
      return;
    }
    this.state = 'running';
    this.remaining = milliseconds;
    this.deadline = performance.now() + milliseconds;
    this.timer = setTimeout(() => this.run(0), milliseconds);
  }

  hold(milliseconds = Math.max(0, this.deadline - performance.now())): void {
    this.drop();
    this.state = 'held';
    this.remaining = milliseconds;
  }

  drop(): void {
    clearTimeout(this.timer);
    this.state = 'none';
  }
}
