/*
 * Matches the attendance rows and session logs of a class with its dated sessions. A record is
 * settled by its own session id, or by an administrator's confirmation made for exactly its
 * present version; anything else is unmapped. One side reads the stored confirmations to find
 * linked sessions and open records, and can turn the open ones into a refusal. The other takes a
 * round of new confirmations, checks each against the current records and sessions, and returns
 * the merged map for the caller to keep.
 */
import { finite, isNumber } from '../../common/number';
import { fields, filled, isRecord, list, type Rows, type Unread } from '../../common/record';
import { text } from '../../common/text';
import { type Refusal, type RefusalDetails, refuse, type UnmappedRecord } from './answers';
import { type Now, vnNow } from './clock';
import { type StaffSessions, sessionState } from './sessions';

/** An attendance row or a session log of a class. */
export interface RecordReference {
  /** `attendance/…` or `sessionLogs/…` */
  readonly path?: unknown;
  readonly sessionNo?: unknown;
  /**
   * Once set, the record counts as linked and is no longer open to review.
   */
  readonly sessionId?: unknown;
  /** When the store last wrote it; any later write changes it. */
  readonly v?: unknown;
}
export type RecordReferences = Rows<RecordReference>;

/** The record at exactly this version belongs to this session, or to none when the id is empty. */
interface Confirmation {
  readonly v: number;
  readonly sessionId: string;
  readonly sessionNo: number;
}

interface RecordCheck {
  /**
   * Counts every unmapped record, including those without a usable number, so it can exceed the
   * length of the list of numbers.
   */
  readonly unmappedCount: number;
  readonly unmappedNos: readonly number[];
  readonly unmappedDocs: readonly UnmappedRecord[];
  /**
   * A set of session ids, in which a key that is present means linked.
   */
  readonly linked: Readonly<Record<string, true>>;
}

/** The most records in one review, and in one answer. */
const REVIEW_LIMIT = 300;

/**
 * Sorts each record into linked, confirmed as belonging to no session, or unmapped. A confirmation
 * counts only while its version equals the record's, so any later write to the record reopens the
 * question.
 */
export function recordCheck(records: RecordReferences, review: unknown): RecordCheck {
  const docs = fields(fields(review).docs);
  const linked: Record<string, true> = {};
  const unmapped: UnmappedRecord[] = [];
  for (const record of filled(records)) {
    const path = text(record.path);
    const confirmation = confirmationOf(docs, path);
    // The record's own link wins over any confirmation.
    if (record.sessionId) linked[text(record.sessionId)] = true;
    else if (isNumber(record.v) && confirmation?.v === record.v) {
      // An empty id settles the record without linking a session: it is neither unmapped nor keeps
      // any session from moving.
      if (confirmation.sessionId) linked[text(confirmation.sessionId)] = true;
    } else {
      // Stale means that a confirmation exists but was made for another version. A record without
      // a numeric version gets null and cannot be confirmed, since a review item must repeat the
      // version as a number.
      unmapped.push({
        path,
        sessionNo: numberOf(record.sessionNo),
        v: isNumber(record.v) ? record.v : null,
        stale: confirmation !== null,
      });
    }
  }
  return {
    unmappedCount: unmapped.length,
    unmappedNos: ascending(unmapped.map((record) => record.sessionNo)),
    unmappedDocs: unmapped,
    linked,
  };
}

/**
 * Looks at own keys only, so a path that happens to match an inherited property name is not taken
 * for a confirmation.
 */
function confirmationOf(docs: Unread, path: string): Unread | null {
  const confirmation = Object.hasOwn(docs, path) ? docs[path] : null;
  return isRecord(confirmation) ? confirmation : null;
}

/** NaN when the record names no session number. */
function numberOf(sessionNo: unknown): number {
  return finite(sessionNo) ?? Number.NaN;
}

/**
 * Drops repeats and NaN, then sorts by value; the default sort compares as text and would put 10
 * before 3.
 */
function ascending(numbers: Iterable<number>): readonly number[] {
  return [...new Set(numbers)].filter(isNumber).sort((a, b) => a - b);
}

/** Nobody can tell whose sessions these records belong to, so no session changes teacher yet. */
export function ambiguityFail(check: RecordCheck, details: RefusalDetails): Refusal {
  // The count stays complete while the list of records is cut to the size of one review, so that
  // one answer can be confirmed in one round.
  const { unmappedCount, unmappedNos, unmappedDocs } = check;
  return refuse(
    `Lớp có ${unmappedCount} bản ghi điểm danh / nhật ký chưa nối buổi lịch (buổi số ${unmappedNos.join(', ')}) — ` +
      'không xác định được bản ghi thuộc buổi nào. Chưa đổi buổi nào. Quản trị đối chiếu và xác nhận trước ' +
      '(“Xác nhận đối chiếu bản ghi”).',
    {
      ambiguous: true,
      unmappedNos,
      unmappedCount,
      unmappedDocs: unmappedDocs.slice(0, REVIEW_LIMIT),
      ...details,
    },
  );
}

