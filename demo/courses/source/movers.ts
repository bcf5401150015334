/** The practice Tests: nine books of three. Every Test asks the same five kinds of question of other children. */

import { round, times, type Word, withArticle, words } from './word';

interface Theme {
  /**
   * At least four are needed. questionOf picks the places 0, 2 and 3 steps on from a starting
   * point, and in a list of three the first and last of these would be the same thing.
   */
  readonly things: readonly Word[];
  readonly question: (child: string) => string;
  /** The teacher guesses wrongly, and the child puts it right. */
  readonly guess: (child: string, wrong: string) => string;
  /**
   * Gets no child, since the child is the one speaking; questionOf puts the name in front.
   */
  readonly reply: (right: string) => string;
  /** For the reading and writing pages. */
  readonly sentence: (thing: string) => string;
}

/**
 * The place in this list is the Part: the first theme is Part 1. Moving a theme also changes its
 * choices and answers, because the place is added into the sums of questionOf, and the tracks
 * concerned would have to be recorded again.
 */
export const themes: readonly Theme[] = [
  {
    things: words('rabbit, parrot, dog, cat, turtle, hamster, fish=tropical-fish'),
    question: (child) => `Which pet has ${child} got?`,
    guess: (child, wrong) => `Have you got ${withArticle(wrong)}, ${child}?`,
    reply: (right) => `No, I've got ${withArticle(right)}.`,
    sentence: (thing) => `My pet is ${withArticle(thing)}.`,
  },
  {
    things: words(
      'pizza, noodles=steaming-bowl, rice=cooked-rice, salad=green-salad, pancakes, cheese=cheese-wedge, grapes, bread',
    ),
    question: (child) => `What would ${child} like to eat?`,
    guess: (child, wrong) => `Some ${wrong}, ${child}?`,
    // No article here or in the guess, as the list mixes plurals such as noodles with rice and
    // bread.
    reply: (right) => `No, thanks. I'd like ${right}.`,
    sentence: (thing) => `I would like some ${thing}.`,
  },
  {
    things: words('bus, train, bike=bicycle, car=automobile, boat=sailboat, taxi, plane=airplane'),
    question: (child) => `How did ${child} travel?`,
    guess: (child, wrong) => `Did you go by ${wrong}, ${child}?`,
    reply: (right) => `No, by ${right}.`,
    sentence: (thing) => `We went by ${thing}.`,
  },
  {
    things: words('scarf, coat, hat=womans-hat, kite, camera, book=closed-book, umbrella, watch'),
    question: (child) => `What is ${child} looking for?`,
    guess: (child, wrong) => `Is it your ${wrong}, ${child}?`,
    reply: (right) => `No, I can't find my ${right}.`,
    sentence: (thing) => `This is my new ${thing}.`,
  },
  {
    things: words(
      'beach=beach-with-umbrella, circus=circus-tent, castle, forest=evergreen-tree, station, funfair=ferris-wheel, mountains=mountain',
    ),
    question: (child) => `Where did ${child} go?`,
    guess: (child, wrong) => `Were you at the ${wrong}, ${child}?`,
    reply: (right) => `No, I went to the ${right}.`,
    sentence: (thing) => `Yesterday I went to the ${thing}.`,
  },
];

/**
 * As many names as there are Tests, so the first question of each Test goes to a different child.
 * A name must be a single word, or spoken() would not recognise it as a speaker.
 */
const children =
  'Daisy Jack Sally Peter Mary Fred Lily Paul Jane Charlie Vicky Jim Clare Ben Lucy Sam Anna Tom Grace Nick Kim Mark Sue Bill Emma Alex Kate'.split(
    ' ',
  );

interface Question {
  readonly text: string;
  readonly choices: readonly Word[];
  readonly answer: Word;
  readonly dialogue: string;
}

export interface TestTrack {
  /** Within the book. */
  readonly number: number;
  /** 0 is the introduction. */
  readonly part: number;
  readonly label: string;
  /** As the test pack names it. */
  readonly packLabel: string;
  readonly text: string;
}

export interface Test {
  readonly book: number;
  readonly test: number;
  /**
   * The outer list runs by Part and the inner one by question: three for the transcribed Tests,
   * one for the rest.
   */
  readonly parts: readonly (readonly Question[])[];
  readonly tracks: readonly TestTrack[];
}

/** The Tests whose words are shown under the player. They ask three children in every Part. */
export const transcribed = [
  { book: 2, test: 1, pages: [6, 7, 8, 9], sessions: ['P06:22', 'P06:45', 'P07:45'] },
  { book: 2, test: 2, pages: [12, 13, 14, 15], sessions: ['P06:22'] },
];

