/** The 72 sessions of Kindergarten A. */

import { type Word, words } from './word';

/**
 * The first item of each entry in a Plan. "sight" is tied to a second table: the four sessions
 * whose plans contain it, 21, 41, 62 and 65, are the very ones that have an entry in sightWords.
 * Add or remove the two together. None of the usual plans contains it, so a session with sight
 * words needs a plan of its own.
 */
export type ActivityKind = 'look' | 'say' | 'find' | 'count' | 'colour' | 'trace' | 'sight';

/** An activity and its pages. The pages between activities are for the class's songs and games. */
type Plan = readonly (readonly [kind: ActivityKind, page: number, endPage?: number])[];

export interface Topic {
  readonly title: string;
  /**
   * A name in its own right, not always a translation of the title: session 21 is "Show what you
   * know" in English but "Ôn tập chặng 1" here. Change one without expecting the other to follow
   * word for word.
   */
  readonly vietnamese: string;
  /** The lesson's sentence; % stands for one of its words. */
  readonly sentence: string;
  /**
   * From four to seven in each topic, with seven in sessions 1, 21, 41 and 70. The same word may
   * come back in a later session with another second part, as book=closed-book in session 1 and
   * book=open-book in session 58, so a word's text alone does not identify an entry.
   */
  readonly words: readonly Word[];
}

/**
 * Takes four strings in a fixed order, so the compiler will not notice two that are swapped. The
 * list is parsed by words() while the module loads. Commas part the entries and spaces do not,
 * which is why "fire engine" can stand as one word. The session number is not passed in: it lives
 * only in the key of topics, and moving a topic means changing that key, along with any plan,
 * sight words or practice that refer to it.
 */
const topic = (title: string, vietnamese: string, sentence: string, list: string): Topic => ({
  title,
  vietnamese,
  sentence,
  words: words(list),
});

