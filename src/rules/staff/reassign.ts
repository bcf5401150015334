/*
 * Decides whether a class may get a new teacher, gain a co-teacher or lose one from a given
 * Vietnam day, and answers with a refusal or a complete plan; it stores nothing itself. The entry
 * function checks what the three kinds of change share and packs it into one Change, which goes to
 * the branch for the mode. Each branch refuses at the first rule that fails, or hands the class's
 * new terms to a common builder that fills in the plan. Only a replacement moves sessions, so it
 * alone looks at record links, time conflicts and the number of writes.
 */
import { isNumber } from '../../common/number';
import { filled, list } from '../../common/record';
import { text } from '../../common/text';
import { vietnamMidnight } from '../../common/vietnam-time';
import { checkReceiver } from './accounts';
import {
  type Conflict,
  type Excluded,
  type Refusal,
  refuse,
  type SessionSummary,
  type StaffClass,
  type StaffUser,
} from './answers';
import { type Now, validYmd, vnNow } from './clock';
import { ambiguityFail, type RecordReferences, recordCheck } from './record-review';
import {
  estimateWrites,
  isOfClass,
  type StaffSession,
  type StaffSessions,
  sessionState,
  splitSessions,
  startedToday,
  summaryOf,
  teacherConflicts,
  WRITE_LIMIT,
} from './sessions';
import {
  classTerms,
  staffUidsOf,
  type Term,
  type Terms,
  termActiveAt,
  termLiveOrFuture,
  termOf,
} from './terms';

export type ReassignMode = 'replace' | 'coteach' | 'remove';

export interface ReassignOptions {
  /** The kind of change; without one, a teacher is replaced. */
  readonly mode?: unknown;
  readonly classId?: unknown;
  /** The receiver, the new co-teacher, or the co-teacher to remove. */
  readonly toUid?: unknown;
  /** Who is replaced; when empty, the class's main teacher. */
  readonly fromUid?: unknown;
  /**
   * A 'YYYY-MM-DD' string; other forms and impossible days are refused.
   */
  readonly effectiveFrom?: unknown;
  readonly classRow?: StaffClass | null;
  readonly toUser?: StaffUser | null;
  /**
   * The current time in milliseconds; the system clock is read when this is not a number.
   */
  readonly nowMs?: unknown;
  /**
   * Read on replacements and removals; adding a co-teacher ignores it.
   */
  readonly classSessions?: StaffSessions;
  readonly records?: RecordReferences;
  readonly review?: unknown;
  /**
   * What the receiver already teaches, compared with the moving sessions on a replacement.
   */
  readonly receiverSessions?: StaffSessions;
}

interface ReassignPlan {
  readonly ok: true;
  readonly mode: ReassignMode;
  readonly classId: string;
  readonly toUid: string;
  readonly effectiveFrom: string;
  readonly today: string;
  readonly nowMin: number;
  /** It takes effect at once. */
  readonly due: boolean;
  readonly effectiveMs: number;
  /**
   * Filled on replacements; the other two modes leave it empty, as they do the excluded sessions
   * and the conflicts.
   */
  readonly moving: readonly SessionSummary[];
  readonly excluded: readonly Excluded[];
  readonly conflicts: readonly Conflict[];
  readonly writeCount: number;
  readonly writeLimit: number;
  readonly fromUid: string;
  /** On replacements: when the replaced teacher's term ends. */
  readonly fromUntilMs?: number;
  /**
   * All terms of the class after the change, not just the changed ones. A removed term that had
   * not begun is missing here, so merging this into the old terms would bring it back.
   */
  readonly terms: Terms;
  readonly staffUids: readonly string[];
  readonly termLog: {
    readonly mode: ReassignMode;
    readonly toUid: string;
    readonly fromUid: string;
    readonly effectiveFrom: string;
  };
}

/** The change as asked for, with what all three kinds need to know. */
interface Change {
  readonly mode: ReassignMode;
  readonly classId: string;
  readonly toUid: string;
  readonly effectiveFrom: string;
  readonly effectiveMs: number;
  readonly due: boolean;
  readonly nowMs: number;
  readonly now: Now;
  readonly cls: StaffClass;
  readonly terms: Terms;
}

