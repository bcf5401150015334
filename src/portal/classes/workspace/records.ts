/*
 * Shows which sessions of a class have a log and attendance marks, four weeks at a time, and below
 * them the records that belong to no session. `updated` starts three reads: the sessions of the
 * window that ends on `recTo`, and one scan each of the logs and the attendance. `bindings` words
 * the sessions, moves the window by changing `recTo`, and takes the joint result of both scans
 * from `unlinkedOf`.
 */
import { text } from '../../../common/text';
import { dayFirst, dotted } from '../../../common/words';
import type { UnmappedPage, UnmappedRow } from '../../../provider/contract';
import { keyedLoad } from '../../kit/keyed-load';
import { causeOf } from '../../kit/load';
import { type PagedList, pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { addDays, today } from '../words';
import { isHeld, leaving, showsTab, tabRead, whenOf } from './tab';

const WINDOW_DAYS = 28;

/**
 * Both ends belong to the window, hence the 1: one that ends on the 28th begins 27 days earlier,
 * on the 1st.
 */
const firstDay = (to: string) => addDays(to, 1 - WINDOW_DAYS);

const records = keyedLoad({
  ...tabRead,
  async ask(data, { classId, to }: { classId: string; to: string }) {
    const sessions = await data.listSessionsRange(firstDay(to), to, [classId]);
    // Leaves out sessions still to come, which can't be expected to have records. The days are
    // compared as text, so they must be written in a form that sorts by date.
    const past = sessions.filter(({ date }) => text(date) <= today());
    const { logs, att } = await data.recordsForSessions(
      classId,
      past.map(({ id }) => id),
    );
    // Without the schedule rules the order of the answer is kept; either way it is then turned
    // round. `toReversed` makes a new array, so `past` itself isn't changed.
    return (globalThis.OEScheduleOps?.sortSessions(past) ?? past).toReversed().map((session) => ({
      session,
      hasLog: logs.some(({ sessionId }) => sessionId === session.id),
      marks: att.filter(({ sessionId }) => sessionId === session.id).length,
    }));
  },
});

type Scan = (page: Portal) => PagedList<'classId', UnmappedPage>;

/** Records that name no dated session are looked for page by page, and never tied to one by a guess. */
function scanOf(collection: 'sessionLogs' | 'attendance'): Scan {
  const scan: Scan = pagedList({
    ...tabRead,
    filters: { classId: '' },
    async ask(data, { classId }, cursor, page) {
      // A page reports only what it scanned itself, so the total so far is carried over from the
      // previous answer: 200 and then 150 give 350. A null cursor means a first page and begins at
      // 0, or a repeated scan would add to the old total.
      const before = cursor === null ? 0 : (scan(page).answer?.scanned ?? 0);
      const found = await data.unmappedRecordsPage(classId, collection, cursor);
      return { ...found, scanned: before + (found.scanned ?? 0) };
    },
    failure: (error) => `Chưa quét được bản ghi chưa nối buổi (chưa phải “không có”): ${causeOf(error)}`,
  });
  return scan;
}

const unmLog = scanOf('sessionLogs');
const unmAtt = scanOf('attendance');

export const shows = showsTab('rec');

/**
 * The scans take no window, so a step to other weeks changes only what `records` is asked for.
 */
export function updated(page: Portal): void {
  const { classId, recTo } = page.state.cw;
  records(page).want({ classId, to: recTo });
  unmLog(page).want({ classId });
  unmAtt(page).want({ classId });
}

const unlinkedLine =
  (name: string) =>
  ({ id, sessionNo, missingField }: UnmappedRow) =>
    dotted(
      `${name} ${id}`,
      `số buổi ${sessionNo ?? '?'}`,
      missingField ? 'thiếu trường sessionId' : 'sessionId rỗng',
    );

/**
 * Treats the two scans as one: an error, a further page or a running read in either counts for
 * both. The totals wait until both have answered, since one alone would leave half of the sentence
 * unknown.
 */
function unlinkedOf(page: Portal) {
  const [logs, marks] = [unmLog(page), unmAtt(page)];
  const error = logs.error || marks.error;
  // Of the pages that are counted: while they are read again, the lists themselves offer no next one.
  const isPartial = logs.answer?.hasMore || marks.answer?.hasMore;
  const rest = isPartial ? 'CÒN bản ghi chưa quét (bấm Quét tiếp), chưa phải tổng.' : 'đã quét hết.';
  return {
    error,
    hasMore: logs.hasMore || marks.hasMore,
    busy: logs.busy || marks.busy,
    line:
      logs.answer && marks.answer
        ? `Đã quét ${logs.answer.scanned} nhật ký / ${marks.answer.scanned} điểm danh của lớp: ${logs.rows.length} nhật ký, ${marks.rows.length} điểm danh chưa nối buổi — ${rest}`
        : !error && 'Đang quét bản ghi chưa nối buổi…',
    rows: [...logs.rows.map(unlinkedLine('Nhật ký')), ...marks.rows.map(unlinkedLine('Điểm danh'))],
    more: () => Promise.all([logs.more(), marks.more()]),
    // Only a scan that has failed is started again; the other keeps what it has found.
    retry: () => Promise.all([logs, marks].map((scan) => scan.error && scan.retry())),
  };
}

export function bindings(page: Portal) {
  const { recTo } = page.state.cw;
  const read = records(page);
  // Null and not an empty list after an error, so that `isEmpty` stays false: a failed read must
  // not say that there were no sessions.
  const rows = read.error ? null : read.answer;
  const later = addDays(recTo, WINDOW_DAYS);
  const isAhead = later > today();
  const isLatest = recTo >= today();
  return {
    workspaceRecords: {
      read,
      range: `${dayFirst(firstDay(recTo))} – ${dayFirst(recTo)}`,
      unlinked: unlinkedOf(page),
      rows: (rows ?? []).map(({ session, hasLog, marks }) => ({
        id: session.id,
        when: dotted(whenOf(session), session.kind === 'makeup' && 'buổi bù', !isHeld(session) && 'đã hủy'),
        line: dotted(
          session.contentSessionNo ? `nội dung buổi ${session.contentSessionNo}` : 'chưa gắn nội dung',
          hasLog ? 'có nhật ký' : 'chưa có nhật ký',
          `${marks} điểm danh`,
        ),
        canOpen: isHeld(session) && Boolean(session.contentSessionNo),
        open: leaving(page, () => page.openRecordFromSched(session)),
      })),
      isEmpty: rows?.length === 0,
      isLatest,
      older: () => page.cwPatch({ recTo: addDays(recTo, -WINDOW_DAYS) }),
      // A step forward never goes past today. If `recTo` lies ten days back, 28 days on would be
      // 18 days ahead, so today is taken instead. In the latest window the call changes nothing.
      newer: () => isLatest || page.cwPatch({ recTo: isAhead ? today() : later }),
    },
  };
}
