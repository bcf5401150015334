/** A visitor's page stands before the module scripts have run (`early-start.ts`): a missing global may yet come. */
export function areScriptsDue(): boolean {
  // `readyState` cannot tell: it is "interactive" both before and after the deferred scripts.
  const [visit] = performance.getEntriesByType('navigation');
  return (
    visit !== undefined && 'domContentLoadedEventStart' in visit && visit.domContentLoadedEventStart === 0
  );
}

/** Answers once every script has run or failed. */
export async function scriptsHaveRun(): Promise<void> {
  if (areScriptsDue()) await new Promise((done) => document.addEventListener('DOMContentLoaded', done));
}
