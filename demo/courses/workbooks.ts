/** The pages of a Movers workbook and of its key. */

import type { WorkbookPages } from '../../src/mobile/courses/tables';
import type { Card } from './print/cards';
import type { Page } from './print/pdf';
import { type Test, themes, transcribed } from './source/movers';
import { round, times, type Word } from './source/word';

/**
 * First and last page of Tests 1 to 3, both included. The first begins on page 4 because
 * `workbookPages` puts three pages before it.
 */
const spans = [
  [4, 22],
  [23, 41],
  [42, 70],
] as const;

/** How far into a Test each listening Part stands. */
const partOffsets = [0, 1, 2, 3, 5];

/**
 * The list is indexed by Part, with 0 for the introduction, which shares the page of Part 1: Test
 * 2 gives 23, 23, 24, 25, 26, 28.
 */
export function testPages(test: number): Pick<WorkbookPages, 'start' | 'end' | 'audioPages'> {
  const [start, end] = round(spans, test - 1);
  return { start, end, audioPages: [0, ...partOffsets].map((offset) => start + offset) };
}

const blank = '__________';

/** Reading and writing with the words of the listening Parts: a heading, and the card for one word. */
const exercises: readonly (readonly [string, (word: Word, sentence: string, choices: string[]) => Card])[] = [
  ['Read and tick', (_, sentence, pictures) => ({ caption: sentence, pictures, task: 'tick' })],
  [
    'Write the missing letters',
    ({ text, picture }) => ({
      caption: [...text.replace(/[aeiou]/g, '_')].join(' '),
      pictures: [picture],
      task: 'write',
    }),
  ],
  [
    'Finish the sentence',
    ({ text, picture }, sentence) => ({
      caption: sentence.replace(text, blank),
      pictures: [picture],
      task: 'write',
    }),
  ],
  [
    'Put the letters in order',
    ({ text, picture }) => ({
      caption: `${[...text].sort().join(' ')}   ${blank}`,
      pictures: [picture],
      task: 'write',
    }),
  ],
  ['Look, read and say', ({ picture }, sentence) => ({ caption: sentence, pictures: [picture] })],
];

/**
 * `index` chooses the theme and the exercise, while `variant` shifts the words, so the same page
 * of two Tests can show different ones.
 */
function exercisePage(kicker: string, variant: number, index: number): Page {
  const { things, sentence } = round(themes, index);
  // After each full pass through the themes the exercise moves on by one more. With five themes,
  // pages 0 and 5 would share a theme but have exercises 0 and 1; without the shift both would
  // have the first.
  const [title, cardOf] = round(exercises, index + Math.floor(index / themes.length));
  // The choices are the word and the two after it in the theme, turned by `first` so that the
  // right picture changes its place. For `first` 4 they are words 5, 6 and 4, with the right one
  // last.
  const cards = times(4, (place) => {
    const first = variant + index + place;
    const word = round(things, first);
    return cardOf(
      word,
      sentence(word.text),
      times(3, (choice) => round(things, first + ((choice + first) % 3)).picture),
    );
  });
  return { kicker: `${kicker} · Reading and writing`, title, cards };
}

function pagesOfTest(test: Test): Page[] {
  const { start, end } = testPages(test.test);
  return times(end - start + 1, (offset) => {
    // An offset without a listening Part gives -1, and `parts[-1]` is undefined, so that page
    // becomes an exercise. Offset 4 is one such, between Parts 4 and 5.
    const part = partOffsets.indexOf(offset);
    const cards = test.parts[part]?.map(
      ({ text, choices }): Card => ({
        caption: text,
        pictures: choices.map(({ picture }) => picture),
        task: 'tick',
      }),
    );
    if (!cards) return exercisePage(`Test ${test.test}`, test.book + test.test * 2, offset);
    return { kicker: `Test ${test.test} · Listening`, title: `Part ${part + 1}. Listen and tick`, cards };
  });
}

/**
 * The book's number picks the thing shown from each of the first four themes, which gives the
 * books different covers.
 */
