/*
 * Finds sessions that overlap in time and share a class, a teacher or a room. The operation turns
 * its options into a range of dates, gives each session in it a start and an end in minutes, sets
 * aside those without a usable time and compares the rest pair by pair. What was set aside is
 * counted, and the answer then says that it is not complete.
 */
import { overlaps } from '../../../common/clock';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { DAY_MS, vietnamTime } from '../../../common/vietnam-time';
import type { ConflictKind, DataOperations, NamedSession } from '../../contract';
import { withTeacher } from '../centre/admin-work';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { adminOnly } from '../core/writing';

/**
 * Either minute may be NaN until the rows without a usable time are filtered out.
 */
type Timed = StoredRow<'sessions'> & NamedSession & { readonly startMin: number; readonly endMin: number };

/** The clash check of one day or week over all classes. */
export function clashReads(core: Core) {
  return {
    async adminScheduleConflicts(options) {
      if (!core.rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo đối chiếu lịch.');
      const given = fields(options);
      const mode = text(given.mode) || 'week';
      const anchor = text(given.anchor) || vietnamTime(core.environment.now()).date;
      const { from, to } = range(mode, anchor);

      const scanned = core
        .rows('sessions', (row) => {
          // Dates written as year, month and day sort as text in the order of time, so plain
          // comparison is enough.
          const date = text(row.date);
          return row.status !== 'cancelled' && date >= from && date <= to;
        })
        .map(
          (row): Timed => ({
            ...withTeacher(core, row),
            startMin: minutes(row, 'start'),
            endMin: minutes(row, 'end'),
          }),
        );
      // A comparison with NaN is false, so this drops unreadable times as well as sessions that
      // end when or before they begin.
      const valid = scanned.filter((row) => row.endMin > row.startMin);
      const pairs = valid.flatMap((a, index) =>
        valid.slice(index + 1).flatMap((b) => {
          // The minutes count within one day, so the dates must agree before the times mean
          // anything.
          const kinds = a.date === b.date && overlaps(a, b) ? shared(a, b) : [];
          return kinds.length ? [{ key: `${a.id}_${b.id}`, kinds, a, b }] : [];
        }),
      );
      const invalidSessions = scanned.length - valid.length;
      return {
        scope: { mode, anchor, from, to, staffUid: text(given.staffUid) },
        pairs,
        complete: invalidSessions === 0,
        truncated: false,
        truncatedBy: [],
        coverage: {
          sessionsScanned: scanned.length,
          pagesRead: 1,
          pairsFound: pairs.length,
          pairsReturned: pairs.length,
          invalidSessions,
        },
        demo: true,
      };
    },
  } satisfies Partial<DataOperations>;
}

/** The day itself, or the week from its Monday. */
function range(mode: string, anchor: string): { from: string; to: string } {
  const date = (ms: number) => new Date(ms).toISOString().slice(0, 10);
  // Parsed and written back in UTC, so the time zone of the device cannot move the day.
  const day = Date.parse(`${anchor}T00:00:00Z`);
  // 30 February would pass as 2 March.
  if (Number.isNaN(day) || date(day) !== anchor) throw refusal('Ngày demo chưa hợp lệ.');
  if (mode !== 'week') return { from: anchor, to: anchor };
  // getUTCDay gives Sunday as 0, and this turns it into days since Monday. Tuesday is 2, so (2 +
  // 6) % 7 goes back 1 day; Sunday goes back 6.
  const monday = day - ((new Date(day).getUTCDay() + 6) % 7) * DAY_MS;
  return { from: date(monday), to: date(monday + 6 * DAY_MS) };
}

/** NaN when the session has no readable time. */
function minutes(row: Unread, side: 'start' | 'end'): number {
  const stored = row[`${side}Min`];
  if (typeof stored === 'number') return stored;
  // '18:30' gives 18 and 30, hence 1110. An empty text has no second part, so its minute stays NaN
  // and so does the result.
  const [hour = Number.NaN, minute = Number.NaN] = text(row[side] || row[`${side}Time`])
    .split(':')
    .map(Number);
  return hour * 60 + minute;
}

function shared(a: StoredRow<'sessions'>, b: StoredRow<'sessions'>): ConflictKind[] {
  // Two empty values are not something in common.
  const same = (name: keyof Stored<'sessions'>) => Boolean(a[name]) && a[name] === b[name];
  // As soon as one session has a catalogue id the ids decide, so a room known only by its name
  // does not match one with an id.
  const sameRoom = a.roomId || b.roomId ? same('roomId') : same('room');
  const both = { class: same('classId'), staff: same('staffUid'), room: sameRoom };
  return (['class', 'staff', 'room'] as const).filter((kind) => both[kind]);
}
