/** Everything that is recorded, by the name of its file in `recordings/`. */

import { clothes, finalTests, midCourseTest, passages, prices, saidOf, sampleTest } from './dialogues';
import { tests } from './movers';
import { phrases, wordSeries } from './vocabulary';

export interface Utterance {
  readonly text: string;
  /** Whoever answers in a dialogue speaks higher. */
  readonly voice: 'first' | 'second';
  /** Against ordinary speech: 1.2 takes a fifth longer. */
  readonly pace: number;
}

/**
 * A run of other characters becomes one hyphen, also at the end, so "Stop!" would give "stop-".
 */
export const slug = (title: string): string => title.toLowerCase().replace(/[^a-z0-9]+/g, '-');

/**
 * Gives one utterance per line that is not empty. The name in front decides the voice and is not
 * said.
 */
function spoken(text: string, pace = 1.1): Utterance[] {
  const speakers: string[] = [];
  return text
    .split('\n')
    .filter(Boolean)
    .map((line) => {
      const [, speaker, said = line] = /^(\w+): (.*)$/.exec(line) ?? [];
      // A line without a name ends the conversation, so whoever speaks next gets the first voice
      // again. Everyone who is not the first speaker shares the second voice. For narration both
      // sides of the comparison below are undefined, which makes it "first".
      if (!speaker) speakers.length = 0;
      else speakers.push(speaker);
      return { text: said, voice: speaker === speakers[0] ? 'first' : 'second', pace };
    });
}

/**
 * A repeated key would silently replace the earlier script. Text, voice and pace all enter
 * scriptMark, so changing a default pace outdates every recording that uses it.
 */
export const scripts: ReadonlyMap<string, readonly Utterance[]> = new Map([
  ...wordSeries.flatMap(({ words }) =>
    words.map(([word]) => [`word-${slug(word)}`, spoken(`${word}.`, 1.25)] as const),
  ),
  ...phrases.map(
    ({ title, text, rounds }) =>
      [`phrase-${slug(title)}`, rounds.flatMap(([, pace]) => spoken(text, pace))] as const,
  ),
  ['prices', spoken(prices)],
  ...clothes.map((text, index) => [`clothes-${index + 1}`, spoken(text)] as const),
  ...midCourseTest.map((text, index) => [`mid-course-${index + 1}`, spoken(text)] as const),
  ...finalTests.map(({ level, pages }) => [`final-${slug(level)}`, spoken(pages.join('\n'))] as const),
  ...passages.map(
    ({ title, paragraphs }) => [`passage-${slug(title)}`, spoken(paragraphs.join('\n'))] as const,
  ),
  ['sample-test', spoken(sampleTest.flat().map(saidOf).join('\n'), 1.05)],
  ...tests.flatMap(({ book, tracks }) =>
    tracks.map(({ number, text }) => [`movers-${book}-${number}`, spoken(text, 1.05)] as const),
  ),
]);
