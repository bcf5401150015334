/*
 * Turns the state of provider and runtime into the page. `followChanges` starts a `render` when
 * something that shows has changed; `render` paints the sign-in screen or a loading frame, reads
 * the model, and then paints what `bodyOf` makes of it. Renders can overlap, so they share the
 * counter `shell.generation`: after a wait, one whose number is no longer the latest stops before
 * it touches the page.
 */
import { emptyModel } from '../../mobile/model';
import { restoreFocus } from '../../mobile/shell/focus';
import { bringOver } from '../../mobile/shell/painted';
import { failure, lacksChild, loadingBody, lockButtons, noChild } from '../../mobile/shell/states';
import { type Html, trusted } from '../../mobile/ui/html';
import { narrowRows } from '../../mobile/ui/lists/filter';
import { groupsIn } from '../../mobile/ui/lists/group';
import type { SignedUser } from '../../provider/contract';
import { actorOf } from '../../provider/read-only/actor';
import type { PhoneRuntime, Route } from '../../runtime/phone';
import { loadScreenModel, readerFor } from '../model';
import { screens } from '../screens';
import { contentOf, paintFrame } from './frame';
import type { Shell } from './shell';
import { paintSignIn } from './sign-in';

/**
 * Paints what runtime and provider say now, from records that are read afresh. A paint that a newer one overtakes leaves no
 * trace. `quietly` changes the screen that stands only where the records do.
 */
export async function render(shell: Shell, { quietly = false } = {}): Promise<void> {
  shell.generation += 1;
  const turn = shell.generation;
  const { paintedAt } = shell;
  // Set at the start, and put back below if a quiet read fails, so that a failed try doesn't count
  // as a paint.
  shell.paintedAt = Date.now();
  const isLatest = () => turn === shell.generation;
  const user = actorOf(shell.auth.state);
  if (!user) {
    shell.model = emptyModel;
    paintSignIn(shell);
    return;
  }
  const { route } = shell.runtime.snapshot();
  const runtime = readerFor(shell.runtime, user, route);
  const { app } = shell;
  // Without a finished screen there is nothing to keep, so even a quiet render then paints in
  // full.
  const stays = quietly && app.querySelector('main[aria-busy=false]') !== null;
  const refresh = (body: Html) => {
    if (bringOver(contentOf(shell, user, route, body).toString()))
      for (const group of groupsIn(app)) narrowRows(group, app);
  };

  if (!stays) paintFrame(shell, user, route, loadingBody, true);
  // On a bad line newer records may not come, and a learner's home would go on calling yesterday's lesson today's.
  else if (user.role === 'hv' && route.screen === 'home' && !app.querySelector('main [data-retry]')) {
    const held = await bodyOf(shell, runtime, user, route);
    if (!isLatest()) return;
    refresh(held);
  }
  const read = async () => {
    const model = await loadScreenModel(runtime, user, route);
    // The body returned here is never shown: the number only grows, so the test after the wait
    // fails too. What matters is that the old records don't reach `shell.model`.
    if (!isLatest()) return loadingBody;
    shell.model = model;
    return bodyOf(shell, runtime, user, route);
  };
  // A failed read gives an error body in a full paint, but null in a quiet one, which leaves the
  // standing screen as it is.
  const body = await (globalThis.QuiloOperational?.askOnce(read) ?? read()).catch((error) =>
    stays ? null : failure(error),
  );
  if (!isLatest()) return;
  if (!body) {
    shell.paintedAt = paintedAt;
    return;
  }
  if (stays) return refresh(body);
  paintFrame(shell, user, route, body);
  restoreFocus(app);
}

/**
 * Takes `model` out of the shell at the moment of the call, so a new model must be stored first. A
 * text from the workflows' `render` goes before the screen's own `paint`.
 */
async function bodyOf(
  { model }: Shell,
  runtime: PhoneRuntime,
  user: SignedUser,
  route: Route,
): Promise<Html> {
  if (lacksChild(model, user, route)) return noChild(model);
  const editor = await globalThis.QuiloMobileWorkflows?.render(runtime, user, route);
  if (typeof editor === 'string') return trusted(editor);
  return (screens[route.screen] ?? screens.unknown).paint({ user, params: route.params, model, runtime });
}

export function followChanges(shell: Shell): void {
  let lastPlace = '';
  let lastKey = '';
  shell.runtime.subscribe(({ user, route, canBack, dirty, busy }) => {
    const { status, error, mode } = shell.auth.state;
    const place = JSON.stringify([user?.uid, user?.role, user?.selectedStudentUid, route]);
    const key = JSON.stringify([place, canBack, status, error, mode]);
    // While `dirty` or `busy` holds, the new key isn't stored, so the first notice after that
    // still sees a difference and paints. A change of `error` alone repaints without scrolling to
    // the top.
    if (key !== lastKey && !dirty && !busy) {
      if (place !== lastPlace) window.scrollTo({ top: 0, behavior: 'instant' });
      lastKey = key;
      lastPlace = place;
      shell.renderPromise = render(shell);
    }
    lockButtons(shell.app, busy);
  });
}
