/** What the dialog of a teacher change says: the terms, the server's preview and the records to be sorted out. */

import { hhmm } from '../../common/clock';
import { finite } from '../../common/number';
import { fields, filled, isRecord, type Loose, list, type Rows } from '../../common/record';
import { compareText, text } from '../../common/text';
import { vietnamTime } from '../../common/vietnam-time';
import { dayFirst } from '../../common/words';
import type { ClassRecord, Session } from '../../records';

type SessionRow = Loose<Session> | null | undefined;

export const MODES = {
  replace: 'Thay giáo viên từ ngày',
  coteach: 'Thêm đồng giảng từ ngày',
  remove: 'Gỡ đồng giảng từ ngày',
} as const;

/** The page reads classes with the store's own timestamps; the plain ones of the server do not come here. */
export function toMs(value: unknown): number | null {
  // Numbers come back unchanged. Of the two object forms, `toMillis` is tried first and keeps the
  // milliseconds, while a bare `seconds` gives whole seconds, so `{ seconds: 4 }` becomes 4000.
  // Any other value is null, which `termsView` takes as a term without a limit on that side.
  if (typeof value === 'number') return value;
  const stamp = fields(value);
  if (typeof stamp.toMillis === 'function') return Number(stamp.toMillis());
  return typeof stamp.seconds === 'number' ? stamp.seconds * 1000 : null;
}

export function vnDate(ms: unknown): string {
  // The check is on the type and not on truthiness, so time 0 still gets a date. `effectText`
  // relies on the empty string to leave out its sentence.
  return typeof ms === 'number' ? dayFirst(vietnamTime(ms).date) : '';
}

export function sessionLine(session: SessionRow): string {
  if (!session) return '';
  // A minute that `finite` turns into null is shown as minute 0, so the line keeps both of its
  // ends.
  const [start, end] = [session.startMin, session.endMin].map((minute) => hhmm(finite(minute) ?? 0));
  const classCode = session.classId ? ` · ${session.classId}` : '';
  return `${dayFirst(session.date)} · ${start}–${end}${classCode}`;
}

export function subWindowText(session: SessionRow): string {
  if (!session) return '';
  // Only the start and the date shape this text. The end of the session plays no part, since the
  // window runs to the end of the day.
  const start = hhmm(finite(session.startMin) ?? 0);
  return (
    `Ghi được từ 15 phút trước ${start} tới hết ngày ${dayFirst(session.date)} (giờ Việt Nam). ` +
    'Ngoài khung này, quản trị ghi hoặc sửa giúp.'
  );
}

const ROLES = { main: 'GV chính', co: 'Đồng giảng' } as const;
/** In the order in which the dialog lists them. */
const STATES = { live: 'Đang phụ trách', future: 'Sắp nhận', ended: 'Đã kết thúc' } as const;

export interface TermRow {
  readonly uid: string;
  readonly name: string;
  readonly role: keyof typeof ROLES;
  readonly roleLabel: string;
  readonly state: keyof typeof STATES;
  readonly stateLabel: string;
  readonly span: string;
}

/** Who teaches the class, taught it or will teach it. */
export function termsView(
  cls: Loose<ClassRecord> | null | undefined,
  nowMs: number,
  nameOf: (uid: string) => string = (uid) => uid,
): readonly TermRow[] {
  const row = (uid: string, isMain: boolean, state: TermRow['state'], span: string): TermRow => {
    const role = isMain ? 'main' : 'co';
    return { uid, name: nameOf(uid), role, roleLabel: ROLES[role], state, stateLabel: STATES[state], span };
  };
  // Without a record of terms the plain list counts: everybody is live, the first is main and no
  // span is shown. An empty record of terms does not come here and gives no rows at all.
  if (!isRecord(cls?.staffTerms)) {
    return list(cls?.staffUids).map((uid, index) => row(text(uid), index === 0, 'live', ''));
  }
  // The order of the keys in `STATES` is the sort rank: live 0, future 1, ended 2. Moving a key
  // there reorders the dialog.
  const states = Object.keys(STATES);
  // Entries that are not records are dropped. The rest is sorted by state, then main before
  // co-teachers, then by name under Vietnamese collation, so names have to be resolved before the
  // sort.
  return Object.entries(cls.staffTerms)
    .filter(([, term]) => isRecord(term))
    .map(([uid, term]) => {
      const { from, until, role } = fields(term);
      const [fromMs, untilMs] = [toMs(from), toMs(until)];
      return row(uid, role === 'main', stateAt(nowMs, fromMs, untilMs), spanText(fromMs, untilMs));
    })
    .sort(
      (a, b) =>
        states.indexOf(a.state) - states.indexOf(b.state) ||
        Number(b.role === 'main') - Number(a.role === 'main') ||
        a.name.localeCompare(b.name, 'vi'),
    );
}

