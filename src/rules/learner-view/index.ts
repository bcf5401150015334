/** Whose data the learner pages show to whom, and which of it. */

import { numeric } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { collapsed, text } from '../../common/text';
import { initials } from '../../common/words';
import type { User } from '../../records';

type Maybe<T> = T | null | undefined;
/** A role as the page has it: anything but the four roles counts as none. */
type AnyRole = Maybe<string>;
type Uid = Maybe<User['uid']>;

export interface Identity {
  readonly name: string;
  readonly code: string;
  readonly initials: string;
}

export interface PickerUser {
  readonly uid: User['uid'];
  readonly name: string;
  readonly email: string;
}

/**
 * A missing name becomes a question mark before initials are taken. The dash is for a name that
 * has text but yields no initials, such as one of spaces.
 */
export function initialsOf(name: unknown): string {
  return initials(text(name) || '?') || '—';
}

/**
 * Keeps learners who have a uid and are not explicitly inactive; a missing active flag passes. The
 * name falls back to the email, then to the uid, so a picker entry always has something to show.
 */
export function learnerUsers(users: Rows<Loose<User>>): PickerUser[] {
  return filled(users)
    .filter((user) => user.role === 'hv' && user.active !== false && text(user.uid))
    .map((user) => ({
      uid: text(user.uid),
      name: text(user.name) || text(user.email) || text(user.uid),
      email: text(user.email),
    }));
}

export function adminNeedsPick(role: AnyRole, viewUid: Uid): boolean {
  return role === 'admin' && !viewUid;
}

/**
 * Loading lasts until classes arrive or an error is set. After an error without classes this and
 * adminViewReady are both false, so the caller has to handle that state separately.
 */
export function adminViewLoading(
  role: AnyRole,
  viewUid: Uid,
  viewClasses: unknown,
  viewErr?: unknown,
): boolean {
  return role === 'admin' && Boolean(viewUid) && !isPresent(viewClasses) && !viewErr;
}

export function adminViewReady(role: AnyRole, viewUid: Uid, viewClasses: unknown): boolean {
  return role === 'admin' && Boolean(viewUid) && isPresent(viewClasses);
}

/**
 * An empty list is present: a learner without classes has loaded, which a plain truth test on
 * other empty values would blur.
 */
function isPresent(value: unknown): boolean {
  return value !== null && value !== undefined;
}

/**
 * hvReady matters only to hv. Every role but hv goes through adminViewReady, which is false unless
 * the role is admin.
 */
export function liveLearnerPortal(
  role: AnyRole,
  hvReady: unknown,
  viewUid: Uid,
  viewClasses: unknown,
): boolean {
  return role === 'hv' ? Boolean(hvReady) : adminViewReady(role, viewUid, viewClasses);
}

/**
 * An administrator gets no sample even before choosing a learner; adminNeedsPick covers that
 * moment.
 */
export function useSampleLearner(role: AnyRole): boolean {
  return role !== 'hv' && role !== 'admin';
}

export function canSubmitWork(role: AnyRole): boolean {
  return role === 'hv';
}

/**
 * Each role reads only its own field, so a uid left in another field is ignored. An empty string
 * means there is no learner to show.
 */
export function subjectUid(
  role: AnyRole,
  opts?: Maybe<{ readonly hvUid?: Uid; readonly phChild?: Uid; readonly viewUid?: Uid }>,
): User['uid'] {
  if (role === 'hv') return opts?.hvUid || '';
  if (role === 'ph') return opts?.phChild || '';
  // For other roles the bracket is false, which the last operand turns into an empty string.
  return (role === 'admin' && opts?.viewUid) || '';
}

/**
 * Without a uid there is nothing to count. For ph the uid alone is enough, while hv and admin each
 * depend on their own live flag.
 */
export function useSubjectStats(role: AnyRole, liveHv: unknown, liveLms: unknown, uid: Uid): boolean {
  if (!uid) return false;
  if (role === 'hv') return Boolean(liveHv);
  return role === 'ph' || (role === 'admin' && Boolean(liveLms));
}

