/*
 * Turns the bulk move batch in the page's state into the values and handlers that its dialog
 * shows. `bindings` passes the batch to `formOf`, which joins the input fields, the choice of
 * sessions and the preview. Nothing is kept here: counts, labels and staleness are worked out anew
 * from `page.state` on each call. Input goes back through `page.bmPatch`, and listing, previewing,
 * running and restarting go through the page's other `bm` methods.
 */
import { entryOf } from '../../../common/record';
import { dayFirst, dotted } from '../../../common/words';
import type { BulkPreview, BulkPreviewRow, BulkSession } from '../../../provider/contract';
import type { Session } from '../../../records';
import { onTick } from '../../kit/form';
import { stopRun } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { boundFields, classCode, teacherField } from '../draft';
import { type Batch, bmIds, type Field, isStale, type RowRun, rowsToRun, STALE } from './batch';

export const dialogs: Dialogs<'bulkMove'> = {
  bulkMove: {
    title: 'Dời nhiều buổi',
    lead: 'Chọn buổi → xem trước từng dòng (máy chủ kiểm) → xác nhận. Mỗi buổi dời riêng, có kết quả từng dòng.',
    size: 'l',
    kicker: 'Lịch học',
    tone: 'warn',
  },
};

/**
 * Keyed by the status that the server gives a row. A status without an entry is shown by
 * `previewRow` under its raw name in the danger tone.
 */
const verdicts = {
  ok: { label: 'Được phép', tone: 'ok' },
  warn: { label: 'Cần xác nhận', tone: 'warn' },
  conflict: { label: 'Xung đột — không dời', tone: 'danger' },
  cycle: { label: 'Phụ thuộc vòng — không dời', tone: 'danger' },
  blocked: { label: 'Bị loại', tone: 'danger' },
};

const runWords = { wait: 'Chờ', run: 'Đang dời…', ok: 'Đã dời', fail: 'Lỗi', skip: 'Chưa thực hiện' };

const timeOf = ({ date, slot }: BulkSession) => `${dayFirst(date)} ${slot}`;
const lineOf = (session: BulkSession) =>
  dotted(timeOf(session), session.staffName || 'chưa gán GV', session.place);
const lessonOf = ({ contentSessionNo, kind }: BulkSession) =>
  dotted(contentSessionNo && `nội dung buổi ${contentSessionNo}`, kind === 'makeup' && 'buổi bù');

/** For a button that goes once it is pressed, and would take the keyboard's place with it. */
const thenFocus = (id: string, act: () => void) => () => {
  act();
  // Looked up after the act, and left alone if no element has that id.
  document.getElementById(id)?.focus();
};

export const shows = (page: Portal): boolean => page.state.modal === 'bulkMove';

export function bindings(page: Portal) {
  const { bm } = page.state;
  return { bulkMove: bm && formOf(page, bm) };
}

function formOf(page: Portal, batch: Batch) {
  const { draft, preview } = batch;
  const { bmRunning: isRunning } = page.state;
  // Builds on the draft that the updater receives, so two quick changes to different fields both
  // survive. The preview is not cleared here, because `isStale` notices the changed input.
  const change = (name: Field, value: string) =>
    page.bmPatch((now) => ({ draft: { ...now.draft, [name]: value } }));
  const classId = classCode(draft.classId);
  // A stale preview is hidden, not dropped. When a shift goes from 7 to 8 and back to 7, the
  // signature matches again and the rows return without a new request.
  const stale = isStale(page, batch);
  return {
    fields: boundFields(draft, change),
    choice: choiceOf(page, batch),
    teacher:
      draft.staffMode === 'set'
        ? teacherField(page, draft.staffUid, (uid) => change('staffUid', uid), [page.classOf(classId)])
        : null,
    room: draft.roomMode === 'set' ? page.pkVals(classId) : null,
    pvBusy: batch.pvBusy,
    isRunning,
    error: batch.pvErr,
    stale: stale ? STALE : '',
    preview: preview && !stale ? previewOf(page, batch, preview) : null,
    canRetry:
      preview !== null &&
      !isRunning &&
      Object.values(batch.runs).some(({ state }) => ['fail', 'skip'].includes(state)),
    askPreview: () => page.bmPreview(),
    run: () => page.bmRun(),
    retry: thenFocus('oe-bm-run', () => page.bmRun()),
    stop: thenFocus('oe-bm-run', () => stopRun(page, 'bmRunning')),
  };
}

