import { fields, isRecord } from '../../../common/record';
import { Failure, storageFailure } from '../core/failure';

/** The host's store of one text. It survives when the system clears the browser's storage. */
interface NativeStore {
  read(): unknown;
  /** Exactly true once the text is kept; null clears it. */
  save(value: string | null): unknown;
}

type WebStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear' | 'key' | 'length'>;

/** Where the page's storage comes from: its shared methods, and the object itself, which a browser may refuse. */
interface StoragePlace {
  readonly methods: WebStorage;
  local(): WebStorage | null;
}

const platformMethods = ['getItem', 'setItem', 'removeItem', 'clear', 'key'] as const;

/**
 * Keeps the text under `storeKey` equal in the browser's storage and in the host's store, whoever writes it. The host's
 * copy wins at the start. A failure here must end the start: going on would lay old records over the kept ones.
 */
export function installNativeStoreShim(bridge: unknown, storeKey: string, place: StoragePlace): void {
  try {
    if (!isNativeStore(bridge) || platformMethods.some((name) => typeof place.methods[name] !== 'function')) {
      throw new Error('QuiloDemoStore bridge is incomplete');
    }
    const local = place.local();
    if (!local) throw new Error('localStorage is unavailable');
    const mirror = new Mirror(bridge, storeKey, local, place.methods);
    mirror.start();
    mirror.install(place.methods);
  } catch (cause) {
    throw new Failure(
      'demo-storage-failed',
      'Không thể khôi phục dữ liệu demo đã lưu an toàn trên thiết bị. Vui lòng thử mở lại ứng dụng.',
      { cause },
    );
  }
}

function isNativeStore(bridge: unknown): bridge is NativeStore {
  const { read, save } = Object(bridge);
  return typeof read === 'function' && typeof save === 'function';
}

class Mirror {
  private readonly native: NativeStore;
  private readonly storeKey: string;
  private readonly local: WebStorage;
  private readonly platform: Pick<WebStorage, (typeof platformMethods)[number]>;
  /** What the host holds, as far as the page knows. */
  private held: string | null = null;

  constructor(native: NativeStore, storeKey: string, local: WebStorage, methods: WebStorage) {
    this.native = native;
    this.storeKey = storeKey;
    this.local = local;
    const { getItem, setItem, removeItem, clear, key } = methods;
    this.platform = { getItem, setItem, removeItem, clear, key };
  }

  start(): void {
    const envelope = this.native.read();
    if (envelope === null || envelope === undefined) {
      const value = this.get();
      if (this.native.save(value) !== true) throw new Error('Native initialization was not committed');
      this.held = value;
      return;
    }
    const { version, value } = fields(envelope);
    const readable = isRecord(envelope) && Number(version) === 1 && Object.hasOwn(envelope, 'value');
    if (!readable || (value !== null && typeof value !== 'string')) {
      throw new Error('Unsupported native store envelope');
    }
    if (value !== this.get()) this.put(value);
    this.held = value;
  }

  /** Replaces the shared methods, so that every storage object has them; only the page's own store is mirrored. */
  install(methods: WebStorage): void {
    const mirror = this;
    const { platform, storeKey, local } = this;
    const isStore = (storage: unknown, given: readonly unknown[], least: number) =>
      storage === local && given.length >= least && `${given[0]}` === storeKey;

    Object.assign(methods, {
      setItem(this: WebStorage, ...given: [string, string]) {
        if (!isStore(this, given, 2)) return Reflect.apply(platform.setItem, this, given);
        const value = `${given[1]}`;
        const before = mirror.get();
        mirror.both(
          () => mirror.put(value),
          value,
          () => mirror.put(before),
        );
      },
      removeItem(this: WebStorage, ...given: [string]) {
        if (!isStore(this, given, 1)) return Reflect.apply(platform.removeItem, this, given);
        const before = mirror.get();
        if (before === null && mirror.held === null) return;
        mirror.both(
          () => mirror.put(null),
          null,
          () => mirror.put(before),
        );
      },
      clear(this: WebStorage) {
        const holdsStore = this === local && (mirror.get() !== null || mirror.held !== null);
        if (!holdsStore) return Reflect.apply(platform.clear, this, []);
        const before = mirror.everything();
        const empty = () => Reflect.apply(platform.clear, local, []);
        mirror.both(empty, null, () => {
          empty();
          for (const [key, value] of before) Reflect.apply(platform.setItem, local, [key, value]);
        });
      },
    });
  }

  /** Changes the browser's storage and the host's, or neither. */
  private both(change: () => void, value: string | null, putBack: () => void): void {
    try {
      change();
      this.nativeStoreSave(value);
    } catch (error) {
      try {
        putBack();
      } catch (rollbackError) {
        Object.assign(Object(error), { rollbackError });
      }
      throw error;
    }
  }

  private nativeStoreSave(value: string | null): void {
    let answer: unknown;
    try {
      answer = this.native.save(value);
    } catch (cause) {
      throw storageFailure(cause);
    }
    if (answer !== true) throw storageFailure(new Error('QuiloDemoStore did not keep the records'));
    this.held = value;
  }

  private get(): string | null {
    return Reflect.apply(this.platform.getItem, this.local, [this.storeKey]);
  }

  private put(value: string | null): void {
    if (value === null) Reflect.apply(this.platform.removeItem, this.local, [this.storeKey]);
    else Reflect.apply(this.platform.setItem, this.local, [this.storeKey, value]);
  }

  private everything(): [string, string][] {
    const { getItem, key } = this.platform;
    return Array.from({ length: this.local.length }, (_, index) => {
      const name = String(Reflect.apply(key, this.local, [index]));
      return [name, String(Reflect.apply(getItem, this.local, [name]))];
    });
  }
}
