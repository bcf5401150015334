import { notify } from '../ui/notice';
import { mayNavigate } from './drafts';
import { closeInline } from './inline-editor';
import { closeAccount, closeNotifications } from './panels';
import { refuseDraft, type Shell } from './shell';

const wait = 'Vui lòng chờ thao tác hoàn tất.';

/** Back closes what lies on top, one thing at a time. False when the app may be left. */
export function goBack(shell: Shell): boolean {
  const { app, runtime } = shell;
  const builder = document.querySelector('dialog.cb-modal[open]');
  if (builder) {
    const close = builder.querySelector<HTMLButtonElement>('[data-cb-close]');
    if (close && !close.disabled) close.click();
    else notify(wait);
    return true;
  }
  // Before the library: the viewer's dialog carries the library's class too.
  if (document.querySelector('dialog.material-viewer-dialog[open]')) {
    globalThis.QuiloMaterialViewer?.close();
    return true;
  }
  const library = document.querySelector<HTMLElement>(
    'dialog.course-library-dialog[open] [data-library-close]',
  );
  if (library) {
    library.click();
    return true;
  }
  if (closeAccount(shell) || closeNotifications()) return true;
  if (shell.stay()) return true;
  if (app.querySelector('[data-inline-panel]')) {
    mayNavigate(shell, () => closeInline(shell));
    return true;
  }
  if (runtime.isBusy()) {
    notify(wait);
    return true;
  }
  const { canBack, dirty } = runtime.snapshot();
  if (!canBack && !dirty) return false;
  mayNavigate(shell, () => (canBack ? runtime.back() : refuseDraft(runtime)));
  return true;
}
