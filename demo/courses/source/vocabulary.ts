/*
 * Holds the word lists and the tongue-twisters of three programmes as plain data, with their
 * sounds in British and American English. scripts.ts turns each word into a short recording of its
 * own and each phrase into one recording that holds all its rounds. Only the word itself, or the
 * phrase's title, text and paces, decide what is recorded and under which name. Pictures, sounds,
 * topics and advice can be edited without recording anything again.
 */
import type { ProgramId } from '../../../src/records';

export interface WordSeries {
  readonly programId: ProgramId;
  /**
   * Unique only together with the programme: among the phrases, session 12 occurs in both P14 and
   * P16.
   */
  readonly sessionNo: number;
  readonly topic: string;
  readonly vietnamese: string;
  /** In teaching order. The American sounds stand only where they differ from the British. */
  readonly words: readonly (readonly [word: string, picture: string, uk: string, us?: string])[];
}

/**
 * Every series has twelve words. A word's spelling makes the name of its recording, so "wake up"
 * is found as "word-wake-up" and a respelled word needs a new take. Should a word stand in two
 * series, both would share one recording, as the key and the spoken text would be the same. The
 * picture is named separately because it need not match the word: wallet shows "purse" and
 * bookshelf shows "books".
 */
export const wordSeries: readonly WordSeries[] = [
  {
    programId: 'P14',
    sessionNo: 10,
    topic: 'Everyday objects',
    vietnamese: 'Đồ vật thường ngày',
    words: [
      ['key', 'key', 'kiː'],
      ['wallet', 'purse', 'ˈwɒlɪt', 'ˈwɑːlɪt'],
      ['umbrella', 'umbrella', 'ʌmˈbrelə'],
      ['glasses', 'glasses', 'ˈɡlɑːsɪz', 'ˈɡlæsɪz'],
      ['watch', 'watch', 'wɒtʃ', 'wɑːtʃ'],
      ['mobile phone', 'mobile-phone', 'ˌməʊbaɪl ˈfəʊn', 'ˌmoʊbl ˈfoʊn'],
      ['notebook', 'notebook', 'ˈnəʊtbʊk', 'ˈnoʊtbʊk'],
      ['backpack', 'backpack', 'ˈbækpæk'],
      ['scissors', 'scissors', 'ˈsɪzəz', 'ˈsɪzərz'],
      ['toothbrush', 'toothbrush', 'ˈtuːθbrʌʃ'],
      ['headphones', 'headphone', 'ˈhedfəʊnz', 'ˈhedfoʊnz'],
      ['battery', 'battery', 'ˈbætri', 'ˈbætəri'],
    ],
  },
  {
    programId: 'P14',
    sessionNo: 14,
    topic: 'Daily routines',
    vietnamese: 'Sinh hoạt hằng ngày',
    words: [
      ['wake up', 'alarm-clock', 'ˌweɪk ˈʌp'],
      ['take a shower', 'shower', 'ˌteɪk ə ˈʃaʊə', 'ˌteɪk ə ˈʃaʊər'],
      ['get dressed', 't-shirt', 'ˌɡet ˈdrest'],
      ['have breakfast', 'cooking', 'ˌhæv ˈbrekfəst'],
      ['brush my teeth', 'toothbrush', 'ˌbrʌʃ maɪ ˈtiːθ'],
      ['catch the bus', 'bus', 'ˌkætʃ ðə ˈbʌs'],
      ['go to school', 'school', 'ˌɡəʊ tə ˈskuːl', 'ˌɡoʊ tə ˈskuːl'],
      ['have lunch', 'bento-box', 'ˌhæv ˈlʌntʃ'],
      ['do my homework', 'memo', 'ˌduː maɪ ˈhəʊmwɜːk', 'ˌduː maɪ ˈhoʊmwɜːrk'],
      ['cook dinner', 'pot-of-food', 'ˌkʊk ˈdɪnə', 'ˌkʊk ˈdɪnər'],
      ['wash the dishes', 'sponge', 'ˌwɒʃ ðə ˈdɪʃɪz', 'ˌwɑːʃ ðə ˈdɪʃɪz'],
      ['go to bed', 'bed', 'ˌɡəʊ tə ˈbed', 'ˌɡoʊ tə ˈbed'],
    ],
  },
  {
    programId: 'P14',
    sessionNo: 21,
    topic: 'Holiday activities',
    vietnamese: 'Hoạt động kỳ nghỉ',
    words: [
      ['pack a suitcase', 'luggage', 'ˌpæk ə ˈsuːtkeɪs'],
      ['take the train', 'train', 'ˌteɪk ðə ˈtreɪn'],
      ['stay in a hotel', 'hotel', 'ˌsteɪ ɪn ə həʊˈtel', 'ˌsteɪ ɪn ə hoʊˈtel'],
      ['go camping', 'tent', 'ˌɡəʊ ˈkæmpɪŋ', 'ˌɡoʊ ˈkæmpɪŋ'],
      ['swim in the sea', 'water-wave', 'ˌswɪm ɪn ðə ˈsiː'],
      ['climb a mountain', 'mountain', 'ˌklaɪm ə ˈmaʊntən', 'ˌklaɪm ə ˈmaʊntn'],
      ['ride a bike', 'bicycle', 'ˌraɪd ə ˈbaɪk'],
      ['go fishing', 'fishing-pole', 'ˌɡəʊ ˈfɪʃɪŋ', 'ˌɡoʊ ˈfɪʃɪŋ'],
      ['visit a museum', 'classical-building', 'ˌvɪzɪt ə mjuˈziːəm'],
      ['take photos', 'camera', 'ˌteɪk ˈfəʊtəʊz', 'ˌteɪk ˈfoʊtoʊz'],
      ['buy presents', 'wrapped-gift', 'ˌbaɪ ˈpreznts'],
      ['send a postcard', 'postbox', 'ˌsend ə ˈpəʊstkɑːd', 'ˌsend ə ˈpoʊstkɑːrd'],
    ],
  },
  {
    programId: 'P15',
    sessionNo: 9,
    topic: 'Furniture',
    vietnamese: 'Đồ nội thất',
    words: [
      ['chair', 'chair', 'tʃeə', 'tʃer'],
      ['sofa', 'couch-and-lamp', 'ˈsəʊfə', 'ˈsoʊfə'],
      ['bed', 'bed', 'bed'],
      ['mirror', 'mirror', 'ˈmɪrə', 'ˈmɪrər'],
      ['cabinet', 'file-cabinet', 'ˈkæbɪnət'],
      ['bookshelf', 'books', 'ˈbʊkʃelf'],
      ['clock', 'mantelpiece-clock', 'klɒk', 'klɑːk'],
      ['television', 'desktop-computer', 'ˈtelɪvɪʒn'],
      ['picture', 'framed-picture', 'ˈpɪktʃə', 'ˈpɪktʃər'],
      ['bathtub', 'bathtub', 'ˈbɑːθtʌb', 'ˈbæθtʌb'],
      ['basket', 'basket', 'ˈbɑːskɪt', 'ˈbæskɪt'],
      ['light', 'light-bulb', 'laɪt'],
    ],
  },
];