interface ReviewItem {
  readonly path?: unknown;
  readonly v?: unknown;
  readonly sessionId?: unknown;
}

/** The administrator says which session each of these records belongs to. */
export function decideRecordReview(
  items: readonly ReviewItem[] | null | undefined,
  current: RecordReferences,
  sessions: StaffSessions,
  review: unknown,
  nowMs: unknown,
): Refusal | { readonly ok: true; readonly docs: Unread; readonly count: number } {
  const given = list(items).map(fields);
  if (!given.length) return refuse('Chưa chọn bản ghi nào để đối chiếu.');
  if (given.length > REVIEW_LIMIT) return refuse(`Quá nhiều bản ghi một lượt (tối đa ${REVIEW_LIMIT}).`);
  const now = vnNow(nowMs);
  // Keyed by path, the same key under which confirmations are stored.
  const records = new Map(filled(current).map((record) => [text(record.path), record]));
  // A copy, so that earlier confirmations are kept and the caller's review stays as it was, even
  // when a later item is refused.
  const docs: Record<string, unknown> = { ...fields(fields(review).docs) };
  const seen = new Set<string>();
  for (const item of given) {
    const path = text(item.path);
    // Without this, the second of two items for one record would silently overwrite the first.
    if (seen.has(path)) return refuse('Bản ghi lặp trong lượt đối chiếu.');
    seen.add(path);
    const record = records.get(path);
    // The stale flag tells the caller that its view of the records is out of date, unlike the
    // refusals for a wrong choice.
    const changed = (what: string) => refuse(`Bản ghi ${path} ${what}`, { stale: true });
    if (!record) return changed('không còn hoặc không thuộc lớp — xem lại.');
    if (record.sessionId) return changed('đã nối buổi lịch — không cần đối chiếu.');
    // The item must name the version that was looked at: if the record is now at 7, an item with 6
    // is refused.
    if (!isNumber(item.v) || item.v !== record.v) {
      return changed('đã đổi sau lúc xem — xem lại trước khi xác nhận.');
    }
    const sessionId = text(item.sessionId);
    // An empty id says that the record belongs to no session, so there is nothing to check.
    const refusal = sessionId ? unfitSession(sessionId, sessions, now) : '';
    if (refusal) return refuse(refusal);
    const confirmation: Confirmation = { v: item.v, sessionId, sessionNo: numberOf(record.sessionNo) };
    docs[path] = confirmation;
  }
  // Runs after the loop because two items of the same round can clash with each other, not just
  // with what was there before.
  const clash = sessionWithTwoNumbers(records, docs);
  if (clash) {
    const session = filled(sessions).find(({ id }) => text(id) === clash.sessionId);
    return refuse(
      `Buổi ${text(session?.date) || clash.sessionId} bị ánh xạ vào nhiều số buổi (${clash.numbers.join(', ')}) — ` +
        'một buổi lịch chỉ ứng với một số buổi.',
    );
  }
  // The map holds old and new confirmations together; the count covers this round alone.
  return { ok: true, docs, count: given.length };
}

/**
 * Returns the reason, or an empty string if the session fits. Ended and running sessions fit,
 * since a record can only come from one that has begun.
 */
function unfitSession(sessionId: string, sessions: StaffSessions, now: Now): string {
  const session = filled(sessions).find(({ id }) => text(id) === sessionId);
  if (!session) return 'Buổi được chọn không thuộc lớp.';
  const state = sessionState(session, now);
  if (state === 'cancelled') return 'Không ánh xạ vào buổi đã hủy.';
  return state === 'movable'
    ? `Buổi ${text(session.date)} chưa diễn ra — bản ghi không thể thuộc buổi đó.`
    : '';
}

/** One dated session stands for one session of the curriculum. */
function sessionWithTwoNumbers(
  records: ReadonlyMap<string, RecordReference>,
  docs: Unread,
): { readonly sessionId: string; readonly numbers: readonly number[] } | undefined {
  // Gathers the curriculum numbers claimed for each session, from the records' own links and from
  // confirmations that still match their record's version. Numbers 3 and 5 on one session are a
  // clash. A missing number enters as NaN and is dropped by the sorting, so it cannot cause one.
  const numbers = new Map<string, Set<number>>();
  const add = (sessionId: unknown, sessionNo: unknown) => {
    const id = text(sessionId);
    if (id) numbers.set(id, (numbers.get(id) ?? new Set()).add(numberOf(sessionNo)));
  };
  for (const record of records.values()) add(record.sessionId, record.sessionNo);
  for (const path of Object.keys(docs)) {
    const confirmation = confirmationOf(docs, path);
    const record = records.get(path);
    if (confirmation && record && isNumber(record.v) && record.v === confirmation.v) {
      add(confirmation.sessionId, confirmation.sessionNo);
    }
  }
  return [...numbers]
    .map(([sessionId, found]) => ({ sessionId, numbers: ascending(found) }))
    .find((session) => session.numbers.length > 1);
}
