import { text } from '../../../common/text';
import type { ClassRow, OnError, TeacherClasses, Unsubscribe } from '../../contract';

const POLL_MS = 60_000;
const MAX_DOC_SUBS = 30;
/** The next poll comes this long after a term begins or ends, when the server has surely passed that moment. */
const marginMs = 1500;

interface TeacherWatch {
  ask(): Promise<TeacherClasses>;
  /** Calls back with the class as it stands, and at every change of it. */
  listen(classId: string, onAnswer: () => void, onError: () => void): Unsubscribe;
  onRows(rows: readonly ClassRow[]): void;
  onError?: OnError;
}

/** A teacher's classes depend on dates, so no query can listen to them: they are polled, and sooner when one changes. */
export function watchTeacherClasses({ ask, listen, onRows, onError }: TeacherWatch): Unsubscribe {
  const listeners = new Map<string, Unsubscribe>();
  /** Their refusal has had its poll. Another would renew the listener, be refused again, and never rest. */
  const refused = new Set<string>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stopped = false;
  let polling = false;
  let again = false;

  async function poll(): Promise<void> {
    if (stopped) return;
    again = polling;
    if (polling) return;
    polling = true;
    clearTimeout(timer);
    const waitMs = await askOnce();
    polling = false;
    if (again) void poll();
    else if (!stopped) timer = setTimeout(poll, waitMs);
  }

  async function askOnce(): Promise<number> {
    const began = monotonicMs();
    try {
      const { rows, waitMs } = await ask();
      if (!stopped) onRows(rows);
      if (!stopped) listenTo(rows.slice(0, MAX_DOC_SUBS).map(({ id, code }) => text(id || code)));
      return nextPollMs(waitMs, monotonicMs() - began);
    } catch (error) {
      if (!stopped) onError?.(error);
      return POLL_MS;
    }
  }

  function listenTo(classIds: readonly string[]): void {
    for (const classId of [...listeners.keys(), ...refused]) {
      if (classIds.includes(classId)) continue;
      forget(classId);
      refused.delete(classId);
    }
    for (const classId of classIds) if (!listeners.has(classId)) listeners.set(classId, follow(classId));
  }

  function follow(classId: string): Unsubscribe {
    let isFirst = true;
    const answered = () => {
      refused.delete(classId);
      if (!isFirst) void poll();
      isFirst = false;
    };
    const failed = () => {
      forget(classId);
      if (!refused.has(classId)) void poll();
      refused.add(classId);
    };
    return listen(classId, answered, failed);
  }

  function forget(classId: string): void {
    listeners.get(classId)?.();
    listeners.delete(classId);
  }

  void poll();
  return () => {
    stopped = true;
    clearTimeout(timer);
    listenTo([]);
  };
}

const monotonicMs = () => globalThis.performance?.now() ?? 0;

function nextPollMs(waitMs: number | null, spentMs: number): number {
  const byRules = globalThis.OERightsWatch?.nextPollMs(waitMs, spentMs, POLL_MS);
  return byRules ?? Math.min(POLL_MS, Math.max(marginMs, (waitMs ?? POLL_MS + spentMs) - spentMs + marginMs));
}
