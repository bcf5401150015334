import { isStaffRole } from '../../../common/centre/staff-role';
import { filled, isRecord, list, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import { stampMs } from '../../../common/time-stamp';
import type { ClassRecord, User } from '../../../records';
import { type AnyClass, type ClassFacts, classDetail, codeOf, programNameOf } from './classes';
import { type Account, type PersonRow, personRow, sortedByCode, sortedByName } from './people';

type TermState = 'live' | 'future' | 'ended';
type Uid = User['uid'] | null | undefined;

export interface StaffClassRow extends ClassFacts {
  readonly code: ClassRecord['code'];
  readonly programName: string;
  /** On classes that are taken over later. */
  readonly fromMs?: number | null;
}

export interface StaffRow extends PersonRow {
  readonly role: string;
  readonly classes: readonly StaffClassRow[];
  readonly classCount: number;
  readonly upcoming: readonly StaffClassRow[];
  readonly upcomingCount: number;
  readonly ended: readonly StaffClassRow[];
  readonly endedCount: number;
  /** Learner places, not persons: a learner in two classes of the same teacher counts twice. */
  readonly seatCount: number;
}

/**
 * Whether the teacher is on the class now. Once a class has terms, they alone decide, whatever its list of teachers
 * says. For display only: the server checks rights by its own clock.
 */
export function staffTermState(
  cls: AnyClass | null | undefined,
  uid: Uid,
  nowMs?: unknown,
): TermState | null {
  if (!cls || !uid) return null;
  const terms = cls.staffTerms;
  if (!isRecord(terms)) return list(cls.staffUids).includes(uid) ? 'live' : null;
  const term = Object.hasOwn(terms, uid) ? terms[uid] : null;
  if (!isRecord(term)) return null;
  const now = typeof nowMs === 'number' ? nowMs : Date.now();
  const from = stampMs(term.from);
  const until = stampMs(term.until);
  if (from !== null && now < from) return 'future';
  return until !== null && now >= until ? 'ended' : 'live';
}

function staffOf(cls: AnyClass): readonly User['uid'][] {
  return isRecord(cls.staffTerms) ? Object.keys(cls.staffTerms) : list(cls.staffUids).map(text);
}

function liveStaffCount(cls: AnyClass, nowMs: unknown): number {
  return staffOf(cls).filter((uid) => staffTermState(cls, uid, nowMs) === 'live').length;
}

type Duties = Readonly<Record<TermState, AnyClass[]>>;
const NO_DUTIES: Duties = { live: [], future: [], ended: [] };

/** The classes of every teacher, in one walk over the classes. */
function dutiesByStaff(classes: Rows<AnyClass>, nowMs: unknown): ReadonlyMap<User['uid'], Duties> {
  const duties = new Map<User['uid'], Duties>();
  for (const cls of filled(classes)) {
    for (const uid of new Set(staffOf(cls))) {
      const state = staffTermState(cls, uid, nowMs);
      if (!state) continue;
      const own = duties.get(uid) ?? { live: [], future: [], ended: [] };
      own[state].push(cls);
      duties.set(uid, own);
    }
  }
  return duties;
}

function dutiesOf(classes: Rows<AnyClass>, uid: Uid, nowMs: unknown): Duties {
  return dutiesByStaff(classes, nowMs).get(text(uid)) ?? NO_DUTIES;
}

function classRow(cls: AnyClass): StaffClassRow {
  return { code: codeOf(cls), programName: programNameOf(cls), ...classDetail(cls) };
}

function classRows(classes: readonly AnyClass[]): StaffClassRow[] {
  return sortedByCode(classes.map(classRow));
}

function upcomingRows(classes: readonly AnyClass[], uid: string): StaffClassRow[] {
  return sortedByCode(classes.map((cls) => ({ ...classRow(cls), fromMs: startOf(cls, uid) })));
}

function startOf(cls: AnyClass, uid: string): number | null {
  const term = isRecord(cls.staffTerms) ? cls.staffTerms[uid] : null;
  return isRecord(term) ? stampMs(term.from) : null;
}

export function classesOfStaff(classes: Rows<AnyClass>, uid: Uid, nowMs?: unknown): StaffClassRow[] {
  return classRows(dutiesOf(classes, uid, nowMs).live);
}

export function upcomingClassesOfStaff(classes: Rows<AnyClass>, uid: Uid, nowMs?: unknown): StaffClassRow[] {
  return upcomingRows(dutiesOf(classes, uid, nowMs).future, text(uid));
}

export function endedClassesOfStaff(classes: Rows<AnyClass>, uid: Uid, nowMs?: unknown): StaffClassRow[] {
  return classRows(dutiesOf(classes, uid, nowMs).ended);
}

export interface StopImpact {
  readonly classCount: number;
  readonly classes: readonly StaffClassRow[];
  readonly upcomingCount: number;
  readonly upcoming: readonly StaffClassRow[];
  /** Classes that would be left without a teacher. */
  readonly aloneCount: number;
  readonly alone: readonly StaffClassRow[];
  readonly seatCount: number;
  /** Someone with classes can't be stopped before these are handed over. */
  readonly blocked: boolean;
}

export function staffStopImpact(
  account: Account | null | undefined,
  classes: Rows<AnyClass>,
  nowMs?: unknown,
): StopImpact {
  const uid = text(account?.uid);
  const { live, future } = dutiesOf(classes, uid, nowMs);
  const current = classRows(live);
  const alone = classRows(live.filter((cls) => liveStaffCount(cls, nowMs) <= 1));
  return {
    classCount: live.length,
    classes: current,
    upcomingCount: future.length,
    upcoming: upcomingRows(future, uid),
    aloneCount: alone.length,
    alone,
    seatCount: seatsOf(current),
    blocked: live.length + future.length > 0,
  };
}

function seatsOf(rows: readonly StaffClassRow[]): number {
  return rows.reduce((sum, row) => sum + (row.seats ?? 0), 0);
}

/** The classes that stand on the account and those that the person really has may differ; shown, not repaired. */
export function staffClassMismatch(
  account: Account | null | undefined,
  classes: Rows<AnyClass>,
): { onlyListed: string[]; onlyReal: string[]; differs: boolean } {
  const listed = list(account?.classes).map(text);
  const real = classesOfStaff(classes, text(account?.uid)).map((row) => row.code);
  const onlyListed = listed.filter((code) => !real.includes(code));
  const onlyReal = real.filter((code) => !listed.includes(code));
  return { onlyListed, onlyReal, differs: onlyListed.length + onlyReal.length > 0 };
}

export function staffRows(accounts: Rows<Account>, classes: Rows<AnyClass>, nowMs?: unknown): StaffRow[] {
  const duties = dutiesByStaff(classes, nowMs);
  const staff = filled(accounts).filter(({ role }) => isStaffRole(role));
  const rows = staff.map((account) => {
    const person = personRow(account);
    const { live, future, ended } = duties.get(person.uid) ?? NO_DUTIES;
    const current = classRows(live);
    return {
      ...person,
      role: text(account.role),
      classes: current,
      classCount: live.length,
      upcoming: upcomingRows(future, person.uid),
      upcomingCount: future.length,
      ended: classRows(ended),
      endedCount: ended.length,
      seatCount: seatsOf(current),
    };
  });
  return sortedByName(rows);
}
