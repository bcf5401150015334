/** What happens around every callable: the caller's check, the replay of a retry, one commit, the change log. */
import { fields, type Unread } from '../../../../src/common/record';
import { text } from '../../../../src/common/text';
import { Failure } from '../../../../src/provider/local/core/failure';
import { wellFormedOpId } from '../../../../src/provider/local/core/replay';
import { malformed, Refusal } from '../../refusal';
import type { Call } from '../../services';
import type { Documents } from '../../store/documents';
import { serverTime } from '../../store/values';
import { type Callable, refused } from './callable';
import { denied, Work } from './work';

const queues = new WeakMap<Documents, Promise<unknown>>();

/** One call at a time: two that wait side by side would both take the last seat. */
export function run(name: string, callable: Callable<unknown>, input: Unread, call: Call): Promise<unknown> {
  const before = queues.get(call.documents) ?? Promise.resolve();
  const answer = before.then(() => runAlone(name, callable, input, new Work(call)));
  queues.set(
    call.documents,
    answer.catch(() => undefined),
  );
  return answer;
}

async function runAlone(name: string, callable: Callable<unknown>, input: Unread, work: Work) {
  if (!callable.roles.includes(work.me.role)) throw denied();
  if (!callable.fingerprint) return answerOf(callable, input, work);

  const opId = text(input.opId);
  if (!wellFormedOpId.test(opId)) throw malformed('Mã thao tác không hợp lệ.');
  const { draft, me, call } = work;
  const path = `_operations/${opId}`;
  // Nobody gets another's answer by sending the same id.
  const fingerprint = `${me.uid} ${callable.fingerprint(name, input)}`;
  const earlier = call.documents.get(path);
  if (earlier?.fingerprint === fingerprint) return { ...fields(earlier.answer), idempotent: true };
  if (earlier) throw new Refusal('already-exists', 'operationId đã dùng với nội dung khác.');

  const answer = { ok: true, ...fields(await answerOf(callable, input, work)) };
  if (!draft.isEmpty) {
    const entry = { ...work.audit, action: name, byUid: me.uid, at: serverTime };
    draft.put({ path: `auditLog/${work.newId()}`, data: entry });
  }
  draft.put({ path, data: { fingerprint, answer, at: serverTime } });
  draft.keep();
  return answer;
}

async function answerOf(callable: Callable<unknown>, input: Unread, work: Work): Promise<unknown> {
  try {
    return await callable.answer(input, work);
  } catch (error) {
    throw asSpoken(error) ?? error;
  }
}

/** The rules and the offline core refuse with plain errors, in words that speak of the demo. Others are faults. */
export function asSpoken(error: unknown): Refusal | undefined {
  const isRefusal = error instanceof Failure || (error instanceof Error && error.constructor === Error);
  return isRefusal ? refused(error.message.replace(/( trong)? demo\b/g, '')) : undefined;
}
