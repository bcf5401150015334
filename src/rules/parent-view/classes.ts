import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { compareText, text, trimmed } from '../../common/text';
import type { ClassRecord, Session } from '../../records';

interface ClassLine {
  readonly code: string;
  readonly program: string;
  readonly sched: string;
  readonly hasSched: boolean;
  readonly schedLabel: string;
  readonly room: string;
}

/**
 * A class without a fixed timetable has its sessions planned one by one: its next one is named, never "no timetable".
 */
export function classSide(
  classes: Rows<Loose<ClassRecord> & { readonly id?: unknown }>,
  sessions: Rows<Loose<Session>>,
  today: unknown,
  nowMin?: number | null,
): ClassLine[] {
  return filled(classes).map((row) => {
    const code = text(row.code) || text(row.id);
    const sched = trimmed(row.sched);
    const nextLine = sessions
      ? nextSessionLine(code, sessions, text(today), nowMin)
      : 'Lịch từng buổi xem ở mục Lịch học';
    return {
      code,
      program: text(row.programName) || text(row.programId),
      sched,
      hasSched: sched !== '',
      schedLabel: sched || nextLine,
      room: trimmed(row.room),
    };
  });
}

const WEEKDAYS = ['CN', 'T2', 'T3', 'T4', 'T5', 'T6', 'T7'];

function nextSessionLine(
  code: string,
  sessions: Rows<Loose<Session>>,
  today: string,
  nowMin: number | null | undefined,
): string {
  const isAhead = (session: Loose<Session>) => {
    const date = text(session.date);
    if (date !== today || (nowMin ?? null) === null) return date >= today;
    return (endMinute(session) ?? -1) > Number(nowMin);
  };
  const [next] = filled(sessions)
    .filter((session) => text(session.classId) === code && session.status !== 'cancelled' && isAhead(session))
    .map((session) => ({ date: text(session.date), slot: text(session.slot) }))
    .sort((one, other) => compareText(one.date + one.slot, other.date + other.slot));
  if (!next) return 'Chưa có buổi sắp tới trong lịch đã tải — xem tiếp ở mục Lịch học';
  const day = new Date(`${next.date}T00:00:00Z`);
  const dayLabel = `${WEEKDAYS[day.getUTCDay()]} ${day.getUTCDate()}/${day.getUTCMonth() + 1}`;
  return `Buổi tới: ${dayLabel}${next.slot && ` · ${next.slot}`}`;
}

function endMinute(session: Loose<Session>): number | null {
  const end = finite(session.endMin);
  if (end !== null) return end;
  const [, hours, minutes] = /[-–—]\s*(\d{1,2}):(\d{2})$/.exec(text(session.slot)) ?? [];
  return hours ? Number(hours) * 60 + Number(minutes) : null;
}
