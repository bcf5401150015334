/*
 * Works out which days a calendar view covers, where a step leads and how both are labelled in
 * Vietnamese. A mode and an anchor date determine the range, and the date arithmetic comes from
 * `../dates`. The anchor is checked first, so an invalid one is never calculated with.
 */
import {
  addDays,
  dateParts,
  dayAndMonth,
  dayLabel,
  endOfMonth,
  firstOfMonth,
  startOfMonth,
  startOfWeek,
  validDate,
} from '../dates';

type ViewMode = 'day' | 'week' | 'month';

/**
 * Both ends belong to the range; both are empty for an invalid anchor.
 */
export interface DateRange {
  readonly from: string;
  readonly to: string;
}

/** The days that a view shows; only these are loaded. */
export function rangeOf(mode: ViewMode, anchor: string): DateRange {
  if (!validDate(anchor)) return { from: '', to: '' };
  if (mode === 'day') return { from: anchor, to: anchor };
  if (mode === 'month') return { from: startOfMonth(anchor), to: endOfMonth(anchor) };
  const monday = startOfWeek(anchor);
  return { from: monday, to: addDays(monday, 6) };
}

export function shiftAnchor(mode: ViewMode, anchor: string, step: number): string {
  if (!validDate(anchor)) return anchor;
  if (mode === 'day') return addDays(anchor, step);
  // Months step to a first day, since the anchor's day may not exist there: 2026-01-31 by -1 gives
  // 2025-12-01.
  return mode === 'week' ? addDays(anchor, 7 * step) : firstOfMonth(anchor, step);
}

/** Names the step that the button takes: a narrow week view that steps by days asks for `day`. */
export function navStepLabel(mode: ViewMode, direction: number): string {
  const unit = mode === 'day' ? 'Ngày' : mode === 'month' ? 'Tháng' : 'Tuần';
  return `${unit} ${direction < 0 ? 'trước' : 'sau'}`;
}

const LONGEST_LIST = 400;

export function daysBetween(from: string, to: string): string[] {
  const days: string[] = [];
  if (!validDate(from) || !validDate(to)) return days;
  // Dates in this form sort as text, so a `from` after `to` gives an empty list. The cap ends the
  // loop for distant dates.
  for (let day = from; day <= to && days.length < LONGEST_LIST; day = addDays(day, 1)) days.push(day);
  return days;
}

export function rangeLabel(mode: ViewMode, anchor: string): string {
  if (!validDate(anchor)) return '';
  const { year, month } = dateParts(anchor);
  if (mode === 'day') return `${dayLabel(anchor)}/${year}`;
  if (mode === 'month') return `Tháng ${month}/${year}`;
  const { from, to } = rangeOf('week', anchor);
  return `${dayAndMonth(from)} – ${dayAndMonth(to)}/${dateParts(to).year}`;
}
