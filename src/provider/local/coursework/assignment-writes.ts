/*
 * Saves and publishes assignments, grades and progress reports for staff. Each operation first
 * checks the right to the class and to what is already stored, then turns form values into stored
 * ones, and hands the record to `save` or `changeRecord`, which check the role again. Dates of
 * publication come from the publication helpers, which are given the stored record so that an
 * earlier date can be kept.
 */
import { finite } from '../../../common/number';
import type { Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { Failure, refusal } from '../core/failure';
import { publication, publishedSince } from '../core/publication';
import {
  changeRecord,
  type Owned,
  plain,
  recordWriteAllowed,
  save,
  staffRoles,
  typedNumbers,
} from '../core/writing';

/** Assignments, grades and progress reports. */
export function assignmentOperations(core: Core) {
  const { rights, store } = core;

  // A key with nothing stored is not foreign, so new records pass; only an existing record that
  // the user may not write counts.
  const isForeign = (collection: Owned, id: unknown): boolean =>
    store.get(collection, text(id)) !== undefined && !recordWriteAllowed(core, collection, text(id));

  return {
    async saveAssignment(payload) {
      const form = plain(payload);
      // The stored record is checked apart from the form's class: otherwise a form naming an own
      // class could take over another teacher's assignment.
      if (isForeign('assignments', form.id)) throw refusal('Không có quyền nội dung demo.');
      if (!rights.canClass(form.classId)) throw refusal('Không có quyền lớp demo.');
      const stored = store.get('assignments', text(form.id));
      const isHandedIn = () => store.entries('submissions').some(([, work]) => work.assignmentId === form.id);
      // The class may change until work has been handed in. Submissions are searched only when the
      // class really differs.
      if (stored && stored.classId !== form.classId && isHandedIn()) {
        throw refusal('Không đổi lớp sau khi tạo bài.');
      }
      // Later spreads win: the form replaces the default status, typed numbers replace their text,
      // and the rules have the last word. A `maxScore` of '7.556' becomes 7.556 and then 7.56.
      const assignment = {
        status: stored?.status || 'draft',
        byUid: core.state.user?.uid,
        ...form,
        ...typedNumbers(form, ['sessionNo', 'maxScore']),
        ...ruledNumbers(core, form),
        ...dueDate(form),
      };
      // The rules judge the form laid over the stored record, so an edit that sends only some
      // fields is not refused for the others.
      const reason = core.environment.rules.OEAssignOps?.checkAssignment({ ...stored, ...assignment });
      if (reason) throw refusal(reason);
      // For a draft this is `false`, and spreading `false` adds no field.
      const since = assignment.status === 'published' && { publishedAtMs: publishedSince(core, stored) };
      return save(core, 'assignments', { ...assignment, ...since }, staffRoles);
    },

    async publishAssignment(id, on) {
      const stored = store.get('assignments', id);
      const isOwn = stored && !isForeign('assignments', id);
      // Rules are asked only when an own assignment is to be published. A missing or foreign one
      // falls through to `changeRecord`, which refuses it.
      const reason = on && isOwn && core.environment.rules.OEAssignOps?.checkPublishAssignment(stored);
      if (reason) throw refusal(reason);
      return changeRecord(core, 'assignments', id, publication(core, stored, on));
    },

    async saveGrade(payload, publish = false) {
      const { assignmentId, studentUid, version, score: typed } = payload;
      const assignment = store.get('assignments', text(assignmentId));
      if (!assignment || !rights.canClass(assignment.classId)) throw refusal('Không có quyền lớp demo.');
      const id = `${assignmentId}_${studentUid}`;
      const submission = store.get('submissions', id);
      // The grader must have read the version that is stored now; after a new hand-in the grade
      // would belong to other work.
      if (!submission || finite(submission.version) !== finite(version)) {
        throw new Failure('work-version-changed', 'Học viên đã nộp bản mới. Mở lại bài nộp trước khi chấm.');
      }
      const score = finite(typed);
      // Without a highest score only the lower bound holds.
      const highest = finite(assignment.maxScore) ?? Number.POSITIVE_INFINITY;
      // Zero is a valid score, so the missing number is tested as null and not as falsy.
      if (score === null || score < 0 || score > highest) {
        throw refusal('Điểm phải nằm trong thang điểm của bài giao.');
      }
      // The grade of a new version gets a new date of publication; the same version keeps its date.
      const stored = store.get('grades', id);
      const sameVersion = finite(stored?.version) === finite(version) ? stored : undefined;
      // Fields after the payload replace what the caller sent: the class comes from the assignment
      // and the version from the submission.
      const grade = {
        ...payload,
        id,
        classId: assignment.classId,
        version: submission.version,
        score,
        byUid: core.state.user?.uid,
        ...publication(core, sameVersion, publish),
      };
      return save(core, 'grades', grade, staffRoles);
    },

    async saveReport(payload, publish = false) {
      const { classId, studentUid, periodKey } = payload;
      // One report for each class, learner and period.
      const id = text(payload.id) || (periodKey ? `pr_${classId}_${studentUid}_${periodKey}` : '');
      // Only active enrolments count, so a learner who has left the class gets no report.
      const enrolled = rights.classIdsFor(studentUid).includes(text(classId));
      if (!rights.canClass(classId) || !enrolled || isForeign('progressReports', id)) {
        throw refusal('Không có quyền báo cáo của học viên/lớp demo.');
      }
      const shown = publication(core, store.get('progressReports', id), publish);
      return save(core, 'progressReports', { ...payload, id, ...shown }, staffRoles);
    },
  } satisfies Partial<DataOperations>;
}

/** A lesson number below 1 means no lesson, and the highest score is rounded to two decimals. */
function ruledNumbers({ environment }: Core, { sessionNo, maxScore }: Unread): Unread {
  // Without the rules script nothing is added, and the numbers read by `typedNumbers` stand.
  const rules = environment.rules.OEAssignOps;
  return {
    ...(rules && sessionNo !== undefined && { sessionNo: rules.parseSessionNo(sessionNo) }),
    ...(rules && maxScore !== undefined && { maxScore: rules.parseMaxScore(maxScore) }),
  };
}

/** The forms send the due time as text, empty when it was taken away; the screens read milliseconds. */
function dueDate({ dueAt }: Unread): Unread {
  // A form without the field leaves the due time alone, whereas an empty one clears it with null.
  if (dueAt === undefined) return {};
  if (!trimmed(dueAt)) return { dueAtMs: null };
  // A number is taken as milliseconds already; text that does not parse gives NaN and is refused.
  const dueAtMs = typeof dueAt === 'number' ? dueAt : Date.parse(trimmed(dueAt));
  if (Number.isNaN(dueAtMs)) throw refusal('Hạn nộp không hợp lệ.');
  return { dueAtMs };
}
