/** A teacher's written comment on one learner for one period. Learners and parents see it once it is published. */

import { filled, mapped } from '../../../common/record';
import { dotted, twoDigits } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { ProgressReport } from '../../../records';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Pages, Portal } from '../../portal';
import { learnersOf, showsSamples } from '../class-context';
import { figuresLine, lacksSources, progressReportRange, snapshotOf } from './report-figures';

const emptyForm = { studentUid: '', period: '', from: '', to: '', strengths: '', improve: '', suggest: '' };

interface State {
  readonly prForm: Readonly<typeof emptyForm>;
  readonly prNotice: Notice | null;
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

const choicesOf = (page: Portal) => (showsSamples(page) ? [] : learnersOf(page));

/** The first learner, until another is chosen: the roster may come after the dialog has opened. */
const learnerOf = (page: Portal) => page.state.prForm.studentUid || (choicesOf(page)[0]?.uid ?? '');

export const methods = {
  openProgressReport(this: Portal): void {
    if (isRunning(this, 'prBusy')) return;
    const today = new Date();
    const period = `${today.getFullYear()}-${twoDigits(today.getMonth() + 1)}`;
    this.setState({ prForm: { ...emptyForm, period }, prNotice: null });
    this.openModal('report', undefined, 'oe-open-report');
  },

  async saveProgressReport(this: Portal, publish: boolean): Promise<void> {
    const { prForm, gvClass: classId } = this.state;
    const { period, from, to, strengths, improve, suggest } = prForm;
    const studentUid = learnerOf(this);
    const periodKey = period.trim();
    const range = progressReportRange(from, to);
    const tell = (prNotice: Notice | null) =>
      this.setState(({ gvClass }) => (gvClass === classId ? { prNotice } : null));
    const refuse = (reason: string) => tell(notice(reason, 'warn'));
    if (publish && lacksSources(this))
      return refuse(
        'Chưa công bố. Tải lại điểm danh, bài giao và điểm rồi thử lại — không dùng số liệu thiếu hoặc lỗi.',
      );
    if (range.error || !studentUid || !periodKey || periodKey.includes('/'))
      return refuse(range.error || 'Chọn học viên và nhập kỳ báo cáo hợp lệ (không dùng dấu /).');
    const id = globalThis.OEProgressOps?.reportId(classId, studentUid, periodKey);
    const { fromMs, toMs } = range;
    await save(this, {
      busy: 'prBusy',
      content: { id, classId, studentUid, periodKey, fromMs, toMs, strengths, improve, suggest },
      ask: (data, report) => {
        tell(null);
        return data.saveReport({ ...report, snapshot: snapshotOf(this, studentUid, range) }, publish);
      },
      done: ({ status }) => {
        if (this.state.modal === 'report') this.markClean();
        tell(
          notice(
            status === 'published'
              ? 'Đã công bố báo cáo. Học viên và phụ huynh con đang chọn thấy bản này.'
              : 'Đã lưu nháp. Học viên và phụ huynh chưa thấy.',
          ),
        );
        if (this.state.gvClass === classId) this.loadClassReports(classId);
      },
      failed: (error) =>
        tell(
          notice(
            reasonOf(error, 'Không lưu được báo cáo. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.'),
            'danger',
          ),
        ),
    });
  },
};

export function entered(page: Portal): void {
  page.setState({ prNotice: null });
}

export function bindings(page: Portal) {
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
  const day = isPublished ? page.dayLabel(report.publishedAtMs) || 'Đã công bố' : 'Nháp';
  return {
    id: report.id,
    title: `${report.periodKey || 'Kỳ'} · ${isPublished ? 'Đã công bố' : 'Nháp'}`,
    meta: `${page.personName(report.studentUid) || 'Học viên'} · ${day}`,
    body: dotted(report.strengths, report.improve, report.suggest),
  };
}

function patchProgressReport(page: Portal, patch: Partial<State['prForm']>): void {
  page.setState(({ prBusy, prForm }) =>
    prBusy ? null : { prForm: { ...prForm, ...patch }, prNotice: null },
  );
}

function dialogOf(page: Portal) {
  const { prForm, prNotice, prBusy: busy } = page.state;
  const studentUid = learnerOf(page);
  return {
    ...mapped({ ...prForm, studentUid }, (value, name) => ({
      value,
      change: onValue((typed) => patchProgressReport(page, { [name]: typed })),
    })),
    learners: choicesOf(page),
    figures: figuresLine(page, studentUid, progressReportRange(prForm.from, prForm.to)),
    notice: prNotice,
    busy,
    publishLabel: busy ? 'Đang công bố…' : 'Công bố báo cáo',
    saveDraft: () => page.saveProgressReport(false),
    publish: () => page.saveProgressReport(true),
  };
}
