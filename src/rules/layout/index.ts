/** What a window's width means for the portal's layout, and where the schedule's grid opens. */
import { filled, type Loose, list, type Rows } from '../../common/record';
import { compareText, text } from '../../common/text';
import type { Session } from '../../records';

interface Layout {
  readonly width: number;
  readonly bpS: boolean;
  readonly bpM: boolean;
  readonly bpL: boolean;
  readonly bpXl: boolean;
  readonly narrow: boolean;
  readonly midWidth: boolean;
  readonly compactSched: boolean;
  readonly staffNavPhone: boolean;
  /** Pixel height of one hour in the schedule. */
  readonly hourH: number;
}

export function fromWidth(viewport: unknown): Layout {
  const width = Math.max(0, Number(viewport) || 0);
  const narrow = width < 1024;
  const midWidth = width >= 600 && narrow;
  return {
    width,
    bpS: width < 600,
    bpM: midWidth,
    bpL: !narrow && width < 1440,
    bpXl: width >= 1440,
    narrow,
    midWidth,
    compactSched: narrow,
    staffNavPhone: narrow,
    hourH: narrow ? 96 : 112,
  };
}

export function splitNav<T>(
  items: readonly T[] | null | undefined,
  primaryCount: unknown,
): { readonly primary: readonly T[]; readonly more: readonly T[] } {
  const all = items ?? [];
  const count = Number(primaryCount) >= 1 ? Number(primaryCount) : 5;
  return { primary: all.slice(0, count), more: all.slice(count) };
}

type Row = Loose<Pick<Session, 'date' | 'startMin' | 'endMin'>>;

export function durationMin(session: Row | null | undefined): number {
  return Math.max(0, (Number(session?.endMin) || 0) - (Number(session?.startMin) || 0));
}

/** Sessions whose box in the schedule is too low for their text. */
export function shortSessions<S extends Row>(sessions: Rows<S>): S[] {
  return filled(sessions)
    .filter((session) => durationMin(session) > 0 && durationMin(session) < 30)
    .sort(
      (a, b) =>
        compareText(text(a.date), text(b.date)) || (Number(a.startMin) || 0) - (Number(b.startMin) || 0),
    );
}

/**
 * The minute at which the schedule opens: shortly before the session that runs or comes next, else before the
 * first one of today, else before the first one in view.
 */
export function scrollMinOf(sessions: Rows<Row>, now: unknown, today: unknown, dates: unknown): number {
  const days = list(dates).map(text);
  const inView = filled(sessions).filter(({ date }) => days.length === 0 || days.includes(text(date)));
  const todays = inView.filter(({ date }) => text(date) === text(today));
  const first = earliestStart(inView);
  const isNow = typeof now === 'number' && now >= 0 && now < 1440 && days.includes(text(today));
  if (!isNow) return Math.max(0, (first ?? 0) - 30);
  const coming = todays.filter((session) => Number(session.endMin) > now && durationMin(session) > 0);
  const start = earliestStart(coming) ?? earliestStart(todays) ?? first;
  return Math.max(0, start === undefined ? now - 60 : start - 30);
}

function earliestStart(sessions: readonly Row[]): number | undefined {
  const starts = sessions.map(({ startMin }) => Number(startMin ?? Number.NaN)).filter((start) => start >= 0);
  return starts.length > 0 ? Math.min(...starts) : undefined;
}
