import { hasLine } from '../kit/outdated';
import type { Portal } from '../portal';

const breakpoints = ['(max-width: 599.98px)', '(max-width: 1023.98px)', '(max-width: 1439.98px)'];

/** The website's pictures and fonts move its parts for a while after the first render. */
const settlingMs = [0, 150, 600, 1500];

/** Whether only the clock draws the page: nobody looks for anything new. */
export const fields = { _isTick: false };

export function mounted(page: Portal): () => void {
  const layout = () => page.applyLayout();
  const queries = breakpoints.map((query) => matchMedia(query));
  layout();
  addEventListener('resize', layout);
  for (const query of queries) query.addEventListener('change', layout);
  const timers = settlingMs.map((delay) => setTimeout(() => page.wire(), delay));
  const stopDrawing = drawByTheClock(page);
  const stopRefresh = refreshOnReturn(page);
  return () => {
    removeEventListener('resize', layout);
    for (const query of queries) query.removeEventListener('change', layout);
    timers.forEach(clearTimeout);
    stopDrawing();
    stopRefresh();
    page.stopWatches();
    globalThis.OEAuth?.dropOpenFiles?.();
  };
}

export function updated(page: Portal): void {
  page.wire();
  page.syncModal();
  page.syncOverlay();
}

/** Whenever the user looks at the page again, and once a device that was asleep has its line back. */
function onReturn(act: () => void): () => void {
  const look = () => {
    if (!document.hidden) act();
  };
  document.addEventListener('visibilitychange', look);
  addEventListener('focus', look);
  addEventListener('online', look);
  return () => {
    document.removeEventListener('visibilitychange', look);
    removeEventListener('focus', look);
    removeEventListener('online', look);
  };
}

/**
 * A page may stay open for days. What it says of today and of the hour goes by its last render, after which the loads see
 * whether what they hold is of another day.
 */
function drawByTheClock(page: Portal): () => void {
  const tick = () => {
    if (document.hidden || !page.signedUser()) return;
    page._isTick = true;
    page.forceUpdate(() => {
      page._isTick = false;
    });
  };
  const timer = setInterval(tick, 60_000);
  return () => clearInterval(timer);
}

/** Who picks a file, or glances at another window, has not been away: not each time is all to be read again. */
const GLANCE_MS = 15_000;

/**
 * Records, and rights, may have changed while the user was elsewhere. What shows stays until it has been read again. The
 * page is drawn only then, or else all that is of another day would be read twice.
 */
function refreshOnReturn(page: Portal): () => void {
  let timer = 0;
  let leftAt = 0;
  const leave = () => {
    leftAt ||= Date.now();
  };
  addEventListener('blur', leave);
  const lookAgain = () => {
    // Closed after a refusal, though nothing says that the account is locked.
    if (page._isClosed && page.signedUser()?.active !== false) return page.reopenPortal();
    if (Math.abs(Date.now() - leftAt) >= GLANCE_MS) page._staleReq += 1;
    leftAt = 0;
    page.lamMoiQuyenLop();
    if (!page.isAdminNow()) page.askFeatures(({ rightsInDoubt }) => rightsInDoubt?.(page, 'other'));
  };
  const stopReturn = onReturn(() => {
    clearTimeout(timer);
    timer = window.setTimeout(() => {
      if (!page.signedUser()) return;
      if (hasLine()) lookAgain();
      page.forceUpdate();
    }, 400);
  });
  return () => {
    clearTimeout(timer);
    removeEventListener('blur', leave);
    stopReturn();
  };
}

export const methods = {
  stopWatches(this: Portal): void {
    this.stopFamilyWatch();
    this.stopUserWatch();
    this.stopRightsWatch();
    this._tenCon = {};
  },
};
