/** Lists and judges the moves of many sessions. The page then makes each one through `sessionMove`. */
import { hhmm } from '../../../../src/common/clock';
import { type Loose, list } from '../../../../src/common/record';
import { text } from '../../../../src/common/text';
import type { BulkPreviewRow, BulkSession } from '../../../../src/provider/contract';
import type { StoredRow } from '../../../../src/provider/local/core/collections';
import { recordNos } from '../../../../src/provider/local/schedule/records';
import { scheduleWant } from '../../../../src/provider/local/schedule/wanted';
import type { Session } from '../../../../src/records';
import { describe } from '../../../../src/rules/enrolment/clashes';
import { availabilityOf, placeLabel } from '../../../../src/rules/places';
import { conflictText, findConflicts, slotLabel } from '../../../../src/rules/schedule';
import {
  analyze,
  expectOf,
  LIST_PAGE,
  MAX_ROWS,
  targetOf,
  validateOpts,
} from '../../../../src/rules/schedule/bulk-move';
import type { Move, Target } from '../../../../src/rules/schedule/bulk-move/options';
import { sessionState, vnNow } from '../../../../src/rules/staff';
import { malformed } from '../../refusal';
import { admins, allowed, byTime, type Callables, pageAfter } from '../ground/callable';
import { asSpoken } from '../ground/run';
import type { Work } from '../ground/work';
import { roomsCompared, sessionClashes } from './clashes';

/**
 * `bulkMoveList` offers the sessions of one class and `bulkMovePreview` judges the chosen ones;
 * neither writes anything. The answer of the preview carries what the later moves need: the
 * target, the place in the order, the expected old state and the key to confirm with.
 */
export const bulkMove: Callables<'bulkMoveList' | 'bulkMovePreview'> = {
  bulkMoveList: {
    roles: admins,
    answer({ classId, from, to, after }, work) {
      const { id } = work.heldClass(classId);
      // Dates are compared as strings, which holds while they are written year first with fixed
      // widths. Today is a floor of its own, so an early `from` such as 2020-01-01 brings back no
      // past sessions.
      const isAsked = (date: string) => date >= work.today && date >= text(from) && (!to || date <= text(to));
      const sessions = work.rows('sessions', (row) => row.classId === id && isAsked(text(row.date)));
      const { rows, next } = pageAfter(sessions, byTime, after, LIST_PAGE);
      return {
        rows: rows.map((row) => {
          // Sessions that cannot be moved are still listed, with the reason, instead of being
          // dropped.
          const reason = whyFixed(work, row);
          return { id: row.id, ...shown(work, row), eligible: !reason, reason };
        }),
        after: next ?? '',
      };
    },
  },

  bulkMovePreview: {
    roles: admins,
    answer(input, work) {
      const { id: classId } = work.heldClass(input.classId);
      const { value: move } = allowed(validateOpts(input));
      // Repeated ids are merged before the limit is tested, so a, a, b counts as two sessions and
      // gives two rows.
      const ids = [...new Set(list(input.ids).map(text))];
      if (!ids.length || ids.length > MAX_ROWS) throw malformed(`Chọn từ 1 đến ${MAX_ROWS} buổi một lô.`);
      const rows = previewed(work, classId, ids, move);
      // Takes several states because `conflict` in the totals also covers `cycle`. With those two
      // together, the four counts add up to `selected`.
      const count = (...states: string[]) => rows.filter(({ status }) => states.includes(status)).length;
      const totals = {
        selected: rows.length,
        ok: count('ok'),
        warn: count('warn'),
        conflict: count('conflict', 'cycle'),
        blocked: count('blocked'),
      };
      return { classId, rows, totals };
    },
  },
};

interface Planned {
  readonly id: string;
  readonly old: Session;
  readonly target: Target & Pick<Session, 'campusId' | 'campusLabel'>;
}

type Verdict = Pick<BulkPreviewRow, 'status' | 'reasons'>;