/** Changes the teachers of a class from 00:00 of a Vietnam day. */
export function decideReassignStaff(options: ReassignOptions = {}): Refusal | ReassignPlan {
  // A missing mode means replacement, but an unknown one is refused rather than treated as the
  // default.
  const mode = text(options.mode) || 'replace';
  if (mode !== 'replace' && mode !== 'coteach' && mode !== 'remove') {
    return refuse('Kiểu thay đổi không hợp lệ.');
  }
  const classId = text(options.classId);
  const toUid = text(options.toUid);
  if (!classId || !toUid) return refuse('Thiếu lớp hoặc giáo viên nhận.');
  const effectiveFrom = text(options.effectiveFrom);
  // This has to come before the date is used: the comparisons below order dates as strings, which
  // works only for the fixed YYYY-MM-DD form.
  if (!validYmd(effectiveFrom)) {
    return refuse('Cần ngày hiệu lực có thật, dạng YYYY-MM-DD (theo lịch Việt Nam).');
  }
  const cls = options.classRow;
  if (!cls) return refuse('Lớp không tồn tại.');
  // On a removal toUid names the person who leaves, so the receiver's check does not apply.
  const unfit = mode === 'remove' ? '' : checkReceiver(options.toUser, toUid);
  if (unfit) return refuse(unfit);

  const nowMs = isNumber(options.nowMs) ? options.nowMs : Date.now();
  const now = vnNow(nowMs);
  // One reading of the clock serves the whole decision, so that the terms and the session states
  // are judged at the same moment. A change is due from today or any earlier day: with today
  // 2026-03-02, the 2nd is due and the 3rd is not.
  const change: Change = {
    mode,
    classId,
    toUid,
    effectiveFrom,
    effectiveMs: vietnamMidnight(effectiveFrom),
    due: effectiveFrom <= now.today,
    nowMs,
    now,
    cls,
    terms: classTerms(cls),
  };
  if (mode === 'remove') return removeCoTeacher(change, options.classSessions);
  return mode === 'coteach' ? addCoTeacher(change) : replaceTeacher(change, options);
}

function removeCoTeacher(change: Change, classSessions: StaffSessions): Refusal | ReassignPlan {
  const { toUid: uid, effectiveFrom, effectiveMs, nowMs, now, classId } = change;
  // The terms without this person serve twice: to see whether another teacher is left, and as the
  // result when the term had not begun.
  const { [uid]: _, ...others } = change.terms;
  const term = termOf(change.terms, uid);
  if (!termLiveOrFuture(term, nowMs)) return refuse('Người này không còn phân công ở lớp.');
  if (term.role === 'main') return refuse('Đây là giáo viên chính — dùng “Thay giáo viên”.');
  // A colleague whose term is still to begin counts as well.
  if (!Object.values(others).some((other) => termLiveOrFuture(other, nowMs))) {
    return refuse('Không gỡ giáo viên cuối của lớp.');
  }
  // A session in progress also blocks the removal, since only cancelled and ended ones are left
  // out.
  const left = filled(classSessions).filter(
    (session) =>
      isTaughtFrom(session, change, uid) && !['cancelled', 'ended'].includes(sessionState(session, now)),
  );
  if (left.length) {
    return refuse(
      `Còn ${left.length} buổi từ ${effectiveFrom} được gán cho giáo viên này — đổi giáo viên các buổi đó trước.`,
      { moving: left.map(summaryOf) },
    );
  }
  // The check above lets ended sessions through; this one catches those that ended earlier today,
  // when the removal would take effect at once.
  if (change.due && startedToday(classSessions, uid, now, classId).length) {
    return refuse('Giáo viên đã / đang dạy lớp này hôm nay — chọn ngày hiệu lực từ ngày mai.');
  }
  // Ending a term at or before its start would leave an empty span, so it is dropped instead. For
  // a term from 10 March, removal from the 10th deletes it, while removal from the 11th keeps the
  // one day. A null start is open, so such a term has begun.
  const neverBegan = term.fromMs !== null && effectiveMs <= term.fromMs;
  // The new end counts even when the term would have ended earlier.
  const terms = neverBegan ? others : { ...change.terms, [uid]: { ...term, untilMs: effectiveMs } };
  return planOf(change, terms, { fromUid: uid });
}

/** The new co-teacher gets rights on the class; no session changes hands. */
function addCoTeacher(change: Change): Refusal | ReassignPlan {
  const { toUid, effectiveMs, nowMs, terms } = change;
  // A term that is over does not block; the new one replaces it under the same uid.
  if (termLiveOrFuture(termOf(terms, toUid), nowMs)) {
    return refuse('Người này đã có phân công ở lớp (hiện tại hoặc sắp tới).');
  }
  const term: Term = { fromMs: effectiveMs, untilMs: null, role: 'co' };
  return planOf(change, { ...terms, [toUid]: term }, { fromUid: '' });
}

