/*
 * Checks an assignment form, turns it into the record to store, and gives the keys and filters for
 * later updates and queries. The checks return the first refusal as text, or null when the form
 * may go on. `buildCreateAssignment` doesn't run them itself, so `checkAssignment` has to come
 * first: otherwise a bad scale or due date is stored as null without a word.
 */
import { newId } from '../../common/id';
import { numeric } from '../../common/number';
import { fields } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { Assignment, User } from '../../records';
import { parseMaxScore } from './points';

/** An assignment as the form gives it, ready to store. Only a form that passed `checkAssignment` has a scale. */
type AssignmentWrite = Omit<Assignment, 'id' | 'publishedAtMs' | 'maxScore'> & {
  readonly maxScore: number | null;
};

export function newAssignmentId(): Assignment['id'] {
  return newId('a', 6);
}

/**
 * The limit is tested before rounding down: 2.9 becomes 2, but 0.5 is refused and never becomes
 * session 0.
 */
export function parseSessionNo(raw: unknown): number | null {
  const no = numeric(raw);
  return Number.isFinite(no) && no >= 1 ? Math.floor(no) : null;
}

/** The due instant of a date-time text; without an offset it means the time of the device at hand. */
export function parseDueAt(raw: unknown): number | null {
  const instant = Date.parse(trimmed(raw));
  return Number.isNaN(instant) ? null : instant;
}

export function checkAssignment(payload: unknown): string | null {
  const form = fields(payload);
  if (!trimmed(form.title)) return 'Nhập tiêu đề bài giao.';
  if (!trimmed(form.classId)) return 'Chọn lớp được phân công.';
  if (parseMaxScore(form.maxScore) === null) return 'Thang điểm từ 1 đến 100. Không quy đổi sang IELTS.';
  // Compared with undefined and null because a band of 0 is still a band and must be refused.
  if (form.ieltsBand !== undefined && form.ieltsBand !== null) return 'Không quy đổi điểm sang IELTS.';
  const { dueAt } = form;
  // An empty due date is allowed; `parseDueAt` later turns it into null.
  if (dueAt && typeof dueAt !== 'number' && parseDueAt(dueAt) === null) return 'Hạn nộp không hợp lệ.';
  return null;
}

/**
 * Instructions are asked for last and only here, so a draft can be saved without them.
 */
export function checkPublishAssignment(data: unknown): string | null {
  const refusal = checkAssignment(data);
  if (refusal) return refusal;
  return trimmed(fields(data).instructions) ? null : 'Thêm hướng dẫn trước khi phát hành.';
}

/**
 * The status is fixed: a form that sends "published" still gives a draft.
 */
export function buildCreateAssignment(payload: unknown, uid: User['uid']): AssignmentWrite {
  const form = fields(payload);
  return {
    title: trimmed(form.title),
    instructions: trimmed(form.instructions),
    classId: trimmed(form.classId),
    sessionNo: parseSessionNo(form.sessionNo),
    dueAtMs: parseDueAt(form.dueAt),
    maxScore: parseMaxScore(form.maxScore),
    rubric: trimmed(form.rubric),
    materialId: trimmed(form.materialId),
    status: 'draft',
    byUid: uid,
  };
}

/**
 * These are names of stored fields, hence `dueAtMs` and not the form's `dueAt`.
 */
export function allowedAssignmentUpdateKeys(): string[] {
  return [
    'title',
    'instructions',
    'sessionNo',
    'dueAtMs',
    'maxScore',
    'rubric',
    'materialId',
    'status',
    'byUid',
    'updatedAt',
  ];
}

export function immutableAssignmentKeys(): string[] {
  return ['classId'];
}

export function publishedAssignmentFilters(classId: unknown): { classId: string; status: 'published' } {
  return { classId: text(classId), status: 'published' };
}

/**
 * Has no status condition, so drafts match too, unlike in `publishedAssignmentFilters`.
 */
export function staffAssignmentFilters(classId: unknown): { classId: string } {
  return { classId: text(classId) };
}
