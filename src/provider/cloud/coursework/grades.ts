/** A grade belongs to the version that the teacher read. */
import { fields } from '../../../common/record';
import { trimmed } from '../../../common/text';
import type { Grade } from '../../../records';
import type { Cloud } from '../core/cloud';
import { codeOf, failure, loaded, refuseWith } from '../core/errors';
import type { Room } from '../core/operations';

const gradeRules = () => loaded(globalThis.OEAssignOps, 'Thiếu module chấm bài.');

const newerVersion = () =>
  failure(
    'work-version-changed',
    'Học viên đã nộp bản mới. Đóng rồi mở lại Bài nộp để đọc bản mới trước khi chấm.',
  );

export function grades(cloud: Cloud) {
  return {
    async listGrades({ classId } = {}) {
      const db = cloud.needDb();
      // Staff without a class get an empty list, but a learner's query needs both the class and
      // the learner, so there a missing one is an error.
      if (cloud.isStaff) return classId ? db.grades.equal({ classId }).rows() : [];
      const { learnerUid } = cloud;
      if (!classId || !learnerUid) throw new Error('Thiếu ngữ cảnh lớp khi tải điểm.');
      return db.grades.equal(gradeRules().publishedGradeFilters(learnerUid, classId)).rows();
    },

    async saveGrade(input, publish) {
      // Notes who is grading. The check is repeated after the waits below, so that a change of
      // account in between stops the save.
      const checkActor = cloud.captureWriteActor(
        ['gv', 'admin'],
        'Chỉ giáo viên lớp hoặc quản trị được chấm.',
      );
      const { assignmentId, studentUid, version } = input;
      // Versions count from 1. A missing version, 0 or 2.5 is refused before the database is
      // asked.
      if (!Number.isInteger(version) || version < 1) {
        throw new Error('Cần mở lại bài nộp để xác định bản đang chấm.');
      }
      const db = cloud.needDb();
      const rules = gradeRules();
      // The rules read a blank as 0, which a learner would take for the teacher's verdict.
      const score = trimmed(input.score) === '' ? Number.NaN : input.score;
      // The id follows from the assignment and the student, so saving again meets the same grade
      // instead of adding a second one.
      const grade = db.grades.doc(rules.gradeId(assignmentId, studentUid));
      const submission = db.submissions.doc(rules.submissionId(assignmentId, studentUid));
      // Kept outside the callback, because a transaction may run it more than once. A later run
      // can then recognise what an earlier one wrote.
      let sent: Partial<Grade> | undefined;

      try {
        await db.transaction(async (transaction) => {
          checkActor();
          const stored = await transaction.read(grade);
          // An earlier run's commit did arrive although its answer was lost. Going on would only
          // write the same grade again.
          if (sent && holds(stored, sent)) return;
          const assignment = await transaction.read(db.assignments.doc(assignmentId));
          if (!assignment) throw new Error('Không có bài giao.');
          const work = await transaction.read(submission);
          checkActor();
          if (!work) throw new Error('Học viên chưa nộp.');
          // Compared inside the transaction that writes the grade, not before it. If the teacher
          // read version 2 and version 3 is stored by now, the grade is refused.
          if (work.version !== version) throw newerVersion();
          refuseWith(rules.checkGrade({ score, version }, assignment.maxScore));
          sent = {
            assignmentId,
            studentUid,
            classId: assignment.classId,
            version,
            score: rules.parseScore(score, assignment.maxScore) ?? undefined,
            comment: trimmed(input.comment),
            status: publish ? 'published' : 'draft',
            byUid: db.uid,
          };
          // A merge without `publishedAt` leaves an earlier date as it is when the grade is saved
          // as a draft.
          transaction.merge(grade, {
            ...sent,
            updatedAt: db.now(),
            ...(publish && { publishedAt: db.now() }),
          });
        });
      } catch (error) {
        checkActor();
        // Errors thrown in the callback, such as the one for a newer version, have other codes and
        // pass unchanged.
        if (!['permission-denied', 'aborted'].includes(codeOf(error))) throw error;
        // The database's rules refuse a grade for an older version too, without saying why.
        const work = await submission.read().catch(() => null);
        checkActor();
        // If the submission can't be read either, or its version still matches, the first error is
        // the one to report.
        throw work && work.version !== version ? newerVersion() : error;
      }
      checkActor();
      return { id: grade.id, ...sent };
    },
  } satisfies Room;
}

/**
 * Compares only the fields in `sent`, strictly. The times are written beside it and so don't
 * count: they would differ between runs.
 */
const holds = (stored: unknown, sent: object) =>
  Object.entries(sent).every(([field, value]) => fields(stored)[field] === value);
