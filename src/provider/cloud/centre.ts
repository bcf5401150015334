import { isNumber } from '../../common/number';
import { list } from '../../common/record';
import { text } from '../../common/text';
import type { AuditEntry } from '../../records';
import type { CentreCounts, Cursor, Row, ServerCounts, WorkKind, WorkPage } from '../contract';
import type { Cloud } from './core/cloud';
import { pageSize } from './core/lists';
import type { Room } from './core/operations';
import type { Database } from './platform/database';

const auditRow = ({ at, ...entry }: Row<AuditEntry>): Row<AuditEntry> => ({
  ...entry,
  atMs: entry.atMs ?? null,
});

/** Stored times are finer than a cursor's milliseconds, so a page goes on from the entry itself. */
async function auditPosition(db: Database, cursor: Cursor): Promise<readonly Cursor[]> {
  const [atMs, id] = list(cursor);
  if (!id) return [];
  const entry = await db.auditLog.doc(text(id)).snapshot();
  return entry.exists() ? [entry] : [db.timeAt(Number(atMs)), id];
}

export function centre(cloud: Cloud) {
  async function homeCounts(db: Database): Promise<CentreCounts> {
    const stats = await cloud.data.callReadOp('adminOpsStats', {}).catch((): ServerCounts => ({}));
    const count = (value: unknown) => (isNumber(value) ? value : null);
    const counts: CentreCounts = {
      screen: 'home',
      classCount: count(stats.classCount),
      studentCount: count(stats.studentCount),
      sessionLogCount: count(stats.sessionLogCount),
      recordedSessionCount: count(stats.recordedSessionCount),
      publishedAssignmentCount: count(stats.publishedAssignmentCount),
      publishedReportCount: count(stats.publishedReportCount),
      agg: stats.agg ?? null,
      homeAtMs: count(stats.atMs),
      loadedAllCollections: false,
    };
    if (counts.studentCount !== null) return counts;
    const enrolled = await db.enrollments.equal({ status: 'active' }).rows();
    const learners = new Set(enrolled.map(({ uid, personId }) => uid || personId).filter(Boolean));
    return { ...counts, studentCount: learners.size, studentCountSource: 'enrollments' };
  }

  /** The server answers with the list that it was asked for. */
  function adminWork<Kind extends WorkKind>(
    kind: Kind,
    cursor?: Cursor,
    limit?: number,
  ): Promise<WorkPage<Kind>>;
  function adminWork(kind: WorkKind, cursor?: Cursor, limit?: number): Promise<WorkPage> {
    return cloud.data.callReadOp('adminWork', { kind, cursor: cursor || null, limit: limit || 8 });
  }

  return {
    async aggState() {
      const state = cloud.needDb().aggMeta.doc('state');
      return cloud.isStaff ? state.fields().catch(() => null) : null;
    },

    adminOps: () => cloud.data.adminOpsByScreen('home'),

    async adminOpsByScreen(screen) {
      const db = cloud.needAdmin('Chỉ quản trị xem bảng tổng hợp.');
      if (screen === 'home') return homeCounts(db);
      // These read what they show, page by page.
      if (screen === 'classes' || screen === 'staff') return { screen, loadedAllCollections: false };
      throw new Error(`Màn tổng hợp không xác định: ${screen}`);
    },

    adminWork,
    adminReport: (query) => cloud.data.callReadOp('adminReport', query),

    async listAuditPage({ action, byUid, fromMs, toMs, cursor, limit } = {}) {
      const db = cloud.needDb();
      const page = await db.auditLog
        .filter({ action, byUid })
        .whereGiven('at', '>=', isNumber(fromMs) && db.timeAt(fromMs))
        .whereGiven('at', '<', isNumber(toMs) && db.timeAt(toMs))
        .orderBy('at', 'desc')
        .orderBy('id', 'desc')
        .after(...(await auditPosition(db, cursor)))
        .page(pageSize(limit));
      const rows = page.rows.map(auditRow);
      const last = page.hasMore ? rows.at(-1) : undefined;
      return { rows, next: last ? [last.atMs, last.id] : null };
    },

    async auditLog(limit) {
      const newestFirst = cloud.needDb().auditLog.orderBy('at', 'desc');
      return newestFirst.limit(limit || 10).fields();
    },
  } satisfies Room;
}