function stateAt(nowMs: number, fromMs: number | null, untilMs: number | null): TermRow['state'] {
  // The start belongs to the term and the end does not. With a term from 10 until 20, 9 is future,
  // 10 and 19 are live and 20 is ended. A null limit never excludes anything.
  if (fromMs !== null && nowMs < fromMs) return 'future';
  return untilMs !== null && nowMs >= untilMs ? 'ended' : 'live';
}

/** Terms end at 00:00, so the last day is the one before. */
function spanText(fromMs: number | null, untilMs: number | null): string {
  // Each side is a list of no or one part, so an open side leaves no stray space and a term open
  // on both sides gives an empty text.
  const from = fromMs === null ? [] : [`từ ${vnDate(fromMs)}`];
  const until = untilMs === null ? [] : [`đến hết ${vnDate(untilMs - 1)}`];
  return [...from, ...until].join(' ');
}

export function mainUidAt(cls: Loose<ClassRecord> | null | undefined, nowMs: number): string {
  // Ended and future terms are out, even those of a main teacher. If no live row is main, the
  // first live one stands in, and with nobody live the result is an empty string.
  const live = termsView(cls, nowMs).filter((row) => row.state === 'live');
  return (live.find((row) => row.role === 'main') ?? live[0])?.uid ?? '';
}

interface Line {
  readonly line: string;
}

export interface ChangeSummary {
  readonly ok: boolean;
  readonly head: string;
  readonly moving: readonly Line[];
  readonly excluded: readonly Line[];
  readonly conflicts: readonly Line[];
  readonly hasMoving: boolean;
  readonly hasExcluded: boolean;
  readonly hasConflicts: boolean;
  readonly ambiguous: boolean;
}

/** The server's preview of a teacher change or a hand-over, in words. */
export function summary(preview: unknown): ChangeSummary {
  const given = fields(preview);
  const moving = list(given.moving).map((session) => ({ line: sessionLine(fields(session)) }));
  const excluded = list(given.excluded)
    .map(fields)
    .map((item) => {
      const reason = item.reason ? ` — ${item.reason}` : '';
      // An excluded entry either wraps its session in `session` or is the session itself; both
      // forms are read.
      return { line: sessionLine(isRecord(item.session) ? item.session : item) + reason };
    });
  const conflicts = list(given.conflicts)
    .map(fields)
    .map(({ kind, session, other }) => {
      // Every kind other than `inSet` gets the wording for a clash with the receiver's own
      // timetable.
      const clash =
        kind === 'inSet' ? 'trùng giờ với buổi cũng đang chuyển' : 'trùng lịch sẵn có của người nhận';
      // The clash is named only when the other session is given; otherwise the line shows just the
      // session that was to move.
      const against = isRecord(other) ? ` ${clash} ${sessionLine(other)}` : '';
      return { line: sessionLine(fields(session)) + against };
    });
  // The lists are filled whatever `ok` says, so a refused change can still show its conflicts.
  // Only the head differs: a count and an effective date, or the reason for the refusal.
  const ok = Boolean(given.ok);
  return {
    ok,
    head: ok
      ? (moving.length ? `${moving.length} buổi sẽ chuyển.` : 'Không có buổi nào phải chuyển.') +
        effectText(given.due, given.effectiveMs)
      : text(given.reason) || 'Không thực hiện được.',
    moving,
    excluded,
    conflicts,
    hasMoving: moving.length > 0,
    hasExcluded: excluded.length > 0,
    hasConflicts: conflicts.length > 0,
    ambiguous: Boolean(given.ambiguous),
  };
}