export function classesForLearnerPortal<T>(
  role: AnyRole,
  hvClasses: Maybe<readonly T[]>,
  viewUid: Uid,
  viewClasses: Maybe<readonly T[]>,
): readonly T[] {
  if (role === 'hv') return hvClasses ?? [];
  // The uid is required along with the list, so classes still held after the choice is cleared are
  // not shown.
  return (role === 'admin' && viewUid && viewClasses) || [];
}

export function headerIdentity(opts: {
  readonly role: AnyRole;
  readonly authUser?: Maybe<Loose<User>>;
  readonly viewUser?: Maybe<Loose<User>>;
  readonly sample?: Maybe<Partial<Identity>>;
}): Identity {
  const { role, authUser, viewUser, sample } = opts;
  if (role === 'hv') {
    const name = text(authUser?.name);
    return { name, code: text(authUser?.email), initials: initialsOf(name) };
  }
  if (role === 'admin') {
    const name = text(viewUser?.name);
    // The test is on the name, not the uid. Entries made by learnerUsers pass it, because their
    // name is never empty.
    if (!name) return { name: 'Chưa chọn học viên', code: 'Chọn hồ sơ thật để xem', initials: '—' };
    return { name, code: text(viewUser?.email) || text(viewUser?.uid), initials: initialsOf(name) };
  }
  return {
    name: text(sample?.name),
    code: text(sample?.code),
    initials: sample?.initials || initialsOf(sample?.name),
  };
}

export function rowsForStudent<T extends { readonly studentUid?: unknown }>(
  rows: Rows<T>,
  studentUid: Uid,
): T[] {
  // Without this an empty uid would match rows whose studentUid is empty as well.
  if (!studentUid) return [];
  return filled(rows).filter((row) => row.studentUid === studentUid);
}

/** The mark of a lesson row in the learning path. Live data marks its rows by what was recorded instead. */
export function distributionRowState(
  live: unknown,
  opts: {
    readonly enroll?: Maybe<{ readonly status?: unknown }>;
    readonly seq?: unknown;
    /**
     * Compared strictly with the next number, so null can never be marked now.
     */
    readonly num?: number | null;
    readonly done?: unknown;
  },
): 'idle' | 'lock' | 'done' | 'now' {
  if (live) return 'idle';
  if (!opts.enroll) return 'lock';
  // A finished enrolment marks every row done, whatever its seq or the count.
  if (opts.enroll.status === 'done') return 'done';
  const done = numeric(opts.done) || 0;
  // With done at 3, rows up to seq 3 are done. Of the later ones only number 4 is now; the rest
  // are locked.
  if ((numeric(opts.seq) || 0) <= done) return 'done';
  return opts.num === done + 1 ? 'now' : 'lock';
}

/** Course plans were written for teachers; a line with one of these is no text for learners. */
const STAFF_WORDS = [
  'mock test',
  'thi cuối khóa',
  'chữa mock',
  'speaking + w test',
  'speaking test',
  'each student',
  'teacher',
  'write down',
  'trợ giảng',
];
/**
 * Counted after whitespace is collapsed. A longer line is left out, since half a sentence would
 * not help.
 */
const LONGEST_LINE = 90;

/**
 * Unit and line are searched as one lower-case text, so a phrase split between them is found too.
 * The entries of STAFF_WORDS must therefore be lower case, or they would never match. Only the
 * line is returned, never the unit.
 */
export function learnerSessionLine(row: Maybe<{ readonly unit?: unknown; readonly sb?: unknown }>): string {
  const line = collapsed(row?.sb);
  const searched = `${text(row?.unit)} ${line}`.toLowerCase();
  const isForStaff = STAFF_WORDS.some((words) => searched.includes(words));
  return isForStaff || line.length > LONGEST_LINE ? '' : line;
}

/**
 * Pairs with nextReq: a token taken for request 5 no longer matches once the counter stands at 6.
 * The comparison is strict, so the text 5 does not equal the number.
 */
export function isCurrentReq(token: unknown, current: unknown): boolean {
  return token === current;
}

export function nextReq(current: unknown): number {
  return (numeric(current) || 0) + 1;
}