/** By session. */
export const topics: Readonly<Record<number, Topic>> = {
  1: topic(
    'Hello, classroom!',
    'Lớp học của con',
    'This is my %.',
    'book=closed-book, pencil, bag=backpack, crayon, chair, ruler=straight-ruler, school',
  ),
  2: topic('My toys', 'Đồ chơi', 'I like my %.', 'ball=basketball, kite, teddy=teddy-bear, robot'),
  4: topic(
    'Shapes',
    'Hình khối',
    'I can see a %.',
    'circle=red-circle, square=blue-square, star, heart=heart-suit',
  ),
  5: topic('In my school bag', 'Đồ dùng học tập', 'Here is my %.', 'pen, notebook, crayon, brush=paintbrush'),
  7: topic(
    'My family',
    'Gia đình',
    'I love my %.',
    'mum=woman-light, dad=man-light, sister=girl-light, brother=boy-light',
  ),
  8: topic('My face', 'Khuôn mặt', 'Touch your %.', 'eye, ear=ear-light, nose=nose-light, mouth'),
  10: topic(
    'My body',
    'Cơ thể',
    'Shake your %.',
    'hand=raised-hand-light, foot=foot-light, leg=leg-light, arm=flexed-biceps-light',
  ),
  11: topic('Pets', 'Thú cưng', 'I have a %.', 'cat, dog, fish, rabbit'),
  13: topic('The toy shop', 'Cửa hàng đồ chơi', 'A %, please.', 'car=automobile, drum, balloon, yo-yo'),
  14: topic('Fruit', 'Trái cây', 'Yummy %!', 'apple=red-apple, banana, orange=tangerine, mango'),
  16: topic('On the farm', 'Nông trại', 'Hello, little %!', 'cow, pig, duck, horse'),
  17: topic('Breakfast', 'Bữa sáng', 'I want my %.', 'egg, sandwich, milk=glass-of-milk, juice=beverage-box'),
  19: topic('My clothes', 'Quần áo', 'Put on your %.', 'hat=womans-hat, shirt=t-shirt, dress, coat'),
  21: topic(
    'Show what you know',
    'Ôn tập chặng 1',
    'I can see a %.',
    'ball=basketball, pencil, cat, banana, duck, star, hat=womans-hat',
  ),
  22: topic('At the zoo', 'Vườn thú', 'Look at the %!', 'lion, monkey, elephant, zebra'),
  23: topic(
    'The weather',
    'Thời tiết',
    'Here comes the %.',
    'sun, cloud=cloud-with-rain, rainbow, snow=snowflake',
  ),
  25: topic('On the road', 'Xe cộ', 'I go by %.', 'bus, bike=bicycle, taxi, train'),
  26: topic('My home', 'Ngôi nhà', 'This is our %.', 'house, door, window, bed'),
  28: topic('Vegetables', 'Rau củ', 'Wash the %.', 'carrot, tomato, potato, cucumber'),
  29: topic(
    'In the garden',
    'Khu vườn',
    'I can see a %.',
    'flower=tulip, tree=deciduous-tree, leaf=maple-leaf, mushroom',
  ),
  31: topic('Tiny animals', 'Con vật tí hon', 'Look, a little %!', 'ant, bee=honeybee, butterfly, snail'),
  32: topic('Bath time', 'Giờ tắm', 'I need my %.', 'soap, sponge, toothbrush, bath=bathtub'),
  34: topic(
    'Happy birthday!',
    'Sinh nhật',
    'Here is your %.',
    'cake=birthday-cake, candle, present=wrapped-gift, balloon',
  ),
  35: topic('Under the sea', 'Dưới biển', 'The % can swim.', 'whale, crab, octopus, dolphin'),
  37: topic('Make music', 'Âm nhạc', 'I can play the %.', 'drum, guitar, piano=musical-keyboard, trumpet'),
  38: topic(
    'At the table',
    'Bàn ăn',
    'Pass the %, please.',
    'spoon, bowl=bowl-with-spoon, cup=cup-with-straw, teapot',
  ),
  40: topic(
    'At the beach',
    'Bãi biển',
    'I found a %.',
    'shell=spiral-shell, crab, boat=sailboat, bucket, coconut',
  ),
  41: topic(
    'Half-way check',
    'Đánh giá giữa khóa',
    'It is a %.',
    'lion, bus, carrot, house, drum, flower=tulip, whale',
  ),
  43: topic(
    'In the sky',
    'Bầu trời',
    'Look up at the %.',
    'moon=crescent-moon, star, plane=airplane, rocket, bird',
  ),
  44: topic('In the forest', 'Khu rừng', 'The % is hiding.', 'bear, fox, owl, deer'),
  46: topic('Snack time', 'Bữa phụ', 'Can I have a %?', 'cookie, pear, peach, cupcake'),
  47: topic(
    'Helpers on wheels',
    'Xe giúp mọi người',
    'Here comes the %.',
    'fire engine, ambulance, tractor, truck=delivery-truck',
  ),
  49: topic('At the pond', 'Bên bờ ao', 'The % likes water.', 'frog, duck, turtle, swan'),
  50: topic(
    'The playground',
    'Sân chơi',
    'I like the %.',
    'slide=playground-slide, scooter=kick-scooter, ball=basketball, skateboard',
  ),
  52: topic('Cold days', 'Ngày lạnh', 'Where is my %?', 'scarf, coat, boot=hiking-boot, umbrella'),
  53: topic(
    'Our town',
    'Phố của con',
    'We go to the %.',
    'school, shop=convenience-store, hospital, park=fountain',
  ),
  55: topic('Birds', 'Các loài chim', 'The % has wings.', 'parrot, penguin, peacock, chick=baby-chick'),
  56: topic('Summer fruit', 'Trái cây mùa hè', 'Cut the %.', 'watermelon, pineapple, lemon, strawberry'),
  58: topic(
    'Good night',
    'Chúc ngủ ngon',
    'Good night, %!',
    'moon=crescent-moon, teddy=teddy-bear, book=open-book, clock=alarm-clock',
  ),
  59: topic(
    'Tet is coming',
    'Ngày Tết',
    'Look at the %!',
    'lantern=red-paper-lantern, blossom=cherry-blossom, envelope=red-envelope, dragon',
  ),
  61: topic('Big animals', 'Con vật to lớn', 'The % is big.', 'giraffe, hippo=hippopotamus, camel, tiger'),
  62: topic(
    'We play together',
    'Cùng chơi',
    'We play with a %.',
    'ball=basketball, kite, puzzle=puzzle-piece, robot',
  ),
  64: topic('A picnic', 'Dã ngoại', 'I have a %.', 'basket, sandwich, banana, tent'),
  65: topic('Off we go!', 'Lên đường', 'We go by %.', 'boat=sailboat, plane=airplane, bus, helicopter'),
  67: topic('Story friends', 'Bạn trong truyện', 'I read about a %.', 'castle, crown, dragon, unicorn'),
  68: topic('I can read', 'Con đọc được câu', 'I see a %.', 'cat, pig, bus, hat=womans-hat'),
  70: topic(
    'Look what I can do!',
    'Đánh giá cuối khóa',
    'I can see a %.',
    'dog, kite, frog, rocket, cake=birthday-cake, train, bear',
  ),
};

