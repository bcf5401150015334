/*
 * Counts what the store holds about one class between two dates, and returns a summary with three
 * paged lists. The class is looked up first; then `compute` has the period checked, asks for the
 * roster and the attendance sessions through `core.call`, and reads the other rows from the store.
 * Submissions and grades follow their assignment, reports follow their month, sessions follow
 * their date. A request for one part runs the same calculation and differs only in what it
 * returns.
 */
import { minute } from '../../common/clock';
import { fields, type Unread } from '../../common/record';
import { text } from '../../common/text';
import { vietnamTime } from '../../common/vietnam-time';
import type { DataOperations, RosterRow } from '../contract';
import type { Core, StoredRow } from './core';
import { refusal } from './failure';
import { page } from './paging';
import { waitsForGrade, workStats } from './work';

/**
 * These are both the accepted values of `part` and the keys of `lists` in `compute`, so a new name
 * needs a list there too.
 */
const parts = ['students', 'assignments', 'reports'] as const;

/** One class over one period, from the records that exist; missing data is never turned into an achievement. */
export function classReport(core: Core) {
  return {
    async adminReport(options) {
      const { from, to, part, cursor, limit } = fields(options);
      // Trimmed and upper-cased to match the stored key: " way-01 " finds WAY-01.
      const classId = text(fields(options).classId).trim().toUpperCase();
      const record = core.store.get('classes', classId);
      if (!record) throw refusal('Lớp không tồn tại.');
      const { lists, summary } = await compute(core, classId, text(from), text(to));

      // Without `after` a list starts at its first page; the same `limit` goes to whichever list
      // is cut.
      const one = (name: (typeof parts)[number], after?: unknown) => {
        const { rows, next, total } = page<unknown>(lists[name], { after, limit });
        return { rows, next, total };
      };
      // An unknown or absent `part` finds nothing and falls through to the whole report, where the
      // cursor is not used.
      const asked = parts.find((name) => name === part);
      if (asked) return one(asked, cursor);
      return {
        classId,
        code: text(record.code) || classId,
        programName: text(record.programName),
        from,
        to,
        summary,
        limits: [],
        students: one('students'),
        assignments: one('assignments'),
        reports: one('reports'),
      };
    },
  } satisfies Partial<DataOperations>;
}

async function compute(core: Core, classId: string, from: string, to: string) {
  const { OEAdminWork: rules, OEProgressOps: progress } = core.environment.rules;
  if (!rules || !progress) throw refusal('Chưa nạp quy tắc báo cáo.');
  const period = rules.periodOk(from, to);
  if (!period.ok) throw refusal(period.reason);
  const { fromMs, toMsExcl } = period;

  const ofClass = (collection: string) => core.rows(collection, (row) => row.classId === classId);
  const roster = await core.call('roster', classId);
  const states = await core.call('attendanceSessionContext', [classId]);
  const attendance = ofClass('attendance');
  // Reports carry a month key instead of a day, so one belongs here when its `periodKey` is among
  // the months the rules give for the period.
  const months = rules.monthsOf(from, to);
  const reports = ofClass('progressReports').filter((row) => months.includes(text(row.periodKey)));
  const inPeriod = ofClass('assignments').filter((row) =>
    // Offline records hold the time of publication in milliseconds only.
    rules.assignmentInPeriod({ ...row, publishedAt: row.publishedAtMs ?? row.publishedAt }, fromMs, toMsExcl),
  );
  const assignments = inPeriod.filter((row) => row.status === 'published');
  // Work is tied to these ids and not to its own date: a submission handed in after the period
  // still counts if its assignment was published within it.
  const asked = new Set<unknown>(assignments.map((row) => row.id));
  const submissions = ofClass('submissions').filter((row) => asked.has(row.assignmentId));
  const grades = ofClass('grades').filter((row) => asked.has(row.assignmentId));

  // Leaving out the uid gives the figure for the class. The period's end is exclusive, hence one
  // millisecond less for `toMs`.
  const attendanceOf = (studentUid?: string) =>
    progress.summarizeAttendance(attendance, {
      classId,
      studentUid,
      sessions: states,
      fromMs,
      toMs: toMsExcl - 1,
    }).label;

  const gradeOf = (row: StoredRow) =>
    grades.find((grade) => grade.assignmentId === row.assignmentId && grade.studentUid === row.studentUid);
  const learners = roster.current.map((row) => row.uid);
  const nameOf = (uid: unknown) => text(core.store.get('users', text(uid))?.name);

  // Drafts are counted over the whole class and `rosterNow` is today's number, so neither changes
  // with the period.
  return {
    summary: {
      ...sessionCounts(core, classId, from, to, attendance),
      attendance: attendanceOf(),
      assignments: assignments.length,
      draftAssignments: ofClass('assignments').filter((row) => row.status !== 'published').length,
      months,
      reportsPublished: reports.filter((row) => row.status === 'published').length,
      reportsDraft: reports.filter((row) => row.status !== 'published').length,
      rosterNow: learners.length,
    },
    lists: {
      students: studentsOf(roster.all).map(({ uid, name, status }) => {
        const own = submissions.filter((row) => row.studentUid === uid);
        // `graded` looks at grades and `waiting` at submissions, so the two need not add up to
        // `sub`: one submission and two published grades give sub 1, graded 2.
        return {
          uid,
          name,
          current: status === 'active',
          attendance: attendanceOf(uid),
          sub: own.length,
          graded: grades.filter((row) => row.studentUid === uid && row.status === 'published').length,
          waiting: own.filter((row) => waitsForGrade(row, gradeOf(row))).length,
        };
      }),
      assignments: assignments.map(({ id, title, dueAtMs }) => {
        // Measured against today's learners, the same people that `rosterNow` counts.
        const { missing, ...stats } = workStats(id, learners, submissions, grades);
        return { id, title, dueAtMs, ...stats, notSubmitted: missing, rosterNow: learners.length };
      }),
      reports: reports.map(({ id, studentUid, periodKey, status }) => ({
        id,
        name: nameOf(studentUid),
        periodKey,
        status,
      })),
    },
  };
}

/** Learners of today first; who left stays for the records of the period. */
function studentsOf(rows: readonly RosterRow[]): readonly RosterRow[] {
  // Filtering twice keeps the given order inside both groups: active A, withdrawn B, active C
  // becomes A, C, B.
  const isCurrent = (row: RosterRow) => row.status === 'active';
  return [...rows.filter(isCurrent), ...rows.filter((row) => !isCurrent(row))];
}

function sessionCounts(core: Core, classId: string, from: string, to: string, attendance: readonly Unread[]) {
  const now = vietnamTime(core.environment.now());
  // Dates are compared as text, which needs year-first, zero-padded values; both end days are
  // included.
  const sessions = core.rows('sessions', (row) => {
    const date = text(row.date);
    return row.classId === classId && date >= from && date <= to;
  });
  const held = sessions.filter((row) => row.status !== 'cancelled');
  // A session of today has ended once its last minute is reached: with `endMin` 1140 it counts
  // from minute 1140 on.
  const ended = held.filter(
    (row) => text(row.date) < now.date || (row.date === now.date && minute(row.endMin) <= now.minute),
  );
  // A set, so that the rows of twelve learners for one session count as one recorded session.
  const recorded = new Set(attendance.map((row) => row.sessionId));
  return {
    sessionsScheduled: held.length,
    sessionsCancelled: sessions.length - held.length,
    makeups: held.filter((row) => row.makeupOf).length,
    sessionsEnded: ended.length,
    sessionsWithRecord: ended.filter((row) => recorded.has(row.id)).length,
  };
}
