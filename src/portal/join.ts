import type { Feature, Portal } from './portal';

export type Features = Readonly<Record<string, Feature>>;

/** The features' own states, methods or bindings as one object; a key that two of them claim is a mistake. */
function joined(features: Features, part: (feature: Feature) => object | undefined): object {
  const owners = new Map<string, string>();
  const result = {};
  for (const [name, feature] of Object.entries(features)) {
    const members = part(feature) ?? {};
    for (const key of Object.keys(members)) {
      const owner = owners.get(key);
      if (owner) throw new Error(`"${key}" is claimed by ${owner} and by ${name}.`);
      owners.set(key, name);
    }
    Object.assign(result, members);
  }
  return result;
}

export const stateOf = (features: Features) => structuredClone(joined(features, ({ state }) => state));
export const methodsOf = (features: Features) => joined(features, ({ methods }) => methods);

/** The bindings of every feature that shows, or of all. */
export function bindingsOf(features: Features, page: Portal, all = false): object {
  return joined(features, ({ shows, bindings }) =>
    all || !shows || shows(page) ? bindings?.(page) : undefined,
  );
}
