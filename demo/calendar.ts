import { vietnamMidnight } from '../src/common/vietnam-time';
import { addDays, dayShort, todayVn, toMin, weekday } from '../src/rules/schedule';

/** All dates of the demo count from the day of the build: 0 is today, -7 the same weekday a week ago. */
export interface Calendar {
  readonly today: string;
  day(offset: number): string;
  /** The instant of a Vietnam clock time, "18:00", on that day. */
  at(offset: number, clock: string): number;
}

export function calendarOf(today: string = todayVn()): Calendar {
  const day = (offset: number): string => addDays(today, offset);
  return {
    today,
    day,
    at: (offset, clock) => vietnamMidnight(day(offset)) + (toMin(clock) ?? 0) * 60_000,
  };
}

export function isWeekend(date: string): boolean {
  return [0, 6].includes(weekday(date));
}

/** "T2" to "CN". */
export function weekdayCode(date: string): string {
  return dayShort(date).split(' ')[0] ?? '';
}
