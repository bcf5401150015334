import { classStatusLabel } from '../../../common/centre/class-status';
import { numeric } from '../../../common/number';
import { filled, type Loose, list, type Rows } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { ClassRecord, Enrollment, User } from '../../../records';
import { type Account, accountsByUid } from './people';

export type AnyClass = Loose<ClassRecord> & { readonly id?: unknown };

/** What a class record says of itself; what it lacks stays empty, so that the screen can say so. */
export interface ClassFacts {
  readonly sched: string;
  readonly room: string;
  readonly size: number | null;
  readonly seats: number | null;
  readonly done: number | null;
  readonly logged: number | null;
  readonly status: string;
}

interface ClassListRow {
  readonly code: ClassRecord['code'];
  readonly id: ClassRecord['code'];
  readonly programId: string;
  readonly programName: string;
  readonly name: string;
  readonly sched: string;
  readonly room: string;
  readonly capacity: number | null;
  readonly staffUids: readonly User['uid'][];
  readonly staffNames: string;
  readonly seats: number;
  readonly status: string;
  readonly state: string;
}

export function codeOf(cls: AnyClass): ClassRecord['code'] {
  return text(cls.code) || text(cls.id);
}

export function programNameOf(cls: AnyClass | undefined): string {
  return text(cls?.programName) || text(cls?.programId);
}

export function classDetail(cls: AnyClass | null | undefined): ClassFacts {
  const number = (value: unknown) => (typeof value === 'number' ? value : null);
  return {
    sched: text(cls?.sched),
    room: text(cls?.room),
    size: number(cls?.capacity),
    seats: cls ? list(cls.studentUids).length : null,
    done: number(cls?.done),
    logged: number(cls?.logged),
    status: text(cls?.status),
  };
}

/**
 * Seats are counted from the server's figures where there are some, else from the enrolments, and only without
 * those from the class record.
 */
export function classListRows(
  classes: Rows<AnyClass>,
  accounts: Rows<Account>,
  enrolments?: Rows<Loose<Enrollment>>,
  seats?: Readonly<Record<ClassRecord['code'], number>> | null,
): ClassListRow[] {
  const known = accountsByUid(accounts);
  const enrolled = enrolments && activeByClass(enrolments);
  return filled(classes).map((cls) => {
    const code = codeOf(cls);
    const staffUids = list(cls.staffUids).map(text);
    const capacity = numeric(cls.capacity);
    const status = text(cls.status) || 'open';
    const counted = seats ?? enrolled;
    return {
      code,
      id: code,
      programId: text(cls.programId),
      programName: programNameOf(cls),
      name: programNameOf(cls) || code,
      sched: text(cls.sched),
      room: text(cls.room),
      capacity: Number.isFinite(capacity) && capacity > 0 ? capacity : null,
      staffUids,
      staffNames: staffUids.map((uid) => teacherName(known.get(uid))).join(', '),
      seats: counted ? (counted[code] ?? 0) : list(cls.studentUids).length,
      status,
      state: classStatusLabel(status),
    };
  });
}

function activeByClass(enrolments: Rows<Loose<Enrollment>>): Record<ClassRecord['code'], number> {
  const counts: Record<ClassRecord['code'], number> = {};
  for (const { classId, status } of filled(enrolments)) {
    if (status === 'active') counts[text(classId)] = (counts[text(classId)] ?? 0) + 1;
  }
  return counts;
}

/** Never the bare uid: it means nothing to the reader. */
function teacherName(account: Account | undefined): string {
  if (!account) return 'Đang tải tên giáo viên…';
  return text(account.name) || text(account.email) || 'Tài khoản chưa đặt tên';
}

export function filterClasses<T extends Partial<ClassListRow>>(
  rows: Rows<T>,
  filter: { readonly q?: unknown; readonly programId?: string; readonly status?: string },
): T[] {
  const q = fold(filter.q);
  return filled(rows).filter((row) => {
    if (filter.programId && row.programId !== filter.programId) return false;
    if (filter.status && row.status !== filter.status) return false;
    const searched = [row.code, row.programName, row.programId, row.sched, row.room, row.staffNames];
    return searched.some((value) => fold(value).includes(q));
  });
}