/**
 * Everything follows from the numbers, so the same Test comes out alike on every run and its
 * recording stays valid. For turn 3 in the first Part the child is Peter and the choices are cat,
 * hamster and fish. The right place is 1, hamster, and the teacher guesses the next one, fish.
 * Being a neighbour among three different choices, the wrong guess can never equal the answer.
 */
function questionOf({ things, question, guess, reply }: Theme, turn: number, part: number): Question {
  const child = round(children, turn);
  // The sum reaches 33 while the lists hold seven or eight things, so this relies on round() to
  // come back to the start.
  const choices = [0, 2, 3].map((step) => round(things, turn + part + step));
  const right = Math.floor(turn / 2) + part;
  const answer = round(choices, right);
  return {
    text: question(child),
    choices,
    answer,
    dialogue: `Teacher: ${guess(child, round(choices, right + 1).text)}\n${child}: ${reply(answer.text)}`,
  };
}

/**
 * Each group of books has its own pattern. Track 7 is "Track07" in books 1 to 6, "07 Track 7" in
 * book 7, "07-Part 2" in book 8 and "07 - Movers 9 Test 2 Part 2" in book 9. In book 8 only a
 * first Part carries the opening, "Titles" for Test 1 and the Test's number after that.
 */
function packLabel(book: number, test: number, part: number, number: number): string {
  const padded = String(number).padStart(2, '0');
  if (book === 7) return `${padded} Track ${number}`;
  if (book === 9) return `${padded} - Movers 9 Test ${test} Part ${part}`;
  if (book !== 8) return `Track${padded}`;
  const opening = test === 1 ? 'Titles ' : `Test ${test} `;
  return `${padded}-${part === 1 ? opening : ''}Part ${part}`;
}

function testOf(index: number): Test {
  const [book, test] = [Math.floor(index / 3) + 1, (index % 3) + 1];
  const isLong = transcribed.some((row) => row.book === book && row.test === test);
  // Steps of ten keep the three children of a long Test apart: index 3 asks numbers 3, 13 and 23.
  const parts = themes.map((theme, part) =>
    times(isLong ? 3 : 1, (turn) => questionOf(theme, index + turn * 10, part)),
  );
  const introduction = `Book ${book}, test ${test}. Listen and tick.`;
  const said = parts.map((questions, part) => ({
    part: part + 1,
    label: `Part ${part + 1}`,
    text: [
      `Part ${part + 1}.`,
      ...questions.flatMap(({ text, dialogue }) => (isLong ? [text, dialogue] : dialogue)),
    ].join('\n'),
  }));
  // From book 7 on the introduction has no track of its own.
  const tracks =
    book <= 6
      ? [{ part: 0, label: 'Giới thiệu', text: introduction }, ...said]
      : said.map((track) =>
          track.part === 1
            ? { ...track, label: 'Giới thiệu & Part 1', text: `${introduction}\n${track.text}` }
            : track,
        );
  return {
    book,
    test,
    parts,
    tracks: tracks.map((track, place) => {
      // Counts on through the book, not the Test. With six tracks to a Test, the introduction of
      // Test 2 is 7; from book 7 on there are five, and Test 2 starts at 6. The recording's name
      // is built from book and number.
      const number = (test - 1) * tracks.length + place + 1;
      return { ...track, number, packLabel: packLabel(book, test, track.part, number) };
    }),
  };
}

export const tests: readonly Test[] = times(27, testOf);

/** The Test that the curriculum sets for a session, as book and Test. */
export const setTests: Readonly<Record<string, string>> = {
  'P06:22': '1-2',
  'P06:45': '5-3',
  'P07:45': '6-3',
};

/**
 * Written as book and Test. Each entry yields three rows in series, one per session, and the Tests
 * in setTests are all among them.
 */
const everywhere = ['1-1', '1-2', '1-3', '5-3', '6-3'];

/** The Tests that a class plays as one set, in the order in which they were reviewed. */
export const series: readonly (readonly [session: string, test: string])[] = [
  ...everywhere.flatMap((test) => [['P06:22', test] as const, ['P06:45', test] as const]),
  ...everywhere.map((test) => ['P07:45', test] as const),
  ...['2-1', '2-2', '2-3'].map((test) => ['P06:22', test] as const),
  ...['2-1', '2-2'].map((test) => ['P06:45', test] as const),
];

/** Where the library keeps the Tests that no session asks for. */
export const revisionSession = 'P07:46';
