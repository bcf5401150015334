/*
 * Prepares assignments for a learner's list: a loosely typed row is copied field by field into a
 * narrow shape, the ids for opening material are checked, and a failed load is turned into a
 * message. Nothing here throws on a bad field; wrong types become null, false or a default text.
 * Only a row without an id, or a request without both ids, gives null.
 */
import { fields, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { Assignment, ClassRecord } from '../../records';

/** What a learner's list keeps of an assignment: never its material, rubric or author. */
export interface LearnerAssignment {
  readonly id: Assignment['id'];
  readonly classId: ClassRecord['code'];
  readonly title: string;
  readonly instructions: string;
  readonly sessionNo: number | null;
  readonly dueAtMs: number | null;
  readonly maxScore: number | null;
  /**
   * Set by learnerAssignmentRow rather than read from the row, so callers must pass published
   * assignments only.
   */
  readonly status: 'published';
  readonly hasMaterial: boolean;
  readonly createdAtMs: number | null;
  readonly updatedAtMs: number | null;
  readonly publishedAtMs: number | null;
  readonly titleRedacted: boolean;
  readonly instructionsRedacted: boolean;
}

/**
 * Names each field instead of spreading the row, so a field added to the stored record does not
 * reach learners by itself.
 */
export function learnerAssignmentRow(row: Unread | null | undefined): LearnerAssignment | null {
  if (!row?.id) return null;
  return {
    id: text(row.id),
    classId: text(row.classId),
    title: text(row.title) || 'Bài tập',
    instructions: text(row.instructions),
    sessionNo: numberOrNull(row.sessionNo),
    dueAtMs: numberOrNull(row.dueAtMs),
    maxScore: numberOrNull(row.maxScore),
    status: 'published',
    hasMaterial: row.hasMaterial === true,
    createdAtMs: numberOrNull(row.createdAtMs),
    updatedAtMs: numberOrNull(row.updatedAtMs),
    publishedAtMs: numberOrNull(row.publishedAtMs),
    titleRedacted: row.titleRedacted === true,
    instructionsRedacted: row.instructionsRedacted === true,
  };
}

/**
 * Numbers sent as text become null and are not converted, while 0 is kept.
 */
function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' ? value : null;
}

/** The request that opens an assignment's material. */
export function assignmentLinkBody(
  classId: unknown,
  assignmentId: unknown,
): { classId: string; assignmentId: string } | null {
  const body = { classId: trimmed(classId), assignmentId: trimmed(assignmentId) };
  // An id of spaces is empty after trimming and makes the whole request null.
  return body.classId && body.assignmentId ? body : null;
}

/** What to tell a learner whose list of assignments did not load. */
export function assignmentListError(error: unknown): string {
  const { code: rawCode, message: rawMessage } = fields(error);
  // Firebase puts functions/ before its codes, so functions/permission-denied and
  // permission-denied are handled alike.
  const code = text(rawCode).replace(/^functions\//, '');
  const message = text(rawMessage);
  // The message is searched as well, for errors that name the cause only there.
  const says = (word: string) => code === word || message.toLowerCase().includes(word);
  if (says('permission-denied')) return 'Không mở được bài giao này';
  // cursor-loop is matched by code alone, and so is stale below, a word that could also occur in
  // an ordinary message.
  if (says('invalid-argument') || code === 'cursor-loop')
    return 'Danh sách bài giao không còn hợp lệ. Bấm Tải lại.';
  if (says('unauthenticated')) return 'Phiên đã hết. Đăng nhập lại.';
  if (code === 'stale') return 'Danh sách bài giao đã thay đổi. Bấm Tải lại.';
  // An unrecognised error shows its own message, and the general text appears only when that is
  // empty.
  return message || 'Không tải được bài giao. Bấm Tải lại.';
}
