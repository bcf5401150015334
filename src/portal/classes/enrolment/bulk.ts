import type { EnrollPreviewRow, LearnerKey } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import { whileSignedIn } from '../../kit/asking';
import { begin, causeOf, load } from '../../kit/load';
import { notice } from '../../kit/notice';
import { saveEach } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import {
  type Bulk,
  type BulkRow,
  bulkSig,
  checkedRow,
  continuedRow,
  progressText,
  type RowRun,
  rowsToWrite,
  runKey,
} from './bulk-rows';
import { uncheckedError, uncheckedReason, warningKey } from './clash-lines';
import { enrolmentNews } from './writes';

interface State {
  readonly bulk: Bulk | null;
  /** A run goes on when its dialog is closed, and the next waits for it. */
  readonly bulkRunning: boolean;
}

export const state: State = { bulk: null, bulkRunning: false };

/** `_bulkGen` rises with each opening: what an earlier one began changes nothing in this dialog. */
export const fields = { _bulkGen: 0, _bulkPvReq: 0 };

export const dialogs: Dialogs<'enrollBulk'> = {
  enrollBulk: {
    title: 'Ghi danh nhiều học viên',
    lead: 'Chọn nhiều hồ sơ → Kiểm tra từng dòng → ghi các dòng đã chọn.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    fill: (page) => page.state.bulk?.classId && document.getElementById('oe-bulk-search')?.focus(),
    closed: () => ({ bulk: null }),
  },
};

export const methods = {
  openBulk(this: Portal, classId: ClassRecord['code'] = ''): void {
    this._bulkGen += 1;
    this.setState({
      bulk: { classId, sel: [], preview: null, runs: {}, isChecking: false, isRunning: false, err: '' },
    });
    this.openModal('enrollBulk');
  },

  bulkPatch(this: Portal, change: (bulk: Bulk) => Partial<Bulk>): void {
    this.setState(({ bulk }) => ({ bulk: bulk && { ...bulk, ...change(bulk) } }));
  },

  bulkPatchRow(this: Portal, key: LearnerKey, change: (row: BulkRow) => BulkRow): void {
    this.bulkPatch(({ preview }) => ({
      preview: preview && {
        ...preview,
        rows: preview.rows.map((row) => (row.key === key ? change(row) : row)),
      },
    }));
  },

  async bulkCheck(this: Portal): Promise<void> {
    const { bulk } = this.state;
    if (!bulk?.classId || bulk.sel.length === 0 || bulk.isChecking || bulk.isRunning) return;
    const end = (preview: Bulk['preview'], err: string) =>
      this.bulkPatch(() => ({ preview, err, isChecking: false }));
    this.bulkPatch(() => ({ isChecking: true, err: '' }));
    await load(
      begin(this, '_bulkPvReq', '_bulkGen'),
      (data) =>
        data.enrollPreview(
          bulk.classId,
          bulk.sel.map(({ key }) => key),
        ),
      {
        done: (answer) => end({ ...answer, sig: bulkSig(bulk), rows: answer.rows.map(checkedRow) }, ''),
        failed: (error) => end(null, `Không kiểm được (chưa phải “không trùng”): ${causeOf(error)}`),
      },
    );
  },

  /** Goes on with one row's check where the server had to stop. */
  async bulkMore(this: Portal, key: LearnerKey): Promise<void> {
    const { bulk } = this.state;
    const row = bulk?.preview?.rows.find((one) => one.key === key);
    if (!bulk || !row || row.isChecking || bulk.isRunning) return;
    const isSameUser = whileSignedIn(this);
    const { _bulkGen: opening, _bulkPvReq: check } = this;
    const end = (answer: EnrollPreviewRow | null, err: string) => {
      this.bulkPatchRow(key, (now) => (answer ? continuedRow(now, answer) : { ...now, isChecking: false }));
      this.bulkPatch(() => ({ err }));
    };
    this.bulkPatchRow(key, (now) => ({ ...now, isChecking: true }));
    this.bulkPatch(() => ({ err: '' }));
    await load(
      () => isSameUser() && opening === this._bulkGen && check === this._bulkPvReq,
      (data) => data.enrollPreview(bulk.classId, [key], '', row.through),
      {
        done: ({ rows: [answer] }) =>
          answer?.status === 'ok'
            ? end(answer, '')
            : end(null, `Kiểm tiếp dòng ${row.label || key}: ${uncheckedReason(answer)}`),
        failed: (error) => end(null, uncheckedError(error)),
      },
    );
  },

  async bulkRun(this: Portal, onlyFailed = false): Promise<void> {
    const { bulk, bulkRunning } = this.state;
    if (!bulk?.preview || bulkRunning) return;
    const rows = rowsToWrite(bulk, onlyFailed);
    const err =
      bulk.preview.sig !== bulkSig(bulk)
        ? 'Danh sách hoặc lớp đã đổi sau khi kiểm — bấm Kiểm tra lại.'
        : rows.length === 0 &&
          'Không có dòng nào để ghi (chọn dòng hợp lệ; dòng có cảnh báo cần tích xác nhận).';
    if (err) this.bulkPatch(() => ({ err }));
    else await write(this, bulk.classId, rows);
  },
};

