/** A teacher's written comment on one learner for one period. Learners and parents see it once it is published. */

import { toldApart } from '../../../common/lists';
import { entryOf, filled, mapped } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted, twoDigits } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { ProgressReport } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Pages, Portal } from '../../portal';
import { learnerName, learnersOf, showsSamples } from '../class-context';
import { figuresLine, lacksSources, progressReportRange, snapshotOf } from './report-figures';
import { blank, isAbout, readReport, reportTexts, type Subject } from './report-texts';

/**
 * An empty `studentUid` means that no learner has been picked yet, and `learnerOf` then stands in
 * the first one of the list. The learner and period choose which stored report is meant; the other
 * fields are the texts that `updated` fills from it and `saveReport` sends.
 */
const emptyForm = { studentUid: '', period: '', ...blank };

interface State {
  readonly prForm: Readonly<typeof emptyForm>;
  readonly prNotice: Notice | null;
  /**
   * While a save runs, typing is ignored, the form doesn't follow the record and the dialog can't
   * be opened afresh.
   */
  readonly prBusy: boolean;
}

export const state: State = { prForm: emptyForm, prNotice: null, prBusy: false };

export const pages: Pages = ['gvClass'];

export const dialogs: Dialogs<'report'> = {
  report: {
    title: 'Nhận xét tiến độ',
    lead: 'Học viên và phụ huynh chỉ thấy bản đã công bố.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
};

/**
 * No learners are offered while samples are shown. `learnerOf` then gives an empty id, which
 * `saveReport` refuses.
 */
const choicesOf = (page: Portal) => (showsSamples(page) ? [] : toldApart(learnersOf(page)));

/** The first learner, until another is chosen: the roster may come after the dialog has opened. */
const learnerOf = (page: Portal) => page.state.prForm.studentUid || (choicesOf(page)[0]?.uid ?? '');

/**
 * The period is trimmed here, for looking up and for saving alike, so “ 2025-03 ” and “2025-03”
 * mean the same report.
 */
const subjectOf = (page: Portal): Subject => ({
  classId: page.state.gvClass,
  studentUid: learnerOf(page),
  periodKey: page.state.prForm.period.trim(),
});

/** The stored report of the chosen learner and period, as far as the page knows it. */
const knownReport = (page: Portal) => page.state.fbReports?.find(isAbout(subjectOf(page)));

const beforeWithdrawal: Question = {
  title: 'Thu báo cáo đã công bố?',
  text: 'Học viên và phụ huynh đang xem được báo cáo kỳ này. Lưu nháp thì họ không còn thấy, cho đến khi bạn công bố lại.',
  keep: 'Giữ bản đã công bố',
  discard: 'Thu về và lưu nháp',
  // Starts a new save from the form as it stands when the teacher agrees. As `withdrawn` it passes
  // the check that stopped the draft.
  agreed: (page) => saveReport(page, 'withdrawn'),
};

/** Stops a draft that would take a published report from its readers. */
const withdraws = new Error(beforeWithdrawal.title);

export const methods = {
  openProgressReport(this: Portal): void {
    if (isRunning(this, 'prBusy')) return;
    const today = new Date();
    // `getMonth` counts from 0: March gives 2 and needs the 1 added.
    const period = `${today.getFullYear()}-${twoDigits(today.getMonth() + 1)}`;
    // Forgets which report the form showed. Otherwise `follow` could find the same subject and
    // report as last time, return null and leave the new form blank over a stored report.
    reportTexts(this).begin();
    this.setState({ prForm: { ...emptyForm, period }, prNotice: null });
    this.openModal('report', undefined, 'oe-open-report');
  },

  async saveProgressReport(this: Portal, publish: boolean): Promise<void> {
    await saveReport(this, publish ? 'published' : 'draft');
  },
};

/** `withdrawn` is a draft in the place of a published report, as the teacher has agreed. */
async function saveReport(page: Portal, as: 'draft' | 'published' | 'withdrawn'): Promise<void> {
  // Separates the five texts from the learner and period, which travel in `subject`.
  const { studentUid: _, period: __, ...typed } = page.state.prForm;
  // Fixed before anything is awaited, so choosing another learner or period during the save
  // doesn't redirect it.
  const subject = subjectOf(page);
  const { classId, studentUid, periodKey } = subject;
  const publish = as === 'published';
  // A message about one class is dropped if the teacher has moved to another in the meantime.
  const tell = (prNotice: Notice | null) =>
    page.setState(({ gvClass }) => (gvClass === classId ? { prNotice } : null));
  const refuse = (reason: string) => tell(notice(reason, 'warn'));
  // Only publishing needs complete sources; a draft may be saved without them.
  if (publish && lacksSources(page))
    return refuse(
      'Chưa công bố. Tải lại điểm danh, bài giao và điểm rồi thử lại — không dùng số liệu thiếu hoặc lỗi.',
    );
  const { error: unfit } = progressReportRange(typed.from, typed.to);
  // A fault in the dates is named before one in the learner or period. A period of spaces is empty
  // after trimming and is refused, as is “2025/03”, while “2025-03” passes.
  if (unfit || !studentUid || !periodKey || periodKey.includes('/'))
    return refuse(unfit || 'Chọn học viên và nhập kỳ báo cáo hợp lệ (không dùng dấu /).');
  // The id for a report that isn't stored yet. `changes` replaces it with the stored report's id,
  // so it has to run before `ask`, which sends it.
  let reportId = text(globalThis.OEProgressOps?.reportId(classId, studentUid, periodKey));
  await save(page, {
    busy: 'prBusy',
    content: { subject, texts: typed, publish },
    // Reads the report from the data source instead of `fbReports`, which may be older than a
    // colleague's save.
    async changes(data, { texts }) {
      const stored = await readReport(data, subject);
      // Thrown before the texts are compared, and recognised in `failed`. A `withdrawn` save goes
      // on.
      if (as === 'draft' && stored?.status === 'published') throw withdraws;
      reportId = stored?.id ?? reportId;
      return reportTexts(page).changes(texts, stored);
    },
    ask(data, { texts: { from, to, ...words } }) {
      tell(null);
      // Turns the days into instants on the device's clock: from 2025-03-01 to 2025-03-31 runs
      // from midnight on the first to 23:59:59 on the last, so both days count. An empty day
      // becomes null, an open end.
      const range = progressReportRange(from, to);
      const { fromMs, toMs, error } = range;
      if (error) throw new Error(error);
      // The figures are taken from what the page holds at this moment and stored with the report.
      const snapshot = snapshotOf(page, studentUid, range);
      return data.saveReport({ id: reportId, ...subject, ...words, fromMs, toMs, snapshot }, publish);
    },
    // The message follows the status that came back, not the button pressed. The dialog is marked
    // clean only if it is still the open one, so another dialog's input isn't affected.
    done({ status }) {
      reportTexts(page).saved();
      if (page.state.modal === 'report') page.markClean();
      tell(
        notice(
          status === 'published'
            ? 'Đã công bố báo cáo. Học viên và phụ huynh con đang chọn thấy bản này.'
            : 'Đã lưu nháp. Học viên và phụ huynh chưa thấy.',
        ),
      );
    },
    failed(error) {
      // Compared by identity, so only this module's own stop leads to the question; other errors
      // become a notice.
      if (error === withdraws) return page.askDiscard(beforeWithdrawal);
      const reason = reasonOf(
        error,
        'Không lưu được báo cáo. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.',
      );
      tell(notice(reason, 'danger'));
    },
    // Skipped once another class is chosen, whose reports this would not load.
    reread: () => page.state.gvClass === classId && page.loadClassReports(classId),
  });
}

/** The form shows the report of the chosen learner and period. What was typed stays. */
export function updated(page: Portal): void {
  const { modal, prBusy, prForm } = page.state;
  // Left alone during a save, so the texts being sent aren't exchanged in the form.
  if (modal !== 'report' || prBusy) return;
  const { studentUid: _, period: __, ...typed } = prForm;
  const texts = reportTexts(page).follow(typed, subjectOf(page), knownReport(page));
  // `follow` gives null while subject and report are unchanged, so setting the state here doesn't
  // keep triggering itself. Only the texts are replaced; the learner and period stay.
  if (texts) page.setState((now) => ({ prForm: { ...now.prForm, ...texts } }));
}

export function entered(page: Portal): void {
  page.setState({ prNotice: null });
}

export function bindings(page: Portal) {
  // The notice has one place at a time: the dialog while it is open, the class's list otherwise.
  const { fbReports, gvClass, modal, prNotice } = page.state;
  const isOpen = modal === 'report';
  return {
    classReports: {
      records: page.opsStatus(),
      notice: isOpen ? null : prNotice,
      rows: filled(fbReports)
        .filter(({ classId }) => classId === gvClass)
        .map((report) => blockOf(page, report)),
      add: () => page.openProgressReport(),
    },
    reportDialog: isOpen ? dialogOf(page) : null,
  };
}

function blockOf(page: Portal, report: Row<ProgressReport>) {
  const isPublished = report.status === 'published';
  // A published report without a usable day still says that it is published.
  const day = isPublished ? page.dayLabel(report.publishedAtMs) || 'Đã công bố' : 'Nháp';
  return {
    id: report.id,
    title: `${report.periodKey || 'Kỳ'} · ${isPublished ? 'Đã công bố' : 'Nháp'}`,
    meta: `${learnerName(page, report.studentUid) || 'Học viên'} · ${day}`,
    body: dotted(report.strengths, report.improve, report.suggest),
  };
}

/**
 * Any accepted edit also clears the last notice, which was about the form before it.
 */
function patchProgressReport(page: Portal, patch: Partial<State['prForm']>): void {
  page.setState(({ prBusy, prForm }) =>
    prBusy ? null : { prForm: { ...prForm, ...patch }, prNotice: null },
  );
}

const standing: Readonly<Record<ProgressReport['status'], string>> = {
  draft: 'Kỳ này đã có bản nháp. Bạn đang sửa bản đó.',
  published: 'Kỳ này đã có báo cáo đã công bố. Bạn đang sửa bản đó.',
};

/** What the form lies over, and which of its texts the next press would replace unseen. */
function standingLine(page: Portal): string {
  // Lists stored texts that the form didn't take over because something was already typed. A
  // covered “A” under strengths adds `Điểm mạnh: “A”` to the line.
  const covered = reportTexts(page).covered();
  const replaced = dotted(...covered.map(({ label, stored }) => `${label}: “${stored}”`));
  const line = entryOf(standing, knownReport(page)?.status) ?? '';
  return replaced ? `${line} Nội dung bạn nhập sẽ thay: ${replaced}` : line;
}

function dialogOf(page: Portal) {
  const { prForm, prNotice, prBusy: busy } = page.state;
  // Takes the place of the form's own `studentUid`, so the field shows the same learner that a
  // save would use, even before one is picked.
  const studentUid = learnerOf(page);
  return {
    ...mapped({ ...prForm, studentUid }, (value, name) => ({
      value,
      change: onValue((typed) => patchProgressReport(page, { [name]: typed })),
    })),
    learners: choicesOf(page),
    standing: standingLine(page),
    figures: figuresLine(page, studentUid, progressReportRange(prForm.from, prForm.to)),
    notice: prNotice,
    busy,
    publishLabel: busy ? 'Đang công bố…' : 'Công bố báo cáo',
    saveDraft: () => page.saveProgressReport(false),
    publish: () => page.saveProgressReport(true),
  };
}
