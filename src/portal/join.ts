import type { Feature, Portal } from './portal';

export type Features = Readonly<Record<string, Feature>>;

type Kind = 'state' | 'fields' | 'methods';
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
export function joined<const F extends Features, K extends Kind>(features: F, ...kinds: K[]): Brought<F, K>;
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

/** Every name that a template may read. Fails on one that two features bind. */
export function offeredBindings(features: Features, page: Portal): ReadonlySet<string> {
  const parts = Object.entries(features).map(([name, { bindings }]) => {
    try {
      return [name, bindings?.(page) ?? {}] as const;
    } catch (cause) {
      throw new Error(`The bindings of ${name} fail on a page without data.`, { cause });
    }
  });
  return new Set(Object.keys(merged(parts)));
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
