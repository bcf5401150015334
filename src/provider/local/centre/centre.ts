/*
 * Answers reads about the centre as a whole from the offline store. Rows are filtered in memory on
 * each call, then returned whole or cut into a page. The home screen's figures are likewise
 * counted anew from the stored records, so no separate totals have to be kept in step with writes.
 */
import { fields } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { CollectionName, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { page } from '../core/paging';

/** The website's content, campuses and rooms, the change log and the counts of the home screen. */
export function centreReads(core: Core) {
  const { store } = core;
  const count = (collection: CollectionName) => store.entries(collection).length;
  const published = (collection: 'assignments' | 'progressReports') =>
    store.entries(collection).filter(([, row]) => row.status === 'published').length;

  return {
    publicSiteContent: async () => core.rows('siteContent', (row) => row.status === 'published'),
    adminSiteContent: async () => core.rows('siteContent'),

    async listCatalogPage(options) {
      const { kind, q, campusId, status } = fields(options);
      // Without a search text this is empty, and every name includes the empty text, so nothing is
      // filtered out.
      const wanted = fold(q);
      // `campusId` narrows rooms alone; for other kinds it is ignored. A row without a status
      // counts as active.
      const found = core.rows(
        catalogue(kind),
        (row) =>
          (!campusId || kind !== 'room' || fields(row).campusId === campusId) &&
          (!status || (row.status || 'active') === status) &&
          [row.name, row.code].some((name) => fold(name).includes(wanted)),
      );
      return page(found, options);
    },
    getCatalogDoc: async (kind, id) => core.doc(catalogue(kind), text(id)),

    listAuditPage: async (options) => page(auditRows(core, options), options),
    // A missing, zero or unreadable limit becomes undefined, which makes `slice` return the whole
    // log; a plain 0 would return nothing.
    auditLog: async (limit) => auditRows(core).slice(0, Number(limit) || undefined),

    async aggState() {
      return { status: 'ready', version: 1, atMs: core.environment.now(), enrollReady: true };
    },
    adminOps: async () => core.call('adminOpsByScreen', 'home'),
    async adminOpsByScreen(screen) {
      const attendance = store.entries('attendance');
      const enrollments = core.rows('enrollments');
      const learning = enrollments.filter((row) => row.status === 'active');
      // Learners count once however many classes they attend, by uid or else by person id.
      // Attendance holds a row per mark, so rows are grouped by session id, or by class and number
      // where that is missing: three marks under KID-01_30 are one recorded session.
      return {
        screen,
        classCount: count('classes'),
        studentCount: distinct(learning.map((row) => row.uid || row.personId)),
        sessionLogCount: count('sessionLogs'),
        recordedSessionCount: distinct(
          attendance.map(([, row]) => row.sessionId || `${text(row.classId)}_${text(row.sessionNo)}`),
        ),
        publishedAssignmentCount: published('assignments'),
        publishedReportCount: published('progressReports'),
        classes: core.rows('classes'),
        enrollments,
        loadedAllCollections: true,
        homeAtMs: core.environment.now(),
        agg: null,
      };
    },
  } satisfies Partial<DataOperations>;
}

/**
 * Campuses and rooms have collections of their own; another kind, such as `book`, is read from
 * `catalog/book`.
 */
function catalogue(kind: unknown): 'campuses' | 'rooms' | `catalog/${string}` {
  if (kind === 'campus') return 'campuses';
  return kind === 'room' ? 'rooms' : `catalog/${text(kind)}`;
}

/** Newest first, also within one millisecond. `toMs` itself no longer belongs to the period. */
function auditRows(core: Core, options?: unknown): StoredRow<'audit'>[] {
  const { action, byUid, fromMs, toMs } = fields(options);
  // An entry without a readable time counts as 0: it sorts last and falls outside a period that
  // has a start.
  const at = (row: StoredRow<'audit'>) => Number(row.atMs) || 0;
  // The sort is stable, so reversing first decides ties: of two entries with equal `atMs`, the one
  // stored later comes first.
  return core
    .rows('audit', (row) => (!action || row.action === action) && (!byUid || row.byUid === byUid))
    .filter((row) => (!fromMs || at(row) >= Number(fromMs)) && (!toMs || at(row) < Number(toMs)))
    .reverse()
    .sort((a, b) => at(b) - at(a));
}

/**
 * Empty values are dropped before counting, so rows without a key add nothing: `a`, `a` and an
 * empty text give 1.
 */
function distinct(values: readonly unknown[]): number {
  return new Set(values.filter(Boolean)).size;
}
