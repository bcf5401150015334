/** What the wizard has collected, and the sessions that follow from it. Nothing here writes. */
import { newId } from '../../../common/id';
import { dayFirst, dotted } from '../../../common/words';
import type { Row, SessionPreview } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { PreviewedItem } from '../../../rules/schedule/booking/series';
import { today } from '../words';

/**
 * One date of the planned series as the preview checked it, with its conflicts and, where it can
 * be booked, the `value` to book.
 */
export type PlannedDate = PreviewedItem<Row<Session>>;

export interface Typed {
  readonly code: string;
  readonly programId: string;
  readonly capacity: string;
  readonly staffUid: string;
  /** `none` or `series`. */
  readonly schedMode: string;
  readonly from: string;
  /** Where it is set, `to` does not count. */
  readonly count: string;
  readonly to: string;
  readonly start: string;
  readonly end: string;
  readonly startNo: string;
}

/** What has been written, so that a second confirmation does only the rest. */
export interface Ledger {
  /**
   * Once true it stays true, and a retry goes past the making of the class.
   */
  readonly created: boolean;
  readonly classErr: string;
  readonly capacity: 'skip' | 'todo' | 'ok' | 'fail';
  readonly capErr: string;
  /**
   * By date. No entry means that the date was not reached; `replay` means that the server had the
   * session already.
   */
  readonly sessions: Readonly<
    Record<string, { readonly ok: boolean; readonly replay?: boolean; readonly reason?: string }>
  >;
}

export interface Wizard extends Typed {
  readonly step: number;
  /** 0 is Sunday. */
  readonly weekdays: readonly number[];
  readonly skip: Readonly<Record<string, boolean>>;
  /**
   * Null until a preview has been made, and again when the schedule mode changes.
   */
  readonly preview: readonly PlannedDate[] | null;
  /** The signature of what the preview was made for. */
  readonly pvKey: string;
  /** The server's warnings of learners and rooms, by date. */
  readonly stu: Readonly<Record<string, SessionPreview['items'][number]>>;
  readonly capped: boolean;
  readonly ack: boolean;
  readonly err: string;
  /** Ties all writes together: by it a retry knows the class and each session as its own. */
  readonly key: string;
  /**
   * Null until the first confirmation; from then on `wzBack` no longer goes back.
   */
  readonly led: Ledger | null;
}

/**
 * Each call draws a new `key`, so a wizard opened again does not take over the writes of the one
 * before.
 */
export const newWizard = (): Wizard => ({
  step: 1,
  code: '',
  programId: '',
  capacity: '',
  staffUid: '',
  schedMode: 'none',
  weekdays: [],
  from: today(),
  count: '',
  to: '',
  start: '18:00',
  end: '19:30',
  startNo: '1',
  skip: {},
  preview: null,
  pvKey: '',
  stu: {},
  capped: false,
  ack: false,
  err: '',
  key: newId('wz', 4),
  led: null,
});

export const hasSeries = ({ schedMode }: Wizard): boolean => schedMode === 'series';

/**
 * Joins what the dates and their checks depend on. Weekdays are sorted in a copy, so ticking
 * Thursday before Monday gives the same `1,4`. Capacity and `skip` are left out: the first does
 * not touch the dates, and `withSkipToggled` deals with the second itself.
 */
export function wzSig(wz: Wizard, roomId: string): string {
  const { code, programId, staffUid, weekdays, from, count, to, start, end, startNo } = wz;
  return [
    code,
    programId,
    staffUid,
    roomId,
    weekdays.toSorted().join(),
    from,
    count,
    to,
    start,
    end,
    startNo,
  ].join('|');
}

/**
 * Builds the dates without asking the server. A refusal has words in `error` and no items;
 * otherwise there is at least one item. The check of `startNo` comes first because it is turned
 * into a number further down.
 */
export function wzItems(wz: Wizard, roomId: string) {
  const refused = (error: string) => ({ error, items: [], capped: false });
  const { OEScheduleOps: rules, OESessions: curriculum } = globalThis;
  const { code: classId, programId, staffUid, weekdays, from, to, start, end, skip } = wz;
  if (weekdays.length === 0 || !rules) return refused('Chọn ít nhất một thứ trong tuần.');
  if (!/^\d+$/.test(wz.startNo.trim())) return refused('Chọn buổi nội dung bắt đầu (số buổi theo lộ trình).');
  const { error, dates, capped = false } = rules.seriesDates({ from, to, count: wz.count.trim(), weekdays });
  if (dates.length === 0) return refused(error || 'Khoảng ngày không có buổi nào đúng thứ đã chọn.');
  const lastNo = curriculum?.catalogSessionMax(curriculum.rowsForProgram(programId));
  const session = { classId, start, end, room: '', roomId, staffUid };
  return { error: '', capped, items: rules.seriesItems(dates, session, Number(wz.startNo), skip, lastNo) };
}

