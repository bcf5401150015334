/** A weekly series as the dialog holds it, and what follows from that for each of its dates. */
import { entryOf } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { Row, SessionPreview } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { PreviewedItem, SeriesItem } from '../../../rules/schedule/booking/series';
import { numberTaken } from '../../kit/class-sessions';
import type { Portal } from '../../portal';
import { catalogMaxOf, classCode } from '../draft';

export type Field = 'classId' | 'from' | 'to' | 'count' | 'start' | 'end' | 'staffUid' | 'room' | 'startNo';

/** Of a created date, the hours and the number that were stored: a later preview may give it others. */
export type Result =
  | { readonly ok: true; readonly replay: boolean; readonly slot: string; readonly no: number | null }
  | { readonly ok: false; readonly reason: string };

export type PlannedDate = PreviewedItem<Row<Session>>;

export interface Preview {
  readonly dates: readonly PlannedDate[];
  /** What the dates were compared with; leaving one out needs no second read. */
  readonly existing: readonly Row<Session>[];
  /** The lesson numbers that the class has given to other sessions. */
  readonly taken: readonly number[];
  readonly capped: boolean;
  /** The room picker is not part of the form, so its choice is compared when the series is created. */
  readonly previewRoom: string;
  /** A change of the form drops the preview, unless it was typed in the very moment in which that was asked for. */
  readonly hours: string;
  /** Each date's clashes with the learners' other classes; null while they are read. */
  readonly learners: SessionPreview['items'] | null;
  readonly learnersError: string;
  readonly ackStudents: boolean;
}

export interface Series {
  readonly draft: Readonly<Record<Field, string>>;
  /** 0 is Sunday. */
  readonly weekdays: readonly number[];
  readonly skip: Readonly<Record<string, boolean>>;
  readonly preview: Preview | null;
  readonly isReading: boolean;
  /** By date. With the key they outlast a change of the form, so that no date of this class is created twice. */
  readonly results: Readonly<Record<string, Result>>;
  readonly key: string;
  readonly error: string;
  readonly notice: string;
}

export function roomNow(page: Portal, { draft }: Series): string {
  return page.pkChosen('ser')?.roomId ?? `txt:${draft.room}`;
}

export const hoursOf = ({ draft }: Series): string => `${draft.start}–${draft.end}`;

function serItems(page: Portal, { draft, skip }: Series, dates: readonly string[]): SeriesItem[] {
  const classId = classCode(draft.classId);
  const base = { ...draft, classId, roomId: page.pkChosen('ser')?.roomId };
  const max = catalogMaxOf(page, classId);
  return globalThis.OEScheduleOps?.seriesItems(dates, base, draft.startNo, skip, max) ?? [];
}

export function plannedDates(
  page: Portal,
  series: Series,
  dates: readonly string[],
  { existing, taken }: Pick<Preview, 'existing' | 'taken'>,
): PlannedDate[] {
  const created = Object.values(series.results).map((result) => result.ok && result.no);
  const isTaken = (no: number) => taken.includes(no) || created.includes(no);
  const planned = globalThis.OEScheduleOps?.seriesPreview(serItems(page, series, dates), existing) ?? [];
  return planned.map((item) => {
    const { contentSessionNo: no, error } = item;
    return no !== null && !error && isTaken(no) ? { ...item, error: numberTaken(no) } : item;
  });
}

export const isCreated = ({ results }: Series, date: string): boolean => entryOf(results, date)?.ok === true;

export function learnerCheck({ learners }: Preview, date: string) {
  return learners?.find((checked) => checked.date === date);
}

/** Empty where the date troubles no learner and no room. */
export function learnerWarning(preview: Preview, date: string): string {
  const { rows = [], roomReview = [] } = learnerCheck(preview, date) ?? {};
  const learners = rows.map(({ name, personKey, conflicts }) => {
    const clashes = conflicts.map(({ otherClassId, otherSlot }) => `trùng lớp ${otherClassId} ${otherSlot}`);
    return `${name || personKey} — ${clashes.join(', ')}`;
  });
  return dotted(
    learners.length > 0 && `Cảnh báo học viên: ${learners.join('; ')}`,
    roomReview.length > 0 && `Cần đối chiếu phòng: ${roomReview.join(' ')}`,
  );
}

export function tallyOf(series: Series, preview: Preview) {
  const wanted = preview.dates.filter(({ skip }) => !skip);
  const open = wanted.filter(({ date }) => !isCreated(series, date));
  return {
    wanted,
    open,
    blocked: open.filter(({ error, conflicts }) => error || conflicts.length > 0).length,
    warned: wanted.filter(({ date }) => learnerWarning(preview, date)).length,
  };
}

/** Why the series may not be created as it stands; empty when it may. */
export function refusalOf(page: Portal, series: Series, preview: Preview): string {
  const { blocked, warned } = tallyOf(series, preview);
  if (blocked > 0)
    return `${blocked} ngày còn xung đột / lỗi — bấm “Bỏ ngày này” hoặc sửa giờ / phòng / GV rồi xem trước lại. Không ngày nào bị bỏ tự động.`;
  if (preview.learnersError) return `${preview.learnersError} — bấm Xem trước lại.`;
  if (!preview.learners) return 'Đang kiểm lịch học viên — chờ xong rồi tạo.';
  if (hoursOf(series) !== preview.hours) return 'Giờ đã đổi sau khi kiểm học viên — bấm Xem trước lại.';
  if (roomNow(page, series) !== preview.previewRoom)
    return 'Phòng đã đổi sau khi xem trước — bấm Xem trước lại.';
  return warned > 0 && !preview.ackStudents
    ? `${warned} ngày có học viên trùng giờ với lớp khác — xem cảnh báo từng dòng, tích “Vẫn tạo” để tiếp tục.`
    : '';
}
