export interface Word {
  readonly text: string;
  /** Its name in the set of flat pictures. */
  readonly picture: string;
}

/** From `cat, apple=red-apple`: a picture is named only where it is not called as the word is. */
export function words(list: string): Word[] {
  return list.split(', ').map((entry) => {
    const [text = '', picture = text.replaceAll(' ', '-')] = entry.split('=');
    return { text, picture };
  });
}

/** The entry at that place of a list that begins again at its end. */
export function round<T>(list: readonly T[], index: number): T {
  const entry = list[index % list.length];
  if (entry === undefined) throw new Error('Nothing to choose from');
  return entry;
}

export function times<T>(count: number, make: (index: number) => T): T[] {
  return Array.from({ length: count }, (_, index) => make(index));
}

export function withArticle(noun: string): string {
  return `${/^[aeiou]/.test(noun) ? 'an' : 'a'} ${noun}`;
}
