import { isStaffRole } from '../../common/centre/staff-role';
import { isUnsure } from '../../common/outcome';
import { fields } from '../../common/record';
import type { SignedUser } from '../../provider/contract';
import type { Route, Snapshot } from '../../runtime/phone';
import { loadScript } from '../lessons/load-script';
import { closeWithdrawn } from '../lessons/withdrawn';
import { loadModel } from '../model/load';
import { screenOf } from '../screens';
import { paintSignIn } from '../sign-in/sign-in';
import { type Html, trusted } from '../ui/html';
import { isFrameOf, paintFrame, refreshContent } from './chrome';
import { restoreFocus } from './focus';
import type { Shell } from './shell';
import { failure, lacksChild, loadingBody, lockButtons, noChild } from './states';
import { fillShownRows, refillRows } from './unfilled-rows';
import { forgetShown, isOfAnotherDay, isShown, rememberView, restoreView, tendView } from './view-memory';

/**
 * Paints what the runtime says now. A paint that a newer one overtakes leaves no trace. `quietly` is for newer records
 * alone: they come to the screen that stands, and whatever they do not change stays as its user has it.
 */
export async function render(shell: Shell, { quietly = false } = {}): Promise<void> {
  const { app, runtime } = shell;
  const snapshot = runtime.snapshot();
  if (isShown(snapshot)) rememberView(shell);
  shell.generation += 1;
  const turn = shell.generation;
  const { paintedAt } = shell;
  shell.paintedAt = Date.now();
  const isLatest = () => turn === shell.generation;
  const { user, route } = snapshot;
  if (!user) {
    paintSignIn(app);
    restoreFocus(app);
    return;
  }
  const { params } = route;
  const screen = screenOf(route.screen);
  const hasFrame = quietly && isFrameOf(shell, user, route);
  const stays = hasFrame && isShown(snapshot);
  // An error card is tried again at every word from the server. Its button must not move away under the finger.
  const standsStill = stays || (hasFrame && app.querySelector('main [data-retry]') !== null);

  if (!standsStill) paintFrame(shell, user, route, loadingBody, true);
  // At once: a press that brought this about counts for the new day.
  else if (isOfAnotherDay()) tendView(shell);
  try {
    const model = await (screen.load?.({ runtime, user, params }) ?? loadModel(runtime, user));
    if (!isLatest()) return;
    shell.model = model;
    const revision = globalThis.QuiloSharedDemo?.revision;
    const body = await bodyOf(shell, user, route);
    if (!isLatest()) return;
    if (stays && isTaken(runtime)) return waitForRest();
    lastRevision = revision;
    // An editor that stands open in its card keeps what it was painted from.
    if (revision !== undefined && !(stays && app.querySelector('[data-inline-panel]'))) {
      globalThis.QuiloSharedDemo?.shows?.(revision);
    }
    if (stays) {
      rememberView(shell);
      refillRows(shell);
      if (refreshContent(shell, user, route, body)) tendView(shell);
      return;
    }
    paintFrame(shell, user, route, body);
    // Without the pager every row shows.
    if (!globalThis.QuiloUsability) fillShownRows(shell);
    restoreView(shell, screen);
    globalThis.QuiloNotifications?.paint();
  } catch (error) {
    if (!isLatest()) return;
    // What stands is better than no screen, as long as only the connection is to blame.
    if (standsStill && (isTaken(runtime) || isUnsure(fields(error).cause))) {
      shell.paintedAt = paintedAt;
      return waitForRest();
    }
    paintFrame(shell, user, route, failure(error));
    forgetShown();
    restoreFocus(app);
    if (isUnsure(fields(error).cause)) {
      // The next word from the server, with news or without, brings the screen.
      globalThis.QuiloSharedDemo?.shows?.(-1);
      waitForRest();
    }
  }
}

async function bodyOf({ runtime, model }: Shell, user: SignedUser, route: Route): Promise<Html> {
  const { screen, params } = route;
  if (lacksChild(model, user, route)) return noChild(model);
  const editor = await globalThis.QuiloMobileWorkflows?.render(runtime, user, route);
  if (editor !== null && editor !== undefined) return trusted(editor);
  if (
    !isStaffRole(user.role) &&
    screen !== 'materials' &&
    !globalThis.QuiloMaterialLessons?.createResumeStore
  ) {
    // For the way back to the last lesson. The materials screen loads the script itself, and fails without it.
    await loadScript('material-lessons').catch(() => {});
  }
  return screenOf(screen).paint({ user, params, model, runtime });
}

/** Who was where at the last paint: user, role, child and route. */
let lastPlace = '';
/** The place, and whether Back leads anywhere from there. */
let lastKey = '';
/** Of the shared records. The reads of a paint may bring newer ones than those that called for it. */
let lastRevision: number | undefined;
/** A form was filled in or saved since the last paint, and the next one clears it. */
let wasTaken = false;

function isTaken(runtime: Shell['runtime']): boolean {
  return runtime.isBusy() || runtime.hasUnsavedChanges();
}

/** The next change of state that finds the page at rest paints it. */
function waitForRest(): void {
  lastKey = '';
}

export function onChange(shell: Shell, snapshot: Snapshot): void {
  const { user, route, canBack, dirty, busy } = snapshot;
  const place = JSON.stringify([user?.uid, user?.role, user?.selectedStudentUid, route]);
  const key = JSON.stringify([place, canBack]);
  const revision = globalThis.QuiloSharedDemo?.revision;
  // A paint would wipe an unsaved form or a running save. The key stays as it is, so the paint follows when they end.
  if (dirty || busy) {
    wasTaken = true;
  } else if (key === lastKey && revision === lastRevision) {
    wasTaken = false;
  } else {
    const moved = place !== lastPlace;
    const isFirst = lastPlace === '';
    const quietly = !moved && !wasTaken;
    wasTaken = false;
    if (moved) globalThis.QuiloMaterialViewer?.close();
    else void closeWithdrawn(shell.runtime);
    lastKey = key;
    lastRevision = revision;
    lastPlace = place;
    rememberView(shell);
    if (moved && !isFirst) window.scrollTo({ top: 0, behavior: 'instant' });
    shell.renderPromise = render(shell, { quietly });
  }
  lockButtons(shell.app, busy);
}
