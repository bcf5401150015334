/*
 * Shapes and selects materials for learners and parents. Filters describe the two lists to ask
 * for, class materials and personal reports, and served rows are then rebuilt as opaque ones or
 * copied field by field through a list of permitted names. The class selection accepts both shapes
 * and checks status, kind and owner again, so it doesn't depend on the filters having been
 * applied. Input is taken as unknown or loose and is normalised here.
 */
import { isClassKind, isStaffKind, materialKindIds } from '../../common/centre/material-kinds';
import { numeric } from '../../common/number';
import { fields, filled, type Loose, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, Material, MaterialKind, ProgramId, User } from '../../records';

export const ENROLLED_LIST_KINDS: readonly MaterialKind[] = materialKindIds.filter(isClassKind);

/** A class material as learners and parents get it: they open it by `ref` and never receive the stored record. */
export interface LearnerMaterial {
  readonly ref: string;
  /**
   * Holds the same value as ref, so code that looks rows up by id works with opaque rows too.
   */
  readonly id: string;
  readonly classId: ClassRecord['code'];
  readonly title: string;
  readonly titleRedacted: boolean;
  readonly kind: string;
  readonly sessionNos: readonly number[];
  readonly sessionNo: number | null;
  /**
   * The sessions after the first: [3, 7] gives sessionNo 3 and [7] here.
   */
  readonly alsoSessionNos: readonly number[];
  readonly released: boolean;
  /** Why it is not released yet. */
  readonly reason: string;
  readonly mode: 'url' | 'file';
  readonly contentType: string;
  readonly fileSize: number;
  readonly status: 'published';
  readonly visibility: 'enrolled';
  readonly sourceType: Material['sourceType'];
  /**
   * Tells the two shapes of a LearnerRow apart; the release label and the class selection both
   * branch on it.
   */
  readonly opaque: true;
}

/** A row of a learner's list: a `LearnerMaterial`, or a record without what is for staff. */
export type LearnerRow = Loose<LearnerMaterial & Material>;

/**
 * The kinds are copied into a new array, so a caller that changes its filter leaves the shared
 * constant as it was.
 */
export function enrolledListFilters(classId: unknown): {
  classId: string;
  status: 'published';
  visibility: 'enrolled';
  kindIn: MaterialKind[];
} {
  return {
    classId: text(classId),
    status: 'published',
    visibility: 'enrolled',
    kindIn: [...ENROLLED_LIST_KINDS],
  };
}

export function personalListFilters(
  classId: unknown,
  studentUid: unknown,
): {
  visibility: 'personal';
  studentUid: string;
  status: 'published';
  kind: 'progressReport';
  classId: string;
  isTemplate: false;
} {
  return {
    visibility: 'personal',
    studentUid: text(studentUid),
    status: 'published',
    kind: 'progressReport',
    classId: text(classId),
    isTemplate: false,
  };
}

/**
 * A list of what may pass, not of what is removed: a field newly added to the record stays hidden
 * from learners until it is named here.
 */
const publicFields = [
  ...['id', 'kind', 'title', 'programId', 'classId', 'sessionNo', 'status', 'visibility', 'sourceType'],
  ...['storagePath', 'url', 'fileSize', 'contentType', 'sourceId', 'studentUid', 'isTemplate'],
  ...['templateLabel', 'alsoSessionNos', 'sessionsExplicit'],
];

/** A copy without what is for staff: description, file name, source note, author and times. */
export function publicMaterialRow<Row extends object>(
  row: Row | null | undefined,
): Partial<Row> | null | undefined {
  if (!row) return row;
  const copy: Partial<Row> = {};
  for (const field of publicFields) {
    const value: unknown = Reflect.get(row, field);
    // Missing fields stay missing instead of appearing as undefined; null, false and empty text
    // are copied as they are.
    if (value !== undefined) Reflect.set(copy, field, value);
  }
  return copy;
}

/**
 * The uid can be read only after ok has been checked, so a refused user can't be taken for a
 * learner.
 */
type LearnerScope =
  | { readonly ok: true; readonly studentUid: User['uid'] }
  | { readonly ok: false; readonly reason: 'role' | 'staff' | 'child' };

