/*
 * Carries a timetable write from its payload to one commit, and holds the lookups and the history
 * entry that the operations share. `scheduleRun` checks the right to write, then looks for an
 * earlier answer under the same operation id, and only then lets `decide` check and build the
 * changes.
 */
import { list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { ScheduleAnswer } from '../../contract';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { Failure } from '../core/failure';
import { Replay, wellFormedOpId } from '../core/replay';
import type { Change } from '../core/store';
import { plain, writeActorGuard } from '../core/writing';

type ScheduleAction = 'sessionCreate' | 'sessionMove' | 'sessionCancel' | 'sessionMakeup';

interface Outcome {
  readonly answer: ScheduleAnswer;
  readonly changes: readonly Change[];
}

/**
 * Runs one write of the timetable for an active administrator. `decide` checks the payload against the stored records
 * and says what changes; nothing else can happen between its checks and the commit.
 */
export async function scheduleRun(
  core: Core,
  action: ScheduleAction,
  given: Unread,
  decide: (payload: Unread) => Outcome,
): Promise<ScheduleAnswer> {
  const payload = plain(given);
  const allowed = () => core.rights.identityAdmin();
  if (!allowed()) throw new Error('Chỉ quản trị đang hoạt động được sửa lịch demo.');
  const unchanged = writeActorGuard(core, allowed);
  // The guard is made before this pause and called after it, because other code can run in
  // between. From there to the commit nothing waits.
  await Promise.resolve();
  unchanged();

  const fingerprint = scheduleRules(core).opFingerprint(action, payload);
  const opId = text(payload.opId);
  if (opId && !wellFormedOpId.test(opId)) throw new Error('Mã thao tác lịch không hợp lệ.');
  const reused = new Failure('already-exists', 'operationId đã dùng với nội dung khác.');
  const replay = opId ? new Replay(core, 'scheduleDemoOps', opId, fingerprint, reused) : undefined;
  // A repeat must be answered before `decide` runs: a repeated create would otherwise be checked
  // against the session that its first run stored.
  if (replay?.answer) return { ...replay.answer, ok: true, id: text(replay.answer.id) };

  const { answer, changes } = decide(payload);
  // The answer is committed along with the changes, so a later repeat can find it. Without an
  // operation id, a cancel of a cancelled session has nothing to commit.
  const all = replay ? [...changes, replay.change({ ...answer })] : changes;
  if (all.length) core.commit(all);
  return answer;
}

export function scheduleRules(core: Core): OEScheduleOps {
  const rules = core.environment.rules.OEScheduleOps;
  if (!rules) throw new Error('Chưa nạp quy tắc lịch demo.');
  return rules;
}

/**
 * Throws where `sessionById` would give null, so callers can use the row at once. It checks no
 * rights itself.
 */
export function storedSession(core: Core, sessionId: unknown): StoredRow<'sessions'> {
  const [session] = core.rows('sessions', (_, id) => id === sessionId);
  if (!session) throw new Error('Buổi không còn tồn tại.');
  return session;
}

/** Adds to what administrators may read of a session's past. */
export function historyEvent(core: Core, sessionId: string, event: Unread, more: Unread = {}): Change {
  const byUid = core.state.user?.uid;
  const at = new Date(core.environment.now()).toISOString();
  // The whole list is copied with one entry added. Two events for one session in the same commit
  // would both start from the same stored list, so give each session one event per write.
  const history = list(core.store.get('sessionPrivate', sessionId)?.history);
  // `more` lands beside the history and not in the entry, as `cancelReason` does.
  const record = { history: [...history, { byUid, at, ...event }], byUid, ...more };
  return { collection: 'sessionPrivate', key: sessionId, record };
}
