import { changedMeanwhile } from '../../../common/edits';
import { isUnsure } from '../../../common/outcome';
import { fields } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations, Row } from '../../../provider/contract';
import type { SessionLog } from '../../../records';
import { form, onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { dropRun, save } from '../../kit/save';
import type { Dialogs, Pages, Portal } from '../../portal';
import {
  contextLine,
  isReady,
  isUnnumbered,
  notBegun,
  otherDay,
  pickedSession,
  type Recorded,
  readLog,
  recordKey,
  scheduleLink,
  stored,
  tellTaken,
  writeGate,
} from './records';

export const state = {
  gvLogErr: '',
  gvLogBusy: false,
  /** The dated session was chosen in the dialog, whose selector then stays. */
  gvLogPicked: false,
};

export const pages: Pages = ['gvSession'];

const logForm = form({
  taught: 'oe-gv-taught',
  homework: 'oe-gv-hw',
  speakingLink: 'oe-gv-speaking',
  generalNote: 'oe-gv-note',
  nextWork: 'oe-gv-next',
});

const summaryLabels = [
  ['taught', 'Nội dung đã dạy'],
  ['homework', 'Bài tập đã giao'],
  ['speakingLink', 'Link nộp Speaking'],
  ['generalNote', 'Nhận xét chung'],
  ['nextWork', 'Việc buổi sau'],
] as const;

export const dialogs: Dialogs<'gvLog'> = {
  gvLog: {
    title: 'Ghi nhận buổi học',
    lead: 'Nội dung đã dạy, bài tập, nhận xét chung và việc buổi sau.',
    size: 'm',
    kicker: 'Giảng dạy',
    fill: ({ state: { gvLog } }) => logForm.fill(gvLog ?? {}),
  },
};

function openLog(page: Portal): void {
  if (!isReady(page)) {
    page.setState({
      gvAttNotice: notice('Chờ tải xong nhật ký hiện hành rồi mới ghi nhận — tránh ghi đè.', 'danger'),
    });
    return;
  }
  dropRun(page, 'gvLogBusy');
  page.setState({ gvLogErr: '', gvLogPicked: false });
  page.openModal('gvLog', undefined, 'oe-gv-log-open');
}

/** What was stored shows on the page, also when the dialog was closed or opened anew meanwhile. */
async function gvReloadLog(page: Portal, data: DataOperations, session: Recorded) {
  const gvLog = await readLog(data, session);
  page.dropOpsData();
  page.setState(({ gvLogKey, gvSessLinked }) =>
    gvLogKey === recordKey(session) ? { gvLog, gvSessLinked: gvLog?.sessionId || gvSessLinked } : null,
  );
  return gvLog;
}

/** What the stored log lacks of the form, in the words that keep the dialog open. */
function missingFrom(gvLog: Row<SessionLog> | null, typed: ReturnType<typeof logForm.read>): string {
  const changes = logForm.changes(typed, gvLog);
  if (changes.length > 0) return changedMeanwhile(changes).message;
  return logForm.holds(typed)
    ? ''
    : 'Phần vừa gõ thêm trong lúc lưu chưa được ghi. Bấm Lưu ghi nhận lần nữa.';
}

export const methods = {
  async onGvLogSave(this: Portal): Promise<void> {
    const gate = writeGate(this, {
      unread: 'Chưa tải xong nhật ký buổi. Không lưu để tránh ghi đè bản đang có.',
      unlinked: 'Chọn buổi lịch đã dạy trước khi lưu.',
    });
    if (!gate.session) return this.setState({ gvLogErr: gate.refusal });
    const { session, sessionId } = gate;
    const typed = logForm.read();
    await save(this, {
      busy: 'gvLogBusy',
      inBackground: true,
      prefix: 's',
      // The attempt's id stays only while all of this does: under an old id the provider would keep the old text.
      content: { ...session, typed, sessionId },
      changes: async (data, said) => {
        await tellTaken(this, data, gate);
        return logForm.changes(said.typed, await readLog(data, session));
      },
      ask: async (data, { typed: texts }, { opId, still }) => {
        this.markEdited();
        this.setState({ gvLogErr: '' });
        const log = { ...texts, attemptId: opId, sessionId };
        await data.saveSessionLog(session.classId, session.sessionNo, log);
        const gvLog = await gvReloadLog(this, data, session);
        // Opened anew meanwhile, the dialog still shows the log of before: what was stored since is no colleague's.
        const { modal, gvLogKey } = this.state;
        if (!still() && modal === 'gvLog' && gvLogKey === recordKey(session))
          logForm.changes(logForm.read(), gvLog);
        return gvLog;
      },
      done: (gvLog) => {
        if (this.state.modal !== 'gvLog') return;
        const gvLogErr = missingFrom(gvLog, typed);
        if (gvLogErr) this.setState({ gvLogErr });
        else this.closeModal('done');
      },
      failed: (error) => {
        const { code } = fields(error);
        const denied = `Máy chủ từ chối: tài khoản này không phụ trách lớp ${session.classId} (hoặc buổi lịch đã chọn không thuộc bạn).`;
        const reason =
          code === 'permission-denied'
            ? denied
            : reasonOf(error, 'Không lưu được nhật ký. Kiểm tra kết nối rồi thử lại.');
        // A colleague's change is told in words that say so themselves.
        const kept = code === 'edited-meanwhile' ? '' : ' Nội dung đang nhập vẫn còn.';
        if (this.state.modal === 'gvLog') this.setState({ gvLogErr: reason + kept });
        else {
          const lead = isUnsure(error) ? '' : 'Chưa lưu được nhật ký. ';
          this.setState({ gvAttNotice: notice(lead + reason, 'danger') });
        }
      },
    });
  },
};

export function bindings(page: Portal) {
  const { gvLog, gvTab, modal } = page.state;
  const canRecord = !isUnnumbered(page) && !otherDay(page);
  const label = gvLog ? 'Sửa ghi nhận buổi học' : 'Ghi nhận buổi học';
  return {
    logButton: canRecord ? { label, open: () => openLog(page) } : null,
    logSummary: canRecord && gvTab === 'content' ? summaryOf(page) : null,
    logDialog: modal === 'gvLog' ? dialogOf(page) : null,
  };
}

function dialogOf(page: Portal) {
  const { gvLogErr: error, gvLogBusy: busy, gvLogPicked } = page.state;
  const { choices, sessionId, isMissing, isEarly } = scheduleLink(page);
  const asks = isMissing && !isEarly;
  const missing = isEarly ? notBegun : 'chọn “Buổi lịch đã dạy” ở thanh trên trước khi lưu.';
  return {
    line: contextLine(page) + (isMissing ? ` — ${missing}` : ''),
    tone: isMissing ? 'warn' : '',
    // The page's own selector lies behind the dialog, and closing that would cost the typed text. A make-up has another log.
    sessions: asks || gvLogPicked ? choices.filter(({ isMakeup }) => !isMakeup) : [],
    session: {
      value: sessionId,
      change: onValue((gvSessPick) =>
        page.setState({ ...pickedSession(gvSessPick), gvLogPicked: true, gvLogErr: '' }),
      ),
    },
    error,
    busy,
    save: () => page.onGvLogSave(),
  };
}

function summaryOf(page: Portal) {
  const { gvLog } = page.state;
  const lines = summaryLabels.flatMap(([name, label]) =>
    trimmed(gvLog?.[name]) ? [{ label, text: text(gvLog?.[name]) }] : [],
  );
  const shown = { lines, isEmpty: false };
  if (stored(page).error) return { ...shown, status: 'Không tải được', tone: 'danger' };
  if (!isReady(page)) return { ...shown, status: 'Đang tải…', tone: '' };
  if (lines.length === 0) return { lines, isEmpty: true, status: 'Chưa ghi nhận', tone: 'warn' };
  return { ...shown, status: gvLog?.bySubstitute ? 'Đã ghi (dạy thay)' : 'Đã ghi', tone: 'ok' };
}
