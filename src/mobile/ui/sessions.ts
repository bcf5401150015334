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
export function pageOfToday(days: readonly string[]): number {
  // Expects the days in ascending order, written so that they compare as text. If all have passed,
  // the last day is taken, at its first row. With a `pageSize` of 10, index 23 gives page 3; an
  // empty list gives page 1.
  const now = today();
  const opening = days.find((day) => day >= now) ?? days.at(-1) ?? '';
  return Math.floor(Math.max(0, days.indexOf(opening)) / pageSize) + 1;
}

export function sessionRow(session: SessionView): Html {
  // A missing room gets the app's own words, which stay open to translation.
  const place = own(session.room, 'Chưa có phòng');
  const off = session.status === 'cancelled' ? ' · Đã nghỉ' : '';
  return row(
    `${session.classId} · ${session.start}–${session.end}`,
    html`${displayDay(session.date)} · ${place}${off}`,
    'session',
    { id: session.id },
  );
}
