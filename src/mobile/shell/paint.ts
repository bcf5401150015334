import { isStaffRole } from '../../common/centre/staff-role';
import type { SignedUser } from '../../provider/contract';
import type { Route, Snapshot } from '../../runtime/phone';
import { loadScript } from '../lessons/load-script';
import { loadModel } from '../model/load';
import { screenOf } from '../screens';
import { paintSignIn } from '../sign-in/sign-in';
import { type Html, trusted } from '../ui/html';
import { paintFrame } from './chrome';
import { restoreFocus } from './focus';
import type { Shell } from './shell';
import { failure, lacksChild, loadingBody, lockButtons, noChild } from './states';
import { fillShownRows } from './unfilled-rows';
import { forgetShown, isShown, rememberView, restoreView } from './view-memory';

/** Paints what the runtime says now. A paint that a newer one overtakes leaves no trace. */
export async function render(shell: Shell): Promise<void> {
  const { app, runtime } = shell;
  const snapshot = runtime.snapshot();
  if (isShown(snapshot)) rememberView(shell);
  shell.generation += 1;
  const turn = shell.generation;
  const isLatest = () => turn === shell.generation;
  const { user, route } = snapshot;
  if (!user) {
    paintSignIn(app);
    restoreFocus(app);
    return;
  }
  const { params } = route;
  const screen = screenOf(route.screen);

  paintFrame(shell, user, route, loadingBody, true);
  try {
    const model = await (screen.load?.({ runtime, user, params }) ?? loadModel(runtime, user));
    if (!isLatest()) return;
    shell.model = model;
    const body = await bodyOf(shell, user, route);
    if (!isLatest()) return;
    paintFrame(shell, user, route, body);
    // Without the pager every row shows.
    if (!globalThis.QuiloUsability) fillShownRows(shell);
    restoreView(shell, screen);
    globalThis.QuiloNotifications?.paint();
  } catch (error) {
    if (!isLatest()) return;
    paintFrame(shell, user, route, failure(error));
    forgetShown();
    restoreFocus(app);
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
/** The place, with what else calls for a new paint: whether Back leads anywhere, and the shared records' revision. */
let lastKey = '';

export function onChange(shell: Shell, snapshot: Snapshot): void {
  const { user, route, canBack, dirty, busy } = snapshot;
  const place = JSON.stringify([user?.uid, user?.role, user?.selectedStudentUid, route]);
  const key = JSON.stringify([place, canBack, globalThis.QuiloSharedDemo?.revision]);
  // A paint would wipe an unsaved form or a running save. The key stays as it is, so the paint follows when they end.
  if (key !== lastKey && !dirty && !busy) {
    const moved = place !== lastPlace;
    const isFirst = lastPlace === '';
    const viewer = globalThis.QuiloMaterialViewer;
    if (viewer && (moved || !viewer.isPending())) viewer.close();
    lastKey = key;
    lastPlace = place;
    rememberView(shell);
    if (moved && !isFirst) window.scrollTo({ top: 0, behavior: 'instant' });
    shell.renderPromise = render(shell);
  }
  lockButtons(shell.app, busy);
}
