/** The learning path: four programme groups and their nineteen levels, in the order in which learners climb them. */
import type { Stage } from '../stage';

/**
 * Joins `Level.prog` to `ProgramGroup.key`. These are not the values of `Stage`: the first group
 * is `kinder` here and `kindergarten` there, so neither can stand in for the other.
 */
type GroupKey = 'kinder' | 'adventure' | 'discovery' | 'ielts';

interface ProgramGroup {
  readonly key: GroupKey;
  readonly name: string;
  readonly ages: string;
  /** For `data-stage`, which brings the three colours along. */
  readonly stage: Stage;
  /**
   * `accent`, `soft` and `dark` hold CSS `var()` references, which give a colour only where a
   * style sheet defines the property. Code cannot calculate with them as with a hex value.
   */
  readonly accent: string;
  readonly soft: string;
  readonly dark: string;
  readonly goal: string;
}

/**
 * Adventure and Discovery share `accent` and `dark`; of the three colours only `soft` tells them
 * apart, mint against teal tint. Each `key` has to stay unique, because `groupOf` takes the first
 * match.
 */
export const LMS_PROGRAMS: readonly ProgramGroup[] = [
  {
    key: 'kinder',
    name: 'Kindergarten',
    ages: '4 – 6 tuổi',
    stage: 'kindergarten',
    accent: 'var(--ql-kids)',
    soft: 'var(--ql-kids-soft)',
    dark: 'var(--ql-kids-ink)',
    goal: 'Nghe, nói và ghép âm, sẵn sàng học Starters',
  },
  {
    key: 'adventure',
    name: 'Adventure',
    ages: '6 – 9 tuổi',
    stage: 'adventure',
    accent: 'var(--ql-teal)',
    soft: 'var(--ql-mint)',
    dark: 'var(--ql-teal-ink)',
    goal: 'Hướng tới Starters và Movers',
  },
  {
    key: 'discovery',
    name: 'Discovery',
    ages: '9 – 12 tuổi',
    stage: 'discovery',
    accent: 'var(--ql-teal)',
    soft: 'var(--ql-teal-tint)',
    dark: 'var(--ql-teal-ink)',
    goal: 'Hướng tới Flyers, vững cả bốn kỹ năng',
  },
  {
    key: 'ielts',
    name: 'IELTS',
    ages: '12 tuổi trở lên',
    stage: 'ielts',
    accent: 'var(--ql-navy)',
    soft: 'var(--ql-navy-tint)',
    dark: 'var(--ql-navy-deep)',
    goal: 'Từ CEFR A2 tới IELTS 6.5+',
  },
];

export interface Level {
  readonly code: string;
  /**
   * Has to be a `key` of `LMS_PROGRAMS`, or `groupOf` finds no group for the level.
   */
  readonly prog: GroupKey;
  readonly name: string;
  readonly series: string;
  /**
   * Text with its unit, such as "108h", so it has to be parsed before any sum. Where `sessions` is
   * a number, the two agree on an hour and a half each: 108 / 72 and 72 / 48.
   */
  readonly hours: string;
  /** The IELTS courses declare no number. */
  readonly sessions: number | null;
  readonly goal: string;
  readonly books: string;
}

/**
 * What the levels of one group have in common, spread into each of them. `as const` keeps `prog`
 * the literal 'kinder'; widened to `string` it would no longer fit `GroupKey`.
 */
const kinder = {
  prog: 'kinder',
  hours: '108h',
  sessions: 72,
  books: 'Sách tranh, thẻ từ và bộ bài hát của trung tâm.',
} as const;
const adventure = {
  prog: 'adventure',
  hours: '72h',
  sessions: 48,
  books: 'Sách học, sách bài tập và truyện ngắn theo từng unit.',
} as const;
const discovery = {
  prog: 'discovery',
  hours: '72h',
  sessions: 48,
  books: 'Sách học, sách bài tập, sổ dự án và đề luyện theo chặng.',
} as const;
/**
 * `sessions` is null and not 0, so a reader has to handle the missing number before dividing by it
 * or showing it.
 */
const ielts = {
  prog: 'ielts',
  hours: '30h',
  sessions: null,
  books: 'Tập bài giảng bốn kỹ năng và bộ đề thi thử của trung tâm.',
} as const;
/**
 * Takes the place of the group's `books` in the last three IELTS levels.
 */
const booksToCome = 'Đang cập nhật.';

/**
 * Three, four, six and six levels, nineteen in all. The shared part is spread first, so that a
 * level's own members win: ADV says "45h" and keeps it, whereas a spread placed after it would put
 * back the "30h" of `ielts`. Codes have to be unique, since `levelOf` stops at the first match.
 */
