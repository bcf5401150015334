import type { Portal } from '../portal';

const breakpoints = ['(max-width: 599.98px)', '(max-width: 1023.98px)', '(max-width: 1439.98px)'];

/** The website's pictures and fonts move its parts for a while after the first render. */
const settlingMs = [0, 150, 600, 1500];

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

/**
 * A page may stay open for days. What it says of today and of the hour goes by its last render, after which the loads see
 * whether what they hold is of another day.
 */
function drawByTheClock(page: Portal): () => void {
  const draw = () => {
    if (!document.hidden && page.signedUser()) page.forceUpdate();
  };
  const timer = setInterval(draw, 60_000);
  document.addEventListener('visibilitychange', draw);
  addEventListener('focus', draw);
  return () => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', draw);
    removeEventListener('focus', draw);
  };
}

/** Rights may have changed while the user was elsewhere. An administrator's never do. */
function refreshOnReturn(page: Portal): () => void {
  let timer = 0;
  const isFollowed = () => page.signedUser() !== null && !page.isAdminNow();
  const onReturn = () => {
    if (document.hidden || !isFollowed()) return;
    clearTimeout(timer);
    timer = window.setTimeout(() => {
      if (!isFollowed()) return;
      // Closed after a refusal, though nothing says that the account is locked.
      if (page._isClosed && page.signedUser()?.active !== false) return page.reopenPortal();
      page.lamMoiQuyenLop();
      page.askFeatures(({ rightsInDoubt }) => rightsInDoubt?.(page, 'other'));
    }, 400);
  };
  document.addEventListener('visibilitychange', onReturn);
  addEventListener('focus', onReturn);
  return () => {
    clearTimeout(timer);
    document.removeEventListener('visibilitychange', onReturn);
    removeEventListener('focus', onReturn);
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
