/** What the screens call a dated session: its lesson, its kind, its day. */
import { vietnamDayText, vietnamTime } from '../../common/vietnam-time';
import type { SessionView } from '../../runtime/phone';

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

export function isMakeup({ makeupOf, kind }: SessionView): boolean {
  return makeupOf !== '' || kind === 'makeup';
}

export function kindOf(session: SessionView): SessionKind {
  if (session.status === 'cancelled') return 'cancelled';
  return isMakeup(session) ? 'makeup' : 'scheduled';
}

export function today(): string {
  return vietnamTime(Date.now()).date;
}

/** Whether the session is still to come or under way. */
export function isUpcoming({ status, date, end }: SessionView, now = Date.now()): boolean {
  return status !== 'cancelled' && Date.parse(`${date}T${end}:00+07:00`) > now;
}

/** "Thứ Ba, 29/12" where the year goes without saying. */
export function shortDay(date: string): string {
  const midnight = Date.parse(date);
  return Number.isNaN(midnight) ? date : vietnamDayText(midnight, 'without year');
}
