/** How the screens show sessions. */

import type { SessionView } from '../../runtime/phone';
import type { Model } from '../model';
import { hasEnded, isLogOf, kindLabels, kindOf, today } from '../model/session-facts';
import { badge, displayDay, row } from './blocks';
import { type Html, html } from './html';
import { own } from './own';
import { pageSize } from './usability/pager';

const kindStyles = { scheduled: 'teal', cancelled: 'amber', makeup: '' } as const;

/** The kind of a session. One that was held as planned says how far its record is. */
export function sessionBadge({ logs }: Pick<Model, 'logs'>, session: SessionView): Html {
  const kind = kindOf(session);
  if (kind !== 'scheduled' || !hasEnded(session)) return badge(kindLabels[kind], kindStyles[kind]);
  return badge(logs.some((log) => isLogOf(log, session)) ? 'Có nhật ký' : 'Đã kết thúc');
}

/** Where a list of sessions opens: at today, not where the timetable began months ago. */
export function pageOfToday(days: readonly string[]): number {
  const now = today();
  const opening = days.find((day) => day >= now) ?? days.at(-1) ?? '';
  return Math.floor(Math.max(0, days.indexOf(opening)) / pageSize) + 1;
}

export function sessionRow(session: SessionView): Html {
  const place = own(session.room, 'Chưa có phòng');
  const off = session.status === 'cancelled' ? ' · Đã nghỉ' : '';
  return row(
    `${session.classId} · ${session.start}–${session.end}`,
    html`${displayDay(session.date)} · ${place}${off}`,
    'session',
    { id: session.id },
  );
}
