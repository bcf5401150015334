import { fields } from '../../common/record';
import { screenNamed } from '../../runtime/phone-screens';
import { html, trusted } from '../ui/html';
import { refuseWhileEditing, type Shell } from './shell';
import { isShown } from './view-memory';

/** False when none is open. */
export function closeInline(shell: Shell): boolean {
  const panel = shell.app.querySelector('[data-inline-panel]');
  if (!panel) return false;
  refuseWhileEditing(shell.runtime);
  shell.inlineRequest += 1;
  const trigger = panel.parentElement?.querySelector<HTMLElement>('[data-inline-editor]');
  panel.remove();
  trigger?.setAttribute('aria-expanded', 'false');
  trigger?.focus({ preventScroll: true });
  return true;
}

/** Opens the editor that the button names inside its list card, or closes it again. */
export async function openInline(shell: Shell, trigger: HTMLElement): Promise<void> {
  refuseWhileEditing(shell.runtime);
  const card = trigger.closest('article');
  if (!card) return;
  const closes = card.querySelector('[data-inline-panel]') !== null;
  closeInline(shell);
  if (closes) return;

  shell.inlineRequest += 1;
  const request = shell.inlineRequest;
  const snapshot = shell.runtime.snapshot();
  const editors = globalThis.QuiloMobileContent;
  if (!snapshot.user || !editors) throw new Error('Chưa mở được phần chỉnh sửa.');
  const screen = screenNamed(trigger.dataset.inlineEditor);
  const params = fields(JSON.parse(trigger.dataset.inlineParams || '{}'));
  const editor = await editors.render(shell.runtime, snapshot.user, { screen, params });
  const stale = request !== shell.inlineRequest || !isShown(shell.runtime.snapshot());
  if (stale || !trigger.isConnected) return;

  const panel = document.createElement('section');
  panel.id = 'inline-editor-panel';
  panel.className = 'inline-editor-panel';
  panel.dataset.inlinePanel = '';
  panel.ariaLabel = screen === 'materialEdit' ? 'Sửa và phát hành học liệu' : 'Sửa báo cáo';
  panel.innerHTML =
    html`<div class="inline-editor-close"><button type="button" class="btn line" data-close-inline>Thu gọn</button></div>
    ${trusted(editor)}`.toString();
  card.append(panel);
  trigger.setAttribute('aria-expanded', 'true');
  trigger.setAttribute('aria-controls', panel.id);
  globalThis.QuiloUsability?.refresh(shell.app);
  globalThis.QuiloI18n?.apply();
  panel
    .querySelector<HTMLElement>('input:not([type=hidden]), select, textarea')
    ?.focus({ preventScroll: true });
}