/**
 * Works in two steps that share `verdicts`: first each session is judged alone, then `ordered`
 * judges the remaining plans against the timetable and each other. An id without a verdict at the
 * end may move. Rows come back in the order of `ids`.
 */
function previewed(work: Work, classId: string, ids: readonly string[], move: Move): BulkPreviewRow[] {
  const sessions = work.rows('sessions');
  const verdicts = new Map<string, Verdict>();
  const plans = ids.flatMap((id) => {
    const old = sessions.find((row) => row.id === id && row.classId === classId);
    // A string stands for a refusal and an object for a plan. The class is compared too, so the id
    // of another class's session ends as blocked here.
    const plan = old ? planned(work, old, move) : 'Buổi không còn trong lớp này.';
    if (typeof plan !== 'string') return plan;
    verdicts.set(id, { status: 'blocked', reasons: [plan] });
    return [];
  });
  // Must run before the rows are built, because it adds the conflicts and cycles to `verdicts`.
  const order = ordered(work, plans, sessions, verdicts);

  return ids.map((id) => {
    const old = sessions.find((row) => row.id === id && row.classId === classId);
    const plan = plans.find((row) => row.id === id);
    const verdict = verdicts.get(id);
    const row = { id, old: old && shown(work, old), ack: '', reasons: [], warns: [], info: [] };
    if (!plan) return { ...row, status: 'blocked', ...verdict };
    // The new values are laid over the old session before it is described, so whatever the move
    // leaves alone, such as the lesson number, is shown as it was.
    const target = { ...plan.target, ...shown(work, { ...plan.old, ...plan.target }) };
    if (verdict) return { ...row, target, ...verdict };
    // `order` counts from 1 in the sequence that `ordered` returned. A weekly shift of three
    // sessions, where each lands on the place of the next, gives 3, 2, 1: the last has to leave
    // first.
    return {
      ...row,
      target,
      expect: expectOf(plan.old),
      order: order.indexOf(id) + 1,
      ...warnings(work, plan),
    };
  });
}

/** Where the session would stand, or why `sessionMove` would refuse it whatever the other sessions do. */
function planned(work: Work, session: StoredRow<'sessions'>, move: Move): Planned | string {
  // An untimed session has a reason from `whyFixed` already, so the second test below only narrows
  // the type for `targetOf`.
  const fixed = whyFixed(work, session);
  if (fixed || !isTimed(session)) return fixed;
  const target = targetOf(session, move);
  // The old time was judged by `whyFixed`; this judges the new one. A coming session shifted one
  // day back may land in the past.
  if (sessionState(target, vnNow(work.nowMs)) !== 'movable') return 'Giờ mới đã qua hoặc đang diễn ra.';
  try {
    const form = { ...target, start: hhmm(target.startMin), end: hhmm(target.endMin) };
    // What `scheduleWant` settles is spread last and so wins over the plain target.
    return {
      id: session.id,
      old: session,
      target: { ...target, ...scheduleWant(work.core, form, session) },
    };
  } catch (error) {
    // A refusal meant for the user becomes the reason of this one row. Anything else is rethrown
    // and fails the whole preview, so that a real fault is not shown as a blocked session.
    const refusal = asSpoken(error);
    if (refusal) return refusal.message;
    throw error;
  }
}

