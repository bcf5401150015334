/** The report of one class over one period. The server works it out; nothing is read until it is asked for. */

import { toldApart } from '../../common/lists';
import { dayFirst, dotted } from '../../common/words';
import type { ClassReport, ClassReportAnswer, ReportPart, ReportSummary } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import { type Bound, onValue } from '../kit/form';
import { begin, load, reasonOf } from '../kit/load';
import type { Pages, Portal } from '../portal';
import { dayAt, today } from './words';

/**
 * The conditions as typed, together with the outcome of the last request. The report in `data`
 * carries its own class and period, which may differ from what has been typed since.
 */
interface Report {
  readonly classId: string;
  readonly from: string;
  readonly to: string;
  readonly data: ClassReport | null;
  readonly busy: boolean;
  readonly err: string;
}

export const state: { readonly rep: Report } = {
  rep: { classId: '', from: '', to: '', data: null, busy: false, err: '' },
};

/**
 * One number for whole reports and further pages alike, so whichever is asked for last outdates
 * the others.
 */
export const fields = { _repReq: 0 };

export const pages: Pages = ['adminReports'];

export const methods = {
  // Merges into the newest `rep` through the updater, because the state replaces `rep` as a whole
  // and a plain object would drop its other fields.
  repPatch(this: Portal, patch: Partial<Report>): void {
    this.setState(({ rep }) => ({ rep: { ...rep, ...patch } }));
  },

  /** Without a part, the whole report for the conditions as they stand; with one, that list's next page. */
  async loadReport(this: Portal, part?: ReportPart): Promise<void> {
    const { rep } = this.state;
    // Empty when no part is named or no report is on show; in both cases what follows asks for a
    // whole report.
    const shown = part && rep.data;
    // A further page belongs to the report on show, whatever has been typed since.
    const { classId, from, to } = shown || { ...rep, classId: rep.classId.trim().toUpperCase() };
    // A further page goes on from the cursor that its own list holds; each of the three lists has
    // its own, and 25 is the limit for each request.
    const query = { classId, from, to, limit: 25, ...(shown && { part, cursor: shown[part].next }) };
    // A whole report clears the old one and marks the form busy. A further page keeps the report
    // in place, and only the old error goes.
    this.repPatch(shown ? { err: '' } : { err: '', busy: true, data: null });
    await load(begin(this, '_repReq'), (data) => data.adminReport(query), {
      done: (answer) => {
        // Only a whole report has a summary; that is how the two kinds of answer are told apart.
        const whole = 'summary' in answer ? answer : null;
        // A page is added to the report that was on show when it was asked for, not to whatever
        // stands in the state now. That holds because any newer request makes this answer void.
        this.repPatch({ busy: false, data: shown ? withPage(shown, part, answer) : whole });
      },
      failed: (error) =>
        this.repPatch({
          busy: false,
          err: `Không tải được báo cáo: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
        }),
    });
  },

  /** Goes to the reports, with this class chosen. */
  showClassReport(this: Portal, classId: ClassRecord['code']): void {
    const { from, to } = this.state.rep;
    // Voids a report still loading, which would otherwise fill in the wrong class after the reset
    // below.
    begin(this, '_repReq');
    // `state.rep` is the initial value of this module, not the page's state, so the old report,
    // error and busy mark all go. The period is kept only if both ends are set; otherwise it is
    // left empty for `entered` to fill.
    this.repPatch({ ...state.rep, classId, ...(from && to && { from, to }) });
    this.goPage('adminReports')();
  },
};

/**
 * Proposes the present month only when both ends are empty; a period with one end typed is left as
 * it is.
 */
export function entered(page: Portal): void {
  const { from, to } = page.state.rep;
  if (!from && !to) page.repPatch(monthOf(today()));
}

/**
 * Appends the new rows and takes the cursor and total from the newest answer: 25 rows and a page
 * of 10 give 35. It builds new objects, leaving the shown report unchanged. An answer that is a
 * whole report serves too, through its list of that part.
 */
function withPage(shown: ClassReport, part: ReportPart, answer: ClassReportAnswer): ClassReport {
  const { rows, next, total } = 'summary' in answer ? answer[part] : answer;
  return { ...shown, [part]: { rows: [...shown[part].rows, ...rows], next, total } };
}

/**
 * Gives empty ends when the schedule rules are not there, which `entered` reads as no period
 * chosen.
 */
function monthOf(date: string) {
  const rules = globalThis.OEScheduleOps;
  return { from: rules?.startOfMonth(date) ?? '', to: rules?.endOfMonth(date) ?? '' };
}

/**
 * Steps back one day from the first of this month: on 15 March that is the last day of February,
 * whose month is then taken. This works for months of any length and across the new year.
 */
const lastMonth = () => monthOf(globalThis.OEScheduleOps?.addDays(monthOf(today()).from, -1) ?? '');
const ratio = (count: number, total: number) => globalThis.OEAdminWork?.ratio(count, total) ?? '';
/**
 * Gives false for zero, so that the phrase drops out of the dotted line instead of reading "0 buổi
 * bù".
 */
const ifAny = (count: number, what: string) => count > 0 && `${count} ${what}`;

/**
 * The label and value pairs of the summary, in the order shown. Sessions cancelled, make-ups and
 * draft assignments are mentioned only when there are some.
 */
function factsOf(summary: ReportSummary) {
  const facts = [
    [
      'Buổi theo lịch trong kỳ',
      dotted(
        `${summary.sessionsScheduled} buổi`,
        ifAny(summary.sessionsCancelled, 'buổi đã nghỉ'),
        ifAny(summary.makeups, 'buổi bù'),
      ),
    ],
    ['Buổi đã kết thúc / có điểm danh', ratio(summary.sessionsWithRecord, summary.sessionsEnded)],
    ['Chuyên cần cả lớp', `${summary.attendance} (buổi nghỉ, chờ bù, bù đã hủy không tính)`],
    [
      'Bài tập có hạn trong kỳ',
      dotted(
        `${summary.assignments} bài đã phát hành`,
        ifAny(summary.draftAssignments, 'bài nháp của lớp (không tính)'),
      ),
    ],
    [
      `Báo cáo tiến độ (${summary.months.join(', ')})`,
      `${summary.reportsPublished} đã công bố · ${summary.reportsDraft} nháp`,
    ],
    ['Sĩ số hiện tại (mẫu số “chưa nộp”)', `${summary.rosterNow} học viên`],
  ] as const;
  return facts.map(([label, value]) => ({ label, value }));
}

/**
 * Takes the class from the report, never from the form, so its links still lead to the right class
 * after another code has been typed.
 */
function reportView(page: Portal, report: ClassReport) {
  const { classId, summary } = report;
  // The part is also the key of its list in the report, so one helper serves all three; the
  // progress rows come under the key `reports`.
  const paging = (part: ReportPart) => ({
    empty: report[part].rows.length === 0,
    hasMore: Boolean(report[part].next),
    busy: false,
    // Naming the part makes loadReport extend this list alone and leave the others as they are.
    more: () => page.loadReport(part),
  });
  return {
    title: dotted(
      `Lớp ${report.code}`,
      report.programName,
      `${dayFirst(report.from)} – ${dayFirst(report.to)}`,
    ),
    openClass: () => page.openWorkClassPortal(classId),
    limits: report.limits.join(' '),
    facts: factsOf(summary),
    students: {
      ...paging('students'),
      rows: toldApart(report.students.rows).map(({ name, current, attendance, sub, graded, waiting }) => ({
        name: (name || 'Học viên') + (current ? '' : ' (không còn trong sĩ số — lịch sử)'),
        attendance,
        work: `${ratio(sub, summary.assignments)} bài đã nộp · ${graded} đã có điểm công bố · ${waiting} chờ chấm`,
      })),
    },
    assignments: {
      ...paging('assignments'),
      rows: report.assignments.rows.map((row) => ({
        title: row.title,
        due: row.dueAtMs ? `Hạn ${dayAt(row.dueAtMs)}` : 'Không có hạn — tính theo ngày phát hành',
        counts: `Đã nộp ${row.submitted} · chưa nộp ${row.notSubmitted}/${row.rosterNow} · chưa chấm ${row.toGrade} · điểm nháp ${row.draftGrades} · đã công bố ${row.published}`,
        grade: () => page.openWorkGrade(classId, row.id),
      })),
    },
    progress: {
      ...paging('reports'),
      rows: report.reports.rows.map(({ name, periodKey, status }) => ({
        title: `${name || 'Học viên'} · tháng ${periodKey}`,
        ...(status === 'published' ? { state: 'Đã công bố', tone: 'ok' } : { state: 'Nháp', tone: 'warn' }),
      })),
    },
  };
}

export function bindings(page: Portal) {
  const { rep } = page.state;
  // Upper case is meant for class codes and leaves dates made of digits and hyphens unchanged.
  // Spaces are trimmed only when the report is asked for, so typing is not disturbed.
  const condition = (name: 'classId' | 'from' | 'to'): Bound => ({
    value: rep[name],
    change: onValue((value) => page.repPatch({ [name]: value.toUpperCase() })),
  });
  return {
    classReport: {
      back: page.goPage('adminHome'),
      classId: condition('classId'),
      from: condition('from'),
      to: condition('to'),
      // Fills in the two dates only; the report on show stays until a new one is asked for.
      thisMonth: () => page.repPatch(monthOf(today())),
      lastMonth: () => page.repPatch(lastMonth()),
      busy: rep.busy,
      error: rep.err,
      // The browser's own submit would reload the page, so it is stopped even when the request is
      // then ignored because one is under way.
      ask: (event: Event) => {
        event.preventDefault();
        if (!rep.busy) page.loadReport();
      },
      shown: rep.data && reportView(page, rep.data),
    },
  };
}