function replaceTeacher(change: Change, options: ReassignOptions): Refusal | ReassignPlan {
  const { toUid, effectiveMs, nowMs, now, terms, classId } = change;
  const fromUid = text(options.fromUid) || mainTeacher(change);
  if (!fromUid) return refuse('Lớp chưa có giáo viên để thay — dùng “Thêm đồng giảng”.');
  if (fromUid === toUid) return refuse('Giáo viên nhận trùng giáo viên đang dạy.');
  const leaving = termOf(terms, fromUid);
  if (!termLiveOrFuture(leaving, nowMs)) {
    return refuse('Giáo viên được thay không còn phân công ở lớp này.');
  }
  // The replaced teacher must keep at least one day, so the same day as the start is refused too.
  if (leaving.fromMs !== null && effectiveMs <= leaving.fromMs) {
    return refuse('Ngày hiệu lực phải sau ngày bắt đầu phân công của giáo viên được thay.');
  }
  // Ends are exclusive: a term that ends at this very midnight has nothing left to hand over.
  if (leaving.untilMs !== null && effectiveMs >= leaving.untilMs) {
    return refuse('Giáo viên được thay đã kết thúc phân công trước ngày này.');
  }
  const own = termOf(terms, toUid);
  // The receiver's own term can be carried on only if it has no end and already runs on the
  // effective day, as with a co-teacher who becomes main. Any other live or future term is refused
  // below, because one uid holds one term and the new one would overwrite it.
  const kept = own?.untilMs === null && termActiveAt(own, effectiveMs) ? own : null;
  if (termLiveOrFuture(own, nowMs) && !kept) {
    return refuse(
      'Giáo viên nhận đã có phân công khác ở lớp này (khoảng không khớp) — xử lý khoảng đó trước.',
    );
  }
  if (change.due && startedToday(options.classSessions, fromUid, now, classId).length) {
    return refuse(
      'Giáo viên được thay đã / đang dạy lớp này hôm nay — đổi ngay sẽ cắt quyền ghi nhật ký / điểm danh. ' +
        'Chọn ngày hiệu lực từ ngày mai.',
      { startedToday: true },
    );
  }

  // Sessions linked to a record, directly or by confirmation, stay with the teacher who has them.
  const check = recordCheck(options.records, options.review);
  const isTheirs = (session: StaffSession) => isTaughtFrom(session, change, fromUid);
  const split = splitSessions(options.classSessions, isTheirs, now, check.linked);
  const moving = split.moving.map(summaryOf);
  const { excluded } = split;
  // Unmapped records matter only when something would move, as one of them might belong to a
  // moving session.
  if (moving.length && check.unmappedCount) return ambiguityFail(check, { moving, excluded });
  const conflicts = teacherConflicts(split.moving, options.receiverSessions, toUid);
  const writeCount = estimateWrites(split.moving, 2);
  // Refusals for conflicts or size carry the same details as a plan, so the caller can show which
  // sessions are concerned.
  const impact = { moving, excluded, conflicts, writeCount, writeLimit: WRITE_LIMIT };
  if (conflicts.length) {
    return refuse(`Giáo viên nhận trùng giờ ${conflicts.length} chỗ — chưa đổi buổi nào.`, {
      conflict: true,
      ...impact,
    });
  }
  // With each session on its own day, a replacement needs 3 writes a session plus 5: 148 sessions
  // give 449 and pass, 149 give 452 and are refused.
  if (writeCount > WRITE_LIMIT) {
    return refuse(
      `Quá nhiều buổi trong một lần (${moving.length} buổi) — chọn ngày hiệu lực muộn hơn hoặc xử lý từng ` +
        'giai đoạn. Chưa đổi buổi nào.',
      { tooLarge: true, ...impact },
    );
  }
  // A kept term retains its earlier start, even a null one, which a plain fallback with ?? would
  // turn into the effective day. The role follows a leaving main teacher; otherwise a receiver who
  // is already main stays main.
  const received: Term = {
    fromMs: kept ? kept.fromMs : effectiveMs,
    untilMs: null,
    role: leaving.role === 'main' ? 'main' : (kept?.role ?? 'co'),
  };
  // One term ends at the instant the other begins, so there is neither a gap nor an overlap. The
  // two keys differ because equal uids were refused above.
  const newTerms = { ...terms, [fromUid]: { ...leaving, untilMs: effectiveMs }, [toUid]: received };
  return planOf(change, newTerms, { ...impact, fromUid, fromUntilMs: effectiveMs });
}

/**
 * The first main teacher whose term is live or still to come, else the first uid listed on the
 * class. That fallback is not checked here; replaceTeacher refuses if it is empty or has no
 * current term.
 */
function mainTeacher({ terms, nowMs, cls }: Change): string {
  const main = Object.entries(terms).find(
    ([, term]) => term.role === 'main' && termLiveOrFuture(term, nowMs),
  );
  return main ? main[0] : text(list(cls.staffUids)[0]);
}

function isTaughtFrom(session: StaffSession, { classId, effectiveFrom }: Change, uid: string): boolean {
  return isOfClass(session, classId) && text(session.staffUid) === uid && text(session.date) >= effectiveFrom;
}

/**
 * The details override the defaults for a change without moving sessions, whose estimate is 0 + 0
 * + 1 + 3 = 4 writes. The terms and what derives from them come after the spread, so the details
 * cannot replace them.
 */
function planOf(
  change: Change,
  terms: Terms,
  details: Pick<ReassignPlan, 'fromUid'> & Partial<ReassignPlan>,
): ReassignPlan {
  const { mode, classId, toUid, effectiveFrom, effectiveMs, due, now, nowMs, cls } = change;
  const { fromUid } = details;
  return {
    ok: true,
    mode,
    classId,
    toUid,
    effectiveFrom,
    ...now,
    due,
    effectiveMs,
    moving: [],
    excluded: [],
    conflicts: [],
    writeCount: estimateWrites([], 1),
    writeLimit: WRITE_LIMIT,
    ...details,
    terms,
    staffUids: staffUidsOf(terms, cls.staffUids, nowMs),
    termLog: { mode, toUid: mode === 'remove' ? '' : toUid, fromUid, effectiveFrom },
  };
}
