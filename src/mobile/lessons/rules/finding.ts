/** Finding one's way among the lessons: by search, by previous and next, by the bookmark. */

import { fields, filled, type Rows } from '../../../common/record';
import { fold } from '../../../common/text';
import type { SignedUser } from '../../../provider/contract';
import type { LessonGroup } from './groups';
import { classNameOf, isLessonNumber, kindergarten, type LessonClass } from './material';

type Lesson = Pick<LessonGroup, 'classId' | 'lesson'>;

/**
 * Both ends belong to the range; a single number has from equal to to.
 */
export interface Range {
  readonly from: number;
  readonly to: number;
}

/** "12" and "buổi 12" ask for that lesson, never for a 12 somewhere in a title. */
export function matchesQuery(lesson: string, search: string, query: string): boolean {
  // Runs of spaces become one, so extra spaces in a query do not matter. The pattern below is
  // written for folded text, hence "buoi".
  const plain = (words: string) => fold(words).replace(/\s+/g, ' ');
  const number = /^(?:buoi ?)?(\d+)$/.exec(plain(query))?.[1];
  if (number === undefined) return plain(search).includes(plain(query));
  // Compared as numbers, so "012" finds lesson 12.
  return isLessonNumber(lesson) && Number(lesson) === Number(number);
}

export interface Availability {
  readonly classId: string;
  readonly className: string;
  readonly total: number;
  readonly available: number;
  readonly missing: readonly number[];
  readonly ranges: readonly Range[];
}

const total = 72;

export function lessonAvailability(
  allowed: readonly Lesson[],
  classes: Rows<LessonClass>,
  classId = '',
): Availability[] {
  // An empty classId asks for all classes of this programme.
  return filled(classes)
    .filter(({ id, programId }) => programId === kindergarten && (!classId || id === classId))
    .map((ofClass) => {
      const present = new Set(numberedOf(allowed, ofClass.id).map(({ lesson }) => Number(lesson)));
      const missing = Array.from({ length: total }, (_, index) => index + 1).filter((no) => !present.has(no));
      // Counted from the gaps, not from the size of the set, so a lesson numbered above the total
      // adds nothing.
      const available = total - missing.length;
      return {
        classId: ofClass.id,
        className: classNameOf(ofClass),
        total,
        available,
        missing,
        ranges: runsOf(missing),
      };
    });
}

/**
 * A start has no number just before it and an end none just after. Because the input rises, the
 * first start belongs to the first end, and so on: 2, 3, 4, 7 has starts 2, 7 and ends 4, 7,
 * giving 2–4 and 7–7.
 */
function runsOf(rising: readonly number[]): Range[] {
  const starts = rising.filter((number) => !rising.includes(number - 1));
  const ends = rising.filter((number) => !rising.includes(number + 1));
  return starts.map((from, index) => ({ from, to: ends[index] ?? from }));
}

/**
 * General and personal groups drop out. The filter makes a new array, so sorting leaves the
 * caller's order alone; comparing as numbers puts 10 after 9.
 */
function numberedOf<Group extends Lesson>(allowed: readonly Group[], classId: string): Group[] {
  return allowed
    .filter((group) => group.classId === classId && isLessonNumber(group.lesson))
    .sort((a, b) => Number(a.lesson) - Number(b.lesson));
}

export interface Navigation {
  readonly previous: Lesson | null;
  readonly next: Lesson | null;
  /** From 1. */
  readonly position: number;
  readonly count: number;
  /** The lessons without material between this one and the next. */
  readonly skipped: Range | null;
}

export function lessonNavigation(
  allowed: readonly Lesson[],
  classId: string,
  lesson: string | number,
): Navigation | null {
  const numbered = numberedOf(allowed, classId);
  const index = numbered.findIndex((group) => group.lesson === String(lesson));
  // A lesson that is not among the numbered ones of the class, such as `general`, has no
  // neighbours to offer.
  if (!classId || index < 0) return null;
  const next = numbered[index + 1] ?? null;
  // From 5 to 8 the gap is 6–7; from 5 to 6 it would be 6–5, and so none. After the last lesson
  // the end is NaN, the comparison is false, and skipped is null.
  const gap = { from: Number(lesson) + 1, to: Number(next?.lesson) - 1 };
  const skipped = gap.from <= gap.to ? gap : null;
  return {
    previous: numbered[index - 1] ?? null,
    next,
    position: index + 1,
    count: numbered.length,
    skipped,
  };
}

type Actor = Partial<Pick<SignedUser, 'uid' | 'role' | 'active' | 'selectedStudentUid'>> | null | undefined;

/** The lesson last opened: one for a learner, and one for each child of a parent. */
export function createResumeStore(
  storage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>,
  actor: () => Actor,
) {
  return {
    save(classId: string, lesson: string | number, allowed: readonly LessonGroup[]): boolean {
      // The user is asked for at each call, so once a parent selects another child, the bookmark
      // of that child is used.
      const key = bookmarkKey(actor());
      const group = markable(allowed, classId, lesson);
      if (!key || !group) return false;
      try {
        storage.setItem(key, JSON.stringify({ classId: group.classId, lesson: group.lesson }));
        return true;
      } catch {
        // Storage may be full or refused; the caller learns only that nothing was saved.
        return false;
      }
    },

    /** A lesson that is no longer allowed is forgotten. */
    get(allowed: readonly LessonGroup[]): LessonGroup | null {
      const key = bookmarkKey(actor());
      try {
        const stored = key && storage.getItem(key);
        if (!stored) return null;
        const { classId, lesson } = fields(JSON.parse(stored));
        const group = markable(allowed, classId, lesson);
        if (!group) storage.removeItem(key);
        return group ?? null;
      } catch {
        // Stored text that is not valid JSON ends here as well, and stays until a later save
        // replaces it.
        return null;
      }
    },
  };
}

/**
 * An empty key means no bookmark: another role, a parent without a selected child, or a user whose
 * active is false. An undefined active passes. The ids are joined as a JSON array, so two
 * different sets of them cannot run together into one key.
 */
function bookmarkKey(user: Actor): string {
  const learner = user?.role === 'ph' ? user.selectedStudentUid : user?.role === 'hv' ? user.uid : '';
  if (!user?.uid || user.active === false || !learner) return '';
  return `quilo-material-resume-v1:${encodeURIComponent(JSON.stringify([user.uid, user.role, learner]))}`;
}

/**
 * Takes unknown values because get passes whatever was stored. The group must still be allowed and
 * have at least one ready material, and a `personal` group is not accepted.
 */
function markable(
  allowed: readonly LessonGroup[],
  classId: unknown,
  lesson: unknown,
): LessonGroup | undefined {
  if (!classId || (lesson !== 'general' && !isLessonNumber(lesson))) return undefined;
  return allowed.find(
    (group) => group.classId === classId && group.lesson === String(lesson) && group.readyCount > 0,
  );
}
