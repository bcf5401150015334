/** What a small child does with the words of a lesson, page by page. */

import type { Card } from './print/cards';
import type { Page } from './print/pdf';
import type { ActivityKind, Topic } from './source/kindergarten';
import { round, times, type Word } from './source/word';

interface Material extends Pick<Topic, 'words' | 'sentence'> {
  readonly sightWords?: Readonly<Record<string, string>>;
}

/** One page of an activity that has `pages` of them. */
interface Turn {
  readonly index: number;
  readonly pages: number;
}

interface Activity {
  readonly label: string;
  readonly heading: string;
  /** For the adult beside the child. */
  readonly instruction: string;
  cards(material: Material, turn: Turn): Card[];
}

/** The words are dealt out over the activity's pages. */
function shareOf({ words }: Material, { index, pages }: Turn, most = 6): Word[] {
  const count = Math.min(most, Math.max(1, Math.round(words.length / pages)));
  return times(count, (place) => round(words, index * count + place));
}

const named = ({ text, picture }: Word, task?: Card['task']): Card => ({
  caption: text,
  pictures: [picture],
  task,
});

export const inSentence = (sentence: string, word: Word): Card => ({
  caption: sentence.replace('%', word.text),
  pictures: [word.picture],
});

export const activities: Readonly<Record<ActivityKind, Activity>> = {
  look: {
    label: 'Nhìn hình, gọi tên',
    heading: 'Look and say',
    instruction: 'Chỉ vào từng hình, đọc mẫu một lần rồi để con nhắc lại. Con nói được là khen ngay.',
    cards: (material, turn) => shareOf(material, turn).map((word) => named(word)),
  },
  say: {
    label: 'Nói cả câu',
    heading: 'Say the sentence',
    instruction: 'Đọc chậm cả câu, vừa đọc vừa chỉ từng từ. Lần thứ hai, dừng trước tên hình để con tự nói.',
    cards: (material, turn) => shareOf(material, turn).map((word) => inSentence(material.sentence, word)),
  },
  find: {
    label: 'Tìm đúng hình',
    heading: 'Listen and point',
    instruction: 'Đọc câu hỏi rồi để con chỉ vào hình đúng. Nếu con chỉ nhầm, gọi tên hình đó và hỏi lại.',
    cards: ({ words }, { index }) =>
      [index * 2, index * 2 + 1].map((asked) => ({
        caption: `Where is the ${round(words, asked).text}?`,
        pictures: times(3, (place) => round(words, asked + ((place + asked * 2 + 1) % 3)).picture),
      })),
  },
  count: {
    label: 'Đếm cùng con',
    heading: 'Count with me',
    instruction: 'Cùng con chạm vào từng hình và đếm bằng tiếng Anh: one, two, three, four, five.',
    cards: ({ words }, { index }) =>
      [index * 2, index * 2 + 1].map((asked) => ({
        caption: 'How many?',
        pictures: times(round([2, 4, 3, 5], asked), () => round(words, asked).picture),
      })),
  },
  colour: {
    label: 'Gọi tên và tô màu',
    heading: 'Colour and say',
    instruction: 'In trang này để con tô. Khi con tô xong một hình, hỏi con đó là hình gì và màu gì.',
    cards: (material, turn) => shareOf(material, turn).map((word) => named(word, 'colour')),
  },
  trace: {
    label: 'Luyện chữ theo nét',
    heading: 'Trace and read',
    instruction: 'Cho con đưa ngón tay theo nét chữ trước, rồi tô bằng bút chì trên bản in và đọc to.',
    cards: (material, turn) => shareOf(material, turn, 4).map((word) => named(word, 'trace')),
  },
  sight: {
    label: 'Đọc và viết từ quen',
    heading: 'Words we know',
    instruction: 'Đọc từng câu, để con tìm và chỉ vào từ quen trong câu; sau đó cho con viết từ ấy ra giấy.',
    cards: ({ words, sightWords = {} }, { index, pages }) =>
      index === pages - 1
        ? Object.keys(sightWords).map((word) => ({
            caption: `${word}  ${word}  ${word}`,
            pictures: [],
            task: 'trace',
          }))
        : Object.values(sightWords).map((sentence, place) =>
            inSentence(sentence, round(words, index * 3 + place)),
          ),
  },
};

const games: readonly (readonly [title: string, call: string])[] = [
  ['Clap and chant', '%, %, clap, clap, clap!'],
  ['Whisper and shout', 'Shh... %. Now loud: %!'],
  ['Stand up, sit down', 'Stand up when you hear "%"!'],
  ['Pass the card', 'Who has the %?'],
  ['Run and touch', 'Ready, steady... %!'],
];

/** A page for the whole class and its teacher, which the guided reading at home leaves out. */
export function gamePage({ words }: Material, page: number): Page {
  const [title, call] = round(games, page - 2);
  const { text, picture } = round(words, page - 2);
  return {
    kicker: 'Chơi cùng cô trên lớp',
    title,
    cards: [{ caption: call.replaceAll('%', text), pictures: [picture] }],
  };
}
