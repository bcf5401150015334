/** The attendance sheet: what is stored, and over it what the teacher has entered since. */
import { entryOf, mapped } from '../../../common/record';
import { text } from '../../../common/text';
import type { AttendanceMark } from '../../../provider/contract';
import type { AttendanceCode, User } from '../../../records';
import type { Learner } from '../class-context';

type ByLearner<Value> = Readonly<Record<User['uid'], Value>>;

export interface Entry {
  readonly status: AttendanceCode | '';
  readonly note: string;
}

export const unmarked: Entry = { status: '', note: '' };

export interface Sheet {
  readonly gvAttBase: ByLearner<Entry>;
  /** Only what was entered, so that reading the stored sheet again can't take any of it away. */
  readonly attend: ByLearner<AttendanceCode>;
  readonly gvAttNote: ByLearner<string>;
}

export const marks: readonly AttendanceCode[] = ['present', 'late', 'excused', 'absent'];

const codeOf = (status: unknown) => globalThis.OEProgressOps?.canonStatus(status) ?? '';

export const markLabel = (status: string): string =>
  globalThis.OEProgressOps?.statusLabel(status) || 'Chưa điểm danh';

export function gvAttStateOf(records: ByLearner<AttendanceMark>): ByLearner<Entry> {
  return mapped(records, ({ status, note }) => ({ status: codeOf(status), note: text(note) }));
}

/**
 * The sheet as it is stored now. Under what was entered stays what the teacher had in view, so that the save finds a
 * colleague's mark there; but not for those whom it has already told of.
 */
export function baseAfter(
  sheet: Sheet,
  records: ByLearner<AttendanceMark>,
  told: readonly User['uid'][] = [],
): Sheet['gvAttBase'] {
  const entered = Object.keys({ ...sheet.attend, ...sheet.gvAttNote }).filter((uid) => !told.includes(uid));
  const seen = entered.map((uid) => [uid, entryOf(sheet.gvAttBase, uid) ?? unmarked] as const);
  return { ...gvAttStateOf(records), ...Object.fromEntries(seen) };
}

function lineOf(
  { gvAttBase, attend, gvAttNote }: Sheet,
  uid: User['uid'],
): Entry & { readonly differs: boolean } {
  const base = entryOf(gvAttBase, uid) ?? unmarked;
  const status = entryOf(attend, uid) ?? base.status;
  const note = entryOf(gvAttNote, uid) ?? base.note;
  return { status, note, differs: status !== base.status || note !== base.note };
}

/** A comment without a mark can't be saved, and a sample learner never counts. */
export function sheetOf(sheet: Sheet, learners: readonly Learner[]) {
  return learners.map((learner) => {
    const { status, note, differs } = lineOf(sheet, learner.uid);
    const isMarked = status !== '' && learner.attend === undefined;
    return {
      ...learner,
      status: status || codeOf(learner.attend),
      note,
      isMarked,
      isChanged: isMarked && differs,
    };
  });
}

export function tallyOf(rows: Readonly<ReturnType<typeof sheetOf>>) {
  return {
    total: rows.filter(({ attend }) => attend === undefined).length,
    marked: rows.filter(({ isMarked }) => isMarked).length,
    changed: rows.filter(({ isChanged }) => isChanged).length,
  };
}

/** Here a comment without a mark counts too: it would be lost. */
export function hasInput(sheet: Sheet): boolean {
  return Object.keys({ ...sheet.attend, ...sheet.gvAttNote }).some((uid) => lineOf(sheet, uid).differs);
}

/** What stays entered once these rows are stored: all others, and those that were changed again meanwhile. */
export function enteredAfter(
  sheet: Sheet,
  saved: readonly (Entry & Pick<User, 'uid'>)[],
): Omit<Sheet, 'gvAttBase'> {
  const settled = saved.filter(({ uid, status, note }) => {
    const now = lineOf(sheet, uid);
    return now.status === status && now.note === note;
  });
  const without = <Value>(column: ByLearner<Value>) =>
    Object.fromEntries(Object.entries(column).filter(([uid]) => !settled.some((row) => row.uid === uid)));
  return { attend: without(sheet.attend), gvAttNote: without(sheet.gvAttNote) };
}