function effectText(due: unknown, effectiveMs: unknown): string {
  // `due` wins over a date. With neither, the result is an empty string and the head ends after
  // its count.
  if (due) return ' Có hiệu lực ngay.';
  const day = vnDate(effectiveMs);
  return day && ` Có hiệu lực từ 00:00 ngày ${day} (giờ Việt Nam).`;
}

/** Records that no session is known for, gathered by the session number that they carry. */
export interface AmbiguityGroup {
  /** Null for records without a number; their group's key is `?`. */
  readonly sessionNo: number | null;
  readonly docs: readonly { readonly path: string; readonly v: unknown }[];
  readonly stale: boolean;
  readonly label: string;
}

/**
 * Both the group's label and the lookup in `reviewItems` use this key, so the caller must store
 * its choices under the same text. Only null becomes `?`; a session number 0 keeps its own key.
 */
const keyOf = (sessionNo: number | null) => text(sessionNo ?? '?');

export function ambiguityGroups(records: unknown): readonly AmbiguityGroup[] {
  const rows = list(records)
    .map(fields)
    .filter((record) => record.path);
  // Numbers that `finite` rejects all become null and so fall into one group. The Set keeps one
  // entry for each number, and the sort then puts the null group last.
  const numbers = [...new Set(rows.map((record) => finite(record.sessionNo)))];
  numbers.sort((a, b) => (a ?? Number.MAX_VALUE) - (b ?? Number.MAX_VALUE));
  return numbers.map((sessionNo) => {
    const members = rows.filter((record) => finite(record.sessionNo) === sessionNo);
    // Only the path tells the two kinds apart: whatever is not under `sessionLogs/` is counted as
    // attendance.
    const logs = members.filter((record) => text(record.path).startsWith('sessionLogs/')).length;
    const stale = members.some((record) => record.stale);
    // A count of 0 is falsy and is filtered out of the label. Three records with one log give `1
    // nhật ký, 2 điểm danh`; three logs give only `3 nhật ký`.
    const counts = [logs && `${logs} nhật ký`, members.length - logs && `${members.length - logs} điểm danh`];
    return {
      sessionNo,
      docs: members.map(({ path, v }) => ({ path: text(path), v })),
      stale,
      label:
        `Buổi số ${keyOf(sessionNo)} — ${counts.filter(Boolean).join(', ')}` +
        (stale ? ' (đã sửa sau lần đối chiếu trước)' : ''),
    };
  });
}

/** The sessions that a record can belong to: those that have begun, the latest first. */
export function mapOptions(
  sessions: Rows<Loose<Session>>,
  nowMs: number,
): readonly { readonly id: string; readonly label: string }[] {
  const now = vietnamTime(nowMs);
  // A session without a start sorts as the latest of its day. If it is today's, it counts as not
  // yet begun.
  const start = (session: Loose<Session>) => finite(session.startMin) ?? Number.MAX_VALUE;
  return filled(sessions)
    .filter((session) => {
      const date = text(session.date);
      // Dates are compared as text, which follows the calendar only while both are written year
      // first. A session that starts in the current minute has begun.
      const begun = date < now.date || (date === now.date && start(session) <= now.minute);
      return begun && session.status !== 'cancelled';
    })
    .sort((a, b) => compareText(text(b.date), text(a.date)) || start(b) - start(a))
    .map((session) => ({ id: text(session.id), label: sessionLine({ ...session, classId: '' }) }));
}

/** Only groups that the administrator has decided are sent. An empty choice says: of no session. */
export function reviewItems(
  groups: readonly AmbiguityGroup[],
  choice: Readonly<Record<string, unknown>>,
): readonly { readonly path: string; readonly v: unknown; readonly sessionId: string }[] {
  return groups.flatMap(({ sessionNo, docs }) => {
    const key = keyOf(sessionNo);
    // Testing for the key, not for a truthy value, keeps an undecided group apart from one that
    // was decided with an empty choice; the latter must still be sent.
    if (!Object.hasOwn(choice, key)) return [];
    // One choice covers the whole group, so each of its records gets the same session.
    return docs.map(({ path, v }) => ({ path, v, sessionId: text(choice[key]) }));
  });
}
