/*
 * Reads learners' progress records, and lists and saves the progress reports written about them.
 * What a listing returns narrows with the role: everything for an administrator, one class for
 * staff, and for a learner what the rules' published filters let through. Saving checks the input,
 * merges it over the stored report and writes in one or two steps.
 */
import type { Cloud } from './core/cloud';
import { refuseWith } from './core/errors';
import type { Room } from './core/operations';
import { progressRules } from './core/rules';

export function progress(cloud: Cloud) {
  return {
    async myProgress() {
      const db = cloud.needDb();
      return db.progress.doc(db.uid).fields();
    },

    async progressOf(uid) {
      const stored = await cloud.needDb().progress.doc(uid).fields();
      // A `uid` stored in the record wins over the argument, since it is spread later.
      return stored && { uid, ...stored };
    },

    async listReports(filters) {
      const { progressReports } = cloud.needDb();
      if (!filters) return cloud.isAdmin ? progressReports.rows() : [];
      const { classId } = filters;
      if (!classId) return [];
      if (cloud.isStaff) return progressReports.equal({ classId }).rows();
      const { learnerUid } = cloud;
      return learnerUid
        ? progressReports.equal(progressRules().publishedReportFilters(learnerUid, classId)).rows()
        : [];
    },

    async saveReport(input, publish) {
      const checkActor = cloud.captureWriteActor(
        ['gv', 'admin'],
        'Chỉ giáo viên lớp hoặc quản trị được ghi nhận xét tiến độ.',
      );
      const db = cloud.needDb();
      const rules = progressRules();
      const status = publish ? 'published' : 'draft';
      // Built from the input alone, so a bad report is refused before anything is read.
      const given = rules.buildReport({ ...input, status });
      refuseWith(rules.checkReport(given));
      const report = db.progressReports.doc(rules.reportId(given.classId, given.studentUid, given.periodKey));
      const stored = await report.read();
      // Repeated after each await, as the account may change meanwhile.
      checkActor();
      // What the writer's form does not show stays as it is stored.
      const built = {
        ...rules.buildReport({ ...stored, ...input, status, byUid: db.uid }),
        updatedAt: db.now(),
      };
      // A report is born a draft, also one that is published at once. One that families read is never taken from them.
      if (!stored) {
        await db.write((batch) => batch.merge(report, { ...built, status: 'draft', createdAt: db.now() }));
        checkActor();
      }
      // A new draft is finished by the write above; a new published report needs this second one,
      // which sets its status and `publishedAt`.
      if (stored || publish) {
        await db.write((batch) =>
          batch.merge(report, { ...built, ...(publish && { publishedAt: db.now() }) }),
        );
        checkActor();
      }
      return { id: report.id, status };
    },
  } satisfies Room;
}
