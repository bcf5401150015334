/** What the screens call a dated session: its lesson, its kind, its day. */
import { vietnamTime } from '../../common/vietnam-time';
import type { SessionView } from '../../runtime/phone';
import { badge } from '../ui/blocks';
import type { Html } from '../ui/html';
import { pageSize } from '../ui/usability/pager';

/** The lesson taught: a make-up keeps that of the session it replaces. */
export function lessonNo({ contentSessionNo, sessionNo }: SessionView): number | null {
  return contentSessionNo ?? sessionNo;
}

export function lessonText(session: SessionView): string {
  return String(lessonNo(session) ?? '—');
}

export type SessionKind = 'scheduled' | 'cancelled' | 'makeup';

export const kindLabels: Readonly<Record<SessionKind, string>> = {
  scheduled: 'Đã xếp lịch',
  cancelled: 'Đã nghỉ',
  makeup: 'Học bù',
};

const kindStyles = { scheduled: 'teal', cancelled: 'amber', makeup: '' } as const;

export function isMakeup({ makeupOf, kind }: SessionView): boolean {
  return makeupOf !== '' || kind === 'makeup';
}

export function kindOf(session: SessionView): SessionKind {
  if (session.status === 'cancelled') return 'cancelled';
  return isMakeup(session) ? 'makeup' : 'scheduled';
}

export function kindBadge(kind: SessionKind): Html {
  return badge(kindLabels[kind], kindStyles[kind]);
}

export function today(): string {
  return vietnamTime(Date.now()).date;
}

/** Where a list of sessions opens: at today, not where the timetable began months ago. */
export function pageOfToday(sessions: readonly SessionView[]): number {
  const next = sessions.findIndex(({ date }) => date >= today());
  const first = next < 0 ? Math.max(0, sessions.length - 1) : next;
  return Math.floor(first / pageSize) + 1;
}

const shortDate = new Intl.DateTimeFormat('vi-VN', {
  weekday: 'long',
  day: 'numeric',
  month: 'numeric',
  timeZone: 'UTC',
});

/** "Thứ Ba, 29/12" where the year goes without saying. */
export function shortDay(date: string): string {
  const midnight = Date.parse(date);
  return Number.isNaN(midnight) ? date : shortDate.format(midnight);
}