/** The following dates move up in the course. A date that comes back has not been checked, so the preview is stale. */
export function withSkipToggled(wz: Wizard, date: string, roomId: string): Partial<Wizard> {
  const skip = { ...wz.skip, [date]: !wz.skip[date] };
  // A preview that is already stale gets no new rows, only the changed flag; the next preview
  // builds them.
  if (!wz.preview || wz.pvKey !== wzSig(wz, roomId)) return { skip, ack: false };
  const { items } = wzItems({ ...wz, skip }, roomId);
  // Rows are matched by position. That holds because the equal signature means the same dates in
  // the same order. With 1, 2, 3 and the middle date left out, the numbers become 1, null, 2.
  const preview = wz.preview.map((row, place) => ({ ...row, ...items[place] }));
  // An empty `pvKey` never equals a signature, which has its separators even when each field is
  // empty.
  return { skip, ack: false, preview, pvKey: skip[date] ? wz.pvKey : '' };
}

export const datesToCreate = (wz: Wizard): readonly PlannedDate[] =>
  hasSeries(wz) ? (wz.preview ?? []).filter(({ skip, value }) => !skip && value) : [];

/**
 * A date that failed and a date that was never reached are both still to do.
 */
export const datesLeft = (wz: Wizard): readonly PlannedDate[] =>
  datesToCreate(wz).filter(({ date }) => !wz.led?.sessions[date]?.ok);

export const faultOf = ({ error, conflicts, conflictText }: PlannedDate): string =>
  error || (conflicts.length > 0 ? conflictText : '');

export const warningsOf = (wz: Wizard, { date }: PlannedDate): string[] =>
  globalThis.OEClassOps?.wizardWarningLines(wz.stu[date]) ?? [];

/**
 * Whatever the preview has and the plan does not keep counts as left out, also a date without a
 * `value`: three dates that end before they start give 0 to create and 3 left out.
 */
export function summaryOf(wz: Wizard): string {
  const kept = datesToCreate(wz);
  const [first, last] = [kept[0], kept.at(-1)];
  return dotted(
    `${kept.length} buổi sẽ tạo${first && last ? ` (${dayFirst(first.date)} → ${dayFirst(last.date)})` : ''}`,
    `${(wz.preview?.length ?? 0) - kept.length} ngày bỏ`,
    `${kept.filter(faultOf).length} xung đột`,
    `${kept.flatMap((row) => warningsOf(wz, row)).length} cảnh báo cần xác nhận`,
    wz.capped && 'đã dừng ở trần số buổi một lượt',
  );
}

/** Why the confirmation must wait; empty when it may write. */
export function commitRefusal(wz: Wizard, roomId: string): string {
  // Faults count only before the first try. Their message sends the user back to step 3, which is
  // closed once a ledger stands.
  const faulty = wz.led ? 0 : datesToCreate(wz).filter(faultOf).length;
  if (faulty > 0) return `${faulty} ngày còn xung đột / lỗi — quay lại bước 3 bỏ ngày đó.`;
  if (hasSeries(wz) && wz.pvKey !== wzSig(wz, roomId))
    return 'Thông tin đã đổi — xem trước lịch lại trước khi xác nhận.';
  // Dates already written no longer ask for the tick.
  const warned = wz.ack ? 0 : datesLeft(wz).filter((row) => warningsOf(wz, row).length > 0).length;
  return warned > 0
    ? `${warned} ngày có cảnh báo học viên hoặc phòng — đọc cảnh báo và tích xác nhận để tiếp tục.`
    : '';
}

/**
 * Without a series no dates are left, so the class and its capacity decide alone.
 */
export function isComplete(wz: Wizard): boolean {
  const { led } = wz;
  return (
    Boolean(led?.created) &&
    (led?.capacity === 'ok' || led?.capacity === 'skip') &&
    datesLeft(wz).length === 0
  );
}
