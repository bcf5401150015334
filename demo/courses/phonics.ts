/** The phonics book of the kindergarten course. Every unit is also handed out as an excerpt. */

import { activities, gamePage, inSentence } from './activities';
import type { Card } from './print/cards';
import type { Page } from './print/pdf';
import { letterWords, phonicsUnits } from './source/kindergarten';
import { round, type Word, words } from './source/word';
import type { Lesson, Step } from './study-guides';

interface Unit extends Lesson {
  /** As the excerpt's file name has it. */
  readonly topic: string;
  readonly title: string;
  readonly words: readonly Word[];
}

/**
 * The percent sign marks where a word of the unit goes. Each line becomes one card.
 */
const story = ['Mimi sees the %.', 'Then she sees the %.', 'Hello, %!', 'Goodbye, %!'];

const wordsOf = (letter: string): Word[] => words(letterWords[letter] ?? '');

/**
 * The topic steers the result: one that starts with Review gives a review, one that ends with
 * Story gets a fifth page and a step for it.
 */
function unitOf(sessionNo: number, letters: readonly string[], topic: string): Unit {
  const isReview = topic.startsWith('Review');
  // Review-2 becomes "Review 2"; the letters A and B become "Aa and Bb".
  const title = isReview
    ? topic.replace('-', ' ')
    : letters.map((one) => one + one.toLowerCase()).join(' and ');
  // A review takes just the first word of each letter, an ordinary unit takes them all.
  const own = letters.flatMap((letter) => (isReview ? wordsOf(letter).slice(0, 1) : wordsOf(letter)));
  const material = { words: own, sentence: '' };
  // A review has two cards to trace, all capitals and all small letters. Otherwise each letter has
  // two cards of its own, so A and B make four, each with the letter four times.
  const traced = isReview
    ? [letters.join(' '), letters.join(' ').toLowerCase()]
    : letters.flatMap((one) => [one, one.toLowerCase()]).map((one) => `${one}  ${one}  ${one}  ${one}`);
  const page = (heading: string, cards: readonly Card[]): Page => ({ kicker: title, title: heading, cards });
  // The order is fixed: cover, game, sounds, tracing. The steps name pages 3 and 4 and the notice
  // names page 2, so a page put in between would make those numbers wrong.
  const pages: Page[] = [
    { kicker: 'Phonics · Kindergarten A', title, cover: own.slice(0, 4).map(({ picture }) => picture) },
    gamePage(material, 2),
    page(
      'Say the sound',
      own.map(({ text, picture }) => ({ caption: text, pictures: [picture] })),
    ),
    page(
      'Trace and say',
      traced.map((caption) => ({ caption, pictures: [], task: 'trace' })),
    ),
  ];
  const steps: Step[] = [
    {
      label: 'Đọc âm và từ',
      page: 3,
      instruction: 'Đọc âm của chữ trước, rồi đọc cả từ. Để con chỉ vào chữ ấy trong từng từ.',
    },
    { label: 'Luyện chữ hoa, chữ thường', page: 4, instruction: activities.trace.instruction },
  ];
  // Page and step are added together, after the first four pages, which makes the story page 5 as
  // the step says.
  if (topic.endsWith('Story')) {
    pages.push(
      page(
        'Story time',
        story.map((line, index) => inSentence(line, round(own, index))),
      ),
    );
    steps.push({
      label: 'Đọc truyện cùng con',
      page: 5,
      instruction: 'Đọc truyện theo từng tranh; đến tên hình thì dừng lại để con nói tiếp.',
    });
  }
  const notes = {
    noticeTitle: 'Chưa có âm mẫu đi kèm sách',
    notice:
      'Con xem hình, đọc từ và luyện chữ được ngay. Âm mẫu và bài vè ở trang 2 con nghe cùng cô trên lớp.',
  };
  const advice =
    'Sách chưa có tệp âm thanh. Nếu chưa chắc cách đọc một âm, bố mẹ hỏi cô trước khi đọc mẫu cho con.';
  return { sessionNo, topic, title, words: own, format: 'sheet', pages, steps, notes, advice };
}

/** A review takes up the letters since the review before. */
export function phonicsBook(): Unit[] {
  // Carried from one unit to the next, so the result depends on the order of the entries.
  // Object.entries gives whole-number keys in ascending order, which here is the order of the
  // sessions.
  let learnt: string[] = [];
  let reviews = 0;
  return Object.entries(phonicsUnits).map(([session, unit]) => {
    // A unit is written as its letters, with a plus sign for a story: AB+ gives the letters A and
    // B and the topic Letters-A-B-and-Story. A unit without letters is a review.
    const letters = [...unit.replace('+', '')];
    if (letters.length === 0) {
      reviews += 1;
      const review = unitOf(Number(session), learnt, `Review-${reviews}`);
      learnt = [];
      return review;
    }
    learnt = [...learnt, ...letters];
    const topic = [
      letters.length > 1 ? 'Letters' : 'Letter',
      ...letters,
      ...(unit.endsWith('+') ? ['and-Story'] : []),
    ];
    return unitOf(Number(session), letters, topic.join('-'));
  });
}
