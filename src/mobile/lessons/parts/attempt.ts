/** For how long some work is wanted: the signal ends what is running, `still` is asked after every wait. */
export interface Scope {
  readonly signal: AbortSignal;
  readonly still: () => boolean;
}

/** One load or one draw, which the next one may overtake. */
export interface Attempt extends Scope {
  cancel(): void;
}

/** Ends with the scope around it, or earlier. */
export function attemptWithin(outer: Scope): Attempt {
  const controller = new AbortController();
  const { signal } = controller;
  const cancel = () => {
    // An hour of listening is hundreds of attempts: none may stay hooked to the dialog.
    outer.signal.removeEventListener('abort', cancel);
    controller.abort();
  };
  if (outer.signal.aborted) cancel();
  else outer.signal.addEventListener('abort', cancel);
  return { signal, cancel, still: () => !signal.aborted && outer.still() };
}

/** Fails when nobody wants the work any more. Whoever catches asks `still` before showing a failure. */
export function refuseStale({ still }: Scope): void {
  if (!still()) throw new DOMException('Đã hủy mở học liệu.', 'AbortError');
}

/** The result of a wait, as long as it is still wanted. */
export async function wanted<T>(scope: Scope, waiting: Promise<T> | T): Promise<T> {
  const result = await waiting;
  refuseStale(scope);
  return result;
}
