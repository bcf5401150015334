import type { SignedUser } from '../../provider/contract';
import type { Route, Snapshot } from '../../runtime/phone';
import { loadScript } from '../lessons/load-script';
import type { Model } from '../model';
import { loadModel } from '../model/load';
import { screenOf } from '../screens';
import { paintSignIn } from '../sign-in/sign-in';
import { btn, empty, section } from '../ui/blocks';
import { type Html, html, trusted } from '../ui/html';
import { messageOf } from '../ui/notice';
import { paintFrame } from './chrome';
import { restoreFocus } from './focus';
import type { Shell } from './shell';
import { fillShownRows } from './unfilled-rows';
import { forgetShown, isShown, rememberView, restoreView } from './view-memory';

const loadingBody = html`<div class="empty loading">Đang tải…</div>`;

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

function failure(error: unknown): Html {
  return html`<section class="card failure">
    <h2>Không tải được nội dung</h2>
    <p class="error" role="alert">${messageOf(error, 'Kiểm tra kết nối rồi thử lại.')}</p>
    <button type="button" class="btn full" data-retry>Thử lại</button>
  </section>`;
}

async function bodyOf({ runtime, model }: Shell, user: SignedUser, route: Route): Promise<Html> {
  const { screen, params } = route;
  if (user.role === 'ph' && screen !== 'home' && screen !== 'profile' && !isChildInView(model, user)) {
    return noChild(model);
  }
  const editor = await globalThis.QuiloMobileWorkflows?.render(runtime, user, route);
  if (editor !== null && editor !== undefined) return trusted(editor);
  const family = user.role === 'hv' || user.role === 'ph';
  if (family && screen !== 'materials' && !globalThis.QuiloMaterialLessons?.createResumeStore) {
    // For the way back to the last lesson. The materials screen loads the script itself, and fails without it.
    await loadScript('material-lessons').catch(() => {});
  }
  return screenOf(screen).paint({ user, params, model, runtime });
}

function isChildInView({ children }: Model, user: SignedUser): boolean {
  return children.some(({ uid }) => uid === user.selectedStudentUid);
}

function noChild({ children }: Model): Html {
  const advice =
    children.length > 0
      ? 'Chọn con đã được duyệt liên kết trên Trang chủ để xem dữ liệu.'
      : 'Chưa có liên kết phụ huynh được duyệt. Khi liên kết bị thu hồi, bạn không còn quyền xem dữ liệu học viên.';
  return html`${section('Liên kết phụ huynh', empty(advice))}${btn('Về Trang chủ', 'home', {}, 'line full')}`;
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
    shell.rendering = render(shell);
  }
  lockButtons(shell.app, busy);
}

/** Buttons that the shell has locked. Others may be disabled for a reason of their own and stay so. */
const locked = new WeakSet<HTMLButtonElement>();

function lockButtons(app: HTMLElement, busy: boolean): void {
  for (const button of app.querySelectorAll('button')) {
    const lock = busy || button.dataset.editorLocked === 'true';
    if (lock && !button.disabled) {
      button.disabled = true;
      locked.add(button);
    } else if (!lock && locked.delete(button)) {
      button.disabled = false;
    }
  }
}
