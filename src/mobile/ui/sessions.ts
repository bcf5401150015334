/** How the screens show sessions. */

import type { SessionView } from '../../runtime/phone';
import { kindLabels, type SessionKind, today } from '../model/session-facts';
import { badge, displayDay, row } from './blocks';
import { type Html, html } from './html';
import { own } from './own';
import { pageSize } from './usability/pager';

const kindStyles = { scheduled: 'teal', cancelled: 'amber', makeup: '' } as const;

export function kindBadge(kind: SessionKind): Html {
  return badge(kindLabels[kind], kindStyles[kind]);
}

/** Where a list of sessions opens: at today, not where the timetable began months ago. */
export function pageOfToday(sessions: readonly SessionView[]): number {
  const next = sessions.findIndex(({ date }) => date >= today());
  const first = next < 0 ? Math.max(0, sessions.length - 1) : next;
  return Math.floor(first / pageSize) + 1;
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