/** The last three sessions share one oral test. */
export const finalSessions = [70, 71, 72];

/**
 * Both have a plan of their own and seven words. Session 21 is also a review with seven words, yet
 * it is not counted here. Sessions 71 and 72 are missing because they belong to the test of
 * session 70, as finalSessions says; they have no topic either. Together the topics, the phonics
 * units, the three practices and these two sessions cover 1 to 72 with no number used twice.
 */
export const assessments = [41, 70];

/**
 * Sessions 62 and 65 share this one plan, so an edit changes both. The sight pages must go on
 * starting at 14: the practices of sessions 63 and 66 send the child back to page 14 of the
 * session before, which is this page. An entry with one number, like the colouring on 12, covers a
 * single page.
 */
const withSightWords: Plan = [
  ['look', 3, 4],
  ['say', 5, 6],
  ['find', 8, 9],
  ['count', 10, 11],
  ['colour', 12],
  ['sight', 14, 15],
];

/** Sessions that are not named here take one of the usual plans in turn. */
export const plans: Readonly<Record<number, Plan>> = {
  1: [
    ['find', 4],
    ['look', 9, 15],
    ['say', 19, 24],
    ['colour', 25],
  ],
  5: [
    ['look', 1],
    ['colour', 2],
    ['trace', 3],
  ],
  21: [
    ['look', 2],
    ['say', 3, 7],
    ['find', 8, 10],
    ['count', 11, 14],
    ['sight', 15, 17],
    ['colour', 18],
    ['trace', 19, 21],
  ],
  40: [
    ['look', 1],
    ['count', 2],
    ['colour', 3],
  ],
  41: [
    ['look', 2],
    ['find', 3, 5],
    ['count', 6, 7],
    ['say', 8, 12],
    ['sight', 13, 15],
    ['colour', 16],
    ['trace', 17, 18],
  ],
  43: [
    ['look', 4, 5],
    ['find', 6],
    ['say', 9, 13],
    ['colour', 14],
  ],
  62: withSightWords,
  65: withSightWords,
  68: [
    ['trace', 3, 4],
    ['say', 6, 7],
    ['colour', 8],
  ],
  70: [
    ['look', 2],
    ['say', 3, 7],
    ['find', 8, 11],
    ['count', 12, 13],
    ['trace', 18],
  ],
};

/**
 * Of the 47 sessions with a topic, ten are named in plans and the other 37 draw on these three.
 * Their order matters, because the sessions take them in turn: inserting or moving a plan gives
 * many sessions other pages. Each has something the others lack, with colouring only in the first,
 * tracing only in the second and counting only in the third. Page numbers refer to the session's
 * own sheets, so a plan fits only sessions laid out that way.
 */
