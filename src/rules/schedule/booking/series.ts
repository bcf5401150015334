import { finite } from '../../../common/number';
import { filled, type Loose, list, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session } from '../../../records';
import { addDays, validDate, weekday } from '../dates';
import { conflictText, findConflicts } from './conflicts';
import { normalize, type SessionForm, type SessionValue } from './form';

/** The most sessions that one run creates. */
export const SERIES_MAX = 60;
const SCAN_DAYS = 800;

interface SeriesQuestion {
  readonly from: string;
  readonly to: string;
  readonly count: number | null;
  readonly weekdays: readonly number[];
}

interface SeriesDates {
  readonly error: string;
  readonly dates: readonly string[];
  /** The series would have gone on past the limit. */
  readonly capped?: boolean;
  readonly max?: number;
}

/** The dates of a weekly series, up to `count` sessions or else up to the day `to`. */
export function seriesDates(question: Loose<SeriesQuestion> | null | undefined): SeriesDates {
  const from = text(question?.from);
  const to = text(question?.to);
  const count = text(question?.count) === '' ? null : (finite(question?.count) ?? 0);
  const chosen = list(question?.weekdays).map(finite);
  const weekdays = [0, 1, 2, 3, 4, 5, 6].filter((day) => chosen.includes(day));
  if (!validDate(from)) return refuse('Chọn ngày bắt đầu.');
  if (weekdays.length === 0) return refuse('Chọn ít nhất một thứ trong tuần.');
  if (count === null && !validDate(to)) return refuse('Chọn ngày kết thúc hoặc số buổi.');
  if (count !== null && !(Number.isInteger(count) && count >= 1))
    return refuse('Số buổi phải là số nguyên từ 1.');
  if (count === null && to < from) return refuse('Ngày kết thúc phải sau ngày bắt đầu.');

  const dates: string[] = [];
  let capped = false;
  for (let day = 0; day < SCAN_DAYS && !capped; day++) {
    const date = addDays(from, day);
    if (count === null ? date > to : dates.length === count) break;
    if (!weekdays.includes(weekday(date))) continue;
    if (dates.length === SERIES_MAX) capped = true;
    else dates.push(date);
  }
  return { error: '', dates, capped, max: SERIES_MAX };
}

function refuse(error: string): SeriesDates {
  return { error, dates: [] };
}

export interface SeriesItem {
  readonly date: string;
  /** The user left this date out. */
  readonly skip: boolean;
  readonly contentSessionNo: number | null;
  readonly value: SessionValue | null;
  readonly error: string;
}

/** One session form for each date. A date left out uses up no content number. */
export function seriesItems(
  dates: readonly string[] | null | undefined,
  base: Loose<Omit<SessionForm, 'date'> & Pick<Session, 'roomId'>> | null | undefined,
  startNo?: unknown,
  skipped?: Readonly<Record<string, unknown>> | null,
  maxNo?: number | null,
): SeriesItem[] {
  const roomId = text(base?.roomId);
  let next = finite(startNo);
  return filled(dates).map((date) => {
    const skip = Boolean(skipped?.[date]);
    const contentSessionNo = skip || next === null ? null : next++;
    const { reason, value } = normalize({ ...base, date, room: roomId ? '' : base?.room });
    const beyond = contentSessionNo !== null && typeof maxNo === 'number' && contentSessionNo > maxNo;
    return {
      date,
      skip,
      contentSessionNo,
      value: value ? { ...value, ...(roomId && { roomId }) } : null,
      error:
        reason ||
        (beyond ? `Buổi nội dung ${contentSessionNo} vượt mục lục của khóa (tối đa ${maxNo}).` : ''),
    };
  });
}

export type PreviewedItem<T extends Loose<Session> = Session> = SeriesItem & {
  readonly conflicts: readonly T['id'][];
  readonly conflictText: string;
};

/** Only reports the clashes: the user leaves the date out or changes the series. */
export function seriesPreview<T extends Loose<Session>>(
  items: Rows<SeriesItem>,
  existing: Rows<T>,
): PreviewedItem<T>[] {
  return filled(items).map((item) => {
    const hits = item.skip || !item.value ? [] : findConflicts(item.value, existing);
    return { ...item, conflicts: hits.map(({ id }) => id), conflictText: conflictText(hits) };
  });
}

/** The same for every attempt of one run, so that a repeated run never creates a date twice. */
export function seriesOpId(seriesKey: unknown, date: unknown): string {
  const key = text(seriesKey)
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 40);
  return `ser_${key}_${text(date).replaceAll('-', '')}`.slice(0, 80);
}
