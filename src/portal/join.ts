import type { Feature, Patch, Portal } from './portal';

export type Features = Readonly<Record<string, Feature>>;

type Kind = 'state' | 'fields' | 'methods' | 'dialogs';
type Part<F, K extends Kind> = K extends unknown
  ? F extends Readonly<Record<K, infer Brought>>
    ? Brought
    : never
  : never;
type All<Union> = (Union extends unknown ? (member: Union) => void : never) extends (all: infer Every) => void
  ? Every
  : never;

/** What the features of a list bring of these kinds, as the type of one object. */
export type Brought<F, K extends Kind> = All<Part<F[keyof F], K>>;

/** What all features bring of these kinds, as one object. */
export function joined(features: Features, ...kinds: Kind[]): object {
  return merged(
    Object.entries(features).flatMap(([name, feature]) =>
      kinds.map((kind) => [name, feature[kind] ?? {}] as const),
    ),
  );
}

/** Refuses a key that two features claim. */
function merged(parts: readonly (readonly [name: string, members: object])[]): object {
  const owners = new Map<string, string>();
  for (const [name, members] of parts) {
    for (const key of Object.keys(members)) {
      const owner = owners.get(key);
      if (owner) throw new Error(`"${key}" is claimed by ${owner} and by ${name}.`);
      owners.set(key, name);
    }
  }
  return Object.assign({}, ...parts.map(([, members]) => members));
}

/** Of all features only the frame's and the public website's outlast a user. */
const isLasting = (name: string) => /^(frame\/|website\/(?!editor\/))/.test(name);
const isCounter = (name: string) => /(Req|Gen|Epoch)$/.test(name);

/** Puts back the fields of all that belongs to one user, and answers its state as it began. */
export function forgotten(features: Features, page: Portal): Patch {
  const personal = Object.entries(features).flatMap(([name, feature]) => (isLasting(name) ? [] : [feature]));
  for (const [name, first] of personal.flatMap(({ fields = {} }) => Object.entries(fields))) {
    const now: unknown = Reflect.get(page, name);
    Reflect.set(page, name, typeof now === 'number' && isCounter(name) ? now + 1 : fresh(first));
  }
  return Object.assign({}, ...personal.map(({ state }) => fresh(state)));
}

/** A copy that shares no list, map or plain object with the value. Unlike `structuredClone` it lets functions through. */
export function fresh(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(fresh);
  if (value instanceof Map) return new Map(value);
  if (value instanceof Set) return new Set(value);
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, fresh(entry)]));
}

/** Fails on a state key, member, dialog or binding that two features claim. For the build: a page never has to look. */
export function refuseDoubleClaims(features: Features, page: Portal): void {
  joined(features, 'state');
  joined(features, 'fields', 'methods');
  joined(features, 'dialogs');
  const parts = Object.entries(features).map(([name, { bindings }]) => {
    try {
      return [name, bindings?.(page) ?? {}] as const;
    } catch (cause) {
      throw new Error(`The bindings of ${name} fail on a page without data.`, { cause });
    }
  });
  merged(parts);
}

export function shows({ pages, shows }: Feature, page: Portal): boolean {
  return (!pages || (pages.includes(page.state.page) && page.gate() === 'ok')) && (!shows || shows(page));
}

/** Asks every feature in turn. One that fails must not take the others with it. */
export function each<T>(features: Features, ask: (feature: Feature) => T): T[] {
  return Object.entries(features).flatMap(([name, feature]) => {
    try {
      return [ask(feature)];
    } catch (error) {
      console.error(`${name}:`, error);
      return [];
    }
  });
}