const coverOf = (book: number, kicker: string): Page => ({
  kicker,
  title: `Movers ${book}`,
  cover: themes.slice(0, 4).map(({ things }) => round(things, book).picture),
});

const advice: Page = {
  title: 'Trước khi làm bài',
  lines: [
    '# Phần nghe',
    'Đọc câu hỏi và gọi tên ba bức hình trước khi bấm nghe.',
    'Từ nghe thấy đầu tiên thường chưa phải đáp án: hãy nghe hết câu trả lời.',
    'Nghe hai lần, rồi đánh dấu vào một ô.',
    '',
    '# Phần đọc và viết',
    'Viết bằng bút chì. Làm xong, đọc to từng câu cho bố mẹ nghe.',
  ],
};

/**
 * The cover, the contents and the advice must stay exactly three pages and the Tests in their
 * order, or the page numbers in `spans` no longer fit.
 */
export function workbookPages(book: number, tests: readonly Test[]): Page[] {
  const lines = tests.map(
    ({ test }) => `Test ${test}: trang ${testPages(test).start}–${testPages(test).end}`,
  );
  return [
    coverOf(book, 'Ba bài luyện tập'),
    { title: 'Mục lục', lines },
    advice,
    ...tests.flatMap(pagesOfTest),
  ];
}

/** The papers of a test that ends a course: its listening questions, then reading and writing. */
export function examPages(level: string, questions: readonly string[], count: number): Page[] {
  // Each question takes three lines: the numbered text, a rule of 40 underscores to write on, and
  // a gap.
  const lines = questions.flatMap((question, index) => [`${index + 1}. ${question}`, blank.repeat(4), '']);
  // `count` includes the listening page, so a count of 4 adds three exercise pages.
  return [
    { kicker: `${level} · Listening`, title: 'Listen and write', lines },
    ...times(count - 1, (index) => exercisePage(level, level.length, index)),
  ];
}

function answersOf({ test, parts }: Test): Page {
  // The letter is the answer's place among the choices. `indexOf` compares objects by identity, so
  // `answer` has to be one of the `choices` objects, not an equal copy.
  const lines = parts.flatMap((questions, part) => [
    `# Part ${part + 1}`,
    ...questions.map(
      ({ text, choices, answer }) => `${text}  ${'ABC'[choices.indexOf(answer)]}: ${answer.text}`,
    ),
    '',
  ]);
  return { kicker: `Test ${test} · Listening`, title: 'Answers', lines };
}

function markSheet(test: number): Page {
  const lines = times(5, (part) => `Part ${part + 1}:  ${blank}`);
  return {
    kicker: `Test ${test} · Listening`,
    title: 'Phiếu ghi kết quả',
    lines: [`Họ tên: ${blank}${blank}`, '', ...lines],
  };
}

/** The introduction and Part 1 share a page, and so do the last two Parts. */
function scriptOf({ book, test, tracks }: Test): Page[] {
  // A Test that is not listed as transcribed gets no tapescript pages, which leaves it two pages
  // in the key.
  if (!transcribed.some((row) => row.book === book && row.test === test)) return [];
  return [[0, 1], [2], [3], [4, 5]].map((parts) => ({
    kicker: `Test ${test} · Listening`,
    title: 'Tapescript',
    lines: tracks.filter(({ part }) => parts.includes(part)).flatMap(({ text }) => [...text.split('\n'), '']),
  }));
}

/** Three opening pages, then six for a Test: the tapescripts stand on the pages that their guides name. */
export function keyPages(book: number, tests: readonly Test[]): Page[] {
  // Test 1 starts on page 4, Test 2 on 10 and Test 3 on 16. This counts on six pages for each Test
  // before: the mark sheet, the answers and four of tapescript.
  const contents = {
    title: 'Mục lục',
    lines: tests.map(({ test }) => `Test ${test}: trang ${test * 6 - 2}`),
  };
  const pages = tests.flatMap((test) => [markSheet(test.test), answersOf(test), ...scriptOf(test)]);
  return [coverOf(book, 'Đáp án và lời bài nghe'), contents, advice, ...pages];
}
