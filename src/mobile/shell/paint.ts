import { entryOf } from '../../common/record';
import { text } from '../../common/text';
import type { SignedUser } from '../../provider/contract';
import type { Params, Route, Snapshot } from '../../runtime/phone';
import { emptyModel, type Model } from '../model';
import { screens } from '../screens';
import { btn, empty, section } from '../ui/blocks';
import { type Html, html, trusted } from '../ui/html';
import { paintFrame } from './chrome';
import { loadModel } from './load';
import { loadScript } from './load-script';
import { messageOf } from './notice';
import type { Shell } from './shell';
import { paintSignIn } from './sign-in';
import { forgetShown, isShown, rememberView, restoreView, selectHistoryTab } from './view-memory';

const loadingBody = html`<div class="empty loading">Đang tải…</div>`;

/** Paints what the runtime says now. A paint that a newer one overtakes leaves no trace. */
export async function render(shell: Shell): Promise<void> {
  const snapshot = shell.runtime.snapshot();
  if (isShown(snapshot)) rememberView(shell);
  shell.generation += 1;
  const turn = shell.generation;
  const isLatest = () => turn === shell.generation;
  const { user, route } = snapshot;
  if (!user) return paintSignIn(shell.app);

  paintFrame(shell, user, route, loadingBody, true);
  try {
    const model = await modelOf(shell, user, route);
    if (!isLatest()) return;
    shell.model = model;
    const body = await bodyOf(shell, user, route);
    if (!isLatest()) return;
    paintFrame(shell, user, route, body);
    restoreView(shell);
    globalThis.QuiloNotifications?.paint();
    if (route.screen === 'progress') selectHistoryTab(shell.app, route.params.tab);
  } catch (error) {
    if (!isLatest()) return;
    paintFrame(shell, user, route, failure(error));
    forgetShown();
  }
}

function failure(error: unknown): Html {
  return html`<section class="card failure">
    <h2>Không tải được nội dung</h2>
    <p class="error" role="alert">${messageOf(error, 'Kiểm tra kết nối rồi thử lại.')}</p>
    <button type="button" class="btn full" data-retry>Thử lại</button>
  </section>`;
}

async function modelOf({ runtime }: Shell, user: SignedUser, { screen, params }: Route): Promise<Model> {
  const family = user.role === 'hv' || user.role === 'ph';
  if (screen !== 'materials' || !family) return loadModel(runtime, user);
  const materials = globalThis.QuiloMobileRuntime?.materialModel(runtime, user, planReader(user, params));
  return { ...emptyModel, ...(await materials) };
}

function planReader(user: SignedUser, { classId, sessionNo }: Params): (() => Promise<unknown>) | null {
  const shared = globalThis.QuiloSharedDemo;
  if (!classId || !(Number(sessionNo) > 0) || !shared?.coursePlanRequest) return null;
  const query = new URLSearchParams({
    classId: text(classId),
    sessionNo: text(sessionNo),
    selectedStudentUid: text(user.selectedStudentUid),
  });
  return async () => shared.coursePlanRequest?.(`/class-lesson-plan?${query}`);
}

async function bodyOf({ runtime, model }: Shell, user: SignedUser, route: Route): Promise<Html> {
  const { screen, params } = route;
  if (user.role === 'ph' && screen !== 'home' && screen !== 'profile' && !isChildInView(model, user)) {
    return noChild(model);
  }
  const editor = await globalThis.QuiloMobileWorkflows?.render(runtime, user, route);
  if (editor !== null && editor !== undefined) return trusted(editor);
  const family = user.role === 'hv' || user.role === 'ph';
  if (family && !globalThis.QuiloMaterialLessons?.createResumeStore) {
    // The timetable does without the lessons.
    await loadScript('material-lessons').catch((error) => {
      if (screen === 'materials') throw error;
    });
  }
  const paint = entryOf(screens, screen);
  return paint
    ? paint({ user, params, model, runtime })
    : empty('Màn thao tác này đang được chuyển sang giao diện mới. Chưa thể lưu từ bản này.');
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

/** What makes a new paint: another user, role, child or route (a move), a way back gone, or new shared records. */
let lastKey = '';
let lastPlace = '';

export function onChange(shell: Shell, snapshot: Snapshot): void {
  const { user, route, canBack, dirty, busy } = snapshot;
  const place = JSON.stringify([user?.uid, user?.role, user?.selectedStudentUid, route]);
  const key = JSON.stringify([place, canBack, globalThis.QuiloSharedDemo?.revision]);
  // While a form is open or a write runs the change waits: the key still differs at the first quiet moment.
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