export const LMS_LEVELS: readonly Level[] = [
  {
    ...kinder,
    code: 'KA',
    name: 'Kindergarten A',
    series: 'Kindergarten · Unit 1 – 9',
    goal: 'Bước đầu tới Starters',
  },
  {
    ...kinder,
    code: 'KB',
    name: 'Kindergarten B',
    series: 'Kindergarten · Unit 10 – 18',
    goal: 'Nền cho Starters',
  },
  {
    ...kinder,
    code: 'KC',
    name: 'Kindergarten C',
    series: 'Kindergarten · Unit 19 – 27',
    goal: 'Sẵn sàng học Starters',
  },
  {
    ...adventure,
    code: 'A1',
    name: 'Adventure A1',
    series: 'Adventure 1 · Unit 1 – 6',
    goal: 'Starters, chặng đầu',
  },
  {
    ...adventure,
    code: 'A2',
    name: 'Adventure A2',
    series: 'Adventure 1 · Unit 7 – 12',
    goal: 'Hoàn thành Starters',
  },
  {
    ...adventure,
    code: 'A3',
    name: 'Adventure A3',
    series: 'Adventure 2 · Unit 1 – 6',
    goal: 'Movers, chặng đầu',
  },
  {
    ...adventure,
    code: 'A4',
    name: 'Adventure A4',
    series: 'Adventure 2 · Unit 7 – 12',
    goal: 'Hoàn thành Movers',
  },
  {
    ...discovery,
    code: 'B1',
    name: 'Discovery B1',
    series: 'Discovery 1 · Unit 1 – 4',
    goal: 'Flyers, bước khởi động',
  },
  {
    ...discovery,
    code: 'B2',
    name: 'Discovery B2',
    series: 'Discovery 1 · Unit 5 – 8',
    goal: 'Flyers, vững từ vựng',
  },
  {
    ...discovery,
    code: 'B3',
    name: 'Discovery B3',
    series: 'Discovery 2 · Unit 1 – 4',
    goal: 'Flyers Listening',
  },
  {
    ...discovery,
    code: 'B4',
    name: 'Discovery B4',
    series: 'Discovery 2 · Unit 5 – 8',
    goal: 'Flyers Reading & Writing',
  },
  {
    ...discovery,
    code: 'B5',
    name: 'Discovery B5',
    series: 'Discovery 3 · Unit 1 – 4',
    goal: 'Flyers Speaking',
  },
  {
    ...discovery,
    code: 'B6',
    name: 'Discovery B6',
    series: 'Discovery 3 · Unit 5 – 8',
    goal: 'Hoàn thành Flyers',
  },
  { ...ielts, code: 'PREA', name: 'IELTS Pre-A', series: 'IELTS nền tảng · Unit 1 – 7', goal: 'CEFR A2' },
  { ...ielts, code: 'PREB', name: 'IELTS Pre-B', series: 'IELTS nền tảng · Unit 8 – 14', goal: 'CEFR B1' },
  {
    ...ielts,
    code: 'WAY',
    name: 'IELTS Waystage 4.5',
    series: 'IELTS luyện thi · Unit 1 – 6',
    goal: 'IELTS 4.5',
  },
  {
    ...ielts,
    code: 'THRE',
    name: 'IELTS Threshold 5.0',
    series: 'IELTS luyện thi · Unit 7 – 12',
    goal: 'IELTS 5.0',
    books: booksToCome,
  },
  {
    ...ielts,
    code: 'VANT',
    name: 'IELTS Vantage 5.5',
    series: 'IELTS nâng cao · Unit 1 – 6',
    goal: 'IELTS 5.5',
    books: booksToCome,
  },
  {
    ...ielts,
    code: 'ADV',
    name: 'IELTS Advanced 6.5+',
    series: 'IELTS nâng cao · Unit 7 – 14',
    goal: 'IELTS 6.5+',
    hours: '45h',
    books: booksToCome,
  },
];

/**
 * Takes `unknown`, so a value from a record or an address can be passed unchecked. The comparison
 * is strict: 'WAY' finds its level, while 'way', null and a number give undefined.
 */
export const levelOf = (code: unknown): Level | undefined => LMS_LEVELS.find((level) => level.code === code);

/**
 * Accepts the result of `levelOf` as it is. For an undefined level `level?.prog` is undefined,
 * which equals no `key`, so the answer is undefined as well and nothing is thrown.
 */
export const groupOf = (level: Level | undefined): ProgramGroup | undefined =>
  LMS_PROGRAMS.find(({ key }) => key === level?.prog);
