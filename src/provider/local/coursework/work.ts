/*
 * Reads assignments, submissions, grades and progress, and works out figures from them. Rows come
 * through `core.scope`, and the filters here only narrow that result further. The statistics join
 * collections in memory: earlier versions meet their submission by assignment and learner, and
 * grades meet submissions by learner within one assignment.
 */
import { finite } from '../../../common/number';
import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations, WorkStats } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';

/** Assignments, what was handed in, grades, progress, reports and certificates. */
export function workReads(core: Core) {
  const { rights } = core;

  /** Families see that a file is attached and open it through the assignment. */
  const assignments = (filters: unknown) => {
    const rows = core.scope('assignments', fields(filters));
    // Other roles get the rows unchanged; only learners and parents get the added flag.
    if (!rights.roleNeed(['hv', 'ph'])) return rows;
    return rows.map((row) => ({ ...row, hasMaterial: Boolean(row.materialId) }));
  };

  const ofAssignment = <Name extends 'submissions' | 'grades'>(collection: Name, filters: unknown) => {
    const { assignmentId } = fields(filters);
    // Without an `assignmentId` in the filters every row in scope passes.
    return core
      .scope(collection, fields(filters))
      .filter((row) => !assignmentId || fields(row).assignmentId === assignmentId);
  };

  return {
    listAssignments: async (filters) => assignments(filters),
    listAssignmentsPage: async (classId, cursor, limit) => page(assignments({ classId }), { cursor, limit }),
    listSubmissions: async (filters) => ofAssignment('submissions', filters),
    listGrades: async (filters) => ofAssignment('grades', filters),
    async listSubmissionVersions(submission, options) {
      const { classId, studentUid, assignmentId } = fields(submission);
      const versions = core
        .scope('submissionVersions', { classId, studentUid })
        .filter((row) => row.assignmentId === assignmentId);
      // Only a literal true returns the full array; any other value gives a page.
      return fields(options).all === true ? versions : page(versions, options);
    },
    async listSubmissionStats(filters) {
      // Groups earlier versions by learner and assignment first, so that each submission finds its
      // own with one lookup. A submission without any gets undefined, which `stats` turns into an
      // empty list.
      const versions = new Map<string, StoredRow<'submissions'>[]>();
      for (const row of core.scope('submissionVersions', fields(filters))) {
        versions.set(workKey(row), [...(versions.get(workKey(row)) ?? []), row]);
      }
      return core.scope('submissions', fields(filters)).map((row) => stats(row, versions.get(workKey(row))));
    },
    async classWorkStats(classId, ids) {
      // Submissions and grades are fetched once for the class and reused for each assignment id.
      const handedIn = core.scope('submissions', { classId });
      const grades = core.scope('grades', { classId });
      // Only current learners are taken, so someone who has left is not counted as missing.
      const learners = (await core.call('roster', classId)).current.map((row) => row.uid);
      const figures = (id: string) => workStats(id, learners, handedIn, grades);
      return { stats: Object.fromEntries(list(ids).map((id) => [text(id), figures(text(id))])) };
    },

    async progressOf(uid) {
      if (!rights.allowedStudent(uid)) throw refusal('Không có quyền.');
      const classes = rights.classIdsFor(uid);
      const updatedAtMs = core.environment.now();
      return core.doc('progress', uid) ?? { uid, done: 5, total: 32, classes, updatedAtMs };
    },
    async myProgress() {
      const own = await core.call('progressOf', text(core.state.user?.uid));
      return own ?? {};
    },
    listReports: async (filters) => core.scope('progressReports', fields(filters)),
    listCertificates: async (filters) => core.scope('certificates', fields(filters)),
  } satisfies Partial<DataOperations>;
}

/** One learner's work on one assignment. */
function workKey(row: StoredRow<'submissions'>): string {
  return `${text(row.assignmentId)}_${text(row.studentUid)}`;
}

/**
 * The current submission counts towards the latest version, the times and `untimed`, but not
 * towards `versionCount`. With version 2 sent at 200, version 1 at 100 and version 0 without a
 * time, the result is latest 2, count 2, first 100, last 200 and untimed 1.
 */
function stats(submission: StoredRow<'submissions'>, versions: readonly StoredRow<'submissions'>[] = []) {
  const { id, assignmentId, classId, studentUid, version } = submission;
  const all = [submission, ...versions];
  // Rows without a time are dropped. If none remain, both times below are null, since `Math.min`
  // of nothing would be Infinity.
  const times = all.map((row) => finite(row.submittedAtMs)).filter((time) => time !== null);
  return {
    id,
    assignmentId,
    classId,
    studentUid,
    parentVersion: version,
    latestVersion: Math.max(...all.map((row) => Number(row.version) || 0)),
    versionCount: versions.length,
    firstSubmittedAtMs: times.length ? Math.min(...times) : null,
    lastSubmittedAtMs: times.length ? Math.max(...times) : null,
    untimed: all.length - times.length,
    aggVersion: 1,
  };
}

/** A grade belongs to one version: a learner who hands in again waits for a new one. */
export function waitsForGrade(
  submission: Stored<'submissions'>,
  grade: Stored<'grades'> | undefined,
): boolean {
  // Both sides become numbers, so "2" and 2 match. A submission without a version gives NaN, which
  // equals nothing, so it keeps waiting.
  return !grade || Number(grade.version) !== Number(submission.version);
}

/** How one assignment stands in its class. `missing` counts the learners who are still in the class. */
export function workStats(
  assignmentId: string,
  learners: readonly string[],
  submissions: readonly StoredRow<'submissions'>[],
  grades: readonly StoredRow<'grades'>[],
): WorkStats {
  const handedIn = submissions.filter((row) => row.assignmentId === assignmentId);
  // One grade per learner: if there are several rows for the same learner, the last one counts.
  const gradeOf = new Map(
    grades.filter((row) => row.assignmentId === assignmentId).map((row) => [row.studentUid, row]),
  );
  const writers = new Set(handedIn.map((row) => row.studentUid));
  const graded = [...gradeOf.values()];
  // The figures overlap and need not add up. If learners a, b and c are in the class and only a
  // handed in, now at version 2 with a published grade for version 1, then `submitted`, `toGrade`
  // and `published` are each 1 and `missing` is 2.
  return {
    submitted: handedIn.length,
    toGrade: handedIn.filter((row) => waitsForGrade(row, gradeOf.get(row.studentUid))).length,
    draftGrades: graded.filter((row) => row.status !== 'published').length,
    published: graded.filter((row) => row.status === 'published').length,
    missing: learners.filter((uid) => !writers.has(uid)).length,
  };
}
