/** The rows of a course's plan. */
import type { CatalogSession } from '../../../curriculum-tables';

export type Lesson = CatalogSession;

/** "71-72" is 71; a supplementary row has none. */
export function numberOf({ no = '' }: Lesson): number | null {
  return /^\d/.test(no) ? Number.parseInt(no, 10) : null;
}

const wordsOf = ({ unit = '', sb = '' }: Lesson) => `${unit} ${sb}`;

export const isMilestone = (lesson: Lesson): boolean =>
  /mock test|thi cuối khóa|chữa mock|speaking (\+ w )?test/i.test(wordsOf(lesson));

export function badgeOf(lesson: Lesson): string {
  if (isMilestone(lesson)) return 'Kiểm định';
  if (/kiểm tra 15/i.test(wordsOf(lesson))) return "Kiểm tra 15'";
  return numberOf(lesson) === null ? 'Bổ trợ' : '';
}

export const within = (lessons: readonly Lesson[], place: number): number =>
  Math.max(0, Math.min(place, lessons.length - 1));

/** The place of the lesson that follows so many sessions. */
export function nextPlace(lessons: readonly Lesson[], done: number): number {
  const place = lessons.findIndex((lesson) => numberOf(lesson) === done + 1);
  return place >= 0 ? place : within(lessons, done);
}