export interface Phrase {
  readonly programId: ProgramId;
  readonly sessionNo: number;
  /**
   * Becomes the recording's name through slug(): "Six shy sheep" is stored as
   * "phrase-six-shy-sheep". It has to differ from the other titles.
   */
  readonly title: string;
  /**
   * Keep it on one line. spoken() makes an utterance of each line, and a second line would break
   * the match of one utterance to one round.
   */
  readonly text: string;
  /**
   * Carries its own slashes, unlike the sounds of the single words. The bar marks where the phrase
   * divides, which need not be at a comma.
   */
  readonly uk: string;
  /**
   * Always filled in, even where it equals the British, as in "Six shy sheep"; the word lists
   * leave it out in that case.
   */
  readonly us: string;
  readonly advice: string;
  /** The phrase is said once in every round; a pace of 1.5 takes half as long again as ordinary speech. */
  readonly rounds: readonly (readonly [label: string, pace: number])[];
}

/**
 * The rounds are heard in the order given, from slow to quick, inside one recording. "Fresh fried
 * fish" gives two utterances, at 1.5 and 1.05, and "Three thin thinkers" gives four, from 1.7 down
 * to 0.9, which is quicker than ordinary speech. The end times of the take follow the same order,
 * so the second one closes the second round. A label may be reworded freely, while a new pace or
 * another order calls for a new recording.
 */
export const phrases: readonly Phrase[] = [
  {
    programId: 'P14',
    sessionNo: 12,
    title: 'Fresh fried fish',
    text: 'Fresh fried fish for Fred, fresh fried fish for five friends.',
    uk: '/freʃ fraɪd fɪʃ fə fred | freʃ fraɪd fɪʃ fə faɪv frendz/',
    us: '/freʃ fraɪd fɪʃ fər fred | freʃ fraɪd fɪʃ fər faɪv frendz/',
    advice: 'Răng trên chạm môi dưới ở âm f; giữ âm sh ở cuối fresh và fish.',
    rounds: [
      ['Đọc chậm', 1.5],
      ['Đọc tự nhiên', 1.05],
    ],
  },
  {
    programId: 'P15',
    sessionNo: 4,
    title: 'Six shy sheep',
    text: 'Six shy sheep sit by the sea, six shy sheep see a ship.',
    uk: '/sɪks ʃaɪ ʃiːp sɪt baɪ ðə siː | sɪks ʃaɪ ʃiːp siː ə ʃɪp/',
    us: '/sɪks ʃaɪ ʃiːp sɪt baɪ ðə siː | sɪks ʃaɪ ʃiːp siː ə ʃɪp/',
    advice: 'Tròn môi ở âm sh, dẹt môi ở âm s; sheep dài hơn ship.',
    rounds: [
      ['Đọc chậm', 1.5],
      ['Đọc tự nhiên', 1.05],
    ],
  },
  {
    programId: 'P16',
    sessionNo: 12,
    title: 'Three thin thinkers',
    text: 'Three thin thinkers think of thirty things.',
    uk: '/θriː θɪn ˈθɪŋkəz | θɪŋk əv ˈθɜːti θɪŋz/',
    us: '/θriː θɪn ˈθɪŋkərz | θɪŋk əv ˈθɜːrti θɪŋz/',
    advice: 'Đặt đầu lưỡi giữa hai hàm răng rồi thổi nhẹ ở mỗi âm th.',
    rounds: [
      ['Rất chậm', 1.7],
      ['Đọc chậm', 1.4],
      ['Đọc tự nhiên', 1.1],
      ['Đọc nhanh', 0.9],
    ],
  },
];