export const usualPlans: readonly Plan[] = [
  [
    ['look', 3, 4],
    ['say', 5, 6],
    ['find', 7],
    ['colour', 9],
  ],
  [
    ['look', 2, 3],
    ['find', 4, 5],
    ['trace', 7, 8],
  ],
  [
    ['look', 3, 4],
    ['say', 5, 6],
    ['count', 7, 8],
  ],
];

/** Little words that are known at sight, and sentences to find them in. */
export const sightWords: Readonly<Record<number, Readonly<Record<string, string>>>> = {
  21: { I: 'I see a %.', my: 'It is my %.', a: 'Look, a %!' },
  41: { the: 'Look at the %.', is: 'It is a %.', can: 'I can see a %.' },
  62: { you: 'Do you have a %?', we: 'We have a %.' },
  65: { go: 'We go by %.', do: 'Do you see the %?', some: 'I take some toys on the %.' },
};

/** Sessions without a file: they go back to a page of the session before. */
export const practices = [
  {
    sessionNo: 63,
    page: 14,
    label: 'Đọc và viết you/we',
    note: 'Cùng con đọc và tìm you, we trong bài trước. Dùng giấy khi con muốn luyện viết.',
  },
  {
    sessionNo: 66,
    page: 14,
    label: 'Đọc và viết go/do/some',
    note: 'Cùng con đọc và tìm go, do, some trong bài trước. Dùng giấy khi con muốn luyện viết.',
  },
  {
    sessionNo: 69,
    page: 3,
    label: 'Đọc câu và luyện chữ',
    note: 'Buổi này không có phiếu riêng. Cùng con đọc lại và tô các từ của Buổi 68.',
  },
];

/** The units of the phonics book by session: its letters, with a plus where a story follows; no letters for a review. */
export const phonicsUnits: Readonly<Record<number, string>> = {
  3: 'A',
  6: 'B',
  9: 'C+',
  12: 'DE',
  15: 'F+',
  18: '',
  20: 'GH',
  24: 'IJ',
  27: 'KL+',
  30: '',
  33: 'MN',
  36: 'OP',
  39: 'QR+',
  42: '',
  45: 'S',
  48: 'TU',
  51: 'VW',
  54: 'X',
  57: 'YZ+',
  60: '',
};

/**
 * Keyed by the single capitals that make up phonicsUnits, so "KL+" leads to K and L; the plus has
 * no entry here and must be taken off before a lookup. The sizes are matched to the units: a
 * letter taught alone has four words and a letter taught in a pair has two, which gives every unit
 * four. X is heard inside or at the end of its words, not at the start. These are still plain
 * lists, not yet parsed by words() as the topics are.
 */
export const letterWords: Readonly<Record<string, string>> = {
  A: 'apple=red-apple, ant, ambulance, axe',
  B: 'ball=basketball, bus, banana, bed',
  C: 'cat, car=automobile, cake=birthday-cake, cow',
  D: 'dog, duck',
  E: 'egg, elephant',
  F: 'fish, fox, frog, flower=tulip',
  G: 'goat, guitar',
  H: 'horse, house',
  I: 'insect=lady-beetle, ink=fountain-pen',
  J: 'juice=beverage-box, jeans',
  K: 'kite, key',
  L: 'lion, lemon',
  M: 'monkey, moon=crescent-moon',
  N: 'nut=peanuts, nose=nose-light',
  O: 'octopus, otter',
  P: 'pig, pear',
  Q: 'queen=princess-light, question=red-question-mark',
  R: 'rabbit, rocket',
  S: 'sun, snake, socks, star',
  T: 'tiger, tent',
  U: 'umbrella, up=up-arrow',
  V: 'van=minibus, volcano',
  W: 'watch, watermelon',
  X: 'fox, box=package, ox, axe',
  Y: 'yo-yo, yarn',
  Z: 'zebra, zero=keycap-0',
};
