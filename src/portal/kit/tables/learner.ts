/** The learners' menu and filters, and the invented learner whom the pages show where they have no real one. */
import type { PageKey, Tone } from '../../portal';

/**
 * The "19" in the label of `lmsPath` is plain text, not counted from `LMS_LEVELS`, so it has to be
 * changed by hand when a level is added or removed.
 */
export const LMS_NAV: readonly { readonly key: PageKey; readonly label: string }[] = [
  { key: 'lms', label: 'Tổng quan' },
  { key: 'adminSchedule', label: 'Lịch học' },
  { key: 'lmsPath', label: 'Lộ trình 19 khóa' },
  { key: 'lmsCourses', label: 'Khóa học của tôi' },
  { key: 'lmsProgress', label: 'Tiến độ & Chứng chỉ' },
];

/**
 * Apart from `all`, the keys are values of `SampleEnrolment.status`. The status `next` has no
 * filter of its own.
 */
export const LMS_FILTERS = [
  { key: 'all', label: 'Tất cả' },
  { key: 'active', label: 'Đang học' },
  { key: 'done', label: 'Đã hoàn thành' },
] as const;

/**
 * `level` is the code of the one active row in `LMS_ENROLL`, and the two have to change together.
 * `quizAvg` is text with a decimal comma, so `Number` would turn it into NaN.
 */
export const LMS_STUDENT = {
  name: 'Khánh Linh',
  initials: 'KL',
  code: 'HV-2026-0148',
  age: 14,
  level: 'WAY',
  streak: 12,
  hwDone: 11,
  hwTotal: 13,
  quizAvg: '7,4',
} as const;

export interface SampleEnrolment {
  readonly code: string;
  readonly status: 'active' | 'done' | 'next';
  /**
   * The number of sessions held so far, not to be confused with the status of the same name. Only
   * the active row has it.
   */
  readonly done?: number;
  readonly from?: string;
  readonly end?: string;
}

/**
 * The codes are those of `LMS_LEVELS`. The 13 sessions of WAY agree with the 13 entries of
 * `LMS_DAYS` that are not -1, and with the schedule, which goes on at session 14.
 */
export const LMS_ENROLL: readonly SampleEnrolment[] = [
  { code: 'WAY', status: 'active', done: 13, from: '05.08.2026' },
  { code: 'PREB', status: 'done', from: '02.04.2026', end: '28.06.2026' },
  { code: 'PREA', status: 'done', from: '06.01.2026', end: '12.03.2026' },
  { code: 'THRE', status: 'next' },
];

/** For `data-tone`: a ground and its ink. */
export type Toned<Texts extends string> = Readonly<Record<Texts, string> & { tone: Tone | 'ok' }>;

/**
 * Ready-made text that no clock moves on. T5, T7 and CN are Thursday, Saturday and Sunday, so
 * `day` and `date` have to be changed together.
 */
export const LMS_SCHEDULE: readonly Toned<'day' | 'date' | 'name' | 'time' | 'teacher'>[] = [
  {
    day: 'T5',
    date: '11',
    name: 'Waystage · Buổi 14',
    time: '19:00 – 20:30',
    teacher: 'Cô Thu Hà',
    tone: 'info',
  },
  {
    day: 'T7',
    date: '13',
    name: 'Waystage · Buổi 15 (thi thử Writing)',
    time: '19:00 – 20:30',
    teacher: 'Cô Thu Hà',
    tone: 'warn',
  },
  {
    day: 'CN',
    date: '14',
    name: 'Speaking club (tự chọn)',
    time: '09:00 – 10:00',
    teacher: 'Thầy Quang Huy',
    tone: 'ok',
  },
];

/** Bands of the nine-point scale. */
export const LMS_SKILLS = [
  { name: 'Nghe (Listening)', score: '4.5', pct: 50, color: 'var(--ql-teal)' },
  { name: 'Đọc (Reading)', score: '5.0', pct: 56, color: 'var(--ql-navy)' },
  { name: 'Viết (Writing)', score: '4.0', pct: 44, color: 'var(--ql-kids)' },
  { name: 'Nói (Speaking)', score: '4.0', pct: 44, color: 'var(--ql-sun-deep)' },
] as const;

/** -1 not yet held, 0 absent, 1 present, 2 present with the homework done. */
export const LMS_DAYS: readonly number[] = [
  2,
  2,
  1,
  2,
  2,
  1,
  0,
  2,
  2,
  1,
  2,
  2,
  1,
  ...Array.from({ length: 15 }, () => -1),
];

const completion = 'Chứng nhận hoàn thành khóa';

/**
 * Only the certificate not yet earned has `pct`. Its 46 is 13 sessions held out of the 28 in
 * `LMS_DAYS`: 13 / 28 = 0.464. It is written out, not calculated, so it does not follow a change
 * there.
 */
export const LMS_CERTS: readonly (Toned<'name' | 'kind' | 'meta'> &
  Readonly<{ earned: boolean; pct?: number }>)[] = [
  { name: 'IELTS Pre-A · CEFR A2', kind: completion, meta: 'Đạt ngày 12.03.2026', earned: true, tone: 'ok' },
  { name: 'IELTS Pre-B · CEFR B1', kind: completion, meta: 'Đạt ngày 28.06.2026', earned: true, tone: 'ok' },
  {
    name: 'IELTS Waystage · 4.5',
    kind: completion,
    meta: 'Cần bài thi cuối khóa. Số buổi đang cập nhật.',
    earned: false,
    pct: 46,
    tone: 'info',
  },
];
