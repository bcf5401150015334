import type { Portal } from '../portal';
import { perActor } from './actor';

/**
 * What a screen works out from many records, made anew only when one of its sources is another value than before: a
 * keystroke must not join and sort hundreds of rows. `sourcesOf` names all that `make` reads.
 */
export function derived<Value>(
  sourcesOf: (page: Portal) => readonly unknown[],
  make: (page: Portal) => Value,
): (page: Portal) => Value {
  const keptFor = perActor((): { last?: { sources: readonly unknown[]; value: Value } } => ({}));
  return (page) => {
    const [kept, sources] = [keptFor(page), sourcesOf(page)];
    if (!kept.last?.sources.every((source, place) => source === sources[place]))
      kept.last = { sources, value: make(page) };
    return kept.last.value;
  };
}
