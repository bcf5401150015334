/*
 * Decides whether a person's employment can end with their classes and coming sessions passing to
 * a receiver, and returns either a refusal or the full list of writes. It reads and stores nothing
 * itself; all it knows comes in through the options. The checks on people come first, then those
 * on sessions, records, clashes and size, and only then are the class writes built. With an
 * instant the teacher terms are cut and merged; without one only the class's list of teachers
 * changes.
 */
import { isNumber } from '../../common/number';
import { list } from '../../common/record';
import { text } from '../../common/text';
import {
  checkReceiver,
  classCode,
  decideStop,
  heldClasses,
  type StaffWrite,
  type StopOptions,
  type StopPlan,
  stopRefusal,
} from './accounts';
import {
  type Conflict,
  type Excluded,
  type IdSet,
  type Refusal,
  refuse,
  type SessionSummary,
  type StaffClass,
  type StaffUser,
} from './answers';
import { vnNow } from './clock';
import { ambiguityFail, type RecordReferences, recordCheck } from './record-review';
import {
  estimateWrites,
  STATE_REASON,
  type StaffSessions,
  splitSessions,
  startedToday,
  summaryOf,
  teacherConflicts,
  WRITE_LIMIT,
} from './sessions';
import { classTerms, mergeReceiver, staffUidsOf, type Term, termOf } from './terms';

export interface HandoverOptions extends StopOptions {
  readonly toUid?: unknown;
  /**
   * Its `uid` must equal `toUid`, otherwise the receiver counts as not found.
   */
  readonly toUser?: StaffUser | null;
  /** Sessions that attendance or a log is linked to already. */
  readonly linked?: IdSet | null;
  /**
   * Looked up by the `classId` of the moving sessions, as is `reviewByClass`.
   */
  readonly recordsByClass?: Readonly<Record<string, RecordReferences>> | null;
  readonly reviewByClass?: Readonly<Record<string, unknown>> | null;
  readonly receiverSessions?: StaffSessions;
}

interface HandoverPlan {
  readonly ok: true;
  readonly idempotent?: undefined;
  readonly opId: string;
  readonly employmentActive: false;
  readonly writes: readonly StaffWrite[];
  readonly today: string;
  readonly moving: readonly SessionSummary[];
  readonly excluded: readonly Excluded[];
  readonly conflicts: readonly Conflict[];
  readonly writeCount: number;
  readonly writeLimit: number;
  /**
   * Codes as `classCode` gives them, which can differ from the ids in `writes`.
   */
  readonly classIds: readonly string[];
}

