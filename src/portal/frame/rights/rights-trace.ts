interface TraceRow {
  readonly t: number;
  readonly step: string;
  readonly extra: object;
}

declare global {
  interface Window {
    /** Set by hand on a page, to see how a change of rights reaches it. */
    __QUILO_RIGHTS_TRACE?: unknown;
    __QUILO_RIGHTS_LOG?: TraceRow[];
  }
}

export function trace(step: unknown, extra?: object | null): void {
  if (typeof window === 'undefined' || !window.__QUILO_RIGHTS_TRACE) return;
  const row: TraceRow = { t: Date.now(), step: String(step ?? ''), extra: extra ?? {} };
  window.__QUILO_RIGHTS_LOG ??= [];
  window.__QUILO_RIGHTS_LOG.push(row);
  console.log('[quilo-rights]', row.step, row.extra);
}