/** The order of those that can move; each of the others gets its verdict. */
function ordered(
  work: Work,
  plans: readonly Planned[],
  sessions: readonly StoredRow<'sessions'>[],
  verdicts: Map<string, Verdict>,
): readonly string[] {
  // Only rooms that are surely the same make a conflict here. Those that need a look by a person
  // come back later as warnings through `sessionClashes`.
  const relation = roomsCompared(work);
  const sameRoom = (a: Loose<Session>, b: Loose<Session>) => relation(a, b) === 'same';
  const moving = new Map(plans.map((plan) => [plan.id, plan]));
  // Both loops below call this while they walk `moving`. A Map allows deletion of the current
  // entry during iteration, and the session then counts as staying.
  const hold = (id: string, status: Verdict['status'], reason: string) => {
    moving.delete(id);
    verdicts.set(id, { status, reasons: [reason] });
  };
  // A session that has to stay keeps its place, which may hold up the next one.
  for (let before = -1; before !== moving.size; ) {
    // Repeats until a pass holds nobody, and ends because `moving` only shrinks. Say 19 goes to
    // the place of 21, and 21 to that of 23, which stays: the first pass holds 21, the second
    // holds 19, and the third finds nothing left.
    before = moving.size;
    for (const { id, target } of moving.values()) {
      // Sessions of other classes are included, and so are those already held. The ones still
      // moving are left out, as their places may become free.
      const staying = sessions.filter((row) => row.date === target.date && !moving.has(row.id));
      const conflicts = findConflicts(target, staying, id, sameRoom);
      if (conflicts.length) hold(id, 'conflict', conflictText(conflicts));
    }
  }
  const { byId, order, cycle, blockedDep } = analyze([...moving.values()], sameRoom);
  // The first matching cause gives the verdict: a clash between two new places, then a ring of
  // sessions waiting for each other, then a place that is not given up.
  for (const id of moving.keys()) {
    const [rival] = byId[id]?.batch ?? [];
    if (rival) hold(id, 'conflict', `Trùng ${rival.kinds.join(' và ')} với một buổi khác trong lô.`);
    else if (cycle[id]) hold(id, 'cycle', 'Các buổi chờ chỗ của nhau — dời riêng một buổi trước.');
    else if (blockedDep[id]) hold(id, 'conflict', 'Chỗ mới còn do một buổi không dời được giữ.');
  }
  return order;
}

function warnings(
  work: Work,
  { target }: Planned,
): Pick<BulkPreviewRow, 'status' | 'ack' | 'warns' | 'info'> {
  const { key, rows, roomReview } = sessionClashes(work, target);
  const profile = work.row('staffProfiles', target.staffUid);
  // Being outside the teacher's hours is told as information and needs no confirmation, so the
  // status can still be `ok`.
  const isOutside = availabilityOf(profile, target.date, target.startMin, target.endMin) === 'outside';
  return {
    status: key ? 'warn' : 'ok',
    ack: key,
    warns: [
      ...rows.flatMap(({ name, conflicts }) => conflicts.map((clash) => `${name}: ${describe(clash)}`)),
      ...roomReview.map((line) => `Cần đối chiếu phòng — ${line}`),
    ],
    info: isOutside ? ['Ngoài khoảng nhận lớp của giáo viên.'] : [],
  };
}

/** Empty for a session that may be chosen. */
function whyFixed(work: Work, session: StoredRow<'sessions'>): string {
  // The order of the tests decides which reason is told: a cancelled session without hours is
  // called cancelled, not untimed.
  const state = sessionState(session, vnNow(work.nowMs));
  if (state === 'cancelled') return 'Buổi đã hủy.';
  if (!isTimed(session)) return 'Buổi thiếu giờ hợp lệ.';
  if (state !== 'movable') return 'Buổi đã hoặc đang diễn ra.';
  return recordNos(work.core, session.id).length ? 'Buổi đã có điểm danh hoặc nhật ký.' : '';
}

/**
 * Minute 0 is a valid time, so the test is for finite numbers and not for truth. NaN, missing
 * values and numeric strings fail it.
 */
function isTimed(session: Partial<Session>): session is Session {
  return Number.isFinite(session.startMin) && Number.isFinite(session.endMin);
}

function shown(work: Work, session: Partial<Session>): BulkSession {
  return {
    date: text(session.date),
    slot: slotLabel(session.startMin, session.endMin),
    staffName: work.nameOf(session.staffUid),
    place: placeLabel(session),
    contentSessionNo: session.contentSessionNo ?? null,
    kind: text(session.kind),
  };
}
