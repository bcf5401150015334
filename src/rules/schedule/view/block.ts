import { minute } from '../../../common/clock';
import { finite } from '../../../common/number';
import { filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session } from '../../../records';

/** The drawn part of a day. It is only a frame: no stored time depends on it. */
interface DayWindow {
  readonly startMin: number;
  readonly endMin: number;
}

interface ViewWindow extends DayWindow {
  readonly full: boolean;
}

/** 09:00 to 22:00. */
export const DAY_WINDOW: DayWindow = { startMin: 540, endMin: 1320 };

export function dayWindow(full?: boolean): ViewWindow {
  return full ? { startMin: 0, endMin: 1440, full: true } : { ...DAY_WINDOW, full: false };
}

/** The window with the earliest session in it. It never grows past 22:00; later sessions are clipped. */
export function viewWindow(
  sessions: Rows<Loose<Session>>,
  full?: boolean,
  dates?: readonly string[] | null,
): ViewWindow {
  const window = dayWindow(full);
  if (full) return window;
  const starts = onDates(sessions, dates).flatMap(({ startMin }) => finite(startMin) ?? []);
  const earliest = Math.max(0, Math.min(window.startMin, ...starts));
  return { ...window, startMin: earliest - (earliest % 60) };
}

/** How many sessions the window does not show at all. */
export function outsideCount(
  sessions: Rows<Loose<Session>>,
  window?: DayWindow | null,
  dates?: readonly string[] | null,
): number {
  return onDates(sessions, dates).filter((session) => {
    const [start, end] = [minute(session.startMin), minute(session.endMin)];
    return Number.isFinite(start + end) && isOutside(start, end, window ?? DAY_WINDOW);
  }).length;
}

function onDates(sessions: Rows<Loose<Session>>, dates?: readonly string[] | null): Loose<Session>[] {
  return filled(sessions).filter(({ date }) => !dates?.length || dates.includes(text(date)));
}

function isOutside(start: number, end: number, window: DayWindow): boolean {
  return end <= window.startMin || start >= window.endMin;
}

/** How far below the window's top a minute lies, for scrolling to it. */
export function windowOffsetMin(min: unknown, window?: DayWindow | null): number {
  const { startMin, endMin } = window ?? DAY_WINDOW;
  return Math.max(0, Math.min(finite(min) ?? 0, endMin) - startMin);
}

/** A session drawn on the hour grid, in whole pixels. */
interface Block {
  readonly top: number;
  readonly height: number;
  readonly durationMin: number;
  readonly short: boolean;
  /** Short blocks lie above longer ones. */
  readonly z: number;
}

export function blockGeom(startMin: unknown, endMin: unknown, hourHeight: unknown): Block {
  const start = finite(startMin) ?? 0;
  const end = Math.max(start, finite(endMin) ?? 0);
  const perHour = finite(hourHeight) ?? 0;
  // Both edges are rounded, not the height, so that a block ends exactly where the next one begins. The division
  // comes last: a height per minute is mostly no exact number, and half a pixel would round down.
  const top = Math.round((start * perHour) / 60);
  const height = Math.max(0, Math.round((end * perHour) / 60) - top);
  const durationMin = end - start;
  const short = durationMin > 0 && durationMin < 30;
  return { top, height, durationMin, short, z: short ? 5 : 3 };
}

interface WindowBlock extends Block {
  readonly outside: boolean;
  readonly clipTop: boolean;
  readonly clipBottom: boolean;
}

/** The part of the session that the window shows; its duration stays that of the whole session. */
export function windowGeom(
  startMin: unknown,
  endMin: unknown,
  hourHeight: unknown,
  shown?: DayWindow | null,
): WindowBlock {
  const window = shown ?? DAY_WINDOW;
  const start = finite(startMin) ?? 0;
  const end = Math.max(start, finite(endMin) ?? 0);
  const whole = blockGeom(start, end, hourHeight);
  if (isOutside(start, end, window))
    return { ...whole, top: 0, height: 0, z: 3, outside: true, clipTop: false, clipBottom: false };
  const from = Math.max(start, window.startMin) - window.startMin;
  const to = Math.min(end, window.endMin) - window.startMin;
  const { top, height, z } = blockGeom(from, to, hourHeight);
  const clipTop = start < window.startMin;
  const clipBottom = end > window.endMin;
  return { ...whole, top, height, z, outside: false, clipTop, clipBottom };
}
