import type { Role } from '../../../records';
import { roleLabels } from '../../roles';
import type { Core } from '../core/core';
import { demoAccounts } from './accounts';

/** What the page says of its unsaved work; it lacks the object until it has started. */
interface Navigation {
  isBusy(): boolean;
  hasUnsavedChanges(): boolean;
  /** The page's own step before input is dropped; false refuses. */
  discardConfirmed?(): unknown;
}

interface Steps {
  navigation(): Navigation | undefined;
  /** Puts the shipped records back and loads the page anew. */
  reset(): void;
}

const barId = 'quilo-android-demo-picker';

/** The small bar in the corner with which anyone takes another role of the demo. */
export function rolePicker(core: Core, { navigation, reset }: Steps) {
  const signedUid = () => core.state.user?.uid ?? '';

  const choose = (select: HTMLSelectElement, bar: HTMLElement) => {
    const account = demoAccounts(core).find(({ uid }) => uid === select.value);
    if (!account) return;
    if (!mayLeave(navigation())) {
      select.value = signedUid();
      return;
    }
    try {
      core.environment.device.write(core.settings.accountKey, account.uid);
    } catch {
      alert('Không lưu được tài khoản demo trên thiết bị.');
      return;
    }
    show(bar, false);
    core.dropOpenFiles();
    setTimeout(() => location.reload());
  };

  const confirmReset = () => {
    if (navigation()?.isBusy()) {
      alert('Đang lưu hoặc tải tệp. Chờ thao tác hoàn tất rồi khôi phục.');
    } else if (confirm('Khôi phục dữ liệu mẫu? Thay đổi demo trên thiết bị sẽ mất.')) {
      reset();
    }
  };

  const build = (): HTMLElement => {
    const existing = document.getElementById(barId);
    if (existing) return existing;
    const bar = element('div', { id: barId }, styles.bar);
    const close = element('button', { id: 'quilo-demo-picker-close', textContent: 'Đóng' }, styles.close);
    close.setAttribute('aria-label', 'Đóng bộ chọn tài khoản demo');
    close.onclick = () => show(bar, false);
    const select = element('select', { id: 'quilo-demo-role' }, styles.select);
    select.setAttribute('aria-label', 'Vai trải nghiệm');
    select.append(new Option('Chọn vai trải nghiệm', ''), ...roleOptions(core));
    select.value = signedUid();
    select.onchange = () => choose(select, bar);
    const restore = element(
      'button',
      { textContent: '↺', title: 'Khôi phục dữ liệu demo', onclick: confirmReset },
      styles.button,
    );
    bar.append(
      element('b', { textContent: 'DEMO · ' }),
      close,
      select,
      restore,
      element('small', { textContent: 'Dữ liệu mẫu lưu trên máy · chưa nối tài khoản thật' }, styles.note),
    );
    show(bar, core.state.status !== 'signed');
    document.body.append(bar);
    return bar;
  };

  return {
    build,
    show(): void {
      show(build(), true);
      document.getElementById('quilo-demo-role')?.focus();
    },
  };
}

/** Whether the role may change now: nothing is being saved, and the user gives up any unsaved input. */
function mayLeave(navigation: Navigation | undefined): boolean {
  if (navigation?.isBusy()) {
    alert('Đang lưu hoặc tải tệp. Chờ thao tác hoàn tất rồi đổi vai.');
    return false;
  }
  if (!navigation?.hasUnsavedChanges()) return true;
  if (!confirm('Đổi vai demo sẽ bỏ thay đổi chưa lưu. Tiếp tục?')) return false;
  return navigation.discardConfirmed?.() !== false;
}

/** One choice for each role: the first account that has it. */
function roleOptions(core: Core): HTMLOptionElement[] {
  const first = new Map<Role, string>();
  for (const { role, uid } of demoAccounts(core)) if (!first.has(role)) first.set(role, uid);
  return [...first].map(([role, uid]) => new Option(roleLabels[role], uid));
}

/** The bar's own `display` would win over `hidden` alone. */
function show(bar: HTMLElement, on: boolean): void {
  bar.hidden = !on;
  bar.style.display = on ? 'grid' : 'none';
}

const button =
  'min-width:44px;min-height:44px;padding:0 10px;border:1.5px solid #8589a3;border-radius:22px;background:#fff;color:inherit;font:inherit;font-weight:700;cursor:pointer';

// Inline styles, because the bar must also work on a page whose style sheet failed to load.
const styles = {
  bar: 'position:fixed;right:8px;bottom:8px;z-index:2147483647;max-width:calc(100vw - 36px);box-sizing:border-box;grid-template-columns:auto minmax(0,170px) auto auto;align-items:center;gap:6px 8px;padding:8px 12px;border:1px solid #e4dccb;border-radius:16px;background:#fff;color:#1f2e74;font:14px/20px "Be Vietnam Pro",system-ui,sans-serif;box-shadow:0 12px 32px rgb(31 46 116 / .16)',
  button,
  close: `${button};order:1`,
  select: `${button};width:100%;max-width:170px;padding:0 6px;font-size:13px;font-weight:400`,
  note: 'order:2;grid-column:1/-1;color:#5b6284',
};

function element<K extends keyof HTMLElementTagNameMap>(
  name: K,
  members: Partial<HTMLElementTagNameMap[K]>,
  style = '',
): HTMLElementTagNameMap[K] {
  const created = document.createElement(name);
  created.style.cssText = style;
  return Object.assign(created, members);
}
