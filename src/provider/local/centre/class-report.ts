import { minute } from '../../../common/clock';
import { finite } from '../../../common/number';
import { fields } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { DataOperations } from '../../contract';
import type { CollectionName, Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';
import { waitsForGrade, workStats } from '../coursework/work';

/** One class over one period, from the records that exist; missing data is never turned into an achievement. */
export function classReport(core: Core) {
  return {
    async adminReport(options) {
      const { from, to, part, cursor, limit } = options;
      const classId = trimmed(options.classId).toUpperCase();
      const record = core.store.get('classes', classId);
      if (!record) throw refusal('Lớp không tồn tại.');
      const records = await recordsOf(core, classId, text(from), text(to));

      const onePage = <T>(rows: readonly T[], after?: unknown) => {
        const { next, total, ...found } = page(rows, { after, limit });
        return { rows: found.rows, next, total };
      };
      if (part === 'students') return onePage(students(records), cursor);
      if (part === 'assignments') return onePage(assignments(records), cursor);
      if (part === 'reports') return onePage(reports(records), cursor);
      return {
        classId,
        code: text(record.code) || classId,
        programName: text(record.programName),
        from,
        to,
        summary: {
          ...sessionCounts(core, classId, text(from), text(to), records.attendance),
          attendance: records.attendanceOf().label,
          assignments: records.assignments.length,
          draftAssignments: records.draftAssignments,
          months: records.months,
          reportsPublished: records.reports.filter(isPublished).length,
          reportsDraft: records.reports.filter((row) => !isPublished(row)).length,
          rosterNow: records.roster.current.length,
        },
        limits: [],
        students: onePage(students(records)),
        assignments: onePage(assignments(records)),
        reports: onePage(reports(records)),
      };
    },
  } satisfies Partial<DataOperations>;
}

type Records = Awaited<ReturnType<typeof recordsOf>>;

async function recordsOf(core: Core, classId: string, from: string, to: string) {
  const { OEAdminWork: rules, OEProgressOps: progress } = core.environment.rules;
  if (!rules || !progress) throw refusal('Chưa nạp quy tắc báo cáo.');
  const period = rules.periodOk(from, to);
  if (!period.ok) throw refusal(period.reason);
  const { fromMs, toMsExcl } = period;

  const ofClass = <Name extends CollectionName>(collection: Name) =>
    core.rows(collection, (row) => fields(row).classId === classId);
  const months = rules.monthsOf(from, to);
  const attendance = ofClass('attendance');
  const byLearner = new Map<unknown, StoredRow<'attendance'>[]>();
  for (const row of attendance) {
    const own = byLearner.get(row.studentUid);
    if (own) own.push(row);
    else byLearner.set(row.studentUid, [row]);
  }
  const sessions = await core.call('attendanceSessionContext', [classId]);
  const allAssignments = ofClass('assignments');
  const assignments = allAssignments.filter(isPublished).filter((row) => {
    // Offline records hold the time of publication in milliseconds only.
    const publishedAt = row.publishedAtMs ?? row.publishedAt;
    return rules.assignmentInPeriod({ ...row, publishedAt }, fromMs, toMsExcl);
  });
  const ids = new Set<unknown>(assignments.map((row) => row.id));
  return {
    roster: await core.call('roster', classId),
    attendance,
    // One learner's figures depend on that learner's rows only; passing just those saves time.
    attendanceOf: (studentUid?: string) =>
      progress.summarizeAttendance(studentUid ? byLearner.get(studentUid) : attendance, {
        classId,
        studentUid,
        sessions,
        fromMs,
        toMs: toMsExcl - 1,
      }),
    assignments,
    draftAssignments: allAssignments.filter((row) => !isPublished(row)).length,
    submissions: ofClass('submissions').filter((row) => ids.has(row.assignmentId)),
    grades: ofClass('grades').filter((row) => ids.has(row.assignmentId)),
    months,
    reports: ofClass('progressReports').filter((row) => months.includes(text(row.periodKey))),
  };
}

const isPublished = (row: { readonly status?: unknown }) => row.status === 'published';

/** Today's learners first, then those who left and have records in the period. */
function students({ roster, submissions, grades, attendanceOf }: Records) {
  const former = roster.all.filter((row) => row.status !== 'active');
  return [...roster.current, ...former].flatMap(({ uid, name, status }) => {
    const handedIn = submissions.filter((row) => row.studentUid === uid);
    const own = grades.filter((row) => row.studentUid === uid);
    const gradeOf = (work: StoredRow<'submissions'>) =>
      own.find((row) => row.assignmentId === work.assignmentId);
    const { empty, label } = attendanceOf(uid);
    const current = status === 'active';
    if (!current && empty && !handedIn.length) return [];
    return {
      uid,
      name,
      current,
      attendance: label,
      sub: handedIn.length,
      graded: own.filter(isPublished).length,
      waiting: handedIn.filter((row) => waitsForGrade(row, gradeOf(row))).length,
    };
  });
}

function assignments({ assignments: rows, roster, submissions, grades }: Records) {
  const learners = roster.current.map((row) => row.uid);
  return rows.map(({ id, title = '', dueAtMs = null }) => {
    const { missing, ...stats } = workStats(id, learners, submissions, grades);
    return { id, title, dueAtMs, ...stats, notSubmitted: missing, rosterNow: learners.length };
  });
}

function reports({ reports: rows, roster }: Records) {
  const names = new Map(roster.all.map(({ uid, name }) => [uid, name]));
  return rows.map(({ id, studentUid, periodKey = '', status = 'draft' }) => {
    return { id, name: text(names.get(text(studentUid))), periodKey, status };
  });
}

function sessionCounts(
  core: Core,
  classId: string,
  from: string,
  to: string,
  attendance: readonly Stored<'attendance'>[],
) {
  const now = vietnamTime(core.environment.now());
  const sessions = core.rows('sessions', (row) => {
    const date = text(row.date);
    return row.classId === classId && date >= from && date <= to;
  });
  const held = sessions.filter((row) => row.status !== 'cancelled');
  const ended = held.filter(
    (row) => text(row.date) < now.date || (row.date === now.date && minute(row.endMin) <= now.minute),
  );
  // A roll without a date of its own is that of its lesson's number.
  const recorded = new Set(attendance.map((row) => text(row.sessionId) || finite(row.sessionNo)));
  const hasRecord = (row: StoredRow<'sessions'>) =>
    recorded.has(row.id) || recorded.has(finite(row.contentSessionNo) ?? '');
  return {
    sessionsScheduled: held.length,
    sessionsCancelled: sessions.length - held.length,
    makeups: held.filter((row) => row.makeupOf).length,
    sessionsEnded: ended.length,
    sessionsWithRecord: ended.filter(hasRecord).length,
  };
}
