import { isRecord } from '../common/record';
import type { Dialogs, Feature, PageKey, Patch, Portal } from './portal';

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

/** What all features bring of this kind, as one object. */
export function joined(features: Features, kind: Kind): object {
  return Object.assign({}, ...Object.values(features).map((feature) => feature[kind]));
}

/** Of all features only the frame's and the public website's outlast a user. */
const isLasting = (name: string) => /^(frame\/|website\/(?!editor\/))/.test(name);
const isCounter = (name: string) => /(Req|Seq|Gen|Epoch)$/.test(name);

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
  if (!isRecord(value) || Object.getPrototypeOf(value) !== Object.prototype) return value;
  const copy = { ...value };
  for (const key in copy) copy[key] = fresh(copy[key]);
  return copy;
}

/** Fails on a state key, member, dialog or binding that two features claim. For the build: a page never has to look. */
export function refuseDoubleClaims(features: Features, page: Portal): void {
  const named = Object.entries(features);
  const brought = (kind: Kind) => named.map(([name, feature]) => [name, feature[kind] ?? {}] as const);
  refuseTwice(brought('state'));
  refuseTwice([...brought('fields'), ...brought('methods')]);
  refuseTwice(brought('dialogs'));
  const bound = named.map(([name, { bindings }]) => {
    try {
      return [name, bindings?.(page) ?? {}] as const;
    } catch (cause) {
      throw new Error(`The bindings of ${name} fail on a page without data.`, { cause });
    }
  });
  refuseTwice(bound);
}

function refuseTwice(parts: readonly (readonly [name: string, members: object])[]): void {
  const owners = new Map<string, string>();
  for (const [name, members] of parts) {
    for (const key of Object.keys(members)) {
      const owner = owners.get(key);
      if (owner) throw new Error(`"${key}" is claimed by ${owner} and by ${name}.`);
      owners.set(key, name);
    }
  }
}

export function shows({ pages, shows }: Feature, page: Portal): boolean {
  return (!pages || (pages.includes(page.state.page) && page.gate() === 'ok')) && (!shows || shows(page));
}

export type Named = readonly (readonly [name: string, feature: Feature])[];

/** The features of the page in their order, sorted out once so that a render passes only those that can matter to it. */
export class FeatureList {
  readonly all: Named;
  readonly dialogs: Dialogs<string>;
  readonly #byPage = new Map<PageKey, Named>();

  constructor(features: Features) {
    this.all = Object.entries(features);
    this.dialogs = Object.assign({}, ...this.all.map(([, { dialogs }]) => dialogs));
  }

  /** Those that may show on this page. */
  on(page: PageKey): Named {
    const found = this.#byPage.get(page) ?? this.all.filter(([, { pages }]) => pages?.includes(page) ?? true);
    this.#byPage.set(page, found);
    return found;
  }
}

/** Asks every feature in turn. One that fails must not take the others with it. */
export function each<T>(features: Named, ask: (feature: Feature, name: string) => T): T[] {
  const answers: T[] = [];
  for (const [name, feature] of features) {
    try {
      answers.push(ask(feature, name));
    } catch (error) {
      console.error(`${name}:`, error);
    }
  }
  return answers;
}