function choiceOf(page: Portal, batch: Batch) {
  const { selected, moved } = batch;
  const list = page.bmSessions();
  const select = (ids: readonly Session['id'][]) => {
    const chosen = [...new Set(ids)];
    // Comparing lengths is enough, because each caller either only adds to the selection or only
    // takes from it. With two sessions chosen and the same two eligible, choosing all gives four
    // ids, which the set cuts to two, so the dialog is not marked as edited. A caller that swaps
    // one id for another would need a real comparison.
    if (chosen.length === selected.length) return;
    page.markEdited();
    page.bmPatch(() => ({ selected: chosen }));
  };
  const movedCount = Object.keys(moved).length;
  const apart = movedCount > 0 ? ` (chưa tính ${movedCount} buổi đã dời trong lô này)` : '';
  return {
    list,
    load: () => page.bmList(),
    error: batch.listErr || list.error,
    count: `${bmIds(batch).length} buổi đã chọn${apart} · tối đa 60`,
    // Adds the eligible rows of the list to what is already chosen. Ids that this batch has moved
    // may be among them, and `bmIds` leaves those out of the count and of the next preview.
    all: () => select([...selected, ...list.rows.filter(({ eligible }) => eligible).map(({ id }) => id)]),
    none: () => select([]),
    canRestart: movedCount > 0 && !page.state.bmRunning,
    restart: thenFocus('oe-bm-all', () => page.bmNewBatch()),
    rows: list.rows.map((row) => {
      // Where this batch put the session, if it did. The row then leads with the new time and its
      // box is locked, while the rest of the line still comes from the list as it was read.
      const target = entryOf(moved, row.id);
      return {
        id: row.id,
        line: dotted(target && `Đã dời trong lô này → ${timeOf(target)}`, lineOf(row), lessonOf(row)),
        reason: row.reason,
        isChosen: selected.includes(row.id),
        isOff: !row.eligible || Boolean(target),
        toggle: onTick((isTicked) =>
          select(isTicked ? [...selected, row.id] : selected.filter((id) => id !== row.id)),
        ),
      };
    }),
  };
}

function previewOf(page: Portal, batch: Batch, { classId, rows, totals }: BulkPreview) {
  const { bmRunning: isRunning } = page.state;
  // A new preview asks only about sessions not yet moved, so earlier ones are missing from its
  // rows. If two of five have moved, the next preview has three rows and this is 2. Straight after
  // the run it is still 0, as the old rows include them.
  const earlier = Object.keys(batch.moved).filter((id) => !rows.some((row) => row.id === id)).length;
  const runs = Object.values(batch.runs);
  // Counts all the runs under this preview, not just the latest. If one of three rows failed, a
  // retry goes from 2/3 to 3/3.
  const progress = `${runs.filter(({ state }) => state === 'ok').length}/${runs.length} dòng đang chạy đã dời`;
  const atWork = isRunning ? ' — đang xử lý (không đóng được hộp cho tới khi xong hoặc dừng)' : '';
  // The same selection that `bmRun` makes, so the button's number agrees with what is run. Two
  // allowed rows and one with a warning give 2, or 3 once the warning is acknowledged.
  const { length: toRun } = rowsToRun(batch);
  return {
    totals: `${dotted(
      `Xem trước ${totals.selected} buổi`,
      `được phép ${totals.ok}`,
      `cần xác nhận ${totals.warn}`,
      `xung đột ${totals.conflict}`,
      `bị loại ${totals.blocked}`,
      earlier > 0 && `đã dời trước đó trong lô ${earlier} (không xem lại, không dời lần hai)`,
    )}. Dòng chưa dời chưa lưu gì.`,
    rows: rows.map((row) => previewRow(classId, row, entryOf(batch.runs, row.id))),
    hasWarnings: totals.warn > 0,
    ack: batch.ack,
    acknowledge: onTick((ack) => page.bmPatch(() => ({ ack }))),
    progress: runs.length > 0 ? progress + atWork : '',
    notice: batch.notice,
    runLabel: isRunning ? 'Đang dời…' : `Xác nhận dời ${toRun} buổi`,
    isOff: isRunning || toRun === 0,
  };
}

/**
 * Without an old session the id stands in for its line, and without a target there is a dash.
 */
function previewRow(classId: string, row: BulkPreviewRow, run: RowRun | undefined) {
  const { id, old, target, status } = row;
  return {
    id,
    meta: dotted(`Lớp ${classId}`, old && lessonOf(old)),
    verdict: entryOf(verdicts, status) ?? { label: status, tone: 'danger' },
    old: old ? lineOf(old) : id,
    target: target ? lineOf(target) : '—',
    notes: dotted(...row.reasons, ...row.warns, ...row.info),
    run: run
      ? runWords[run.state] + (run.replay ? ' (đã có)' : '') + (run.reason ? ` — ${run.reason}` : '')
      : '',
    runTone: entryOf({ ok: 'ok', fail: 'danger' }, run?.state) ?? '',
  };
}
