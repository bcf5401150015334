import { groupedBy } from '../../../common/lists';
import type { AudioSet } from './listening';

/** One set on its own card, or the Tests of one Movers book on one. */
export interface DisplayGroup {
  readonly key?: string;
  readonly book?: number;
  readonly title?: string;
  readonly sets: readonly AudioSet[];
}

interface Test {
  /** Programme and lesson. */
  readonly lesson: string;
  readonly book: number;
  readonly test: number;
}

function testOf({ key, title }: AudioSet): Test | undefined {
  const [, lesson, book, test] = /^movers-(P\d+-\d+)-(\d+)-(\d+)$/.exec(key) ?? [];
  if (!lesson || title !== `Movers ${book} · Test ${test}`) return undefined;
  return { lesson, book: Number(book), test: Number(test) };
}

/** Only for showing: no set is merged with another, and what plays stays the same. */
export function audioDisplayGroups(sets: readonly AudioSet[]): DisplayGroup[] {
  const placed = sets.map((set, index) => {
    const isRepeated = sets.findIndex(({ key }) => key === set.key) < index;
    return { set, test: isRepeated ? undefined : testOf(set) };
  });
  const cards = [
    ...groupedBy(placed, (one) => (one.test ? `${one.test.lesson}-${one.test.book}` : one)).values(),
  ].map((members) => {
    const { lesson, book } = members[0]?.test ?? {};
    const inOrder = members.sort((a, b) => (a.test?.test ?? 0) - (b.test?.test ?? 0)).map(({ set }) => set);
    const heading = lesson ? { key: `${lesson}-${book}`, book, title: `Movers ${book}` } : {};
    return { lesson, book: book ?? 0, group: { ...heading, sets: inOrder } };
  });
  // The books of a lesson keep the places that they took, and fill them in rising order.
  const waiting = groupedBy(
    [...cards].sort((a, b) => a.book - b.book),
    ({ lesson }) => lesson,
  );
  return cards.map((card) => (waiting.get(card.lesson)?.shift() ?? card).group);
}