/** Ends someone's employment; the receiver takes over their classes and their coming sessions. */
export function decideHandoverAndStop(options: HandoverOptions = {}): Refusal | StopPlan | HandoverPlan {
  const refusal = stopRefusal(options);
  if (refusal) return refuse(refusal);
  const uid = text(options.target?.uid);
  const toUid = text(options.toUid);
  // Null selects the path without terms, both in finding the classes and in writing them.
  const nowMs = isNumber(options.nowMs) ? options.nowMs : null;
  const held = heldClasses(options.classes, uid, nowMs);
  // Without classes and without a receiver this is a plain stop, which still refuses if coming
  // sessions remain.
  if (!held.length && !toUid) return decideStop(options);
  if (!toUid || toUid === uid) return refuse('Cần mã giáo viên nhận bàn giao (toUid)');
  const unfit = checkReceiver(options.toUser, toUid);
  if (unfit) return refuse(unfit);

  const now = vnNow(nowMs, options.fromDate);
  const isTheirs = (session: { readonly staffUid?: unknown }) => text(session.staffUid) === uid;
  const split = splitSessions(options.futureSessions, isTheirs, now, options.linked);
  const { excluded } = split;
  // An excluded session carries no state, only its reason, so the shared constant is what
  // identifies a running one.
  if (excluded.some(({ reason }) => reason === STATE_REASON.inProgress)) {
    return refuse(
      'Giáo viên đang dạy một buổi — bàn giao sau khi buổi kết thúc (không bỏ rơi buổi, không cắt quyền ghi dở).',
      { excluded },
    );
  }
  if (startedToday(options.futureSessions, uid, now).length) {
    return refuse(
      'Giáo viên đã dạy hôm nay — ngừng công tác sẽ khoá quyền ghi nhật ký / điểm danh buổi đó. ' +
        'Thực hiện lại sau khi ghi xong (từ ngày mai).',
      { startedToday: true, excluded },
    );
  }
  const moving = split.moving.map(summaryOf);
  // Each class is checked once, however many of its sessions move. Classes without a moving
  // session are not checked, and the first class with unlinked records ends the decision.
  for (const classId of new Set(moving.map((session) => session.classId))) {
    const check = recordCheck(options.recordsByClass?.[classId], options.reviewByClass?.[classId]);
    if (check.unmappedCount) return ambiguityFail(check, { classId, moving });
  }

  const conflicts = teacherConflicts(split.moving, options.receiverSessions, toUid);
  // One write for each class, and one for the person's own record.
  const writeCount = estimateWrites(split.moving, held.length + 1);
  const classIds = held.map(classCode);
  // Shared by the refusals below and the plan, so a preview can show the same figures either way.
  const impact = { moving, excluded, conflicts, writeCount, writeLimit: WRITE_LIMIT, classIds };
  if (conflicts.length) {
    return refuse(`Giáo viên nhận trùng giờ ${conflicts.length} chỗ — chưa bàn giao.`, {
      conflict: true,
      ...impact,
    });
  }
  if (writeCount > WRITE_LIMIT) {
    return refuse(
      `Quá nhiều buổi trong một lần (${moving.length} buổi) — bàn giao từng lớp bằng “Đổi giáo viên” trước.`,
      { tooLarge: true, ...impact },
    );
  }

  // Collected before any plan exists: a gap in one class refuses the whole hand-over, not just
  // that class.
  const classWrites: StaffWrite[] = [];
  for (const cls of held) {
    const write = nowMs === null ? listWrite(cls, uid, toUid) : termWrite(cls, uid, toUid, nowMs);
    if (!write) {
      return refuse(
        `Giáo viên nhận đã có phân công ở lớp ${classCode(cls)} bắt đầu sau khi khoảng bàn giao kết thúc ` +
          '(có khe trống) — chỉnh khoảng đó bằng “Đổi giáo viên” trước.',
        { gap: true, ...impact },
      );
    }
    classWrites.push(write);
  }
  return {
    ok: true,
    opId: text(options.opId),
    employmentActive: false,
    writes: [
      ...classWrites,
      ...moving.map(({ id }): StaffWrite => ({ col: 'sessions', id: text(id), patch: { staffUid: toUid } })),
      { col: 'users', id: uid, patch: { active: false } },
    ],
    today: now.today,
    ...impact,
  };
}

/**
 * The id wins here, whereas `classCode` prefers the code. A class that has only the code B2 is
 * written under B2.
 */
function classKey(cls: StaffClass): string {
  return text(cls.id) || text(cls.code);
}

/** Without a time there are no terms to cut, only the list of teachers. */
function listWrite(cls: StaffClass, uid: string, toUid: string): StaffWrite {
  const staying = list(cls.staffUids)
    .map(text)
    .filter((other) => other !== uid);
  // A receiver who teaches the class already must not be listed twice. From `hoa, lan`, with `lan`
  // leaving to `minh`, comes `hoa, minh`.
  const staffUids = staying.includes(toUid) ? staying : [...staying, toUid];
  return { col: 'classes', id: classKey(cls), patch: { staffUids } };
}

/** Null when the receiver's own term begins only after a gap. */
function termWrite(cls: StaffClass, uid: string, toUid: string, nowMs: number): StaffWrite | null {
  const terms: Record<string, Term> = classTerms(cls);
  const leaving = termOf(terms, uid);
  if (!leaving) return null;
  // An open start counts as already begun.
  const isComing = leaving.fromMs !== null && leaving.fromMs > nowMs;
  // A coming term passes on from its own start, a running one from this moment. With a term from
  // `now + 5` to `now + 9`, the receiver gets exactly that span.
  const start = isComing ? leaving.fromMs : nowMs;
  const merged = mergeReceiver(termOf(terms, toUid), start, leaving.untilMs, leaving.role);
  if (merged.gap) return null;
  // A term that never began is removed; a running one stays, ended at the instant when the
  // receiver's begins, so there is neither gap nor overlap.
  if (isComing) delete terms[uid];
  else terms[uid] = { ...leaving, untilMs: nowMs };
  terms[toUid] = merged.term;
  // Worked out after both terms are changed, so the leaver drops out, while a receiver whose term
  // is still to come is listed already.
  const staffUids = staffUidsOf(terms, cls.staffUids, nowMs);
  return { col: 'classes', id: classKey(cls), patch: { staffUids }, terms };
}
