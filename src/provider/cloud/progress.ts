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
      const built = rules.buildReport({ ...input, status, byUid: db.uid });
      refuseWith(rules.checkReport(built));
      const report = db.progressReports.doc(rules.reportId(built.classId, built.studentUid, built.periodKey));
      const stored = await report.read();
      checkActor();
      // A report is born a draft, also one that is published at once.
      const draft = { ...built, status: 'draft', updatedAt: db.now() };
      await db.write((batch) => batch.merge(report, { ...draft, ...(!stored && { createdAt: db.now() }) }));
      checkActor();
      if (publish) {
        await db.write((batch) => batch.merge(report, { ...draft, status, publishedAt: db.now() }));
        checkActor();
      }
      return { id: report.id, status };
    },
  } satisfies Room;
}