async function write(page: Portal, classId: ClassRecord['code'], checked: readonly BulkRow[]): Promise<void> {
  const { _bulkGen: opening } = page;
  const isOpen = () => opening === page._bulkGen && page.state.bulk !== null;
  const show = (change: (bulk: Bulk) => Partial<Bulk>) => {
    if (isOpen()) page.bulkPatch(change);
  };
  const note = ({ key }: { key: LearnerKey }, run: (before?: RowRun) => RowRun) => {
    const name = runKey(classId, key);
    show(({ runs }) => ({ runs: { ...runs, [name]: run(runs[name]) } }));
  };
  const unlessFailed = (state: RowRun['state']) => (before?: RowRun) =>
    before?.state === 'fail' ? before : { state };
  // What the last check found is to be done, even where an earlier try, whose answer was lost, asked for the same.
  const { _bulkPvReq: check } = page;
  const rows = checked.map((row) => ({ key: row.key, ackClash: warningKey(row), check }));

  const tally = await saveEach(page, {
    busy: 'bulkRunning',
    prefix: 'bk',
    inBackground: true,
    rows,
    keyOf: ({ key }) => runKey(classId, key),
    started(row) {
      if (row === rows[0]) {
        show(() => ({ isRunning: true, err: '' }));
        for (const waiting of rows) note(waiting, unlessFailed('wait'));
      }
      note(row, () => ({ state: 'run' }));
    },
    changes: (data, { key }, isWritten) => enrolmentNews(data, { classId, key, asked: 'active' }, isWritten),
    ask: (data, { key, ackClash }, { opId }) =>
      data.enrollStudent(classId, key, { opId, ...(ackClash && { ackClash }) }),
    done: (row, { already }) => note(row, () => ({ state: 'ok', already })),
    failed(row, error) {
      const reason = page.clashOf(error)
        ? 'Lịch đã đổi so với lúc kiểm — Kiểm tra lại rồi xác nhận.'
        : page.staffOpNotice(error, 'Không ghi danh được.');
      note(row, () => ({ state: 'fail', reason }));
    },
  });
  if (!tally) return;

  const { saved, failed, skipped } = tally;
  const isComplete = saved.length === rows.length;
  for (const row of skipped) note(row, unlessFailed('skip'));
  show(() => ({ isRunning: false }));
  if (isOpen() && isComplete) page.markClean();
  // Where the dialog has gone, nobody else would tell of rows that failed.
  const outcome = `Lớp ${classId}: ${progressText(saved.length, failed.length, 0, skipped.length)}`;
  if (!isOpen()) page.setState({ classNotice: notice(outcome, isComplete ? 'ok' : 'danger') });
  page.afterClassWrite(classId);
}
