/** What an offline provider needs of the place it runs in. The portal, the phone and the tests each give their own. */
export interface Environment {
  /** The device's store of texts. Each call may throw: storage can be full or blocked. */
  readonly device: {
    read(key: string): string | null;
    write(key: string, value: string): void;
    remove(key: string): void;
  };
  /** The bytes of files that were saved on the device, by storage path. */
  readonly files: {
    read(path: string): Promise<Blob | undefined>;
    write(path: string, bytes: Blob): Promise<void>;
    remove(path: string): Promise<void>;
  };
  /** The bytes of a packaged file. */
  fetchFile(address: string, signal?: AbortSignal): Promise<Blob>;
  readonly urls: { create(bytes: Blob): string; revoke(url: string): void };
  /** The rule modules, read at the moment of use: a page may load them late or replace them. */
  readonly rules: Rules;
  now(): number;
  random(): number;
  /** Tells the page of a changed state, after the subscribers have heard of it. */
  announce(state: unknown): void;
}

export type Rules = Partial<Pick<typeof globalThis, Extract<keyof typeof globalThis, `OE${string}`>>>;