/** Whose materials the signed-in user may list as a learner or a parent. */
export function learnerMaterialScope(user: Loose<User> | null | undefined): LearnerScope {
  switch (user?.role) {
    case 'gv':
    case 'admin':
      return { ok: false, reason: 'staff' };
    case 'hv':
      return { ok: true, studentUid: text(user.uid) };
    case 'ph':
      // A parent has no materials of their own: until a child is selected there is no uid to list
      // for.
      if (!user.selectedStudentUid) return { ok: false, reason: 'child' };
      return { ok: true, studentUid: text(user.selectedStudentUid) };
    default:
      return { ok: false, reason: 'role' };
  }
}

/**
 * Each field is rebuilt from the served value, so extra fields are not passed on. Status and
 * visibility are constants, whatever the server sent. A row that isn't an object of the expected
 * shape still yields a complete result.
 */
export function opaqueMaterialRow(served: unknown, classId?: unknown): LearnerMaterial {
  const row = fields(served);
  const ref = text(row.ref);
  const sessionNos = sessionNumbers(row.sessionNos);
  // Only a strict true opens the material; a missing or odd value leaves it closed.
  const released = row.released === true;
  const isLink = row.mode === 'url';
  return {
    ref,
    id: ref,
    classId: text(classId) || text(row.classId),
    title: text(row.title),
    titleRedacted: row.titleRedacted === true,
    kind: text(row.kind),
    sessionNos,
    sessionNo: sessionNos[0] ?? null,
    alsoSessionNos: sessionNos.slice(1),
    released,
    reason: released ? '' : text(row.reason),
    mode: isLink ? 'url' : 'file',
    contentType: isLink ? '' : text(row.contentType),
    fileSize: !isLink && typeof row.fileSize === 'number' ? row.fileSize : 0,
    status: 'published',
    visibility: 'enrolled',
    sourceType: isLink ? 'url' : 'upload',
    opaque: true,
  };
}

function sessionNumbers(value: unknown): readonly number[] {
  const numbers = list(value).map(numeric);
  // Duplicates go after the conversion, so 7 and '7' count as one. The Set keeps the served order,
  // which makes the first valid number, not the smallest, the main session. NaN fails the integer
  // test.
  return [...new Set(numbers)].filter((no) => Number.isInteger(no) && no >= 1 && no <= 500);
}

/** Why a material can't be opened yet, in the words shown beside it. */
export function learnerReleaseLabel(row: LearnerRow | null | undefined): string {
  // Rows that aren't opaque get no label, because the release state belongs to the opaque shape.
  if (!row?.opaque || row.released) return '';
  if (row.reason === 'no-session') return 'Chưa gắn buổi';
  if (row.reason === 'not-scheduled') return 'Buổi chưa có lịch hợp lệ';
  const sessions = list(row.sessionNos).join(', ');
  return sessions ? `Mở sau buổi ${sessions}` : 'Chưa mở';
}

export function learnerListMeta(row: LearnerRow | null | undefined): string {
  if (row?.visibility === 'personal') return 'Báo cáo cá nhân';
  const sessions = list(row?.sessionNos).join(', ') || text(row?.sessionNo);
  return sessions ? `Buổi ${sessions}` : '';
}

export function learnerRowsForClass<Row extends LearnerRow>(
  rows: Rows<Row>,
  classId: unknown,
  programId?: ProgramId | null,
  studentUid?: User['uid'] | null,
): Row[] {
  // Without this a blank request would match the rows whose own class is blank.
  if (!classId) return [];
  return filled(rows).filter((row) => {
    if (text(row.classId) !== text(classId) || row.status !== 'published') return false;
    // Stands before the opaque branch, so staff kinds and templates are dropped in either shape.
    if (isStaffKind(row.kind) || row.isTemplate === true) return false;
    // A `LearnerMaterial` names no programme.
    if (row.opaque) return row.visibility === 'enrolled';
    // Programmes are compared only when both sides name one; a row without a programme stays in.
    if (programId && row.programId && row.programId !== programId) return false;
    // The learner must be given, or a missing uid on both sides would count as a match.
    if (row.visibility === 'personal') return !!studentUid && row.studentUid === studentUid;
    return row.visibility === 'enrolled';
  });
}
